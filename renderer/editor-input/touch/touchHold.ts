/*
 * Turns a resting finger into one callback: a touch starts a timer, and a second finger, a drag
 * past the tolerance, a lift or a cancel clears it before it fires.
 */
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";

const holdTime = 400;
/** A finger is never quite still. */
const tolerance = 9;

/** Calls back when one finger rests on the element. Returns what ends the listening. */
export function onTouchHold(element: HTMLElement, report: (start: TouchEvent) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let from = { left: 0, top: 0 };
  const end = () => clearTimeout(timer);
  const start = (event: TouchEvent) => {
    end();
    if (event.touches.length !== 1) return;
    from = pointerEvents.getLeftTopFromEvent(event);
    timer = setTimeout(() => report(event), holdTime);
  };
  const move = (event: TouchEvent) => {
    const { left, top } = pointerEvents.getLeftTopFromEvent(event);
    // Measured from where the finger landed, not from the last move, so slow drift adds up: 6
    // across and 8 down make 10, more than 9, and the hold ends.
    if (Math.hypot(left - from.left, top - from.top) > tolerance) end();
  };
  const passive = { passive: true };
  element.addEventListener("touchstart", start, passive);
  element.addEventListener("touchmove", move, passive);
  element.addEventListener("touchend", end);
  element.addEventListener("touchcancel", end);
  return () => {
    end();
    element.removeEventListener("touchstart", start);
    element.removeEventListener("touchmove", move);
    element.removeEventListener("touchend", end);
    element.removeEventListener("touchcancel", end);
  };
}
