import { domQuery } from "./domQuery.ts";
import { getElementRect } from "./elementGeometry.ts";

export interface Size {
  readonly width: number;
  readonly height: number;
}

export type PlacementRequest =
  | {
      readonly type: "absolute";
      /** The popup opens below this element. */
      readonly mainElement: Element;
      /** The positioned element that the result is relative to. */
      readonly absoluteTo: Element;
    }
  | {
      readonly type: "fixed";
      readonly mainElement: Element;
      /** Where the search for a transformed ancestor begins. */
      readonly elementToSearchContext: Element;
    };

export interface SuggestedPosition {
  readonly left: number;
  readonly top: number;
  readonly mainRect: DOMRect;
}

const windowMargin = 8;
/** Between a page and the panel beside it. */
const scrollBarWidth = 10;

/** Places popups below the element they belong to and keeps them inside the window. */
export const popupPlacement = {
  /** Directly below the main element, or above it where the window ends. */
  suggestExpandPositionLeftTop(request: PlacementRequest, size?: Size): SuggestedPosition {
    const position = popupPlacement.calculateExpandPositionLeftTop(request);
    return size ? popupPlacement.repositionInViewPortWith(position, size) : position;
  },

  calculateExpandPositionLeftTop(request: PlacementRequest): SuggestedPosition {
    const mainRect = getElementRect(request.mainElement);
    const context =
      request.type === "absolute"
        ? request.absoluteTo
        : popupPlacement.findFixedContextElement(request.elementToSearchContext);
    const origin = context ? getElementRect(context) : { left: 0, top: 0 };
    return { left: mainRect.left - origin.left, top: mainRect.bottom - origin.top, mainRect };
  },

  /** The element that "fixed" is relative to; nothing when that is the window. */
  findFixedContextElement(element: Element): Element | undefined {
    for (let at: Element | null = element; at; at = at.parentElement) {
      if (holdsFixedElements(getComputedStyle(at))) return at;
    }
    return undefined;
  },

  /** Where the room for popups of an element ends: at the window's edge or at a docked panel. */
  findRightEdge(element: Element | null): number {
    const room = element ? getComputedStyle(element).getPropertyValue("--panel-room") : "";
    const panelWidth = Number.parseFloat(room) || 0;
    return window.innerWidth - (panelWidth && panelWidth + scrollBarWidth);
  },

  repositionInViewPortWith(position: SuggestedPosition, size: Size): SuggestedPosition {
    const { mainRect } = position;
    const windowWidth = domQuery.contentSize(window, "width") ?? 0;
    const windowHeight = domQuery.contentSize(window, "height") ?? 0;

    const rightmost = windowWidth - size.width - windowMargin;
    const left = Math.max(windowMargin, Math.min(mainRect.left, rightmost));
    const top = fitTop(mainRect, size.height, windowHeight);
    return {
      left: left + position.left - mainRect.left,
      top: top + position.top - mainRect.bottom,
      mainRect,
    };
  },
};

function fitTop(mainRect: DOMRect, height: number, windowHeight: number): number {
  if (mainRect.bottom + height <= windowHeight - windowMargin) return mainRect.bottom;
  if (mainRect.top >= height + windowMargin) return mainRect.top - height - 1;
  return Math.max(windowMargin, windowHeight - height - windowMargin);
}

// Not only a transform: the long documents' wrappers are laid out on their own too.
function holdsFixedElements(style: CSSStyleDeclaration): boolean {
  return (
    style.transform !== "none" ||
    style.perspective !== "none" ||
    style.filter !== "none" ||
    /layout|paint|strict|content/.test(style.contain)
  );
}
