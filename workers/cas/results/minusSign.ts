import { prKit } from "./prKit.ts";
import type { PrNode, PrVar } from "./types.ts";

// Where the minus sign of a negative number or product stands, and the same without it.

/** A negative integer, or a product that such a number leads. */
export function isMulNegativeOf(node: PrNode | undefined): boolean {
  return prKit.isNegativeInt(node?.type === "Mul" ? node.symbols[0] : node);
}

/** The node is written with a leading minus sign. */
export function startWithMinus(node: PrNode | undefined): boolean {
  if (node?.type === "Mul") return startWithMinus(node.symbols[0]);
  return node?.type === "Var" && node.name.startsWith("-");
}

export function removeNegativeSign(node: PrNode): PrNode {
  if (node.type === "Var") return withoutSign(node);
  if (node.type !== "Mul") return node;
  const [first, ...rest] = node.symbols;
  if (!prKit.isNegativeOne(first)) {
    return { ...node, symbols: [withoutSign(first as PrVar), ...rest] };
  }
  return rest.length === 1 ? (rest[0] as PrNode) : { ...node, symbols: rest };
}

function withoutSign(number: PrVar): PrVar {
  const name = number.name.replace(/^-/, "");
  return number.nativeType === "Float" ? prKit.float(name) : prKit.int(name);
}
