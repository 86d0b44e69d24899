/*
 * Checks findWayToFreePlace against a table of layouts. Each row lists the boxes already there and
 * the expected shift in x and y, which is a distance and not a position.
 */
import { expect, test } from "vitest";
import type { Box } from "../../model/types.ts";
import { findWayToFreePlace } from "./freePlace.ts";

const box = (x: number, y: number, width = 70, height = 40): Box => ({
  p1: { x, y },
  p2: { x: x + width, y: y + height },
});
const canvas = { top: 0, right: 400, bottom: 300 };

// The new box spans 100 to 170 across, so a shift of 90 starts it at 190, 20 beyond a neighbour in
// the same place.
test.each<[string, readonly Box[], x: number, y: number]>([
  ["an empty canvas", [], 0, 0],
  ["a shape at the usual place", [box(100, 100)], 90, 0],
  ["a line, which has no height", [box(100, 110, 70, 0)], 90, 0],
  ["a full row", [box(100, 100, 300)], 0, 60],
  ["all but the rows above", [box(0, 70, 400, 300)], 0, -90],
  ["a background behind everything", [box(0, 0, 400, 300)], 0, 0],
  ["a background with a shape on it", [box(0, 0, 400, 300), box(100, 100)], 20, 20],
])("a new shape hides nothing on %s", (_, others, x, y) => {
  expect(findWayToFreePlace(box(100, 100), others, canvas)).toEqual({ x, y });
});
