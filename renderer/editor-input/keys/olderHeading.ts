import { blockContents } from "../../model/records/blockContents.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type { EditorModel, EditResult, LineModel } from "../../model/records/types.ts";

/**
 * Of a heading that Enter has cut in two, the upper half stays the one that references are to. But who
 * has written a new heading in front of it means the words behind by the old one.
 *
 * @param formers the document as it was before Enter, the newest first
 */
export function followOlderHeading(edit: EditResult, formers: readonly EditorModel[]): EditResult {
  const { editorModel, editorSelected } = edit;
  const index = editorSelected.lineIndex - 1;
  const [above, below] = editorModel.lines.slice(Math.max(0, index), index + 2);
  const words = below && readWords(below);
  if (!words || above?.style?.listType !== "section") return edit;
  for (const { lines } of formers) {
    const line = lines[index];
    const title = line?.id === above.id ? readWords(line) : "";
    if (title === words) {
      const { id, label } = above;
      const halves = [
        { ...above, id: below.id, label: undefined },
        { ...below, id, label },
      ];
      const followed = immutableUpdate.spliceInsArr(editorModel.lines, index, 2, halves);
      return { ...edit, editorModel: { ...editorModel, lines: followed } };
    }
    if (!title.endsWith(words)) return edit;
  }
  return edit;
}

const readWords = (line: LineModel): string => blockContents.readLetters({ lines: [line] }).trim();
