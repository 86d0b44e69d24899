import type { Box, Point, ShapeRect } from "../records/types.ts";
import { rounding } from "./rounding.ts";

export const { round2, round4 } = rounding;
export const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;
export const toDegree = (radians: number): number => (radians * 180) / Math.PI;

/** The angle in 0 to under 360. */
export function normalizeAngle(degrees: number): number {
  const angle = degrees % 360;
  // A tiny negative angle plus 360 rounds to 360 itself.
  return angle < 0 ? (angle + 360) % 360 : angle + 0;
}

export const addRotation360 = (rotation: number | undefined, degrees: number): number =>
  normalizeAngle((rotation ?? 0) + degrees);

export const addPoint = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y });
export const substractPoint = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y });
export const pointEquals = (a: Point, b: Point): boolean => a.x === b.x && a.y === b.y;
export const distanceFromVector = ({ x, y }: Point): number => Math.hypot(x, y);
export const distance2Points = (a: Point, b: Point): number => Math.hypot(b.x - a.x, b.y - a.y);
export const roundPoint = ({ x, y }: Point): Point => ({
  x: round2(x),
  y: round2(y),
});

/** The middle of a box or of two points. */
export function getCenterPoint(box: Box): Point;
export function getCenterPoint(a: Point, b: Point): Point;
export function getCenterPoint(first: Box | Point, second?: Point): Point {
  const [a, b] = "p1" in first ? [first.p1, first.p2] : [first, second as Point];
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
}

/** To the nearest crossing of the grid; as it is when the grid has no size. */
export function snapToGridSize(point: Point, size: number): Point {
  return size
    ? { x: Math.round(point.x / size) * size, y: Math.round(point.y / size) * size }
    : point;
}

// Directions: 0 to the right, 90 down the screen

const angleFrom2Points360 = (x1: number, y1: number, x2: number, y2: number): number =>
  normalizeAngle(toDegree(Math.atan2(y2 - y1, x2 - x1)));

export const angleFrom2Points360P = (a: Point, b: Point): number =>
  angleFrom2Points360(a.x, a.y, b.x, b.y);

/** How far the ray to `a` turns clockwise to reach the ray to `b`. */
export const angleFrom3Points360 = (a: Point, b: Point, vertex: Point): number =>
  normalizeAngle(angleFrom2Points360P(vertex, b) - angleFrom2Points360P(vertex, a));

export function angleDifferentFrom3Points180(a: Point, b: Point, vertex: Point): number {
  const angle = angleFrom3Points360(a, b, vertex);
  return angle > 180 ? 360 - angle : angle;
}

/** Onto the nearest of the eight directions from the start; a diagonal keeps the larger side. */
export function snapLinePoint45(start: Point, end: Point): Point {
  const eighth = Math.round(angleFrom2Points360P(start, end) / 45) % 8;
  const side = Math.max(Math.abs(end.x - start.x), Math.abs(end.y - start.y));
  const [x, y] = eightDirections[eighth] as readonly [number, number];
  return { x: start.x + x * side, y: start.y + y * side };
}

const eightDirections = [
  [1, 0],
  [1, 1],
  [0, 1],
  [-1, 1],
  [-1, 0],
  [-1, -1],
  [0, -1],
  [1, -1],
] as const;

// Turning and mirroring

export const pointRotate = (point: Point, center: Point, degrees: number): Point =>
  rotatorAround(center, degrees)(point);

export const pointsRotate = (
  points: readonly Point[],
  center: Point,
  degrees: number,
): readonly Point[] => points.map(rotatorAround(center, degrees));

/** One function for many points: the sine and cosine are taken once. */
export function rotatorAround(center: Point, degrees: number): (point: Point) => Point {
  if (!degrees) return (point) => point;
  const angle = toRadians(degrees);
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  return ({ x, y }) => {
    const [dx, dy] = [x - center.x, y - center.y];
    return { x: center.x + dx * cos - dy * sin, y: center.y + dx * sin + dy * cos };
  };
}

/** Turned with the box of the shape; its skew and mirroring are left out. */
export const rotatePointsByShapeRect = (
  { data }: { readonly data: ShapeRect },
  points: readonly Point[],
): readonly Point[] =>
  data.rotation ? pointsRotate(points, getCenterPoint(data), data.rotation) : points;

export const reflectPoint = (point: Point, center: Point): Point => ({
  x: 2 * center.x - point.x,
  y: 2 * center.y - point.y,
});
export const flipHorizontallyPoint = ({ x, y }: Point, axisX: number): Point => ({
  x: 2 * axisX - x,
  y,
});
export const flipVerticallyPoint = ({ x, y }: Point, axisY: number): Point => ({
  x,
  y: 2 * axisY - y,
});

export function reflectPointOverLine(point: Point, a: Point, b: Point): Point {
  const ratio = ratioAlongLine(point, a, b);
  return reflectPoint(point, getMiddlePointLine(a, b, ratio));
}

// Places on and beside the line through two points

/** Where the point's foot stands: 0 at `a`, 1 at `b`; 0 when these are one point. */
export function ratioAlongLine(point: Point, a: Point, b: Point): number {
  const [dx, dy] = [b.x - a.x, b.y - a.y];
  const square = dx * dx + dy * dy;
  return square ? ((point.x - a.x) * dx + (point.y - a.y) * dy) / square : 0;
}

export function getMiddlePointLine(a: Point, b: Point, ratio = 0.5, offset = 0): Point {
  const point = { x: a.x + (b.x - a.x) * ratio, y: a.y + (b.y - a.y) * ratio };
  if (!offset) return point;
  const { dx, dy } = calcTranslationExact(offset, a, b);
  return { x: point.x + dx, y: point.y + dy };
}

export function pointAtDistance(a: Point, b: Point, distance: number): Point {
  return getMiddlePointLine(a, b, distance / (distance2Points(a, b) || 1));
}

/** The step sideways from the direction `from` → `to`: to its left, which is up for a line to the right. */
export function calcTranslationExact(
  distance: number,
  from: Point,
  to: Point,
): { readonly dx: number; readonly dy: number } {
  const { x, y } = substractPoint(to, from);
  const length = Math.hypot(x, y);
  if (!length) return { dx: 0, dy: distance };
  return { dx: (distance * y) / length, dy: (-distance * x) / length };
}

/** The point in fractions of a box, such as (0.5, 0.5) for its centre. */
export const absoluteToRelativePoint = (
  origin: Point,
  point: Point,
  width: number,
  height: number,
): Point => ({
  x: width ? (point.x - origin.x) / width : 0,
  y: height ? (point.y - origin.y) / height : 0,
});

export function relativeToAbsolutePoint(
  origin: Point,
  point: Point,
  width: number,
  height: number,
): Point;
export function relativeToAbsolutePoint(
  origin: Point,
  point: Point | undefined,
  width: number,
  height: number,
): Point | undefined;
export function relativeToAbsolutePoint(
  origin: Point,
  point: Point | undefined,
  width: number,
  height: number,
): Point | undefined {
  return point && { x: origin.x + point.x * width, y: origin.y + point.y * height };
}

export const removePointFromPoints = (points: readonly Point[], index: number): readonly Point[] =>
  points.filter((_, at) => at !== index);

/** Without the repetitions of the first point at the start and of the last one at the end. */
export function removePointsDuplicationAtStartEnd(points: readonly Point[]): readonly Point[] {
  let [start, end] = [0, points.length];
  while (end - start > 1 && pointEquals(points[start] as Point, points[start + 1] as Point)) {
    start++;
  }
  while (end - start > 1 && pointEquals(points[end - 1] as Point, points[end - 2] as Point)) end--;
  return points.slice(start, end);
}

export const previousIndexLoop = (index: number, count: number): number =>
  (index + count - 1) % count;
