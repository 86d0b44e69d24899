import { decimalComma } from "../../model/records/decimalComma.ts";

/** Without what no search asks for: case, and whether an accent is a character of its own. The number
 * of characters that a reader sees stays. */
export const toComparable = (text: string): string =>
  text.toLowerCase().normalize().replaceAll(decimalComma, ",");

/** The signs of the keyboard, with those that print in their place: the fixed and narrow blanks of
 * French, curved apostrophes and quotes, hyphens. */
const printedSigns: Readonly<Record<string, string>> = {
  " ": "[ \u00a0\u2002-\u200a\u202f]",
  "'": "['‘’‚ʼ]",
  '"': '["“”„]',
  "-": "[-‐‑]",
};

/**
 * What finds the text among comparable ones, as the source of a pattern. A sign of the keyboard finds
 * all that look like it; one of those finds only itself, so that „ can be replaced and “ stays.
 */
export const toSearchPattern = (search: string): string =>
  toComparable(search).replace(/[^\p{L}\p{N}]/gu, (sign) => printedSigns[sign] ?? `\\${sign}`);
