import type { Block, LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";

const rightToLeft = /[\u0591-\u07ff\ufb1d-\ufdfd\ufe70-\ufefc]/;

/** Whether the text holds Hebrew, Arabic, Syriac, Thaana or N'Ko. */
export function isRTL(text: string): boolean {
  return rightToLeft.test(text);
}

/** A line that comes in as a whole runs as most of its letters do. Afterwards the user decides. */
export function turnToScript(line: LineModel): LineModel {
  const letters = findLetters(line.blocks);
  return letters.filter(isRTL).length * 2 > letters.length
    ? { ...blockStyles.setTextDirection(line, "rtl"), rtla: true }
    : line;
}

/** Whether the first letters of another script are a word of a text that runs from left to right. */
export const hasLeftToRight = (blocks: readonly Block[]): boolean =>
  findLetters(blocks).some((letter) => !isRTL(letter));

const findLetters = (blocks: readonly Block[]): readonly string[] =>
  blocks.flatMap((block) => (block.type ? [] : (block.text.match(/\p{L}/gu) ?? [])));
