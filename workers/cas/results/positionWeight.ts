/*
 * Gives a node the number by which the parts of a sum or product are sorted. The context moves
 * just the numeric constants: they count from 30000 in a sum and from 10000 in a product, while
 * the other kinds keep fixed weights between 10550 and 15000. A product or a power may take the
 * weight of its first part, so the function calls itself.
 */
import { prKit } from "./prKit.ts";
import type { PrNode, PrVar } from "./types.ts";

/** Orders the terms of a sum or the factors of a product, the smallest first. */
export function positionWeight(node: PrNode | undefined, context: "add" | "mul"): number {
  // In a sum numbers come last, in a product first.
  const base = context === "add" ? 30000 : 10000;
  switch (node?.type) {
    case "Var":
      return weighVar(node, base);
    case "Frac":
      return isConstant(node) ? base + 300 : 10600;
    case "Mul":
      if (isConstant(node)) return base + 2300;
      if (isConstant(node.symbols[0])) return 11000;
      if (node.symbols.every((factor) => factor.type === "Var" || isConstant(factor))) return 11000;
      // Some factor here is neither a leaf nor a constant, so the first one decides: sin(x)·y
      // weighs 10550, like sin(x) alone.
      return positionWeight(node.symbols[0], context);
    case "Pow": {
      const [power, exponent] = node.symbols;
      if (exponent.type === "Var" && exponent.nativeType === "Integer") return 10850;
      return power.type === "GenericFunc" ? positionWeight(power, context) : 10800;
    }
    case "Sqrt":
      return 10900;
    case "Add":
      return 10700;
    case "GenericFunc":
      return functionWeights[typeof node.func === "string" ? node.func : ""] ?? 10560;
    default:
      return 15000;
  }
}

const functionWeights: Readonly<Record<string, number>> = { sin: 10550, cos: 10551, tan: 10552 };

function weighVar({ name, nativeType }: PrVar, base: number): number {
  const isNegative = name.startsWith("-");
  switch (nativeType) {
    case "One":
    case "NegativeOne":
      return base + 2100;
    case "Integer":
      return base + (isNegative ? 2100 : 100);
    case "Float":
      return base + (isNegative ? 2200 : 200);
    default:
      return 10600;
  }
}

/** Tells the sign of a numeric constant; nothing for any other node. */
export function isConstant(node: PrNode | undefined): "positive" | "negative" | undefined {
  if (prKit.isNumber(node)) return node.name.startsWith("-") ? "negative" : "positive";
  if (node?.type === "Frac") {
    return node.symbols.every((part) => isConstant(part)) ? "positive" : undefined;
  }
  // Of the products, only minus one times a constant counts: -1·5 is negative, but -1·5·2 leaves a
  // factor in `more` and gives nothing.
  const [sign, value, ...more] = node?.type === "Mul" ? node.symbols : [];
  const isNegated = prKit.isNegativeOne(sign) && more.length === 0 && isConstant(value);
  return isNegated ? "negative" : undefined;
}
