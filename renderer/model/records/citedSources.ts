import { blockContents } from "./blockContents.ts";
import type { BibDb, BibItem, BibliographyBlock, CiteBlock } from "./citationRecords.ts";
import { isRecord } from "./isRecord.ts";
import type { EditorModel, LineModel } from "./types.ts";

/** What copied citations cite: the document that they are pasted into may not have it. */
export interface CitedSources {
  /** Of the list, in both documents. */
  readonly name: string;
  /** What the texts of its citations follow from. Where that is the same, they are right already. */
  readonly look: string;
  readonly items: readonly BibItem[];
}

export const citedSources = {
  collect(lines: readonly LineModel[], document: EditorModel): readonly CitedSources[] | undefined {
    const cited = findCitedIds({ lines });
    if (cited.size === 0) return undefined;
    const sources: CitedSources[] = [];
    blockContents.visitBlocks(document, (block) => {
      if (block.text !== "\\bibliography") return;
      const { bibDb } = block as BibliographyBlock;
      const items = bibDb?.items?.filter(({ id }) => cited.has(id)) ?? [];
      if (!bibDb?.name || items.length === 0) return;
      sources.push({ name: bibDb.name, look: citedSources.describeLook(bibDb), items });
    });
    return sources;
  },

  findCitedIds,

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

function findCitedIds(content: Pick<EditorModel, "lines">): ReadonlySet<string> {
  const ids = new Set<string>();
  blockContents.visitBlocks(content, (block) => {
    if (block.text !== "\\cite") return;
    for (const id of (block as CiteBlock).cslInfo?.bibIds ?? []) ids.add(id);
  });
  return ids;
}
