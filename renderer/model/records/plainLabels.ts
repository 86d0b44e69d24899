import { modelFactory } from "./modelFactory.ts";
import type { EditorModel } from "./types.ts";

const longest = 48;
/** Kept as text it would be upright, so a formula with one is kept as edited. */
const word = /[A-Za-z]{3}/;

/** A label of a figure is kept as text while it is one line of plain letters, and else as it was edited. */
export const plainLabels = {
  isPlain({ isTextMode, lines }: Pick<EditorModel, "isTextMode" | "lines">): boolean {
    const blocks = lines[0]?.blocks ?? [];
    const text = blocks.map((block) => block.text).join("");
    const isUnstyled = blocks.every(({ style, type }) => !type && !style);
    const isText = isTextMode || !word.test(text);
    return lines.length === 1 && isUnstyled && isText && text.length <= longest;
  },

  /** What has a word is no formula. */
  toEditor: (text: string): EditorModel => ({
    ...modelFactory.createEditorWith(text),
    isTextMode: word.test(text),
  }),
};
