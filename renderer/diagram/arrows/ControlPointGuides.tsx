/*
 * Draws two lines for each cubic curve, from p1 to cp and from p2 to cp2.
 */
import type { ReactNode } from "react";
import type { CubicBezierData } from "../../model/geometry/genericLines.ts";
import type { Point } from "../../model/records/types.ts";

/** Lines from the ends of each curve to its control points. */
export function ControlPointGuides({
  cubics,
}: {
  readonly cubics: readonly CubicBezierData[];
}): ReactNode {
  const guides = cubics.flatMap(({ p1, cp, cp2, p2 }): [string, Point, Point][] => [
    ["c1", p1, cp],
    ["c2", p2, cp2],
  ]);
  // Two lines belong to a curve, so half the index is its number: indexes 2 and 3 give the keys
  // c11 and c21.
  return guides.map(([name, from, to], index) => (
    <line
      key={name + Math.floor(index / 2)}
      className="control-point-guide no-print"
      x1={from.x}
      y1={from.y}
      x2={to.x}
      y2={to.y}
    />
  ));
}
