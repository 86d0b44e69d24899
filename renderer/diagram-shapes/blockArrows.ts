/*
 * Builds the rows for straight arrows: one head, two heads, and crosses of three or four arms. The
 * simple ones all pass through one function that lists the corners along a course, while the
 * crosses place their arms from shared sizes. A handle's line starts where its value is 0 and ends
 * where it is 1, so it has to match the formula in the outline. The same parameter name can mean
 * different things: in the simple arrows a larger shaft value makes a thinner shaft, in the
 * crosses a thicker one.
 */
import type { BoxFrame } from "./boxFrame.ts";
import { type Corner, loop } from "./outlinePen.ts";
import { defineShape, type ShapeRow, type SlidingHandle } from "./shapeRow.ts";

// Straight arrows. `arrowPercentage` tells where the head begins or how long it is,
// `sizePercentage` how thick the shaft is and `arrowWidthPercentage` how wide the head is.

const outlined = { bounds: "outline" } as const;

const slide = (parameter: string, from: Corner, to: Corner): SlidingHandle => ({
  parameter,
  from,
  to,
});
const slideHead = (from: Corner, to: Corner) => slide("arrowPercentage", from, to);
const slideShaft = (from: Corner, to: Corner) => slide("sizePercentage", from, to);
const slideWidth = (from: Corner, to: Corner) => slide("arrowWidthPercentage", from, to);

interface HeadAndShaft {
  /**
   * For the four simple directions this is where the head's base lies, measured from the left or
   * top edge, so 0.6 to the right and 0.4 to the left both give a head of 40 percent.
   */
  readonly arrowPercentage: number;
  /**
   * In getArrow the part taken off the shaft: 0 leaves it as wide as the head and 1 reduces it to
   * a line. The crosses use it as half the thickness directly.
   */
  readonly sizePercentage: number;
}

/** Along which axis of the box an arrow lies, and on it the ends of its shaft and its tip. */
interface Course {
  readonly axis: "level" | "upright";
  /**
   * This and the next two are positions, not lengths: x for a level course, y for an upright one.
   * A tip smaller than the tail turns the arrow round with no other change.
   */
  readonly tail: number;
  readonly head: number;
  readonly tip: number;
}

/** From the tail around the head and back. */
function getArrow(
  { cx, cy, h, w }: BoxFrame,
  { sizePercentage }: HeadAndShaft,
  { axis, head, tail, tip }: Course,
): readonly Corner[] {
  // The head spans the full height or width of the box, so half of that side is the reach from the
  // middle line.
  const [middle, width] = axis === "level" ? [cy, h / 2] : [cx, w / 2];
  // With a height of 100 and 0.5, half the shaft is 50 * 0.5 = 25, so the shaft is 50 thick.
  const shaft = width * (1 - sizePercentage);
  const corners: readonly Corner[] = [
    [tail, middle - shaft],
    [head, middle - shaft],
    [head, middle - width],
    [tip, middle],
    [head, middle + width],
    [head, middle + shaft],
    [tail, middle + shaft],
  ];
  // Corners are listed as along and across, which for a level arrow is already x and y. An upright
  // one swaps the two.
  return axis === "level" ? corners : corners.map(([along, across]) => [across, along]);
}

/**
 * The tail can be moved to the right, which shortens the shaft but leaves the head where it is.
 * The striped arrow uses this to make room for its stripes.
 */
function rightArrow(box: BoxFrame, values: HeadAndShaft, tail = box.x0): readonly Corner[] {
  const head = box.x0 + box.w * values.arrowPercentage;
  return getArrow(box, values, { axis: "level", tail, head, tip: box.x1 });
}

/** With a head at both ends. */
function doubleArrow(
  box: BoxFrame,
  values: HeadAndShaft,
  axis: Course["axis"],
  [start, end]: readonly [number, number],
): readonly Corner[] {
  // A share of half the length, so at 1 the two heads meet in the middle. Over 100 units, 0.5
  // gives heads of 25.
  const length = ((end - start) / 2) * values.arrowPercentage;
  // Only the five corners of the head are kept. The two tail corners are cut off, so the tail
  // passed in doesn't matter.
  const getHead = (tip: number, head: number) =>
    getArrow(box, values, { axis, tail: head, head, tip }).slice(1, -1);
  // The first head runs from the upper or left side of the shaft to the other. The second is
  // reversed to come back the opposite way, or the shaft's edges would cross. The slice made a new
  // array, so reversing it in place changes nothing else.
  return [...getHead(end, end - length), ...getHead(start, start + length).reverse()];
}

const pointsRight = {
  ...outlined,
  defaults: { arrowPercentage: 0.6, sizePercentage: 0.5 },
  // The shaft's handle moves from the top edge to the middle, and its height at a given share is
  // that of the shaft's upper edge.
  handles: ({ cy, x0, x1, y0 }: BoxFrame) => [
    slideHead([x0, y0], [x1, y0]),
    slideShaft([x0, y0], [x0, cy]),
  ],
};

const longTip = {
  ...outlined,
  defaults: { arrowPercentage: 0.4 },
  // Starts at the right, because here the value is the length of the tip rather than the place
  // where it begins.
  handles: ({ x0, x1, y0 }: BoxFrame) => [slideHead([x1, y0], [x0, y0])],
};

export const blockArrows: readonly ShapeRow[] = [
  defineShape({
    ...pointsRight,
    type: "right-arrow",
    snaps: "ends",
    // The middle of the tail, at the end opposite the tip. The left, up and down arrows follow the
    // same rule.
    turnedSnap: ({ cy, x0 }) => [x0, cy],
    outline: (box, values) => loop(...rightArrow(box, values)),
  }),
  defineShape({
    ...outlined,
    type: "left-arrow",
    snaps: "ends",
    turnedSnap: ({ cy, x1 }) => [x1, cy],
    defaults: { arrowPercentage: 0.4, sizePercentage: 0.5 },
    outline(box, values) {
      const { w, x0, x1 } = box;
      const head = x0 + w * values.arrowPercentage;
      return loop(...getArrow(box, values, { axis: "level", tail: x1, head, tip: x0 }));
    },
    // The head's handle still runs from left to right, as the base is measured from x0, but the
    // shaft's sits at the tail on the right.
    handles: ({ cy, x0, x1, y0 }) => [
      slideHead([x0, y0], [x1, y0]),
      slideShaft([x1, y0], [x1, cy]),
    ],
  }),
  defineShape({
    ...outlined,
    type: "up-arrow",
    snaps: "ends",
    turnedSnap: ({ cx, y1 }) => [cx, y1],
    defaults: { arrowPercentage: 0.4, sizePercentage: 0.5 },
    outline(box, values) {
      const { h, y0, y1 } = box;
      const head = y0 + h * values.arrowPercentage;
      return loop(...getArrow(box, values, { axis: "upright", tail: y1, head, tip: y0 }));
    },
    handles: ({ cx, x0, y0, y1 }) => [
      slideHead([x0, y0], [x0, y1]),
      slideShaft([x0, y1], [cx, y1]),
    ],
  }),
  defineShape({
    ...outlined,
    type: "down-arrow",
    snaps: "ends",
    turnedSnap: ({ cx, y0 }) => [cx, y0],
    defaults: { arrowPercentage: 0.6, sizePercentage: 0.5 },
    outline(box, values) {
      const { h, y0, y1 } = box;
      const head = y0 + h * values.arrowPercentage;
      return loop(...getArrow(box, values, { axis: "upright", tail: y0, head, tip: y1 }));
    },
    handles: ({ cx, x0, y0, y1 }) => [
      slideHead([x0, y0], [x0, y1]),
      slideShaft([x0, y0], [cx, y0]),
    ],
  }),
  defineShape({
    ...pointsRight,
    type: "notched-right-arrow",
    snaps: "ends",
    // The added corner comes last, between the two tail corners, so closing the loop cuts a notch
    // a quarter of the shorter side deep.
    outline: (box, values) => loop(...rightArrow(box, values), [box.x0 + box.short / 4, box.cy]),
  }),
  defineShape({
    ...pointsRight,
    type: "striped-right-arrow",
    snaps: "ends",
    combines: "never",
    outline(box, values) {
      const { cy, h, short, x0 } = box;
      // Repeats the formula of getArrow, and must change with it, or the stripes would no longer
      // line up with the shaft.
      const shaft = (h / 2) * (1 - values.sizePercentage);
      const [top, bottom] = [cy - shaft, cy + shaft];
      const stripes = short / 4;
      const stripe = (from: number, to: number) => {
        const [left, right] = [x0 + from * stripes, x0 + to * stripes];
        return loop([left, top], [right, top], [right, bottom], [left, bottom]);
      };
      // With a shorter side of 100 the stripes cover 0 to 5 and 10 to 20, and the arrow itself
      // begins at 25.
      return [loop(...rightArrow(box, values, x0 + stripes)), stripe(0, 0.2), stripe(0.4, 0.8)];
    },
  }),
  defineShape({
    ...longTip,
    type: "pentagon-arrow",
    snaps: "ends",
    outline({ cy, w, x0, x1, y0, y1 }, { arrowPercentage }) {
      const head = x1 - w * arrowPercentage;
      return loop([x0, y0], [head, y0], [x1, cy], [head, y1], [x0, y1]);
    },
  }),
  defineShape({
    ...longTip,
    type: "chevron-arrow",
    snaps: "ends",
    outline({ cy, w, x0, x1, y0, y1 }, { arrowPercentage }) {
      const tip = w * arrowPercentage;
      // The notch is as deep as the tip is long, which keeps both ends parallel. At a width of 100
      // and 0.4 the shoulders lie at 60 and the notch at 40.
      return loop([x0, y0], [x1 - tip, y0], [x1, cy], [x1 - tip, y1], [x0, y1], [x0 + tip, cy]);
    },
  }),

  defineShape({
    ...outlined,
    type: "left-right-arrow",
    defaults: { arrowPercentage: 0.5, sizePercentage: 0.5 },
    outline: (box, values) => loop(...doubleArrow(box, values, "level", [box.x0, box.x1])),
    handles({ cx, cy, w, x0, x1, y0 }, { arrowPercentage }) {
      // The base of the right head, where the shaft's edge begins; the handle sits there and moves
      // along with the head's length.
      const right = x1 - (w / 2) * arrowPercentage;
      return [slideHead([x0, y0], [cx, y0]), slideShaft([right, y0], [right, cy])];
    },
  }),
  defineShape({
    ...outlined,
    type: "up-down-arrow",
    defaults: { arrowPercentage: 0.5, sizePercentage: 0.5 },
    outline: (box, values) => loop(...doubleArrow(box, values, "upright", [box.y0, box.y1])),
    handles({ cx, cy, h, x0, y0, y1 }, { arrowPercentage }) {
      const bottom = y1 - (h / 2) * arrowPercentage;
      return [slideHead([x0, y0], [x0, cy]), slideShaft([x0, bottom], [cx, bottom])];
    },
  }),
  defineShape({
    type: "quad-arrow",
    defaults: { arrowPercentage: 0.4, arrowWidthPercentage: 0.4, sizePercentage: 0.15 },
    outline(box, values) {
      const { cx, cy, short, x0, x1, y0, y1 } = box;
      // The sizes are shares of half the shorter side. At 100 by 100 the unit is 50, which gives
      // heads 20 long, reaching 20 to each side, and shafts reaching 7.5.
      const { head, shaft, width } = getSizes(short / 2, values);
      // One arm clockwise, in steps away from the tip and from the middle line
      const arm: readonly Corner[] = [
        [head, -shaft],
        [head, -width],
        [0, 0],
        [head, width],
        [head, shaft],
      ];
      // The arms go top, right, bottom, left, with the inner corner after each. Distances count
      // from the nearest box edge, so in a box that isn't square the shafts stretch and the heads
      // keep their size. The flipped sideways step keeps the last two arms clockwise.
      return loop(
        ...arm.map(([away, aside]): Corner => [cx + aside, y0 + away]),
        [cx + shaft, cy - shaft],
        ...arm.map(([away, aside]): Corner => [x1 - away, cy + aside]),
        [cx + shaft, cy + shaft],
        ...arm.map(([away, aside]): Corner => [cx - aside, y1 - away]),
        [cx - shaft, cy + shaft],
        ...arm.map(([away, aside]): Corner => [x0 + away, cy - aside]),
        [cx - shaft, cy - shaft],
      );
    },
    handles: (box, values) => getCrossHandles(box, box.short / 2, values),
  }),
  defineShape({
    ...outlined,
    type: "left-top-right-arrow",
    snaps: "ends",
    defaults: { arrowPercentage: 0.3, arrowWidthPercentage: 0.4, sizePercentage: 0.15 },
    outline(box, values) {
      const { cx, h, w, x0, x1, y0, y1 } = box;
      // Three heads share the box: two lie across the width and one stands in the height, so the
      // unit is the smaller of half the width and the whole height.
      const { head, shaft, width } = getSizes(Math.min(w / 2, h), values);
      // Raised by half a head's width, so that the lower ears of the level heads touch the bottom
      // edge.
      const level = y1 - width;
      const [left, right, top] = [x0 + head, x1 - head, y0 + head];
      return loop(
        [x0, level],
        [left, level - width],
        [left, level - shaft],
        [cx - shaft, level - shaft],
        [cx - shaft, top],
        [cx - width, top],
        [cx, y0],
        [cx + width, top],
        [cx + shaft, top],
        [cx + shaft, level - shaft],
        [right, level - shaft],
        [right, level - width],
        [x1, level],
        [right, y1],
        [right, level + shaft],
        [left, level + shaft],
        [left, y1],
      );
    },
    handles: (box, values) => getCrossHandles(box, Math.min(box.w / 2, box.h), values),
  }),
  defineShape({
    type: "left-up-arrow",
    size: [50, 60],
    snaps: "ends",
    defaults: { arrowPercentage: 0.2, sizePercentage: 0.2, arrowWidthPercentage: 0.5 },
    outline(box, values) {
      const { short, x0, x1, y0, y1 } = box;
      const { head, shaft, width } = getSizes(short / 2, values);
      // Doubled, so that the head's length is a share of the whole shorter side although the unit
      // is half of it. At 50 by 60 that is 2 * 5 = 10.
      const [left, top] = [x0 + 2 * head, y0 + 2 * head];
      // The middle lines of the two arms, half a head's width from the right and bottom edges, so
      // that the outer ears stay on those edges.
      const [upright, level] = [x1 - width, y1 - width];
      return loop(
        [x0, level],
        [left, level - width],
        [left, level - shaft],
        [upright - shaft, level - shaft],
        [upright - shaft, top],
        [upright - width, top],
        [upright, y0],
        [x1, top],
        [upright + shaft, top],
        [upright + shaft, level + shaft],
        [left, level + shaft],
        [left, y1],
      );
    },
    handles({ short, x1, y0, y1 }, { arrowWidthPercentage, sizePercentage }) {
      const middle = (short / 2) * arrowWidthPercentage;
      // The left edge of the upright shaft. The handle slides up it from the level arm's middle
      // line and so rests on the inner corner where both shafts meet.
      const corner = x1 - middle - (short / 2) * sizePercentage;
      return [
        slideHead([x1, y0], [x1, y0 + short]),
        slideShaft([corner, y1 - middle], [corner, y1 - middle - short / 2]),
        slideWidth([x1, y0], [x1 - short, y0]),
      ];
    },
  }),
];

interface HeadShaftWidth extends HeadAndShaft {
  /**
   * Half the head's width as a share of the unit. Since the unit is often half a side, the full
   * width is this share of that side.
   */
  readonly arrowWidthPercentage: number;
}

/** The length of a head, and half the widths of shaft and head. */
const getSizes = (unit: number, values: HeadShaftWidth) => ({
  head: unit * values.arrowPercentage,
  shaft: unit * values.sizePercentage,
  width: unit * values.arrowWidthPercentage,
});

/** All at the head that points up. */
function getCrossHandles({ cx, x1, y0 }: BoxFrame, unit: number, values: HeadShaftWidth) {
  // The base of the head, so that the shaft's handle sits where the shaft leaves the head. It then
  // moves left from the middle line by half the shaft's thickness.
  const top = y0 + unit * values.arrowPercentage;
  return [
    slideHead([x1, y0], [x1, y0 + unit]),
    slideShaft([cx, top], [cx - unit, top]),
    slideWidth([cx, y0], [cx - unit, y0]),
  ];
}
