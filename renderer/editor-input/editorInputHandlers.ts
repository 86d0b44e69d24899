import type { HandlerFactories } from "../editor-view/handlers.ts";
import { appEnvironment } from "../model/appEnvironment.ts";
import { ConfirmDeleteHandler } from "./confirmDeleteHandler.tsx";
import { ContextMenuHandler } from "./contextMenuHandler.tsx";
import { CopyPasteHandler } from "./copyPasteHandler.ts";
import { EditorContainerController } from "./editorContainerController.ts";
import { EditorCursorHandler } from "./editorCursorHandler.tsx";
import { EditorScrollHandler } from "./editorScrollHandler.ts";
import { FindReplaceHandler } from "./findReplaceHandler.ts";
import { ImageLibraryHandler } from "./imageLibraryHandler.tsx";
import { KeyboardInputHandler } from "./keyboardInputHandler.tsx";
import { KeyHandledResultDispatcher } from "./keyHandledResultDispatcher.ts";
import { MessageBoxHandler } from "./messageBoxHandler.ts";
import { MobileSupportHandler } from "./mobileSupportHandler.tsx";
import { RegionHighlightHandler } from "./regionHighlightHandler.tsx";
import { RemoteCursorHandler } from "./remoteCursorHandler.tsx";
import { RowColumnInsertionHandler } from "./rowColumnInsertionHandler.tsx";
import { SelectionHandler } from "./selectionHandler.tsx";

/** The handlers of this floor, which the page registers with `registerEditorHandlers` at start. */
export const editorInputHandlers: HandlerFactories = {
  editorContainerController: () =>
    new EditorContainerController(appEnvironment.getHistoryGroupingIntervalMs()),
  keyHandledResultDispatcher: (editor) => new KeyHandledResultDispatcher(editor),
  keyboardInputHandler: (editor) => new KeyboardInputHandler(editor),
  copyPasteHandler: (editor) => new CopyPasteHandler(editor),
  imageLibraryHandler: (editor) => new ImageLibraryHandler(editor),
  contextMenuHandler: (editor) => new ContextMenuHandler(editor),
  mobileSupportHandler: (editor) => new MobileSupportHandler(editor),
  messageBoxHandler: (editor) => new MessageBoxHandler(editor),
  editorCursorHandler: (editor) => new EditorCursorHandler(editor),
  editorScrollHandler: (editor) => new EditorScrollHandler(editor),
  selectionHandler: (editor) => new SelectionHandler(editor),
  findReplaceHandler: (editor) => new FindReplaceHandler(editor),
  regionHighlightHandler: (editor) => new RegionHighlightHandler(editor),
  confirmDeleteHandler: (editor) => new ConfirmDeleteHandler(editor),
  rowColumnInsertionHandler: (editor) => new RowColumnInsertionHandler(editor),
  remoteCursorHandler: (editor) => new RemoteCursorHandler(editor),
};
