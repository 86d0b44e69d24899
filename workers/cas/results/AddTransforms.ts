/*
 * Brings the terms of a sum into the order in which they are written. Nested sums are merged
 * first, so that the ordering sees all their terms side by side. Both functions return undefined
 * when they have nothing to change.
 */
import { startWithMinus } from "./minusSign.ts";
import { positionWeight } from "./positionWeight.ts";
import { TreeTransform, TreeTransformGroup } from "./TreeTransform.ts";
import type { PrNode } from "./types.ts";

/** Sums of sums become one, whose terms stand in a fixed order. */
export class AddTransforms extends TreeTransformGroup {
  protected readonly transformObjs = [
    new TreeTransform(flattenAdd, ({ add }) => add.flatten),
    new TreeTransform(orderTransform, ({ add }) => add.order),
  ];
}

function flattenAdd(node: PrNode): PrNode | undefined {
  if (node.type !== "Add" || !node.symbols.some(({ type }) => type === "Add")) return undefined;
  const symbols = node.symbols.flatMap((term) => (term.type === "Add" ? term.symbols : [term]));
  return { ...node, symbols };
}

function orderTransform(node: PrNode): PrNode | undefined {
  if (node.type !== "Add") return undefined;
  const [first, second, ...more] = node.symbols;
  // With two terms of which just one starts with a minus, the sign decides and not the weight: −1
  // + x turns into x − 1, while x − 1 stays. This holds for sums marked as ordered, too, apart
  // from the pairs below.
  if (second && more.length === 0 && startWithMinus(first) !== startWithMinus(second)) {
    // Solutions come in pairs: −b − √D and −b + √D, −2 − 3i and −2 + 3i.
    const isPaired = node.ordered && hasRoot(second);
    return startWithMinus(first) && !isPaired
      ? { ...node, symbols: [second, first as PrNode] }
      : undefined;
  }
  if (node.ordered) return undefined;
  // The sort is stable, so terms of equal weight keep their order.
  const symbols = node.symbols.toSorted(
    (a, b) => positionWeight(a, "add") - positionWeight(b, "add"),
  );
  return { ...node, symbols };
}

function hasRoot(node: PrNode): boolean {
  const isRoot = node.type === "Sqrt" || node.nativeType === "ImaginaryUnit";
  return isRoot || (node.type === "Mul" && node.symbols.some(hasRoot));
}
