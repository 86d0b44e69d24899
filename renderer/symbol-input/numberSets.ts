import type { SymbolInfo } from "../symbols/types.ts";

/**
 * Many papers define "\R" for the real numbers, and their writers type it everywhere. In LaTeX that is
 * read it is what its author has defined.
 */
export const numberSets = {
  expand: (latex: string): string => latex.replace(/\\([CNQRZ])(?![a-zA-Z])/g, "\\mathbb{$1}"),

  withShortName(info: SymbolInfo): SymbolInfo {
    const [, letter] = /^\\mathbb\{([CNQRZ])\}$/.exec(info.names[0] ?? "") ?? [];
    return letter ? { ...info, names: [...info.names, `\\${letter}`] } : info;
  },
};
