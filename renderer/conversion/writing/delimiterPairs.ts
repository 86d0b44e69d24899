import { blockUtils } from "../../model/records/blockUtils.ts";
import type { Block, SingleBlock } from "../../model/records/types.ts";

/**
 * The delimiters of a line that LaTeX stretches together, as the indexes of their blocks. "\left"
 * needs its "\right", so one that stands alone isn't among them. Views mark those at natural size;
 * a line that was never drawn has no marks.
 */
export function findStretchedDelimiters(blocks: readonly Block[]): readonly (readonly number[])[] {
  const pairs: (readonly number[])[] = [];
  let open: number[][] = [];
  /** Of the kept braces around this place: a group of LaTeX holds both delimiters or none. */
  const outer: number[][][] = [];
  for (const [index, block] of blocks.entries()) {
    if (block.type === "unknown-command" && /^[{}]$/.test(block.text)) {
      if (block.text === "{") outer.push(open);
      open = (block.text === "}" && outer.pop()) || [];
    }
    if (block.text === "\\middle|") open.at(-1)?.push(index);
    if (blockUtils.isOpenBlock(block)) open.push([index]);
    if (!blockUtils.isCloseBlock(block)) continue;
    const members = open.pop();
    const opening = members && blocks[members[0] as number];
    if (opening && !(isNormal(opening) && isNormal(block))) pairs.push([...members, index]);
  }
  return pairs;
}

function isNormal(block: Block): boolean {
  return Boolean((block as SingleBlock).___normal);
}
