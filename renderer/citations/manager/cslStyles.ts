import builtInXml from "@citation-js/plugin-csl/lib-mjs/styles.json";
import type { CslStyleRef } from "../../model/records/citationRecords.ts";

const builtIn: readonly CslStyleRef[] = [
  { key: "apa", display: "American Psychological Association 7th edition" },
  { key: "vancouver", display: "Vancouver" },
  { key: "harvard1", display: "Harvard reference format 1 (deprecated)" },
];

const largestStyle = 1024 * 1024;

/** The styles that need no download, and the test that every other one has to pass. */
export const cslStyles = {
  builtIn,
  /** Begins the keys of styles that a user entered. */
  customKey: "csl-custom-",
  isBuiltIn: (key: string): boolean => builtIn.some((style) => style.key === key),
  getBuiltInXml: (key: string): string | undefined =>
    cslStyles.isBuiltIn(key) ? (builtInXml as Record<string, string>)[key] : undefined,

  /** Styles come with documents, from files and by paste: what is none is refused here. */
  parse(xml: string): Element {
    if (xml.length > largestStyle) throw new Error("The style is too large.");
    // A document type could make a small text grow without end.
    if (/<!(doctype|entity)/i.test(xml)) throw new Error("Styles have no document type.");
    const root = new DOMParser().parseFromString(xml.trim(), "text/xml").documentElement;
    const problem = root.querySelector("parsererror div")?.textContent;
    if (problem) throw new Error(problem);
    if (root.localName !== "style") throw new Error("This is no CSL style.");
    return root;
  },
};
