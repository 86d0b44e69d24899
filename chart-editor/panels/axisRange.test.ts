/*
 * Checks how edits of an axis become changes of its attributes. The first table feeds one edit at
 * a time to axisRange.change, the second test covers text that is still being typed, and the last
 * one covers zoom reports. The axes below are shared by the cases, which copy them where they need
 * another range.
 */
import { expect, test } from "vitest";
import { axisRange } from "./axisRange.ts";

const automatic = { type: "linear", autorange: true, range: [0.5639844, 8.4360155] };
const custom = { type: "linear", autorange: false, range: [1, 100] };
/**
 * Holds exponents: the range [0, 2] is drawn from 1 to 100, which is why typing 1000 is expected
 * to give 3.
 */
const logarithmic = { type: "log", autorange: false, range: [0, 2] };
const dates = { type: "date", autorange: true, range: ["2024-01-05", "2024-03-05"] };

test.each([
  ["one end leaves the other", automatic, "range[1]", "12", [0.564, 12], false],
  ["as numbers are written", automatic, "range[0]", "-0,05", [-0.05, 8.436], false],
  ["as people count", logarithmic, "range[1]", "1000", [0, 3], false],
  ["dates", dates, "range[1]", "2024-06-30", ["2024-01-05", "2024-06-30"], false],
  ["a range of one's own", automatic, "autorange", false, [0.564, 8.436], false],
  ["an automatic one", custom, "autorange", true, undefined, true],
  ["another scale", custom, "type", "log", [0, 2], undefined],
  ["one without this range", { ...custom, range: [-1, 1] }, "type", "log", undefined, true],
])("%s", (_name, axis, path, value, range, autorange) => {
  // An undefined expectation is left out of the object, and toMatchObject ignores keys that it
  // isn't given. "another scale" therefore checks the range alone.
  expect(axisRange.change(axis, path, value)).toMatchObject({
    ...(range && { range }),
    ...(autorange !== undefined && { autorange }),
  });
});

test("half a number changes nothing, and the end that was there stays", () => {
  expect(["-", "", "1e"].map((text) => axisRange.change(automatic, "range[0]", text))).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  // "1" of "12" is no range that the engine draws.
  const own = { range: [1, 1], autorange: false };
  // The user's own range wins over the drawn [0, 2], so the untouched end stays 1 in the result.
  const range = axisRange.find(own, { ...custom, range: [0, 2] });
  expect(axisRange.change(range, "range[1]", "12")).toEqual({ range: [1, 12], autorange: false });
});

test("what is zoomed to and an automatic range end each other", () => {
  expect(axisRange.readZoom({ "xaxis.range[0]": 2, "title.text": "a" })).toEqual({
    "xaxis.autorange": false,
    "xaxis.range[0]": 2,
    "title.text": "a",
  });
  expect(axisRange.readZoom({ "scene.yaxis2.autorange": true })).toEqual({
    "scene.yaxis2.range": undefined,
    "scene.yaxis2.autorange": true,
  });
});
