import type { SyntheticEvent } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { batchedUpdates } from "./batchedUpdates.ts";
import { nonPassiveListeners } from "./nonPassiveListeners.ts";
import { nativeEventOf, pointerEvents } from "./pointerEvents.ts";

export interface MovingOptions {
  /** Leaves text selection and scrolling to the browser while dragging. */
  noPreventDefault?: boolean;
  stopPropagation?: boolean;
  /** Reads the base element's rectangle once a drag instead of at every move. */
  cacheBaseRect?: boolean;
}

/** The drag in progress. */
export interface MovingInfo<Point, Data> {
  readonly downPoint: Point;
  /** The record given at the press; callbacks may keep values of this drag in it. */
  readonly customData: Data;
  /** False until the first move: tells a drag from a click. */
  didMove: boolean;
  lastPoint: Point;
}

export type PressEvent = Event | SyntheticEvent;

/**
 * Turns presses, moves and releases of mouse and finger into three calls: the drag began, moved by
 * so much from the press, ended. A subclass says what a point is.
 */
export abstract class MovingHandler<Point, Data = undefined> {
  onMovingStarted?: (event: Event, point: Point, info: MovingInfo<Point, Data>) => void;
  onMoving?: (delta: Point, point: Point, info: MovingInfo<Point, Data>, event: Event) => void;
  onMoved?: (info: MovingInfo<Point, Data>, lastPoint: Point, event: Event) => void;

  readonly options: MovingOptions;
  baseElement: Element | undefined;
  container: EventTarget | undefined;
  movingInfo: MovingInfo<Point, Data> | null = null;
  private pressPosition = { left: 0, top: 0 };
  alwaysRegisterTouch = true;

  constructor(options: MovingOptions = {}) {
    this.options = options;
  }

  protected abstract getPointFromEvent(event: PressEvent): Point;
  protected abstract subtractPoint(a: Point, b: Point): Point;
  protected handleMouseDown() {}
  protected handleMouseUp() {}

  setBaseElement(element: Element) {
    this.baseElement = element;
  }

  /** Begins a drag from the consumer's own mousedown or touchstart handler. */
  mouseDown(event: PressEvent, customData: Data): Point {
    // Outside the window the pointer's events reach the document but not its body.
    this.container ??= document;
    this.baseElement ??= document.body;
    const touchLayout = appEnvironment.isMobileOrTablet();
    if (touchLayout) {
      const native = nativeEventOf(event);
      (native as { handledTouchStart?: boolean }).handledTouchStart = true;
      native.stopPropagation();
    }
    this.pressPosition = pointerEvents.getLeftTopFromEvent(event);
    const downPoint = this.getPointFromEvent(event);
    this.movingInfo = { downPoint, customData, didMove: false, lastPoint: downPoint };

    if (touchLayout || this.alwaysRegisterTouch) {
      this.addEventListener("touchmove", this.handleContainerMouseMove);
      this.addEventListener("touchend", this.handleContainerMouseUp);
      this.addEventListener("touchcancel", this.handleContainerMouseUp);
    }
    this.addEventListener("mousemove", this.handleContainerMouseMove);
    this.addEventListener("mouseup", this.handleContainerMouseUp);
    this.claim(event);
    this.handleMouseDown();
    return downPoint;
  }

  /** Ends a drag without a report; does nothing when none is under way. */
  cancel() {
    this.removeMovingListeners();
    this.movingInfo = null;
    this.handleMouseUp();
  }

  private handleContainerMouseMove = (event: Event) => {
    this.claim(event);
    (event as { handledMove?: boolean }).handledMove = true;
    const info = this.movingInfo;
    if (!info) return;
    if (wasReleasedUnseen(event)) {
      this.finish(info, event);
      return;
    }
    // Browsers send a move after a press although the pointer stands still: that is no drag yet.
    if (!info.didMove && this.isAtPress(event)) return;
    const point = this.getPointFromEvent(event);
    if (!info.didMove) {
      batchedUpdates.in(() => this.onMovingStarted?.(event, point, info));
    }
    info.didMove = true;
    info.lastPoint = point;
    const delta = this.subtractPoint(point, info.downPoint);
    batchedUpdates.in(() => this.onMoving?.(delta, point, info, event));
  };

  private isAtPress(event: Event): boolean {
    const { left, top } = pointerEvents.getLeftTopFromEvent(event);
    return left === this.pressPosition.left && top === this.pressPosition.top;
  }

  private handleContainerMouseUp = (event: Event) => {
    this.claim(event);
    if (this.movingInfo) this.finish(this.movingInfo, event);
  };

  private finish(info: MovingInfo<Point, Data>, event: Event) {
    this.removeMovingListeners();
    batchedUpdates.in(() => this.onMoved?.(info, info.lastPoint, event));
    this.handleMouseUp();
    this.movingInfo = null;
  }

  private claim(event: PressEvent) {
    if (!this.options.noPreventDefault) event.preventDefault();
    if (this.options.stopPropagation) event.stopPropagation();
  }

  private addEventListener(type: string, listener: (event: Event) => void) {
    nonPassiveListeners.addEventListenerNonPassive(this.container, type, listener);
  }

  private removeEventListener(type: string, listener: (event: Event) => void) {
    nonPassiveListeners.removeEventListenerNonPassive(this.container, type, listener);
  }

  private removeMovingListeners() {
    for (const type of ["touchmove", "mousemove"]) {
      this.removeEventListener(type, this.handleContainerMouseMove);
    }
    for (const type of ["touchend", "touchcancel", "mouseup"]) {
      this.removeEventListener(type, this.handleContainerMouseUp);
    }
  }
}

// A system dialog or another window can swallow the release; the next move then has no button
// down, and the control must not stick to the pointer.
function wasReleasedUnseen(event: Event): boolean {
  return event.isTrusted && event instanceof MouseEvent && event.buttons === 0;
}
