import { toEditorLetters } from "./editorLetters.ts";

/** The D of "D(10) = 61": nobody begins an equation with such a product. Behind the sign people do,
 * as in "F = m(9.81)". */
export function findValuedFunctions(text: string): ReadonlySet<string> {
  return new Set(Array.from(text.matchAll(functionValue), ([letter]) => toEditorLetters(letter)));
}

/** A sum in the brackets may well be a factor, as in "K(1 + 0.05) = 525". */
const functionValue = /(?<=(?:^|[|[,;])\s*)\p{L}(?=\s*\(\s*[-−]?[^\p{L}()=+−-]+\)\s*=)/gu;
