// Between the browser's rectangles, which are zoomed screen pixels, and the editor's own geometry:
// document pixels at zoom 1 from the top left corner of the `math-type` element. Nothing is
// rounded here, or a caret would creep with every conversion.
import { editAreaDom } from "./editAreaDom.ts";
import type { AbsZoomPos, DocZoomContainer, ZoomPos, ZoomRect } from "./types.ts";

/**
 * A range is measured like an element, so a stretch of text needs no wrapper of its own.
 */
type Measurable = Element | Range;

/**
 * Carries no container and so does not tell its unit: window pixels in `getFromAbsLt`, document
 * pixels in `getPosToRect` and `shift`. The compiler accepts either, so the caller must pass the
 * right one.
 */
interface ClientPoint {
  readonly left: number;
  readonly top: number;
}

/**
 * A `ZoomRect` fits this type too; `widthOf` and `heightOf` answer in whatever unit they are
 * given.
 */
interface ClientRect extends ClientPoint {
  readonly right: number;
  readonly bottom: number;
}

/**
 * Positive values move an edge outwards and negative ones inwards; a missing side counts as 0.
 */
interface Margins {
  readonly left?: number | undefined;
  readonly top?: number | undefined;
  readonly right?: number | undefined;
  readonly bottom?: number | undefined;
}

export interface WrappedRect<E extends Element = HTMLElement> {
  readonly element: E;
  readonly rect: ZoomRect;
}

/** The part of a caret record that holds its drawn place. */
interface DrawnCaret {
  readonly relativeGeoPosition: ZoomPos;
  /**
   * When absent, `getMaxXAxisPos` falls back to the caret's own place.
   */
  readonly maxRelativeXAxisPosition?: ZoomPos | undefined;
  readonly positionType: string;
}

/** For operations that only need a ratio and must not scale. */
export const emptyZoomInfo = { zoomRatio: 1 };

/**
 * Methods reach each other through this constant and not through `this`, so one taken off the
 * object still works.
 */
export const zoomRectGeometry = {
  // Measuring

  getBCRect(target: Measurable, zc: DocZoomContainer): ZoomRect {
    return fromClientRect(editAreaDom.getElementRect(target), zc);
  },

  /** One rectangle per line box of wrapped text. */
  getBCRects(target: Measurable, zc: DocZoomContainer): ZoomRect[] {
    // A target that is not rendered has no client rectangles, which gives an empty array.
    return Array.from(target.getClientRects(), (rect) => fromClientRect(rect, zc));
  },

  // Measures with the container of `rect`, so both sides of the subtraction are in the same
  // document pixels.
  getBCRectToRect(target: Measurable, rect: ZoomRect): ZoomRect {
    return shift(zoomRectGeometry.getBCRect(target, rect.zc), rect);
  },

  getBCRectsToRect(target: Measurable, rect: ZoomRect): ZoomRect[] {
    return zoomRectGeometry.getBCRects(target, rect.zc).map((piece) => shift(piece, rect));
  },

  getBCRectToElement(target: Measurable, other: Element, zc: DocZoomContainer): ZoomRect {
    return shift(zoomRectGeometry.getBCRect(target, zc), zoomRectGeometry.getBCRect(other, zc));
  },

  getWrappedRects<E extends Element>(
    elements: readonly E[],
    zc: DocZoomContainer,
  ): WrappedRect<E>[] {
    return elements.map((element) => ({ element, rect: zoomRectGeometry.getBCRect(element, zc) }));
  },

  getBCWidth(target: Measurable, zc: DocZoomContainer): number {
    // A size needs no origin, only the ratio: 150 window pixels at zoom 1.5 are 100.
    return editAreaDom.getElementRect(target).width / zc.zoomRatio;
  },

  getBCHeight(target: Measurable, zc: DocZoomContainer): number {
    return editAreaDom.getElementRect(target).height / zc.zoomRatio;
  },

  getBCWidthHeight(target: Measurable, zc: DocZoomContainer): { rWidth: number; rHeight: number } {
    // One measurement serves both sizes, so they belong to the same layout.
    const { left, top, right, bottom } = editAreaDom.getElementRect(target);
    return { rWidth: (right - left) / zc.zoomRatio, rHeight: (bottom - top) / zc.zoomRatio };
  },

  // Rectangles

  buildBcRect(
    left: number,
    top: number,
    right: number,
    bottom: number,
    zc: DocZoomContainer,
  ): ZoomRect {
    return { left, top, right, bottom, zc };
  },

  widthOf(rect: ClientRect): number {
    // Edges in the wrong order give a negative width; nothing is clamped.
    return rect.right - rect.left;
  },

  heightOf(rect: ClientRect): number {
    return rect.bottom - rect.top;
  },

  getRectWidthHeight(rect: ClientRect): { rWidth: number; rHeight: number } {
    return { rWidth: rect.right - rect.left, rHeight: rect.bottom - rect.top };
  },

  leftTopOf({ left, top, zc }: ZoomRect): ZoomPos {
    return { left, top, zc };
  },

  expand(rect: ZoomRect, { left = 0, top = 0, right = 0, bottom = 0 }: Margins): ZoomRect {
    return {
      left: rect.left - left,
      top: rect.top - top,
      right: rect.right + right,
      bottom: rect.bottom + bottom,
      zc: rect.zc,
    };
  },

  // The inverse of `fromClientRect`. Scaling comes before the origin is added, because the origin
  // is already in window pixels: 200 × 1.5 + 100 = 400.
  toAbsoluteRect({ left, top, right, bottom, zc }: ZoomRect): ClientRect {
    const origin = zc.getMtLefTop();
    return {
      left: left * zc.zoomRatio + origin.left,
      top: top * zc.zoomRatio + origin.top,
      right: right * zc.zoomRatio + origin.left,
      bottom: bottom * zc.zoomRatio + origin.top,
    };
  },

  // Positions

  getFromAbsPos(absLeft: number, absTop: number, zc: DocZoomContainer): ZoomPos {
    // The origin is a window position, so it is subtracted before the division; the other order
    // would scale the wrong distance.
    const origin = zc.getMtLefTop();
    return {
      left: (absLeft - origin.left) / zc.zoomRatio,
      top: (absTop - origin.top) / zc.zoomRatio,
      zc,
    };
  },

  getFromAbsLt(point: ClientPoint, zc: DocZoomContainer): ZoomPos {
    return zoomRectGeometry.getFromAbsPos(point.left, point.top, zc);
  },

  // Drops the container, for callers that want bare numbers.
  toLeftTopRelative(point: ClientPoint, zc: DocZoomContainer): ClientPoint {
    const { left, top } = zoomRectGeometry.getFromAbsLt(point, zc);
    return { left, top };
  },

  // Both arguments must be in document pixels. The result counts from the corner of `rect` and no
  // longer from the root, so `resolveFixLeftTop` would misplace it, although it still carries a
  // container.
  getPosToRect(pos: ClientPoint, rect: ZoomRect): ZoomPos {
    return { left: pos.left - rect.left, top: pos.top - rect.top, zc: rect.zc };
  },

  /** A client point as a document offset from the rectangle's top left corner. */
  getPosFromAbsToRect(point: ClientPoint, rect: ZoomRect): ZoomPos {
    return zoomRectGeometry.getPosToRect(zoomRectGeometry.getFromAbsLt(point, rect.zc), rect);
  },

  getPosFromAbsToElement(point: ClientPoint, element: Element, zc: DocZoomContainer): ZoomPos {
    return zoomRectGeometry.getPosFromAbsToRect(point, zoomRectGeometry.getBCRect(element, zc));
  },

  toPoint(pos: ClientPoint): { x: number; y: number } {
    return { x: pos.left, y: pos.top };
  },

  isRelativePos(pos: ZoomPos | AbsZoomPos): pos is ZoomPos {
    // Decided by the key's presence, so a left of 0 is still relative.
    return "left" in pos;
  },

  /** Where in the window an overlay with fixed positioning goes. */
  resolveFixLeftTop(pos: ZoomPos | AbsZoomPos): ClientPoint {
    const { zc } = pos;
    // An absolute position is divided here and multiplied again below, so with the same origin it
    // comes back unchanged apart from floating point error.
    const { left, top } = zoomRectGeometry.isRelativePos(pos)
      ? pos
      : zoomRectGeometry.getFromAbsPos(pos.absLeft, pos.absTop, zc);
    const origin = zc.getMtLefTop();
    return { left: left * zc.zoomRatio + origin.left, top: top * zc.zoomRatio + origin.top };
  },

  /** The caret's place; with "middle" moved from the caret's edge into the line. */
  geoPosFromCursor(cursor: DrawnCaret, mode: "middle" | "ori"): ZoomPos {
    return nudgeIntoLine(cursor.relativeGeoPosition, cursor.positionType, mode);
  },

  /** The same for the column that vertical moves keep. */
  getMaxXAxisPos(cursor: DrawnCaret, mode: "middle" | "ori"): ZoomPos {
    // The side to move towards still comes from the caret's own position type, even when the kept
    // column is used.
    const goal = cursor.maxRelativeXAxisPosition ?? cursor.relativeGeoPosition;
    return nudgeIntoLine(goal, cursor.positionType, mode);
  },
};

/**
 * All four edges lose the same origin, so a width becomes the window width divided by the zoom.
 * The container travels with the result for later conversions.
 */
function fromClientRect(rect: ClientRect, zc: DocZoomContainer): ZoomRect {
  const origin = zc.getMtLefTop();
  return {
    left: (rect.left - origin.left) / zc.zoomRatio,
    top: (rect.top - origin.top) / zc.zoomRatio,
    right: (rect.right - origin.left) / zc.zoomRatio,
    bottom: (rect.bottom - origin.top) / zc.zoomRatio,
    zc,
  };
}

/**
 * Moves the rectangle without resizing it: 200 to 300, seen from an origin of 150, becomes 50 to
 * 150.
 */
function shift(rect: ZoomRect, origin: ClientPoint): ZoomRect {
  return {
    left: rect.left - origin.left,
    top: rect.top - origin.top,
    right: rect.right - origin.left,
    bottom: rect.bottom - origin.top,
    zc: rect.zc,
  };
}

/**
 * The 2 is in document pixels, so the step is the same part of a line at every zoom: a bottom
 * position at 120 becomes 118, a top one at 100 becomes 102. Other types and "ori" get the same
 * object back, not a copy.
 */
function nudgeIntoLine(pos: ZoomPos, positionType: string, mode: "middle" | "ori"): ZoomPos {
  if (mode === "middle" && positionType === "bottom") return { ...pos, top: pos.top - 2 };
  if (mode === "middle" && positionType === "top") return { ...pos, top: pos.top + 2 };
  return pos;
}
