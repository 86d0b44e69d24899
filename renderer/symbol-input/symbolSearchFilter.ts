import Fuse from "fuse.js";
import type { SymbolInfo } from "../symbols/types.ts";

// An index costs as much as several searches, and a list lives longer than a search text.
const indexes = new WeakMap<readonly SymbolInfo[], Fuse<SymbolInfo>>();

export const symbolSearchFilter = {
  /** The entries that match the query, the best first; all of them without a query. */
  filter(infos: readonly SymbolInfo[], query: string | undefined): readonly SymbolInfo[] {
    if (!query) return infos;
    const text = query.length > 1 ? withoutBackslash(query) : query;
    const matches = getIndex(infos)
      .search(text)
      .map(({ item }) => item);
    // The score alone puts \bigcap, whose family word is "cap", before \cap.
    const hasName = ({ names }: SymbolInfo) =>
      names.some((name) => withoutBackslash(name) === text);
    // Templates, and what manages them, have names of words, which nobody writes as they stand.
    const typed = text.toLowerCase();
    const hasWords = ({ names: [name = ""], searchText = name, type }: SymbolInfo) =>
      text.length > 1 &&
      (type === "template" || type === "settings") &&
      !name.startsWith("\\") &&
      searchText.toLowerCase().includes(typed);
    const first = [...matches.filter(hasName), ...infos.filter(hasWords)];
    return [...first, ...matches.filter((info) => !first.includes(info))];
  },
};

function getIndex(infos: readonly SymbolInfo[]): Fuse<SymbolInfo> {
  let index = indexes.get(infos);
  if (!index) {
    index = new Fuse(infos, {
      isCaseSensitive: true,
      // A looser search offers \backslash to who types "frac" where there are no fractions.
      threshold: 0.4,
      keys: [
        { name: "names", weight: 0.4, getFn: ({ names }) => names.map(withoutBackslash) },
        { name: "filterTag", weight: 0.4, getFn: ({ filterTag }) => filterTag ?? "" },
        { name: "description", weight: 0.2, getFn: ({ description }) => description ?? "" },
      ],
    });
    indexes.set(infos, index);
  }
  return index;
}

const withoutBackslash = (text: string): string => (text.startsWith("\\") ? text.slice(1) : text);
