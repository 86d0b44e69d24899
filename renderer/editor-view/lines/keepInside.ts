import { getElementRect } from "../../ui/dom/elementGeometry.ts";

/**
 * Gives a panel the class "below" when there is no room for it above its block, also "over" when
 * the block's end is out of sight, and moves it to where the text shows on the screen, and up from
 * below the window.
 */
export function keepInside(panel: HTMLElement, zoomRatio = 1): void {
  let around = panel.parentElement;
  while (around?.parentElement && getComputedStyle(around).overflowY === "visible") {
    around = around.parentElement;
  }
  const rect = getElementRect(panel);
  const room = around ? getElementRect(around) : { left: 0, top: 0 };
  const highest = Math.max(0, room.top);
  if (rect.top < highest) {
    panel.classList.add("below");
    panel.classList.toggle("over", getElementRect(panel).bottom > window.innerHeight);
  }
  // Without the scroll bars, which would lie over the panel.
  const right = Math.min(window.innerWidth, room.left + (around?.clientWidth ?? Infinity));
  const lowest = Math.min(window.innerHeight, room.top + (around?.clientHeight ?? Infinity));
  const overhang = Math.min(Math.max(0, rect.right - right), rect.left - Math.max(0, room.left));
  if (overhang !== 0) panel.style.left = `${panel.offsetLeft - overhang / zoomRatio}px`;
  const { bottom, top } = getElementRect(panel);
  const up = Math.min(bottom - lowest, top - highest);
  if (up > 0) {
    panel.style.top = `${panel.offsetTop - up / zoomRatio}px`;
    panel.style.bottom = "auto";
  }
}
