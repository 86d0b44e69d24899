import { isSubscript } from "../typed-math/bracketTokens.ts";
import type { CasToken, CasTokens } from "../typed-math/types.ts";

/** What "f(x) = x²" or "A = …" says: a name, and what it stands for. */
export interface Definition {
  /** One letter. */
  readonly name: string;
  /** What stands in the brackets behind the name. */
  readonly args?: CasTokens | undefined;
  readonly value: CasTokens;
  /** "f = x²", whatever stands in the brackets. */
  readonly equation: CasTokens;
}

export function readDefinition(tokens: CasTokens): Definition | undefined {
  const signs = tokens.filter(({ type }) => type !== "space-token");
  const equals = signs.findIndex(isEquals);
  const [first, open, ...args] = signs.slice(0, equals);
  const value = signs.slice(equals + 1);
  if (equals < 1 || value.length === 0 || value.some(({ type }) => type === "relation-token")) {
    return undefined;
  }
  if (first?.type !== "text-token" || !/^\p{L}$/u.test(first.text)) return undefined;
  const { text: name } = first;
  const equation = [first, ...signs.slice(equals)];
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

/** "2 + 3 =" asks for the result, and so does "M = 2 + 3 =". */
export function dropOpenEnd(tokens: CasTokens): CasTokens {
  const end = tokens.findLastIndex(({ type }) => type !== "space-token");
  return end > 0 && isEquals(tokens[end]) ? tokens.slice(0, end) : tokens;
}

const isEquals = (token: CasToken | undefined): boolean =>
  token?.type === "relation-token" && /^[=≡]$/.test(token.op);
