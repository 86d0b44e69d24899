/*
 * Builds the rows for bent, U-turn and curved arrows and for callouts, which are boxes with arrow
 * heads attached. An outline first turns the parameter values into lengths, limits them against
 * each other and the box, and then walks the corners in order. The handles repeat those limits in
 * shares, so that a handle sits on the drawn edge even where the stored value is larger. The
 * callouts share one set of size and handle helpers, and the two curved arrows share one drawing,
 * mirrored for the second.
 */
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { back, type Corner, ellipse, inner, loop, type ShapePart, trail } from "./outlinePen.ts";
import { defineShape, type ShapeRow, type SlidingHandle } from "./shapeRow.ts";

// Bent and curved arrows, and boxes that arrows come out of. Lengths are fractions of the box's
// shorter side, so a turned or stretched arrow keeps its thickness on both arms.

interface ArrowValues {
  /**
   * Length of the head, from its base to its tip.
   */
  readonly arrowPercentage: number;
  /**
   * Thickness of the shaft. The outlines cap it at the head's width, so the stored value can be
   * larger than what is drawn.
   */
  readonly sizePercentage: number;
  /**
   * Full width of the head, from one ear to the other.
   */
  readonly arrowWidthPercentage: number;
}

/** A parameter of the shorter side or another unit, as far as the box reaches. */
const slide = (
  parameter: string,
  from: Corner,
  to: Corner,
  more: Pick<SlidingHandle, "max" | "shown"> = {},
): SlidingHandle => ({ parameter, from, to, ...more });

/** Kept inside the box, which heads that are wider would leave. */
const clampedLoop = ({ x0, x1, y0, y1 }: BoxFrame, ...corners: readonly Corner[]): ShapePart =>
  loop(
    ...corners.map(([x, y]): Corner => {
      // A corner outside the box moves to the nearest edge rather than being dropped, so the
      // number and order of corners stay the same.
      const point = geometry.clampPoint({ x, y }, { x: x0, y: y0 }, { x: x1, y: y1 });
      return [point.x, point.y];
    }),
  );

export const bentArrows: readonly ShapeRow[] = [
  defineShape({
    type: "bend-arrow",
    snaps: "ends",
    defaults: {
      arrowPercentage: 0.5,
      arrowWidthPercentage: 0.5,
      sizePercentage: 0.3,
      bendRatio: 0.6,
    },
    // Starts at the foot on the bottom left, rises, bends right into the head and comes back along
    // the inside. In a box of 100 by 100 the defaults give a head of 50, a shaft of 30 and an
    // outer radius of 30.
    outline(box, values) {
      const { h, short, w, x0, x1, y0, y1 } = box;
      const head = Math.min(values.arrowPercentage * short, w);
      const width = Math.min(values.arrowWidthPercentage * short, h);
      const shaft = Math.min(values.sizePercentage * short, width);
      const top = y0 + (width - shaft) / 2;
      const [base, inside] = [x1 - head, x0 + shaft];
      // The outer curve has room down to the bottom of the box and across to the base of the head;
      // the smaller of the two is its largest radius.
      const reach = Math.min(h - (width - shaft) / 2, w - head);
      const outer = reach * values.bendRatio;
      // One shaft less than the outer radius gives both arcs the same centre and the bend an even
      // thickness. When the outer radius is no larger than the shaft, the inside becomes a sharp
      // corner.
      const bend = Math.max(0, outer - shaft);
      return loop(
        [x0, y1],
        geometry.getLeftTopArc({ x: x0 + outer, y: top + outer }, outer, outer),
        [base, top],
        [base, y0],
        [x1, y0 + width / 2],
        [base, y0 + width],
        [base, top + shaft],
        geometry.getLeftTopArcReverse({ x: inside + bend, y: top + shaft + bend }, bend, bend),
        [inside, y1],
      );
    },
    handles({ h, short, w, x0, x1, y0, y1 }, values) {
      const { arrowPercentage, arrowWidthPercentage, sizePercentage } = values;
      const shaft = Math.min(sizePercentage, arrowWidthPercentage);
      // The same reach as in the outline, but from values that aren't capped by the box. A head
      // longer than the box would make it negative and turn the handle's line round, hence the
      // zero.
      const reach = Math.max(
        0,
        Math.min(h - (short * (arrowWidthPercentage - shaft)) / 2, w - short * arrowPercentage),
      );
      return [
        slide("arrowPercentage", [x1, y0], [x1 - short, y0], { max: w / short }),
        slide("sizePercentage", [x0, y1], [x0 + short, y1], { shown: shaft }),
        slide("arrowWidthPercentage", [x1, y0], [x1, y0 + short], { max: h / short }),
        slide("bendRatio", [x0, y0], [x0 + reach, y0]),
      ];
    },
  }),
  defineShape({
    type: "bend-up-arrow",
    size: [50, 60],
    snaps: "ends",
    defaults: { arrowPercentage: 0.4, sizePercentage: 0.3, arrowWidthPercentage: 0.6 },
    // Runs along the bottom from the left and turns up near the right edge. At 50 by 60 the head
    // is 30 wide and 20 long and the shaft 15 thick, so the head's centre line lies 15 from the
    // right.
    outline(box, values) {
      const { short, x0, x1, y0, y1 } = box;
      const width = values.arrowWidthPercentage * short;
      const shaft = Math.min(values.sizePercentage * short, width);
      const [base, top] = [y0 + values.arrowPercentage * short, y1 - shaft];
      const middle = x1 - width / 2;
      return clampedLoop(
        box,
        [x0, top],
        [middle - shaft / 2, top],
        [middle - shaft / 2, base],
        [x1 - width, base],
        [middle, y0],
        [x1, base],
        [middle + shaft / 2, base],
        [middle + shaft / 2, y1],
        [x0, y1],
      );
    },
    handles({ h, short, w, x0, x1, y0, y1 }, { arrowWidthPercentage, sizePercentage }) {
      // The shaft is never drawn wider than the head, so its handle is shown at the smaller value.
      const shown = Math.min(sizePercentage, arrowWidthPercentage);
      return [
        slide("arrowPercentage", [x1, y0], [x1, y0 + short], { max: h / short }),
        slide("sizePercentage", [x0, y1], [x0, y1 - short], { max: h / short, shown }),
        slide("arrowWidthPercentage", [x1, y0], [x1 - short, y0], { max: w / short }),
      ];
    },
  }),
  defineShape({
    type: "u-turn-arrow",
    size: [60, 60],
    snaps: "ends",
    defaults: { arrowPercentage: 0.35, sizePercentage: 0.25, arrowWidthPercentage: 0.5 },
    // Rises on the left, passes over the top and comes down into a head on the right. At 60 by 60
    // the shaft is 15, the outer radius 26.25 and the inner 11.25, which leaves a gap of 22.5
    // between the arms.
    outline(box, values) {
      const { h, short, w, x0, x1, y0, y1 } = box;
      const width = values.arrowWidthPercentage * short;
      const shaft = Math.min(values.sizePercentage * short, width);
      const middle = x1 - width / 2;
      const [left, right] = [middle - shaft / 2, middle + shaft / 2];
      // A head longer than the box starts at the top edge, which also brings ry down to zero
      // instead of below it.
      const base = Math.max(y0, y1 - values.arrowPercentage * short);
      // Half an ellipse over both arms, lower where the head leaves no room
      const rx = (right - x0) / 2;
      const ry = Math.min(rx, base - y0, h);
      const [insideX, insideY] = [Math.max(0, rx - shaft), Math.max(0, ry - shaft)];
      const center = { x: x0 + rx, y: y0 + ry };
      // With a shaft as thick as the box is wide there is no gap between the arms, so the whole
      // box is filled.
      return w <= shaft
        ? loop([x0, y0], [x1, y0], [x1, y1], [x0, y1])
        : loop(
            [x0, y1],
            geometry.getLeftTopArc(center, rx, ry),
            geometry.getRightTopArc(center, rx, ry),
            [right, base],
            [x1, base],
            [middle, y1],
            [x1 - width, base],
            [left, base],
            back(geometry.getRightTopArc(center, insideX, insideY)),
            back(geometry.getLeftTopArc(center, insideX, insideY)),
            [x0 + shaft, y1],
          );
    },
    // Two arms lie side by side, which is why the shaft's handle stops at half the shorter side.
    handles({ short, x0, x1, y1 }, { arrowPercentage, arrowWidthPercentage, sizePercentage }) {
      const base = y1 - arrowPercentage * short;
      const shown = Math.min(sizePercentage, arrowWidthPercentage);
      return [
        slide("arrowPercentage", [x1, y1], [x1, y1 - short]),
        slide("sizePercentage", [x0, y1], [x0 + short, y1], { max: 0.5, shown }),
        slide("arrowWidthPercentage", [x1, base], [x1 - short, base]),
      ];
    },
  }),

  defineShape({
    ...getCurvedArrow(),
    type: "curve-left-arrow",
    outline: (box, values) => getCurvedParts(box, values),
    handles: (box) => getCurvedHandles(box, box.x1, box.x1 - box.short),
  }),
  defineShape({
    ...getCurvedArrow(),
    type: "curve-right-arrow",
    // The shared drawing has its head on the right; the flip around the box's middle puts it on
    // the left. The handles below start at x0 instead of x1 to match.
    outline: (box, values) => getCurvedParts(box, values).map((part) => mirror(part, box.cx)),
    handles: (box) => getCurvedHandles(box, box.x0, box.x0 + box.short),
  }),

  defineShape({
    type: "callout-right-arrow",
    size: [150, 60],
    snaps: "ends",
    defaults: getCalloutDefaults(),
    outline(box, values) {
      const { cy, w, x0, x1, y0, y1 } = box;
      const { head, shaft, width } = getCalloutSizes(box.short, values);
      // Leaves at least the head's length to the right of the callout. At 150 by 60 the defaults
      // give a head of 18 and a callout 75 wide, far below the limit of 132.
      const side = x0 + Math.min(values.calloutWidthPercentage * w, w - head);
      const base = x1 - head;
      return clampedLoop(
        box,
        [x0, y0],
        [side, y0],
        [side, cy - shaft],
        [base, cy - shaft],
        [base, cy - width],
        [x1, cy],
        [base, cy + width],
        [base, cy + shaft],
        [side, cy + shaft],
        [side, y1],
        [x0, y1],
      );
    },
    handles(box, values) {
      const { short, w, x0, x1, y1 } = box;
      const { head } = getCalloutSizes(short, values);
      // The same limit as for `side`, as a share of the width: 1 - 18 / 150 = 0.88 in the default
      // box.
      const shown = Math.min(values.calloutWidthPercentage, 1 - head / w);
      return [
        ...getCalloutHandles(box, short, w / short, values),
        slide("calloutWidthPercentage", [x0, y1], [x1, y1], { shown }),
      ];
    },
  }),
  defineShape({
    type: "callout-left-right-arrow",
    size: [110, 60],
    snaps: "ends",
    bounds: "outline",
    defaults: getCalloutDefaults(),
    outline(box, values) {
      const { cx, cy, w, x0, x1, y0, y1 } = box;
      // Each head has half the width to itself, so the unit and the longest head come from w / 2.
      // At 110 by 60 the unit is 55 and the head 16.5.
      const { head, shaft, width } = getCalloutSizes(Math.min(w / 2, box.h), values, w / 2);
      const half = Math.min((values.calloutWidthPercentage * w) / 2, w / 2 - head);
      return clampedLoop(
        box,
        [x0, cy],
        [x0 + head, cy - width],
        [x0 + head, cy - shaft],
        [cx - half, cy - shaft],
        [cx - half, y0],
        [cx + half, y0],
        [cx + half, cy - shaft],
        [x1 - head, cy - shaft],
        [x1 - head, cy - width],
        [x1, cy],
        [x1 - head, cy + width],
        [x1 - head, cy + shaft],
        [cx + half, cy + shaft],
        [cx + half, y1],
        [cx - half, y1],
        [cx - half, cy + shaft],
        [x0 + head, cy + shaft],
        [x0 + head, cy + width],
      );
    },
    handles(box, values) {
      const { cx, h, w, x1, y1 } = box;
      const unit = Math.min(w / 2, h);
      const { head } = getCalloutSizes(unit, values, w / 2);
      // The handle starts at the middle, where one unit spans w / 2, so the limit divides the head
      // by w / 2 too.
      const shown = Math.min(values.calloutWidthPercentage, 1 - head / (w / 2));
      return [
        ...getCalloutHandles(box, unit, w / 2 / unit, values),
        slide("calloutWidthPercentage", [cx, y1], [x1, y1], { shown }),
      ];
    },
  }),
  defineShape({
    type: "callout-quad-arrow",
    size: [80, 80],
    defaults: {
      arrowPercentage: 0.3,
      sizePercentage: 0.2,
      arrowWidthPercentage: 0.4,
      calloutWidthPercentage: 0.5,
    },
    outline(box, values) {
      const { cx, cy, h, w, x0, x1, y0, y1 } = box;
      const { head, shaft, width } = getCalloutSizes(box.short / 2, values);
      // Half the callout's width and, below, half its height. Both leave room for a head, and they
      // are worked out apart because the box needn't be square.
      const across = Math.min((values.calloutWidthPercentage * w) / 2, w / 2 - head);
      const down = Math.min((values.calloutWidthPercentage * h) / 2, h / 2 - head);
      // One side of the callout clockwise, in steps away from the tip and from the middle line
      const arm = (side: number): readonly Corner[] => [
        [side, -shaft],
        [head, -shaft],
        [head, -width],
        [0, 0],
        [head, width],
        [head, shaft],
        [side, shaft],
      ];
      // The distance from a tip to the callout differs between the upright and the level arms when
      // the box isn't square. At 80 by 80 both are 40 - 20 = 20.
      const [upright, level] = [arm(h / 2 - down), arm(w / 2 - across)];
      // Goes round clockwise by way of the top, right, bottom and left arms. The sideways step
      // changes sign for the bottom and left ones, which would otherwise be walked backwards and
      // cross themselves.
      return loop(
        [cx - across, cy - down],
        ...upright.map(([away, aside]): Corner => [cx + aside, y0 + away]),
        [cx + across, cy - down],
        ...level.map(([away, aside]): Corner => [x1 - away, cy + aside]),
        [cx + across, cy + down],
        ...upright.map(([away, aside]): Corner => [cx - aside, y1 - away]),
        [cx - across, cy + down],
        ...level.map(([away, aside]): Corner => [x0 + away, cy - aside]),
      );
    },
    handles(box, values) {
      const { cx, cy, h, short, w, x1 } = box;
      const { head } = getCalloutSizes(short / 2, values);
      const bottom = cy + Math.min((values.calloutWidthPercentage * h) / 2, h / 2 - head);
      const shown = Math.min(values.calloutWidthPercentage, 1 - head / (w / 2));
      return [
        ...getCalloutHandles(box, short / 2, 1, values),
        slide("calloutWidthPercentage", [cx, bottom], [x1, bottom], { shown }),
      ];
    },
  }),
];

// Callouts

interface CalloutValues extends ArrowValues {
  /**
   * A share of the box's own width, and in the four-way callout of its height as well, not of the
   * shorter side.
   */
  readonly calloutWidthPercentage: number;
}

/**
 * Must stay a hoisted function declaration, because the array above calls it while the module is
 * loading. A const arrow function here would throw.
 */
function getCalloutDefaults(): CalloutValues {
  return {
    arrowPercentage: 0.3,
    sizePercentage: 0.3,
    arrowWidthPercentage: 0.6,
    calloutWidthPercentage: 0.5,
  };
}

/** The length of a head, and half the widths of shaft and head. */
function getCalloutSizes(unit: number, values: ArrowValues, longest = Number.POSITIVE_INFINITY) {
  // Halved because the outlines step this far to either side of the middle line. For a unit of 60,
  // the defaults give a head of 18 and half widths of 9 for the shaft and 18 for the head.
  const width = (values.arrowWidthPercentage * unit) / 2;
  return {
    head: Math.min(values.arrowPercentage * unit, longest),
    shaft: Math.min((values.sizePercentage * unit) / 2, width),
    width,
  };
}

/** At the head that points right: its length, the shaft's thickness and its width. */
function getCalloutHandles(
  { cy, h, x1, y0 }: BoxFrame,
  unit: number,
  longest: number,
  values: ArrowValues,
): readonly SlidingHandle[] {
  const base = x1 - Math.min(values.arrowPercentage, longest) * unit;
  const shown = Math.min(values.sizePercentage, values.arrowWidthPercentage);
  // At this value half the unit times the share equals h / 2, so the handle reaches the top edge.
  const max = h / unit;
  return [
    slide("arrowPercentage", [x1, y0], [x1 - unit, y0], { max: longest }),
    slide("sizePercentage", [base, cy], [base, cy - unit / 2], { max, shown }),
    slide("arrowWidthPercentage", [x1, cy], [x1, cy - unit / 2], { max }),
  ];
}

// Curved arrows: a band that bends back, drawn in two halves so that the front hides the back

function getCurvedArrow() {
  // The opaque fill is what lets the front half cover the back one. Like the callout defaults,
  // this is called during loading and depends on hoisting.
  return {
    size: [50, 70],
    snaps: "ends",
    combines: "all",
    newStyle: { fillColor: [255, 255, 255, 1] },
    defaults: { arrowPercentage: 0.4, sizePercentage: 0.3, arrowWidthPercentage: 0.5 },
  } as const;
}

/** Around the left edge to a head that points right. */
function getCurvedParts(box: BoxFrame, values: ArrowValues): readonly ShapePart[] {
  const { short, w, x0, x1, y0, y1 } = box;
  const width = values.arrowWidthPercentage * short;
  const shaft = Math.min(values.sizePercentage * short, width);
  // The cap keeps the base inside the box, so the cut always meets the lower quarters and leaves
  // some band before the head.
  const base = x1 - Math.min(values.arrowPercentage, 0.9) * short;
  const tip = y1 - width / 2;
  const bottom = tip - shaft / 2;

  const [upperTop, , , upperBottom] = ellipse(x0, y0, x1 + w, bottom);
  const [lowerTop, , , lowerBottom] = ellipse(x0, y0 + shaft, x1 + w, bottom + shaft);
  // Reaches beyond the box above and below, so that the cut crosses both quarters wherever the
  // base lies.
  const cut = { p1: { x: base, y: y0 - short }, p2: { x: base, y: y1 + short } };
  // The quarter runs from the bottom to the left middle. Reversing it first makes the part that is
  // kept the one from the left edge to the head.
  const toHead = (quarter: CubicBezierData) =>
    geometry.splitBezierByLineGetFirstPart(back(quarter), cut);
  const [upper, lower] = [toHead(upperBottom), toHead(lowerBottom)];
  // What the head sticks out beyond the shaft on each side: (25 - 15) / 2 = 5 in the default box.
  const ear = (width - shaft) / 2;

  const front = trail(
    lower,
    [lower.p2.x, lower.p2.y + ear],
    [x1, tip],
    [upper.p2.x, upper.p2.y - ear],
    back(upper),
  );
  const fold = inner([x0, lowerTop.p1.y], [x0, upperTop.p1.y]);
  // The order counts: the back half comes first, so that the front is painted over it. The fold
  // line closes the front along the left edge.
  return [trail(upperTop, back(lowerTop)), { lines: [...front.lines, ...fold.lines] }];
}

const mirror = (part: ShapePart, axis: number): ShapePart => ({
  ...part,
  lines: part.lines.map((line) =>
    geometry.mapLinePoints(line, (point) => geometry.flipHorizontallyPoint(point, axis)),
  ),
});

/**
 * Only the head's length runs sideways, so `near` and `far` are all a mirrored arrow has to
 * change.
 */
const getCurvedHandles = ({ short, y0, y1 }: BoxFrame, near: number, far: number) => [
  slide("arrowPercentage", [near, y1], [far, y1]),
  slide("sizePercentage", [near, y0], [near, y0 + short]),
  slide("arrowWidthPercentage", [near, y1], [near, y1 - short]),
];
