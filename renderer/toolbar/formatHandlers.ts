import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { ColorPresetHandler } from "../format/colorPresetHandler.tsx";
import { PageSettingsHandler } from "../format/documentSettings/pageSettingsHandler.tsx";
import { HyperlinkInputBoxHandler } from "../format/hyperlinkInputBoxHandler.tsx";
import { DocumentNotesHandler } from "../format/notes/documentNotesHandler.tsx";
import { LineTableSettingsHandler } from "./lineTableSettingsHandler.tsx";
import { SelectionSettingsHandler } from "./selectionSettingsHandler.tsx";
import { ToolbarHandler } from "./toolbarHandler.tsx";

/** The handlers of the toolbar, which the page registers with `registerEditorHandlers` at start. */
export const formatHandlers = {
  lineTableSettingsHandler: (editor) => new LineTableSettingsHandler(editor),
  toolbarHandler: (editor) => new ToolbarHandler(editor),
  selectionSettingsHandler: (editor) => new SelectionSettingsHandler(editor),
  hyperlinkInputBoxHandler: (editor) => new HyperlinkInputBoxHandler(editor),
  pageSettingsHandler: (editor) => new PageSettingsHandler(editor),
  colorPresetHandler: (editor) => new ColorPresetHandler(editor),
  // Beside a field of a dialog or the text of a drawing there is no margin.
  documentNotesHandler: (editor) =>
    editor.props.primary ? new DocumentNotesHandler(editor) : undefined,
} satisfies FloorHandlers;

declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof formatHandlers> {}
}
