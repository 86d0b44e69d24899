/*
 * Checks both searches for a place with plain boxes: the one for a free place, and the one that
 * settles for a spot aside when there is none.
 */
import { expect, test } from "vitest";
import type { Box } from "../../model/records/types.ts";
import { findWayAside, findWayToFreePlace } from "./freePlace.ts";

const box = (x: number, y: number, width = 70, height = 40): Box => ({
  p1: { x, y },
  p2: { x: x + width, y: y + height },
});
const canvas = { left: 0, top: 0, right: 400, bottom: 300 };

test.each<[string, readonly Box[], x: number, y: number]>([
  ["an empty canvas", [], 0, 0],
  ["a shape at the usual place", [box(100, 100)], 90, 0],
  ["a line, which has no height", [box(100, 110, 70, 0)], 90, 0],
  ["a full row", [box(100, 100, 300)], 0, 60],
  ["all but the rows above", [box(0, 70, 400, 300)], 0, -90],
])("a new shape hides nothing on %s", (_, others, x, y) => {
  // The results are ways to move, not positions. A shape ending at x 170 needs a gap of 20, so the
  // new one starts at 190, which is 90 from 100.
  expect(findWayToFreePlace(box(100, 100), others, canvas)).toEqual({ x, y });
});

test("on a full canvas new shapes come aside of each other, and never leave it", () => {
  const full = box(0, 0, 400, 300);
  expect(findWayToFreePlace(box(100, 100), [full], canvas)).toBeUndefined();
  expect(findWayAside(box(100, 100), [full], canvas)).toEqual({ x: 0, y: 0 });
  expect(findWayAside(box(100, 100), [full, box(100, 100)], canvas)).toEqual({ x: 20, y: 20 });
  // Its middle is (135, 120), the same as the new box's, so it counts as covered despite its small
  // size.
  const written = box(130, 110, 10, 20);
  expect(findWayAside(box(100, 100), [full, written], canvas)).toEqual({ x: 20, y: 20 });

  const small = { left: 0, top: 0, right: 100, bottom: 100 };
  const start = box(15, 30);
  const shapes: Box[] = [];
  // Rows from -30 to 30 and columns from -10 to 10, in steps of 10, give 21 places, enough for 12
  // shapes.
  for (let count = 0; count < 12; count++) {
    const { x, y } = findWayAside(start, shapes, small);
    shapes.push(box(15 + x, 30 + y));
  }
  expect(new Set(shapes.map(({ p1 }) => `${p1.x} ${p1.y}`)).size).toBe(12);
  expect(shapes.every(({ p1, p2 }) => p1.x >= 0 && p1.y >= 0 && p2.x <= 100 && p2.y <= 100)).toBe(
    true,
  );
});
