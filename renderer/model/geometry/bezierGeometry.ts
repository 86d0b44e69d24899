import type { Box, Point } from "../records/types.ts";
import { getBoundingRectFromPoints } from "./boxGeometry.ts";
import {
  type CubicBezierData,
  type EllipseData,
  type GenericLine,
  isCubicBezierData,
  isEllipseData,
  isLineData,
  isQuadraticBezierData,
  mapLinePoints,
  type PathSegment,
  type QuadraticBezierData,
} from "./genericLines.ts";
import {
  angleFrom2Points360P,
  calcTranslationExact,
  distance2Points,
  getMiddlePointLine,
  pointEquals,
  ratioAlongLine,
} from "./pointGeometry.ts";
import { derivative, evaluate, findRoots, type Polynomial, product, sum } from "./polynomials.ts";

// Every measurement works on cubics: lines, quadratic curves and ellipses are turned into them.

const quarterHandle = 0.5522848;

/** The ellipse inside a box, clockwise from its leftmost point; `p1` is the top left corner. */
export function ellipseToCubicBeziers(p1: Point, p2: Point): readonly CubicBezierData[] {
  const [rx, ry] = [Math.abs(p2.x - p1.x) / 2, Math.abs(p2.y - p1.y) / 2];
  const center = { x: p1.x + rx, y: p1.y + ry };
  return ellipseQuarters({
    center,
    end1: { x: center.x + rx, y: center.y },
    end2: { x: center.x, y: center.y + ry },
  });
}

export function ellipseQuarters({ center, end1, end2 }: EllipseData): readonly CubicBezierData[] {
  const at = (along1: number, along2: number): Point => ({
    x: center.x + (end1.x - center.x) * along1 + (end2.x - center.x) * along2,
    y: center.y + (end1.y - center.y) * along1 + (end2.y - center.y) * along2,
  });
  const k = quarterHandle;
  return [
    { p1: at(-1, 0), cp: at(-1, -k), cp2: at(-k, -1), p2: at(0, -1) },
    { p1: at(0, -1), cp: at(k, -1), cp2: at(1, -k), p2: at(1, 0) },
    { p1: at(1, 0), cp: at(1, k), cp2: at(k, 1), p2: at(0, 1) },
    { p1: at(0, 1), cp: at(-k, 1), cp2: at(-1, k), p2: at(-1, 0) },
  ];
}

const quarterOf =
  (index: number) =>
  ({ x, y }: Point, rx: number, ry: number): CubicBezierData =>
    ellipseToCubicBeziers({ x: x - rx, y: y - ry }, { x: x + rx, y: y + ry })[
      index
    ] as CubicBezierData;

export const getLeftTopArc = quarterOf(0);
export const getRightTopArc = quarterOf(1);
export const getRightBottomArc = quarterOf(2);
export const getLeftBottomArc = quarterOf(3);
export const getLeftTopArcReverse = (center: Point, rx: number, ry: number): CubicBezierData =>
  reverseBezierDirection(getLeftTopArc(center, rx, ry));

export const quadraticToCubic = ({ p1, cp, p2 }: QuadraticBezierData): CubicBezierData => ({
  p1,
  cp: getMiddlePointLine(p1, cp, 2 / 3),
  cp2: getMiddlePointLine(p2, cp, 2 / 3),
  p2,
});

function toCubic(line: PathSegment): CubicBezierData {
  if (isCubicBezierData(line)) return line;
  if (isQuadraticBezierData(line)) return quadraticToCubic(line);
  const { p1, p2 } = line;
  return { p1, cp: getMiddlePointLine(p1, p2, 1 / 3), cp2: getMiddlePointLine(p1, p2, 2 / 3), p2 };
}

const toCubics = (line: GenericLine): readonly CubicBezierData[] =>
  isEllipseData(line) ? ellipseQuarters(line) : [toCubic(line)];

export const reverseBezierDirection = ({ p1, cp, cp2, p2 }: CubicBezierData): CubicBezierData => ({
  p1: p2,
  cp: cp2,
  cp2: cp,
  p2: p1,
});
export const reverseBeziersDirection = (cubics: readonly CubicBezierData[]) =>
  cubics.map(reverseBezierDirection);

export const transformCubicBezier = (
  cubic: CubicBezierData,
  scaleX: number,
  scaleY: number,
  shiftX: number,
  shiftY: number,
): CubicBezierData =>
  mapLinePoints(cubic, ({ x, y }) => ({ x: x * scaleX + shiftX, y: y * scaleY + shiftY }));

// Boxes

/** Around the curve itself, which its control points may leave. */
export function bezierBbox(cubic: CubicBezierData): Box {
  const { x, y } = getPolynomials(cubic);
  const extremes = [x, y].flatMap((axis) => findRoots(derivative(axis), 0, 1));
  return getBoundingRectFromPoints([
    cubic.p1,
    cubic.p2,
    ...extremes.map((t) => ({ x: evaluate(x, t), y: evaluate(y, t) })),
  ]);
}

export const beziersBbox = (cubics: readonly CubicBezierData[]): Box => genericLinesBbox(cubics);

export function genericLinesBbox(lines: readonly GenericLine[]): Box {
  const boxes = lines.flatMap((line) =>
    isEllipseData(line)
      ? [ellipseBbox(line)]
      : isLineData(line)
        ? [line]
        : [bezierBbox(toCubic(line))],
  );
  return getBoundingRectFromPoints(boxes.flatMap(({ p1, p2 }) => [p1, p2]));
}

function ellipseBbox({ center, end1, end2 }: EllipseData): Box {
  const rx = Math.hypot(end1.x - center.x, end2.x - center.x);
  const ry = Math.hypot(end1.y - center.y, end2.y - center.y);
  return {
    p1: { x: center.x - rx, y: center.y - ry },
    p2: { x: center.x + rx, y: center.y + ry },
  };
}

/** The coordinates as functions of the curve parameter. */
export function getPolynomials(segment: PathSegment): { x: Polynomial; y: Polynomial } {
  return { x: axisPolynomial(segment, "x"), y: axisPolynomial(segment, "y") };
}

function axisPolynomial(segment: PathSegment, axis: "x" | "y"): Polynomial {
  const start = segment.p1[axis];
  if (isLineData(segment)) return [start, segment.p2[axis] - start];
  const { cp, cp2, p2 } = toCubic(segment);
  return [
    start,
    3 * (cp[axis] - start),
    3 * (start - 2 * cp[axis] + cp2[axis]),
    p2[axis] - start + 3 * (cp[axis] - cp2[axis]),
  ];
}

function pointOnCurve(segment: PathSegment, t: number): Point {
  // Exact at the ends, where pieces of an outline must meet.
  if (t === 0) return segment.p1;
  if (t === 1) return segment.p2;
  const { x, y } = getPolynomials(segment);
  return { x: evaluate(x, t), y: evaluate(y, t) };
}

// Lengths

export function pathLength(line: GenericLine): number {
  if (isLineData(line)) return distance2Points(line.p1, line.p2);
  return toCubics(line).reduce((total, cubic) => total + cubicBezierLength(cubic), 0);
}

export const cubicBezierLength = (cubic: CubicBezierData): number => lengthUpTo(cubic, 1);

// Gauss and Legendre's five places and weights, for the whole of each piece.
const gaussPlaces = [
  [0.5, 128 / 225],
  [0.23076534494715845, 0.47862867049936647],
  [0.7692346550528415, 0.47862867049936647],
  [0.046910077030668, 0.23692688505618908],
  [0.953089922969332, 0.23692688505618908],
] as const;
const pieceCount = 12;

function lengthUpTo(cubic: CubicBezierData, end: number): number {
  const { x, y } = getPolynomials(cubic);
  const [dx, dy] = [derivative(x), derivative(y)];
  const piece = end / pieceCount;
  let length = 0;
  for (let index = 0; index < pieceCount; index++) {
    for (const [place, weight] of gaussPlaces) {
      const t = (index + place) * piece;
      length += (Math.hypot(evaluate(dx, t), evaluate(dy, t)) * weight * piece) / 2;
    }
  }
  return length;
}

/** The curve parameter at a length from the start, within 0 and 1. */
export function bezierRatioFromDistance(cubic: CubicBezierData, distance: number): number {
  const total = cubicBezierLength(cubic);
  if (distance <= 0 || !total) return 0;
  if (distance >= total) return 1;
  let [low, high] = [0, 1];
  let t = distance / total;
  // Regula falsi crawls where the speed changes much, so every other step halves the range.
  for (let step = 0; step < 50; step++) {
    const difference = lengthUpTo(cubic, t) - distance;
    if (Math.abs(difference) < 1e-6) return t;
    if (difference > 0) high = t;
    else low = t;
    const guess = t - difference / total;
    t = step % 2 && guess > low && guess < high ? guess : (low + high) / 2;
  }
  return t;
}

export function ratioFromDistance(segment: PathSegment, distance: number): number {
  if (!isLineData(segment)) return bezierRatioFromDistance(toCubic(segment), distance);
  const length = distance2Points(segment.p1, segment.p2);
  return length ? Math.min(Math.max(distance / length, 0), 1) : 0;
}

/** At a length from the start, moved sideways by the offset. */
export const pointAtDistanceCubic = (cubic: CubicBezierData, distance: number, offset = 0): Point =>
  pointAtRatioCubic(cubic, bezierRatioFromDistance(cubic, distance), offset);

/** At a curve parameter, moved sideways by the offset. */
export const pointAtRatioCubic = (cubic: CubicBezierData, ratio: number, offset = 0): Point =>
  offset
    ? moveSideways(pointOnCurve(cubic, ratio), getDirection(cubic, ratio), offset)
    : pointOnCurve(cubic, ratio);

function moveSideways(point: Point, direction: Point, offset: number): Point {
  if (!offset) return point;
  const { dx, dy } = calcTranslationExact(offset, { x: 0, y: 0 }, direction);
  return { x: point.x + dx, y: point.y + dy };
}

// Directions

/** Which way the curve leaves its start; with a ratio, which way it runs there. */
export const angleStartPointOfCubicLine360 = (cubic: CubicBezierData, ratio = 0): number =>
  angleFrom2Points360P({ x: 0, y: 0 }, getDirection(cubic, ratio));

/** Which way the curve reaches its end; with a ratio, which way it runs so far before it. */
export const angleEndPointOfCubicLine360 = (cubic: CubicBezierData, ratio = 0): number =>
  angleStartPointOfCubicLine360(cubic, 1 - ratio);

function getDirection(cubic: CubicBezierData, t: number): Point {
  const { x, y } = getPolynomials(cubic);
  const direction = { x: evaluate(derivative(x), t), y: evaluate(derivative(y), t) };
  if (Math.hypot(direction.x, direction.y) > 1e-9) return direction;
  // A control point on its end point leaves no speed there; the curve heads for the next point.
  const { p1, cp, cp2, p2 } = cubic;
  const [from, to] =
    t < 0.5
      ? [p1, [cp, cp2, p2].find((point) => !pointEquals(point, p1)) ?? p2]
      : [[cp2, cp, p1].find((point) => !pointEquals(point, p2)) ?? p1, p2];
  return { x: to.x - from.x, y: to.y - from.y };
}

// Splitting

/** Both parts at the curve parameter. */
export function splitPath<Segment extends PathSegment>(
  segment: Segment,
  ratio: number,
): readonly [Segment, Segment];
export function splitPath(
  segment: PathSegment,
  ratio: number,
): readonly [PathSegment, PathSegment] {
  const between = (a: Point, b: Point) => getMiddlePointLine(a, b, ratio);
  const { p1, p2 } = segment;
  if (isLineData(segment)) {
    const middle = between(p1, p2);
    return [
      { p1, p2: middle },
      { p1: middle, p2 },
    ];
  }
  const first = between(p1, segment.cp);
  if (isQuadraticBezierData(segment)) {
    const last = between(segment.cp, p2);
    const middle = between(first, last);
    return [
      { p1, cp: first, p2: middle },
      { p1: middle, cp: last, p2 },
    ];
  }
  const top = between(segment.cp, segment.cp2);
  const last = between(segment.cp2, p2);
  const [before, after] = [between(first, top), between(top, last)];
  const middle = between(before, after);
  return [
    { p1, cp: first, cp2: before, p2: middle },
    { p1: middle, cp: after, cp2: last, p2 },
  ];
}

/** As `splitPath`, but a cut at an end leaves only the curve itself. */
export function splitBezier(
  cubic: CubicBezierData,
  t: number,
): readonly [CubicBezierData | undefined, CubicBezierData | undefined] {
  if (t <= 0) return [undefined, cubic];
  return t >= 1 ? [cubic, undefined] : splitPath(cubic, t);
}

/** Cut at several parameters in rising order. */
export function splitBezierAt(
  cubic: CubicBezierData,
  parameters: readonly number[],
): readonly CubicBezierData[] {
  const parts: CubicBezierData[] = [];
  let rest = cubic;
  let from = 0;
  for (const t of parameters) {
    const [part, next] = splitPath(rest, (t - from) / (1 - from));
    parts.push(part);
    rest = next;
    from = t;
  }
  return [...parts, rest];
}

// The nearest point

interface NearestPoint {
  /** The curve parameter, 0 at the start and 1 at the end. */
  readonly location: number;
  readonly point: Point;
  readonly distance: number;
}

export function nearestPointOnBezier(point: Point, cubic: CubicBezierData): NearestPoint {
  const { x, y } = getPolynomials(cubic);
  const [dx, dy] = [sum(x, [-point.x]), sum(y, [-point.y])];
  // There the way to the point stands upright on the curve.
  const upright = sum(product(dx, derivative(x)), product(dy, derivative(y)));
  const candidates = [0, ...findRoots(upright, 0, 1), 1].map((location) => {
    const place = pointOnCurve(cubic, location);
    return { location, point: place, distance: distance2Points(point, place) };
  });
  return candidates.reduce((best, next) => (next.distance < best.distance ? next : best));
}

export function distanceToLine(point: Point, p1: Point, p2: Point): number {
  return distance2Points(point, nearestPointOnLine(point, p1, p2));
}

export function distanceToGenericLine(line: GenericLine, point: Point): number {
  if (isLineData(line)) return distanceToLine(point, line.p1, line.p2);
  return Math.min(...toCubics(line).map((cubic) => nearestPointOnBezier(point, cubic).distance));
}

/** Both parts of the line, which meet at its point nearest to the given one. */
export function splitByNearestPointOnLine(point: Point, p1: Point, p2: Point) {
  const nearest = nearestPointOnLine(point, p1, p2);
  return [
    { p1, p2: nearest },
    { p1: nearest, p2 },
  ] as const;
}

function nearestPointOnLine(point: Point, p1: Point, p2: Point): Point {
  return getMiddlePointLine(p1, p2, Math.min(Math.max(ratioAlongLine(point, p1, p2), 0), 1));
}

// Parallel curves

const parallelTolerance = 0.05;

/** Cubics that follow the curve at a distance, to its left for a positive one. */
export function parallelCubicBezier(
  cubic: CubicBezierData,
  offset: number,
  depth = 0,
): readonly CubicBezierData[] {
  const parallel = moveCubicSideways(cubic, offset);
  const middle = moveSideways(pointOnCurve(cubic, 0.5), getDirection(cubic, 0.5), offset);
  const error = nearestPointOnBezier(middle, parallel).distance;
  // The first cut also catches an S, whose middle fits by chance.
  if (depth === 6 || (depth > 0 && error < parallelTolerance)) return [parallel];
  return splitPath(cubic, 0.5).flatMap((part) => parallelCubicBezier(part, offset, depth + 1));
}

function moveCubicSideways(cubic: CubicBezierData, offset: number): CubicBezierData {
  const { p1, cp, cp2, p2 } = cubic;
  const [start, end] = [getDirection(cubic, 0), getDirection(cubic, 1)];
  const ends = { p1: moveSideways(p1, start, offset), p2: moveSideways(p2, end, offset) };
  // The handles grow with the bend: as much as the chord does.
  const chord = distance2Points(p1, p2);
  const growth = chord ? distance2Points(ends.p1, ends.p2) / chord : 1;
  return {
    ...ends,
    cp: { x: ends.p1.x + (cp.x - p1.x) * growth, y: ends.p1.y + (cp.y - p1.y) * growth },
    cp2: { x: ends.p2.x + (cp2.x - p2.x) * growth, y: ends.p2.y + (cp2.y - p2.y) * growth },
  };
}
