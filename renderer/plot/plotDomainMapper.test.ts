/*
 * Checks the mapping from plot coordinates to SVG text with a box 400 wide and 200 high at scale
 * 8, so that the expected numbers can be worked out by hand.
 */
import { expect, test } from "vitest";
import { PlotSettingsBuilder } from "./PlotSettingsBuilder.ts";
import { plotDomainMapper } from "./plotDomainMapper.ts";

const box = { p1: { x: 10, y: 20 }, p2: { x: 410, y: 220 } };
const build = (builder = new PlotSettingsBuilder(), deltaY = -100) =>
  builder.build(box, "school", 8, 8, 200, deltaY);

test("the visible range follows from the box, the origin and the scale", () => {
  expect(build().domain).toEqual({
    xDomain: { from: -25, to: 25 },
    yDomain: { from: -12.5, to: 12.5 },
  });
  const builder = new PlotSettingsBuilder();
  // Equal input to one builder has to give the very same object, not just an equal one.
  expect(build(builder)).toBe(build(builder));
  // A deltaY of 0 puts the origin on the bottom edge, so all 200 / 8 = 25 units lie above it.
  expect(build(builder, 0).domain.yDomain).toEqual({ from: 0, to: 25 });
});

test("curves end one box beyond the edge, lines keep their direction", () => {
  const regions = [
    [
      { x: 0, y: 0 },
      { x: 1, y: 1e9 },
    ],
    [],
    [{ x: 2, y: -1e9 }],
  ];
  const { polylineToSvg, regionToSvg, regionToSvgByY } = plotDomainMapper;
  expect(
    polylineToSvg(
      [
        [
          { x: 0, y: 0 },
          { x: 100, y: 100 },
        ],
      ],
      build(),
    ),
  ).toBe(" M210.00,120.00 L1010.00,-680.00");
  // 1e9 stops at 20 - 200 = -180 and -1e9 at 220 + 200 = 420; the empty region adds nothing.
  expect(regionToSvg(regions, build())).toBe(" M210.00,120.00 L218.00,-180.00 M226.00,420.00");
  expect(regionToSvgByY(regions, build(), true)).toBe(
    " M210.00, 120.00 L810.00, 112.00 Z M-390.00, 104.00 Z",
  );
});
