import type { Block, LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";

const rightToLeft = /[\u0591-\u07ff\ufb1d-\ufdfd\ufe70-\ufefc]/;

/** Whether the text holds Hebrew, Arabic, Syriac, Thaana or N'Ko. */
export function isRTL(text: string): boolean {
  return rightToLeft.test(text);
}

/** A line runs as most of its letters do, so that a foreign word may begin it. */
export function turnToScript(line: LineModel): LineModel {
  const letters = findLetters(line.blocks);
  return letters.filter(isRTL).length * 2 > letters.length ? turn(line) : line;
}

/**
 * Letters of a right-to-left script turn the line that they are typed into, once: the user may turn it
 * back.
 *
 * @param rootLine the document's line, which may hold theirs in a cell or a theorem: where that runs as
 *   they do, a single letter is enough
 */
export function turnToTyped(line: LineModel, rootLine: LineModel | undefined): LineModel {
  if (line.style?.textDirection === "rtl" || line.rtla) return line;
  return rootLine?.style?.textDirection === "rtl" ? turn(line) : turnToScript(line);
}

const turn = (line: LineModel): LineModel => ({
  ...blockStyles.setTextDirection(line, "rtl"),
  rtla: true,
});

const findLetters = (blocks: readonly Block[]): readonly string[] =>
  blocks.flatMap((block) => (block.type ? [] : (block.text.match(/\p{L}/gu) ?? [])));
