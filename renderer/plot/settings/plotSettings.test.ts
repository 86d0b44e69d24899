/*
 * Checks three pieces of pure logic without rendering anything: how axis settings pull one another
 * along, how zooming holds a point in place, and where a dragged row lands.
 */
import { expect, test } from "vitest";
import type { PlotAxisSettingValues } from "../types.ts";
import { zoomPlot } from "./plotZoom.ts";
import { calculateInsertIndex } from "./ReorderableExpressionList.tsx";
import { writeAxisSetting } from "./writeAxisSetting.ts";

test.each<[string, Partial<PlotAxisSettingValues>, keyof PlotAxisSettingValues, boolean, object]>([
  [
    "numbers bring their axis",
    { plotAxisShow: false },
    "plotAxisNumering",
    true,
    { plotAxisShow: true, plotAxisNumering: true },
  ],
  [
    "minor lines bring the grid",
    {},
    "minorGridShow",
    true,
    { plotGridShow: true, minorGridShow: true },
  ],
  [
    "an axis takes its numbers and minor ticks along",
    { plotAxisNumering: true, minorTickShow: true, minorGridShow: true },
    "plotAxisShow",
    false,
    { plotAxisShow: false, plotAxisNumering: false, minorTickShow: false, minorGridShow: true },
  ],
  ["what was never touched stays so", {}, "plotAxisShow", false, { plotAxisShow: false }],
])("%s", (_name, settings, key, value, expected) => {
  // toEqual ignores properties that are undefined, so the last case would not tell an untouched
  // setting from one set to undefined.
  expect(writeAxisSetting({ settings }, key, value as never).settings).toEqual(expected);
});

test("zooming keeps the point under the pointer, and stops at the limits", () => {
  const height = 200;
  const fixed = { x: 120, y: 50 };
  // Turns the fixed pixel into plot units; y counts upwards, hence the height. At the start this
  // gives (120 - 200) / 13, about -6.15, and (200 - 100 - 50) / 26, about 1.92.
  const toUnits = ({ delta, scale }: Parameters<typeof zoomPlot>[0]) => [
    (fixed.x - delta.x) / scale.x,
    (height + delta.y - fixed.y) / scale.y,
  ];
  let plot = { scale: { x: 13, y: 26 }, delta: { x: 200, y: -100 } };
  const before = toUnits(plot);
  for (const step of [25, 3000, -12]) plot = zoomPlot(plot, step, height, fixed);
  expect(plot.scale.x).toBeGreaterThan(13);
  expect(toUnits(plot)[0]).toBeCloseTo(before[0] as number, 1);
  expect(toUnits(plot)[1]).toBeCloseTo(before[1] as number, 1);
  // Enough steps to reach the limit. Both scales stop together, so 250 to 500 still has the ratio
  // of 13 to 26.
  for (let count = 0; count < 50; count++) plot = zoomPlot(plot, 100, height, fixed);
  expect(plot.scale.x).toBeCloseTo(250, 3);
  expect(plot.scale.y).toBe(500);
});

test.each([
  [10, 0],
  [45, 1],
  [99, 1],
  [100, 2],
  [500, 3],
])(
  "a row of 60 pixels at the second place, with its centre at %d, goes to place %d",
  (y, place) => {
    // With the dragged 60 put back at index 1 the heights are 40, 60, 30, 20 and the slots end at
    // 40, 100, 130 and 150. An end belongs to the next slot, so 100 gives 2, and 500 lies past
    // them all and gives the last place, 3.
    const heights = [40, 30, 20].map((height) => ({ height }));
    expect(calculateInsertIndex(heights, y, 60, 1)).toBe(place);
  },
);
