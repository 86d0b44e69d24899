import type { HandlerFactories } from "../editor-view/handlers.ts";
import { ToolbarHandler } from "./toolbarHandler.tsx";

/** The handlers of the toolbar, which the page registers with `registerEditorHandlers` at start. */
export const formatHandlers: HandlerFactories = {
  toolbarHandler: (editor) => new ToolbarHandler(editor),
};
