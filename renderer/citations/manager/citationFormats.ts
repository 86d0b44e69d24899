import { Cite, plugins } from "@citation-js/core";
import "@citation-js/plugin-bibjson";
import "@citation-js/plugin-bibtex";
import "@citation-js/plugin-doi";
import "@citation-js/plugin-isbn";
import "@citation-js/plugin-pubmed";
import "@citation-js/plugin-ris";
import type { BibItem, BibItemMeta, CslObject } from "../types.ts";

// Written BibTeX has to have the very keys that citations have in LaTeX. Without this "smith-2001"
// would become "smith2001", and other items be named after their author and title.
Object.assign(plugins.config.get("@bibtex").format, { useIdAsLabel: true, checkLabel: false });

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

  toBibTex: (cslObj: CslObject): string => writeBibTex([cslObj], "bibtex"),
  toBibTxt: (cslObj: CslObject): string => writeBibTex([cslObj], "bibtxt"),
  /** What lists of items show: without the braces that keep capitals in BibTeX. */
  toDisplayFromObj: (cslObj: CslObject): string =>
    writeBibTex([cslObj], "bibtxt").trim().replace(/[{}]/g, ""),

  exportTo(items: readonly BibItem[], format: ExportFormat): string {
    const cslObjs = items.map(({ cslObj }) => cslObj);
    switch (format) {
      case "tolvane-json":
        return JSON.stringify(items, null, 2);
      case "bibtex":
      case "bibtxt":
        return writeBibTex(cslObjs, format);
      default:
        return write(cslObjs, format);
    }
  },
};

const write = (cslObjs: readonly CslObject[], format: string): string =>
  new Cite(cslObjs, { forceType: "@else/list+object", generateGraph: false }).format(format, {
    format: "text",
  });

/** Some programs give their items a second key, which BibTeX would take. */
const writeBibTex = (cslObjs: readonly CslObject[], format: "bibtex" | "bibtxt"): string =>
  write(
    cslObjs.map(({ "citation-key": _, ...cslObj }) => cslObj),
    format,
  );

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
