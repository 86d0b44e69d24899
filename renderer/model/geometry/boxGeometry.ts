/*
 * Measures, joins, moves and tests upright rectangles, which come in two forms: a `Box` of two
 * corner points and a `RectBounding` of four edges. Corners in any order are put right by taking
 * the smallest and largest coordinates of their points, and joining several boxes uses the same
 * pass. Functions that add a margin or clamp do not sort first, so they rely on `p1` being the top
 * left corner. Results are new objects; the inputs stay as they are.
 */
import type { Box, Point } from "../records/types.ts";
import type { LineData } from "./genericLines.ts";

export interface RectBounding {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export const rectWidth = ({ p1, p2 }: Box): number => Math.abs(p2.x - p1.x);
export const rectHeight = ({ p1, p2 }: Box): number => Math.abs(p2.y - p1.y);
export const rectWidthHeight = (box: Box) => ({ width: rectWidth(box), height: rectHeight(box) });

/** The corners clockwise from `p1`, which comes again at the end. */
export const getPointsRect = ({ p1, p2 }: Box): readonly Point[] => [
  p1,
  { x: p2.x, y: p1.y },
  p2,
  { x: p1.x, y: p2.y },
  p1,
];

export function getBoundingRectFromPoints(points: readonly Point[]): Box {
  // Starts inside out so that the first point sets all four edges. Without points it stays that
  // way, with `p1` at Infinity and `p2` at -Infinity, so a finite box needs at least one point.
  const box = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity };
  for (const { x, y } of points) {
    box.left = Math.min(box.left, x);
    box.top = Math.min(box.top, y);
    box.right = Math.max(box.right, x);
    box.bottom = Math.max(box.bottom, y);
  }
  return { p1: { x: box.left, y: box.top }, p2: { x: box.right, y: box.bottom } };
}

/** The box with its top left corner as `p1`. */
export const normalizePointTupple = ({ p1, p2 }: Box): Box => getBoundingRectFromPoints([p1, p2]);
export const getPointsFromPointTupple = ({ p1, p2 }: Box): readonly Point[] => [p1, p2];

export const expandByMaxRectangles = (boxes: readonly Box[]): Box =>
  getBoundingRectFromPoints(boxes.flatMap(getPointsFromPointTupple));
/**
 * Needs `p1` at the top left: with the corners swapped, a positive margin would move them towards
 * each other. `normalizePointTupple` sorts them.
 */
export const expandByMaxRectangleAround = ({ p1, p2 }: Box, margin: number): Box => ({
  p1: { x: p1.x - margin, y: p1.y - margin },
  p2: { x: p2.x + margin, y: p2.y + margin },
});

export function moveRectBy2Points({ p1, p2 }: Box, from: Point, to: Point): Box {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  return { p1: { x: p1.x + dx, y: p1.y + dy }, p2: { x: p2.x + dx, y: p2.y + dy } };
}

/**
 * The upper limit is applied last, so it wins if `p1` lies beyond `p2`.
 */
export const clampPoint = ({ x, y }: Point, p1: Point, p2: Point): Point => ({
  x: Math.min(Math.max(x, p1.x), p2.x),
  y: Math.min(Math.max(y, p1.y), p2.y),
});

export const extendRectBounding = (rect: RectBounding, margin: number): RectBounding => ({
  left: rect.left - margin,
  top: rect.top - margin,
  right: rect.right + margin,
  bottom: rect.bottom + margin,
});

/** The smallest one around both. */
export const uniteRectBoundings = (a: RectBounding, b: RectBounding): RectBounding => ({
  left: Math.min(a.left, b.left),
  top: Math.min(a.top, b.top),
  right: Math.max(a.right, b.right),
  bottom: Math.max(a.bottom, b.bottom),
});

export const moveRectBounding = (rect: RectBounding, { x, y }: Point): RectBounding => ({
  left: rect.left + x,
  top: rect.top + y,
  right: rect.right + x,
  bottom: rect.bottom + y,
});

/** Moved inside; what is larger than the bounds ends flush with their right and bottom edges. */
export function tryToFixInsideRectBounding(
  rect: RectBounding,
  bounds: Partial<RectBounding>,
): RectBounding {
  // The axes are settled independently, and a bound left out does not limit its side.
  const x = shiftInside(rect.left, rect.right, bounds.left, bounds.right);
  const y = shiftInside(rect.top, rect.bottom, bounds.top, bounds.bottom);
  return moveRectBounding(rect, { x, y });
}

/**
 * The way to move a span into its limits. It is first pushed up to the lowest value, then back if
 * its end now passes the highest, so the end wins when both cannot hold: 5 to 25 within 10 to 20
 * moves by 5, then by -10, and lands on 0 to 20.
 */
function shiftInside(start: number, end: number, lowest = -Infinity, highest = Infinity): number {
  const shift = Math.max(0, lowest - start);
  return shift + Math.min(0, highest - (end + shift));
}

/**
 * Points on any of the four edges count as inside.
 */
export const pointInsideRect = ({ x, y }: Point, rect: RectBounding): boolean =>
  x >= rect.left && x <= rect.right && y >= rect.top && y <= rect.bottom;

/**
 * The edges must close the outline, but their order and direction do not matter. Comparing both
 * ends with the same strict test counts a corner shared by two edges once and drops level edges,
 * which also keeps the division from meeting zero. In a square from 0 to 10, the point (5, 5)
 * crosses only the right edge: one crossing, so inside.
 */
export function pointInsidePolygonLines({ x, y }: Point, edges: readonly LineData[]): boolean {
  // A ray to the right leaves the polygon as often as it enters it, unless it starts inside.
  const crossed = edges.filter(
    ({ p1, p2 }) =>
      p1.y > y !== p2.y > y && x < p1.x + ((y - p1.y) / (p2.y - p1.y)) * (p2.x - p1.x),
  );
  return crossed.length % 2 === 1;
}
