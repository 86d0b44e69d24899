/*
 * Keeps the flags for focus, selection and blinking, and derives from them one display type and
 * one focus state. Setters change a flag and call refresh, which updates the public fields at once
 * but queues the callbacks for a short timer. A blink timer flips the visible flag until it is
 * stopped. The owner has to assign the two callbacks to be told of changes, and call clear when it
 * is done.
 */
import { type LaterRunObject, scheduler } from "../model/scheduler.ts";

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
  private batchFuncs: (() => void)[] = [];
  private readonly batchTimer: LaterRunObject = scheduler.createLaterRunObject("first-request", 10);
  private timeoutId: ReturnType<typeof setTimeout> | undefined;

  constructor(cursorHiddenOnLostFocus: boolean) {
    this.cursorHiddenOnLostFocus = cursorHiddenOnLostFocus;
  }

  isInputFocus = (): boolean => this.inputFocus;
  isDocFocus = (): boolean => this.inputFocus || this.mathTypeFocus;

  /**
   * Gaining focus ends a temporary hiding but doesn't make the caret visible by itself; that takes
   * requestShow or a tick of the blinking.
   */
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

  temporaryHideCursor(): void {
    this.tempHide = true;
    this.refresh();
  }

  /** An object is selected, which has no caret. */
  setCursorControlled(controlled: boolean): void {
    this.cursorControlled = controlled;
    this.refresh();
  }

  /** While the user types or moves, the caret stays visible. */
  requestShow(): void {
    this.tempHide = false;
    this.isShow = true;
    this.refresh();
    // The blinking restarts with the batch, so the caret stays visible for a full half period
    // after the last key rather than going out in the middle of typing.
    this.queue(() => {
      this.stopBlink();
      this.startBlink();
    });
  }

  startBlink(): void {
    // Only the latest timer is remembered. Call stopBlink before starting anew, or the earlier
    // chain of timers would run on with nothing left to stop it.
    this.timeoutId = setTimeout(() => {
      this.isShow = !this.isShow;
      this.refresh();
      this.startBlink();
    }, halfPeriod);
  }

  stopBlink(): void {
    clearTimeout(this.timeoutId);
  }

  /** No notification follows either. */
  clear(): void {
    this.stopBlink();
    this.batchTimer.cancel();
    this.batchFuncs = [];
  }

  private refresh(): void {
    const displayType = this.findDisplayType();
    if (displayType !== this.cursorDisplayType) {
      this.cursorDisplayType = displayType;
      // The field is read when the batch runs, not now: after a quick change from show to hide and
      // back, both calls report show.
      this.queue(() => this.cursorDisplayChanged?.(this.cursorDisplayType));
    }
    const focusState = this.findFocusState();
    if (focusState !== this.focusState) {
      this.focusState = focusState;
      this.queue(() => this.focusStateChanged?.(this.focusState, this.cursorDisplayType));
    }
  }

  private findDisplayType(): CursorDisplayType {
    // The order is the precedence: temporary hiding wins over a selected object, and that over
    // focus.
    if (this.tempHide) return "hide";
    if (this.cursorControlled) return "hide-by-controlled";
    if (this.inputFocus) return this.isShow ? "show" : "hide";
    return this.cursorHiddenOnLostFocus ? "hide" : "deactivated";
  }

  private findFocusState(): FocusState {
    if (this.inputFocus) return "focus";
    return this.mathTypeFocus ? "lostInputFocus" : "completelyLostFocus";
  }

  private queue(notify: () => void): void {
    this.batchFuncs.push(notify);
    this.batchTimer.later(() => {
      // The list is swapped before the calls, so what a callback queues goes into the next batch
      // instead of the loop that is running.
      const notifications = this.batchFuncs;
      this.batchFuncs = [];
      for (const run of notifications) run();
    });
  }
}
