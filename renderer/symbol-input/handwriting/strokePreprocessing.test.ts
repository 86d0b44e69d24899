/*
 * Feeds small hand-made strokes to the preprocessing steps and pins the numbers at their edges.
 * Joining, scaling and spacing are called separately, and flattening gets the spaced result. The
 * last case goes straight to the spline from which spacing reads its points.
 */
import { expect, test } from "vitest";
import { MonotonicCubicSpline } from "./MonotonicCubicSpline.ts";
import { strokePreprocessing } from "./strokePreprocessing.ts";

const { connectStrokes, flatStrokesToArray, scaleAndSlide, spaceEvenlyStrokes } =
  strokePreprocessing;

/** Points given by x and y, ten milliseconds apart. */
const stroke = (...points: readonly [number, number][]) =>
  points.map(([x, y], i) => ({ x, y, time: 1000 + 10 * i }));

test("a stroke goes on with the last one when it begins less than 8 pixels from its end", () => {
  const first = stroke([0, 0], [10, 0]);
  expect(connectStrokes([first, stroke([17.9, 0], [30, 0])])).toHaveLength(1);
  expect(connectStrokes([first, stroke([18, 0], [30, 0])])).toHaveLength(2);
});

test("a drawing keeps its proportions in a box around the origin", () => {
  // The box is 101 by 51, since one is added to each range, so the scale is 1/101 and the first y
  // is -(51/101)/2.
  const [[start, end] = []] = scaleAndSlide([stroke([20, 30], [120, 80])]);
  expect(start).toEqual({ x: -1 / 2, y: expect.closeTo(-51 / 202), time: 1 });
  expect(end).toEqual({ x: expect.closeTo(99 / 202), y: expect.closeTo(49 / 202), time: 11 });
});

test("every drawing becomes four strokes of twenty points", () => {
  const upright = stroke([0.1, 0], [0.1, 0.2], [0.1, 0.4]);
  const dot = stroke([0.3, 0.3]);
  // The fifth stroke is dropped, and the dot, having fewer than two points, becomes twenty zeros.
  const spaced = spaceEvenlyStrokes([upright, dot, upright, upright, upright]);
  expect(spaced.map(({ length }) => length)).toEqual([20, 20, 20, 20]);
  expect(spaced[1]?.every(({ x, y }) => x === 0 && y === 0)).toBe(true);
  // A line straight down stays upright, however many points it has.
  expect(spaced[0]?.every(({ x }) => x === 0.1)).toBe(true);
  expect(spaced[0]?.at(-1)).toMatchObject({ y: 0.4 });
  expect(flatStrokesToArray(spaced)).toHaveLength(160);
});

test("points of one moment are kept apart", () => {
  // Equal times would leave a knot distance of zero, so they become 1, 1.01 and 1.02.
  const points = [0, 1, 2].map((x) => ({ x, y: 0, time: 1 }));
  const [spaced = []] = spaceEvenlyStrokes([points]);
  expect(spaced.at(-1)).toMatchObject({ x: 2, time: expect.closeTo(1.02) });
});

test("the curve doesn't swing beyond its values", () => {
  // The slopes are 0, 1 and 9. Averaging gives the third knot 5, which is shortened to 3.
  const curve = new MonotonicCubicSpline([1, 2, 3, 4], [0, 0, 1, 10]);
  expect([1, 1.3, 1.7, 2].map((t) => curve.interpolate(t))).toEqual([0, 0, 0, 0]);
  // With the tangents 0, 3 and 9 at the last three knots.
  expect(curve.interpolate(2.5)).toBeCloseTo(0.5 - 3 / 8);
  expect(curve.interpolate(3.5)).toBeCloseTo(5.5 + (3 - 9) / 8);
  // No knot lies at or before 0, so the sum is NaN and throws.
  expect(() => curve.interpolate(0)).toThrow("error");
});
