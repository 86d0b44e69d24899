import { splitAt } from "../typed-math/astContainer.ts";
import { isSubscript } from "../typed-math/bracketTokens.ts";
import type { TreeBuilder } from "../typed-math/t2a.ts";
import { isColumn, isMatrixNode, isVector } from "../typed-math/treeNodes.ts";
import type { CasNode, CasToken, CasTokens } from "../typed-math/types.ts";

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

/** The side that is a matrix, where the others only say what it is called, as in "A₁ = …", "A⁻¹ = …" or
 * "det A = …". */
export function findMatrixSide(tokens: CasTokens, builder: TreeBuilder): CasTokens | undefined {
  const sides = splitAt(dropOpenEnd(tokens), ({ type }) => type === "relation-token");
  const [side, ...others] = sides.filter((part) => readNodes(part, builder).some(isMatrixNode));
  const isNamed =
    sides.length === 1 || sides.some((part) => part !== side && !part.every(isNumber));
  if (!side || others.length > 0 || !isNamed) return undefined;
  // With the elements of M in "MA = E" or "Mx = b", A and x would be taken for numbers.
  const nodes = readNodes(side, builder);
  const isUnknown =
    nodes.some(isVector) ||
    (sides.length > 1 &&
      (nodes.some(isBehindMatrix) || (side === sides[0] && nodes.some(isCapital))));
  if (isUnknown) throw new Error("Unknown matrix");
  return side;
}

/** A number stands before the matrix, or behind a column. */
function isBehindMatrix(node: CasNode, index: number, nodes: readonly CasNode[]): boolean {
  const [matrix, sign] = nodes.slice(Math.max(index - 2, 0), index);
  const isFactor = sign?.type === "op-symbol" && /^[*×]$/.test(sign.op);
  return (
    isFactor && node.type === "var-symbol" && !!matrix && isMatrixNode(matrix) && !isColumn(matrix)
  );
}

const isCapital = (node: CasNode): boolean =>
  node.type === "var-symbol" && /^\p{Lu}$/u.test(node.name);

/** What can't be read is a name of its own. */
function readNodes(side: CasTokens, builder: TreeBuilder): readonly CasNode[] {
  try {
    return builder.toAst(side).symbols;
  } catch {
    return [];
  }
}

/** What is done to a matrix is done to the one between the bars, and not to its determinant. */
export const withoutBars = (token: CasToken): CasToken =>
  token.type === "container-token" && token.groupType === "matrix"
    ? { ...token, isDeterminant: false }
    : token;

/** "2 + 3 =" asks for the result, and so does "M = 2 + 3 =". */
export function dropOpenEnd(tokens: CasTokens): CasTokens {
  const end = tokens.findLastIndex(({ type }) => type !== "space-token");
  return end > 0 && isEquals(tokens[end]) ? tokens.slice(0, end) : tokens;
}

const isNumber = ({ type }: CasToken): boolean => type === "space-token" || type === "number-token";

const isEquals = (token: CasToken | undefined): boolean =>
  token?.type === "relation-token" && /^[=≡]$/.test(token.op);
