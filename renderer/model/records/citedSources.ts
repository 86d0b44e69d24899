import { blockContents } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import type { BibDb, BibItem, BibliographyBlock, CiteBlock, CslInfo } from "./citationRecords.ts";
import { isRecord } from "./isRecord.ts";
import type { Block, EditorModel, LineModel } from "./types.ts";

/** What copied citations cite: the document that they are pasted into may not have it. */
export interface CitedSources {
  /** Of their list. */
  readonly name: string;
  /** What the texts of its citations follow from. Where that is the same, they are right already. */
  readonly look: string;
  readonly items: readonly BibItem[];
}

type Content = Pick<EditorModel, "lines">;

/** Of citations that name none. */
const defaultListName = "main";

/**
 * Which list a citation belongs to: the first in the document that has the name. Citations that are
 * copied take their works along, or their whole list where that is copied with them.
 */
export const citedSources = {
  defaultListName,
  isCitation,
  isBibliography,

  getListName: (info: CslInfo | undefined): string => info?.bibDbName ?? defaultListName,

  findList: (document: Content, name: string): BibliographyBlock | undefined =>
    findLists(document).find(({ bibDb }) => bibDb?.name === name),

  findLists,

  collect(lines: readonly LineModel[], document: Content): readonly CitedSources[] | undefined {
    const cited = findCitedIds({ lines });
    if (cited.size === 0) return undefined;
    return Array.from(cited).flatMap(([name, ids]) => {
      if (citedSources.findList({ lines }, name)) return [];
      const { bibDb } = citedSources.findList(document, name) ?? {};
      const items = bibDb?.items?.filter(({ id }) => ids.has(id)) ?? [];
      return bibDb && items.length > 0
        ? [{ name, look: citedSources.describeLook(bibDb), items }]
        : [];
    });
  },

  findCitedIds,

  /** Pasted lists get names that the document doesn't have yet, and their citations follow them. */
  renamePastedLists<E extends EditorModel>(document: E, pasted: readonly LineModel[]): E {
    if (findLists({ lines: pasted }).length === 0) return document;
    const pastedIds = new Set<string>();
    blockContents.visitBlocks({ lines: pasted }, ({ id }) => pastedIds.add(id));
    const lists = findLists(document);
    const allNames = new Set(lists.map(({ bibDb }) => bibDb?.name));
    const others = lists.filter(({ id }) => !pastedIds.has(id));
    const newNames = new Map<string, string>();
    for (const { bibDb, id } of lists) {
      // One without works only names a file
      if (!pastedIds.has(id) || !bibDb?.name || !bibDb.items?.length) continue;
      const isTaken = others.some((other) => other.bibDb?.name === bibDb.name);
      if (isTaken) newNames.set(bibDb.name, findFreeName(bibDb.name, allNames));
    }
    if (newNames.size === 0) return document;
    return blockContents.mapBlocks(document, (block) => {
      if (!pastedIds.has(block.id)) return block;
      if (isCitation(block)) {
        const bibDbName = newNames.get(citedSources.getListName(block.cslInfo));
        return bibDbName ? { ...block, cslInfo: { ...block.cslInfo, bibDbName } } : block;
      }
      const name = isBibliography(block) && newNames.get(block.bibDb?.name ?? "");
      return name ? { ...block, bibDb: { ...block.bibDb, name } } : block;
    });
  },

  describeLook: ({ cslLocale, cslStyle, items = [] }: Partial<BibDb>): string =>
    JSON.stringify([cslStyle?.key, cslLocale, items.map(({ id }) => id)]),

  /** Of a clipboard that any program may have written. */
  isList: (value: unknown): value is readonly CitedSources[] =>
    Array.isArray(value) &&
    value.every(
      (source) =>
        isRecord(source) &&
        typeof source.name === "string" &&
        typeof source.look === "string" &&
        Array.isArray(source.items) &&
        source.items.every(
          (item) => isRecord(item) && typeof item.id === "string" && isRecord(item.cslObj),
        ),
    ),
};

function isCitation(block: Block | undefined): block is CiteBlock {
  return blockKinds.isBibCite(block);
}

function isBibliography(block: Block): block is BibliographyBlock {
  return blockKinds.isBibBibliography(block);
}

function findFreeName(name: string, taken: ReadonlySet<string | undefined>): string {
  let count = 2;
  while (taken.has(`${name}-${count}`)) count += 1;
  return `${name}-${count}`;
}

function findLists(document: Content): readonly BibliographyBlock[] {
  const lists: BibliographyBlock[] = [];
  blockContents.visitBlocks(document, (block) => {
    if (isBibliography(block)) lists.push(block);
  });
  return lists;
}

/** By the names of their lists. */
function findCitedIds(content: Content): ReadonlyMap<string, ReadonlySet<string>> {
  const cited = new Map<string, Set<string>>();
  blockContents.visitBlocks(content, (block) => {
    if (!isCitation(block)) return;
    const name = citedSources.getListName(block.cslInfo);
    const ids = cited.get(name) ?? new Set();
    for (const id of block.cslInfo?.bibIds ?? []) ids.add(id);
    cited.set(name, ids);
  });
  return cited;
}
