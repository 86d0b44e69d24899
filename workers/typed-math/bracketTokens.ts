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

/** What nobody puts into brackets but as the arguments of a function: x, or x₁, y. */
export const isLetterList = (tokens: CasTokens): boolean =>
  tokens[0]?.type === "text-token" &&
  tokens.every(
    (token) =>
      token.type === "coma-token" ||
      (token.type === "text-token" && /^\p{L}$/u.test(token.text)) ||
      isSubscript(token),
  );

/** Without a power above it. */
export const isSubscript = (token: CasToken): boolean =>
  token.type === "container-token" && token.groupType === "power-index" && token.power.length === 0;
