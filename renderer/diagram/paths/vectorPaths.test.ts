/*
 * Checks that vector paths survive the trip from lines to a path and back, and that splitting,
 * opening and boxing them keep their form. The cases share one closed triangle and one circle.
 * Where a result may begin at another vertex, start points are compared in sorted order.
 */
import { expect, test } from "vitest";
import { geometry } from "../../model/geometry/geometry.ts";
import { at } from "../diagramFixture.ts";
import type { PathJson, SimplePath } from "../types.ts";
import { genericPaths } from "./genericPaths.ts";
import { paperPathOperations } from "./paperPathOperations.ts";

const triangle = genericPaths.fromPoints([at(0, 0), at(10, 0), at(10, 10)], true);
/**
 * Four curves make the circle, yet the closed path holds five segments, as the cases below count.
 */
const circle = genericPaths.fromGenericLines(geometry.ellipseToCubicBeziers(at(0, 0), at(20, 20)));
const segmentsOf = (path: PathJson) => (path as SimplePath)[1].segments;
const starts = (path: PathJson) =>
  genericPaths.pathToLines(path).map(({ p1 }) => `${p1.x},${p1.y}`);

test("lines become one path for each run and come back", () => {
  expect(circle).toMatchObject(["Path", { closed: true }]);
  expect(segmentsOf(circle)).toHaveLength(5);
  expect(genericPaths.pathToLines(circle)).toEqual(
    geometry.ellipseToCubicBeziers(at(0, 0), at(20, 20)),
  );
  const apart = [
    { p1: at(0, 0), p2: at(5, 0) },
    { p1: at(0, 9), p2: at(5, 9) },
  ];
  const [kind, { children }] = genericPaths.fromGenericLines(apart) as Exclude<
    PathJson,
    SimplePath
  >;
  expect([kind, children.length]).toEqual(["CompoundPath", 2]);
  expect(genericPaths.pathToLines(["Group", {}] as unknown as PathJson)).toEqual([]);
});

// The point (5, 6) lies off the closing side from (10, 10) to (0, 0). Its nearest point there is
// (5.5, 5.5), which becomes the new vertex.
test.each([
  ["inside", at(5, -1), ["0,0", "5,0", "10,0", "10,10"]],
  ["on the side that closes the path", at(5, 6), ["5.5,5.5", "0,0", "10,0", "10,10"]],
])("a side is split %s", (_, place, expected) => {
  const split = starts(paperPathOperations.splitAtPoint(triangle, place.x, place.y));
  expect(split.toSorted()).toEqual(expected.toSorted());
});

test("a curve keeps its form when it is split, and isn't split at its ends", () => {
  // The point (17, 3) is about 9.9 from the middle (10, 10), so it falls inside a quarter and adds
  // one segment. Halfway along, each resulting curve must still be 10 from the middle.
  const split = paperPathOperations.splitAtPoint(circle, 17, 3);
  expect(segmentsOf(split)).toHaveLength(6);
  for (const line of genericPaths.pathToLines(split)) {
    const middle = geometry.pointAtDistanceCubic(
      line as Parameters<typeof geometry.cubicBezierLength>[0],
      geometry.pathLength(line) / 2,
    );
    expect(geometry.distance2Points(middle, at(10, 10))).toBeCloseTo(10, 1);
  }
  // The nearest place is practically the joint at (10, 0), so the same object has to come back,
  // not a copy.
  expect(paperPathOperations.splitAtPoint(circle, 10.01, -5)).toBe(circle);
});

test("an opened path ends beside the point where it begins", () => {
  // The path now begins at vertex 1, (10, 0), and its last point lies 10 further along both axes.
  const opened = paperPathOperations.unclosePath(triangle, triangle, 1);
  expect(opened).toMatchObject(["Path", { closed: false }]);
  expect(segmentsOf(opened)).toEqual([
    [10, 0],
    [10, 10],
    [0, 0],
    [20, 10],
  ]);
});

test("a path fits into a box and comes out where the shape is drawn", () => {
  const boxed = paperPathOperations.absolutePathToBox(circle, { p1: at(0, 0), p2: at(20, 20) });
  expect(segmentsOf(boxed)[0]).toMatchObject([[0, 0.5], undefined, expect.anything()]);
  const drawn = paperPathOperations.pathInBoxedToAbsolute(boxed, {
    p1: at(100, 0),
    p2: at(120, 20),
    rotation: 90,
  });
  // The circle starts at its left extreme, boxed as (0, 0.5). In the target box that is (100, 10),
  // and a quarter turn about (110, 10) brings it to (110, 0).
  const { x, y } = geometry.roundPoint(genericPaths.pathToLines(drawn)[0]?.p1 ?? at(0, 0));
  expect([x, y]).toEqual([110, 0]);
  // A box without width invites a division by zero, and JSON writes NaN and Infinity as null.
  const flat = paperPathOperations.absolutePathToBox(triangle, { p1: at(0, 0), p2: at(0, 10) });
  expect(JSON.stringify(flat)).not.toContain("null");
});
