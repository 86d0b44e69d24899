/** What kind of symbol a character is, which decides the space around it in mathematics. */
export const spacingCategories = {
  N: "Normal",
  A: "Alphabetic",
  B: "Binary",
  C: "Closing",
  D: "Diacritic",
  F: "Fence",
  G: "Glyph",
  L: "Large",
  O: "Opening",
  P: "Punctuation",
  R: "Relation",
  S: "Space",
  U: "Unary",
  V: "Vary",
  X: "Special",
} as const;

export type SpacingLetter = keyof typeof spacingCategories;
export type SpacingCategory = (typeof spacingCategories)[SpacingLetter];
