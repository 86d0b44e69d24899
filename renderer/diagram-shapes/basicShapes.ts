/*
 * Builds a table of simple shapes, from ellipses and polygons to solids and frames, as rows whose
 * functions turn a box and a few parameter values into outline parts. An outline scales its
 * parameters by a side of the box, and the handles give the straight line along which such a value
 * is dragged. Both must use the same scale and limit, or a handle drifts away from the edge it
 * moves. The coordinate y grows downwards, so y0 is the top edge. Rows hold functions, so a path
 * is worked out afresh for the box and values passed in.
 */
import { geometry } from "../model/geometry/geometry.ts";
import { toBox } from "./arcHandles.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { cloudOutline } from "./cloudOutline.ts";
import { ellipseArcBetweenAngles } from "./ellipseArcBetweenAngles.ts";
import { ellipse, inner, loop, type ShapePart, together, trail } from "./outlinePen.ts";
import { CircleSettings, QuarterTurnSettings } from "./shapePanels.tsx";
import { defineShape, type ShapeRow, type SlidingHandle } from "./shapeRow.ts";
import { standingCylinder } from "./standingCylinder.ts";

/**
 * The assertion keeps the literal type "outline" when this object is spread into a row; without it
 * the property would widen to string.
 */
const outlined = { bounds: "outline" } as const;

/**
 * The outlines destructure `percentage` by name, so this string can't change without changing them
 * too.
 */
const share = "percentage";
const oneShare = { defaults: { [share]: 0.5 } };

/** Along the top edge. */
const alongTop = (
  { x0, y0 }: BoxFrame,
  length: number,
  max?: number,
  parameter = share,
): SlidingHandle => ({ parameter, from: [x0, y0], to: [x0 + length, y0], max });

/** Down the left edge. */
const alongLeft = (
  { x0, y0 }: BoxFrame,
  length: number,
  max?: number,
  parameter = share,
): SlidingHandle => ({ parameter, from: [x0, y0], to: [x0, y0 + length], max });

/** How wide the upright bar is, and how deep the other begins or ends. */
const getBarHandles = (box: BoxFrame) => [
  alongTop(box, box.short, box.w / box.short, "widthPercentage"),
  alongLeft(box, box.short, box.h / box.short, "heightPercentage"),
];

/**
 * The can's functions read getLidHeight, a const set after this array. That works because they
 * read it when called; a call while the module is still loading would throw.
 */
export const basicShapes: readonly ShapeRow[] = [
  defineShape({
    ...outlined,
    type: "ellipse",
    outline: ({ x0, x1, y0, y1 }) => loop(...ellipse(x0, y0, x1, y1)),
    panel: CircleSettings,
  }),
  defineShape({
    ...outlined,
    ...oneShare,
    type: "doc-moon",
    size: [40, 70],
    snaps: "ends",
    // Goes up the left half of a wide ellipse and back down the left half of a narrower one with
    // the same centre. In a box 40 wide, 0.5 gives a depth of 20, so the moon is 20 thick at
    // mid-height.
    outline({ cy, h, w, x0, x1, y0, y1 }, { percentage }) {
      // Half ellipses around the right edge, so that both edges end in the horns.
      const depth = w * (1 - percentage);
      // The four quarters start at the left middle and run clockwise, so the first and the last
      // form the left half. Reaching to x1 + w puts the centre on the right edge.
      const [outerTop, , , outerBottom] = ellipse(x0, y0, x1 + w, y1);
      const [innerTop, , , innerBottom] = ellipse(x1 - depth, cy - h / 2, x1 + depth, cy + h / 2);
      return loop(
        outerBottom,
        outerTop,
        geometry.reverseBezierDirection(innerTop),
        geometry.reverseBezierDirection(innerBottom),
      );
    },
    // The handle's position equals x1 - depth, the point where the inner edge crosses the middle
    // line. The limit of 0.9 keeps the hollow a tenth of the width deep.
    handles: ({ cy, w, x0 }) => [{ parameter: share, from: [x0, cy], to: [x0 + w, cy], max: 0.9 }],
  }),
  defineShape({
    type: "doc-plaque",
    defaults: { cornerRadiusPercentage: 0.4 },
    outline({ short, x0, x1, y0, y1 }, { cornerRadiusPercentage }) {
      // Arcs of neighbouring corners may meet halfway along the shorter side but not cross: with a
      // side of 100, 0.4 gives a radius of 20, and 1 or more gives 50.
      const r = Math.min(1, cornerRadiusPercentage) * (short / 2);
      const reverse = geometry.reverseBezierDirection;
      return loop(
        reverse(geometry.getRightBottomArc({ x: x0, y: y0 }, r, r)),
        reverse(geometry.getLeftBottomArc({ x: x1, y: y0 }, r, r)),
        reverse(geometry.getLeftTopArc({ x: x1, y: y1 }, r, r)),
        reverse(geometry.getRightTopArc({ x: x0, y: y1 }, r, r)),
      );
    },
    handles: (box) => [alongTop(box, box.short / 2, 1, "cornerRadiusPercentage")],
  }),
  defineShape({
    ...outlined,
    type: "doc-right-angle",
    size: [70, 70],
    outline: ({ x0, x1, y0, y1 }) => trail([x0, y0], [x1, y0], [x1, y1]),
    // The drawn line is open and encloses no area, so combining gets a closed triangle with the
    // same corners.
    combines: ({ x0, x1, y0, y1 }) => loop([x0, y0], [x1, y0], [x1, y1]),
    snaps: ({ cx, cy, x0, x1, y0, y1 }) => [
      [x0, y0],
      [x1, y0],
      [x1, y1],
      [x0, y1],
      [cx, cy],
    ],
    panel: QuarterTurnSettings,
  }),
  defineShape({
    ...outlined,
    type: "doc-right-triangle",
    outline: ({ x0, x1, y0, y1 }) => loop([x0, y0], [x1, y1], [x0, y1]),
  }),
  defineShape({
    ...outlined,
    ...oneShare,
    type: "doc-triangle",
    // A share of 0 puts the apex above the left corner, 0.5 above the middle and 1 above the right
    // corner. The handle therefore spans the full width.
    outline: ({ w, x0, x1, y0, y1 }, { percentage }) =>
      loop([x0 + percentage * w, y0], [x1, y1], [x0, y1]),
    handles: (box) => [alongTop(box, box.w)],
  }),
  defineShape({
    type: "doc-trapezoid",
    defaults: { [share]: 0.6 },
    outline({ short, w, x0, x1, y0, y1 }, { percentage }) {
      // Stops where the two slanted sides meet. In a box 200 wide and 100 high, 0.6 insets the top
      // by 30 on both sides, and 2, the handle's limit there, by 100, which leaves a point.
      const inset = Math.min(w / 2, (percentage * short) / 2);
      return loop([x0, y1], [x0 + inset, y0], [x1 - inset, y0], [x1, y1]);
    },
    // In a wide box the top edge shrinks to a point only beyond half the height.
    handles: (box) => [alongTop(box, box.short / 2, box.w / box.short)],
  }),
  defineShape({
    ...outlined,
    type: "doc-smiley-face",
    size: [70, 70],
    defaults: { [share]: 1 },
    outline({ cx, h, w, x0, x1, y0, y1 }, { percentage }) {
      const bend = 0.05 * h;
      const middle = y0 + 0.75 * h;
      // At 1 the corners lie one bend above the middle and the control point three below it, which
      // makes a smile. At 0 the signs swap to a frown, and at 0.5 both terms cancel to a flat
      // line.
      const corners = middle + bend - 2 * bend * percentage;
      const mouth = geometry.quadraticToCubic({
        p1: { x: x0 + 0.25 * w, y: corners },
        cp: { x: cx, y: middle - 3 * bend + 6 * bend * percentage },
        p2: { x: x1 - 0.25 * w, y: corners },
      });
      const eye = (x: number): ShapePart => {
        const y = y0 + 0.33 * h;
        return loop(...ellipse(x - 0.05 * w, y - bend, x + 0.05 * w, y + bend));
      };
      return [
        loop(...ellipse(x0, y0, x1, y1)),
        eye(x0 + 0.33 * w),
        eye(x1 - 0.33 * w),
        inner(mouth),
      ];
    },
    // Follows the lowest or highest point of the mouth. A quadratic curve passes halfway between
    // its control point and the level of its ends, so at 1 it is (3 - 1) / 2 = 1 bend below the
    // middle.
    handles({ cx, h, y0 }) {
      const middle = y0 + 0.75 * h;
      return [{ parameter: share, from: [cx, middle - 0.05 * h], to: [cx, middle + 0.05 * h] }];
    },
    snaps: () => [],
  }),
  defineShape({
    ...outlined,
    ...oneShare,
    type: "doc-tear-drop",
    size: [60, 60],
    snaps: "ends",
    outline(box, { percentage }) {
      const { cx, cy, h, w, x1, y0 } = box;
      const [right, up] = [percentage * w, percentage * h];
      // At 0.5 the tip lies exactly in the top right corner; larger shares push it out of the box
      // and smaller ones pull it towards the centre.
      const tip = { x: cx + right, y: cy - up };
      // The arc covers three quarters of the ellipse, from the right middle clockwise to the top.
      // The two curves then fill the last quarter by way of the tip, so the order matters for a
      // closed path.
      return loop(
        ...ellipseArcBetweenAngles(toBox(box), 0, 270),
        geometry.quadraticToCubic({
          p1: { x: cx, y: y0 },
          cp: { x: cx + Math.min(w / 2, right), y: y0 },
          p2: tip,
        }),
        geometry.quadraticToCubic({
          p1: tip,
          cp: { x: x1, y: cy - Math.min(h / 2, up) },
          p2: { x: x1, y: cy },
        }),
      );
    },
    handles: ({ cx, w, y0 }) => [{ parameter: share, from: [cx, y0], to: [cx + w, y0] }],
  }),

  defineShape({
    type: "doc-can",
    size: [60, 70],
    defaults: { yDiameterPercentage: 0.3 },
    snaps: "ends",
    // The drawn lines and the silhouette must use the same lid height, or a combined can would
    // differ from the one on screen.
    outline: (box, parameters) => standingCylinder(box, getLidHeight(box, parameters)).drawn,
    combines: (box, parameters) => standingCylinder(box, getLidHeight(box, parameters)).silhouette,
    handles: ({ cx, h, short, y0 }) => [
      {
        parameter: "yDiameterPercentage",
        from: [cx, y0],
        to: [cx, y0 + short],
        max: h / 2 / short,
      },
    ],
  }),
  defineShape({
    type: "doc-cube",
    size: [60, 70],
    defaults: { [share]: 0.3 },
    snaps: "ends",
    outline({ short, x0, x1, y0, y1 }, { percentage }) {
      // Leaves the front face at least one unit wide and high. A box of 60 by 70 with 0.3 gets a
      // depth of 18.
      const depth = Math.min(short - 1, percentage * short);
      const [right, top] = [x1 - depth, y0 + depth];
      return [
        loop([x0, top], [x0 + depth, y0], [x1, y0], [x1, y1 - depth], [right, y1], [x0, y1]),
        inner([x1, y0], [right, top], [x0, top]),
        inner([right, top], [right, y1]),
      ];
    },
    handles: (box) => [alongLeft(box, box.short)],
  }),
  defineShape({
    type: "doc-bevel",
    defaults: { [share]: 0.3 },
    outline({ short, x0, x1, y0, y1 }, { percentage }) {
      // At 1 the inner rectangle shrinks to a line, or to a point in a square; beyond that its
      // sides would change places.
      const edge = Math.min(1, percentage) * (short / 2);
      const [left, right, top, bottom] = [x0 + edge, x1 - edge, y0 + edge, y1 - edge];
      return [
        loop([x0, y0], [x1, y0], [x1, y1], [x0, y1]),
        inner([left, top], [right, top], [right, bottom], [left, bottom], [left, top]),
        inner([x0, y0], [left, top]),
        inner([x1, y0], [right, top]),
        inner([x1, y1], [right, bottom]),
        inner([x0, y1], [left, bottom]),
      ];
    },
    handles: (box) => [alongTop(box, box.short / 2)],
  }),
  defineShape({
    ...outlined,
    type: "doc-cloud",
    size: [80, 60],
    outline: cloudOutline,
    snaps: () => [],
  }),

  defineShape({
    type: "doc-cross",
    size: [70, 70],
    defaults: { [share]: 0.6 },
    outline({ short, x0, x1, y0, y1 }, { percentage }) {
      // The same cut is taken from all four corners, so the bars differ in a box that isn't
      // square: at 0.6, 70 by 140 gives a cut of 21, an upright bar 28 wide and a level one 98
      // thick.
      const cut = Math.min(1, percentage) * (short / 2);
      const [left, right, top, bottom] = [x0 + cut, x1 - cut, y0 + cut, y1 - cut];
      return loop(
        [left, y0],
        [right, y0],
        [right, top],
        [x1, top],
        [x1, bottom],
        [right, bottom],
        [right, y1],
        [left, y1],
        [left, bottom],
        [x0, bottom],
        [x0, top],
        [left, top],
      );
    },
    handles: (box) => [alongTop(box, box.short / 2)],
  }),
  defineShape({
    ...outlined,
    ...oneShare,
    type: "doc-diagonal-stripe",
    size: [70, 70],
    // At 0 this is the whole triangle above the diagonal, and at 1 both edges fall together on the
    // diagonal.
    outline: ({ h, w, x0, x1, y0, y1 }, { percentage }) =>
      loop([x0 + percentage * w, y0], [x1, y0], [x0, y1], [x0, y0 + percentage * h]),
    handles: (box) => [alongTop(box, box.w)],
  }),
  defineShape({
    ...outlined,
    type: "doc-diamond",
    size: [70, 70],
    outline: ({ cx, cy, x0, x1, y0, y1 }) => loop([cx, y0], [x1, cy], [cx, y1], [x0, cy]),
  }),
  defineShape({
    ...outlined,
    type: "doc-donut",
    size: [60, 60],
    defaults: { [share]: 0.6 },
    outline({ short, x0, x1, y0, y1 }, { percentage }) {
      const d = Math.min(1, percentage) * (short / 2);
      // Both ellipses run the same way round, so the hole stays empty only through the even-odd
      // rule.
      return {
        ...together(
          loop(...ellipse(x0 + d, y0 + d, x1 - d, y1 - d)),
          loop(...ellipse(x0, y0, x1, y1)),
        ),
        fillRule: "evenodd",
      };
    },
    handles: ({ cy, short, x0 }) => [
      { parameter: share, from: [x0, cy], to: [x0 + short / 2, cy] },
    ],
  }),
  defineShape({
    type: "doc-folded-corner",
    size: [50, 70],
    defaults: { cornerPercentage: 0.6 },
    outline({ short, x0, x1, y0, y1 }, { cornerPercentage }) {
      const fold = Math.min(1, cornerPercentage) * (short / 2);
      const [right, bottom] = [x1 - fold, y1 - fold];
      // The loop closes along the diagonal of the fold. The flap's point lies 0.8 of the fold from
      // both edges, past the diagonal's middle at 0.5, so the flap shows on the sheet.
      return [
        loop([right, y1], [x0, y1], [x0, y0], [x1, y0], [x1, bottom]),
        inner([x1, bottom], [x1 - 0.8 * fold, y1 - 0.8 * fold], [right, y1]),
      ];
    },
    handles: ({ short, x1, y1 }) => [
      { parameter: "cornerPercentage", from: [x1, y1], to: [x1 - short / 2, y1] },
    ],
  }),
  defineShape({
    ...outlined,
    type: "doc-frame",
    defaults: { [share]: 0.3 },
    outline({ short, x0, x1, y0, y1 }, { percentage }) {
      const border = Math.min(1, percentage) * (short / 2);
      const [left, right, top, bottom] = [x0 + border, x1 - border, y0 + border, y1 - border];
      // The opening runs the other way round, which keeps it empty.
      return together(
        loop([x0, y0], [x1, y0], [x1, y1], [x0, y1]),
        loop([right, top], [left, top], [left, bottom], [right, bottom]),
      );
    },
    handles: (box) => [alongTop(box, box.short / 2)],
  }),
  defineShape({
    ...outlined,
    type: "doc-half-frame",
    size: [70, 70],
    defaults: { widthPercentage: 0.3, heightPercentage: 0.3 },
    outline({ h, short, w, x0, x1, y0, y1 }, { heightPercentage, widthPercentage }) {
      const left = Math.min(w, widthPercentage * short);
      const slope = h / w;
      // The bars end on the diagonal from top right to bottom left. The last limit keeps their
      // inner corner from crossing it: at 70 by 70 with a left bar of 21, the top bar may be at
      // most 49 deep.
      const top = Math.min(h, heightPercentage * short, h - left * slope);
      return loop(
        [x0, y0],
        [x1, y0],
        [x1 - top / slope, y0 + top],
        [x0 + left, y0 + top],
        [x0 + left, y1 - left * slope],
        [x0, y1],
      );
    },
    handles: getBarHandles,
  }),
  defineShape({
    ...outlined,
    type: "doc-l-shape",
    size: [70, 70],
    defaults: { widthPercentage: 0.3, heightPercentage: 0.3 },
    snaps: "ends",
    outline({ h, short, w, x0, x1, y0, y1 }, { heightPercentage, widthPercentage }) {
      const right = x0 + Math.min(w, widthPercentage * short);
      // Measured from the top edge down to where the foot begins, so a larger value makes the foot
      // thinner: 0.3 at 70 by 70 starts it at 21 and leaves 49.
      const top = y0 + Math.min(h, heightPercentage * short);
      return loop([x0, y0], [right, y0], [right, top], [x1, top], [x1, y1], [x0, y1]);
    },
    handles: getBarHandles,
  }),
];

/**
 * Half the height is the most a lid may take; the handle's limit of h / 2 / short is the same
 * bound in shares. At 60 by 70, 0.3 gives 18 and the limit is 35.
 */
const getLidHeight = (
  { h, short }: BoxFrame,
  { yDiameterPercentage }: { readonly yDiameterPercentage: number },
): number => Math.min(h / 2, yDiameterPercentage * short);
