import type { HandlerFactories } from "../editor-view/handlers.ts";

/** The handlers of this floor, which the page registers with `registerEditorHandlers` at start. */
export const editorInputHandlers: HandlerFactories = {};
