/*
 * Pins down how points are added to, moved on and taken from lines, polygons and curves, reading
 * results back as the x positions of their joints. The curves lie on y = 0, so one number names a
 * joint.
 */
import { expect, test } from "vitest";
import { at, line } from "../diagramFixture.ts";
import type { ArrowEntity, PolygonEntity } from "../types.ts";
import { linePointEditing } from "./linePointEditing.ts";
import { getLinePoints } from "./linePoints.ts";

/**
 * Each curve starts where the one before ends, so n positions give n - 1 curves: 0, 10, 20 makes
 * 0→10 and 10→20.
 */
const cubics = (...xs: readonly number[]) =>
  xs.slice(1).map((x, index) => ({
    p1: at(xs[index] as number, 0),
    cp: { dx: 1, dy: 1 },
    cp2: { dx: -1, dy: 1 },
    p2: at(x, 0),
  }));
const curve = (...xs: readonly number[]): ArrowEntity => ({
  id: "da1",
  type: "cubic",
  data: cubics(...xs),
});
/**
 * Ends on the x it began with, which makes the joint at index 0 both the first start and the last
 * end.
 */
const loop: PolygonEntity = { id: "ds1", type: "polygon-curve", data: cubics(0, 10, 20, 0) };
const xs = (entity: ArrowEntity | PolygonEntity) => getLinePoints(entity).map(({ x }) => x);

test.each<[ArrowEntity | PolygonEntity, number, readonly number[]]>([
  [line("da1", at(0, 0), at(5, 0), at(9, 0)), 1, [0, 9]],
  [curve(0, 10, 20, 30), 0, [10, 20, 30]],
  [curve(0, 10, 20, 30), 1, [0, 20, 30]],
  [curve(0, 10, 20, 30), 3, [0, 10, 20]],
  [loop, 0, [10, 20, 10]],
])("removing a point of %j", (entity, index, expected) => {
  expect(xs(linePointEditing.removeControlPoint(entity, { index }))).toEqual(expected);
});

test("the shortest lines keep their points", () => {
  const triangle: PolygonEntity = {
    id: "ds1",
    type: "polygon",
    data: [at(0, 0), at(1, 0), at(1, 1)],
  };
  // Compared by identity, since a refused removal hands back the entity itself and not a copy.
  for (const entity of [line("da1", at(0, 0), at(9, 0)), curve(0, 10), triangle]) {
    expect(linePointEditing.removeControlPoint(entity, { index: 0 })).toBe(entity);
  }
});

test("moving a joint moves both curves that meet there", () => {
  const moved = linePointEditing.moveMainControlPoint(loop, 0, undefined, at(5, 0));
  expect(xs(moved)).toEqual([5, 10, 20, 5]);
});

test("points added one after another to the same point don't lie on each other", () => {
  // The second call finds (5, 5) taken and steps on to (10, 10).
  const add = (entity: ArrowEntity) => linePointEditing.addPoint(entity, 0, at(5, 5));
  expect(xs(add(add(line("da1", at(0, 0), at(90, 0)))))).toEqual([0, 5, 10, 90]);
});
