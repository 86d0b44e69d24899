/*
 * Walks through the tokens once and copies them, but where a decimal number is followed by the
 * conjugate of bare digits, it takes the number back and puts an exact fraction in brackets in its
 * place.
 */
import { closeBracket, openBracket } from "./textTokens.ts";
import type { CasToken, CasTokens } from "./types.ts";

/** Over the last decimals of a number a bar means no conjugate: 0.16 with a bar over the 6 is 1/6. */
export function readRecurringDecimals(tokens: CasTokens): CasTokens {
  const read: CasToken[] = [];
  for (let index = 0; index < tokens.length; index++) {
    const token = tokens[index] as CasToken;
    const digits = token.type === "name-token" && token.text === "conjugate" && tokens[index + 2];
    const number = read.at(-1);
    const [, whole = "", decimals = ""] =
      (number?.type === "number-token" && /^(\d*)\.(\d*)$/.exec(number.text)) || [];
    const isRecurring = digits && digits.type === "number-token" && /^\d+$/.test(digits.text);
    if (isRecurring && whole) {
      const before = whole + decimals;
      // For 0.1 with a bar over a following 6, this is 16 − 1 = 15, over 90. BigInt keeps long
      // numbers exact.
      const enumerator = String(BigInt(before + digits.text) - BigInt(before));
      const denominator = "9".repeat(digits.text.length) + "0".repeat(decimals.length);
      read.splice(-1, 1, openBracket("("), fraction(enumerator, denominator), closeBracket(")"));
      // With the loop's own step, this passes the name, both brackets and the digits.
      index += 3;
    } else read.push(token);
  }
  return read;
}

const fraction = (enumerator: string, denominator: string): CasToken => ({
  type: "container-token",
  groupType: "frac",
  enumerator: [{ type: "number-token", text: enumerator }],
  denominator: [{ type: "number-token", text: denominator }],
});
