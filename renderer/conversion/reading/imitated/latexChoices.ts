// Definitions that only ask whether something is given, or whether two signs are the same, can be
// understood: one of two texts stands there.
import { findGroupEnd } from "../latexGroups.ts";
import { noValue } from "../latexMacros.ts";

/** A comparison of two signs, of which some are arguments. */
const comparison =
  /\\ifx\s*(\\[a-zA-Z]+\s*|#\d|[^\s#])\s*(\\[a-zA-Z]+\s*|#\d|[^\s#])((?:(?!\\(?:if|else|fi))[\s\S]){0,500})(?:\\else(?![a-zA-Z])((?:(?!\\(?:if|fi))[\s\S]){0,500}))?\\fi(?![a-zA-Z])\s?/g;
/** The same in a formula and in text. */
const mathOrText =
  /\\ifmmode(?![a-zA-Z])\s*((?:(?!\\(?:if|else|fi))[\s\S]){0,500})\\else(?![a-zA-Z])(?:(?!\\(?:if|fi))[\s\S]){0,500}\\fi(?![a-zA-Z])\s?/g;

/** Nothing where it asks for numbers and switches, which nobody knows here. */
type Decision = (given: string) => boolean | undefined;
const isEmpty = (given: string): boolean => given.trim() === "";

/** By what they ask of their first argument. One of the two behind it stands there. */
const choices: Readonly<Record<string, Decision>> = {
  IfBooleanTF: (given) => given === "*",
  IfNoValueTF: (given) => given === noValue,
  IfValueTF: (given) => given !== noValue,
  ifblank: isEmpty,
  ifstrempty: isEmpty,
  ifthenelse: (given) => {
    if (!given.trim().startsWith("\\equal")) return undefined;
    const [, one, other] = equality.exec(given) ?? [];
    return one !== undefined && one.trim() === other?.trim();
  },
  notblank: (given) => !isEmpty(given),
};
const equality = /^\s*\\equal\s*\{([^{}]*)\}\s*\{([^{}]*)\}\s*$/;
const choice = new RegExp(`\\\\(${Object.keys(choices).join("|")})\\s*\\{`, "g");

/** @param text with its arguments in their places */
export const decide = (text: string): string =>
  choose(
    text
      .replace(mathOrText, "\\ensuremath{$1}")
      .replace(comparison, (_, one: string, other: string, then: string, otherwise = "") =>
        one.trim() === other.trim() ? then : otherwise,
      ),
  );

function choose(text: string): string {
  const pattern = new RegExp(choice);
  let [output, next] = ["", 0];
  for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
    const groups: string[] = [];
    const opening = /\s*\{/y;
    opening.lastIndex = pattern.lastIndex - 1;
    while (groups.length < 3 && opening.test(text)) {
      const start = opening.lastIndex;
      const end = findGroupEnd(text, start);
      if (end === undefined) break;
      groups.push(text.slice(start, end));
      opening.lastIndex = end + 1;
    }
    if (groups.length < 3) break;
    const behind = opening.lastIndex;
    const [given = "", then = "", otherwise = ""] = groups;
    const isSo = choices[found[1] as string]?.(given);
    if (isSo === undefined) continue;
    output += text.slice(next, found.index) + choose(isSo ? then : otherwise);
    next = behind;
    pattern.lastIndex = next;
  }
  return output + text.slice(next);
}
