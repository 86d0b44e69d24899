import type { EditorModel } from "./types.ts";

type Label = Pick<EditorModel, "lines">;

const longest = 48;
/** Three Latin letters side by side, or any of a script that formulas don't use. */
const word = /\p{sc=Latin}{3}|[^\p{sc=Latin}\p{sc=Greek}\p{sc=Common}\p{sc=Inherited}]/u;

/** A label of a figure is kept as text while it is one line of plain letters, and else as it was edited. */
export const plainLabels = {
  /** Words are written into fields for formulas, too, so only the letters tell what a label is. */
  isWords: ({ lines }: Label): boolean =>
    lines.some(({ blocks }) => blocks.some(({ text, type }) => !type && word.test(text))),

  /** @param isText whether it is drawn as text: the words of a formula would get upright. */
  isPlain(label: Label, isText: boolean): boolean {
    const [line, ...others] = label.lines;
    const blocks = line?.blocks ?? [];
    const length = blocks.reduce((sum, { text }) => sum + text.length, 0);
    const isUnstyled = others.length === 0 && blocks.every(({ style, type }) => !type && !style);
    return isUnstyled && length <= longest && (isText || !plainLabels.isWords(label));
  },
};
