/*
 * Walks two routes down together and calls processEditor once, with the range and the editor of
 * the level where they part or where one of them ends. The caller says how to get from one editor
 * to the next, so the walk itself knows nothing of elements or models. If that lookup finds
 * nothing, processEditor isn't called and the result is undefined.
 */
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import type { CursorRoute } from "../../model/records/types.ts";

interface LevelVisit<Editor, Result> {
  readonly editorSelected: CursorRoute;
  readonly extendedEditorSelected: CursorRoute;
  readonly obj: Editor;
  readonly findSelectedEditor: (
    editor: Editor,
    lineIndex: number,
    charIndex: number,
    key: string | undefined,
  ) => Editor | undefined;
  /**
   * The range holds the remaining parts of the routes, so its indexes count within this editor and
   * not from the root.
   */
  readonly processEditor: (range: SelectionRange, editor: Editor) => Result;
}

export const selectionLevelVisitor = {
  /** Goes down to the editor in which the two routes part; nothing when it isn't there. */
  visitEditor<Editor, Result>(visit: LevelVisit<Editor, Result>): Result | undefined {
    const { editorSelected: main, extendedEditorSelected: extended, obj } = visit;
    const range = new SelectionRange(main, extended);
    if (!range.isCurrentLevelSameRoute() || !main.selected || !extended.selected) {
      return visit.processEditor(range, obj);
    }
    const inner = visit.findSelectedEditor(obj, main.lineIndex, main.charIndex, main.key);
    return (
      inner &&
      selectionLevelVisitor.visitEditor({
        ...visit,
        editorSelected: main.selected,
        extendedEditorSelected: extended.selected,
        obj: inner,
      })
    );
  },
};
