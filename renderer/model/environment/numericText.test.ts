/*
 * Tables of typed texts and of numbers to round; toBe tells -0 from 0, so the -0.001 row fails if
 * the sign survives.
 */
import { expect, test } from "vitest";
import { isNumericInput, parseNumberOr, roundTo } from "./numericText.ts";

test.each([
  [0.125, 2, 0.13],
  [1.005, 2, 1],
  [2.5, 0, 3],
  [-2.5, 0, -3],
  [-0.001, 2, 0],
  [1e21, 2, 1e21],
])("%d to %d digits is %d", (value, digits, expected) => {
  expect(roundTo(value, digits)).toBe(expected);
});

// The two answers differ for "1.": it isn't numeric yet, but already reads as 1, not the fallback
// 7.
test.each([
  ["", false, 7],
  ["-", false, 7],
  ["abc", false, 7],
  ["1.", false, 1],
  ["1,", false, 1],
  ["2,5", true, 2.5],
  [" 12px", true, 12],
  ["-1.5e2", true, -150],
  [".5", true, 0.5],
  [undefined, false, 7],
  [3, true, 3],
])("%j", (value, isNumeric, number) => {
  expect(isNumericInput(value)).toBe(isNumeric);
  expect(parseNumberOr(value, 7)).toBe(number);
});
