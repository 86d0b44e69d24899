import { accentSuffixes } from "./accentSuffixes.ts";
import { toEditorLetters } from "./editorLetters.ts";

const usualUnknowns = Array.from("xyztuvws𝜃𝜑𝜙rpqnmkabcd");

/** The letters that people solve for come first. With a subscript, a letter is rather a given value
 * than without: v₀ beside v. */
export function rankUnknown(name: string): number {
  const [letter = "", ...others] = toEditorLetters(name.replace(accent, "$1"));
  const place = usualUnknowns.indexOf(letter);
  return 2 * (place < 0 ? usualUnknowns.length : place) + Math.sign(others.length);
}

const accent = new RegExp(`^(.)(?:${[...accentSuffixes.values()].join("|")})`, "u");
