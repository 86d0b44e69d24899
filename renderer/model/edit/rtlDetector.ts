import type { LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";

const rightToLeft = /[\u0591-\u07ff\ufb1d-\ufdfd\ufe70-\ufefc]/;

/** Whether the text holds Hebrew, Arabic, Syriac, Thaana or N'Ko. */
export function isRTL(text: string): boolean {
  return rightToLeft.test(text);
}

/** A line that comes in as a whole runs as most of its letters do. Afterwards the user decides. */
export function turnToScript(line: LineModel): LineModel {
  const text = line.blocks.map((block) => (block.type ? "" : block.text)).join("");
  if (!isRTL(text)) return line;
  const letters = text.match(/\p{L}/gu) ?? [];
  return letters.filter(isRTL).length * 2 > letters.length
    ? { ...blockStyles.setTextDirection(line, "rtl"), rtla: true }
    : line;
}
