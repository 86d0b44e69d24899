import { springDefaults, springGeometry } from "../../diagram-shapes/springGeometry.ts";
import { mapLinePoints } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { FigureSegment } from "../types.ts";

// The curves that recipes name, as straight and cubic segments.

/** In pieces of up to a quarter of the circle, for which a curve is exact to the eye. */
export function getArc(
  { x, y }: Point,
  radius: number,
  from: number,
  to: number,
): readonly FigureSegment[] {
  const sweep = geometry.toRadians(Math.min(360, Math.max(-360, to - from)));
  const start = geometry.toRadians(from);
  const count = Math.max(1, Math.ceil(Math.abs(sweep) / (Math.PI / 2) - 1e-9));
  const handle = (4 / 3) * Math.tan(sweep / count / 4) * radius;
  const ends = Array.from({ length: count + 1 }, (_, index) => {
    // A whole circle ends exactly where it begins, and is closed by that.
    const isWhole = index === count && Math.abs(to - from) >= 360;
    const angle = start + (isWhole ? 0 : (sweep * index) / count);
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return {
      p: { x: x + radius * cos, y: y + radius * sin },
      before: { x: x + radius * cos + handle * sin, y: y + radius * sin - handle * cos },
      after: { x: x + radius * cos - handle * sin, y: y + radius * sin + handle * cos },
    };
  });
  return ends.slice(1).map((end, index) => {
    const begin = ends[index] as typeof end;
    return { p1: begin.p, cp: begin.after, cp2: end.before, p2: end.p };
  });
}

const headLength = 8;
const headAngle = 25;

/** Two strokes that meet at the tip, shorter on a short arrow; none when it has no direction. */
export function getArrowHead(from: Point, tip: Point): readonly FigureSegment[] {
  const length = geometry.distance2Points(from, tip);
  if (length === 0) return [];
  const size = Math.min(headLength, headLength / 2 + length / 4);
  const back = {
    x: tip.x + ((from.x - tip.x) / length) * size,
    y: tip.y + ((from.y - tip.y) / length) * size,
  };
  const [left, right] = [-headAngle, headAngle].map((angle) =>
    geometry.pointRotate(back, tip, angle),
  ) as [Point, Point];
  return [
    { p1: left, p2: tip },
    { p1: tip, p2: right },
  ];
}

/** Each turn is a stroke there and one back; a tenth of the way stays straight at either end. */
export function getSpring(
  from: Point,
  to: Point,
  radius = 10,
  turns = 8,
): readonly FigureSegment[] {
  const length = geometry.distance2Points(from, to);
  const distance = (0.8 * length) / (2 * Math.max(1, turns));
  const coil = springGeometry.getLines(
    { p1: { x: 0, y: -Math.abs(radius) }, p2: { x: length, y: Math.abs(radius) } },
    {
      ...springDefaults,
      distance,
      smallDistance: 0.6 * distance,
      ends: "both",
      endLength: length / 10,
    },
  ) as readonly FigureSegment[];
  const angle = geometry.angleFrom2Points360P(from, to);
  const origin = { x: 0, y: 0 };
  return coil.map((line) =>
    mapLinePoints(line, (point) =>
      geometry.addPoint(from, geometry.pointRotate(point, origin, angle)),
    ),
  );
}
