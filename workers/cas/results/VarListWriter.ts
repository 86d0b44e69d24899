/*
 * Writes a list of nodes with its separator and, if one is set, its bracket. The items are written
 * first, because their text decides whether a comma can separate them.
 */
import { decimalComma } from "../../../renderer/model/records/decimalComma.ts";
import { casBlockFactory, type Separator } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import type { PrVarList, WrittenNode } from "./types.ts";

const { compositeBlock, joinBlocks, textBlock, wrapBetweenBrackets } = casBlockFactory;

export class VarListWriter extends PartWriter {
  convert(node: PrVarList): WrittenNode {
    const { bracket, rightBracket, symbols } = node;
    const items = this.main.m(symbols);
    const hasCommas = items.flat().some(({ text }) => text.includes(decimalComma));
    // Next to decimal commas a separating comma would be ambiguous: 1,5 and 2 are written 1,5;2.
    const blocks = joinBlocks(items, hasCommas && node.separator === "," ? ";" : separatorOf(node));
    return bracket ? wrapBetweenBrackets(blocks, bracket, rightBracket) : { blocks };
  }
}

/** The bar is as high as its brackets and so a block of its own. */
function separatorOf({ separator, separatorSpacing }: PrVarList): Separator | undefined {
  const space = separatorSpacing ? " " : "";
  // A missing separator stays undefined even where spacing is set, so the items are joined without
  // any gap.
  if (separator !== "|") return separator && space + separator + space;
  const gap = () => (space ? [textBlock(space)] : []);
  return () => [...gap(), compositeBlock("\\middle|"), ...gap()];
}
