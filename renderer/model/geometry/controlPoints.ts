import type { Point } from "../records/types.ts";
import type { CubicBezierData } from "./genericLines.ts";
import {
  calcTranslationExact,
  distance2Points,
  getMiddlePointLine,
  ratioAlongLine,
} from "./pointGeometry.ts";

/** A control point as lines and curves store it: from its own end point, so that it moves along. */
export interface PointOffset {
  readonly dx: number;
  readonly dy: number;
}

export interface RelativeCubic {
  readonly p1: Point;
  /** From `p1`. */
  readonly cp: PointOffset;
  /** From `p2`. */
  readonly cp2: PointOffset;
  readonly p2: Point;
}

/** A control point as connections store it: beside the straight way between their two ends. */
export interface ConnectionControlPoint {
  /** The place along that way, 0 at the start and 1 at the end. */
  readonly ratio: number;
  /** The distance from it in pixels, to the left for a positive one; scaling multiplies it. */
  readonly dh: number;
}

const offsetFrom = (origin: Point, point: Point): PointOffset => ({
  dx: point.x - origin.x,
  dy: point.y - origin.y,
});
const atOffset = (origin: Point, { dx, dy }: PointOffset): Point => ({
  x: origin.x + dx,
  y: origin.y + dy,
});
const mirrored = ({ dx, dy }: PointOffset): PointOffset => ({ dx: 0 - dx, dy: 0 - dy });

export const toAbsoluteControlPointCubic = ({
  p1,
  cp,
  cp2,
  p2,
}: RelativeCubic): CubicBezierData => ({
  p1,
  cp: atOffset(p1, cp),
  cp2: atOffset(p2, cp2),
  p2,
});
export const toAbsoluteControlPointCubics = (cubics: readonly RelativeCubic[]) =>
  cubics.map(toAbsoluteControlPointCubic);

export const toRelativeControlPointCubic = ({
  p1,
  cp,
  cp2,
  p2,
}: CubicBezierData): RelativeCubic => ({
  p1,
  cp: offsetFrom(p1, cp),
  cp2: offsetFrom(p2, cp2),
  p2,
});

/** Puts one or both control points at absolute places. */
export const setAbsoluteCpForBezier = (
  cubic: RelativeCubic,
  cp: Point | null,
  cp2: Point | null,
): RelativeCubic => ({
  ...cubic,
  ...(cp && { cp: offsetFrom(cubic.p1, cp) }),
  ...(cp2 && { cp2: offsetFrom(cubic.p2, cp2) }),
});

/** Every joint smooth: the control point before it decides, the one behind becomes its mirror image. */
export const smoothBeziers = (
  cubics: readonly RelativeCubic[],
  closed: boolean,
): readonly RelativeCubic[] =>
  cubics.map((cubic, index) => {
    const previous = index > 0 ? cubics[index - 1] : closed ? cubics.at(-1) : undefined;
    return previous ? { ...cubic, cp: mirrored(previous.cp2) } : cubic;
  });

/** As `smoothBeziers`, but the control point behind a joint decides. */
export const smoothBeziersFromCurrentPoint = (
  cubics: readonly RelativeCubic[],
  closed: boolean,
): readonly RelativeCubic[] =>
  cubics.map((cubic, index) => {
    const next = cubics[index + 1] ?? (closed ? cubics[0] : undefined);
    return next ? { ...cubic, cp2: mirrored(next.cp) } : cubic;
  });

/** Moves the joint before the curve at the index; at their count, the end of an open chain. */
export function moveCubicBeizerPoint(
  cubics: readonly RelativeCubic[],
  index: number,
  point: Point,
  closed: boolean,
): readonly RelativeCubic[] {
  const joint = closed ? index % cubics.length : Math.min(index, cubics.length);
  const before = closed && joint === 0 ? cubics.length - 1 : joint - 1;
  return cubics.map((cubic, at) => ({
    ...cubic,
    ...(at === joint && { p1: point }),
    ...(at === before && { p2: point }),
  }));
}

export function toAbsoluteConnectionControlPoint(
  { ratio, dh }: ConnectionControlPoint,
  from: Point,
  to: Point,
): Point {
  return getMiddlePointLine(from, getFarEnd(from, to), ratio, dh);
}

export function toRelativeControlPoint(
  point: Point,
  from: Point,
  to: Point,
): ConnectionControlPoint {
  const end = getFarEnd(from, to);
  const side = calcTranslationExact(1, from, end);
  return {
    ratio: ratioAlongLine(point, from, end),
    dh: (point.x - from.x) * side.dx + (point.y - from.y) * side.dy,
  };
}

// Where both ends meet, as in a loop, there is no way to measure along. One of a usual length
// stands in for it, so that the curve keeps a sensible shape when the ends part.
const getFarEnd = (from: Point, to: Point): Point =>
  distance2Points(from, to) < 1 ? { x: from.x + 100, y: from.y } : to;
