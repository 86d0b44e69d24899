import type { CasToken, CasTokens } from "./types.ts";

/** Finds the functions in "xsinx" and "cos2x", which people type without brackets or a backslash:
 * nobody means the product of these letters. */
export function splitTypedFunctions(tokens: CasTokens, knownNames: ReadonlySet<string>): CasTokens {
  return tokens.flatMap((token, index) =>
    token.type === "text-token" && !knownNames.has(token.text)
      ? splitText(token.text, tokens[index + 1])
      : [token],
  );
}

function splitText(text: string, next: CasToken | undefined): CasTokens {
  const [, before = "", name, after = ""] = elementaryFunction.exec(text) ?? [];
  // What has its bracket is found with it, and a name without anything behind it is no function.
  const hasArgument = after || next?.type === "number-token" || next?.type === "container-token";
  if (!name || !hasArgument) return [{ type: "text-token", text }];
  return [...asText(before), { type: "name-token", text: name }, ...splitRest(after, next)];
}

/** In "sinxcos(x)" the sine ends where the cosine begins. */
function splitRest(text: string, next: CasToken | undefined): CasTokens {
  const [, before = "", name] = functionAtEnd.exec(text) ?? [];
  if (name && next) return [...splitText(before, undefined), { type: "name-token", text: name }];
  return text ? splitText(text, next) : [];
}

const asText = (text: string): CasTokens => (text ? [{ type: "text-token", text }] : []);

const names = "(?:arc)?(?:sin|cos|tan|cot|sec|csc)h?|log|ln|exp";
const elementaryFunction = new RegExp(`^(.*?)(${names})(.*)$`, "s");
const functionAtEnd = new RegExp(`^(.+?)(${names})$`, "s");
