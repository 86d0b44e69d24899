import { splitAt } from "../typed-math/astContainer.ts";
import { isSubscript } from "../typed-math/bracketTokens.ts";
import type { CasToken, CasTokens } from "../typed-math/types.ts";

/** What "f(x) = x²" or "y₁ = …" says: a name, and what it stands for. */
export interface Definition {
  /** One letter, with or without a subscript. */
  readonly name: CasTokens;
  /** What stands in the brackets behind the name. */
  readonly args?: CasTokens | undefined;
  readonly value: CasTokens;
  /** "f = x²", whatever stands in the brackets. */
  readonly equation: CasTokens;
}

export function readDefinition(tokens: CasTokens): Definition | undefined {
  const signs = tokens.filter(({ type }) => type !== "space-token");
  const equals = signs.findIndex(isEquals);
  const hasSubscript = equals > 1 && isSubscript(signs[1] as CasToken);
  const name = signs.slice(0, hasSubscript ? 2 : 1);
  const [open, ...args] = signs.slice(name.length, equals);
  const value = signs.slice(equals + 1);
  if (equals < 1 || value.length === 0 || value.some(({ type }) => type === "relation-token")) {
    return undefined;
  }
  const [letter] = name;
  if (letter?.type !== "text-token" || !/^\p{L}$/u.test(letter.text)) return undefined;
  const equation = [...name, ...signs.slice(equals)];
  if (!open) return { name, value, equation };
  const close = args.pop();
  const isCall =
    open.type === "bracket-token" &&
    close?.type === "bracket-token" &&
    args.length > 0 &&
    args.every(
      (token) => token.type === "text-token" || token.type === "coma-token" || isSubscript(token),
    );
  return isCall ? { name, args, value, equation } : undefined;
}

/** The side that has the matrix: the first one of "A₁ = …", "A⁻¹ = …" or "det A = …" only says what it is
 * called. */
export function findMatrixSide(tokens: CasTokens): CasTokens | undefined {
  const sides = splitAt(dropOpenEnd(tokens), ({ type }) => type === "relation-token");
  const [side, ...others] = sides.filter((part) => part.some(isTable));
  const isNamed = sides.length === 1 || (side !== sides[0] && !sides[0]?.every(isNumber));
  return isNamed && others.length === 0 ? side : undefined;
}

/** "2 + 3 =" asks for the result, and so does "M = 2 + 3 =". */
export function dropOpenEnd(tokens: CasTokens): CasTokens {
  const end = tokens.findLastIndex(({ type }) => type !== "space-token");
  return end > 0 && isEquals(tokens[end]) ? tokens.slice(0, end) : tokens;
}

const isNumber = ({ type }: CasToken): boolean => type === "space-token" || type === "number-token";

const isTable = (token: CasToken): boolean =>
  token.type === "container-token" && token.groupType === "matrix";

const isEquals = (token: CasToken | undefined): boolean =>
  token?.type === "relation-token" && /^[=≡]$/.test(token.op);
