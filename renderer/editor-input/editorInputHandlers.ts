import type { HandlerFactories } from "../editor-view/handlers.ts";
import { appEnvironment } from "../model/appEnvironment.ts";
import { EditorContainerController } from "./editorContainerController.ts";
import { KeyboardInputHandler } from "./keyboardInputHandler.tsx";
import { KeyHandledResultDispatcher } from "./keyHandledResultDispatcher.ts";
import { MessageBoxHandler } from "./messageBoxHandler.ts";

/** The handlers of this floor, which the page registers with `registerEditorHandlers` at start. */
export const editorInputHandlers: HandlerFactories = {
  editorContainerController: () =>
    new EditorContainerController(appEnvironment.getHistoryGroupingIntervalMs()),
  keyHandledResultDispatcher: (editor) => new KeyHandledResultDispatcher(editor),
  keyboardInputHandler: (editor) => new KeyboardInputHandler(editor),
  messageBoxHandler: (editor) => new MessageBoxHandler(editor),
};
