import { isOpenBracket, readGroup } from "./bracketTokens.ts";
import type { CasToken, CasTokens } from "./types.ts";

/** Text that wasn't typed in the editor has signs in place of raised boxes: x^2, e^(-x), 2^-x. */
export function raiseTypedPowers(tokens: CasTokens): CasTokens {
  if (!tokens.some(isCaret)) return tokens;
  const rest = [...tokens].reverse();
  const raised: CasToken[] = [];
  for (let token = rest.pop(); token; token = rest.pop()) {
    if (!isCaret(token)) raised.push(token);
    else {
      const power = takeExponent(rest);
      raised.push({
        type: "container-token",
        groupType: "power-index",
        power,
        readIndex: () => [],
      });
    }
  }
  return raised;
}

const isCaret = (token: CasToken): boolean => token.type === "op-token" && token.op === "^";

/** A group, or one number or letter; both with their sign. The next token is the last one. */
function takeExponent(rest: CasToken[]): CasTokens {
  const token = rest.pop();
  if (!token) throw new Error("Unexpected end input");
  if (token.type === "op-token" && /^[+-]$/.test(token.op)) return [token, ...takeExponent(rest)];
  if (token.type === "text-token") {
    const [letter = "", ...letters] = token.text;
    if (letters.length > 0) rest.push({ ...token, text: letters.join("") });
    return [{ ...token, text: letter }];
  }
  if (!isOpenBracket(token)) return [token];
  const inner = readGroup([token, ...rest.toReversed()], 0);
  rest.length -= inner.length + 1;
  return raiseTypedPowers(inner);
}
