/*
 * Describes six standalone arrow tips as rows of data. Each outline is computed from the frame of
 * the box and points to its right edge or is symmetric, and some take a parameter that a settings
 * panel edits.
 */
import { geometry } from "../model/geometry/geometry.ts";
import { ellipse, inner, loop, together, trail } from "./outlinePen.ts";
import { HeadDistanceSettings, NotchSettings } from "./shapePanels.tsx";
import { defineShape, type ShapeRow } from "./shapeRow.ts";

const head = {
  size: [30, 30],
  combines: "never",
  bounds: "outline",
  // An empty list, so these shapes offer no snap points of their own.
  snaps: () => [],
} as const;

/** Tips of arrows that stand by themselves, and the arc. */
export const arrowHeadShapes: readonly ShapeRow[] = [
  defineShape({
    ...head,
    type: "arrow-head-1",
    outline: ({ cy, x0, x1, y0, y1 }) => trail([x0, y0], [x1, cy], [x0, y1]),
  }),
  defineShape({
    ...head,
    type: "arrow-head-2",
    defaults: { distance: 4 },
    outline({ cy, w, x0, x1, y0, y1 }, { distance }) {
      // Two chevrons, one shifted by `distance`: with a width of 30 and a distance of 4, the first
      // ends at x0 + 26 and the second starts at x0 + 4. A box no wider than the distance has room
      // for the first alone, and its tip is held at `x0`.
      const first = trail([x0, y0], [Math.max(x1 - distance, x0), cy], [x0, y1]);
      if (w <= distance) return first;
      return together(first, trail([x0 + distance, y0], [x1, cy], [x0 + distance, y1]));
    },
    panel: HeadDistanceSettings,
  }),
  defineShape({
    ...head,
    type: "arrow-head-3",
    defaults: { percentage: 0.5 },
    // The notch lies at a fraction of the width: 0.5 of 30 puts it at x0 + 15.
    outline: ({ cy, w, x0, x1, y0, y1 }, { percentage }) =>
      loop([x0, y0], [x1, cy], [x0, y1], [x0 + percentage * w, cy]),
    panel: NotchSettings,
  }),
  defineShape({
    ...head,
    type: "arrow-head-4",
    outline({ cx, cy, h, x0, x1, y0, y1 }) {
      // Both curves meet here. Their control points lie h / 12 off the middle line, 2.5 for a
      // height of 30, which bends the sides inwards.
      const tip = { x: x1, y: cy };
      return trail(
        geometry.quadraticToCubic({ p1: { x: x0, y: y0 }, cp: { x: cx, y: cy - h / 12 }, p2: tip }),
        geometry.quadraticToCubic({ p1: tip, cp: { x: cx, y: cy + h / 12 }, p2: { x: x0, y: y1 } }),
      );
    },
  }),
  defineShape({
    ...head,
    type: "arrow-head-6",
    outline: ({ cx, cy, x0, x1, y0, y1 }) => [
      loop(...ellipse(x0, y0, x1, y1)),
      inner([x0, cy], [x1, cy]),
      inner([cx, y0], [cx, y1]),
    ],
  }),
  defineShape({
    ...head,
    type: "arrow-head-7",
    outline: ({ cx, cy, x0, x1, y0, y1 }) =>
      together(trail([x0, cy], [x1, cy]), trail([cx, y0], [cx, y1])),
    // Two lines, with nothing between them to fill
    styles: ["thickness", "strokeColor", "intersection", "strokeType", "boxShadow"],
  }),
];
