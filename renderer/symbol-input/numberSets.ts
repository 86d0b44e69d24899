import type { SymbolInfo } from "../symbols/types.ts";

/**
 * Many papers define "\R" for the real numbers, and their writers type it everywhere. In LaTeX that is
 * read it is what its author has defined.
 */
export const numberSets = {
  /** The second backslash of "\\C" begins no name. */
  expand: (latex: string): string =>
    latex.replace(/\\(?:([CNQRZ])(?![a-zA-Z])|[\s\S])/g, (command, letter) =>
      letter ? `\\mathbb{${letter}}` : command,
    ),

  withShortName(info: SymbolInfo): SymbolInfo {
    const [, letter] = /^\\mathbb\{([CNQRZ])\}$/.exec(info.names[0] ?? "") ?? [];
    return letter ? { ...info, names: [...info.names, `\\${letter}`] } : info;
  },
};
