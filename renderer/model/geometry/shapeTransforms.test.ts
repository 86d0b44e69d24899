/*
 * Checks that frames survive the way to drawn corners and back, and that dragged handles land
 * under the pointer. The same five frames feed the round trip and the drags, so turning, skewing
 * and mirroring are tried alone and together. Expected places are mostly built with the transforms
 * themselves: a point in the frame's own coordinates is drawn first and then serves as the
 * pointer.
 */
import { expect, test } from "vitest";
import type { Point, ShapeRect } from "../records/types.ts";
import { geometry } from "./geometry.ts";
import { pointScaling } from "./pointScaling.ts";
import { type ResizeHandle, shapeTransforms } from "./shapeTransforms.ts";

const at = (x: number, y: number): Point => ({ x, y });
const box = { p1: at(0, 0), p2: at(40, 20) };

const frames: [string, ShapeRect][] = [
  ["plain", box],
  ["turned", { ...box, rotation: 30 }],
  ["skewed", { ...box, skewX: 25 }],
  ["mirrored", { ...box, flipX: true }],
  ["turned, skewed and mirrored", { ...box, rotation: 200, skewX: -35, flipX: true }],
];

function expectNear(actual: Point | undefined, expected: Point | undefined) {
  expect(geometry.distance2Points(actual as Point, expected as Point)).toBeLessThan(0.05);
}

test.each(frames)("a %s frame is found again from three corners", (_name, frame) => {
  const [a, b, c] = shapeTransforms.rectTo4Points(frame);
  const found = shapeTransforms.threePointsToRectangleInfo(a, b, c);
  // Rotation and skew can be compared exactly, since they come back rounded to two decimals; the
  // corners cannot.
  expect(found).toEqual({
    ...frame,
    p1: at(expect.closeTo(0), expect.closeTo(0)),
    p2: at(expect.closeTo(40), expect.closeTo(20)),
  });
  const drawn = shapeTransforms.pointTransformed(frame, at(7, 3));
  expectNear(shapeTransforms.reversePoint(frame, drawn), at(7, 3));
  // The given height replaces the one found from the drawn point, and the later steps leave y
  // alone, hence the exact comparison.
  expect(shapeTransforms.reversePointFixedY(frame, 11, drawn).y).toBe(11);
});

// With all three corners at (5, 5), the third first moves down to (5, 6); then the missing width
// adds 1 to x, which gives p2 = (6, 6).
test.each([
  // Its first and third corner stand at the same height, and yet it has no skew.
  ["a square on its corner", [at(0, 10), at(10, 0), at(20, 10)], { rotation: 315 }],
  ["no size at all", [at(5, 5), at(5, 5), at(5, 5)], { p1: at(5, 5), p2: at(6, 6) }],
  ["no height", [at(0, 5), at(9, 5), at(9, 5)], {}],
  ["no width", [at(0, 5), at(0, 5), at(0, 9)], { p1: at(0, 5), p2: at(1, 9) }],
] as const)("the frame of %s", (_name, [a, b, c], expected) => {
  const frame = shapeTransforms.threePointsToRectangleInfo(a, b, c);
  expect(frame).toMatchObject(expected);
  expect(frame.skewX).toBeUndefined();
  expect(geometry.rectWidth(frame) * geometry.rectHeight(frame)).toBeGreaterThan(0);
});

const corners: ResizeHandle[] = ["left-top", "top-right", "right-bottom", "bottom-left"];
const edges: ResizeHandle[] = ["top", "right", "bottom", "left"];

const drags = frames.flatMap(([name, frame]) =>
  // In the frame's own coordinates, so that each also passes the opposite side
  [at(60, 50), at(-30, 55), at(-25, -45), at(70, -15)].map(
    (local) => [name, frame, shapeTransforms.pointTransformed(frame, local)] as const,
  ),
);

test.each(drags)("a corner of a %s box follows the pointer", (_name, frame, pointer) => {
  for (const [index, handle] of corners.entries()) {
    // The order of the handles matches that of the drawn corners, so one index serves both, and
    // index + 2 is the corner diagonally across.
    const resized = shapeTransforms.moveControlPoint(handle, frame, pointer);
    const [before, after] = [frame, resized].map(shapeTransforms.rectTo4Points);
    expectNear(after?.[index], pointer);
    expectNear(after?.[(index + 2) % 4], before?.[(index + 2) % 4]);
    // Passing the opposite side must show up as rotation or flipX, never as p1 and p2 changing
    // places.
    expect(geometry.normalizePointTupple(resized)).toEqual({ p1: resized.p1, p2: resized.p2 });
  }
});

test.each(drags)("an edge of a %s box follows the pointer", (_name, frame, pointer) => {
  for (const [index, handle] of edges.entries()) {
    const resized = shapeTransforms.moveControlPoint(handle, frame, pointer);
    const [before, after] = [frame, resized].map(shapeTransforms.rectTo4Points);
    const [a, b] = [after?.[index] as Point, after?.[(index + 1) % 4] as Point];
    // An edge moves only across itself, so the pointer has to lie on the line through it, not at
    // its middle.
    expectNear(pointer, geometry.getMiddlePointLine(a, b, geometry.ratioAlongLine(pointer, a, b)));
    for (const opposite of [(index + 2) % 4, (index + 3) % 4]) {
      expectNear(after?.[opposite], before?.[opposite]);
    }
  }
});

test("Shift keeps the ratio and Alt the centre", () => {
  const frame = { ...box, rotation: 90 };
  const pointer = shapeTransforms.pointTransformed(frame, at(80, 25));
  const options = { keepRatio: true, symmetricResize: true };
  for (const handle of ["right-bottom", "right"] as const) {
    const resized = shapeTransforms.moveControlPoint(handle, frame, pointer, options);
    // The pointer is 60 right of the centre; doubled for Alt that is 120, three times the width of
    // 40. The height takes the same factor, 20 to 60, even for the handle that moves only
    // sideways.
    expect(geometry.rectWidth(resized)).toBeCloseTo(120);
    expect(geometry.rectHeight(resized)).toBeCloseTo(60);
    expectNear(geometry.getCenterPoint(resized), geometry.getCenterPoint(frame));
  }
});

test("points keep their relative place in another box", () => {
  const target = { p1: at(100, 100), p2: at(180, 200) };
  // The middle of the box lands on the middle of the target, where mirroring changes nothing.
  expect(pointScaling.scalePoint(at(20, 10), box, target, true)).toEqual(at(140, 150));
});
