/*
 * Compares points with vertical and horizontal guides and reports the offset that brings the
 * nearest pair together. The axes are searched separately, so they may match through different
 * points. When both match, their results merge into one offset.
 */
import type { Point } from "../../model/records/types.ts";

type Vertical = { readonly x: number };
type Horizontal = { readonly y: number };

/**
 * The snap point is the input point with its x replaced by that of the guide, so y is untouched.
 */
export interface VerticalMatch<Guide extends Vertical = Vertical> {
  readonly type: "vertical";
  readonly guide: Guide;
  readonly inputPoint: Point;
  /** Moves the point onto the guide. */
  readonly xDelta: number;
  readonly snapPoint: Point;
}

export interface HorizontalMatch<Guide extends Horizontal = Horizontal> {
  readonly type: "horizontal";
  readonly guide: Guide;
  readonly inputPoint: Point;
  readonly yDelta: number;
  readonly snapPoint: Point;
}

/**
 * Both snap points are given after the whole move, unlike those of a match on one axis.
 */
interface BothMatch<V extends Vertical = Vertical, H extends Horizontal = Horizontal> {
  readonly type: "both";
  readonly vGuide: V;
  readonly hGuide: H;
  readonly vSnapPoint: Point;
  readonly hSnapPoint: Point;
  readonly delta: Point;
}

type GuideMatch<V extends Vertical, H extends Horizontal> =
  VerticalMatch<V> | HorizontalMatch<H> | BothMatch<V, H>;

type List<Item> = readonly Item[] | null | undefined;

/**
 * In the units of the points. A distance of exactly 5 still snaps.
 */
const defaultThreshold = 5;

/** Finds the user's guide lines that are near enough to snap to, on each axis the nearest. */
export const guideDetector = {
  detectWithPoints<V extends Vertical, H extends Horizontal>(
    vertical: List<V>,
    horizontal: List<H>,
    points: readonly Point[],
    threshold?: number,
  ): GuideMatch<V, H> | undefined {
    // An undefined threshold passed on here takes the default in each of the two searches.
    const v = guideDetector.detectVerticalWithPoints(vertical, points, threshold);
    const h = guideDetector.detectHorizontalWithPoints(horizontal, points, threshold);
    // Returns the one match there is, or undefined when neither axis has any.
    if (!v || !h) return h ?? v;
    // Each snap point also shifts by the other axis's offset. With (8, 50) against x 10 and (30,
    // 97) against y 100, the offset is (2, 3) and the snap points are (10, 53) and (32, 100).
    return {
      type: "both",
      vGuide: v.guide,
      hGuide: h.guide,
      vSnapPoint: { x: v.snapPoint.x, y: v.snapPoint.y + h.yDelta },
      hSnapPoint: { x: h.snapPoint.x + v.xDelta, y: h.snapPoint.y },
      delta: { x: v.xDelta, y: h.yDelta },
    };
  },

  detectVerticalWithPoints<Guide extends Vertical>(
    guides: List<Guide>,
    points: readonly Point[],
    threshold = defaultThreshold,
  ): VerticalMatch<Guide> | undefined {
    const found = findNearest(guides, points, threshold, (guide, point) => guide.x - point.x);
    if (!found) return undefined;
    const { guide, inputPoint, delta } = found;
    const snapPoint = { x: guide.x, y: inputPoint.y };
    return { type: "vertical", guide, inputPoint, xDelta: delta, snapPoint };
  },

  detectHorizontalWithPoints<Guide extends Horizontal>(
    guides: List<Guide>,
    points: readonly Point[],
    threshold = defaultThreshold,
  ): HorizontalMatch<Guide> | undefined {
    const found = findNearest(guides, points, threshold, (guide, point) => guide.y - point.y);
    if (!found) return undefined;
    const { guide, inputPoint, delta } = found;
    const snapPoint = { x: inputPoint.x, y: guide.y };
    return { type: "horizontal", guide, inputPoint, yDelta: delta, snapPoint };
  },
};

/** The first of equally near pairs. */
function findNearest<Guide>(
  guides: List<Guide>,
  points: readonly Point[],
  threshold: number,
  getDelta: (guide: Guide, point: Point) => number,
) {
  let nearest: { guide: Guide; inputPoint: Point; delta: number } | undefined;
  // Missing guides count as an empty list.
  for (const guide of guides ?? []) {
    for (const inputPoint of points) {
      // Signed from the point to the guide, so adding it to the point reaches the guide. Only the
      // comparison uses the absolute value.
      const delta = getDelta(guide, inputPoint);
      const distance = Math.abs(delta);
      // Equal distances are passed over too, which keeps the earlier guide, and within a guide the
      // earlier point.
      if (distance > threshold || (nearest && distance >= Math.abs(nearest.delta))) continue;
      nearest = { guide, inputPoint, delta };
    }
  }
  return nearest;
}
