import { blockContents } from "../model/records/blockContents.ts";
import type { Block } from "../model/records/types.ts";

/** The blocks of an expression; those inside another come behind it, unless it is to be passed over. */
export function listExpressionBlocks(
  blocks: readonly Block[],
  isPassedOver: (block: Block) => boolean = () => false,
): readonly Block[] {
  return blocks.flatMap((block) => [
    block,
    ...(isPassedOver(block) ? [] : blockContents.listWritten(block)).flatMap(({ editor }) =>
      editor.lines.flatMap((line) => listExpressionBlocks(line.blocks, isPassedOver)),
    ),
  ]);
}
