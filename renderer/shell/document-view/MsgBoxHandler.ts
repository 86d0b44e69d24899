import type { ReactNode } from "react";
import type { MessageType } from "../../editor-view/types.ts";

export interface MsgBoxInfo {
  readonly boxMessage: ReactNode;
  readonly messageBoxType: MessageType;
}

const defaultDuration = 5000;

/** Keeps the one message of a document view, and takes it away when its time is over. */
export class MsgBoxHandler {
  private readonly onChange: (info: MsgBoxInfo | undefined) => void;
  private shown = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(onChange: (info: MsgBoxInfo | undefined) => void) {
    this.onChange = onChange;
  }

  /** True closes the message after five seconds, a number after so many milliseconds. */
  show(boxMessage: ReactNode, messageBoxType: MessageType, autoClose?: boolean | number) {
    clearTimeout(this.timer);
    if (autoClose) {
      this.timer = setTimeout(this.close, autoClose === true ? defaultDuration : autoClose);
    }
    this.shown = true;
    this.onChange({ boxMessage, messageBoxType });
  }

  readonly close = () => {
    clearTimeout(this.timer);
    if (!this.shown) return;
    this.shown = false;
    this.onChange(undefined);
  };

  dispose() {
    clearTimeout(this.timer);
  }
}
