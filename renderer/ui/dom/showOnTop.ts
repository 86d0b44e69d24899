import "./showOnTop.css";

/**
 * Puts an open popup into the browser's top layer: above everything that opened before it, cut off
 * by nothing, and placed on the window. To be called with the element as React hands it out.
 */
export function showOnTop(element: HTMLElement | null): void {
  if (!element?.isConnected || element.matches(":popover-open")) return;
  element.popover = "manual";
  element.showPopover();
  // In a zoomed document it keeps its size.
  const zoom = element.parentElement?.currentCSSZoom ?? 1;
  if (zoom !== 1) element.style.zoom = String(1 / zoom);
}
