import type { SyntheticEvent } from "react";
import { type CursorEventInfo, CursorEventInfoBuilder } from "./cursorEventInfo.ts";

type AnyEvent = Event | SyntheticEvent;
type Touches = ArrayLike<{ clientX: number; clientY: number }>;
type InfoCarrier = { customInfo?: CursorEventInfo };

const stopPropagation = (event: AnyEvent) => event.stopPropagation();

const stoppedForEditor = {
  onFocus: stopPropagation,
  onMouseDown: stopPropagation,
  onClick: stopPropagation,
  onDoubleClick: stopPropagation,
};

/** One way to read mouse and touch events, the page's own and those wrapped by React. */
export const pointerEvents = {
  /** In the window's coordinates: the first finger, else the mouse. */
  getLeftTopFromEvent(event: AnyEvent): { left: number; top: number } {
    const point = touchesOf(event)?.[0] ?? (event as MouseEvent);
    return { left: point.clientX, top: point.clientY };
  },

  isTouchEvent: (event: AnyEvent) => touchesOf(event) !== undefined,
  isLeftButton: (event: { button: number }) => event.button === 0,
  isLeftButtonOrTouch: (event: AnyEvent) =>
    touchesOf(event) !== undefined || (event as MouseEvent).button === 0,

  /** Spread onto an element inside an editor to keep its presses and focus from the editor. */
  getStopPropagationForFocusClickMouseDown: () => stoppedForEditor,

  /** The press handler of a settings bar inside a block. */
  focusAndCursorSelectAcquired(event: AnyEvent) {
    (event as InfoCarrier).customInfo = CursorEventInfoBuilder.getBuilder()
      .withFocusAcquired()
      .withHandledCursorSelected()
      .build();
  },

  onMouseDownStopPropagation: stopPropagation,
  onDoubleClickStopPropagation: stopPropagation,

  /** The third argument of a listener that may cancel the default action of a touch or wheel. */
  getFalsePassiveObject: (): AddEventListenerOptions | false =>
    supportsListenerOptions() ? { passive: false } : false,

  getCustomEventInfo: (event: AnyEvent): CursorEventInfo | undefined =>
    (event as InfoCarrier).customInfo ?? (nativeEventOf(event) as InfoCarrier).customInfo,

  setCustomInfo(event: AnyEvent, info: CursorEventInfo) {
    (nativeEventOf(event) as InfoCarrier).customInfo = info;
  },

  triggerMouseEvent(element: Element, type: string) {
    element.dispatchEvent(new MouseEvent(type, { button: 0, bubbles: true, cancelable: false }));
  },
};

function touchesOf(event: AnyEvent): Touches | undefined {
  return (event as { touches?: Touches }).touches;
}

/** The page's own event behind one that React wraps. */
export function nativeEventOf(event: AnyEvent): Event {
  return "nativeEvent" in event ? event.nativeEvent : event;
}

let listenerOptionsSupported: boolean | undefined;

function supportsListenerOptions(): boolean {
  if (typeof window === "undefined") return false;
  listenerOptionsSupported ??= probeListenerOptions();
  return listenerOptionsSupported;
}

function probeListenerOptions(): boolean {
  let read = false;
  const options = {
    get passive() {
      read = true;
      return false;
    },
  };
  const nothing = () => {};
  try {
    window.addEventListener("tolvane-passive-test", nothing, options);
    window.removeEventListener("tolvane-passive-test", nothing);
  } catch {
    return false;
  }
  return read;
}
