import { blockUtils } from "../records/blockUtils.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelFactory } from "../records/modelFactory.ts";
import type { Block, LineModel } from "../records/types.ts";

const letter = modelFactory.createTextBlock("x");

/** By the empty list of blocks: whatever is written there ends it, and undo leads back to it. */
const waiting = new WeakMap<LineModel["blocks"], Block>();

/** The format that a line was given while it was empty. It waits there for the first letter. */
export const emptyLineFormat = {
  letterOf: ({ blocks }: LineModel): Block => waiting.get(blocks) ?? letter,

  /** The first letter that one of the lines waits for in a format of its own. */
  findLetter: (lines: readonly LineModel[]): Block | undefined =>
    lines.map(({ blocks }) => waiting.get(blocks)).find((waits) => waits !== undefined),

  /** What gives its format to that which comes in place of the lines. */
  findFirst: (lines: readonly LineModel[]): Block | undefined =>
    lines[0]?.blocks[0] ?? emptyLineFormat.findLetter(lines),

  /** Restyles the blocks of the line, or else the letter that it waits for. */
  restyle(line: LineModel, change: (block: Block) => Block): LineModel {
    if (line.blocks.length > 0) {
      return immutableUpdate.merge(line, { blocks: immutableUpdate.mapItems(line.blocks, change) });
    }
    const before = emptyLineFormat.letterOf(line);
    const after = change(before);
    if (after === before) return line;
    const blocks: LineModel["blocks"] = [];
    // A link or a note marks what is written already.
    const format = blockUtils.formatAtEdge(after, undefined);
    waiting.set(blocks, blockUtils.copyFormatByMode(letter, format, true));
    return { ...line, blocks };
  },
};
