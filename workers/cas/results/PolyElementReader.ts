/*
 * Turns sparse polynomial data back into ordinary sums and products. A polynomial node carries its
 * ring and a list of terms, each a pair of monomial and coefficient, and the exponents of a
 * monomial are matched by position with the generators of the ring. A fraction node has both
 * halves read by the main reader and shows the numerator alone when the denominator is one.
 */
import { PartReader } from "./PartReader.ts";
import { prKit } from "./prKit.ts";
import type { DumpNode, PrNode } from "./types.ts";

/** Reads the elements of polynomial rings and of their fields of fractions. */
export class PolyElementReader extends PartReader {
  convert(node: DumpNode): PrNode {
    return node.func === "PolyElement" ? this.hdlPolyElement(node) : this.hdlFracElement(node);
  }

  private hdlPolyElement({ args: [ring, terms] = [] }: DumpNode): PrNode {
    // The ring's second argument holds the generators; the first is read too but dropped.
    const [, generators] = this.main.m(ring?.args ?? []).map(prKit.extractIfVarList);
    const read = (terms?.args ?? []).flatMap((term) => {
      const [monomial, coefficient] = this.main.m(term.args ?? []) as [PrNode, PrNode];
      if (prKit.isZero(coefficient)) return [];
      const powers = this.expOf(prKit.extractIfVarList(monomial), generators ?? []);
      // The constant term has no powers, so its coefficient stands alone, even a 1. With
      // generators x and y, exponents 2 and 1 and coefficient 3 the factors are 3, x² and y.
      if (powers.length === 0) return [coefficient];
      const factors = prKit.isOne(coefficient) ? powers : [coefficient, ...powers];
      return [prKit.zeroOrSingleOr("Mul", factors)];
    });
    return prKit.zeroOrSingleOr("Add", read);
  }

  /** The factors of one monomial; none for the constant one. */
  private expOf(exponents: readonly PrNode[], generators: readonly PrNode[]): readonly PrNode[] {
    return generators.flatMap((generator, index) => {
      const exponent = exponents[index];
      if (!exponent || prKit.isZero(exponent)) return [];
      return [prKit.isOne(exponent) ? generator : prKit.pow(generator, exponent)];
    });
  }

  private hdlFracElement({ args = [] }: DumpNode): PrNode {
    const [numerator, denominator] = this.main.m(args) as [PrNode, PrNode];
    return prKit.isOne(denominator) ? numerator : prKit.frac(numerator, denominator);
  }
}
