/*
 * Rewrites product, sum and fraction nodes so that fractions are gathered under one bar. Each
 * function looks at a single node, returns undefined when its shape doesn't fit and otherwise
 * builds a replacement from copies, leaving the given node unchanged. The entries pair such a
 * function with a test of the user's options or of the shared context. The flag minusApplied links
 * two of them: transformNumOrDenMinus sets it, and the entry for normalizeMul is enabled by it.
 */
import { isMulNegativeOf, removeNegativeSign } from "./minusSign.ts";
import { normalizeMul } from "./normalizeMul.ts";
import { prKit } from "./prKit.ts";
import { type TransformContext, TreeTransform, TreeTransformGroup } from "./TreeTransform.ts";
import type { PrFrac, PrListOf, PrNode } from "./types.ts";

/** Fractions of a product or a sum become one, with the minus sign before it. */
export class FracTransforms extends TreeTransformGroup {
  protected readonly transformObjs = [
    new TreeTransform(transformMultipleInverseFrac, ({ frac }) => frac.combineMul),
    new TreeTransform(transformMulFrac, ({ frac }) => frac.combineMul),
    new TreeTransform(
      transformFracWithSamePositivePower,
      ({ frac }) => frac.combineNumAndDenoSamePow,
    ),
    new TreeTransform(transformAddFracs, ({ frac }) => frac.combineAdd),
    new TreeTransform(transformLogFrac, ({ frac }) => frac.combineLogFrac),
    new TreeTransform(transformNumOrDenMinus, ({ frac }) => frac.extractMinus),
    new TreeTransform(normalizeMul, (_ops, { minusApplied }) => !!minusApplied),
  ];
}

/**
 * A fraction counts as an inverse only when its numerator is one.
 */
function isInverse(node: PrNode | undefined): node is PrFrac {
  return node?.type === "Frac" && prKit.isOne(node.symbols[0]);
}

/** 1/b · a and a · 1/b are a/b. */
function transformMultipleInverseFrac(node: PrNode): PrNode | undefined {
  if (node.type !== "Mul" || node.unevaluated) return undefined;
  const factors: PrNode[] = [];
  for (const factor of node.symbols) {
    // Each factor is compared with the last one kept, so a · 1/b · c becomes a/b · c. Two
    // fractions in a row, as in 1/a · 1/b, stay apart here.
    const last = factors.at(-1);
    if (isInverse(last) && factor.type !== "Frac") {
      factors[factors.length - 1] = prKit.frac(factor, last.symbols[1]);
    } else if (last && isInverse(factor) && last.type !== "Frac") {
      factors[factors.length - 1] = prKit.frac(last, factor.symbols[1]);
    } else factors.push(factor);
  }
  return factors.length < 2 ? factors[0] : { ...node, symbols: factors };
}

/**
 * Factors that are no fractions go above the bar: a · b/c · d/e becomes (a · b · d)/(c · e).
 */
export function transformMulFrac(node: PrNode): PrNode | undefined {
  if (node.type !== "Mul" || node.unevaluated) return undefined;
  if (node.symbols.length === 1) return node.symbols[0];
  const fractions = node.symbols.filter((factor) => factor.type === "Frac");
  if (fractions.length === 0) return undefined;
  const above = node.symbols.map((factor) => (factor.type === "Frac" ? factor.symbols[0] : factor));
  return prKit.frac(
    productOf(node, above),
    productOf(
      node,
      fractions.map(({ symbols: [, denominator] }) => denominator),
    ),
  );
}

/**
 * Drops factors of one and avoids a product of a single factor. For 1/b · 1/c both numerators
 * vanish, so the empty list has to give one again.
 */
function productOf(node: PrListOf<"Mul">, factors: readonly PrNode[]): PrNode {
  const kept = factors.filter((factor) => !prKit.isOne(factor));
  return kept.length > 1 ? { ...node, symbols: kept } : (kept[0] ?? prKit.one());
}

function transformFracWithSamePositivePower(node: PrNode): PrNode | undefined {
  if (node.type !== "Frac") return undefined;
  const [above, below] = node.symbols;
  if (above.type !== "Pow" || below.type !== "Pow") return undefined;
  // Turns a²/b² into (a/b)². The exponents must be positive integers with the same name, so a²/b³
  // stays as it is.
  const [exponent, other] = [above.symbols[1], below.symbols[1]];
  if (!prKit.isPositiveInt(exponent) || !prKit.isPositiveInt(other)) return undefined;
  if (exponent.name !== other.name) return undefined;
  // The third symbol of a power is its index. It belongs to the base and moves inside with it, or
  // it would be lost.
  const [numerator, denominator] = [above, below].map(({ symbols: [base, , index] }) =>
    index ? prKit.index(base, index) : base,
  ) as [PrNode, PrNode];
  return prKit.pow(prKit.frac(numerator, denominator), prKit.int(exponent.name));
}

/** Only neighbours merge. */
function transformAddFracs(node: PrNode): PrNode | undefined {
  if (node.type !== "Add") return undefined;
  const terms: PrNode[] = [];
  for (const term of node.symbols) {
    const last = terms.at(-1);
    if (
      term.type === "Frac" &&
      last?.type === "Frac" &&
      prKit.symbolEquals(term.symbols[1], last.symbols[1])
    ) {
      const [sum, denominator] = last.symbols;
      // A numerator that is already a sum is extended, not nested: a/c + b/c + d/c gives (a + b +
      // d)/c.
      const merged = [...(sum.type === "Add" ? sum.symbols : [sum]), term.symbols[0]];
      terms[terms.length - 1] = prKit.frac({ ...node, symbols: merged }, denominator);
    } else terms.push(term);
  }
  if (terms.length === 1) return terms[0];
  // An unchanged length means nothing merged, and undefined reports that.
  return terms.length < node.symbols.length ? { ...node, symbols: terms } : undefined;
}

/** log(x) / log(2) is the logarithm to the base 2. */
function transformLogFrac(node: PrNode): PrNode | undefined {
  if (node.type !== "Frac") return undefined;
  const [above, below] = node.symbols.map((part) =>
    part.type === "GenericFunc" && (part.func === "log" || part.func === "ln") ? part : undefined,
  );
  // The denominator must have exactly one argument, an integer, which becomes the index; "ln" is
  // renamed to "log" because a base is now shown.
  const [base, ...more] = below?.symbols ?? [];
  if (!above || more.length > 0 || !prKit.isIntType(base)) return undefined;
  return prKit.index({ ...above, func: "log", symbols: above.symbols.slice(0, 1) }, base);
}

function transformNumOrDenMinus(node: PrNode, context: TransformContext): PrNode | undefined {
  if (node.type !== "Frac") return undefined;
  const [numerator, denominator] = node.symbols;
  // Goes on only when exactly one side is negative: (−a)/b and a/(−b) both become −1 · a/b, while
  // (−a)/(−b) is left alone.
  if (isMulNegativeOf(numerator) === isMulNegativeOf(denominator)) return undefined;
  context.minusApplied = true;
  const positive = isMulNegativeOf(numerator)
    ? prKit.frac(removeNegativeSign(numerator), denominator)
    : prKit.frac(numerator, removeNegativeSign(denominator));
  return prKit.mul([prKit.negativeOne(), positive]);
}
