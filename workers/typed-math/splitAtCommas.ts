import type { CasToken, CasTokens } from "./types.ts";

/** Into the equations of a system, or the two formulas of a curve. Functions keep their commas. */
export function splitAtCommas(tokens: CasTokens): readonly CasTokens[] {
  const parts: CasToken[][] = [[]];
  let depth = 0;
  for (const token of tokens) {
    if (token.type === "bracket-token") depth += token.state === "open" ? 1 : -1;
    if (token.type === "coma-token" && depth <= 0) parts.push([]);
    else parts.at(-1)?.push(token);
  }
  return parts;
}
