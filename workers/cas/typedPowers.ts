/*
 * Replaces each typed "^" by the container token that a raised box gives, leaving its base where
 * it is. takeExponent cuts the exponent off what follows, and the search then goes on in the rest
 * and inside bracketed exponents.
 */
import { splitAtClose } from "./bracketTokens.ts";
import type { CasToken, CasTokens } from "./types.ts";

/** Text that wasn't typed in the editor has signs in place of raised boxes: x^2, e^(-x), 2^-x. */
export function raiseTypedPowers(tokens: CasTokens): CasTokens {
  const caret = tokens.findIndex(isCaret);
  if (caret < 0) return tokens;
  const { power, rest } = takeExponent(tokens.slice(caret + 1));
  // Nothing behind the caret, or only signs, as in "x^-", gives an empty power.
  if (power.length === 0) throw new Error("Unexpected end input");
  const raised: CasToken = {
    type: "container-token",
    groupType: "power-index",
    power,
    readIndex: () => [],
  };
  return [...tokens.slice(0, caret), raised, ...raiseTypedPowers(rest)];
}

const isCaret = (token: CasToken): boolean => token.type === "op-token" && token.op === "^";

/** A group, or one number or letter; both with their sign. */
function takeExponent([first, ...others]: CasTokens): {
  readonly power: CasTokens;
  readonly rest: CasTokens;
} {
  if (!first) return { power: [], rest: [] };
  if (first.type === "op-token" && /^[+-]$/.test(first.op)) {
    const { power, rest } = takeExponent(others);
    return { power: power.length > 0 ? [first, ...power] : [], rest };
  }
  if (first.type === "text-token") {
    // Only the first letter is raised: x^ab is x to the a, times b.
    const [letter = "", ...letters] = first.text;
    const rest = letters.length > 0 ? [{ ...first, text: letters.join("") }, ...others] : others;
    return { power: [{ ...first, text: letter }], rest };
  }
  if (first.type !== "bracket-token") return { power: [first], rest: others };
  // The brackets themselves are dropped, since the container already encloses the power.
  const { inner, rest } = splitAtClose(others);
  return { power: raiseTypedPowers(inner), rest };
}
