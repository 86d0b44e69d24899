/*
 * Flattens nested products, sorts their factors and cleans up a special case. Each function
 * returns undefined when it has nothing to do. flattenMul marks its success as flattenApplied in
 * the shared context, which enables the entry for normalizeMul.
 */
import { startWithMinus } from "./minusSign.ts";
import { normalizeMul } from "./normalizeMul.ts";
import { isConstant, positionWeight } from "./positionWeight.ts";
import { prKit } from "./prKit.ts";
import { type TransformContext, TreeTransform, TreeTransformGroup } from "./TreeTransform.ts";
import type { PrNode } from "./types.ts";

/** Products of products become one, whose factors stand in a fixed order. */
export class MulTransforms extends TreeTransformGroup {
  protected readonly transformObjs = [
    new TreeTransform(flattenMul, ({ mul }) => mul.flatten),
    new TreeTransform(orderTransform, ({ mul }) => mul.order),
    new TreeTransform(specialCasesTransform),
    new TreeTransform(normalizeMul, (_ops, { flattenApplied }) => !!flattenApplied),
  ];
}

function flattenMul(node: PrNode, context: TransformContext): PrNode | undefined {
  if (node.type !== "Mul" || !node.symbols.some(({ type }) => type === "Mul")) return undefined;
  context.flattenApplied = true;
  // Opens one level: a · (b · c) becomes a · b · c, but a product inside (b · c) would still be
  // nested.
  const symbols = node.symbols.flatMap((factor) =>
    factor.type === "Mul" ? factor.symbols : [factor],
  );
  return { ...node, symbols };
}

function orderTransform(node: PrNode): PrNode | undefined {
  if (node.type !== "Mul" || node.unevaluated) return undefined;
  const [first, second, ...more] = node.symbols;
  // A negative number that went behind the letters would need brackets.
  if (!first || (more.length > 0 && isConstant(first) === "negative")) return undefined;
  if (prKit.isNegativeOne(first)) return undefined;
  // With two factors of which just one starts with a minus, the weights don't count. The pair is
  // swapped only if the minus is in front and doesn't belong to a constant.
  if (second && more.length === 0 && startWithMinus(first) !== startWithMinus(second)) {
    const swaps = startWithMinus(first) && !isConstant(first);
    return swaps ? { ...node, symbols: [second, first] } : undefined;
  }
  if (node.ordered) return undefined;
  // toSorted copies the list and is stable, so factors of equal weight keep their order.
  const symbols = node.symbols.toSorted(
    (a, b) => positionWeight(a, "mul") - positionWeight(b, "mul"),
  );
  return { ...node, symbols };
}

/** 1 · 1⁻¹ is how SymPy leaves an inverse that it didn't evaluate. */
function specialCasesTransform(node: PrNode): PrNode | undefined {
  // Returns the power alone, so the leading 1 disappears and 1⁻¹ remains.
  if (node.type !== "Mul" || node.symbols.length !== 2) return undefined;
  const [one, inverse] = node.symbols;
  if (!prKit.isOne(one) || inverse?.type !== "Pow") return undefined;
  const [base, exponent] = inverse.symbols;
  return prKit.isOne(base) && prKit.isNegativeOne(exponent) ? inverse : undefined;
}
