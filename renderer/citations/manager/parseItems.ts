import { bibDocumentHelper } from "../bibDocumentHelper.ts";
import type { BibInputType, BibItem } from "../types.ts";
import { citationFormats } from "./citationFormats.ts";

export interface ItemInput {
  readonly type: BibInputType;
  readonly dataFormat: string;
  readonly text: string;
}

/**
 * Makes items of what the user entered: one or more new ones, or exactly one in place of the edited
 * one. Whatever is wrong is thrown as a message for the user.
 */
export async function parseItems(
  input: ItemInput,
  existingItems: readonly BibItem[],
  edited: BibItem | undefined,
): Promise<readonly BibItem[]> {
  const items =
    input.type === "tolvane-json"
      ? readOwnFormat(input.text, existingItems)
      : await readPublishedFormat({ ...input, type: input.type }, edited);
  if (items.length === 0) {
    throw new Error("Nothing to parse, or input is not in correct format");
  }
  if (edited && items.length > 1) {
    throw new Error("Can not edit with result returns multiple items");
  }
  const duplicates = findDuplicateKeys(
    items,
    existingItems.filter(({ id }) => id !== edited?.id),
  );
  if (duplicates.length > 0) throw new Error(`Duplicate Ids: ${duplicates.join(", ")}`);
  return items;
}

const newId = (): string => `csl-${Math.random()}`;

async function readPublishedFormat(
  { dataFormat, text, type }: ItemInput & { readonly type: NonNullable<BibItem["meta"]>["type"] },
  edited: BibItem | undefined,
): Promise<readonly BibItem[]> {
  const meta = { type, dataFormat };
  const entries = await citationFormats.parseInputData({ ...meta, data: text });
  const isSingle = entries.length === 1;
  return entries.map(({ assignedItem, obj }) => {
    // The entries of a BibTeX text have no text of their own; each is written anew when edited.
    const data = isSingle || type !== "bibtex" ? (assignedItem?.data ?? text) : undefined;
    return {
      id: (isSingle && edited?.id) || newId(),
      cslObj: obj,
      meta: data === undefined ? meta : { ...meta, data },
    };
  });
}

/** What the export of the same name has written, for this document or another. */
function readOwnFormat(text: string, existingItems: readonly BibItem[]): readonly BibItem[] {
  const records: unknown = JSON.parse(text);
  if (!Array.isArray(records)) throw new Error("This is no exported list of items.");
  const usedIds = new Set(existingItems.map(({ id }) => id));
  return records.map((record: Partial<BibItem> | null) => {
    if (typeof record?.cslObj !== "object" || !record.cslObj) {
      throw new Error("This is no exported list of items.");
    }
    const isIdFree = typeof record.id === "string" && !usedIds.has(record.id);
    const item = { ...record, cslObj: record.cslObj, id: isIdFree ? String(record.id) : newId() };
    usedIds.add(item.id);
    return item;
  });
}

/** Two items of one key can't be told apart by citations, be they old or new. */
function findDuplicateKeys(
  items: readonly BibItem[],
  existingItems: readonly BibItem[],
): readonly string[] {
  const known = new Set(existingItems.map(bibDocumentHelper.getCitationKey));
  const duplicates = new Set<string>();
  for (const key of items.map(bibDocumentHelper.getCitationKey)) {
    if (known.has(key)) duplicates.add(key);
    known.add(key);
  }
  return [...duplicates];
}
