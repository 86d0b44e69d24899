import type { EditorModel } from "../../model/records/types.ts";

/** The blanks that the user typed to put a line of a calculation under the digits it belongs to. */
export const leadingSpaces = {
  /** None when the editor has several lines, or begins with something else than text. */
  countStartWhiteSpace({ lines }: EditorModel): number {
    const first = lines[0]?.blocks[0];
    if (lines.length > 1 || !first || first.type) return 0;
    return first.text.search(/[^ ]|$/);
  },

  removeSpaceFirstBlock(editor: EditorModel, count: number): EditorModel {
    const [line, ...otherLines] = editor.lines;
    const [first, ...others] = line?.blocks ?? [];
    if (!line || !first || count === 0) return editor;
    const blocks = [{ ...first, text: first.text.slice(count) }, ...others];
    return { ...editor, lines: [{ ...line, blocks }, ...otherLines] };
  },
};
