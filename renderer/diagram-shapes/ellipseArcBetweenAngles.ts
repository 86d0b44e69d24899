import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { findRoots, scale, sum } from "../model/geometry/polynomials.ts";
import type { Box, Point } from "../model/records/types.ts";

/**
 * The piece of the ellipse inside a box from one direction clockwise to another, as seen from its
 * centre. Equal directions give the whole ellipse.
 */
export function ellipseArcBetweenAngles(
  box: Box,
  start: number,
  end: number,
): readonly CubicBezierData[] {
  const [leftToTop, topToRight, rightToBottom, bottomToLeft] = geometry.ellipseToCubicBeziers(
    box.p1,
    box.p2,
  ) as [CubicBezierData, CubicBezierData, CubicBezierData, CubicBezierData];
  const quarters = [rightToBottom, bottomToLeft, leftToTop, topToRight];
  const center = geometry.getCenterPoint(box);
  const from = findPlace(quarters, center, start);
  let to = findPlace(quarters, center, end);
  if (to <= from) to += 4;

  const arc: CubicBezierData[] = [];
  for (let index = Math.floor(from); index < to; index++) {
    const quarter = quarters[index % 4] as CubicBezierData;
    const [first, last] = [Math.max(from - index, 0), Math.min(to - index, 1)];
    const [, rest] = geometry.splitPath(quarter, first);
    const [piece] = geometry.splitPath(rest, (last - first) / (1 - first));
    arc.push(piece);
  }
  return arc;
}

/** How many quarters lie before the direction: 1.5 is within the second one. */
function findPlace(quarters: readonly CubicBezierData[], center: Point, degrees: number): number {
  const angle = geometry.normalizeAngle(degrees);
  const index = Math.floor(angle / 90);
  if (angle % 90 === 0) return index;
  const [sin, cos] = [Math.sin(geometry.toRadians(angle)), Math.cos(geometry.toRadians(angle))];
  const { x, y } = geometry.getPolynomials(quarters[index] as CubicBezierData);
  const aside = sum(scale(sum(x, [-center.x]), sin), scale(sum(y, [-center.y]), -cos));
  return index + (findRoots(aside, 0, 1)[0] ?? 0);
}
