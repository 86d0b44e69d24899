import { casBlockFactory, type Separator } from "./casBlockFactory.ts";
import { prChecker, precedence } from "./prChecker.ts";
import type { Blocks, NodeWriter, PrNode, WrittenNode } from "./types.ts";

/** Whether an operand needs parentheses. */
type WrapRule = (operand: PrNode, written: WrittenNode) => boolean;

/** Joins nodes by the signs that several writers need. */
export const prCommon = {
  equals: (main: NodeWriter, left: PrNode, right: PrNode): Blocks =>
    opJoin(main, precedence.relation, [left, right], "="),
  leqleq: (main: NodeWriter, low: PrNode, middle: PrNode, high: PrNode): Blocks =>
    opJoin(main, precedence.relation, [low, middle, high], "≤"),
  opJoin,

  /** What stands under an operator that reaches to the end of the term. */
  operand(main: NodeWriter, node: PrNode): Blocks {
    const written = main.c(node);
    return wrapIf(prChecker.isParts(prChecker.check(node, written).prOp), written.blocks);
  },
  wrapIf,
};

function wrapIf(needsBrackets: boolean, blocks: Blocks): Blocks {
  return needsBrackets ? casBlockFactory.wrapBetweenBrackets(blocks).blocks : blocks;
}

/** @param strength operands that bind as weakly get parentheses, unless the rule decides */
function opJoin(
  main: NodeWriter,
  strength: number,
  operands: readonly PrNode[],
  separator?: Separator,
  needsBrackets: WrapRule = (operand, written) => {
    const { prOp } = prChecker.check(operand, written);
    return prChecker.isParts(prOp) && prOp.precedentValue <= strength;
  },
): Blocks {
  const parts = operands.map((operand) => {
    const written = main.c(operand);
    return wrapIf(needsBrackets(operand, written), written.blocks);
  });
  return casBlockFactory.joinBlocks(parts, separator);
}
