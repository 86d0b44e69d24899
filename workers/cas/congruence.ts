/*
 * Rewrites a congruence as a difference, a modulo operator and a comparison with 0. Spaces go
 * first, then the last mod parts the formula before it from the modulus behind it. Each relation
 * in the formula yields one difference, and those of a chain are joined by ∧. Tokens that are no
 * congruence are returned as they came, spaces included.
 */
import { isOpenBracket, readGroup } from "../typed-math/bracketTokens.ts";
import { closeBracket, openBracket } from "../typed-math/textTokens.ts";
import type { CasToken, CasTokens } from "../typed-math/types.ts";

/** Reads "a ≡ b (mod n)" as "(a) − (b) mod n = 0", and "a (mod n)" as "a mod n", in which fractions
 * are inverses. */
export function readCongruence(tokens: CasTokens): CasTokens {
  const signs = tokens.filter(({ type }) => type !== "space-token");
  const mod = signs.findLastIndex(isMod);
  const isInBrackets = mod > 0 && isOpenBracket(signs[mod - 1]);
  const formula = signs.slice(0, isInBrackets ? mod - 1 : mod);
  // "a = b mod n" speaks of the remainder.
  if (mod < 1 || !(isInBrackets || formula.some(isCongruent))) return tokens;
  const [, ...modulus] = isInBrackets ? readGroup(signs, mod - 1) : signs.slice(mod);
  // "(mod(a, n))"
  if (modulus.some(({ type }) => type === "coma-token")) return tokens;
  // In brackets, 3 stands for "(", mod and ")": "a ≡ b (mod 5) + 1" has 9 signs, but only 3 + 1 +
  // 3 = 7 are accounted for.
  if (formula.length + modulus.length + (isInBrackets ? 3 : 1) < signs.length) {
    throw new Error('A formula can hold one "(mod n)", at its end');
  }
  const relations = formula.flatMap(({ type }, index) => (type === "relation-token" ? index : []));
  if (relations.length === 0) return [...formula, congruent, ...modulus];
  // For "a ≡ b ≡ c" these are -1, 1, 3 and 5, so b ends the first difference and begins the
  // second.
  const bounds = [-1, ...relations, formula.length];
  return relations.flatMap((relation, index) => {
    const sign = formula[relation] as CasToken;
    if (!isEquation(sign)) throw new Error("Modulo a number, nothing is less than another");
    return [
      ...(index > 0 ? [{ type: "infix-func-token", op: "∧" } as const] : []),
      ...inBrackets(formula.slice((bounds[index] ?? 0) + 1, relation)),
      { type: "op-token", op: "-" },
      ...inBrackets(formula.slice(relation + 1, bounds[index + 2])),
      congruent,
      ...modulus,
      sign,
      { type: "number-token", text: "0" },
    ];
  });
}

const congruent: CasToken = { type: "infix-func-token", op: "(mod)" };

/**
 * Without brackets, "a ≡ b + 1" would become a − b + 1.
 */
const inBrackets = (tokens: CasTokens): CasTokens => [
  openBracket("("),
  ...tokens,
  closeBracket(")"),
];

const isMod = (token: CasToken): boolean =>
  (token.type === "name-token" || token.type === "text-token") && /^b?mod$/.test(token.text);

const isCongruent = (token: CasToken): boolean =>
  token.type === "relation-token" && /^[≡≢]$/.test(token.op);

const isEquation = (token: CasToken): boolean =>
  token.type === "relation-token" && /^[=≠≡≢]$/.test(token.op);
