import { functionNames } from "./functionNames.ts";
import type { CasToken, CasTokens } from "./types.ts";

/** Finds the functions in "xsinx" and "cos2x", which people type without brackets or a backslash:
 * nobody means the product of these letters. */
export function splitTypedFunctions(tokens: CasTokens): CasTokens {
  return tokens.flatMap((token, index) =>
    token.type === "text-token" && !functionNames.has(token.text)
      ? splitText(token.text, tokens[index + 1])
      : [token],
  );
}

function splitText(text: string, next: CasToken | undefined): CasTokens {
  const [, before = "", name, after = ""] = elementaryFunction.exec(text) ?? [];
  // What has its bracket is found with it, and a name without anything behind it is no function.
  const hasArgument = after || next?.type === "number-token" || next?.type === "container-token";
  if (!name || !hasArgument) return [{ type: "text-token", text }];
  // The arc function, or a times the sine?
  if (before.endsWith("a") && functionNames.has(`a${name}`)) {
    throw new Error(`Unclear argument:a${name}`);
  }
  return [...asText(before), { type: "name-token", text: name }, ...splitRest(after, next)];
}

/** In "sinxcos(x)" the sine ends where the cosine begins. */
function splitRest(text: string, next: CasToken | undefined): CasTokens {
  const [, before = "", name] = functionAtEnd.exec(text) ?? [];
  if (name && next) return [...splitText(before, undefined), { type: "name-token", text: name }];
  return text ? splitText(text, next) : [];
}

const asText = (text: string): CasTokens => (text ? [{ type: "text-token", text }] : []);

const names = "cosec|(?:arc)?(?:sin|cos|tan|cot|sec|csc)h?|log|ln|exp|sqrt|cbrt";
const elementaryFunction = new RegExp(`^(.*?)(${names})(.*)$`, "s");
const functionAtEnd = new RegExp(`^(.+?)(${names})$`, "s");
