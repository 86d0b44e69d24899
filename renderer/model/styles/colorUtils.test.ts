/*
 * Checks how colours are read into numbers and written back as CSS, as hexadecimal digits or as a
 * colour with its opacity apart. Text that can't be parsed ends at the fallback which the caller
 * passes in.
 */
import { describe, expect, test } from "vitest";
import type { ColorValue } from "../records/types.ts";
import { colorUtils } from "./colorUtils.ts";

const { blackArr } = colorUtils;

// Alpha digits become a fraction rounded to two decimals: 80 is 128 / 255, so 0.5, while the short
// 8 doubles to 88, which is 136 / 255, so 0.53.
test.each<[string, readonly number[]]>([
  ["rgb(1, 2, 3)", [1, 2, 3, 1]],
  ["rgba(1,2,3,.25)", [1, 2, 3, 0.25]],
  ["#f0a", [255, 0, 170, 1]],
  ["#0A0b0C", [10, 11, 12, 1]],
  ["#FF000080", [255, 0, 0, 0.5]],
  ["#F008", [255, 0, 0, 0.53]],
  ["red", blackArr],
  ["none", blackArr],
  ["#12345", blackArr],
  ["rgb(10%, 0%, 0%)", blackArr],
])("%s is read as %j", (text, expected) => {
  expect(colorUtils.colorToArr(text, blackArr)).toEqual(expected);
});

describe("written", () => {
  test.each<[ColorValue, string]>([
    ["#abc", "#abc"],
    [[255, 0, 0], "rgb(255,0,0)"],
    [[1, 2, 3, 1], "rgba(1,2,3,1)"],
    ["none", "rgb(0,0,255)"],
  ])("as CSS %j is %s", (color, expected) => {
    expect(colorUtils.getHtmlColor(color, [0, 0, 255])).toBe(expected);
  });

  // Three numbers give six digits, as only a stated alpha adds two more; 300 is clamped to FF.
  test.each<[ColorValue, string]>([
    [[10, 11, 12], "#0A0B0C"],
    [[255, 0, 0, 0.5], "#FF000080"],
    ["rgb(300, 0, 0)", "#FF0000FF"],
  ])("as digits %j is %s", (color, expected) => {
    expect(colorUtils.colorToHex(color, blackArr)).toBe(expected);
  });

  test("with its opacity apart", () => {
    const opaque = colorUtils.getHtmlColorWithOpacity("#00000080");
    expect(opaque).toEqual({ color: "rgb(0,0,0)", opacity: 0.5 });
  });
});

test.each<[ColorValue | undefined, boolean]>([
  [undefined, false],
  ["black", true],
  [[0, 0, 0, 0], true],
  ["red", true],
  ["#010000", false],
])("%j is black: %s", (color, expected) => {
  expect(colorUtils.isBlackColor(color)).toBe(expected);
});

test("no ground takes the place of another one", () => {
  expect(colorUtils.getGroundStyle("none")).toEqual({ backgroundColor: "transparent" });
});
