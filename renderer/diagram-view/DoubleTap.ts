import type { TouchEvent } from "react";
import { openLabelAt, type WindowPoint } from "../diagram/entities/labelCovers.ts";

/**
 * In milliseconds, as event time stamps are; the reach below is in CSS pixels.
 */
const longestPause = 400;
const reach = 20;

/** Opens the text of a label that is tapped twice. */
export class DoubleTap {
  private start: WindowPoint = { left: 0, top: 0 };
  /**
   * The infinite past makes the pause before a first tap infinite, so it can't count as a second.
   */
  private last = { left: 0, top: 0, time: -Infinity };

  readonly handlers = {
    onTouchStartCapture: (event: TouchEvent) => {
      this.start = getPlace(event);
    },
    onTouchEndCapture: (event: TouchEvent) => {
      const place = getPlace(event);
      const { timeStamp: time } = event;
      // A finger that moved too far was dragging; the earlier tap stays remembered.
      if (isFar(place, this.start)) return;
      const isSecond = time - this.last.time < longestPause && !isFar(place, this.last);
      // A finished pair is forgotten: of taps at 1000, 1300 and 1500 in one place, the second
      // opens the label and the third starts anew.
      this.last = { ...place, time: isSecond ? -Infinity : time };
      if (isSecond) openLabelAt(event.currentTarget, place);
    },
  };
}

function getPlace({ changedTouches }: TouchEvent): WindowPoint {
  const { clientX: left = 0, clientY: top = 0 } = changedTouches[0] ?? {};
  return { left, top };
}

const isFar = (a: WindowPoint, b: WindowPoint): boolean =>
  Math.hypot(a.left - b.left, a.top - b.top) > reach;
