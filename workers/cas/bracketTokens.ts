import type { CasToken, CasTokens } from "./types.ts";

export const isOpenBracket = (token: CasToken | undefined): boolean =>
  token?.type === "bracket-token" && token.state === "open";

export const isCloseBracket = (token: CasToken | undefined): boolean =>
  token?.type === "bracket-token" && token.state === "close";

/** The tokens up to the bracket that closes the group in which the list begins, and those behind it. */
export function splitAtClose(tokens: CasTokens): {
  readonly inner: CasTokens;
  readonly rest: CasTokens;
} {
  let depth = 1;
  const close = tokens.findIndex((token) => {
    if (isOpenBracket(token)) depth++;
    else if (isCloseBracket(token)) depth--;
    return depth === 0;
  });
  if (close < 0) throw new Error("End input unexpected");
  return { inner: tokens.slice(0, close), rest: tokens.slice(close + 1) };
}

/** What nobody puts into brackets but as the arguments of a function: x, or x, y. */
export const isLetterList = (tokens: CasTokens): boolean =>
  tokens.length > 0 &&
  tokens.every(
    (token) =>
      token.type === "coma-token" || (token.type === "text-token" && /^\p{L}$/u.test(token.text)),
  );
