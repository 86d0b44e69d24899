/** Element keys that name a kind of content, and the margins that strip unused letter space. */
export const layoutConstants = {
  textSymbolElementName: "textValue",
  rawLatexSymbolElementName: "rawLatexValue",
  theoremSymbolElementName: "theorem",
  /** Below a last line without descending letters, in em. */
  lowerSmallMarginBottomEm: -0.15,
  /** Above a first line without tall letters, in em. */
  upperSmallMarginTopEm: -0.24,
} as const;
