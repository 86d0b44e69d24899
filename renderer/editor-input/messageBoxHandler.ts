import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { MessageType } from "../editor-view/types.ts";

/** True closes the message after five seconds, a number after so many milliseconds. */
type MessageOption = number | true;

/** Shows messages of the editor in the message box of the page around it. */
export class MessageBoxHandler extends EditorHandler {
  override readonly isForReaders = false;
  showMessage(text: string, type: MessageType, option?: MessageOption): void {
    if (!this.deactivated) this.target.requestMsgBox(true, text, type, option);
  }
}
