/*
 * Writes an expression followed by a bar whose index is a small editor with one equation per line.
 * Variables and values are paired by position before the blocks are joined.
 */
import { casBlockFactory } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prCommon } from "./prCommon.ts";
import { prKit } from "./prKit.ts";
import type { PrListOf, PrNode, WrittenNode } from "./types.ts";

/**
 * In LaTeX a `\right` needs a `\left` before it; the dot stands for a bracket that isn't drawn.
 */
const { bracketBlock, editorFromLines, joinBlocks, powerIndexBlock } = casBlockFactory;

/** The expression before a bar, and at its foot a line for each variable that gets a value. */
export class SubsWriter extends PartWriter {
  convert({ symbols }: PrListOf<"Subs">): WrittenNode {
    const [expression, ...lists] = symbols as [PrNode, PrNode, PrNode];
    const [variables = [], points = []] = lists.map(prKit.extractIfVarList);
    // A variable without a value keeps its line, with a blank after the equals sign.
    const equations = variables.map((variable, index) =>
      prCommon.equals(this.main, variable, points[index] ?? prKit.var(" ")),
    );
    const blocks = joinBlocks([
      [bracketBlock("\\left.")],
      this.main.c(expression).blocks,
      [bracketBlock("\\right|")],
      [powerIndexBlock(undefined, editorFromLines(equations))],
    ]);
    return { blocks };
  }
}
