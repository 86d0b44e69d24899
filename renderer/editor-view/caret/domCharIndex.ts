// Caret positions over the rendered blocks of a line: a text has one for each grapheme cluster,
// any other block one.
import { graphemeText } from "../../model/records/graphemeText.ts";
import { editAreaDom } from "../editAreaDom.ts";

export const domCharIndex = {
  getNumberOfCharsInBlock(block: HTMLElement): number {
    return editAreaDom.isNonChar(block) ? 1 : graphemeText.lengthByCache(block);
  },

  getNumberOfCharsFromLine(line: HTMLElement): number {
    return countChars(editAreaDom.findBlocks(line));
  },

  /** The block with the character behind the position. */
  findSelectedBlock(line: HTMLElement, position: number): HTMLElement | undefined {
    let end = 0;
    return editAreaDom.findBlocks(line).find((block) => {
      end += domCharIndex.getNumberOfCharsInBlock(block);
      return position < end;
    });
  },

  findStartCharIndexOfBlock(line: HTMLElement, block: Element): number {
    const blocks = editAreaDom.findBlocks(line);
    const index = blocks.indexOf(block as HTMLElement);
    return countChars(blocks.slice(0, Math.max(0, index)));
  },
};

function countChars(blocks: readonly HTMLElement[]): number {
  return blocks.reduce((sum, block) => sum + domCharIndex.getNumberOfCharsInBlock(block), 0);
}
