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
  return letters.filter(isRTL).length * 2 > letters.length ? turn(line) : line;
}

/**
 * The first letters of a right-to-left script turn the line that they are typed into, once: the user may
 * turn it back. Behind other letters they are a foreign word, unless the text around runs as they do.
 *
 * @param head what stands before them
 * @param rootLine the document's line, which may hold theirs in a cell or a theorem
 */
export function turnToTyped(
  line: LineModel,
  head: readonly Block[],
  rootLine: LineModel | undefined,
): LineModel {
  if (line.style?.textDirection === "rtl" || line.rtla) return line;
  if (rootLine?.style?.textDirection === "rtl") return turn(line);
  return findLetters(head).every(isRTL) ? turnToScript(line) : line;
}

const turn = (line: LineModel): LineModel => ({
  ...blockStyles.setTextDirection(line, "rtl"),
  rtla: true,
});

const findLetters = (blocks: readonly Block[]): readonly string[] =>
  blocks.flatMap((block) => (block.type ? [] : (block.text.match(/\p{L}/gu) ?? [])));
