/*
 * Runs formulas through the processor and checks the numbers that a chart would draw. `run` fills
 * in a model, throws if the result is an error, and otherwise hands the sampled data to the test.
 * The meshes of implicit surfaces are checked by their geometry: edges must pair up, and no
 * triangle may stand like a wall. The other kinds are compared with counts or values worked out by
 * hand.
 */
import { expect, test } from "vitest";
import type { Plot3dExpression } from "../../renderer/plot/plot3d/types.ts";
import { Plot3dProcessor } from "./Plot3dProcessor.ts";

function run(expression: object, expStr: string, expStr2?: string, expStr3?: string) {
  const result = Plot3dProcessor.runWithRequest({
    expStr,
    expStr2,
    expStr3,
    expression: { model: { id: "f", lines: [] }, ...expression } as unknown as Plot3dExpression,
  });
  if (result.type === "error") throw new Error(result.message);
  return result.resultdata as unknown as Samples;
}

/** Whichever of them the kind has. */
type Samples = Readonly<
  Record<"x" | "y" | "z" | "i" | "j" | "k" | "xrun" | "yrun" | "zrun", number[]>
>;

/**
 * `step` is a number of samples, not a distance: `range(0, 2, 3)` gives 0, 1, 2.
 */
const range = (from: number, to: number, step: number) => ({ from, to, step });

test("a surface has one row for each y, and gaps where it has no value", () => {
  const surface = { type: "surface", xRange: range(0, 2, 3), yRange: range(10, 40, 4) };
  expect(run(surface, "x+y")).toMatchObject({
    x: [0, 1, 2],
    y: [10, 20, 30, 40],
    z: expect.arrayContaining([[40, 41, 42]]),
  });
  expect(run(surface, "sqrt(x-1)").z).toContainEqual([Number.NaN, 0, 1]);
  expect(run(surface, "1/x").z).toContainEqual([Number.NaN, 1, 0.5]);
  expect(run({ ...surface, xRange: range(0, 1, 500) }, "x").x).toHaveLength(100);
});

test.each([
  ["a sphere", "x^2+y^2+z^2-1", 2],
  [
    "surfaces that meet the cells in every way",
    "sin(5x)*sin(4y)+sin(6z)*sin(3x+y)+0.01",
    undefined,
  ],
])("an implicit surface has no holes: %s", (_, formula, characteristic) => {
  const side = range(-2.013, 2, 15);
  const mesh = run({ type: "implicit", xRange: side, yRange: side, zRange: side }, formula);
  // Corners are compared by place, rounded to six decimals, because one place may be stored as
  // several vertices.
  const name = (vertex = 0) =>
    [mesh.x[vertex], mesh.y[vertex], mesh.z[vertex]].map((value) => value?.toFixed(6)).join();
  const isAtBorder = (vertex = 0) =>
    [mesh.x[vertex], mesh.y[vertex], mesh.z[vertex]].some(
      (value = 0) => value < -2.0129 || value > 1.9999,
    );
  // Two neighbours run along their common edge in opposite directions.
  const edges = new Map<string, number>();
  for (const [index, i] of mesh.i.entries()) {
    const ring = [i, mesh.j[index], mesh.k[index], i];
    for (let corner = 0; corner < 3; corner++) {
      const [from, to] = [ring[corner], ring[corner + 1]];
      // The box cuts the surface off here, so such an edge may belong to a single triangle.
      if (isAtBorder(from) && isAtBorder(to)) continue;
      const isForward = name(from) < name(to);
      const edge = isForward ? `${name(from)} ${name(to)}` : `${name(to)} ${name(from)}`;
      // Two triangles that share an edge add 1 and -1, which leaves 0. A hole leaves 1 or -1, and
      // so does a neighbour that is turned the wrong way leave 2 or -2.
      edges.set(edge, (edges.get(edge) ?? 0) + (isForward ? 1 : -1));
    }
  }
  expect(mesh.i.length).toBeGreaterThan(100);
  expect([...edges.values()].filter((sum) => sum !== 0)).toEqual([]);
  if (characteristic === undefined) return;
  const vertices = new Set(mesh.x.map((_, vertex) => name(vertex)));
  // Corners minus edges plus triangles is 2 for a closed surface like a sphere. The count holds
  // because a sphere of radius 1 stays clear of the border, so no edge was skipped.
  expect(vertices.size - edges.size + mesh.i.length).toBe(characteristic);
});

test.each([
  ["a pole", "z-1/x", 10],
  ["a step", "z-floor(x)", 0.01],
])("an implicit surface has no wall at %s", (_, formula, steepest) => {
  const side = range(-2.013, 2, 20);
  const { i, j, k, x, z } = run(
    { type: "implicit", xRange: side, yRange: side, zRange: side },
    formula,
  );
  const slopes = i.map((first, index) => {
    const corners = [first, j[index] as number, k[index] as number];
    const [xs, zs] = [x, z].map((axis) => corners.map((corner) => axis[corner] as number));
    const getExtent = (values: readonly number[] = []) => Math.max(...values) - Math.min(...values);
    // A triangle with no extent in x would divide by zero; the tiny divisor turns it into a huge
    // slope, which fails the test.
    return getExtent(zs) / (getExtent(xs) || 1e-9);
  });
  // Without triangles the maximum below would be -Infinity and pass.
  expect(slopes.length).toBeGreaterThan(100);
  // Inside the box z = 1/x has |x| of about 0.5 or more, where its slope is about 4 at most. The
  // pieces of the step are flat.
  expect(Math.max(...slopes)).toBeLessThan(steepest);
});

test("a parametric surface leaves out the triangles without a place", () => {
  const grid = { type: "parametric", uRange: range(0, 6, 45), vRange: range(0, 1, 45) };
  const whole = run(grid, "u", "v", "u+v");
  // 45 * 45 vertices, and two triangles in each of the 44 * 44 cells.
  expect([whole.x.length, whole.i.length]).toEqual([2025, 3872]);
  // The root has a value from u = 3 on, which leaves at most 22 of the 44 columns of cells: 22 *
  // 44 * 2 = 1936.
  expect(run(grid, "u", "v", "sqrt(u-3)").i.length).toBeLessThan(2000);
});

test("points, vectors and fields", () => {
  expect(run({ type: "point-list" }, "3,3,3 4,5,6 7")).toMatchObject({
    x: [3, 4],
    y: [3, 5],
    z: [3, 6],
  });
  expect(run({ type: "vector" }, "(1,1,1) (3,2pi,3)")).toMatchObject({
    p1: { x: 1, y: 1, z: 1 },
    p2: { x: 3, y: 2 * Math.PI, z: 3 },
  });
  expect(run({ type: "vector" }, "1 2")).toMatchObject({ p1: { x: 0 }, p2: { x: 0 } });
  // A count of 0 still gives one y, and the missing z range falls back to ten places. z runs
  // fastest, so the first ten vectors share x = 0.
  const field = run(
    { type: "vector-field", xRange: range(0, 1, 2), yRange: range(5, 5, 0) },
    "x",
    "y",
    "z",
  );
  expect(field).toMatchObject({ xrun: [0, 1], yrun: [5] });
  expect(field.zrun).toHaveLength(10);
  expect(field.i).toEqual([...Array(10).fill(0), ...Array(10).fill(1)]);
});
