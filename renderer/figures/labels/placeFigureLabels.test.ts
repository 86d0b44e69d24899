/*
 * Tests the layout with boxes small enough to reckon by hand: where automatic shifts go, which
 * label yields, and when a leader is drawn. The stored side is tested too, with the identities and
 * the reading of placements.
 */
import { expect, test } from "vitest";
import { figureLabelIdentity, normalizeLabelPlacement } from "./labelPlacement.ts";
import { type LabelLayoutInput, placeFigureLabels } from "./placeFigureLabels.ts";

const at = (x: number, y: number) => ({ x, y });
/**
 * The attachment is the middle of the bottom edge, so it lies inside the box and an unmoved label
 * gets no leader.
 */
const label = (id: string, x: number, y: number, changes?: Partial<LabelLayoutInput>) => ({
  id,
  bounds: { x, y, width: 40, height: 16 },
  attachment: at(x + 20, y + 16),
  manualShift: at(0, 0),
  fontSize: 15,
  fixed: false,
  manual: false,
  ...changes,
});
const drawing = (...lines: readonly (readonly [number, number, number, number])[]) => ({
  paths: [{ lines: lines.map(([x1, y1, x2, y2]) => ({ p1: at(x1, y1), p2: at(x2, y2) })) }],
});

test("a label on a line moves to the nearest free place, the first of them upwards", () => {
  // The line runs through the middle of label "a", which spans 100 to 116. Moving 8 up or down
  // clears it at the same cost of 1.6, and up is tried first.
  const line = drawing([0, 108, 300, 108]);
  const shiftsOf = (isAutomatic: boolean, changes?: Partial<LabelLayoutInput>) =>
    Object.fromEntries(
      placeFigureLabels([label("a", 100, 100, changes), label("b", 200, 20)], line, isAutomatic)
        .shifts,
    );
  expect(shiftsOf(true)).toEqual({ a: at(0, -8) });
  expect(shiftsOf(false)).toEqual({});
  expect(shiftsOf(true, { manual: true })).toEqual({});
  expect(shiftsOf(true, { fixed: true })).toEqual({});
});

test("of two labels on one another the smaller one gives way", () => {
  // Its area is 320 against 640, so it is placed first; once it has moved, the large one has no
  // cost left and stays.
  const small = label("small", 110, 100, { bounds: { x: 110, y: 100, width: 20, height: 16 } });
  const { shifts } = placeFigureLabels([label("large", 100, 100), small], drawing(), true);
  expect([...shifts.keys()]).toEqual(["small"]);
});

// With font size 15 an automatic leader needs a shift of at least 45, so 20 is too near and 60 is
// enough. A mode that asks for a line skips this test.
test.each<[string, Partial<LabelLayoutInput>, number, number]>([
  ["near", {}, 20, 0],
  ["far", {}, 60, 2],
  ["far, without a line", { leader: "none" }, 60, 0],
  ["with a straight line", { leader: "straight" }, 20, 2],
  ["with a bent line", { leader: "elbow" }, 60, 3],
])("a label that was moved %s", (_, changes, distance, corners) => {
  const home = label("a", 100, 100);
  const moved = {
    ...home,
    bounds: { ...home.bounds, y: 100 - distance },
    manualShift: at(0, -distance),
    manual: true,
    ...changes,
  };
  const { leaders } = placeFigureLabels([moved], drawing(), false);
  expect(leaders[0]?.length ?? 0).toBe(corners);
  // The leader ends 5 below the label's bottom edge, which stands at 116 less the distance.
  if (corners === 2) expect(leaders[0]).toEqual([at(120, 116), at(120, 121 - distance)]);
});

// Instance 0 still counts as a number, while suffix 0 is the same as none.
test("the identity tells repeated labels apart", () => {
  expect(
    [
      { key: "mass" },
      { key: "mass", instance: 0 },
      { key: "mass", suffix: 2 },
      { key: "mass", suffix: 0 },
      { generatedId: "3-0-1" },
    ].map(figureLabelIdentity),
  ).toEqual(["mass", "mass-instance-0", "mass-2", "mass", "value-3-0-1"]);
});

// A coordinate out of range is clamped and an unknown leader becomes "auto", but a coordinate that
// is no number rejects the whole placement.
test("stored placements are checked", () => {
  expect(normalizeLabelPlacement({ x: 5000, y: -1, leader: "curved" })).toEqual({
    x: 2000,
    y: -1,
    leader: "auto",
  });
  expect(normalizeLabelPlacement({ x: "5", y: 1 })).toBeUndefined();
});
