/*
 * Converts outlines between lists of separate pieces and vector paths made of segments. On the way
 * in, each shape is first reduced to straight lines and cubic curves, then pieces that touch are
 * chained into runs and each run becomes a path. On the way back, neighbouring segments are joined
 * into pieces again. Control points are absolute in pieces but relative to their own point in
 * segments, so both directions have to convert them.
 */
import type { CubicBezierData, GenericLine, LineData } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { CompoundPath, PathJson, PathPoint, PathSegment, SimplePath } from "../types.ts";
import { pathSegments } from "./pathSegments.ts";
import { pathVisitor } from "./pathVisitor.ts";

type Piece = LineData | CubicBezierData;

const noHandle: PathPoint = [0, 0];
const toPair = ({ x, y }: Point): PathPoint => [x, y];
const toPoint = ([x, y]: PathPoint): Point => ({ x, y });

/** Between outlines as segments and vector paths, whose handles are offsets from their points. */
export const genericPaths = {
  /** Each run of connected segments is a path; several runs are a compound path. */
  fromGenericLines(lines: readonly GenericLine[], closed = false): PathJson {
    // Only the order of the list counts: a piece joins the latest run if it starts where that run
    // ends, and otherwise opens a new one. Lines A to B, B to C and D to E give two runs, thus a
    // compound path. An empty list gives a compound path without children.
    const runs: Piece[][] = [];
    for (const piece of lines.flatMap(toPieces)) {
      const run = runs.at(-1);
      const end = run?.at(-1)?.p2;
      if (run && end && geometry.pointEquals(end, piece.p1)) run.push(piece);
      else runs.push([piece]);
    }
    const paths = runs.map((run) => toSimplePath(runToSegments(run), closed));
    const [first, ...rest] = paths;
    return first && rest.length === 0 ? first : genericPaths.compoundPath(paths);
  },

  fromPoints: (points: readonly Point[], closed = false): SimplePath =>
    toSimplePath(points.map(toPair), closed),

  compoundPath: (
    children: readonly PathJson[],
    { fillRule }: { readonly fillRule?: "evenodd" | undefined } = {},
  ): CompoundPath => [
    "CompoundPath",
    { applyMatrix: true, children, ...(fillRule && { fillRule }) },
  ],

  pathToLines: (path: PathJson): readonly Piece[] =>
    pathVisitor
      .getSimplePaths(path)
      .flatMap(([, { segments, closed }]) => genericPaths.segmentsToLines(segments, closed)),

  segmentsToLines(segments: readonly PathSegment[], closed: boolean): readonly Piece[] {
    const [first, last] = [segments[0], segments.at(-1)];
    if (!first || !last || segments.length < 2) return [];
    // When the last segment already repeats the first, another closing piece would have no length.
    // A closed square gives four pieces whether it is stored with four points or with five.
    const returns = closed && !pathSegments.segMainPointEquals(first, last);
    const ends = [...segments.slice(1), ...(returns ? [first] : [])];
    return ends.map((end, index) => connect(segments[index] as PathSegment, end));
  },
};

function toPieces(line: GenericLine): readonly Piece[] {
  if (geometry.isEllipseData(line)) return geometry.ellipseQuarters(line);
  return [geometry.isQuadraticBezierData(line) ? geometry.quadraticToCubic(line) : line];
}

function toSimplePath(segments: readonly PathSegment[], closed: boolean): SimplePath {
  const [first, last] = [segments[0], segments.at(-1)];
  // A path whose ends meet counts as closed even if the caller didn't ask for it.
  const returns = !!first && !!last && pathSegments.segMainPointEquals(first, last);
  return ["Path", { applyMatrix: true, segments, closed: closed || returns }];
}

function runToSegments(run: readonly Piece[]): readonly PathSegment[] {
  // A run of n pieces has n + 1 points, so the run is shifted by one to pair the piece before each
  // point with the piece after it. A curve from (0, 0) to (20, 20) with controls (10, 0) and (20,
  // 10) gives the first point an outgoing handle of (10, 0) and the second an incoming one of (0,
  // -10).
  return [undefined, ...run].map((before, index) => {
    const after = run[index];
    const point = (after?.p1 ?? before?.p2) as Point;
    const handleTo = (control: Point | undefined) =>
      control && toPair(geometry.substractPoint(control, point));
    const [handleIn, handleOut] = [handleTo(before?.cp2), handleTo(after?.cp)];
    return handleIn || handleOut
      ? [toPair(point), handleIn ?? noHandle, handleOut ?? noHandle]
      : toPair(point);
  });
}

/** A curve only where both ends have a handle. */
function connect(start: PathSegment, end: PathSegment): Piece {
  const [from, to] = [start, end].map(pathSegments.getSegmentPoint) as [PathPoint, PathPoint];
  const [handleOut, handleIn] = [pathSegments.getHandleOut(start), pathSegments.getHandleIn(end)];
  const ends = { p1: toPoint(from), p2: toPoint(to) };
  if (!handleOut || !handleIn) return ends;
  return {
    ...ends,
    cp: toPoint(pathSegments.segPointAdd(from, handleOut)),
    cp2: toPoint(pathSegments.segPointAdd(to, handleIn)),
  };
}
