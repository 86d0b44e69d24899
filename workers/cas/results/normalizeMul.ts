import { removeNegativeSign, startWithMinus } from "./minusSign.ts";
import { prKit } from "./prKit.ts";
import type { PrNode } from "./types.ts";

/** Puts at most one minus sign before a product, and its numbers behind that. In a product that was
 * joined from several they may stand anywhere. */
export function normalizeMul(node: PrNode): PrNode | undefined {
  if (node.type !== "Mul" || node.unevaluated) return undefined;
  const numbers = node.symbols.filter(isNumeric);
  if (numbers.length === 0) return undefined;
  const isNegative = numbers.filter(startWithMinus).length % 2 === 1;
  const factors = [
    ...numbers.map(removeNegativeSign).filter((number) => !prKit.isOne(number)),
    ...node.symbols.filter((factor) => !isNumeric(factor)),
  ];
  if (factors.length === 0) factors.push(prKit.one());
  if (isNegative) factors.unshift(prKit.negativeOne());
  return factors.length > 1 ? { ...node, symbols: factors } : factors[0];
}

/** A number, or the power of ten that belongs to one. */
function isNumeric(node: PrNode): boolean {
  if (node.type !== "Pow") return prKit.isNumber(node);
  const [base, exponent] = node.symbols;
  return prKit.isNumber(base) && exponent.type === "Var" && exponent.nativeType === "Float";
}
