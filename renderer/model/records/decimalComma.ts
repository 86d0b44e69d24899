/**
 * The comma of a number, as in "1,5", which has no room behind it: LaTeX writes it in braces. It is a
 * comma with a variation selector, which no font shows, so that it is one character everywhere.
 */
export const decimalComma = ",\ufe00";
