import type { TipArc } from "../diagram/arrows/arrowTipShapes.ts";
import type { GenericLine, PathSegment } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";

// Outlines as TikZ writes them. Coordinates are the diagram's own: the picture around them says how
// long a pixel is and which way y grows.

export const pointD = ({ x, y }: Point): string => `(${geometry.round2(x)},${geometry.round2(y)})`;

/** One path; a line that doesn't begin where the one before it ended starts a new part. */
export function pathsTikz(lines: readonly GenericLine[]): string {
  const segments = lines.flatMap((line): readonly PathSegment[] =>
    geometry.isEllipseData(line) ? geometry.ellipseQuarters(line) : [line],
  );
  let text = "";
  let start: Point | undefined;
  for (const [index, segment] of segments.entries()) {
    const next = segments[index + 1];
    if (!start) {
      start = segment.p1;
      text += pointD(start);
    }
    const isEnd = !next || !isSamePlace(segment.p2, next.p1);
    const isClosed = isEnd && isSamePlace(segment.p2, start);
    // The way back to the start is straight by itself.
    if (!isClosed || !geometry.isLineData(segment)) text += connect(segment);
    if (isClosed) text += " -- cycle";
    if (isEnd) start = undefined;
  }
  return text;
}

export const pointsTikz = (points: readonly Point[], closed = false): string =>
  pathsTikz(geometry.pointsToLines(points, closed));

export const circleTikz = ({ cp, r }: { readonly cp: Point; readonly r: number }): string =>
  `${pointD(cp)} circle [radius=${geometry.round2(r)}]`;

/** The arcs of arrow tips are halves of upright ellipses. */
export function arcTikz({ p1, p2, rx, ry }: TipArc): string {
  const center = geometry.getMiddlePointLine(p1, p2);
  const start = Math.atan2((p1.y - center.y) / ry, (p1.x - center.x) / rx) * (180 / Math.PI);
  const [from, to, x, y] = [start, start - 180, rx, ry].map(geometry.round2);
  return `${pointD(p1)} arc [start angle=${from}, end angle=${to}, x radius=${x}, y radius=${y}]`;
}

const isSamePlace = (a: Point, b: Point): boolean => pointD(a) === pointD(b);

function connect(segment: PathSegment): string {
  const end = pointD(segment.p2);
  if (geometry.isLineData(segment)) return ` -- ${end}`;
  const { cp, cp2 } = geometry.isCubicBezierData(segment)
    ? segment
    : geometry.quadraticToCubic(segment);
  return ` .. controls ${pointD(cp)} and ${pointD(cp2)} .. ${end}`;
}
