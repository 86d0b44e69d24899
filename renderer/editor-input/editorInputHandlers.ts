import type { HandlerFactories } from "../editor-view/handlers.ts";
import { EditorCursorHandler } from "./editorCursorHandler.tsx";
import { EditorScrollHandler } from "./editorScrollHandler.ts";
import { SelectionHandler } from "./selectionHandler.tsx";

/** The handlers of this floor, which the page registers with `registerEditorHandlers` at start. */
export const editorInputHandlers: HandlerFactories = {
  editorCursorHandler: (editor) => new EditorCursorHandler(editor),
  editorScrollHandler: (editor) => new EditorScrollHandler(editor),
  selectionHandler: (editor) => new SelectionHandler(editor),
};
