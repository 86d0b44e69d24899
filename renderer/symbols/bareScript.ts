import type { SpacingCategory } from "./spacingCategories.ts";
import { symbolRegistry } from "./symbolRegistry.ts";

/** All texts are plain, and "^" or "_" is the next script. */
export interface BareScript {
  readonly operator: "^" | "_";
  readonly content: string;
  /** The formula up to the script, with "_" at its end where that has an index, too. */
  readonly before: string;
}

/**
 * Whether a script without braces takes what comes next, too. In LaTeX it holds one sign, here also a
 * number, what stands behind a minus, a bracket, and scripts of its own: "x^10", "x^(n+1)", "e^-x^2".
 * Both the keys and the LaTeX that was typed as a whole ask here.
 *
 * @param isWaiting it lacks a sign
 */
export function takesNext(
  { operator, content, before }: BareScript,
  next: string,
  isWaiting = content === "-",
): boolean {
  if (isOpen(content)) return true;
  if (!isWaiting) {
    const isNumber = /(?:[\d.]|\ufe00)$/.test(content) && /^(?:\.|,\ufe00|\{,\})?\d/.test(next);
    return isNumber || next.startsWith(operator);
  }
  // The minus stands alone in "0^-)", "|x^-|" and "x^-+y", and as the charge of an ion: "OH^-(aq)". Behind
  // other letters a bracket has the exponent: "Ae^-(x+1)".
  const isClosingBar = next.startsWith("|") && isOpen(before.replace(/[^|]/g, ""));
  const isBehindCharge = next.startsWith("(") && /(?:\p{Lu}[a-df-z]?|_)$/u.test(before);
  return !(/^[)}\s]/.test(next) || isClosingBar || isBehindCharge || joins(next, 0));
}

/** A bracket or the bar of an absolute value waits for its other half. */
export const isOpen = (text: string): boolean =>
  count(text, /[({]/g) > count(text, /[)}]/g) || count(text, /\|/g) % 2 === 1;

/** No term ends, or begins, with the sign there, as in "k=1", "π/2" and "∂D". */
export function joins(text: string, index: 0 | -1): boolean {
  const sign = Array.from(text).at(index);
  if (sign === undefined || sign === "/" || sign === "∂") return true;
  return joiningCategories.has(symbolRegistry.categoryByUnicodeChar(sign));
}

export const joiningCategories: ReadonlySet<SpacingCategory> = new Set([
  "Binary",
  "Punctuation",
  "Relation",
  "Vary",
]);

const count = (text: string, signs: RegExp) => text.match(signs)?.length ?? 0;
