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
  }

  export const plugins: {
    readonly config: { get(plugin: string): { readonly format: object } };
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
