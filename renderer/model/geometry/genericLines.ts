import type { Box, Point } from "../records/types.ts";
import { roundPoint } from "./pointGeometry.ts";

// The pieces that outlines and arrows consist of, in absolute coordinates. Fields tell their kind.

interface SegmentBase extends Box {
  /** Known already; sums of lengths use it instead of measuring. */
  readonly length?: number | undefined;
}

export interface LineData extends SegmentBase {
  readonly cp?: undefined;
  readonly cp2?: undefined;
  /** The segment it was before its ends met those of its neighbours. */
  readonly original?: LineData | undefined;
  /** How its start met the segment before it. */
  readonly startPointScale?: "reduce" | "extend" | undefined;
}

export interface QuadraticBezierData extends SegmentBase {
  readonly cp: Point;
  readonly cp2?: undefined;
}

export interface CubicBezierData extends SegmentBase {
  readonly cp: Point;
  readonly cp2: Point;
}

/**
 * A whole ellipse by its centre and the ends of two conjugate half diameters, so that turning,
 * skewing and mirroring it means moving three points.
 */
export interface EllipseData {
  readonly center: Point;
  readonly end1: Point;
  readonly end2: Point;
}

export type PathSegment = LineData | QuadraticBezierData | CubicBezierData;
export type GenericLine = PathSegment | EllipseData;

export const isEllipseData = (line: GenericLine): line is EllipseData => "center" in line;
export const isCubicBezierData = (line: GenericLine): line is CubicBezierData =>
  !isEllipseData(line) && line.cp2 !== undefined;
export const isQuadraticBezierData = (line: GenericLine): line is QuadraticBezierData =>
  !isEllipseData(line) && line.cp !== undefined && line.cp2 === undefined;
export const isLineData = (line: GenericLine): line is LineData =>
  !isEllipseData(line) && line.cp === undefined;

/** The segment with its points moved; what else it carried no longer holds and is left out. */
export function mapLinePoints<Line extends GenericLine>(
  line: Line,
  move: (point: Point) => Point,
): Line;
export function mapLinePoints(line: GenericLine, move: (point: Point) => Point): GenericLine {
  if (isEllipseData(line)) {
    return { center: move(line.center), end1: move(line.end1), end2: move(line.end2) };
  }
  const ends = { p1: move(line.p1), p2: move(line.p2) };
  if (isCubicBezierData(line)) return { ...ends, cp: move(line.cp), cp2: move(line.cp2) };
  return isQuadraticBezierData(line) ? { ...ends, cp: move(line.cp) } : ends;
}

export const roundPath = <Line extends GenericLine>(line: Line): Line =>
  mapLinePoints(line, roundPoint);
