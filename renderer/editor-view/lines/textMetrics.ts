import { glyphExtentClasses } from "./glyphExtentClasses.ts";

/** A text, or its graphemes. */
type AnyText = { toString(): string };

export const textMetrics = {
  isAnyUpperBig: (text: AnyText): boolean => Array.from(text.toString()).some(isTall),
  isAnyLowerBig: (text: AnyText): boolean => Array.from(text.toString()).some(isDeep),
  isUpperSmall: (text: AnyText): boolean => !textMetrics.isAnyUpperBig(text),

  /** One letter whose tall stroke stands left, or right. */
  isUpperLeftSign: (text: string): boolean => /^[bhk]$/.test(text),
  isUpperRightSign: (text: string): boolean => /^[dfj]$/.test(text),
};

function isTall(character: string): boolean {
  const plain = plainForm(character);
  const extent = glyphExtentClasses.get(plain.charCodeAt(0));
  if (extent) return extent !== "l";
  return !/[a-zαεϵικνοπϖστυωϰ+\-=<>~\u2190-\u22ff\u27c0-\u27ff\u2900-\u2aff]/.test(plain);
}

function isDeep(character: string): boolean {
  const extent = glyphExtentClasses.get(plainForm(character).charCodeAt(0));
  return extent === "b" || extent === "l";
}

/** The letter whose slanted, bold or other form the character is: formulas hold 𝛽 for a β. */
function plainForm(character: string): string {
  // Unicode takes both forms of phi for one letter.
  if (/[𝛟𝜙𝝓𝞍𝟇]/u.test(character)) return "ϕ";
  return /[\u{1d400}-\u{1d7ff}]/u.test(character) ? character.normalize("NFKC") : character;
}
