/*
 * Builds the handlers through which symbols, templates and shortcuts reach an editor: each key
 * holds a factory that makes a fresh handler for the editor it is given. The type declaration
 * below takes its members from that same object, so a factory added there is typed without a
 * second entry.
 */
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { AutoCompleteHandler } from "./autoCompleteHandler.tsx";
import { SpecialSymbolDialogHandler } from "./characters/specialSymbolDialogHandler.tsx";
import { ItemsBarHandler } from "./itemsBarHandler.tsx";
import { ShortcutManagerHandler } from "./shortcuts/shortcutManagerHandler.tsx";
import { SymbolInsertionHandler } from "./symbolInsertionHandler.ts";
import { MathTemplateHandler } from "./templates/mathTemplateHandler.tsx";

/** The handlers of this folder, which the page registers with `registerEditorHandlers` at start. */
export const symbolInputHandlers = {
  autoCompleteHandler: (editor) => new AutoCompleteHandler(editor),
  itemsBarHandler: (editor) => new ItemsBarHandler(editor),
  mathTemplateHandler: (editor) => new MathTemplateHandler(editor),
  shortcutManagerHandler: (editor) => new ShortcutManagerHandler(editor),
  specialSymbolDialogHandler: (editor) => new SpecialSymbolDialogHandler(editor),
  symbolInsertionHandler: (editor) => new SymbolInsertionHandler(editor),
} satisfies FloorHandlers;

/**
 * `satisfies` leaves the object its own type, so this merge sees its exact keys.
 */
declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof symbolInputHandlers> {}
}
