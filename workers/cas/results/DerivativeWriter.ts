/*
 * Writes a derivative as a fraction of differentials, followed by the expression. Each step holds
 * a variable and its order; the orders are added up for the numerator, and the steps are reversed
 * for the denominator. Differentiating by x twice and then by y once gives ∂³ over ∂y ∂x².
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prCommon } from "./prCommon.ts";
import { prKit } from "./prKit.ts";
import type { PrListOf, PrNode, WrittenNode } from "./types.ts";

/** A fraction of differentials before the expression. */
export class DerivativeWriter extends PartWriter {
  convert({
    partial,
    symbols: [expression = prKit.empty(), ...steps],
  }: PrListOf<"Derivative">): WrittenNode {
    const letter = prKit.var(partial ? "∂" : "d");
    // The variable of the first step stands next to the expression.
    const pairs = steps.map(prKit.extractIfVarList).reverse();
    // Starting from undefined, the first order is taken over as it is. In the example above the
    // total goes from 1 to 3.
    const total = pairs.map(([, order]) => order).reduce(combineCounting, undefined);
    const below = pairs.flatMap(([variable = prKit.empty(), order]) => [
      letter,
      toPower(variable, order),
    ]);
    const fraction = casBlockFactory.fracBlock(
      this.main.c(toPower(letter, total)).blocks,
      casBlockFactory.joinBlocks(this.main.m(below)),
    );
    const operand = prKit.isNegated(expression, "Derivative")
      ? this.main.c(expression).blocks
      : prCommon.operand(this.main, expression);
    return { blocks: casBlockFactory.joinBlocks([[fraction], operand]) };
  }
}

function toPower(node: PrNode, order: PrNode | undefined): PrNode {
  // An order of 1 isn't written: dx, not dx¹. The same goes for a missing order or a zero.
  return !order || prKit.isZero(order) || prKit.isOne(order) ? node : prKit.pow(node, order);
}

/** Orders that are no numbers stand side by side. */
function combineCounting(total: PrNode | undefined, order: PrNode | undefined) {
  if (!total || !order) return total ?? order;
  // Both have to be integers to be added. With the orders n and 2, the exponent lists the two
  // instead.
  const [a, b] = [total, order].map(prKit.extractIntegerValue);
  if (a !== undefined && b !== undefined) return prKit.int(a + b);
  return prKit.varList([...prKit.extractIfVarList(total), ...prKit.extractIfVarList(order)]);
}
