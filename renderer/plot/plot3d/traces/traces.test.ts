/*
 * Checks the traces through build3dTraces, as the chart would receive them, instead of calling
 * single builders. Items come from the presets with a few fields overridden, so some expected
 * values, such as the range from -10 to 10, are those of the presets. The arrow is judged by its
 * geometry: how far its vertices reach along the vector, and how many triangles it has.
 */
import { expect, test } from "vitest";
import type { ChartTrace } from "../../charts/types.ts";
import type { Plot3dResultData } from "../../worker/types.ts";
import { plot3dItemPresets } from "../plot3dItemPresets.ts";
import type { Plot3dExpression, SurfaceItem, VectorItem } from "../types.ts";
import { build3dTraces } from "./build3dTraces.ts";

const build = (expression: Plot3dExpression, resultdata: Plot3dResultData): readonly ChartTrace[] =>
  build3dTraces([{ type: "ok", expStr: "", expression, resultdata }]);

const surface = plot3dItemPresets.create("surface") as SurfaceItem;
/**
 * The NaN is a point without a value; the floor lines have to span 2 to 4 in spite of it.
 */
const heights: Plot3dResultData = {
  type: "surface",
  x: [0, 1],
  y: [0, 1],
  z: [
    [2, NaN],
    [4, 3],
  ],
};
const lines = (trace: ChartTrace | undefined) => Object.keys(trace?.contours as object);

test("the lines of a surface", () => {
  const floor = { ...surface, contours: "z", contoursSteps: 4 } as const;
  // Four steps over the heights 2 to 4 make a size of 0.5.
  expect(build(floor, heights)[0]?.contours).toMatchObject({
    x: { start: -10, end: 10, color: "rgba(74,74,74,1)" },
    z: { start: 2, end: 4, size: 0.5, project: { z: true } },
  });
  const bare = { ...floor, solidTypeProps: { showFrame: false } };
  expect(lines(build(bare, heights)[0])).toEqual(["z"]);
  // The hidden frame of bare must not matter here: a wireframe keeps its x and y lines.
  const [white, grid] = build({ ...bare, subType: "wireframe" }, heights);
  expect(white?.hidesurface).toBe(undefined);
  expect(lines(grid)).toEqual(["x", "y", "z"]);
});

test("a single colour is a whole scale, but for lines", () => {
  const colorScale = { type: "color", value: [1, 2, 3] } as const;
  const points = { x: [0], y: [0], z: [5] };
  expect(build({ ...surface, colorScale }, heights)[0]?.colorscale).toEqual([
    [0, "rgb(1,2,3)"],
    [1, "rgb(1,2,3)"],
  ]);
  const curve = plot3dItemPresets.create("parametric-curve");
  const samples = { type: "parametric-curve", ...points } as const;
  // The heights themselves are the colours, one for each point.
  expect(build(curve, samples)[0]?.line).toMatchObject({ color: [5], colorscale: "RdBu" });
  const plain = { ...curve, lineStyle: { colorScale } } as Plot3dExpression;
  // Compared as a whole, so that a leftover colorscale would fail.
  expect(build(plain, samples)[0]?.line).toEqual({
    width: 5,
    autocolorscale: false,
    color: "rgb(1,2,3)",
  });
});

// Also straight down, where no axis is left to turn the arrow about.
test.each([
  { x: 0, y: 8, z: 0 },
  { x: 0, y: -8, z: 0 },
  { x: 8, y: 0, z: 0 },
  { x: 0, y: 0, z: -8 },
])("an arrow reaches from tail to head along $x, $y, $z", (p2) => {
  const vector = { ...plot3dItemPresets.create("vector"), size: 0.1 } as VectorItem;
  const p1 = { x: 0, y: 0, z: 0 };
  const [arrow, marks] = build(vector, { type: "vector", p1, p2 });
  const { i, x, y, z } = arrow as unknown as Record<"i" | "x" | "y" | "z", readonly number[]>;
  // Projects each vertex onto the direction of the vector. All heads lie 8 away from the origin,
  // so dividing by 8 gives a distance in scene units.
  const along = x.map((_, vertex) => {
    const [vx = 0, vy = 0, vz = 0] = [x[vertex], y[vertex], z[vertex]];
    return (vx * p2.x + vy * p2.y + vz * p2.z) / 8;
  });
  expect(Math.min(...along)).toBeCloseTo(0);
  // Half of the head lies beyond its point.
  expect(Math.max(...along)).toBeCloseTo(8 + 0.3125);
  // Eight sides of two triangles make 16 for each band between rings. The head has three bands,
  // two of them due to its floor, and the shaft has one.
  expect(i).toHaveLength(48 + 16);
  expect(marks?.x).toHaveLength(8);
});

test("without anything to draw there is still a scene", () => {
  expect(build3dTraces([])).toMatchObject([{ type: "surface", opacity: 0 }]);
});
