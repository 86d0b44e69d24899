/*
 * Keeps the caret's display type and the focus state, and reports changes of them through two
 * callback fields. The setters store flags and end in refresh, which asks for a publish if the
 * derived states differ from those last told. Publish derives them again and calls the listeners.
 * Blinking takes the same path: its timer turns over one of the flags.
 */
import { type LaterRunObject, scheduler } from "../../model/environment/scheduler.ts";

export type CursorDisplayType = "show" | "hide" | "hide-by-controlled" | "deactivated";
export type FocusState = "focus" | "lostInputFocus" | "completelyLostFocus";

const halfPeriod = 500;

/**
 * Decides from focus and selection whether the caret shows, blinks, is dimmed or hidden. Focus
 * goes from element to element in two events; what they change is told in one batch.
 */
export class CursorBlinkHandler {
  cursorDisplayType: CursorDisplayType = "hide";
  focusState: FocusState = "completelyLostFocus";
  cursorDisplayChanged: ((type: CursorDisplayType) => void) | undefined;
  focusStateChanged: ((state: FocusState, displayType: CursorDisplayType) => void) | undefined;

  private readonly cursorHiddenOnLostFocus: boolean;
  private isShow = false;
  private inputFocus = false;
  private mathTypeFocus = false;
  private cursorControlled = false;
  private tempHide = false;
  private readonly batch: LaterRunObject = scheduler.createLaterRunObject("first-request", 10);
  private timeoutId: ReturnType<typeof setTimeout> | undefined;

  constructor(cursorHiddenOnLostFocus: boolean) {
    this.cursorHiddenOnLostFocus = cursorHiddenOnLostFocus;
  }

  /**
   * Reads the flags at once, so it can be ahead of focusState, which waits for the batch.
   */
  isDocFocus = (): boolean => this.inputFocus || this.mathTypeFocus;

  setInputFocus(focused: boolean): void {
    if (focused) this.tempHide = false;
    this.inputFocus = focused;
    this.refresh();
  }

  setMathTypeFocus(focused: boolean): void {
    if (focused) this.tempHide = false;
    this.mathTypeFocus = focused;
    this.refresh();
  }

  /**
   * Lasts until one of the focuses is gained or the caret is asked to show; losing focus doesn't
   * end it.
   */
  temporaryHideCursor(): void {
    this.tempHide = true;
    this.refresh();
  }

  /** An object is selected, which has no caret. */
  setCursorControlled(controlled: boolean): void {
    this.cursorControlled = controlled;
    this.refresh();
  }

  /** A caret that moves stays visible. */
  requestShow(): void {
    this.tempHide = false;
    this.isShow = true;
    // Restarts a running blink, so that the caret stays for a whole half period after each move. A
    // stopped blink isn't started here.
    if (this.timeoutId !== undefined) this.startBlink();
    this.refresh();
  }

  startBlink(): void {
    this.stopBlink();
    this.timeoutId = setTimeout(() => {
      this.isShow = !this.isShow;
      this.startBlink();
      this.refresh();
    }, halfPeriod);
  }

  /** Nobody is told of anything any more. */
  clear(): void {
    this.stopBlink();
    this.batch.cancel();
  }

  private stopBlink(): void {
    clearTimeout(this.timeoutId);
    // Undefined marks the blink as stopped, which requestShow relies on.
    this.timeoutId = undefined;
  }

  private refresh(): void {
    if (
      this.findDisplayType() === this.cursorDisplayType &&
      this.findFocusState() === this.focusState
    )
      return;
    // Publish compares anew when it runs: if focus is lost and back by then, nobody is told.
    this.batch.later(() => this.publish());
  }

  private publish(): void {
    const displayType = this.findDisplayType();
    if (displayType !== this.cursorDisplayType) {
      // Stored before the call, so a listener that reads the field finds the new value.
      this.cursorDisplayType = displayType;
      this.cursorDisplayChanged?.(displayType);
    }
    const focusState = this.findFocusState();
    if (focusState === this.focusState) return;
    this.focusState = focusState;
    this.focusStateChanged?.(focusState, displayType);
    // Who was told may have moved the focus on.
    this.publish();
  }

  /**
   * The order is the precedence: a temporary hiding beats a selected object, and both beat focus.
   * With only mathTypeFocus set, the result is "hide" or "deactivated", and blinking has no
   * effect.
   */
  private findDisplayType(): CursorDisplayType {
    if (this.tempHide) return "hide";
    if (this.cursorControlled) return "hide-by-controlled";
    if (this.inputFocus) return this.isShow ? "show" : "hide";
    return this.cursorHiddenOnLostFocus ? "hide" : "deactivated";
  }

  private findFocusState(): FocusState {
    if (this.inputFocus) return "focus";
    return this.mathTypeFocus ? "lostInputFocus" : "completelyLostFocus";
  }
}
