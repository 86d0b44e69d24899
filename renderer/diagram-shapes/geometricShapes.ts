/*
 * Defines the basic geometric figures and the curves of functions, waves and spirals as table
 * rows. An outline function receives the box and the stored values and returns lines in page
 * coordinates; handles and snaps use the same box, so they have to follow the same formulas.
 * Polygons and stars share placeAround for their corners. Counts read from a document pass through
 * toCount before they decide how many pieces are made.
 */
import { geometry } from "../model/geometry/geometry.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { type Corner, ellipse, loop, trail } from "./outlinePen.ts";
import {
  CircleSettings,
  ExtremaSettings,
  FlipSettings,
  GridSettings,
  SidesSettings,
  SpikesSettings,
  TurnsSettings,
  WaveSettings,
} from "./shapePanels.tsx";
import { defineShape, type ShapeRow } from "./shapeRow.ts";

const sharpBox = ({ x0, x1, y0, y1 }: BoxFrame) => loop([x0, y0], [x1, y0], [x1, y1], [x0, y1]);

const rectangle = {
  outline(box: BoxFrame, _: object, { cornerRadius }: { readonly [key: string]: unknown }) {
    // The value may be missing or no number at all, which counts as 0, as does a negative radius.
    const radius = Math.max(0, Number(cornerRadius) || 0);
    // Each direction is limited on its own, so opposite arcs meet at most in the middle. A radius
    // of 30 in a box of 100 by 40 gives rx = 30 and ry = 20, and the corners turn elliptical.
    const [rx, ry] = [Math.min(radius, box.w / 2), Math.min(radius, box.h / 2)];
    const [left, right] = [box.x0 + rx, box.x1 - rx];
    const [top, bottom] = [box.y0 + ry, box.y1 - ry];
    return loop(
      geometry.getLeftTopArc({ x: left, y: top }, rx, ry),
      geometry.getRightTopArc({ x: right, y: top }, rx, ry),
      geometry.getRightBottomArc({ x: right, y: bottom }, rx, ry),
      geometry.getLeftBottomArc({ x: left, y: bottom }, rx, ry),
    );
  },
  // What lies beside a rounded rectangle still meets its corners.
  breakdown: sharpBox,
  // Nine points: corners, middles of the sides and the centre, taken from the box whatever the
  // corner radius is.
  snaps: ({ cx, cy, x0, x1, y0, y1 }: BoxFrame): readonly Corner[] =>
    [x0, cx, x1].flatMap((x) => [y0, cy, y1].map((y): Corner => [x, y])),
};

const regularPolygon = {
  bounds: "outline",
  hasGuides: true,
  defaults: { sides: 6 },
  // toCount rounds and limits the stored number: 0 or NaN becomes 6, a negative one 1, and 900
  // becomes 500.
  outline: (box: BoxFrame, { sides }: { readonly sides: number }) =>
    loop(...placeAround(box, toCount(sides, 6), 0)),
  panel: SidesSettings,
} as const;

/** A document may hold any number; a huge one would stop the page. */
const toCount = (stored: number, standard: number): number =>
  Math.max(1, Math.min(Math.round(stored) || standard, 500));

/** Corners at equal angles on the ellipse inside the box, clockwise; 0 begins at the right. */
function placeAround({ cx, cy, h, w }: BoxFrame, count: number, turn: number, size = 1) {
  return Array.from({ length: count }, (_, index): Corner => {
    // Page y grows downwards, so rising angles go clockwise. With a count of 4 and no turn, the
    // corners come at the right, bottom, left and top.
    const angle = (2 * Math.PI * index) / count + turn;
    return [cx + (size * w * Math.cos(angle)) / 2, cy + (size * h * Math.sin(angle)) / 2];
  });
}

export const geometricShapes: readonly ShapeRow[] = [
  defineShape({ ...rectangle, type: "rectangle" }),
  defineShape({
    ...rectangle,
    type: "square",
    size: [50, 50],
    offers: "sides",
    squareUntil: "rectangle",
  }),
  defineShape({
    type: "circle",
    size: [50, 50],
    offers: "sides",
    squareUntil: "ellipse",
    bounds: "outline",
    outline: ({ x0, x1, y0, y1 }) => loop(...ellipse(x0, y0, x1, y1)),
    panel: CircleSettings,
  }),
  defineShape({
    ...regularPolygon,
    type: "regular-polygon",
    size: [50, 50],
    offers: "sides",
    squareUntil: "regular-polygon-almost",
  }),
  defineShape({ ...regularPolygon, type: "regular-polygon-almost" }),
  defineShape({
    type: "parallelogram",
    bounds: "outline",
    defaults: { percentage: 30, right: false },
    outline({ w, x0, x1, y0, y1 }, { percentage, right }) {
      // Stored as 0 to 100, unlike the fractions of other shapes: 30 at a width of 200 shifts by
      // 60.
      const shift = (percentage / 100) * w;
      return right
        ? loop([x0, y0], [x1 - shift, y0], [x1, y1], [x0 + shift, y1])
        : loop([x0 + shift, y0], [x1, y0], [x1 - shift, y1], [x0, y1]);
    },
    handles({ x0, x1, y0 }, { right }) {
      // The handle has to sit on the slanted top corner. That corner is shift away from x0, or
      // from x1 when the shape leans the other way, so the direction of measuring turns round too.
      const [from, to] = right ? [x1, x0] : [x0, x1];
      return [{ parameter: "percentage", from: [from, y0], to: [to, y0], unit: 100 }];
    },
    panel: FlipSettings,
  }),
  defineShape({
    type: "star",
    hasGuides: true,
    defaults: { spikes: 5, innerPercentage: 0.5 },
    outline(box, { innerPercentage, spikes }) {
      const count = toCount(spikes, 5);
      // Tips start at the top because of the quarter turn back. Notches are half a step further
      // on, 36 degrees for five spikes, and lie closer to the centre by innerPercentage. Both
      // lists have the same length, so pairing them by index always finds a notch.
      const tips = placeAround(box, count, -Math.PI / 2);
      const notches = placeAround(box, count, Math.PI / count - Math.PI / 2, innerPercentage);
      return loop(...tips.flatMap((tip, index) => [tip, notches[index] as Corner]));
    },
    handles: ({ cx, cy, y0 }) => [{ parameter: "innerPercentage", from: [cx, cy], to: [cx, y0] }],
    panel: SpikesSettings,
  }),

  defineShape({
    type: "parabola",
    caption: "y=x²",
    combines: "never",
    bounds: "outline when turned",
    // The control point lies two heights down because a quadratic gets only halfway to it: the
    // middle is at y0 + h, exactly the bottom edge, where the third snap point is.
    outline: ({ cx, h, x0, x1, y0 }) =>
      trail(
        geometry.quadraticToCubic({
          p1: { x: x0, y: y0 },
          cp: { x: cx, y: y0 + 2 * h },
          p2: { x: x1, y: y0 },
        }),
      ),
    snaps: ({ cx, x0, x1, y0, y1 }) => [
      [x0, y0],
      [x1, y0],
      [cx, y1],
    ],
  }),
  defineShape({
    type: "polynomial",
    caption: "y=x³",
    combines: "never",
    bounds: "outline when turned",
    defaults: { curveDegree: 1 },
    // Controls at thirds of the width make x advance evenly. curveDegree moves them up and down in
    // opposite directions; at 0 they are level with their ends and the curve is a plain S.
    outline: ({ h, w, x0, x1, y0, y1 }, { curveDegree }) =>
      trail({
        p1: { x: x0, y: y1 },
        cp: { x: x0 + w / 3, y: y1 - 2 * curveDegree * h },
        cp2: { x: x0 + (2 * w) / 3, y: y0 + 2 * curveDegree * h },
        p2: { x: x1, y: y0 },
      }),
    snaps: ({ x0, x1, y0, y1 }) => [
      [x0, y1],
      [x1, y0],
    ],
    panel: ExtremaSettings,
  }),
  defineShape({
    type: "wave",
    combines: "never",
    bounds: "outline",
    defaults: { periods: 2 },
    outline({ cy, h, w, x0 }, { periods }) {
      // Two half waves make a period, so the count is always even and the wave ends in the same
      // phase as it began.
      const count = 2 * toCount(periods, 2);
      // A cubic with these handles differs from half a sine wave by less than a hundredth.
      const half = w / count;
      return trail(
        ...Array.from({ length: count }, (_, index) => {
          const x = x0 + index * half;
          // A cubic with both handles at one height reaches 3/4 of it, so 4/3 brings the crest
          // exactly to the edge of the box. Even pieces go up, since a smaller y is higher on the
          // page.
          const peak = cy + (index % 2 ? 1 : -1) * (h / 2) * (4 / 3);
          return {
            p1: { x, y: cy },
            cp: { x: x + half * 0.3642, y: peak },
            cp2: { x: x + half * 0.6358, y: peak },
            p2: { x: x + half, y: cy },
          };
        }),
      );
    },
    panel: WaveSettings,
  }),
  defineShape({
    type: "spiral",
    size: [70, 70],
    combines: "never",
    bounds: "outline",
    defaults: { turns: 3 },
    outline: (box, { turns }) => trail(...getSpiral(box, toCount(turns, 3))),
    snaps: ({ cx, cy, x1 }) => [
      [cx, cy],
      [x1, cy],
    ],
    panel: TurnsSettings,
  }),
  defineShape({
    type: "grid",
    size: [80, 80],
    defaults: { columns: 4, rows: 4 },
    outline(box, { columns, rows }) {
      const { h, w, x0, x1, y0, y1 } = box;
      // The lines are gathered into one part that is only stroked, apart from the frame. A width
      // of 80 with 4 columns gives lines at 20, 40 and 60; a single column gives none.
      const lines = [
        ...divide(x0, w, toCount(columns, 4)).map((x) => trail([x, y0], [x, y1])),
        ...divide(y0, h, toCount(rows, 4)).map((y) => trail([x0, y], [x1, y])),
      ].flatMap((line) => line.lines);
      return [sharpBox(box), { lines, paint: "stroke" }];
    },
    panel: GridSettings,
  }),
];

/** The places between the parts of a side. */
const divide = (start: number, length: number, count: number): readonly number[] =>
  Array.from({ length: count - 1 }, (_, index) => start + (length * (index + 1)) / count);

/** From the centre outwards to the right edge; each eighth of a turn is a curve. */
function getSpiral({ cx, cy, h, w }: BoxFrame, turns: number) {
  const step = Math.PI / 4;
  const end = 2 * Math.PI * turns;
  // Without along, this is the point at an angle; with it, the point shifted along the tangent.
  // Dividing by end makes the radius 1 at the last angle, which is a whole number of turns, so the
  // spiral stops at x1 and mid height.
  const at = (angle: number, along = 0) => {
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    // The radius grows with the angle. The handle is a third of the way that the curve heads for.
    const x = (angle * cos + along * (cos - angle * sin)) / end;
    const y = (angle * sin + along * (sin + angle * cos)) / end;
    return { x: cx + (x * w) / 2, y: cy + (y * h) / 2 };
  };
  return Array.from({ length: 8 * turns }, (_, index) => {
    const [from, to] = [index * step, (index + 1) * step];
    // Neighbouring pieces share the end point and the tangent there, which keeps the joints
    // smooth. The second handle points back, hence the minus. Three turns make 24 pieces.
    return { p1: at(from), cp: at(from, step / 3), cp2: at(to, -step / 3), p2: at(to) };
  });
}
