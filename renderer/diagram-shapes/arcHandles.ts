/*
 * Derives from a pair of angles the arc in a box, the handles at its ends and the points to snap
 * to. Handles and snaps take their places from the curve that `getArc` builds, so they lie on it;
 * a drag goes the other way, from a point to an angle.
 */
import { geometry } from "../model/geometry/geometry.ts";
import type { Box, Point } from "../model/records/types.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { ellipseArcBetweenAngles } from "./ellipseArcBetweenAngles.ts";
import type { Corner } from "./outlinePen.ts";
import type { FreeHandle } from "./shapeRow.ts";

// What the shapes share that are cut out of an ellipse between two directions

export interface AngleRange {
  readonly angle1: number;
  readonly angle2: number;
}

export const toBox = ({ x0, x1, y0, y1 }: BoxFrame): Box => ({
  p1: { x: x0, y: y0 },
  p2: { x: x1, y: y1 },
});

/** Clockwise from the right, as seen from the centre. */
export const getAngle = ({ cx, cy }: BoxFrame, point: Point): number =>
  geometry.angleFrom2Points360P({ x: cx, y: cy }, point);

export const getArc = (box: BoxFrame, { angle1, angle2 }: AngleRange) =>
  ellipseArcBetweenAngles(toBox(box), angle1, angle2);

/** Where the arc begins and ends. */
export function getAngleHandles(
  box: BoxFrame,
  range: AngleRange,
): readonly [FreeHandle, FreeHandle] {
  // Each handle reports its own angle and leaves the other untouched.
  const [start, end] = getArcEnds(box, range);
  return [
    { at: start, drag: (point) => ({ angle1: getAngle(box, point) }) },
    { at: end, drag: (point) => ({ angle2: getAngle(box, point) }) },
  ];
}

export function getArcSnaps(box: BoxFrame, range: AngleRange): readonly Corner[] {
  const ends = getArcEnds(box, range).map(({ x, y }): Corner => [x, y]);
  return [...ends, [box.cx, box.cy]];
}

function getArcEnds(box: BoxFrame, range: AngleRange): readonly [Point, Point] {
  const arc = getArc(box, range);
  // Needs at least one segment in the arc. With a single one, both ends come from it.
  return [(arc[0] as Box).p1, (arc.at(-1) as Box).p2];
}
