/*
 * Finds the points where lines, cubic curves and ellipses cross. A crossing with a line or an
 * ellipse becomes the root of one polynomial in the curve's parameter, and the point is then read
 * off the curve at that root. Two cubics are instead halved again and again until straight chords
 * can be crossed. Methods that can meet one crossing twice drop the repetition before they return.
 */
import type { Box, Point } from "../records/types.ts";
import { getPolynomials, splitBezierAt, splitPath } from "./bezierGeometry.ts";
import { getBoundingRectFromPoints } from "./boxGeometry.ts";
import type { CubicBezierData, EllipseData, LineData, PathSegment } from "./genericLines.ts";
import {
  distance2Points,
  getMiddlePointLine,
  ratioAlongLine,
  substractPoint,
} from "./pointGeometry.ts";
import { evaluate, findRoots, type Polynomial, product, scale, sum } from "./polynomials.ts";

// A crossing at the very end of a segment counts although rounding may put it just outside.
const endTolerance = 1e-9;
/**
 * A distance in coordinates, unlike the tolerance above, which is a fraction of a segment.
 */
const samePlace = 0.01;

/**
 * The first line is solved like a curve and bounded by its parameter, the second by the ratio
 * along it. From (0, 0) to (4, 4) against (0, 10) to (10, 0) the root is 1.25, so nothing is
 * found.
 */
export const intersectLineToLine = (a: LineData, b: LineData): readonly Point[] =>
  intersectWithLine(a, b).map(({ point }) => point);

export const intersectCubicBezierLineToLine = (
  cubic: CubicBezierData,
  line: LineData,
): readonly Point[] => intersectWithLine(cubic, line).map(({ point }) => point);

/** The parts between the crossings, in curve order; nothing when the line misses the curve. */
export function splitBezierByLine(
  cubic: CubicBezierData,
  line: LineData,
): readonly CubicBezierData[] {
  // A cut at an end would leave a part without length, so a curve met only there counts as missed.
  const inside = intersectWithLine(cubic, line).filter(({ t }) => t > 1e-6 && t < 1 - 1e-6);
  return inside.length > 0
    ? splitBezierAt(
        cubic,
        inside.map(({ t }) => t),
      )
    : [];
}

export const splitBezierByLineGetFirstPart = (
  cubic: CubicBezierData,
  line: LineData,
): CubicBezierData => splitBezierByLine(cubic, line)[0] ?? cubic;

function intersectWithLine(segment: PathSegment, { p1, p2 }: LineData) {
  const { x, y } = getPolynomials(segment);
  const { x: dx, y: dy } = substractPoint(p2, p1);
  // The cross product of the line's direction and the way from p1 to the curve, which is zero on
  // the line. For x(t) = 50 on an upright line through x = 50, this gives the arch's top at t =
  // 0.5.
  const sideways = sum(scale(sum(x, [-p1.x]), dy), scale(sum(y, [-p1.y]), -dx));
  return findParameters(sideways)
    .map((t) => ({ t, point: { x: evaluate(x, t), y: evaluate(y, t) } }))
    .filter(({ point }) => {
      // The root only says that the point is on the endless line; this keeps it between p1 and p2.
      const ratio = ratioAlongLine(point, p1, p2);
      return ratio >= -endTolerance && ratio <= 1 + endTolerance;
    });
}

/**
 * Roots just outside are pulled onto 0 or 1, and the set then merges those that became equal.
 */
const findParameters = (polynomial: Polynomial): number[] => [
  ...new Set(
    findRoots(polynomial, -endTolerance, 1 + endTolerance).map((t) => Math.min(Math.max(t, 0), 1)),
  ),
];

/** The crossing of two lines without ends; nothing when they are parallel. */
export function intersectRayRay(a1: Point, a2: Point, b1: Point, b2: Point): Point | undefined {
  const [a, b] = [substractPoint(a2, a1), substractPoint(b2, b1)];
  const cross = a.x * b.y - a.y * b.x;
  // Measured against both lengths, so the limit is one of angle and not of size. It also catches a
  // line without length, before the division below.
  if (Math.abs(cross) <= 1e-9 * Math.hypot(a.x, a.y) * Math.hypot(b.x, b.y)) return undefined;
  const { x, y } = substractPoint(b1, a1);
  // The ratio may lie outside 0 to 1. For (0, -5) to (100, -5) and (105, 0) to (105, 100) it is
  // 10500 / 10000 = 1.05, which gives (105, -5).
  return getMiddlePointLine(a1, a2, (x * b.y - y * b.x) / cross);
}

// Ellipses: seen from one, everything is measured in its half diameters, and it is the unit circle.

export const intersectLineToEllipse = (line: LineData, ellipse: EllipseData): readonly Point[] =>
  intersectWithEllipse(line, ellipse);

export const intersectBezierToEllipse = (
  cubic: CubicBezierData,
  ellipse: EllipseData,
): readonly Point[] => intersectWithEllipse(cubic, ellipse);

function intersectWithEllipse(segment: PathSegment, ellipse: EllipseData): readonly Point[] {
  const curve = getPolynomials(segment);
  const { x, y } = seenFrom(ellipse, curve, [1]);
  // Negative inside the ellipse and zero on its rim, so a segment wholly inside has no crossing.
  const distance = sum(sum(product(x, x), product(y, y)), [-1]);
  return findParameters(distance).map((t) => ({
    x: evaluate(curve.x, t),
    y: evaluate(curve.y, t),
  }));
}

export function intersectEllipseToEllipse(a: EllipseData, b: EllipseData): readonly Point[] {
  const [u, v] = [substractPoint(b.end1, b.center), substractPoint(b.end2, b.center)];
  // Half an ellipse is a fraction of polynomials over 1 + t², with t from -1 to 1.
  const divisor = [1, 0, 1];
  const points = [1, -1].flatMap((half) => {
    // Over the divisor, the first half runs from -v through u to v as t goes from -1 to 1, and the
    // other half from v through -u back to -v.
    const axis = (name: "x" | "y") =>
      sum(scale(divisor, b.center[name]), [half * u[name], 2 * half * v[name], -half * u[name]]);
    const curve = { x: axis("x"), y: axis("y") };
    const { x, y } = seenFrom(a, curve, divisor);
    // x and y still lack their division by the divisor, so the 1 of the unit circle becomes its
    // square.
    const distance = sum(sum(product(x, x), product(y, y)), scale(product(divisor, divisor), -1));
    return findRoots(distance, -1, 1).map((t) => ({
      x: evaluate(curve.x, t) / evaluate(divisor, t),
      y: evaluate(curve.y, t) / evaluate(divisor, t),
    }));
  });
  // The halves share their ends, so a crossing there is found twice.
  return withoutRepetitions(points);
}

function seenFrom(
  { center, end1, end2 }: EllipseData,
  curve: { x: Polynomial; y: Polynomial },
  divisor: Polynomial,
) {
  const [u, v] = [substractPoint(end1, center), substractPoint(end2, center)];
  // Negative for a mirrored ellipse, which the division below evens out. When it is zero, the
  // constant 2 keeps the distance above zero: 4 + 4 - 1 for a segment, and at least 8 - 4 for half
  // an ellipse, whose divisor is at most 2.
  const area = u.x * v.y - u.y * v.x;
  // An ellipse without width is crossed nowhere.
  if (!area) return { x: [2], y: [2] };
  // The curve is a numerator over the divisor, so the centre must be multiplied by it before it is
  // taken away.
  const x = sum(curve.x, scale(divisor, -center.x));
  const y = sum(curve.y, scale(divisor, -center.y));
  return {
    x: scale(sum(scale(x, v.y), scale(y, -v.x)), 1 / area),
    y: scale(sum(scale(y, u.x), scale(x, -u.y)), 1 / area),
  };
}

/** Halves both curves where their boxes meet, until the pieces are straight. */
export function intersectCubicBezierLineToCubicBezier(
  a: CubicBezierData,
  b: CubicBezierData,
): readonly Point[] {
  const points: Point[] = [];
  const search = (first: CubicBezierData, second: CubicBezierData) => {
    if (!boxesMeet(first, second)) return;
    const [firstBend, secondBend] = [getBend(first), getBend(second)];
    // Halving cuts the bend to a quarter or less, so the search ends: a bend of 108 falls below
    // this limit after nine halvings.
    if (Math.max(firstBend, secondBend) < 0.001) {
      points.push(...intersectLineToLine(getChord(first), getChord(second)));
    } else if (firstBend > secondBend) {
      // The more bent curve is halved first, so a straight one is not cut up needlessly.
      for (const half of splitPath(first, 0.5)) search(half, second);
    } else for (const half of splitPath(second, 0.5)) search(first, half);
  };
  search(a, b);
  // A crossing on the seam between two halves turns up in both.
  return withoutRepetitions(points);
}

const getChord = ({ p1, p2 }: CubicBezierData): LineData => ({ p1, p2 });

function getBend({ p1, cp, cp2, p2 }: CubicBezierData): number {
  const bend = (a: Point, b: Point, c: Point) =>
    Math.hypot(a.x - 2 * b.x + c.x, a.y - 2 * b.y + c.y);
  // Zero when the control points are evenly spaced on a straight line; then the chord is the
  // curve.
  return Math.max(bend(p1, cp, cp2), bend(cp, cp2, p2));
}

function boxesMeet(first: CubicBezierData, second: CubicBezierData): boolean {
  const [a, b] = [getControlBox(first), getControlBox(second)];
  // Touching counts: a level piece has a box without height, and a strict comparison would lose
  // it.
  return (["x", "y"] as const).every(
    (axis) => a.p1[axis] <= b.p2[axis] && b.p1[axis] <= a.p2[axis],
  );
}

/** Larger than the curve's own box, but found without solving anything. */
const getControlBox = ({ p1, cp, cp2, p2 }: CubicBezierData): Box =>
  getBoundingRectFromPoints([p1, cp, cp2, p2]);

/**
 * Keeps the first of each group. Points already dropped still count as neighbours, so a row of
 * points 0.009 apart shrinks to its first.
 */
const withoutRepetitions = (points: readonly Point[]): readonly Point[] =>
  points.filter(
    (point, index) =>
      !points.slice(0, index).some((other) => distance2Points(point, other) < samePlace),
  );
