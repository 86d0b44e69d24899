import { functionNames } from "./functionNames.ts";
import type { CasToken, CasTokens } from "./types.ts";

/** Finds the functions in "xsinx" and "cos2x", which people type without brackets or a backslash:
 * nobody means the product of these letters. */
export function splitTypedFunctions(tokens: CasTokens): CasTokens {
  return tokens.flatMap((token, index) => {
    if (token.type !== "text-token" || functionNames.has(token.text)) return [token];
    const next = tokens[index + 1];
    // What has its bracket is found with it.
    return splitText(token.text, next?.type === "bracket-token" && next.state === "open");
  });
}

function splitText(text: string, hasBracket: boolean): CasTokens {
  const [, before = "", name = "", after = ""] = elementaryFunction.exec(text) ?? [];
  if (!name || (!after && hasBracket)) return toTokens(text);
  // The arc function, or a times the sine?
  if (before.endsWith("a") && functionNames.has(`a${name}`)) {
    throw new Error(`Unclear argument:a${name}`);
  }
  return [...toTokens(before), { type: "name-token", text: name }, ...splitRest(after, hasBracket)];
}

/** In "sinxcos(x)" the sine ends where the cosine begins. */
function splitRest(text: string, hasBracket: boolean): CasTokens {
  const [, before = "", name] = functionAtEnd.exec(text) ?? [];
  return name
    ? [...splitText(before, false), { type: "name-token", text: name }]
    : splitText(text, hasBracket);
}

const toTokens = (text: string): readonly CasToken[] =>
  text ? [{ type: "text-token", text }] : [];

const names =
  "cosec|ar(?:sin|sen|cos|tan|cot)h|(?:arc)?(?:sin|sen|cos|tan|cot|sec|csc)h?|log|ln|exp|sqrt|cbrt";
const elementaryFunction = new RegExp(`^(.*?)(${names})(.*)$`, "s");
const functionAtEnd = new RegExp(`^(.+?)(${names})$`, "s");

/** Functions that may stand before their argument without brackets. */
export const isPlainFunction = (name: string): boolean =>
  new RegExp(`^(${names}|lg|abs|sgn|sign|floor|ceil)$`).test(name);
