/*
 * Writes the order term of a series as O with its expression in brackets, followed where needed by
 * a semicolon and the approach of the variables.
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prKit } from "./prKit.ts";
import type { PrListOf, PrNode, WrittenNode } from "./types.ts";

const { compositeBlock, joinBlocks, textBlock, wrapBetweenBrackets } = casBlockFactory;

/** The remainder of a series; where the variable goes is told only when that isn't zero. */
export class OrderWriter extends PartWriter {
  convert({ symbols: [expression = prKit.empty(), ...limits] }: PrListOf<"Order">): WrittenNode {
    const pairs = limits.map((limit) => prKit.extractIfVarList(limit) as [PrNode, PrNode]);
    const written = this.main.c(expression).blocks;
    // One variable going to zero gives just O(x²), while x going to ∞ gives O(1/x; x → ∞). Two
    // variables are always shown, even when both go to zero.
    const isPlain = pairs.length === 0 || (pairs.length === 1 && prKit.isZero(pairs[0]?.[1]));
    const content = isPlain ? written : joinBlocks([written, this.writeApproach(pairs)], ";");
    return { blocks: joinBlocks([[textBlock("O")], wrapBetweenBrackets(content).blocks]) };
  }

  private writeApproach(pairs: readonly (readonly [PrNode, PrNode])[]) {
    // Variables and points are gathered separately, in the same order: (x, y) → (0, 0). A single
    // pair needs no brackets.
    const variables = prKit.singleOrBrackets(pairs.map(([variable]) => variable));
    const points = prKit.singleOrBrackets(pairs.map(([, point]) => point));
    return joinBlocks(this.main.m([variables, points]), () => [compositeBlock("\\rightarrow")]);
  }
}
