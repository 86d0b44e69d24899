import type { Box, Point, ShapeRect } from "../records/types.ts";
import { getPointsRect } from "./boxGeometry.ts";
import {
  addPoint,
  angleFrom2Points360P,
  getCenterPoint,
  normalizeAngle,
  pointsRotate,
  rotatorAround,
  substractPoint,
  toDegree,
  toRadians,
} from "./pointGeometry.ts";
import { rounding } from "./rounding.ts";

/** Horizontal skew about a centre: a point moves right by tan(skew) for each pixel that it lies lower. */
export const skewGeometry = {
  pointSkewed: (center: Point, skew: number | undefined, point: Point): Point =>
    skewerAround(center, skew)(point),

  pointsFromSkew: (
    center: Point,
    skew: number | undefined,
    points: readonly Point[],
  ): readonly Point[] => (skew ? points.map(skewerAround(center, skew)) : points),

  skewXAngleFromDisplacementCp: (center: Point, from: Point, to: Point): number =>
    toDegree(Math.atan((to.x - from.x) / (from.y - center.y))),

  /** The corners clockwise from the top left, skewed and then turned about the centre. */
  rectTo4PointsSkewed(box: Box, skew = 0, rotation = 0): readonly [Point, Point, Point, Point] {
    const center = getCenterPoint(box);
    const corners = skewGeometry.pointsFromSkew(center, skew, getPointsRect(box).slice(0, 4));
    return pointsRotate(corners, center, rotation) as readonly [Point, Point, Point, Point];
  },

  /** The frame whose top left, top right and bottom right corners are drawn at these places. */
  threePointsToRectangleInfo(a: Point, b: Point, corner: Point): ShapeRect {
    const rotation = angleFrom2Points360P(a, b);
    const c = withHeight(a, rotation, corner);
    const center = getCenterPoint(a, c);
    const turnBack = rotatorAround(center, -rotation);
    const [topLeft, topRight, bottomRight] = [a, b, c].map(turnBack) as [Point, Point, Point];
    const side = substractPoint(bottomRight, topRight);
    const skew = toDegree(Math.atan2(side.x, Math.abs(side.y)));
    const straighten = skewerAround(center, -skew);
    return toShapeRect(
      { p1: straighten(topLeft), p2: straighten(bottomRight) },
      rounding.round2(rotation),
      rounding.round2(skew),
    );
  },
};

// Three corners on one line have no skew that could be measured: the third moves down by a pixel.
function withHeight(a: Point, rotation: number, c: Point): Point {
  const down = rotatorAround({ x: 0, y: 0 }, rotation)({ x: 0, y: 1 });
  const height = (c.x - a.x) * down.x + (c.y - a.y) * down.y;
  return Math.abs(height) < 1e-6 ? addPoint(c, down) : c;
}

/** Without the fields that say nothing. */
export function toShapeRect({ p1, p2 }: Box, rotation = 0, skewX = 0, flipX = false): ShapeRect {
  const angle = normalizeAngle(rotation);
  return {
    p1,
    p2,
    ...(angle && { rotation: angle }),
    ...(skewX && { skewX }),
    ...(flipX && { flipX }),
  };
}

export function skewerAround(center: Point, skew: number | undefined): (point: Point) => Point {
  if (!skew) return (point) => point;
  const slope = Math.tan(toRadians(skew));
  return ({ x, y }) => ({ x: x + slope * (y - center.y), y });
}
