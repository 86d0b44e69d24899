/*
 * Turns entered text into CSL objects and writes items out again as text. The type of the input
 * picks a reader: BibTeX goes to the BibTeX readers, JSON to parseJson, and identifiers to lookUp,
 * which waits for the answers of services. The results share one shape, in which entries that gave
 * objects stand apart from pieces that gave none. The plugin imports have no names because they
 * matter for their side effect: they register their formats with the core, which Cite needs for
 * reading and writing them.
 */
import { Cite } from "@citation-js/core";
import "@citation-js/plugin-bibjson";
import "@citation-js/plugin-doi";
import "@citation-js/plugin-isbn";
import "@citation-js/plugin-pubmed";
import "@citation-js/plugin-ris";
import type { BibItem, BibItemMeta, CslObject } from "../../model/records/citationRecords.ts";
import { readBibtex, readBibtxt, type UnreadEntry } from "./bibtexReader.ts";
import { bibtexWriter } from "./bibtexWriter.ts";

export interface ParsedBibEntry {
  readonly obj: CslObject;
  /** For an element of a JSON array: how it alone would have been entered. */
  readonly assignedItem?: BibItemMeta | undefined;
  /** Its part of the text. */
  readonly source?: string | undefined;
}

export interface ParsedInput {
  readonly entries: readonly ParsedBibEntry[];
  /** What gives no items. */
  readonly unread?: readonly UnreadEntry[] | undefined;
  /** What its parts may rely on. */
  readonly definitions?: readonly string[] | undefined;
}

export type ExportFormat = "bibtex" | "bibtxt" | "ris" | "data" | "tolvane-json";

/** Reads items in the published formats, by their identifiers too, and writes them. */
export const citationFormats = {
  async parseInputData(meta: BibItemMeta): Promise<ParsedInput> {
    const { data = "", dataFormat, type } = meta;
    switch (type) {
      case "bibtex":
        return dataFormat === "@bibtxt/text"
          ? { entries: toEntries(readBibtxt(data)) }
          : readBibtex(data);
      case "wiki":
        // Larger than everything else here together.
        await import("@citation-js/plugin-wikidata");
        return lookUp(meta, data);
      case "pubmed":
      case "isbn":
      case "doi":
        return lookUp(meta, data);
      case "bibjson":
      case "csl-json":
        return { entries: parseJson(meta, data) };
      default:
        throw new Error("not supported");
    }
  },

  exportTo(items: readonly BibItem[], format: ExportFormat): string {
    const cslObjs = items.map(({ cslObj }) => cslObj);
    switch (format) {
      case "tolvane-json":
        return JSON.stringify(items, null, 2);
      case "bibtex":
        return bibtexWriter.toBibTex(cslObjs);
      case "bibtxt":
        return bibtexWriter.toBibTxt(cslObjs);
      default:
        // Takes "ris" and "data". The forced type tells Cite that it gets a list of CSL objects,
        // so it doesn't have to detect that.
        return new Cite(cslObjs, { forceType: "@else/list+object", generateGraph: false }).format(
          format,
          { format: "text" },
        );
    }
  },
};

const toEntries = (data: readonly CslObject[]): readonly ParsedBibEntry[] =>
  data.map((obj) => ({ obj }));

/** One by one: an identifier that nobody knows doesn't keep the others out. */
async function lookUp(meta: BibItemMeta, data: string): Promise<ParsedInput> {
  // People copy a DOI together with what stands before it.
  const text = data.trim().replace(/(https?:\/\/(dx\.)?doi\.org\/|\bdoi:\s*)(?=10\.)/gi, "");
  const isList = meta.dataFormat.includes("/list");
  // Splitting " 10.1/a 10.1/b, 10.1/c" gives three identifiers, as a comma with a space counts as
  // one separator. Blank input leaves no identifiers, hence neither entries nor unread parts.
  const ids = (isList ? text.split(/[\s,]+/) : [text]).filter(Boolean);
  const options = { forceType: meta.dataFormat, generateGraph: false } as const;
  const entries: ParsedBibEntry[] = [];
  const unread: UnreadEntry[] = [];
  // allSettled keeps the order of ids, so an index leads from an answer back to its identifier.
  // With Promise.all one rejection would lose the other answers.
  const answers = await Promise.allSettled(ids.map((id) => Cite.async(id, options)));
  for (const [index, answer] of answers.entries()) {
    const source = ids[index] ?? "";
    if (answer.status === "rejected") unread.push({ source, reason: answer.reason.message });
    else {
      // Keeps the single identifier in place of the whole list, so that each item can be looked up
      // again alone.
      const assignedItem = { ...meta, data: source };
      entries.push(
        ...toEntries(answer.value.data).map((entry) => ({ ...entry, assignedItem, source })),
      );
    }
  }
  return { entries, unread };
}

function parseJson(meta: BibItemMeta, text: string): readonly ParsedBibEntry[] {
  const value: unknown = JSON.parse(text);
  const parse = (record: unknown) => {
    if (typeof record !== "object" || !record) throw new Error("This is no list of items.");
    return toEntries(new Cite(record, { forceType: meta.dataFormat, generateGraph: false }).data);
  };
  // A lone record gets no assignedItem; parseItems then keeps the whole text as its data.
  if (!Array.isArray(value)) return parse(value);
  return value.flatMap((record) => {
    const assignedItem = { ...meta, data: JSON.stringify(record, null, 2) };
    // One record stands for at most one item, since assignedItem holds the text of just that
    // record. A primitive in the array makes parse throw, which refuses the whole input.
    return parse(record)
      .slice(0, 1)
      .map((entry) => ({ ...entry, assignedItem }));
  });
}
