import type { SpacingLetter } from "../spacingCategories.ts";

/** Characters of one kind. */
export interface TextSymbolGroup {
  /** The family word that the suggestion filter finds them by, such as "arrow". */
  readonly tag: string;
  readonly category: SpacingLetter;
  /** Known to LaTeX, but offered in no list. */
  readonly isHidden?: boolean;
  readonly symbols: readonly TextSymbolRow[];
}

/** The names are separated by blanks. The first one is what LaTeX needs to write the character in
 * mathematics. A name of letters only is a command, whose backslash is left out. */
export type TextSymbolRow = readonly [
  symbol: string,
  names: string,
  description: string,
  category?: SpacingLetter,
];
