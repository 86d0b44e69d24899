/*
 * Writes a sum term by term. Each term is written by the main writer first, because `prChecker`
 * judges the written form as well as the node, and that verdict decides on both the brackets and
 * the "+" before it.
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prChecker, precedence } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import type { PrListOf, PrNode, WrittenNode } from "./types.ts";

/** The minus sign of a negative term takes the place of the "+". */
export class AddWriter extends PartWriter {
  convert({ symbols }: PrListOf<"Add">): WrittenNode {
    const pieces = symbols.flatMap((term, index) => {
      const written = this.main.c(term);
      const { prOp } = prChecker.check(term, written);
      const parts = prChecker.isParts(prOp) ? prOp : undefined;
      const hasOwnSign =
        prOp === "negative-unit" ||
        prOp === "shorthand-negative-mul" ||
        (term.type === "Mul" && parts?.startWithMinus);
      // A comparison or a modulo gets brackets in any case. Other terms need them if they bind no
      // closer than a sum, or if they start with a minus that can't stand in for the "+".
      const needsBrackets =
        isComparison(term) ||
        (parts !== undefined &&
          !hasOwnSign &&
          (parts.startWithMinus || parts.precedentValue <= precedence.add));
      const blocks = prCommon.wrapIf(needsBrackets, written.blocks);
      return index === 0 || hasOwnSign ? [blocks] : [[casBlockFactory.textBlock("+")], blocks];
    });
    return { blocks: casBlockFactory.joinBlocks(pieces) };
  }
}

function isComparison({ nativeInfo, nativeType }: PrNode): boolean {
  return !!nativeInfo?.isRelational || nativeType === "Mod";
}
