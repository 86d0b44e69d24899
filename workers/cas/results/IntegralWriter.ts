/*
 * Writes an integral as its signs, the integrand and one differential for each integration step.
 * The first symbol is the integrand, and each further one holds a variable with its bounds, if it
 * has any. Up to three steps without bounds share one sign.
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prCommon } from "./prCommon.ts";
import { prKit } from "./prKit.ts";
import type { Blocks, PrListOf, PrNode, WrittenNode } from "./types.ts";

const { compositeBlock, joinBlocks, textBlock } = casBlockFactory;

export class IntegralWriter extends PartWriter {
  convert({ symbols: [integrand = prKit.empty(), ...steps] }: PrListOf<"Integral">): WrittenNode {
    const limits = steps.map(prKit.extractIfVarList);
    const isPlain = limits.length <= 3 && limits.every(({ length }) => length === 1);
    const signs = isPlain
      ? [intBlockByCount(limits.length)]
      : limits.map((limit) => this.writeSign(limit)).reverse();
    const operand = prKit.isNegated(integrand, "Integral")
      ? this.main.c(integrand).blocks
      : prCommon.operand(this.main, integrand);
    const differentials = limits.flatMap(([variable = prKit.empty()]) => [
      [textBlock(`${thinSpace}d`)],
      this.main.c(variable).blocks,
    ]);
    return { blocks: joinBlocks([signs, operand, ...differentials]) };
  }

  /** The upper limit is the element "from". */
  private writeSign([, ...bounds]: readonly PrNode[]) {
    // Reversing puts the upper bound first: [a, b] gives b above and a below. A lone bound
    // therefore becomes the upper one.
    const [upper, lower] = this.main.m(bounds).toReversed() as [Blocks?, Blocks?];
    return compositeBlock("\\int", { ...(upper && { from: upper }), ...(lower && { to: lower }) });
  }
}

const thinSpace = "\u2009";

function intBlockByCount(count: number) {
  // The position in the list is the number of steps; no step at all still gets a simple sign.
  return compositeBlock(["\\int", "\\int", "\\iint", "\\iiint"][count] ?? "\\int");
}
