import { namedLetter } from "./findCommandGroup.ts";

/** The word before is a path or a pattern: a drive, the folder above, or one with a backslash already. */
export const inPath = /(?<![\p{L}\p{M}\p{N}_\ufffc]['’]?)[a-zA-Z]:$|(?<!\S)\.\.$|\\[^\s{}]*$/u;

/** The accents that a blank may part from their letter, as in "Erd\H os", but not in "h\v lines". */
const accentInWord = /^(?:H [ou]|c [cst]|k [ae]|r u|u [ag]|v [cenrsz])$/;

/**
 * Whether the backslash in a text is that sign, as most people know it: in paths, dates and patterns,
 * between quotation marks or sets. Who searches for something begins behind a blank.
 *
 * @param typed what stands behind it
 * @param sign the next one, a line break for Enter
 * @param before what stands before it
 */
export function isPlainBackslash(typed: string, sign: string, before: string): boolean {
  const isInPath = inPath.test(before);
  if (typed === "") return sign === "\n" ? /[^\s([{"'“„«‘]$/.test(before) : /\d/.test(sign);
  if (typed === " ") return isInPath || !/\S$/.test(before);
  if (/^[/<>!?@+*”“’‘»«]$/.test(typed)) return true;
  // "Donau\-dampf" has none.
  if (typed === "-") return isInPath || !/\p{L}$/u.test(before) || !/\p{L}/u.test(sign);
  if (/^["'`^~=.]$/.test(typed)) return isInPath || /[\s.,;:!?)]/.test(sign);
  if (/^[,;:]$/.test(typed)) return isInPath || (sign === " " && !/\S$/.test(before));
  if (/^[Hbcdkruv] $/.test(typed) && /\S$/.test(before)) {
    return !accentInWord.test(typed + sign) || !/\p{Ll}$/u.test(before);
  }
  const isShort = namedLetter.test(typed) || /^[Hbcdkrtuv]$/.test(typed);
  return isInPath && isShort && !/\p{L}/u.test(sign);
}
