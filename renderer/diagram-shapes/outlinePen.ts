import type { CubicBezierData, PathSegment } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";

// How outlines are written: as the corners and curves they pass, which straight lines connect.

export type Corner = readonly [x: number, y: number];
type Stop = Corner | PathSegment;

/** A part of a shape that is painted at once. */
export interface ShapePart {
  readonly lines: readonly PathSegment[];
  /** Both the inside and the line when absent. A detail is a line that nothing crosses or meets. */
  readonly paint?: "fill" | "stroke" | "detail" | undefined;
  readonly fillRule?: "evenodd" | undefined;
}

/** Back to its start. */
export function loop(...stops: readonly Stop[]): ShapePart {
  const lines = connect(stops);
  const [first, last] = [lines[0], lines.at(-1)];
  if (!first || !last) return { lines };
  return isNear(last.p2, first.p1)
    ? { lines: [...lines.slice(0, -1), { ...last, p2: first.p1 }] }
    : { lines: [...lines, { p1: last.p2, p2: first.p1 }] };
}

export const trail = (...stops: readonly Stop[]): ShapePart => ({ lines: connect(stops) });

/** A line inside the shape, which is never filled. */
export const inner = (...stops: readonly Stop[]): ShapePart => ({
  lines: connect(stops),
  paint: "stroke",
});

/** Several outlines that are filled together, such as one with a hole. */
export const together = (...parts: readonly ShapePart[]): ShapePart => ({
  lines: parts.flatMap(({ lines }) => lines),
});

type Quarters = readonly [
  leftToTop: CubicBezierData,
  topToRight: CubicBezierData,
  rightToBottom: CubicBezierData,
  bottomToLeft: CubicBezierData,
];

/** Clockwise from its leftmost point. */
export const ellipse = (x0: number, y0: number, x1: number, y1: number): Quarters =>
  geometry.ellipseToCubicBeziers({ x: x0, y: y0 }, { x: x1, y: y1 }) as unknown as Quarters;

export const back = geometry.reverseBezierDirection;

/** Curves and corners meet exactly, for what draws and combines outlines looks for equal points. */
function connect(stops: readonly Stop[]): readonly PathSegment[] {
  const lines: PathSegment[] = [];
  let end: Point | undefined;
  for (const stop of stops) {
    const start = "p1" in stop ? stop.p1 : { x: stop[0], y: stop[1] };
    if (end && !isNear(end, start)) {
      lines.push({ p1: end, p2: start });
      end = start;
    }
    end ??= start;
    if (!("p1" in stop) || isDot(stop)) continue;
    lines.push({ ...stop, p1: end });
    end = stop.p2;
  }
  return lines;
}

const isNear = (a: Point, b: Point): boolean =>
  Math.abs(a.x - b.x) < 1e-6 && Math.abs(a.y - b.y) < 1e-6;

/** The arc of a corner without a radius. */
const isDot = ({ p1, cp, cp2, p2 }: PathSegment): boolean =>
  [cp, cp2, p2].every((point) => !point || isNear(p1, point));
