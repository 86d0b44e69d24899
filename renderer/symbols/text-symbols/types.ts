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

/** The names are separated by blanks. The first one is how LaTeX writes the character in
 * mathematics. */
export type TextSymbolRow = readonly [
  symbol: string,
  names: string,
  description: string,
  category?: SpacingLetter,
];
