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
 * Typed letters of a right-to-left script turn their line, until the user turns it back. Where a
 * sentence in another language quotes them, it turns back by itself: that begins the line, goes on behind
 * them, and has more letters. So does a sentence without any, below a line that has turned. Names in a
 * Hebrew or Arabic sentence begin with capitals.
 *
 * @param around the document's line that holds theirs in a cell or a theorem: where that runs as they do,
 *   a single letter is enough, and for good
 */
export function turnToTyped(line: LineModel, typed: string, around?: LineModel): LineModel {
  const isAmongSuch = around?.style?.textDirection === "rtl";
  const isTurned = line.style?.textDirection === "rtl";
  if (line.rtla) return isTurned && !isAmongSuch ? turnBack(line) : line;
  if (isTurned || !isRTL(typed)) return line;
  return isAmongSuch ? turn(line) : turnToScript(line);
}

const turn = (line: LineModel): LineModel => ({
  ...blockStyles.setTextDirection(line, "rtl"),
  rtla: true,
});

function turnBack(line: LineModel): LineModel {
  const letters = findLetters(line.blocks);
  const text = line.blocks.map((block) => (block.type ? " " : block.text)).join("");
  const isMinority = letters.filter(isRTL).length * 2 < letters.length;
  const [word, ...others] = text.split(/\s+/).filter(isRTL);
  const goesOn = others.length > 0 ? goesOnBehindSeveral : word ? goesOnBehind : hasSmallWord;
  const isForeign = !isRTL(letters[0] ?? "") && isMinority && goesOn.test(text);
  return isForeign ? { ...blockStyles.setTextDirection(line, undefined), rtla: undefined } : line;
}

const goesOnBehind = new RegExp(`${rightToLeft.source}\\P{L}+\\p{L}`, "u");
/** With two small words: one may be a name, as "javascript". */
const goesOnBehindSeveral = new RegExp(`${rightToLeft.source}\\P{L}+\\p{Ll}+\\P{L}+\\p{Ll}`, "u");

/** Behind some others: two may begin a Hebrew sentence, as "deep learning". */
const hasSmallWord = /(?:\p{L}\S*\s+){3}\p{Ll}/u;

const findLetters = (blocks: readonly Block[]): readonly string[] =>
  blocks.flatMap((block) => (block.type ? [] : (block.text.match(/\p{L}/gu) ?? [])));
