/*
 * Defines a pie, a chord and a ring segment, cut from the box's ellipse between two angles. Their
 * outlines are closed loops that begin with the arc from getArc. For the ring segment, getRing
 * supplies both arcs to the outline and to the handles, which keeps the handles on the drawn
 * corners. Dragging its second handle sets the end angle and, through getDepth, the thickness.
 */
import { geometry } from "../model/geometry/geometry.ts";
import type { Box, Point } from "../model/records/types.ts";
import { type AngleRange, getAngle, getAngleHandles, getArc, getArcSnaps } from "./arcHandles.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { ellipseArcBetweenAngles } from "./ellipseArcBetweenAngles.ts";
import { loop } from "./outlinePen.ts";
import { angleRangeSettings } from "./shapePanels.tsx";
import { defineShape, type ShapeRow } from "./shapeRow.ts";

/** Pieces of the ellipse inside the box, between two directions that the user drags. */
export const ellipseCuts: readonly ShapeRow[] = [
  defineShape({
    type: "doc-pie",
    size: [60, 70],
    defaults: { angle1: 0, angle2: 270 },
    outline: (box, range) => loop(...getArc(box, range), [box.cx, box.cy]),
    handles: getAngleHandles,
    snaps: getArcSnaps,
    panel: angleRangeSettings(0, 270),
  }),
  defineShape({
    type: "doc-chord",
    size: [60, 70],
    defaults: { angle1: 70, angle2: 290 },
    outline: (box, range) => loop(...getArc(box, range)),
    handles: getAngleHandles,
    snaps: getArcSnaps,
    panel: angleRangeSettings(70, 290),
  }),
  defineShape({
    type: "doc-block-arc",
    size: [70, 70],
    defaults: { angle1: 70, angle2: 290, sizePercentage: 0.4 },
    outline(box, parameters) {
      const { inside, outside } = getRing(box, parameters);
      // The inner arc is walked backwards, both curve by curve and in their order, so that the
      // loop goes out along one rim and returns along the other.
      return loop(...outside, ...geometry.reverseBeziersDirection(inside).toReversed());
    },
    handles(box, parameters) {
      const { inside, outside } = getRing(box, parameters);
      const start = (outside[0] as Box).p1;
      const end = (inside.at(-1) as Box).p2;
      return [
        { key: "ap1", at: start, drag: (point) => ({ angle1: getAngle(box, point) }) },
        {
          key: "ap2",
          at: end,
          drag(point) {
            // The inverse of getRing's formula: in a box of 70 by 70, a depth of 14 gives 14 / 35
            // = 0.4.
            const depth = getDepth(box, point) / (box.short / 2);
            return { angle2: getAngle(box, point), sizePercentage: depth };
          },
        },
      ];
    },
  }),
];

function getRing(box: BoxFrame, range: AngleRange & { readonly sizePercentage: number }) {
  // The share is of half the shorter side and is capped at 1, so the hole's corners never cross.
  // At 0.4 in a box of 70 by 70 the ring is 14 thick and the hole 42 wide.
  const depth = Math.min(1, range.sizePercentage) * (box.short / 2);
  const { x0, x1, y0, y1 } = box;
  const hole = {
    p1: { x: x0 + depth, y: y0 + depth },
    p2: { x: x1 - depth, y: y1 - depth },
  };
  return {
    outside: getArc(box, range),
    inside: ellipseArcBetweenAngles(hole, range.angle1, range.angle2),
  };
}

/** How far the ellipse of the box must shrink on all sides to pass through the point. */
function getDepth({ cx, cy, h, short, w }: BoxFrame, { x, y }: Point): number {
  // Halves the range 30 times, since the depth is sought by trial. A point inside the shrunken
  // ellipse allows more depth, one outside less. A point beyond the full ellipse ends at 0, the
  // centre at about half the shorter side.
  let [low, high] = [0, short / 2];
  for (let step = 0; step < 30; step++) {
    const depth = (low + high) / 2;
    const isInside = Math.hypot((x - cx) / (w / 2 - depth), (y - cy) / (h / 2 - depth)) < 1;
    if (isInside) low = depth;
    else high = depth;
  }
  return geometry.round4(low);
}
