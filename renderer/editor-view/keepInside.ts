import { getElementRect } from "../ui/elementGeometry.ts";
import type { DocZoomContainer } from "./types.ts";

/**
 * Gives a panel the class "below" when there is no room for it above its block, and moves it no
 * further right than the window reaches.
 */
export function keepInside(panel: HTMLElement, { zoomRatio }: DocZoomContainer): void {
  let around = panel.parentElement;
  while (around?.parentElement && getComputedStyle(around).overflowY === "visible") {
    around = around.parentElement;
  }
  const rect = getElementRect(panel);
  if (rect.top < Math.max(0, around ? getElementRect(around).top : 0)) {
    panel.classList.add("below");
  }
  const overhang = rect.right - window.innerWidth;
  if (overhang > 0) panel.style.left = `${panel.offsetLeft - overhang / zoomRatio}px`;
}
