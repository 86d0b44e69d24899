/*
 * Turns the formulas of each item into the numbers for one kind of 3D chart. `runWithRequest`
 * starts the time budget, lets `sample` pick the work by the kind of expression, and wraps the
 * data or a readable message in a result. Formulas are evaluated on evenly counted ranges, whose
 * sizes are capped here. The budget is shared between items, so they have to run one after the
 * other.
 */
import type { Plot3dRange, VectorFieldItem } from "../../renderer/plot/plot3d/types.ts";
import type {
  Plot3dRequestItem,
  Plot3dResponse,
  Plot3dResult,
  Plot3dResultData,
  Point3d,
  PointColumns,
} from "../../renderer/plot/worker/types.ts";
import { explainFailure } from "./explainFailure.ts";
import {
  PlotExpressionEvaluator,
  type SamplingVariables,
} from "./formula/PlotExpressionEvaluator.ts";
import { samplingBudget } from "./formula/samplingBudget.ts";
import { marchingCubes } from "./marchingCubes.ts";
import { numberListParser } from "./numberListParser.ts";
import { spacedValues } from "./spacedValues.ts";

/**
 * The budget is started again with this for each item, so an item doesn't inherit the time that an
 * earlier one used.
 */
const millisecondsPerItem = 5000;
/**
 * For each axis, so a surface has at most 100 * 100 heights and an implicit surface a grid of 100
 * * 100 * 100.
 */
const maxSamples = 100;
/**
 * For each axis as well, which allows up to 125,000 vectors.
 */
const maxVectors = 50;

type Formula = (a: number, b?: number, c?: number) => number;

/**
 * Samples the items of a plot in space. Where a formula has no value a surface or curve has NaN, which
 * the chart leaves out.
 */
export const Plot3dProcessor = {
  // `map` calls the method detached from its object and with extra arguments, so `runWithRequest`
  // must not use `this` or gain a second parameter.
  handleMessageData: (items: readonly Plot3dRequestItem[]): Plot3dResponse => ({
    responseType: "plotly-3d-func",
    expressions: items.map(Plot3dProcessor.runWithRequest),
  }),

  runWithRequest(item: Plot3dRequestItem): Plot3dResult {
    samplingBudget.start(millisecondsPerItem);
    const { expStr, expression } = item;
    try {
      return { expStr, expression, type: "ok", resultdata: sample(item) };
    } catch (error) {
      // A failure stays with its own item; the others still get their data.
      return { expStr, expression, type: "error", message: explainFailure(error) };
    }
  },
};

function sample(item: Plot3dRequestItem): Plot3dResultData | undefined {
  const { expStr, expStr2 = "", expStr3 = "", expression } = item;
  // Makes one evaluator for each of the three texts and reuses it for all samples. Infinite values
  // become NaN here, so callers need no check of their own.
  const compile = (variables: SamplingVariables): readonly [Formula, Formula, Formula] => {
    const [first, second, third] = [expStr, expStr2, expStr3].map((text) => {
      const evaluator = new PlotExpressionEvaluator(variables, text);
      return (a: number, b?: number, c?: number) => finiteOrNaN(evaluator.evaluate(a, b, c));
    });
    return [first, second, third] as [Formula, Formula, Formula];
  };
  switch (expression.type) {
    case "surface": {
      const height = new PlotExpressionEvaluator("xy", expStr);
      const x = getSamples(expression.xRange);
      const y = getSamples(expression.yRange);
      // The outer list goes by y: `z[row][column]` belongs to `y[row]` and `x[column]`.
      const z = y.map((atY) => x.map((atX) => finiteOrNaN(height.evaluate(atX, atY))));
      return { type: "surface", x, y, z };
    }
    case "implicit": {
      const { xRange: x, yRange: y, zRange: z } = expression;
      const formula = new PlotExpressionEvaluator("xyz", expStr);
      // The values go in as they are, infinite ones included, unlike those of the other kinds.
      const mesh = marchingCubes(
        [countSamples(x), countSamples(y), countSamples(z)],
        (atX, atY, atZ) => formula.evaluate(atX, atY, atZ),
        { x: x.from, y: y.from, z: z.from },
        { x: x.to, y: y.to, z: z.to },
      );
      return { type: "implicit", ...mesh };
    }
    case "parametric":
      return runPlotParametric(
        compile("uv"),
        getSamples(expression.uRange),
        getSamples(expression.vRange),
      );
    case "parametric-curve": {
      const formulas = compile("u");
      const [x, y, z] = formulas.map((compute) =>
        getSamples(expression.uRange).map((u) => compute(u)),
      );
      return { type: "parametric-curve", x, y, z } as { type: "parametric-curve" } & PointColumns;
    }
    case "point-list":
      return { type: "point-list", ...toColumns(readPoints(expStr)) };
    case "vector": {
      // Missing points become the origin: "1 2" holds no complete point, so both ends lie there.
      const [p1 = origin, p2 = origin] = readPoints(expStr);
      return { type: "vector", p1, p2 };
    }
    case "vector-field":
      return runVectorField(compile("xyz"), expression);
    default:
      // An unknown kind is not an error: the result is "ok" without data.
      return undefined;
  }
}

/** A pole would stretch the whole scene. */
const finiteOrNaN = (value: number): number => (Number.isFinite(value) ? value : Number.NaN);

/**
 * `step` holds the wanted number of samples: 500 becomes 100, 2.6 becomes 3 and -4 becomes 0.
 */
const countSamples = ({ step }: Plot3dRange) => Math.max(Math.round(Math.min(step, maxSamples)), 0);

const getSamples = (range: Plot3dRange) => spacedValues(range.from, range.to, countSamples(range));

function runPlotParametric(
  formulas: readonly [Formula, Formula, Formula],
  us: readonly number[],
  vs: readonly number[],
): Plot3dResultData {
  // u runs fastest, so the vertex of a row and column has the index `row * us.length + column`.
  // Vertices without a value stay in the columns, since leaving them out would shift the indices
  // that the triangles use.
  const [x, y, z] = formulas.map((compute) => vs.flatMap((v) => us.map((u) => compute(u, v))));
  const columns = { x, y, z } as PointColumns;
  const mesh = { i: [] as number[], j: [] as number[], k: [] as number[] };
  // One NaN makes the sum NaN, so a single check covers the three coordinates.
  const hasPlace = (vertex: number) =>
    Number.isFinite(
      (columns.x[vertex] as number) + (columns.y[vertex] as number) + (columns.z[vertex] as number),
    );
  const addTriangle = (i: number, j: number, k: number) => {
    if (![i, j, k].every(hasPlace)) return;
    mesh.i.push(i);
    mesh.j.push(j);
    mesh.k.push(k);
  };
  // Stops one short of the end, as a cell needs a next row and column. With fewer than two values
  // in a direction there are no triangles.
  for (let row = 0; row + 1 < vs.length; row++) {
    for (let column = 0; column + 1 < us.length; column++) {
      const corner = row * us.length + column;
      const above = corner + us.length;
      // Both triangles share the diagonal from `corner` to `above + 1`. With three values of u,
      // row 1 and column 0 give (3, 7, 6) and (3, 7, 4). If vertex 6 has no place, the second one
      // remains.
      addTriangle(corner, above + 1, above);
      addTriangle(corner, above + 1, corner + 1);
    }
  }
  return { type: "parametric", ...columns, ...mesh, uLength: us.length, vLength: vs.length };
}

// Points

const origin: Point3d = { x: 0, y: 0, z: 0 };

function readPoints(text: string): readonly Point3d[] {
  const numbers = numberListParser.runPoints(text, {}, 3);
  // Numbers left over after the last full group of three are dropped: seven numbers make two
  // points.
  return Array.from({ length: Math.floor(numbers.length / 3) }, (_, index) => {
    const [x, y, z] = numbers.slice(index * 3) as [number, number, number];
    return { x, y, z };
  });
}

const toColumns = (points: readonly Point3d[]): PointColumns => ({
  x: points.map(({ x }) => x),
  y: points.map(({ y }) => y),
  z: points.map(({ z }) => z),
});

// Vector fields

function runVectorField(
  formulas: readonly [Formula, Formula, Formula],
  { xRange, yRange, zRange }: VectorFieldItem,
): Plot3dResultData {
  const [xrun, yrun, zrun] = [xRange, yRange, zRange].map(getVectorPositions) as [
    readonly number[],
    readonly number[],
    readonly number[],
  ];
  // x runs slowest and z fastest. A component without a value becomes 0, so that the lists keep
  // one entry for each place.
  const [i, j, k] = formulas.map((compute) =>
    xrun.flatMap((x) => yrun.flatMap((y) => zrun.map((z) => compute(x, y, z) || 0))),
  ) as [number[], number[], number[]];
  return { type: "vector-field", xrun, yrun, zrun, i, j, k };
}

/**
 * A missing range or a missing part of one takes these defaults. The count is kept from 1 to 50,
 * so an axis has at least one position even for a `step` of 0.
 */
const getVectorPositions = ({ from = -20, to = 20, step = 10 }: Partial<Plot3dRange> = {}) =>
  spacedValues(from, to, Math.min(Math.max(step, 1), maxVectors));
