import { domQuery } from "./domQuery.ts";
import { getElementRect } from "./elementGeometry.ts";

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface WindowPosition {
  readonly left: number;
  readonly top: number;
}

const windowMargin = 8;
/** Between a page and the panel beside it. */
const scrollBarWidth = 10;

/** Places popups below the element they belong to and keeps them inside the window. */
export const popupPlacement = {
  /** Directly below the element, or above it where the window ends; until its size is known, below. */
  suggestExpandPositionLeftTop(mainElement: Element, size?: Size): WindowPosition {
    const mainRect = getElementRect(mainElement);
    if (!size) return { left: mainRect.left, top: mainRect.bottom };
    const windowWidth = domQuery.contentSize(window, "width") ?? 0;
    const windowHeight = domQuery.contentSize(window, "height") ?? 0;
    const rightmost = windowWidth - size.width - windowMargin;
    return {
      left: Math.max(windowMargin, Math.min(mainRect.left, rightmost)),
      top: fitTop(mainRect, size.height, windowHeight),
    };
  },

  /** Where the room for popups of an element ends: at the window's edge or at a docked panel. */
  findRightEdge(element: Element | null): number {
    const room = element ? getComputedStyle(element).getPropertyValue("--panel-room") : "";
    const panelWidth = Number.parseFloat(room) || 0;
    return window.innerWidth - (panelWidth && panelWidth + scrollBarWidth);
  },
};

function fitTop(mainRect: DOMRect, height: number, windowHeight: number): number {
  if (mainRect.bottom + height <= windowHeight - windowMargin) return mainRect.bottom;
  if (mainRect.top >= height + windowMargin) return mainRect.top - height - 1;
  return Math.max(windowMargin, windowHeight - height - windowMargin);
}
