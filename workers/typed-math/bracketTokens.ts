import type { CasToken, CasTokens } from "./types.ts";

export const isOpenBracket = (token: CasToken | undefined): boolean =>
  token?.type === "bracket-token" && token.state === "open";

export const isCloseBracket = (token: CasToken | undefined): boolean =>
  token?.type === "bracket-token" && token.state === "close";

/** What stands between the bracket at an index and the one that closes it. */
export function readGroup(tokens: CasTokens, open: number): CasTokens {
  let depth = 0;
  for (let index = open; index < tokens.length; index++) {
    if (isOpenBracket(tokens[index])) depth++;
    else if (isCloseBracket(tokens[index])) depth--;
    if (depth === 0) return tokens.slice(open + 1, index);
  }
  throw new Error("End input unexpected");
}

/** What nobody puts into brackets but as the arguments of a function: x, or x₁, y, or the complement of
 * an event. */
export const isLetterList = ([first, ...others]: CasTokens): boolean =>
  first !== undefined &&
  isLetter(first) &&
  others.every(
    (token) =>
      token.type === "coma-token" || isLetter(token) || isSubscript(token) || isComplement(token),
  );

/** With an accent or without, but no unit. */
const isLetter = (token: CasToken): boolean =>
  token.type === "text-token"
    ? /^\p{L}$/u.test(token.text)
    : token.type === "encoded-var-token" && !token.name.startsWith('"');

/** The power of Aᶜ. */
const isComplement = (token: CasToken): boolean => {
  if (token.type !== "container-token" || token.groupType !== "power-index") return false;
  const [sign, ...others] = token.power;
  return sign?.type === "text-token" && /^[cC∁]$/.test(sign.text) && others.length === 0;
};

/** Without a power above it. */
export const isSubscript = (token: CasToken): boolean =>
  token.type === "container-token" && token.groupType === "power-index" && token.power.length === 0;
