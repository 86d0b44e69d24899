// Picks a line or an area by where it is drawn.
import type { ZoomPos, ZoomRect } from "../types.ts";

interface RectItem {
  readonly rect: ZoomRect;
}

/** "loose-as-outside-in": a rectangle that just touches the point still lies beside it. */
export type SideMode = "loose-as-outside-in" | "strict-as-in-sibling";

export const nearestRectSearch = {
  /** Only the height decides: the first item at the point's height, else the nearest. */
  findNearestVerticalStackOfRect<I extends RectItem>(
    items: readonly I[],
    pos: ZoomPos,
  ): I | undefined {
    const gap = ({ rect }: I) => Math.max(pos.top - rect.bottom, rect.top - pos.top, 0);
    return findLeast(items, gap);
  },

  findNearestLeftRects<I extends RectItem>(items: readonly I[], pos: ZoomPos, mode: SideMode) {
    const isLeft = ({ rect }: I) =>
      mode === "loose-as-outside-in"
        ? Math.floor(rect.right) <= pos.left
        : Math.ceil(rect.right) < pos.left;
    return findNearest(items.filter(isLeft), pos);
  },

  findNearestRightRects<I extends RectItem>(items: readonly I[], pos: ZoomPos, mode: SideMode) {
    const isRight = ({ rect }: I) =>
      mode === "loose-as-outside-in"
        ? Math.ceil(rect.left) >= pos.left
        : Math.floor(rect.left) > pos.left;
    return findNearest(items.filter(isRight), pos);
  },

  findNearestTopRects<I extends RectItem>(items: readonly I[], pos: ZoomPos): I | null {
    return findNearest(
      items.filter(({ rect }) => rect.bottom < pos.top),
      pos,
    );
  },

  findNearestBottomRects<I extends RectItem>(items: readonly I[], pos: ZoomPos): I | null {
    return findNearest(
      items.filter(({ rect }) => rect.top >= pos.top),
      pos,
    );
  },
};

function findNearest<I extends RectItem>(items: readonly I[], pos: ZoomPos): I | null {
  return findLeast(items, ({ rect }) => edgeDistance(rect, pos)) ?? null;
}

function findLeast<I>(items: readonly I[], measure: (item: I) => number): I | undefined {
  let [nearest] = items;
  let least = Number.POSITIVE_INFINITY;
  for (const item of items) {
    const distance = measure(item);
    if (distance < least) {
      nearest = item;
      least = distance;
    }
  }
  return nearest;
}

/** To the nearer edge of a rectangle beside, above or below the point, else to its corner. */
function edgeDistance({ left, top, right, bottom }: ZoomRect, pos: ZoomPos): number {
  const dx = Math.min(Math.abs(left - pos.left), Math.abs(right - pos.left));
  const dy = Math.min(Math.abs(top - pos.top), Math.abs(bottom - pos.top));
  if (top <= pos.top && pos.top <= bottom) return dx;
  if (left <= pos.left && pos.left <= right) return dy;
  return Math.hypot(dx, dy);
}
