/*
 * Writes a big sign with its range or target, followed by the expression it applies to. The first
 * symbol of the node is that expression; the rest are the ranges, or for a limit the variable, the
 * point and the direction.
 */
import { type Content, casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prCommon } from "./prCommon.ts";
import { prKit } from "./prKit.ts";
import type { PrListOf, PrNode, WrittenNode } from "./types.ts";

const { compositeBlock, editorFromLines, joinBlocks } = casBlockFactory;

/** Sums, products and limits. The element "to" is what stands under the sign. */
export class BigOperatorWriter extends PartWriter {
  convert(node: PrListOf<"Sum" | "Product" | "Limit">): WrittenNode {
    if (node.type === "Limit") return this.convertLimit(node);
    const [term = prKit.empty(), ...limits] = node.symbols;
    const sign = compositeBlock(node.type === "Sum" ? "\\sum" : "\\prod", this.writeRange(limits));
    return { blocks: joinBlocks([[sign], prCommon.operand(this.main, term)]) };
  }

  /**
   * One range is split over the sign: the start goes below as an equation, the end above. Several
   * ranges don't fit that way, so each becomes a line below in the order lower, index, upper, and
   * nothing stands above.
   */
  private writeRange(limits: readonly PrNode[]): Readonly<Record<string, Content>> {
    const ranges = limits.map((limit) => prKit.extractIfVarList(limit) as [PrNode, PrNode, PrNode]);
    const [only] = ranges;
    if (!only) return {};
    if (ranges.length === 1) {
      const [index, lower, upper] = only;
      return {
        from: this.main.c(upper).blocks,
        to: prCommon.equals(this.main, index, lower),
      };
    }
    const lines = ranges.map(([index, lower, upper]) =>
      prCommon.leqleq(this.main, lower, index, upper),
    );
    return { to: editorFromLines(lines) };
  }

  private convertLimit({ symbols }: PrListOf<"Sum" | "Product" | "Limit">): WrittenNode {
    const [expression, variable, point, direction] = symbols as [PrNode, PrNode, PrNode, PrNode];
    // Infinity can be approached from one side only, so its direction is left out just as for
    // "+-". Otherwise the direction is written as an exponent of the point, as in 0⁺.
    const isTwoSided =
      (direction.type === "Var" && direction.name === "+-") ||
      prKit.isInfinity(point) ||
      prKit.isNegativeInfinity(point);
    const target = isTwoSided ? point : prKit.pow(point, direction);
    const approach = joinBlocks(this.main.m([variable, target]), () => [
      compositeBlock("\\rightarrow"),
    ]);
    const operand = prCommon.operand(this.main, expression);
    return { blocks: joinBlocks([[compositeBlock("\\lim", { to: approach })], operand]) };
  }
}
