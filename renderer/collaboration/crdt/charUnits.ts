import { graphemeText } from "../../model/records/graphemeText.ts";
import type { Block, TextBlock } from "../../model/records/types.ts";
import { CrdtError } from "./crdtErrors.ts";
import { itemPositionFromIndex } from "./crdtIdentifiers.ts";
import type { BlockNodeHolder, CharInfo, ItemPosition, SiteOperation } from "./types.ts";

export type NonTextBlock = Exclude<Block, TextBlock>;

/** A character as a reader sees it, or a block that isn't text. */
export type CharUnit = string | NonTextBlock;

export const isTextBlock = (block: Block): block is TextBlock => !block.type;

/** The units of each block, as they are cut today. */
export function rawBlocksToCharArrs(blocks: readonly Block[]): CharUnit[][] {
  return blocks.map((block) => (isTextBlock(block) ? cutText(block.text) : [block]));
}

function cutText(text: string): string[] {
  const clusters = graphemeText.getGraphemeString({ text });
  return Array.from({ length: clusters.length }, (_, index) => clusters.charAt(index));
}

/**
 * The units of each block as others know them. Characters that came from different people may join
 * to one on the screen; they stay the units that they were.
 */
export function blocksToCharArrsByCrdt(
  blocks: readonly Block[],
  chars: readonly CharInfo[],
): CharUnit[][] {
  let next = 0;
  const units = blocks.map((block): CharUnit[] => {
    if (!isTextBlock(block)) {
      if (!isBlockChar(chars[next])) {
        throw new CrdtError("char-info", "should not empty or text here");
      }
      next += 1;
      return [block];
    }
    const texts: string[] = [];
    for (let start = 0; start < block.text.length; next += 1) {
      const char = chars[next];
      if (!char || isBlockChar(char)) {
        throw new CrdtError("char-info", "should not empty or be composite block here");
      }
      const end = start + (char[2] ?? 1);
      texts.push(block.text.slice(start, end));
      start = end;
    }
    return texts;
  });
  if (next < chars.length) {
    throw new CrdtError("char-info", "crdt char position more than expected");
  }
  return units;
}

export function initialChars(units: readonly CharUnit[], parent: SiteOperation): CharInfo[] {
  return units.map((unit, index) => charAt(itemPositionFromIndex(index, parent), unit));
}

export function charAt([lamport, identifiers]: ItemPosition, unit: CharUnit): CharInfo {
  if (typeof unit !== "string") return [lamport, identifiers, 1, {}];
  return unit.length === 1 ? [lamport, identifiers] : [lamport, identifiers, unit.length];
}

export function isBlockChar(
  char: CharInfo | undefined,
): char is readonly [...ItemPosition, 1, BlockNodeHolder] {
  return char?.[3] !== undefined;
}

export const positionOfChar = (char: CharInfo): ItemPosition => [char[0], char[1]];
