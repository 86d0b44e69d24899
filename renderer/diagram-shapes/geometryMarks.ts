/*
 * Draws two marks, a brace and an angle, as inner lines without a closed outline. Their movable
 * points are stored as fractions of the box width. Outline, handles and, for the angle, snaps work
 * them out from the same box, so a change to one formula has to reach the others.
 */
import { geometry } from "../model/geometry.ts";
import { ellipseArcBetweenAngles } from "./ellipseArcBetweenAngles.ts";
import { type Corner, inner, type ShapePart } from "./outlinePen.ts";
import { QuarterTurnSettings } from "./shapePanels.tsx";
import { defineShape, type ShapeRow } from "./shapeRow.ts";

const mark = {
  styles: ["strokeColor", "thickness", "strokeType"],
  combines: "never",
  panel: QuarterTurnSettings,
} as const;

/** What is drawn beside a figure to name its lengths and angles. */
export const geometryMarks: readonly ShapeRow[] = [
  defineShape({
    ...mark,
    type: "doc-brace",
    size: [100, 14],
    defaults: { percentage: 0.5 },
    outline({ cy, w, x0, x1, y0, y1 }, { percentage }) {
      const bend = Math.min(w / 4, y1 - y0);
      // The tip keeps two bends away from both ends, so the rounded pieces can touch but not
      // overlap. At 100 by 14 the bend is 14 and the tip stays between 28 and 72; a share of 0.1
      // gives 28. As bend is at most w / 4, the limits never cross.
      const tip = Math.max(x0 + 2 * bend, Math.min(x0 + percentage * w, x1 - 2 * bend));
      return inner(
        round([x0, y1], [x0, cy], [x0 + bend, cy]),
        round([tip - bend, cy], [tip, cy], [tip, y0]),
        round([tip, y0], [tip, cy], [tip + bend, cy]),
        round([x1 - bend, cy], [x1, cy], [x1, y1]),
      );
    },
    handles: ({ w, x0, y0 }) => [{ parameter: "percentage", from: [x0, y0], to: [x0 + w, y0] }],
    snaps: ({ x0, x1, y1 }) => [
      [x0, y1],
      [x1, y1],
    ],
  }),
  defineShape({
    ...mark,
    type: "doc-angle",
    size: [70, 60],
    defaults: { vertexPercentage: 0, endPercentage: 0.7 },
    outline({ w, x0, x1, y0, y1 }, { endPercentage, vertexPercentage }) {
      const vertex = x0 + vertexPercentage * w;
      const end = x0 + endPercentage * w;
      return [
        inner([x1, y1], [vertex, y1], [end, y0]),
        drawArc([vertex, y1], [end - vertex, y1 - y0], x1 - vertex),
      ];
    },
    // The vertex stops at 0.9, which leaves the level side at least a tenth of the width.
    handles: ({ w, x0, y0, y1 }) => [
      { parameter: "endPercentage", from: [x0, y0], to: [x0 + w, y0] },
      { parameter: "vertexPercentage", from: [x0, y1], to: [x0 + w, y1], max: 0.9 },
    ],
    snaps: ({ w, x0, x1, y0, y1 }, { endPercentage, vertexPercentage }) => [
      [x1, y1],
      [x0 + vertexPercentage * w, y1],
      [x0 + endPercentage * w, y0],
    ],
  }),
];

const round = ([x1, y1]: Corner, [x, y]: Corner, [x2, y2]: Corner) =>
  geometry.quadraticToCubic({ p1: { x: x1, y: y1 }, cp: { x, y }, p2: { x: x2, y: y2 } });

/** From the side that lies level to the one that rises; a right angle gets a small square. */
function drawArc([x, y]: Corner, [run, rise]: Corner, length: number): ShapePart {
  // The shorter side sets the radius, so the arc does not run past either one. Sides of 70 and 77
  // give 28.
  const radius = 0.4 * Math.min(length, Math.hypot(run, rise));
  const angle = (Math.atan2(rise, run) * 180) / Math.PI;
  if (Math.abs(angle - 90) < 0.5) {
    const side = 0.7 * radius;
    return inner([x + side, y], [x + side, y - side], [x, y - side]);
  }
  const box = { p1: { x: x - radius, y: y - radius }, p2: { x: x + radius, y: y + radius } };
  // Angles grow clockwise on the page, so the arc above the level side covers the last part of the
  // circle: 50 degrees run from 310 to 360.
  return inner(...ellipseArcBetweenAngles(box, 360 - angle, 360));
}
