/** The commands that set letters of a formula in another alphabet, in the order of menus. Formulas are
 * set in "\mathnormal" anyway. */
export const mathAlphabets: readonly string[] = [
  "\\mathrm",
  "\\mathbf",
  "\\boldsymbol",
  "\\mathit",
  "\\mathbb",
  "\\mathcal",
  "\\mathscr",
  "\\mathfrak",
  "\\mathsf",
  "\\mathtt",
];
