import type { HandlerFactories } from "../editor-view/handlers.ts";
import { AutoCompleteHandler } from "./autoCompleteHandler.tsx";
import { ItemsBarHandler } from "./itemsBarHandler.tsx";
import { SymbolInsertionHandler } from "./symbolInsertionHandler.ts";

/** The handlers of this folder, which the page registers with `registerEditorHandlers` at start. */
export const symbolInputHandlers: HandlerFactories = {
  autoCompleteHandler: (editor) => new AutoCompleteHandler(editor),
  itemsBarHandler: (editor) => new ItemsBarHandler(editor),
  symbolInsertionHandler: (editor) => new SymbolInsertionHandler(editor),
};
