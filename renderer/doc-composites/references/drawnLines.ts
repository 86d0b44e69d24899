import type { LineEditorIds } from "../../editor-view/lines/lineEditorIdFinder.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";

/** Numbering sees what the page shows, so lines of mathematics with a numbered block stay drawn. */
export const drawnLines = {
  keep(editor: MathTypeFuncs, blockId: string, { editorId, lineId }: LineEditorIds): void {
    editor.getExcludeLazyStore().add(editorId, lineId, blockId);
    editor.disableLazy(editorId, lineId);
  },

  release(editor: MathTypeFuncs, blockId: string): void {
    editor.getExcludeLazyStore().remove(blockId, editor.resumeLazy);
  },
};
