import { findAccentedLetter } from "../conversion/reading/composedSymbols.ts";
import { declaredStyles } from "../conversion/reading/latexCommands.ts";
import { findGroupEnd } from "../conversion/reading/latexGroups.ts";

/** "a \over b": what stands before it in its part of the formula goes above. */
export const infix = /^\\?(?:over|choose)(?!\p{L}).*\S/u;

/** A letter of words that has a name, with its accent or without. Among words a blank only ends that. */
export const namedLetter = /^(?:[`'^"~=.]\\)?(?:ss|ae|AE|oe|OE|aa|o|O|l|L|i|j)$/;

/**
 * The group of a command that LaTeX wants in braces: "{\em so}", "Gr{\"o}{\ss}e", "{n \choose k}". Its
 * "{" stands in the document when the box opens, and what is typed there goes up to its "}". Around other
 * commands braces are signs, as in "{\alpha, \beta}".
 *
 * @param typed without its backslash
 * @param before what stands before that
 */
export function findCommandGroup(
  typed: string,
  before: string,
  isMath: boolean,
): "open" | "closed" | undefined {
  const isGroup = before.endsWith("{")
    ? needsGroup(typed, isMath)
    : isMath && infix.test(typed) && before.split("{").length > before.split("}").length;
  if (!isGroup) return undefined;
  return findGroupEnd(typed, 0) === undefined ? "open" : "closed";
}

function needsGroup(typed: string, isMath: boolean): boolean {
  const [name = ""] = /^\\[a-zA-Z]*/.exec(`\\${typed}`) ?? [];
  return (
    Object.hasOwn(declaredStyles, name) ||
    /^\\(?:cal|color)$/.test(name) ||
    (!isMath && (namedLetter.test(name.slice(1)) || findAccentedLetter(`\\${typed}`) !== undefined))
  );
}
