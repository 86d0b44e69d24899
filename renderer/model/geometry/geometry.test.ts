/*
 * Checks the functions behind `geometry` on small figures whose answers can be worked out by hand.
 * The two tables hold finished results beside the expected ones, so their calls run while the file
 * loads, and an error thrown there stops more than its own row. The other tests feed the result of
 * one function into another, for example splitting a curve and measuring its parts. The figures
 * declared at the top are shared by several tests and are not changed by them.
 */
import { expect, test } from "vitest";
import type { Point } from "../records/types.ts";
import type { CubicBezierData, EllipseData, LineData } from "./genericLines.ts";
import { geometry } from "./geometry.ts";

const at = (x: number, y: number): Point => ({ x, y });
const line = (x1: number, y1: number, x2: number, y2: number): LineData => ({
  p1: at(x1, y1),
  p2: at(x2, y2),
});
/**
 * The replacer meets each number at whatever depth it lies, so 31.6227 becomes 31.62. Minus zero
 * comes back as 0, which matters because toEqual tells the two apart.
 */
const rounded = (value: unknown) =>
  JSON.parse(
    JSON.stringify(value, (_key, part) =>
      typeof part === "number" ? geometry.round2(part) + 0 : part,
    ),
  );

/**
 * Its top lies at half the parameter, at three quarters of the control points' height: y = -30, x
 * = 50.
 */
const arch: CubicBezierData = { p1: at(0, 0), cp: at(0, -40), cp2: at(100, -40), p2: at(100, 0) };
/**
 * Four cubics, clockwise from the left: the first goes from (-50, 0) up to (0, -50).
 */
const circle = geometry.ellipseToCubicBeziers(at(-50, -50), at(50, 50));
/**
 * A circle of radius 50, so a crossing at y = 30 falls on x = ±40.
 */
const ellipse: EllipseData = { center: at(0, 0), end1: at(50, 0), end2: at(0, 50) };

// Some rows guard a special case. The line just above 0° has an angle near 354°, which rounds to
// the eighth direction and must wrap to the first. The rectangle is 120 wide in a space of 100, so
// its right edge is kept at 100 and the left one hangs out at -20. The turned ellipse reaches
// √(30² + 10²) = 31.62 each way.
test.each([
  ["a line near 0°", geometry.snapLinePoint45(at(0, 0), at(10, 3)), at(10, 0)],
  ["a line near 45°", geometry.snapLinePoint45(at(0, 0), at(10, 9)), at(10, 10)],
  ["a line near 90°", geometry.snapLinePoint45(at(0, 0), at(-2, 10)), at(0, 10)],
  ["a line just above 0°", geometry.snapLinePoint45(at(0, 0), at(10, -1)), at(10, 0)],
  ["sideways", geometry.calcTranslationExact(5, at(0, 0), at(3, 4)), { dx: 4, dy: -3 }],
  ["sideways of nothing", geometry.calcTranslationExact(5, at(1, 1), at(1, 1)), { dx: 0, dy: 5 }],
  ["a quarter turn", geometry.pointRotate(at(11, 10), at(10, 10), 90), at(10, 11)],
  ["an angle at a vertex", geometry.angleFrom3Points360(at(1, 0), at(0, -1), at(0, 0)), 270],
  ["a negative turn", geometry.addRotation360(undefined, -90), 270],
  ["a mirror line", geometry.reflectPointOverLine(at(4, 0), at(0, 0), at(5, 5)), at(0, 4)],
  [
    "a rectangle wider than its bounds",
    geometry.tryToFixInsideRectBounding(
      { left: -10, top: -5, right: 110, bottom: 5 },
      { left: 0, top: 0, right: 100 },
    ),
    { left: -20, top: 0, right: 100, bottom: 10 },
  ],
  ["the box of an arch", geometry.bezierBbox(arch), { p1: at(0, -30), p2: at(100, 0) }],
  [
    "the box of a turned ellipse",
    geometry.genericLinesBbox([{ center: at(0, 0), end1: at(30, 30), end2: at(-10, 10) }]),
    { p1: at(-31.62, -31.62), p2: at(31.62, 31.62) },
  ],
  [
    "ends repeated",
    geometry.removePointsDuplicationAtStartEnd([at(0, 0), at(0, 0), at(1, 0), at(2, 0), at(2, 0)]),
    [at(0, 0), at(1, 0), at(2, 0)],
  ],
])("%s", (_name, result, expected) => {
  // Only the result is rounded, so expected values are written with two decimals at most.
  expect(rounded(result)).toEqual(expected);
});

test("an ellipse runs over the top of its box", () => {
  const starts = geometry.ellipseToCubicBeziers(at(0, 0), at(20, 10)).map(({ p1 }) => p1);
  // The middles of the left, top, right and bottom sides, in this order; a reversed run would
  // start with the same point but go on to the bottom.
  expect(starts).toEqual([at(0, 5), at(10, 0), at(20, 5), at(10, 10)]);
});

test("a gap is cut out of lines and curves by their length", () => {
  const hundred = line(0, 0, 100, 0);
  // The gap of 10 around 50 reaches from 45 to 55.
  expect(rounded(geometry.insertBreakForPaths([hundred], 10, 0.5))).toEqual([
    line(0, 0, 45, 0),
    line(55, 0, 100, 0),
  ]);
  // A gap of no width still cuts the line in two.
  expect(geometry.insertBreakForPaths([hundred], 0, 0.5)).toHaveLength(2);
  // The gap runs from 30 to 70, so the middle segment, from 40 to 60, vanishes whole while its
  // neighbours are shortened.
  const across = [line(0, 0, 40, 0), line(40, 0, 60, 0), line(60, 0, 100, 0)];
  expect(rounded(geometry.insertBreakForPaths(across, 40, 0.5))).toEqual([
    line(0, 0, 30, 0),
    line(70, 0, 100, 0),
  ]);

  const total = geometry.pathLength(arch);
  // The gap is centred at 0.3 of the length, so each side loses half of it, 10.
  const parts = geometry.insertBreakForPaths([arch], 20, 0.3).map(geometry.pathLength);
  expect(rounded(parts)).toEqual(rounded([total * 0.3 - 10, total * 0.7 - 10]));
});

test("the sides of a double line meet at its corners", () => {
  const single = [line(0, 0, 10, 0)];
  expect(geometry.jointParallelLines(single, single)).toEqual({ lines1: single, lines2: single });

  const corner = [line(0, 0, 100, 0), line(100, 0, 100, 100)];
  // On the screen the corner turns right, so offset 5 gives its outer side and -5 its inner side.
  const side = (offset: number) =>
    corner.map(({ p1, p2 }) => geometry.parallelLine(p1, p2, offset));
  const { lines1, lines2 } = geometry.jointParallelLines(side(5), side(-5));
  expect(lines1.map(({ p2 }) => p2)).toEqual([at(105, -5), at(105, 100)]);
  expect(lines2.map(({ p2 }) => p2)).toEqual([at(95, 5), at(95, 100)]);
  // The outer lines end short of each other and are lengthened to (105, -5); the inner ones cross
  // at (95, 5) and are cut back. The mark sits on the second line, whose start was moved.
  expect([lines1[1]?.startPointScale, lines2[1]?.startPointScale]).toEqual(["extend", "reduce"]);
});

test("lengths, places and directions along a curve", () => {
  const quarter = circle[0] as CubicBezierData;
  expect(geometry.cubicBezierLength(quarter)).toBeCloseTo((50 * Math.PI) / 2, 1);
  // Half of the quarter's length, then 10 to the left of the direction of travel, which is
  // outwards here: 50 + 10 from the centre.
  const middle = geometry.pointAtDistanceCubic(quarter, (50 * Math.PI) / 4, 10);
  expect(geometry.distance2Points(at(0, 0), middle)).toBeCloseTo(60, 1);
  expect(geometry.angleStartPointOfCubicLine360(quarter)).toBe(270);
  // With the second control point on the end, the two give no direction, so it has to come from
  // the first control point.
  const pointed = { ...quarter, cp2: quarter.p2 };
  expect(geometry.angleEndPointOfCubicLine360(pointed)).toBeCloseTo(
    geometry.angleFrom2Points360P(quarter.cp, quarter.p2),
  );
});

test("the nearest point of a curve and the two parts it cuts", () => {
  const { location, distance } = geometry.nearestPointOnBezier(at(50, -50), arch);
  expect([location, distance]).toEqual([expect.closeTo(0.5), expect.closeTo(20)]);
  const [first, second] = geometry.splitBezier(arch, location);
  expect(rounded([first?.p2, second?.p1])).toEqual([at(50, -30), at(50, -30)]);
  // A cut at the very end leaves no second part.
  expect(geometry.splitBezier(arch, 1)).toEqual([arch, undefined]);
});

test("a parallel curve keeps its distance", () => {
  // An S shape, which bends to one side and then to the other, so the parallel has to be wide in
  // one bend and tight in the other.
  const wave = { p1: at(0, 0), cp: at(60, -90), cp2: at(60, 90), p2: at(120, 0) };
  const parallel = geometry.parallelCubicBezier(wave, 4);
  for (const part of parallel) {
    for (const t of [0, 0.3, 0.5, 0.8]) {
      // The rest of a part cut at t starts at the point for t, which makes this a way to sample
      // the curve.
      const [, rest] = geometry.splitPath(part, t);
      const { distance } = geometry.nearestPointOnBezier(rest.p1, wave);
      expect(Math.abs(distance - 4)).toBeLessThan(0.1);
    }
  }
  // Keeps the accuracy above from being bought with a flood of tiny pieces.
  expect(parallel.length).toBeLessThan(20);
});

// The lines that end too early would meet at (5, 5), past the end of the first at (4, 4). The line
// that touches must give one point, not two. The two circles stand 60 apart, so they cross
// halfway, at x = 30.
test.each([
  ["two lines", geometry.intersectLineToLine(line(0, 0, 10, 10), line(0, 10, 10, 0)), [at(5, 5)]],
  ["parallel lines", geometry.intersectLineToLine(line(0, 0, 9, 0), line(0, 1, 9, 1)), []],
  [
    "lines that end too early",
    geometry.intersectLineToLine(line(0, 0, 4, 4), line(0, 10, 10, 0)),
    [],
  ],
  [
    "a line through a curve",
    geometry.intersectCubicBezierLineToLine(arch, line(50, -50, 50, 50)),
    [at(50, -30)],
  ],
  [
    "a line and an ellipse",
    geometry.intersectLineToEllipse(line(-90, 30, 90, 30), ellipse),
    [at(-40, 30), at(40, 30)],
  ],
  [
    "a line that touches an ellipse",
    geometry.intersectLineToEllipse(line(-90, 50, 90, 50), ellipse),
    [at(0, 50)],
  ],
  [
    "two ellipses",
    geometry.intersectEllipseToEllipse(ellipse, {
      center: at(60, 0),
      end1: at(110, 0),
      end2: at(60, 50),
    }),
    [at(30, -40), at(30, 40)],
  ],
  [
    "two curves",
    geometry.intersectCubicBezierLineToCubicBezier(arch, {
      p1: at(0, -30),
      cp: at(0, 10),
      cp2: at(100, 10),
      p2: at(100, -30),
    }),
    [at(5.81, -15), at(94.19, -15)],
  ],
])("where %s cross", (_name, points, expected) => {
  const found = rounded(points) as Point[];
  // The order of the crossings is no part of what is checked, so they are sorted first.
  expect(found.sort((a, b) => a.x - b.x || a.y - b.y)).toEqual(expected);
});

test("a line cuts a curve into parts, or leaves none", () => {
  const parts = geometry.splitBezierByLine(arch, line(-10, -15, 110, -15));
  expect(parts).toHaveLength(3);
  // Compared without rounding: neighbouring parts must share exactly the same point, or the curve
  // would show a seam.
  expect(parts[0]?.p2).toEqual(parts[1]?.p1);
  expect(geometry.splitBezierByLine(arch, line(-10, -50, 110, -50))).toEqual([]);
});

test("the joints of a chain move and stay smooth", () => {
  // Three sides of a closed triangle. The control points are steps (dx, dy) here, not places.
  const chain = geometry.pointsToLines([at(0, 0), at(10, 0), at(10, 10)], true).map((side) => ({
    ...side,
    cp: { dx: 1, dy: 2 },
    cp2: { dx: 3, dy: 4 },
  }));
  const moved = geometry.moveCubicBeizerPoint(chain, 0, at(-5, -5), true);
  // In a closed chain joint 0 is the start of the first side and the end of the last, so both must
  // move.
  expect([moved[0]?.p1, moved[2]?.p2]).toEqual([at(-5, -5), at(-5, -5)]);
  expect(geometry.moveCubicBeizerPoint(chain, 3, at(-5, -5), false)[2]?.p2).toEqual(at(-5, -5));

  // Each first control step becomes the mirrored second step of the side before, 3 to -3; the open
  // chain's first side has none before it and keeps 1.
  expect(geometry.smoothBeziers(chain, false).map(({ cp }) => cp.dx)).toEqual([1, -3, -3]);
  const fromCurrent = geometry.smoothBeziersFromCurrentPoint(chain, false);
  // The other way round: the second step mirrors the first step of the side that follows, and the
  // last side keeps its 3.
  expect(fromCurrent.map(({ cp2 }) => cp2.dx)).toEqual([-1, -1, 3]);
});

// Ends in one place give neither a length nor a direction to measure by, yet the point must
// survive the round trip.
test.each([
  ["apart", at(0, 0), at(30, 40)],
  ["in one place", at(5, 5), at(5, 5)],
])("a connection's control point comes back from its stored form, its ends %s", (_n, from, to) => {
  const stored = geometry.toRelativeControlPoint(at(12, -7), from, to);
  expect(rounded(geometry.toAbsoluteConnectionControlPoint(stored, from, to))).toEqual(at(12, -7));
});
