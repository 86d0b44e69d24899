/*
 * Writes an applied function as a name and a bracketed list of arguments. buildGenericFunc hands
 * out both parts separately, and convert joins them directly when nothing has to go between. The
 * name is either a string or a node of its own, and the separators between the arguments come from
 * the node.
 */
import { casBlockFactory, type Separator } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prChecker } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import type { Blocks, PrGenericFunc, WrittenNode } from "./types.ts";

const { compositeBlock, joinBlocks, wrapBetweenBrackets } = casBlockFactory;

/** Writes an applied function in two pieces, since scripts may go between them. */
export class GenericFuncWriter extends PartWriter {
  convert(node: PrGenericFunc): WrittenNode {
    const { args, name } = this.buildGenericFunc(node);
    return { blocks: joinBlocks([name, args]) };
  }

  buildGenericFunc(node: PrGenericFunc): { readonly name: Blocks; readonly args: Blocks } {
    return { name: this.writeName(node), args: this.buildGenericFuncArgs(node) };
  }

  private writeName({ forceUsingOperatorName, func }: PrGenericFunc): Blocks {
    if (typeof func === "string") {
      // The Gothic letters replace only "im" and "re", and only when the option is on; other names
      // stay as they are.
      const name = (this.main.ops.reim.gothic && gothicLetters[func]) || func;
      return [
        casBlockFactory.operatorFuncBlock(name, this.main.vocabulary, forceUsingOperatorName),
      ];
    }
    const written = this.main.c(func);
    // A function that is itself an expression gets brackets unless it is a unit, so that (f +
    // g)(x) doesn't read as f + g(x).
    const isUnit = prChecker.check(func, written).prPowerIndex === "unit";
    return prCommon.wrapIf(!isUnit, written.blocks);
  }

  private buildGenericFuncArgs({ argSeparator, bracket, symbols }: PrGenericFunc): Blocks {
    // Without arguments not even the brackets are written, which leaves the bare name.
    if (symbols.length === 0) return [];
    return wrapBetweenBrackets(joinArguments(this.main.m(symbols), argSeparator), bracket).blocks;
  }
}

const gothicLetters: Readonly<Record<string, string>> = { im: "ℑ", re: "ℜ" };
const bar: Separator = () => [compositeBlock("\\middle|")];

function joinArguments(
  args: readonly Blocks[],
  separator: PrGenericFunc["argSeparator"] = ",",
): Blocks {
  if (separator === "|") return joinBlocks(args, bar);
  if (separator === ",") return joinBlocks(args, ",");
  // This is the separator ";|": a semicolon follows the first argument and bars stand between the
  // rest, as in n; φ | m. A single argument gets neither.
  const [first = [], ...rest] = args;
  return joinBlocks(rest.length > 0 ? [first, joinBlocks(rest, bar)] : [first], ";");
}
