import type { Point } from "../../model/records/types.ts";

export interface Size {
  readonly width: number;
  readonly height: number;
}

const [smallest, largest] = [0.5, 12];

/** From a quarter to a quarter below the drawing's own size, from a half to a half above it. */
export const zoomSteps = {
  getZoomInDelta: (zoom: number): number => (zoom < 1 ? 0.25 : 0.5),
  getZoomOutDelta: (zoom: number): number => (zoom <= 1 ? 0.25 : 0.5),
  isInRange: (zoom: number): boolean => zoom >= smallest && zoom <= largest,
};

/** The drawing has as much room on every side as it takes itself. */
export const roomFactor = 3;

/**
 * Keeps what stands under a point of the visible area there while zoom or size change. The point is
 * given in fractions of that area. Call it before the change, and its result once it is drawn.
 */
export function holdScrollPosition(
  scroll: HTMLElement,
  size: Size,
  zoom: number,
  anchor: Point,
): (size: Size, zoom: number) => void {
  const [left, top] = [scroll.clientWidth * anchor.x, scroll.clientHeight * anchor.y];
  const across = (scroll.scrollLeft + left) / (size.width * zoom);
  const down = (scroll.scrollTop + top) / (size.height * zoom);
  return (nextSize, nextZoom) => {
    scroll.scrollLeft = across * nextSize.width * nextZoom - left;
    scroll.scrollTop = down * nextSize.height * nextZoom - top;
  };
}
