/*
 * Writes a product by deciding at each joint whether a multiplication sign, a thin space or
 * nothing separates the factors, and then whether the factor needs brackets. The two decisions
 * depend on each other, since a factor behind a sign follows other bracket rules than one that
 * merely stands beside its neighbour. The result also reports whether a sign was needed and
 * whether a leading −1 was shortened.
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { isConstant } from "./positionWeight.ts";
import { prChecker } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import { prKit } from "./prKit.ts";
import type { Blocks, PrListOf, PrNode, WrittenNode } from "./types.ts";

/** Factors stand side by side; only between numbers there is a sign. */
export class MulWriter extends PartWriter {
  convert({ symbols, unevaluated }: PrListOf<"Mul">): WrittenNode {
    // −1 · x is written −x. A lone −1 has nothing to carry the minus, and an unevaluated product
    // shows its factors as they are.
    const negativeOneRemoved =
      !unevaluated && symbols.length > 1 && prKit.isNegativeOne(symbols[0]);
    const factors = negativeOneRemoved ? symbols.slice(1) : symbols;
    const pieces: Blocks[] = negativeOneRemoved ? [[casBlockFactory.textBlock("-")]] : [];
    let allInShortcutForm = true;
    factors.forEach((factor, index) => {
      const previous = factors[index - 1];
      const hasTimes = needsTimes(previous, factor);
      if (hasTimes) pieces.push([casBlockFactory.textBlock("×")]);
      allInShortcutForm &&= !hasTimes;
      if (previous && prKit.isWordUnit(factor)) pieces.push([casBlockFactory.textBlock(thinSpace)]);
      // Behind a shortened −1 the next factor isn't first any more, so a negative one can't use
      // the exemption from brackets and put two minus signs in a row.
      const isFirst = index === 0 && !negativeOneRemoved;
      pieces.push(this.writeFactor(factor, hasTimes, isFirst, index === factors.length - 1));
    });
    return {
      blocks: casBlockFactory.joinBlocks(pieces),
      prMul: { allInShortcutForm, negativeOneRemoved },
    };
  }

  private writeFactor(
    factor: PrNode,
    hasTimes: boolean,
    isFirst: boolean,
    isLast: boolean,
  ): Blocks {
    const written = this.main.c(factor);
    const { prOp, prShorthandMul } = prChecker.check(factor, written);
    if (isFirst && (prOp === "negative-unit" || prOp === "shorthand-negative-mul")) {
      return written.blocks;
    }
    // An open-ended factor needs brackets only when something follows that would seem to belong to
    // it.
    const needsBrackets = hasTimes
      ? prOp !== "unit" && prOp !== "shorthand-mul"
      : prShorthandMul === "parts" || (prShorthandMul === "open-end" && !isLast);
    return prCommon.wrapIf(needsBrackets, written.blocks);
  }
}

const thinSpace = "\u2009";

function needsTimes(previous: PrNode | undefined, factor: PrNode): boolean {
  // Two fractions side by side are clear without a sign.
  if (!previous || (previous.type === "Frac" && factor.type === "Frac")) return false;
  // A number right behind a power would seem to belong to it, and so would the base of the next one.
  if (previous.type === "Pow") {
    return !!isConstant(factor.type === "Pow" ? factor.symbols[0] : factor);
  }
  // A number behind a root gets a sign, as in √2 × 3, but a fraction doesn't, although
  // beginsWithNumber accepts it.
  if (previous.type === "Sqrt") return factor.type !== "Frac" && beginsWithNumber(factor);
  return endsInNumber(previous) && beginsWithNumber(factor);
}

function endsInNumber(node: PrNode | undefined): boolean {
  if (node?.type === "Mul") return endsInNumber(node.symbols.at(-1));
  return node?.type === "Frac" || !!isConstant(node);
}

/**
 * A power counts by its base, so 2 · 3ˣ is written 2 × 3ˣ. A fraction counts as a number whatever
 * it contains.
 */
function beginsWithNumber(node: PrNode | undefined): boolean {
  if (node?.type === "Mul" || node?.type === "Pow") return beginsWithNumber(node.symbols[0]);
  return node?.type === "Frac" || !!isConstant(node);
}
