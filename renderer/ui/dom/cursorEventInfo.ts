/**
 * Attached to a pointer event by a control inside an editor: what the editor, which sees the event
 * later, must leave alone.
 */
export interface CursorEventInfo {
  /** The press is handled: the caret and the selection stay. */
  readonly handledCursorSelected?: true;
  /** A control has taken the keyboard focus. */
  readonly focusAcquired?: true;
  /** The editor shall place its caret after all. */
  readonly requestCursorSelect?: true;
}

const nothingHandled: CursorEventInfo = {};

export class CursorEventInfoBuilder {
  private info: { -readonly [K in keyof CursorEventInfo]: CursorEventInfo[K] };

  private constructor(info: CursorEventInfo) {
    this.info = { ...info };
  }

  static getBuilder(existing?: CursorEventInfo) {
    return new CursorEventInfoBuilder(existing ?? nothingHandled);
  }

  withHandledCursorSelected() {
    this.info.handledCursorSelected = true;
    return this;
  }

  withFocusAcquired() {
    this.info.focusAcquired = true;
    return this;
  }

  withRequestCursorSelect() {
    this.info.requestCursorSelect = true;
    return this;
  }

  build(): CursorEventInfo {
    return { ...this.info };
  }
}
