// Caret positions over the rendered blocks of a line: a text has one for each grapheme cluster,
// any other block one.
import { graphemeText } from "../../model/records/graphemeText.ts";
import { editAreaDom } from "../editAreaDom.ts";

export interface LocatedBlock {
  readonly element: HTMLElement;
  readonly localIndex: number;
  /** The block that begins where the found one ends. */
  readonly sub?: { readonly element: HTMLElement; readonly localIndex: 0 } | undefined;
}

export const domCharIndex = {
  getNumberOfCharsInBlock(block: HTMLElement): number {
    return editAreaDom.isNonChar(block) ? 1 : graphemeText.lengthByCache(block);
  },

  getNumberOfCharsFromLine(line: HTMLElement): number {
    return countChars(editAreaDom.findBlocks(line));
  },

  /** Between two blocks the left one is found, with the other as `sub`; when strict, the right. */
  findSelectedBlock(line: HTMLElement, position: number, strict = false): LocatedBlock | undefined {
    const blocks = editAreaDom.findBlocks(line);
    let start = 0;
    for (const [index, element] of blocks.entries()) {
      const localIndex = position - start;
      const count = domCharIndex.getNumberOfCharsInBlock(element);
      if (localIndex >= 0 && localIndex < count) return { element, localIndex };
      if (!strict && localIndex === count) {
        const next = blocks[index + 1];
        return { element, localIndex, sub: next && { element: next, localIndex: 0 } };
      }
      start += count;
    }
    return undefined;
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
