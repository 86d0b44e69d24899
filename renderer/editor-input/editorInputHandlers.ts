/*
 * Maps a name to a factory for each handler on the input side, and makes the same names known to
 * the type system. Nothing is constructed when this module loads: whoever holds the map calls the
 * factories, nearly all of them with the editor that the handler is to serve. The type declaration
 * at the end is derived from the map, so the two can't drift apart.
 */
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { CopyPasteHandler } from "./clipboard/copyPasteHandler.ts";
import { ContextMenuHandler } from "./context-menu/contextMenuHandler.tsx";
import { EditorContainerController } from "./editorContainerController.ts";
import { FindReplaceHandler } from "./find/findReplaceHandler.ts";
import { ImageLibraryHandler } from "./images/imageLibraryHandler.tsx";
import { ConfirmDeleteHandler } from "./keys/confirmDeleteHandler.tsx";
import { KeyboardInputHandler } from "./keys/keyboardInputHandler.tsx";
import { KeyHandledResultDispatcher } from "./keys/keyHandledResultDispatcher.ts";
import { RowColumnInsertionHandler } from "./keys/rowColumnInsertionHandler.tsx";
import { MessageBoxHandler } from "./messageBoxHandler.ts";
import { CaretSpeechHandler } from "./selection/caretSpeechHandler.tsx";
import { EditorCursorHandler } from "./selection/editorCursorHandler.tsx";
import { EditorScrollHandler } from "./selection/editorScrollHandler.ts";
import { RegionHighlightHandler } from "./selection/regionHighlightHandler.tsx";
import { RemoteCursorHandler } from "./selection/remoteCursorHandler.tsx";
import { SelectionHandler } from "./selection/selectionHandler.tsx";
import { MobileSupportHandler } from "./touch/mobileSupportHandler.tsx";

/** The handlers of this floor, which the page registers with `registerEditorHandlers` at start. */
export const editorInputHandlers = {
  // The one factory that takes no editor. The grouping interval is read when the factory is
  // called, not at import, so the environment has to be ready only by then.
  editorContainerController: () =>
    new EditorContainerController(appEnvironment.getHistoryGroupingIntervalMs()),
  // Every call builds a new instance, so editors don't share a handler's state.
  keyHandledResultDispatcher: (editor) => new KeyHandledResultDispatcher(editor),
  keyboardInputHandler: (editor) => new KeyboardInputHandler(editor),
  copyPasteHandler: (editor) => new CopyPasteHandler(editor),
  imageLibraryHandler: (editor) => new ImageLibraryHandler(editor),
  contextMenuHandler: (editor) => new ContextMenuHandler(editor),
  mobileSupportHandler: (editor) => new MobileSupportHandler(editor),
  messageBoxHandler: (editor) => new MessageBoxHandler(editor),
  editorCursorHandler: (editor) => new EditorCursorHandler(editor),
  caretSpeechHandler: (editor) => new CaretSpeechHandler(editor),
  editorScrollHandler: (editor) => new EditorScrollHandler(editor),
  selectionHandler: (editor) => new SelectionHandler(editor),
  findReplaceHandler: (editor) => new FindReplaceHandler(editor),
  regionHighlightHandler: (editor) => new RegionHighlightHandler(editor),
  confirmDeleteHandler: (editor) => new ConfirmDeleteHandler(editor),
  rowColumnInsertionHandler: (editor) => new RowColumnInsertionHandler(editor),
  remoteCursorHandler: (editor) => new RemoteCursorHandler(editor),
} satisfies FloorHandlers;

/**
 * Merges the map's entries into the interface that the other module declares; this exists for
 * types only. `satisfies` above checks the map but keeps its exact keys and classes, which an
 * annotation as `FloorHandlers` would widen. A handler added to the map therefore needs no second
 * entry here.
 */
declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof editorInputHandlers> {}
}
