/*
 * Builds the table of flowchart symbols: an entry joins a type name, and where needed a size or
 * defaults, to functions that compute the contour from the box. Straight-sided symbols loop
 * through corner points. Rounded ones pick quarter curves out of ellipse, which come in the order
 * left to top, top to right, right to bottom, bottom to left. Some entries add inner lines, snap
 * points of their own or a plainer contour for combining. No state is kept, so a contour depends
 * on nothing but the box and the stored values.
 */
import { geometry } from "../model/geometry/geometry.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { back, ellipse, inner, loop, together, trail } from "./outlinePen.ts";
import { roundedRectangle } from "./roundedRectangles.ts";
import { defineShape, type ShapeRow } from "./shapeRow.ts";
import { standingCylinder } from "./standingCylinder.ts";

// The symbols of flowcharts. None has handles; the slant of some can be stored all the same.

const outlined = { bounds: "outline" } as const;
/**
 * The default share of 3/8 is halved in getSlant, so an untouched symbol slants by 3/16 of its
 * width or height.
 */
const slanted = { ...outlined, defaults: { percentage: 3 / 8 } };

/**
 * Gives the slant in both directions; a symbol takes the one it needs. The share is capped at 1
 * and then halved, so dx reaches at most half the width and two opposite slants can meet in the
 * middle but never cross. With the default 3/8 and a width of 80, dx is 80 * 0.1875 = 15.
 */
const getSlant = ({ h, w }: BoxFrame, { percentage }: { readonly percentage: number }) => {
  const share = Math.min(1, percentage) / 2;
  return { dx: w * share, dy: h * share };
};

const rectangle = ({ x0, y0, x1, y1 }: BoxFrame) => loop([x0, y0], [x1, y0], [x1, y1], [x0, y1]);
/**
 * Corners lie at the middle of the four sides, so the level line of flow-sort, from x0 to x1 at
 * cy, ends exactly in two of them.
 */
const diamond = ({ cx, cy, x0, y0, x1, y1 }: BoxFrame) =>
  loop([cx, y0], [x1, cy], [cx, y1], [x0, cy]);
const oval = ({ x0, y0, x1, y1 }: BoxFrame) => loop(...ellipse(x0, y0, x1, y1));

export const flowchartShapes: readonly ShapeRow[] = [
  defineShape({ ...outlined, type: "flow-process", size: [80, 70], outline: rectangle }),
  defineShape({ ...outlined, type: "flow-decision", outline: diamond }),
  defineShape({
    ...slanted,
    type: "flow-data",
    outline(box, values) {
      const { x0, x1, y0, y1 } = box;
      const { dx } = getSlant(box, values);
      // The top starts dx further right and the bottom ends dx further left, which keeps the two
      // slanted sides parallel.
      return loop([x0 + dx, y0], [x1, y0], [x1 - dx, y1], [x0, y1]);
    },
  }),
  defineShape({
    ...slanted,
    type: "flow-card",
    outline(box, values) {
      const { x0, x1, y0, y1 } = box;
      const { dx, dy } = getSlant(box, values);
      // Cuts off the left top corner alone. Using dx and dy together makes the cut follow the
      // proportions of the box.
      return loop([x0, y1], [x0, y0 + dy], [x0 + dx, y0], [x1, y0], [x1, y1]);
    },
  }),
  defineShape({
    ...slanted,
    type: "flow-manual-input",
    outline(box, values) {
      const { x0, x1, y0, y1 } = box;
      // Lowers the left end of the top edge only; at a height of 70 and the default share that is
      // 13.125.
      return loop([x0, y0 + getSlant(box, values).dy], [x1, y0], [x1, y1], [x0, y1]);
    },
  }),
  defineShape({
    ...slanted,
    type: "flow-manual-operation",
    outline(box, values) {
      const { x0, x1, y0, y1 } = box;
      const { dx } = getSlant(box, values);
      // The bottom edge shrinks by dx at both ends. At the full share both ends fall on the
      // centre, and the shape becomes a triangle.
      return loop([x0 + dx, y1], [x0, y0], [x1, y0], [x1 - dx, y1]);
    },
  }),
  defineShape({
    ...slanted,
    type: "flow-off-page-connector",
    outline(box, values) {
      const { cx, x0, x1, y0, y1 } = box;
      const { dy } = getSlant(box, values);
      // The sides stop dy above the bottom so that the point at cx still ends on the lower edge of
      // the box.
      return loop([x0, y0], [x1, y0], [x1, y1 - dy], [cx, y1], [x0, y1 - dy]);
    },
  }),
  defineShape({
    ...slanted,
    type: "flow-preparation",
    outline(box, values) {
      const { cy, x0, x1, y0, y1 } = box;
      const { dx } = getSlant(box, values);
      // Six corners, of which the left and right ones lie at mid height. At the full share the
      // upper two coincide, as do the lower two, and a diamond remains.
      return loop([x0, cy], [x0 + dx, y0], [x1 - dx, y0], [x1, cy], [x1 - dx, y1], [x0 + dx, y1]);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-extract",
    outline: ({ cx, x0, x1, y0, y1 }) => loop([cx, y0], [x1, y1], [x0, y1]),
  }),
  defineShape({
    ...outlined,
    type: "flow-merge",
    outline: ({ cx, x0, x1, y0, y1 }) => loop([x0, y0], [x1, y0], [cx, y1]),
  }),
  defineShape({
    ...outlined,
    type: "flow-collate",
    // The corners are visited in zigzag order on purpose: the two slanted sides then cross in the
    // centre and form an hourglass. Going round the box would give a plain rectangle.
    outline: ({ x0, x1, y0, y1 }) => loop([x0, y0], [x1, y0], [x0, y1], [x1, y1]),
  }),
  defineShape({
    ...outlined,
    type: "flow-internal-storage",
    size: [60, 70],
    outline(box) {
      const { h, w, x0, x1, y0, y1 } = box;
      // The lines keep an eighth of each side as their distance, so they move with the box: 7.5
      // and 8.75 for the 60 by 70 given as size.
      const [left, top] = [x0 + w / 8, y0 + h / 8];
      return [rectangle(box), inner([left, y0], [left, y1]), inner([x0, top], [x1, top])];
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-predefined-process",
    size: [60, 70],
    outline(box) {
      const { w, x0, x1, y0, y1 } = box;
      const [left, right] = [x0 + w / 8, x1 - w / 8];
      return [rectangle(box), inner([left, y0], [left, y1]), inner([right, y0], [right, y1])];
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-sort",
    size: [70, 70],
    combines: "all",
    outline: (box) => [diamond(box), inner([box.x0, box.cy], [box.x1, box.cy])],
  }),

  defineShape({ ...outlined, type: "flow-connector", size: [70, 70], outline: oval }),
  defineShape({
    ...outlined,
    type: "flow-delay",
    size: [70, 70],
    outline({ x0, x1, y0, y1 }) {
      // Only the right half of an ellipse as large as the box is used. Its curves start at the top
      // centre and end at the bottom centre, so the loop fills the left half with straight edges.
      const [, topRight, bottomRight] = ellipse(x0, y0, x1, y1);
      return loop([x0, y0], topRight, bottomRight, [x0, y1]);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-display",
    size: [70, 70],
    outline({ cy, w, x0, x1, y0, y1 }) {
      // One depth serves both ends: the point on the left and the half ellipse on the right each
      // take 0.17 of the width. The ellipse is therefore 2 * tip wide, of which only the right
      // half is drawn.
      const tip = 0.17 * w;
      const [, topRight, bottomRight] = ellipse(x1 - 2 * tip, y0, x1, y1);
      return loop([x0 + tip, y0], topRight, bottomRight, [x0 + tip, y1], [x0, cy]);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-terminator",
    outline({ w, x0, x1, y0, y1 }) {
      // This is the width of a whole end ellipse, and half of it shows. At a width of 100 the
      // ellipses are 32 wide, the caps take 16 each and 68 is left for the straight edges.
      const end = 0.32 * w;
      const [leftTop, , , leftBottom] = ellipse(x0, y0, x0 + end, y1);
      const [, rightTop, rightBottom] = ellipse(x1 - end, y0, x1, y1);
      return loop([x0 + end / 2, y0], rightTop, rightBottom, leftBottom, leftTop);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-stored-data",
    outline({ w, x0, x1, y0, y1 }) {
      const depth = 0.16 * w;
      const [leftTop, , , leftBottom] = ellipse(x0, y0, x0 + 2 * depth, y1);
      // This ellipse is centred on the right edge, so half of it lies outside the box. Its left
      // half, run backwards from top to bottom, hollows the right side by the same depth as the
      // left side bulges.
      const [rightTop, , , rightBottom] = ellipse(x1 - depth, y0, x1 + depth, y1);
      return loop([x0 + depth, y0], back(rightTop), back(rightBottom), leftBottom, leftTop);
    },
  }),
  defineShape({
    type: "flow-alternative-process",
    outline(box) {
      // All four corners get the same radius; a box.short of 40 gives 0.35 * 20 = 7.
      const size = 0.35 * (box.short / 2);
      return roundedRectangle(box, [size, size, size, size]);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-document",
    outline: ({ x0, x1, y0, y1 }) => page(x0, y0, x1, y1),
  }),
  defineShape({
    ...outlined,
    type: "flow-multidocument",
    size: [40, 170],
    newStyle: { fillColor: [255, 255, 255, 1] },
    combines: "all",
    outline({ h, w, x0, x1, y0, y1 }) {
      const [right, down] = [0.1 * w, 0.1 * h];
      // The pages go from back to front, because a later one has to cover the earlier ones. Each
      // is 0.8 of the box in width and height and is shifted by a tenth from the next.
      return [
        page(x0 + 2 * right, y0, x1, y1 - 2 * down),
        page(x0 + right, y0 + down, x1 - right, y1 - down),
        page(x0, y0 + 2 * down, x1 - 2 * right, y1),
      ];
    },
    // What the front page covers attracts nothing.
    snaps({ h, w, x0, x1, y0, y1 }) {
      const [right, down] = [0.1 * w, 0.1 * h];
      // Must agree with page(): a sheet is 0.8 * h high and its right edge ends 0.175 of that
      // above its bottom, which is 0.14 * h. The left edge ends at 0.4 of this distance. A change
      // to the wave there has to be repeated here, or the snap points leave the corners.
      const wave = 0.14 * h;
      return [
        [x1 - 2 * right, y0 + 2 * down],
        [x1 - 2 * right, y1 - wave],
        [x0, y1 - 0.4 * wave],
        [x0, y0 + 2 * down],
        [x0 + 2 * right, y0],
        [x0 + right, y0 + down],
        [x1, y0],
        [x1, y1 - 2 * down - wave],
        [x1 - right, y1 - down - wave],
      ];
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-punched-tape",
    outline({ cx, h, x0, x1, y0, y1 }) {
      const wave = 0.2 * h;
      // The top edge dips through the lower half of the left ellipse and rises through the upper
      // half of the right one. The curves come in clockwise order, so the dip, drawn from left to
      // right, has to be reversed. On the way back along the bottom it is the rise that needs
      // reversing. Both edges wave alike, which keeps the height of the tape constant.
      const [, , topDip, topDipStart] = ellipse(x0, y0, cx, y0 + wave);
      const [topRise, topRiseEnd] = ellipse(cx, y0, x1, y0 + wave);
      const [bottomRiseEnd, bottomRise] = ellipse(cx, y1 - wave, x1, y1);
      const [, , bottomDip, bottomDipEnd] = ellipse(x0, y1 - wave, cx, y1);
      return loop(
        back(topDipStart),
        back(topDip),
        topRise,
        topRiseEnd,
        back(bottomRise),
        back(bottomRiseEnd),
        bottomDip,
        bottomDipEnd,
      );
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-direct-access-storage",
    size: [70, 60],
    snaps: "ends",
    outline(box) {
      const { left, middle, right } = getLyingEnds(box);
      // An open line runs from the right end's bottom centre round the left end to its top centre,
      // and the whole right ellipse is added to it. Drawing both as one closed run would lose the
      // near half of that ellipse.
      return together(
        trail([middle, box.y1], left[3], left[0], [middle, box.y0]),
        loop(right[2], right[3], right[0], right[1]),
      );
    },
    combines(box) {
      const { left, middle, right } = getLyingEnds(box);
      // For combining, only the outer contour counts, so the left half of the right ellipse is
      // left out and the run closes by itself.
      return loop([middle, box.y1], left[3], left[0], right[1], right[2]);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-magnetic-disk",
    size: [60, 70],
    snaps: "ends",
    outline: (box) => standingCylinder(box, 0.35 * box.h).drawn,
    combines: (box) => standingCylinder(box, 0.35 * box.h).silhouette,
  }),
  defineShape({
    ...outlined,
    type: "flow-sequential-access-storage",
    size: [70, 70],
    snaps: "ends",
    outline({ cx, h, x0, x1, y0, y1 }) {
      const [leftTop, topRight, rightBottom, bottomLeft] = ellipse(x0, y0, x1, y1);
      const y = y1 - 0.15 * h;
      const cut = { p1: { x: x0, y }, p2: { x: x1, y } };
      // The curve runs from the right edge down to the bottom. Its first part ends where it meets
      // the level line at y, and from there the foot goes out to x1, down to the corner and back
      // to the bottom centre. At a height of 70 the foot is 10.5 high.
      const side = geometry.splitBezierByLineGetFirstPart(rightBottom, cut);
      return loop(leftTop, topRight, side, [x1, y], [x1, y1], [cx, y1], bottomLeft);
    },
  }),
  defineShape({
    ...outlined,
    type: "flow-or",
    size: [70, 70],
    outline(box) {
      const { cx, cy, x0, x1, y0, y1 } = box;
      return [oval(box), inner([x0, cy], [x1, cy]), inner([cx, y0], [cx, y1])];
    },
    snaps: getOvalSnaps,
  }),
  defineShape({
    ...outlined,
    type: "flow-summing-junction",
    size: [70, 70],
    outline(box) {
      const { cx, cy, h, w } = box;
      // The diagonals meet the ellipse at the same fraction of each half side.
      const [right, down] = [(w / 2) * Math.SQRT1_2, (h / 2) * Math.SQRT1_2];
      return [
        oval(box),
        inner([cx - right, cy - down], [cx + right, cy + down]),
        inner([cx + right, cy - down], [cx - right, cy + down]),
      ];
    },
    snaps: getOvalSnaps,
  }),
];

/**
 * The four outermost points and the centre, where the inner lines cross. It has to stay a function
 * declaration: the table above reads it while the module loads, when a const further down would
 * not be set yet.
 */
function getOvalSnaps({ cx, cy, x0, x1, y0, y1 }: BoxFrame) {
  return [
    [cx, y0],
    [x1, cy],
    [cx, y1],
    [x0, cy],
    [cx, cy],
  ] as const;
}

/** Of a cylinder that lies on its side; its right end is seen whole. */
function getLyingEnds({ w, x0, x1, y0, y1 }: BoxFrame) {
  // The full width of an end ellipse, half of which reaches beyond the straight edges. At a width
  // of 70 it is 24.5, and middle, the centre of the right ellipse, lies 12.25 before x1.
  const depth = 0.35 * w;
  return {
    left: ellipse(x0, y0, x0 + depth, y1),
    right: ellipse(x1 - depth, y0, x1, y1),
    middle: x1 - depth / 2,
  };
}

/** A sheet of paper with a wavy bottom edge. */
function page(x0: number, y0: number, x1: number, y1: number) {
  const width = x1 - x0;
  const right = 0.175 * (y1 - y0);
  const left = 0.4 * right;
  // The lower edge is one cubic from right to left. At a height of 100 it starts 17.5 above the
  // bottom and ends 7 above it. The second control point lies 12.25 below the box to pull the wave
  // down, yet the curve itself stays about half a unit inside.
  return loop([x0, y0], [x1, y0], {
    p1: { x: x1, y: y1 - right },
    cp: { x: x0 + width * (3 / 8), y: y1 - right },
    cp2: { x: x0 + width / 2, y: y1 + right / 2 + left / 2 },
    p2: { x: x0, y: y1 - left },
  });
}
