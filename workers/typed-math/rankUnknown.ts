import { accentSuffixes } from "./accentSuffixes.ts";
import { toEditorLetters } from "./editorLetters.ts";

const usualUnknowns = Array.from("xyztuvws𝜃𝜑𝜙rpqnmkabcd");

/** The letters that people solve for come first, and j, which is often a number, last. With a
 * subscript, a letter is rather a given value than without: v₀ beside v. An accent says nothing. */
export function rankUnknown(name: string): number {
  const [letter = "", ...others] = toEditorLetters(name.replace(accent, "$1"));
  const place = usualUnknowns.indexOf(letter);
  const isLast = letter === "j" && others.length === 0;
  return 2 * (place < 0 ? usualUnknowns.length + Number(isLast) : place) + Math.sign(others.length);
}

/** As SymPy spells it or as a sign. */
const accent = new RegExp(`^(.)(?:${[...accentSuffixes.values()].join("|")}|[\\p{M}′]+)`, "u");
