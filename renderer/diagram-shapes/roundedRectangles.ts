/*
 * Builds the outlines, defaults and drag handles of the rectangles whose corners are rounded or
 * cut off. A stored fraction goes through `toSize` to become a length, and the lengths go as four
 * cuts, clockwise from the top left, to a builder that hands arcs or points to `loop`. The handles
 * run over the same length of half the shorter side, so a dragged square stays level with the end
 * of its corner. The last row mixes an arc with a cut and therefore calls `loop` itself.
 */
import { geometry } from "../model/geometry/geometry.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { type Corner, loop } from "./outlinePen.ts";
import { defineShape, type ShapeRow, type SlidingHandle } from "./shapeRow.ts";

// Rectangles with rounded or cut corners. Their parameters are fractions of half the shorter side.

type Cuts = readonly [topLeft: number, topRight: number, bottomRight: number, bottomLeft: number];

/** Clockwise from the left end of the top left corner. */
export function roundedRectangle(
  { x0, y0, x1, y1 }: BoxFrame,
  [topLeft, topRight, bottomRight, bottomLeft]: Cuts,
) {
  // Each centre lies inside its corner by the radius along both axes, so the arc meets both edges.
  // With a radius of 0 the centre is the corner itself, which is how a row leaves a corner square.
  return loop(
    geometry.getLeftTopArc({ x: x0 + topLeft, y: y0 + topLeft }, topLeft, topLeft),
    geometry.getRightTopArc({ x: x1 - topRight, y: y0 + topRight }, topRight, topRight),
    geometry.getRightBottomArc(
      { x: x1 - bottomRight, y: y1 - bottomRight },
      bottomRight,
      bottomRight,
    ),
    geometry.getLeftBottomArc({ x: x0 + bottomLeft, y: y1 - bottomLeft }, bottomLeft, bottomLeft),
  );
}

/**
 * Two points for each corner, clockwise from the left edge. In a box from (0, 0) to (100, 40) a
 * top right cut of 14 gives (86, 0) and (100, 14). A cut of 0 puts both points on the corner.
 */
const snippedRectangle = (
  { x0, y0, x1, y1 }: BoxFrame,
  [topLeft, topRight, bottomRight, bottomLeft]: Cuts,
) =>
  loop(
    [x0, y0 + topLeft],
    [x0 + topLeft, y0],
    [x1 - topRight, y0],
    [x1, y0 + topRight],
    [x1, y1 - bottomRight],
    [x1 - bottomRight, y1],
    [x0 + bottomLeft, y1],
    [x0, y1 - bottomLeft],
  );

/**
 * Fractions above 1 count as 1, so two neighbouring corners meet in the middle of a side at most
 * and never overlap. With a shorter side of 40, 0.4 gives 8 and 1.5 gives 20.
 */
const toSize = ({ short }: BoxFrame, fraction: number) => Math.min(1, fraction) * (short / 2);

/** From a corner along the top or bottom edge, as far as the corner may be cut. */
const fromLeft = ({ short, x0 }: BoxFrame, y: number, parameter: string): SlidingHandle => ({
  parameter,
  from: [x0, y],
  to: [x0 + short / 2, y],
});
const fromRight = ({ short, x1 }: BoxFrame, y: number, parameter: string): SlidingHandle => ({
  parameter,
  from: [x1, y],
  to: [x1 - short / 2, y],
});

/**
 * These strings are the keys of the shape's stored data as well as the names that the handles
 * change. With another spelling, values that are already stored would no longer be found.
 */
const radius = "cornerRadiusPercentage";
const radius2 = "cornerRadiusPercentage2";
const snip = "snipPercentage";
const snip2 = "snipPercentage2";

/**
 * Spread into the rows whose corners are only cut, ahead of their own fields, so that a row could
 * still replace it.
 */
const snipped = {
  turnedSnap: ({ cy, x0 }: BoxFrame): Corner => [x0, cy],
};

export const roundedRectangles: readonly ShapeRow[] = [
  defineShape({
    type: "doc-rounded-rect",
    defaults: { [radius]: 0.4 },
    iconData: { [radius]: 0.7 },
    outline(box, values) {
      const size = toSize(box, values[radius]);
      return roundedRectangle(box, [size, size, size, size]);
    },
    handles: (box) => [fromLeft(box, box.y0, radius)],
  }),
  defineShape({
    type: "doc-rounded-single-corner-rect",
    defaults: { [radius]: 0.4 },
    iconData: { [radius]: 1 },
    outline: (box, values) => roundedRectangle(box, [toSize(box, values[radius]), 0, 0, 0]),
    handles: (box) => [fromLeft(box, box.y0, radius)],
  }),
  defineShape({
    type: "doc-rounded-diagonal-corner-rect",
    defaults: { [radius]: 0.4, [radius2]: 0 },
    iconData: { [radius]: 1 },
    // Opposite corners share a size. In a box of 100 by 40 the defaults give 8 at the top left and
    // bottom right, and 0 at the other two.
    outline(box, values) {
      const [first, second] = [toSize(box, values[radius]), toSize(box, values[radius2])];
      return roundedRectangle(box, [first, second, first, second]);
    },
    handles: (box) => [fromLeft(box, box.y0, radius), fromRight(box, box.y0, radius2)],
  }),
  defineShape({
    type: "doc-rounded-same-side-corner-rect",
    defaults: { [radius]: 0.4, [radius2]: 0 },
    iconData: { [radius]: 1 },
    outline(box, values) {
      const [top, bottom] = [toSize(box, values[radius]), toSize(box, values[radius2])];
      return roundedRectangle(box, [top, top, bottom, bottom]);
    },
    // One handle serves both corners of an edge: the upper one starts at the right, the lower one
    // at the left.
    handles: (box) => [fromRight(box, box.y0, radius), fromLeft(box, box.y1, radius2)],
  }),
  defineShape({
    ...snipped,
    type: "doc-snip-single-corner-rect",
    defaults: { [snip]: 0.7 },
    outline: (box, values) => snippedRectangle(box, [0, toSize(box, values[snip]), 0, 0]),
    handles: (box) => [fromRight(box, box.y0, snip)],
  }),
  defineShape({
    ...snipped,
    type: "doc-snip-diagonal-corner-rect",
    defaults: { [snip]: 0.7, [snip2]: 0 },
    outline(box, values) {
      const [first, second] = [toSize(box, values[snip]), toSize(box, values[snip2])];
      return snippedRectangle(box, [first, second, first, second]);
    },
    handles: (box) => [fromLeft(box, box.y0, snip), fromRight(box, box.y0, snip2)],
  }),
  defineShape({
    ...snipped,
    type: "doc-snip-same-side-corner-rect",
    defaults: { [snip]: 0.7, [snip2]: 0 },
    outline(box, values) {
      const [top, bottom] = [toSize(box, values[snip]), toSize(box, values[snip2])];
      return snippedRectangle(box, [top, top, bottom, bottom]);
    },
    handles: (box) => [fromRight(box, box.y0, snip), fromLeft(box, box.y1, snip2)],
  }),
  defineShape({
    type: "doc-snip-round-single-corner-rect",
    defaults: { [radius]: 0.4, [snip]: 0.4 },
    iconData: { [radius]: 1, [snip]: 0.9 },
    outline(box, values) {
      const { x0, x1, y0, y1 } = box;
      const [round, cut] = [toSize(box, values[radius]), toSize(box, values[snip])];
      // The lower corners stay plain points. With both parameters at 1 in a square box, the arc
      // ends in the middle of the top edge, just where the cut begins.
      return loop(
        geometry.getLeftTopArc({ x: x0 + round, y: y0 + round }, round, round),
        [x1 - cut, y0],
        [x1, y0 + cut],
        [x1, y1],
        [x0, y1],
      );
    },
    handles: (box) => [fromLeft(box, box.y0, radius), fromRight(box, box.y0, snip)],
  }),
];
