import { casBlockFactory, type Separator } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prChecker } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import type { PrVarList, WrittenNode } from "./types.ts";

export class VarListWriter extends PartWriter {
  convert(node: PrVarList): WrittenNode {
    const { bracket, rightBracket, wrapItemOnCheck } = node;
    const items = node.symbols.map((item) => {
      const written = this.main.c(item);
      const needsBrackets =
        !!wrapItemOnCheck && prChecker.check(item, written)[wrapItemOnCheck] !== "unit";
      return prCommon.wrapIf(needsBrackets, written.blocks);
    });
    const blocks = casBlockFactory.joinBlocks(items, separatorOf(node));
    return bracket
      ? casBlockFactory.wrapBetweenBrackets(blocks, bracket, rightBracket)
      : { blocks };
  }
}

/** The bar is as high as its brackets and so a block of its own. */
function separatorOf({ separator, separatorSpacing }: PrVarList): Separator | undefined {
  if (!separator) return undefined;
  const before = separatorSpacing === "around" || separatorSpacing === "before" ? " " : "";
  const after = separatorSpacing === "around" || separatorSpacing === "after" ? " " : "";
  if (separator !== "|") return before + separator + after;
  const space = (text: string) => (text ? [casBlockFactory.textBlock(text)] : []);
  return () => [...space(before), casBlockFactory.compositeBlock("\\middle|"), ...space(after)];
}
