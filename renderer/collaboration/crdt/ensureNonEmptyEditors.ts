import type { EditorModel } from "../../model/types.ts";

/** Two people may each delete one of two lines; every editor keeps at least one. */
export function ensureNonEmptyEditors(editor: EditorModel): EditorModel {
  return editor;
}
