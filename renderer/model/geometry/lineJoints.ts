import type { Point } from "../records/types.ts";
import {
  bezierRatioFromDistance,
  pathLength,
  quadraticToCubic,
  splitPath,
} from "./bezierGeometry.ts";
import {
  isLineData,
  isQuadraticBezierData,
  type LineData,
  type PathSegment,
} from "./genericLines.ts";
import { intersectLineToLine, intersectRayRay } from "./pathIntersections.ts";
import { angleDifferentFrom3Points180, calcTranslationExact } from "./pointGeometry.ts";
import { rounding } from "./rounding.ts";

/** The straight segments from point to point; a closed chain also returns to the first. */
export function pointsToLines(points: readonly Point[], closed = false): readonly LineData[] {
  const ends = closed ? [...points.slice(1), ...points.slice(0, 1)] : points.slice(1);
  return ends.map((p2, index) => ({ p1: points[index] as Point, p2 }));
}

/** The line moved sideways: to its left for a positive offset. */
export function parallelLine(p1: Point, p2: Point, offset: number): LineData {
  const { dx, dy } = calcTranslationExact(offset, p1, p2);
  return { p1: { x: p1.x + dx, y: p1.y + dy }, p2: { x: p2.x + dx, y: p2.y + dy } };
}

/**
 * Cuts a gap out of a chain of segments, around a place given as a fraction of its length. Curves
 * are split by their length, or with "ratio" by their parameter, which is faster.
 */
export function insertBreakForPaths(
  segments: readonly PathSegment[],
  gap: number,
  ratio: number,
  mode: "distance" | "ratio" = "distance",
): readonly PathSegment[] {
  const lengths = segments.map((segment) => segment.length ?? pathLength(segment));
  const total = lengths.reduce((sum, length) => sum + length, 0);
  const from = rounding.round2(Math.max(0, total * ratio - gap / 2));
  const to = rounding.round2(Math.min(total, total * ratio + gap / 2));

  let start = 0;
  return segments.flatMap((segment, index) => {
    const length = lengths[index] as number;
    const position = start;
    const end = start + length;
    start = end;
    if (end <= from || position >= to) return [segment];
    const split = (at: number) =>
      splitPath(segment, getSplitRatio(segment, at - position, length, mode));
    return [
      ...(position < from && from < end ? [split(from)[0]] : []),
      ...(position < to && to < end ? [split(to)[1]] : []),
    ];
  });
}

function getSplitRatio(
  segment: PathSegment,
  distance: number,
  length: number,
  mode: "distance" | "ratio",
): number {
  if (mode === "ratio" || isLineData(segment)) return distance / length;
  const cubic = isQuadraticBezierData(segment) ? quadraticToCubic(segment) : segment;
  return bezierRatioFromDistance(cubic, distance);
}

interface Joint {
  readonly line: LineData;
  /** Bridges a sharp corner, whose lines would meet far outside. */
  readonly middle?: LineData;
  readonly next: LineData;
}

/** Joins the corners on both sides of a double line; the sides have the same number of segments. */
export function jointParallelLines(
  firstSide: readonly LineData[],
  secondSide: readonly LineData[],
): { readonly lines1: readonly LineData[]; readonly lines2: readonly LineData[] } {
  const lines1 = firstSide.slice(0, 1);
  const lines2 = secondSide.slice(0, 1);
  for (let index = 1; index < firstSide.length; index++) {
    const next1 = firstSide[index] as LineData;
    const next2 = secondSide[index] as LineData;
    const joint1 = jointNextLine(lines1.at(-1) as LineData, next1);
    const joint2 = jointNextLine(lines2.at(-1) as LineData, next2);
    if (joint1 && joint2) {
      replaceLast(lines1, joint1);
      replaceLast(lines2, joint2);
    } else {
      lines1.push(next1);
      lines2.push(next2);
    }
  }
  return { lines1, lines2 };
}

function replaceLast(lines: LineData[], { line, middle, next }: Joint) {
  lines.splice(-1, 1, line, ...(middle ? [middle] : []), next);
}

/** How two consecutive segments meet; nothing when they are parallel and stay as they are. */
function jointNextLine(line: LineData, next: LineData): Joint | undefined {
  const [crossing] = intersectLineToLine(line, next);
  if (crossing) return meetAt(crossing, line, next, "reduce");
  const corner = intersectRayRay(line.p1, line.p2, next.p1, next.p2);
  if (!corner) return undefined;
  const angle = angleDifferentFrom3Points180(line.p1, next.p2, corner);
  if (Math.trunc(angle) === 180) return undefined;
  if (angle < 90) return { line, middle: { p1: line.p2, p2: next.p1 }, next };
  return meetAt(corner, line, next, "extend");
}

function meetAt(
  point: Point,
  line: LineData,
  next: LineData,
  startPointScale: "reduce" | "extend",
): Joint {
  return {
    line: {
      p1: line.p1,
      p2: point,
      original: line.original ?? line,
      startPointScale: line.startPointScale,
    },
    next: { p1: point, p2: next.p2, original: next.original ?? next, startPointScale },
  };
}
