/*
 * Merges adjacent roots of a product when the option allows it. The factors are copied from left
 * to right and each root is compared with the last factor kept, so any other factor in between
 * prevents a merge.
 */
import { transformMulFrac } from "./FracTransforms.ts";
import { isConstant } from "./positionWeight.ts";
import { prKit } from "./prKit.ts";
import { TreeTransform, TreeTransformGroup } from "./TreeTransform.ts";
import type { PrNode } from "./types.ts";

export class SqrtTransforms extends TreeTransformGroup {
  protected readonly transformObjs = [
    new TreeTransform(transformMulSameSqrt, ({ sqrt }) => sqrt.combineMul),
  ];
}

/** Neighbouring roots of the same degree become one, but not those of letters: for two negative
 * numbers √a √b is −√(ab). */
function transformMulSameSqrt(node: PrNode): PrNode | undefined {
  if (node.type !== "Mul" || node.unevaluated) return undefined;
  const factors: PrNode[] = [];
  for (const factor of node.symbols) {
    const last = factors.at(-1);
    if (factor.type === "Sqrt" && last?.type === "Sqrt") {
      const [radicand, degree] = last.symbols;
      // One positive radicand is enough, because √a·√b = √(ab) then holds whatever the other is:
      // √2·√x may become √(2x).
      const isCertain = [radicand, factor.symbols[0]].some(
        (node) => isConstant(node) === "positive",
      );
      if (isCertain && prKit.symbolEquals(degree, factor.symbols[1])) {
        const product = prKit.mul([radicand, factor.symbols[0]]);
        // The merged root replaces the last one and can take in the next: √2·√3·√5 ends as one
        // root.
        factors[factors.length - 1] = prKit.sqrt(transformMulFrac(product) ?? product, degree);
        continue;
      }
    }
    factors.push(factor);
  }
  return factors.length < node.symbols.length ? { ...node, symbols: factors } : undefined;
}
