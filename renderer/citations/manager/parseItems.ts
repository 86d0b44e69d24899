import type { BibInputType, BibItem } from "../../model/records/citationRecords.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { bibDocumentHelper } from "../bibDocumentHelper.ts";
import { missingKey } from "./bibtexReader.ts";
import { citationFormats } from "./citationFormats.ts";
import { itemTitles } from "./itemTitles.ts";

export interface ItemInput {
  readonly type: BibInputType;
  readonly dataFormat: string;
  readonly text: string;
}

export interface ParsedItems {
  readonly items: readonly BibItem[];
  /** The part of the text that gave none, to be mended. */
  readonly rest?: { readonly text: string; readonly problem: string } | undefined;
}

interface ParsedItem {
  readonly item: BibItem;
  /** Its part of the text, where it has one. */
  readonly source?: string | undefined;
}

/**
 * Makes items of what the user entered: one or more new ones, or exactly one in place of the edited
 * one. Whatever is wrong with all of it is thrown as a message for the user.
 */
export async function parseItems(
  input: ItemInput,
  existingItems: readonly BibItem[],
  edited: BibItem | undefined,
): Promise<ParsedItems> {
  const { type } = input;
  const { definitions, parsed, unread } =
    type === "tolvane-json"
      ? { parsed: readOwnFormat(input.text, existingItems), unread: [], definitions: [] }
      : await readPublishedFormat({ ...input, type }, edited);
  const [problem] = unread;
  if (parsed.length === 0) {
    throw new Error(problem?.reason ?? "Nothing to parse, or input is not in correct format");
  }
  if (edited && parsed.length + unread.length > 1) {
    throw new Error("Can not edit with result returns multiple items");
  }
  const others = existingItems.filter(({ id }) => id !== edited?.id);
  const { items, duplicates } = findDuplicates(parsed, others, edited);
  const keys = new Set(duplicates.map(({ item }) => bibDocumentHelper.getCitationKey(item)));
  const clash = keys.size > 0 ? `Duplicate Ids: ${[...keys].join(", ")}` : undefined;
  if (clash && (items.length === 0 || duplicates.some(({ source }) => !source))) {
    throw new Error(clash);
  }
  if (!problem && !clash) return { items };
  const sources = [...unread, ...duplicates].map(({ source }) => source);
  const text = [...definitions, ...sources].join("\n\n");
  return { items, rest: { text, problem: [clash, problem?.reason].filter(Boolean).join("\n") } };
}

async function readPublishedFormat(
  { dataFormat, text, type }: ItemInput & { readonly type: NonNullable<BibItem["meta"]>["type"] },
  edited: BibItem | undefined,
) {
  const meta = { type, dataFormat };
  const input = await citationFormats.parseInputData({ ...meta, data: text });
  const { definitions = [], entries, unread = [] } = input;
  const isSingle = entries.length + unread.length === 1;
  const parsed = entries.map(({ assignedItem, obj, source }): ParsedItem => {
    // The entries of a BibTeX text have no text of their own; each is written anew when edited.
    const data = isSingle || type !== "bibtex" ? (assignedItem?.data ?? text) : undefined;
    // The mark of a list that came from LaTeX. No text of the item has a place for it.
    const mark = isSingle && edited?.cslObj["citation-label"];
    const item = {
      id: (isSingle && edited?.id) || idGenerator.nextWorkId(),
      cslObj: mark ? { ...obj, "citation-label": mark } : obj,
      meta: data === undefined ? meta : { ...meta, data },
    };
    return { item, source };
  });
  return { definitions, parsed, unread };
}

/** What the export of the same name has written, for this document or another. */
function readOwnFormat(text: string, existingItems: readonly BibItem[]): readonly ParsedItem[] {
  const records: unknown = JSON.parse(text);
  if (!Array.isArray(records)) throw new Error("This is no exported list of items.");
  const usedIds = new Set(existingItems.map(({ id }) => id));
  return records.map((record: Partial<BibItem> | null) => {
    if (typeof record?.cslObj !== "object" || !record.cslObj) {
      throw new Error("This is no exported list of items.");
    }
    const isIdFree = typeof record.id === "string" && !usedIds.has(record.id);
    const item = {
      ...record,
      cslObj: record.cslObj,
      id: isIdFree ? String(record.id) : idGenerator.nextWorkId(),
    };
    usedIds.add(item.id);
    return { item };
  });
}

/** Two items of one key can't be told apart by citations, be they old or new. */
function findDuplicates(
  parsed: readonly ParsedItem[],
  others: readonly BibItem[],
  edited: BibItem | undefined,
) {
  const taken = new Set(others.map(bibDocumentHelper.getCitationKey));
  const items: BibItem[] = [];
  const duplicates: ParsedItem[] = [];
  for (const entry of parsed) {
    const item = giveKey(entry.item, taken, edited);
    const key = bibDocumentHelper.getCitationKey(item);
    if (taken.has(key)) duplicates.push(entry);
    else items.push(item);
    taken.add(key);
  }
  return { items, duplicates };
}

/** An entry may have none, and services don't name all of their works. */
function giveKey(item: BibItem, taken: ReadonlySet<string>, edited: BibItem | undefined): BibItem {
  const { "citation-key": _, ...cslObj } = item.cslObj;
  if (cslObj.id && !String(cslObj.id).startsWith(missingKey)) return item;
  const key = edited ? bibDocumentHelper.getCitationKey(edited) : itemTitles.toKey(cslObj);
  return bibDocumentHelper.withFreeKey({ ...item, cslObj }, key, taken);
}
