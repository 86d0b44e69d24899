// What we use of the citation packages, which have no types of their own.

declare module "@citation-js/core" {
  interface ParseOptions {
    readonly forceType: string;
    /** How the input became what it is, kept in every entry. */
    readonly generateGraph: false;
  }

  export class Cite {
    constructor(data: unknown, options: ParseOptions);
    static async(data: unknown, options: ParseOptions): Promise<Cite>;
    readonly data: readonly Record<string, unknown>[];
    format(format: string, options: { readonly format: "text" }): string;
    format(format: string, options: { readonly format: "object" }): readonly RawBibEntry[];
  }

  /** An entry of a BibTeX text, its fields still in TeX. */
  export interface RawBibEntry {
    readonly type: string;
    readonly label: string;
    readonly properties: Readonly<Record<string, string | number>>;
  }

  type Names = Readonly<Record<string, string>>;

  interface BibtexConfig {
    readonly format: object;
    readonly constants: {
      /** Signs by their commands, without the backslash. */
      readonly commands: Names;
      readonly mathCommands: Names;
      /** Raised and lowered signs, by "^" and "_". */
      readonly mathScripts: Readonly<Record<"^" | "_", Names>>;
      readonly diacritics: Names;
      readonly formattingEnvs: object;
      readonly formattingCommands: object;
      readonly argumentCommands: object;
      readonly fieldTypes: Readonly<Record<string, readonly string[]>>;
    };
  }

  export const plugins: {
    readonly config: { get(plugin: "@bibtex"): BibtexConfig };
    /** The first step of reading alone. */
    readonly input: { data(text: string, format: string): readonly RawBibEntry[] };
  };

  export const util: {
    /** To the version of CSL-JSON that the processor reads. */
    downgradeCsl(entries: readonly object[]): readonly Record<string, unknown>[];
  };
}

declare module "@citation-js/plugin-bibjson";
declare module "@citation-js/plugin-bibtex";
declare module "@citation-js/plugin-doi";
declare module "@citation-js/plugin-isbn";
declare module "@citation-js/plugin-pubmed";
declare module "@citation-js/plugin-ris";
declare module "@citation-js/plugin-wikidata";

declare module "citeproc" {
  interface CslSystem {
    retrieveItem(id: string): object | undefined;
    retrieveLocale(locale: string): string;
  }

  interface BibliographyInfo {
    readonly entry_ids: readonly (readonly string[])[];
  }

  export interface Engine {
    updateItems(ids: readonly string[]): void;
    makeBibliography(): readonly [info: BibliographyInfo, entries: readonly string[]] | false;
    makeCitationCluster(items: readonly { readonly id: string }[]): string;
  }

  const CSL: {
    readonly Engine: new (
      system: CslSystem,
      styleXml: string,
      locale: string,
      forceLocale: boolean,
    ) => Engine;
  };
  export default CSL;
}
