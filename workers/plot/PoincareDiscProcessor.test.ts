/*
 * Checks phase portraits whose features are known from the mathematics. `run` calls the processor
 * without variables, and the tests pick regions out of the result by position, so they depend on
 * the order in which it lists them. Directions at infinity are compared as sorted degrees, paths
 * by their energy or by the distance between neighbouring points.
 */
import { expect, test } from "vitest";
import type { PoincareExpression } from "../../renderer/plot/types.ts";
import { PoincareDiscProcessor } from "./PoincareDiscProcessor.ts";

const run = (p: string, q: string, settings: Partial<PoincareExpression> = {}) =>
  PoincareDiscProcessor.runSingle(
    p,
    q,
    {},
    {
      type: "poincare-disc",
      model: { id: "p", lines: [] },
      qmodel: { id: "q", lines: [] },
      ...settings,
    },
  );

const toAngles = (points: readonly { readonly x: number; readonly y: number }[] = []) =>
  points.map(({ x, y }) => (Math.atan2(y, x) * 180) / Math.PI).sort((a, b) => a - b);

const closeTo = (numbers: readonly number[]) => numbers.map((number) => expect.closeTo(number, 3));

test("a saddle rests in the middle and at infinity in four directions", () => {
  // Without trajectories the rim is followed directly by the equilibria and the arrows of the rim.
  const [, finite = [], boundary, arrows = []] = run("x", "-y", { showEquilibria: true });
  expect(finite).toEqual([{ x: expect.closeTo(0), y: expect.closeTo(0) }]);
  expect(toAngles(boundary)).toEqual(closeTo([-90, 0, 90, 180]));
  // Even entries are the places of the arrows, odd ones their directions.
  expect(toAngles(arrows.filter((_, index) => index % 2 === 0))).toEqual(
    closeTo([-135, -45, 45, 135]),
  );
});

test("a centre only turns", () => {
  // The flow turns clockwise at the same rate in every direction. With no rest to lie between, one
  // arrow is put at angle 0, pointing down.
  const [, , boundary, arrows] = run("y", "-x");
  expect(boundary).toEqual([]);
  expect(arrows).toEqual([
    { x: 1, y: 0 },
    { x: -Math.PI / 2, y: 0 },
  ]);
});

test("rests at infinity on both sides of angle 0 are one", () => {
  // The turning changes its sign at about -0.14 degrees, between the last sampled direction, 359.5
  // degrees, and the first. The search must wrap around to find it.
  const [, , boundary] = run("x", "(y-0.05x)*(y+0.05x)*x/(x^2+y^2)");
  expect(toAngles(boundary).some((angle) => Math.abs(angle) < 4)).toBe(true);
  expect(boundary?.length).toBeLessThanOrEqual(4);
});

test("trajectories run both ways, from a place inside the disc", () => {
  const trajectories = [
    { x0: 0.3, y0: 0 },
    { x0: 0.99, y0: 0.2 },
    { x0: 0, y0: 0 },
  ];
  const settings = { trajectories, maxSteps: 100, showBoundaryEquilibria: false };
  const regions = run("y", "-x-x^3", settings);
  // The rim comes first, then four regions for each trajectory: 101 points are the start and 100
  // steps. The second start lies outside the disc, as 0.99² + 0.2² > 1, and the third rests at the
  // origin. The final 4 are two arrows on the rim, drawn although the equilibria are hidden.
  expect(regions.map(({ length }) => length)).toEqual([
    ...[65, 101, 101, 1, 2],
    ...[0, 0, 1, 0],
    ...[2, 2, 1, 0],
    4,
  ]);
  // The energy stays the same on an orbit.
  const getEnergy = (point = { x: 0, y: 0 }) => {
    // Takes a point of the disc back to the plane, where x² is the disc's x² divided by this.
    const scale = 1 - point.x ** 2 - point.y ** 2;
    const [x2, y2] = [point.x ** 2 / scale, point.y ** 2 / scale];
    return y2 / 2 + x2 / 2 + x2 ** 2 / 4;
  };
  expect(getEnergy(regions[1]?.at(-1))).toBeCloseTo(getEnergy(regions[1]?.[0]), 8);
});

test.each([
  ["predator and prey", "x*(1-y)", "y*(x-1)"],
  ["a flow much faster than its steps", "-300x", "-y"],
  ["one that reaches infinity", "x^2", "y"],
])("no orbit jumps across the disc: %s", (_, p, q) => {
  const places = [-0.6, 0.1, 0.6];
  const trajectories = places.flatMap((x0) => places.map((y0) => ({ x0, y0 })));
  const regions = run(p, q, { trajectories, showBoundaryEquilibria: false });
  // Skips the rim and takes the forward and backward path from each group of four regions.
  const paths = trajectories.flatMap((_, index) => regions.slice(1 + index * 4, 3 + index * 4));
  const ways = paths.flatMap((path) =>
    path.flatMap(({ x, y }, index) => {
      const before = path[index - 1];
      return before ? [Math.hypot(x - before.x, y - before.y)] : [];
    }),
  );
  // Guards the next check, which would pass if there were no paths.
  expect(ways.length).toBeGreaterThan(1000);
  expect(Math.max(...ways)).toBeLessThan(0.06);
});
