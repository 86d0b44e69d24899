import type { HandlerFactories } from "../editor-view/handlers.ts";
import { LineTableSettingsHandler } from "./lineTableSettingsHandler.tsx";
import { ToolbarHandler } from "./toolbarHandler.tsx";

/** The handlers of the toolbar, which the page registers with `registerEditorHandlers` at start. */
export const formatHandlers: HandlerFactories = {
  lineTableSettingsHandler: (editor) => new LineTableSettingsHandler(editor),
  toolbarHandler: (editor) => new ToolbarHandler(editor),
};
