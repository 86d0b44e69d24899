import { getElementRect } from "../../ui/dom/elementGeometry.ts";
import type { DocZoomContainer } from "../types.ts";

/**
 * Gives a panel the class "below" when there is no room for it above its block, also "over" when
 * the block's end is out of sight, and moves it no further right than the text reaches on the
 * screen.
 */
export function keepInside(panel: HTMLElement, { zoomRatio }: DocZoomContainer): void {
  let around = panel.parentElement;
  while (around?.parentElement && getComputedStyle(around).overflowY === "visible") {
    around = around.parentElement;
  }
  const rect = getElementRect(panel);
  const room = around ? getElementRect(around) : { left: 0, top: 0 };
  if (rect.top < Math.max(0, room.top)) {
    panel.classList.add("below");
    panel.classList.toggle("over", getElementRect(panel).bottom > window.innerHeight);
  }
  // Without the scroll bar, which would lie over the panel.
  const right = Math.min(window.innerWidth, room.left + (around?.clientWidth ?? Infinity));
  const overhang = Math.min(rect.right - right, rect.left - room.left);
  if (overhang > 0) panel.style.left = `${panel.offsetLeft - overhang / zoomRatio}px`;
}
