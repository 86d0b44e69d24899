/*
 * Writes powers and indexed nodes by joining the blocks of the base with one block for the
 * scripts. Function bases mostly take a path of their own, where name and arguments are fetched
 * apart so that scripts can go between or behind them. Other bases are written by the main writer
 * and wrapped unless the checker counts them as a unit.
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prChecker } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import type { PrGenericFunc, PrIndex, PrNode, PrPow, WrittenNode } from "./types.ts";

/** Writes exponents and indices: behind their base, or between a function's name and arguments. */
export class PowWriter extends PartWriter {
  convert(node: PrPow): WrittenNode {
    if (node.symbols.length > 3) {
      throw new Error("Unsupported power with different than 2,3 arguments");
    }
    const [base, exponent, index] = node.symbols;
    // A function marked "wrap-all" is treated like any other base.
    if (base.type === "GenericFunc" && base.powerIndexPos !== "wrap-all") {
      return this.handlePowToGenericFunc(base, exponent, index);
    }
    const written = this.main.c(base);
    // A power of a function that allows it takes a further exponent without being wrapped,
    // whatever the checker would say.
    const isUnit =
      isFunctionWithPowerAtEnd(base) || prChecker.check(base, written).prPowerIndex === "unit";
    const blocks = prCommon.wrapIf(!isUnit, written.blocks);
    return { blocks: casBlockFactory.joinBlocks([blocks, this.scripts(exponent, index)]) };
  }

  /** An index alone. A function keeps it at its name, unless scripts go behind the arguments. */
  convertIndex({ symbols: [base, index] }: PrIndex): WrittenNode {
    const script = this.scripts(undefined, index);
    // Only "all-after" sends a function down the general path; with "wrap-all" or "power-after"
    // the index still goes between name and arguments.
    if (base.type === "GenericFunc" && base.powerIndexPos !== "all-after") {
      const { args, name } = this.main.genericFunc.buildGenericFunc(base);
      return { blocks: casBlockFactory.joinBlocks([name, script, args]) };
    }
    const written = this.main.c(base);
    const isUnit = prChecker.check(base, written).prPowerIndex === "unit";
    const blocks = prCommon.wrapIf(!isUnit, written.blocks);
    return { blocks: casBlockFactory.joinBlocks([blocks, script]) };
  }

  private handlePowToGenericFunc(
    func: PrGenericFunc,
    exponent: PrNode,
    index: PrNode | undefined,
  ): WrittenNode {
    const { args, name } = this.main.genericFunc.buildGenericFunc(func);
    const { powerIndexPos } = func;
    // With "power-after", index i and exponent n, the order is name, i, arguments, n. Without an
    // index or without arguments both scripts go to the end, as for the other positions that are
    // set. With no position set they stand between name and arguments.
    const parts =
      index && powerIndexPos === "power-after" && args.length > 0
        ? [name, this.scripts(undefined, index), args, this.scripts(exponent)]
        : powerIndexPos
          ? [name, args, this.scripts(exponent, index)]
          : [name, this.scripts(exponent, index), args];
    return { blocks: casBlockFactory.joinBlocks(parts) };
  }

  private scripts(exponent?: PrNode, index?: PrNode) {
    const content = (node: PrNode | undefined) => node && this.writeScript(node);
    return [casBlockFactory.powerIndexBlock(content(exponent), content(index))];
  }

  private writeScript(node: PrNode) {
    // A stored index is editor content already, so it goes past the main writer.
    return node.type === "JsonData"
      ? casBlockFactory.storedEditor(node.data)
      : this.main.c(node).blocks;
  }
}

function isFunctionWithPowerAtEnd(node: PrNode): boolean {
  // Looks one level down: f² qualifies through its base f, but f alone does not.
  const inner = node.type === "Pow" ? node.symbols[0] : undefined;
  return inner?.type === "GenericFunc" && !!inner.allowAncesstorPowerAtEnd;
}
