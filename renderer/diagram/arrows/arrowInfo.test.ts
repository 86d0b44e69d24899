/*
 * Checks the numbers that the arrow builders return, without drawing anything. The table covers
 * how each kind of shaft is divided; the tests after it cover the corners of double lines, the
 * size and direction of tips, and segments shorter than their tip. Most coordinates are simple
 * enough to check by hand, as the lines run along the axes.
 */
import { expect, test } from "vitest";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { at } from "../diagramFixture.ts";
import { type ArrowLook, buildBezierArrowInfo, buildStraightArrowInfo } from "./arrowInfo.ts";
import { centerDeltaFromArrowHead } from "./arrowTips.ts";

const straight = (length: number) => [at(0, 0), at(length, 0)];
const corner = [at(0, 0), at(50, 0), at(50, 50)];
/**
 * A shaft drawn from its points alone has no lines, so an empty list here means a plain polyline
 * and not that nothing is drawn.
 */
const getPieces = (points: readonly Point[], look: ArrowLook) =>
  (buildStraightArrowInfo(points, look).pathsInfo.lines ?? []).map(geometry.roundPath);
/**
 * Only x is compared. A mark stands upright on the line, so both of its ends have the same x, as
 * in [10, 10].
 */
const places = (points: readonly Point[], look: ArrowLook) =>
  getPieces(points, look).map(({ p1, p2 }) => [p1.x, p2.x]);

// A gap of 20 around the middle of 100 runs from 40 to 60. Around the position 0 its first half
// falls off the line, and the rest begins at 10.
test.each<[string, readonly Point[], ArrowLook, unknown]>([
  [
    "a gap in the middle",
    straight(100),
    { settings: { breakWidth: 20 } },
    [
      [0, 40],
      [60, 100],
    ],
  ],
  [
    "a gap that begins before the line",
    straight(100),
    { settings: { breakWidth: 20, breakPositionPercentage: 0 } },
    [[10, 100]],
  ],
  ["no gap in a bent line", corner, { settings: { breakWidth: 20 } }, []],
  [
    "half waves and what is left",
    straight(23),
    { shaft: "~" },
    [
      [0, 5],
      [5, 10],
      [10, 15],
      [15, 20],
      [20, 23],
    ],
  ],
  [
    "marks up to the end, not on it",
    straight(30),
    { shaft: "|" },
    [
      [10, 10],
      [20, 20],
    ],
  ],
  [
    "marks without a distance",
    straight(3),
    { shaft: "|", settings: { separatorDistance: 0 } },
    [
      [1, 1],
      [2, 2],
    ],
  ],
  ["a name of a later version", straight(30), { shaft: "x" as "-" }, []],
])("shaft: %s", (_, points, look, expected) => {
  expect(places(points, look)).toEqual(expected);
});

test("the sides of a double line meet at its corners", () => {
  // The sides lie 1.5 away from the line. At the corner the outer one runs on to 51.5 and the
  // inner one stops at 48.5.
  const lines = getPieces(corner, { shaft: "2-" });
  expect(lines.map(({ p1, p2 }) => [p1, p2])).toEqual([
    [at(0, -1.5), at(51.5, -1.5)],
    [at(51.5, -1.5), at(51.5, 50)],
    [at(0, 1.5), at(48.5, 1.5)],
    [at(48.5, 1.5), at(48.5, 50)],
  ]);
});

test("a double chevron points forward and is as large as it should be", () => {
  const { headInfo } = buildStraightArrowInfo(straight(100), { head: ">>" });
  expect(headInfo?.rotation).toBe(180);
  const box = geometry.genericLinesBbox(headInfo?.lines ?? []);
  expect(box.p1.x).toBe(0);
  expect(box.p2.x).toBeCloseTo(17.64);
  expect(box.p2.y).toBeCloseTo(3.29);
  const wide = buildStraightArrowInfo(straight(100), { head: "2>>", thickness: 2 }).headInfo;
  expect(geometry.genericLinesBbox(wide?.lines ?? []).p2.y).toBeCloseTo(4.9 * 1.3);
});

test("tips face the way of their part of the line", () => {
  // The last part of the corner runs down, so 90 turns a backward head up. The tip at the bend
  // takes the direction of the part before it when it points forward (180), and of the part after
  // it when it points backward (90).
  const look: ArrowLook = { head: "<<", middle: ">", bpHead: ">>" };
  const forward = buildStraightArrowInfo(corner, look);
  expect(forward.headInfo?.rotation).toBe(90);
  expect(forward.middleInfo?.map(({ p }) => p)).toEqual([at(25, 0), at(50, 25)]);
  expect(forward.bpHeadInfo).toMatchObject([{ p: at(50, 0), rotation: 180 }]);
  const backward = buildStraightArrowInfo(corner, { bpHead: "<<" });
  expect(backward.bpHeadInfo).toMatchObject([{ rotation: 90 }]);
  const centred = buildStraightArrowInfo(straight(100), { middle: ">", mVer: 1 });
  expect(centred.middleInfo?.[0]?.p.x).toBeCloseTo(56);
  expect(centerDeltaFromArrowHead("<", { thickness: 3, headScale: 1 })).toBeCloseTo(-10.6);
});

test("a tip that is longer than its segment takes all of it", () => {
  // The first segment of 3 is used up by the tail, so the shaft starts at the next vertex.
  const { pathsInfo } = buildStraightArrowInfo([at(0, 0), at(3, 0), at(50, 0)], { tail: ">>" });
  expect(pathsInfo.points).toEqual([at(3, 0), at(50, 0)]);

  // Control points at a third and two thirds make the curve a straight run of even speed.
  const curve = (x: number, length: number) => ({
    ...{ p1: at(x, 0), cp: at(x + length / 3, 0) },
    ...{ cp2: at(x + (2 * length) / 3, 0), p2: at(x + length, 0) },
  });
  // The head takes the whole last curve of 3, so it sits at 50, where the first curve ends.
  const short = buildBezierArrowInfo([curve(0, 50), curve(50, 3)], { head: "<<" });
  expect(short.pathsInfo.lines).toEqual([curve(0, 50)]);
  expect(short.headInfo?.p).toEqual(at(50, 0));
});
