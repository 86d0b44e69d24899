import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { tagInfoVisibility } from "../records/tagInfoVisibility.ts";
import type { Block, LineModel, TextBlock } from "../records/types.ts";

const { shouldShowTagInfo } = tagInfoVisibility;

// Text that looks alike is one block. Edits leave neighbours of the same format and emptied
// blocks behind; these operations bring a line back into that form.

/** The blocks with those at `index` and after it as one, when both are texts of one format. */
export function joinBlocksIfPossible(blocks: readonly Block[], index: number): readonly Block[] {
  const [left, right] = [blocks[index], blocks[index + 1]];
  if (!blockUtils.are2TextBlockSameFormat(left, right)) return blocks;
  const joined = { ...(left as TextBlock), text: `${left?.text}${right?.text}` };
  return [...blocks.slice(0, index), joined, ...blocks.slice(index + 2)];
}

/** Both lists as one, joined at the seam when possible. */
export function joinBlockLists(head: readonly Block[], tail: readonly Block[]): readonly Block[] {
  return joinBlocksIfPossible([...head, ...tail], head.length - 1);
}

/** Whether two lines can become one: nothing stands beside a block that fills its line. */
export function canJoin(head: readonly Block[], tail: readonly Block[]): boolean {
  const isAtWall = [head.at(-1), tail[0]].some(blockKinds.isSingeLineBlock);
  return !isAtWall || head.length === 0 || tail.length === 0;
}

/** A line that has taken in what stood in a numbered one. References know an equation by its number. */
export const keepNumber = (line: LineModel, other: LineModel): LineModel =>
  shouldShowTagInfo(line) || !shouldShowTagInfo(other)
    ? line
    : tagInfoVisibility.setTagInfo(line, other.tagInfo);

/** The line without empty texts and with alike neighbours joined. */
export function joinBlocks(line: LineModel): LineModel {
  const blocks: Block[] = [];
  for (const block of line.blocks) {
    const last = blocks.at(-1);
    if (!block.text) continue;
    if (last && blockUtils.are2TextBlockSameFormat(last, block)) {
      blocks[blocks.length - 1] = { ...last, text: last.text + block.text };
    } else {
      blocks.push(block);
    }
  }
  return blocks.length === line.blocks.length ? line : { ...line, blocks };
}

/** The same, and no block keeps a style without any value. */
export function joinBlocksAndNormalizeStyleForLine(line: LineModel): LineModel {
  const blocks = line.blocks.map(normalizeBlockStyle);
  const isSame = blocks.every((block, index) => block === line.blocks[index]);
  return joinBlocks(isSame ? line : { ...line, blocks });
}

function normalizeBlockStyle(block: Block): Block {
  if (!block.style) return block;
  const entries = Object.entries(block.style);
  const set = entries.filter(([, value]) => value !== undefined);
  if (set.length === entries.length && set.length > 0) return block;
  if (set.length > 0) return { ...block, style: Object.fromEntries(set) };
  const { style: _style, ...rest } = block;
  return rest as Block;
}
