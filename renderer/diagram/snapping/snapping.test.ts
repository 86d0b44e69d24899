/*
 * Checks how the snapping helpers choose their targets. The three detectors are called directly
 * with plain points and small entities, without a rendered diagram. Tables of cases cover guides
 * and the snap points an entity offers, and single tests cover a point's default reach and the
 * grid. The entities below are shared between tests and never changed.
 */
import { expect, test } from "vitest";
import { at, line } from "../diagramFixture.ts";
import type { PolygonEntity } from "../types.ts";
import { gridSnapper } from "./gridSnapper.ts";
import { guideDetector } from "./guideDetector.ts";
import { snapPointDetector } from "./snapPointDetector.ts";

// The reach of 5 is inclusive, so 5 snaps and 5.01 doesn't. Of guides at -3 and 3, equally far
// from the origin, the earlier one wins.
test.each([
  ["within reach", [{ x: 5 }], [], { type: "vertical", xDelta: 5, snapPoint: at(5, 0) }],
  ["just too far", [{ x: 5.01 }], [], undefined],
  ["the first of two", [{ x: -3 }, { x: 3 }], [], { xDelta: -3 }],
  ["both axes", [{ x: 2 }], [{ y: -4 }], { type: "both", delta: at(2, -4), vSnapPoint: at(2, -4) }],
])("guides: %s", (_, vertical, horizontal, expected) => {
  const found = guideDetector.detectWithPoints(vertical, horizontal, [at(0, 0)]);
  if (expected) expect(found).toMatchObject(expected);
  else expect(found).toBeUndefined();
});

const polyline = line("da1", at(0, 0), at(40, 0), at(40, 10));
const triangle: PolygonEntity = {
  id: "ds1",
  type: "polygon",
  data: [at(0, 0), at(30, 0), at(0, 40)],
};
const joint = { cp: { dx: 0, dy: 0 }, cp2: { dx: 0, dy: 0 } };
const loop: PolygonEntity = {
  id: "ds2",
  type: "polygon-curve",
  data: [
    { p1: at(0, 0), ...joint, p2: at(9, 9) },
    { p1: at(9, 9), ...joint, p2: at(0, 0) },
  ],
};

// The 40 long side offers its middle (20, 0), the 10 long one none. Dragging vertex 1 moves both
// sides, so that middle goes too. The order of the points counts.
test.each([
  ["vertices and the middles of long sides", polyline, undefined, ["0,0", "40,0", "40,10", "20,0"]],
  ["nothing that moves with the dragged vertex", polyline, 1, ["0,0", "40,10"]],
  ["the side across from a dragged corner", triangle, 0, ["30,0", "0,40", "15,20"]],
  ["both ends of a closed curve", loop, undefined, ["0,0", "9,9", "0,0"]],
  ["neither end when it is dragged", loop, 0, ["9,9"]],
])("snap points: %s", (_, entity, dragged, expected) => {
  const points = snapPointDetector.getSnapablePointsEntity(entity, dragged);
  expect(points.map(({ x, y }) => `${x},${y}`)).toEqual(expected);
});

test("a point snaps within two pixels unless told otherwise", () => {
  expect(snapPointDetector.detectPoint(at(2, 0), [polyline])?.delta).toEqual(at(-2, 0));
  expect(snapPointDetector.detectPoint(at(3, 0), [polyline])).toBeUndefined();
  expect(snapPointDetector.detectPoint(at(3, 0), [polyline], [], 5)?.distance).toBe(3);
});

test("a line moves to the grid by its nearest vertex", () => {
  const points = [at(3, 3), at(0, 0)];
  // Moved by (100, 0), the vertex (3, 3) reaches (103, 3), whose grid point is (100, 0). The
  // result is the whole move (97, -3), not a correction to add to the requested one.
  const delta = gridSnapper.getMinDeltaForPoints(points, { delta: at(100, 0), gridSize: 10 });
  expect(delta).toEqual(at(97, -3));
});
