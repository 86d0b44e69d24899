import { decimalComma } from "../../model/records/decimalComma.ts";

/** What looks the same is the same to a search: the fixed and narrow blanks of French, curved
 * apostrophes and quotes, and an accent that is a character of its own. The number of characters that
 * a reader sees stays. */
export const toComparable = (text: string): string =>
  text
    .toLowerCase()
    .normalize()
    .replaceAll(decimalComma, ",")
    .replace(/[\u00a0\u2002-\u200a\u202f]/g, " ")
    .replace(/[‘’‚ʼ]/g, "'")
    .replace(/[“”„]/g, '"')
    .replace(/[‐‑]/g, "-");
