/*
 * Rewrites powers in a result tree as fractions and roots, as far as the conversion options allow.
 * Each rule runs over the whole tree before the next one begins, so a later rule sees what the
 * earlier ones made. The last two rules have no switch: they drop an exponent of one and move the
 * index of an indexed base into the power. A rule returns undefined to leave a node as it is.
 */
import { isMulNegativeOf, removeNegativeSign } from "./minusSign.ts";
import { prKit } from "./prKit.ts";
import { TreeTransform, TreeTransformGroup } from "./TreeTransform.ts";
import type { PrNode, PrPow } from "./types.ts";

/** Negative powers become fractions, fractional ones roots. */
export class PowTransforms extends TreeTransformGroup {
  /**
   * The second rule can leave a new power under its fraction, and the root rules have to come
   * later to see it.
   */
  protected readonly transformObjs = [
    new TreeTransform(onPow(transformPowNegativeOne), ({ pow }) => pow.negativeOneToFrac),
    new TreeTransform(onPow(transformPowNegativeInt), ({ pow }) => pow.negativeIntegerToFrac),
    new TreeTransform(onPow(transformPowHalf), ({ pow }) => pow.halfToRootSquare),
    new TreeTransform(onPow(transformPowOneOfInt), ({ pow }) => pow.oneOfIntegerToPowOfRootSquare),
    new TreeTransform(
      onPow(transformPowNegativeOneOfInt),
      ({ pow }) => pow.negativeOneOfIntegerToPowOfRootSquare,
    ),
    new TreeTransform(onPow(transformPowOfOne)),
    new TreeTransform(onPow(transformMergeIndex)),
  ];
}

function onPow(rule: (node: PrPow) => PrNode | undefined) {
  // A power marked `preventTransform` is passed over by every rule of this group.
  return (node: PrNode) => (node.type === "Pow" && !node.preventTransform ? rule(node) : undefined);
}

function transformPowNegativeOne(node: PrPow): PrNode | undefined {
  const [base, exponent] = node.symbols;
  if (!prKit.isNegativeOne(exponent) || prKit.isOne(base)) return undefined;
  return prKit.frac(prKit.one(), baseWithIndex(node));
}

function transformPowNegativeInt({ symbols }: PrPow): PrNode | undefined {
  const [base, exponent, index] = symbols;
  // An exponent of −1 belongs to the rule above; without this check it would be rewritten here
  // even when that rule is switched off.
  if (!isMulNegativeOf(exponent) || prKit.isNegativeOne(exponent) || prKit.isOne(base)) {
    return undefined;
  }
  return prKit.frac(prKit.one(), prKit.pow(base, removeNegativeSign(exponent), index));
}

function transformPowHalf(node: PrPow): PrNode | undefined {
  return rootDegree(node, 1) === 2 ? prKit.sqrt(baseWithIndex(node)) : undefined;
}

function transformPowOneOfInt(node: PrPow): PrNode | undefined {
  const degree = rootDegree(node, 1);
  // Halves belong to the rule for square roots: with that one off, x^(1/2) stays a power even if
  // this one is on.
  if (!degree || degree === 2) return undefined;
  return prKit.sqrt(baseWithIndex(node), prKit.int(degree));
}

function transformPowNegativeOneOfInt(node: PrPow): PrNode | undefined {
  const degree = rootDegree(node, -1);
  if (!degree) return undefined;
  // A square root carries no degree, while x^(−1/3) gives 1 over the root of x with degree 3.
  const root = prKit.sqrt(baseWithIndex(node), degree === 2 ? undefined : prKit.int(degree));
  return prKit.frac(prKit.one(), root);
}

function transformPowOfOne(node: PrPow): PrNode | undefined {
  return prKit.isOne(node.symbols[1]) ? baseWithIndex(node) : undefined;
}

/** (xᵢ)² is written with the exponent over the index. */
function transformMergeIndex({ symbols: [indexed, exponent, index] }: PrPow): PrNode | undefined {
  // A power has room for one index only, so one that already has its own keeps the indexed base.
  if (indexed.type !== "Index" || index) return undefined;
  const [base, ownIndex] = indexed.symbols;
  if (base.type === "GenericFunc" && base.powerIndexPos === "wrap-all") return undefined;
  return prKit.pow(base, exponent, ownIndex);
}

/**
 * A fraction or root has no place for the power's index, so it goes back to the base: x with index
 * 1 and exponent −1 becomes 1 over x₁.
 */
function baseWithIndex({ symbols: [base, , index] }: PrPow): PrNode {
  return index ? prKit.index(base, index) : base;
}

/** The n of an exponent 1/n or −1/n. */
function rootDegree({ symbols: [, exponent] }: PrPow, numerator: 1 | -1): number | undefined {
  // The numerator has to match exactly: 1/3 gives 3 when 1 is asked for, 2/3 gives nothing.
  if (exponent.type !== "Frac") return undefined;
  const [above, below] = exponent.symbols.map(prKit.extractIntegerValue);
  return above === numerator ? below : undefined;
}
