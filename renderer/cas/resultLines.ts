import { blockContents } from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { blockUtils } from "../model/records/blockUtils.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { Block } from "../model/records/types.ts";
import type { CasBlocks } from "./types.ts";

/** About as many signs as stand side by side on a page. */
const longest = 65;

/**
 * Formulas don't wrap. So a result that lists several values, such as the solutions of an equation,
 * goes on in a line of its own where it would leave the page.
 */
export function toResultLines(blocks: CasBlocks): readonly CasBlocks[] {
  const lines: CasBlocks[] = [];
  for (const item of splitList(blocks)) {
    const last = lines.pop() ?? [];
    const hasRoom = last.length === 0 || getLength(last) + getLength(item) <= longest;
    lines.push(...(hasRoom ? [[...last, ...item]] : [last, item]));
  }
  return lines;
}

/** Behind a value, but not within a number with a decimal comma. */
const itemEnd = /(?<=[,;])(?!\ufe00)/;

/** Each value with the comma behind it. What stands between brackets belongs together. */
function splitList(blocks: CasBlocks): readonly CasBlocks[] {
  const items: Block[][] = [[]];
  let depth = 0;
  for (const block of blocks) {
    if (blockUtils.isOpenBlock(block)) depth += 1;
    if (blockUtils.isCloseBlock(block)) depth -= 1;
    if (depth > 0 || !blockKinds.isTextBlockModel(block)) {
      items.at(-1)?.push(block);
      continue;
    }
    for (const text of block.text.split(itemEnd)) {
      items.at(-1)?.push({ ...block, id: idGenerator.nextId(), text });
      if (/[,;]$/.test(text)) items.push([]);
    }
  }
  return items.filter(({ length }) => length > 0);
}

const getLength = (blocks: CasBlocks): number =>
  blocks.reduce((length, block) => length + getWidth(block), 0);

/** What a block holds stands mostly one above the other. */
const getWidth = (block: Block): number =>
  blockKinds.isTextBlockModel(block)
    ? block.text.length
    : Math.max(
        1,
        ...blockContents
          .list(block)
          .flatMap(({ editor }) => editor.lines.map((line) => getLength(line.blocks))),
      );
