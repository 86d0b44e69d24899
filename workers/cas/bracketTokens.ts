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
