/*
 * Turns the name of an alignment into the offset for one box within its group. Edge names compare
 * the same edge of both boxes, and the middle names compare their centres.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, Point } from "../../model/records/types.ts";

export type AlignmentName = "top" | "middle" | "bottom" | "left" | "center" | "right" | "central";

/** The move that lines a box up with the box around all that are aligned. */
export function calculateDeltaFromAlignment(group: Box, box: Box, name: string): Point {
  const toMiddle = geometry.substractPoint(
    geometry.getCenterPoint(group),
    geometry.getCenterPoint(box),
  );
  // The name arrives as a plain string, so the cast proves nothing and an unknown one throws
  // below. With a group bottom of 100 and a box bottom of 80, "bottom" gives a y of 20.
  switch (name as AlignmentName) {
    case "top":
      return { x: 0, y: group.p1.y - box.p1.y };
    case "middle":
      return { x: 0, y: toMiddle.y };
    case "bottom":
      return { x: 0, y: group.p2.y - box.p2.y };
    case "left":
      return { x: group.p1.x - box.p1.x, y: 0 };
    case "center":
      return { x: toMiddle.x, y: 0 };
    case "right":
      return { x: group.p2.x - box.p2.x, y: 0 };
    case "central":
      return toMiddle;
    default:
      throw new Error("not supported");
  }
}
