/*
 * Checks the ticks chosen for a range: their labels, their even distance and the mark on zero.
 */
import { expect, test } from "vitest";
import { axisTickStepper } from "./axisTickStepper.ts";

// In the second case 10 / 5 gives a step of 2, and the first multiple inside the range is -2, not
// -3.7.
test.each([
  [-10, 10, 5, "radix10", "-10 -5 0 5 10"],
  [-3.7, 6.3, 5, "radix10", "-2 0 2 4 6"],
  [0, 3, 10, "radix10", "0 0.25 0.5 0.75 1 1.25 1.5 1.75 2 2.25 2.5 2.75 3"],
  [-0.3, 0.3, 6, "radix10", "-0.3 -0.2 -0.1 0 0.1 0.2 0.3"],
  [0, 0.00003, 3, "radix10", "0 0.00001 0.00002 0.00003"],
  [-7, 7, 5, "pi", "-2π -1π 0 π 2π"],
  [0, 2, 4, "pi", "0 0.1π 0.2π 0.3π 0.4π 0.5π 0.6π"],
  [0, 0, 5, "radix10", "0"],
  [0, Number.POSITIVE_INFINITY, 5, "radix10", ""],
] as const)("from %d to %d in %d steps of %s", (from, to, majorSteps, unitType, labels) => {
  const { step, ticks } = axisTickStepper.run({ majorSteps, range: { from, to }, unitType });
  const places = ticks.map(({ value }) => value);
  expect(ticks.map(({ label }) => label).join(" ")).toBe(labels);
  // The slice drops the first place, so the same index in the full list is the neighbour before.
  for (const [index, place] of places.slice(1).entries()) {
    expect(place - (places[index] as number)).toBeCloseTo(step, 8);
  }
  expect(places.filter((_place, index) => ticks[index]?.isZero)).toEqual(
    places.includes(0) ? [0] : [],
  );
});
