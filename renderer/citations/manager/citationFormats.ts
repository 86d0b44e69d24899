import { Cite } from "@citation-js/core";
import "@citation-js/plugin-bibjson";
import "@citation-js/plugin-bibtex";
import "@citation-js/plugin-doi";
import "@citation-js/plugin-isbn";
import "@citation-js/plugin-pubmed";
import "@citation-js/plugin-ris";
import type { BibItem, BibItemMeta, CslObject } from "../types.ts";

export interface ParsedBibEntry {
  readonly obj: CslObject;
  /** For an element of a JSON array: how it alone would have been entered. */
  readonly assignedItem?: BibItemMeta | undefined;
}

export type ExportFormat = "bibtex" | "bibtxt" | "ris" | "data" | "tolvane-json";

/** Reads items in the published formats, by their identifiers too, and writes them. */
export const citationFormats = {
  async parseInputData(meta: BibItemMeta): Promise<readonly ParsedBibEntry[]> {
    const { data = "", dataFormat, type } = meta;
    switch (type) {
      case "bibtex":
        return citationFormats.parseBibText(data, dataFormat);
      case "wiki":
        // Larger than everything else here together.
        await import("@citation-js/plugin-wikidata");
        return lookUp(data, dataFormat);
      case "pubmed":
      case "isbn":
      case "doi":
        return lookUp(data, dataFormat);
      case "bibjson":
      case "csl-json":
        return parseJson(meta, data);
      default:
        throw new Error("not supported");
    }
  },

  parseBibText: (text: string, format: string): readonly ParsedBibEntry[] =>
    toEntries(new Cite(text, { forceType: format, generateGraph: false })),

  toBibTex: (cslObj: CslObject): string => write([cslObj], "bibtex"),
  toBibTxt: (cslObj: CslObject): string => write([cslObj], "bibtxt"),
  /** What lists of items show. */
  toDisplayFromObj: (cslObj: CslObject): string => write([cslObj], "bibtxt").trim(),

  exportTo: (items: readonly BibItem[], format: ExportFormat): string =>
    format === "tolvane-json"
      ? JSON.stringify(items, null, 2)
      : write(
          items.map(({ cslObj }) => cslObj),
          format,
        ),
};

const write = (cslObjs: readonly CslObject[], format: Exclude<ExportFormat, "tolvane-json">) =>
  new Cite(cslObjs, { forceType: "@else/list+object", generateGraph: false }).format(format, {
    format: "text",
  });

const toEntries = ({ data }: Cite): readonly ParsedBibEntry[] => data.map((obj) => ({ obj }));

async function lookUp(data: string, dataFormat: string): Promise<readonly ParsedBibEntry[]> {
  // People copy a DOI together with what stands before it.
  const ids = data.trim().replace(/(https?:\/\/(dx\.)?doi\.org\/|\bdoi:\s*)(?=10\.)/gi, "");
  if (!ids) return [];
  return toEntries(await Cite.async(ids, { forceType: dataFormat, generateGraph: false }));
}

function parseJson(meta: BibItemMeta, text: string): readonly ParsedBibEntry[] {
  const value: unknown = JSON.parse(text);
  const parse = (record: unknown) => {
    if (typeof record !== "object" || !record) throw new Error("This is no list of items.");
    return toEntries(new Cite(record, { forceType: meta.dataFormat, generateGraph: false }));
  };
  if (!Array.isArray(value)) return parse(value);
  return value.flatMap((record) => {
    const assignedItem = { ...meta, data: JSON.stringify(record, null, 2) };
    return parse(record)
      .slice(0, 1)
      .map((entry) => ({ ...entry, assignedItem }));
  });
}
