/*
 * Samples formulas in a square view from -5 to 5 and checks the regions that come back. Most tests
 * compare where the pieces of a curve begin and end, since cutting at poles, steps and the ends of
 * roots is the hard part. The others check the reading of point lists, the size of vector fields
 * and what happens to formulas that fail.
 */
import { expect, test } from "vitest";
import type { PlotExpression } from "../../renderer/plot/types.ts";
import type { MathPlotSettings, PlotRegion } from "../../renderer/plot/worker/types.ts";
import { Plot2dProcessor } from "./Plot2dProcessor.ts";

const range = { from: -5, to: 5 };
/**
 * The scale has to fit the rest: 400 pixels for 10 units are 40 a unit. At two samples a pixel a
 * curve of x gets 800 samples, about 0.0125 apart.
 */
const settings = {
  view: { viewWidth: 400, viewHeight: 400 },
  domainToViewScale: { x: 40, y: 40 },
  domain: { xDomain: range, yDomain: range },
} as MathPlotSettings;

/**
 * Without a type in the expression the formula is drawn as an ordinary curve of x.
 */
function run(expStr: string, expression: object = {}, expStr2?: string) {
  return Plot2dProcessor.runWithRequest({
    expStr,
    expStr2,
    expression: { model: { id: "f", lines: [] }, ...expression } as PlotExpression,
    settings,
    variables: { a: 2 },
  });
}

function sample(...args: Parameters<typeof run>): readonly PlotRegion[] {
  const result = run(...args);
  // Thrown here, the message of a failed formula shows up in the test's output.
  if (result.type === "error") throw new Error(result.message);
  return result.regions;
}

/**
 * An empty region gives NaN, which equals none of the expected ends.
 */
const getEnds = (regions: readonly PlotRegion[]) =>
  regions.map((region) => [region[0]?.x ?? Number.NaN, region.at(-1)?.x ?? Number.NaN]);

const pole = Math.PI / 2;

// Each row lists the first and last x of every expected piece. The root on two pixels has values
// at 0.3 ± √0.0006, about 0.049 wide, which is 1.96 pixels.
test.each([
  ["a line", "ax", [[-5, 5]]],
  [
    "a pole",
    "1/x",
    [
      [-5, 0],
      [0, 5],
    ],
  ],
  ["a pole at a sample", "1/(x-5)^3", [[-5, 5]]],
  [
    "several poles",
    "tan(x)",
    [
      [-5, -3 * pole],
      [-3 * pole, -pole],
      [-pole, pole],
      [pole, 3 * pole],
      [3 * pole, 5],
    ],
  ],
  [
    "steps in one direction",
    "floor(x/2)",
    [
      [-5, -4],
      [-4, -2],
      [-2, 0],
      [0, 2],
      [2, 4],
      [4, 5],
    ],
  ],
  ["a steep curve without a step", "atan(500x)", [[-5, 5]]],
  ["the ends of roots", "sqrt(a-x^2)", [[-Math.SQRT2, Math.SQRT2]]],
  ["a domain of two pixels", "sqrt(0.0006-(x-0.3)^2)", [[0.2755, 0.3245]]],
  [
    "pieces of a definition",
    "(x < 1 ? x + breakMark(1) : 5 + breakMark(2))",
    [
      [-5, 1],
      [1, 5],
    ],
  ],
  ["no value anywhere", "sqrt(-1-x^2)", []],
])("%s: %s", (_, formula, ends) => {
  // Three digits allow an error of 0.0005, far less than the distance between samples, so an end
  // taken from the nearest sample would rarely pass.
  expect(getEnds(sample(formula))).toEqual(
    ends.map((pair) => pair.map((x) => expect.closeTo(x as number, 3))),
  );
});

test("curves reach what lies between the samples", () => {
  const getTop = (formula: string) =>
    Math.max(...sample(formula).flatMap((region) => region.map(({ y }) => y)));
  // The curve is above 5 only within about 0.0014 of x = 0.003, a stretch narrower than the
  // distance between two samples.
  expect(getTop("0.00001/(x-0.003)^2")).toBeGreaterThan(5);
  expect(getTop("4-20abs(x-0.0071)")).toBeCloseTo(4, 1);
  const [circle = []] = sample("sqrt(4-x^2)");
  // At a distance d from its end the half circle is about 2√d high, so a height below 0.0005 needs
  // the end to within roughly 0.00000006.
  expect(circle[0]?.y).toBeCloseTo(0, 3);
});

// A range is cut to the view. One that lies outside or runs backwards still gives one point: from
// 4 to 2 leaves the end, 2.
test.each([
  ["open at one end", { lo: 3 }, [[3, 5]]],
  ["wider than the view", { lo: -9, hi: 0 }, [[-5, 0]]],
  ["outside of the view", { lo: 10, hi: 20 }, [[5, 5]]],
  ["backwards", { lo: 4, hi: 2 }, [[2, 2]]],
])("a range %s", (_, range, ends) => {
  expect(getEnds(sample("x", { range }))).toEqual(ends);
  expect(getEnds(sample("y", { range, switchXToY: true }))).toEqual(ends);
});

// The first comma outside of parentheses separates the formulas, not the one in atan2. The
// denominator 1-2cos(t) is zero at π/3 and 5π/3, which cuts the hyperbola into three.
test("parametric curves are cut at their poles and need two formulas", () => {
  const parametric = { type: "parametric", t1: 0, t2: 2 * Math.PI };
  expect(sample("5sin(2t),5cos(2t)", parametric)).toHaveLength(1);
  expect(sample("atan2(sin(t), 2), max(cos(t), 0)", parametric)).toHaveLength(1);
  // A hyperbola in polar coordinates.
  expect(sample("cos(t)/(1-2cos(t)), sin(t)/(1-2cos(t))", parametric)).toHaveLength(3);
  expect(run("5sin(2t)", parametric)).toMatchObject({ type: "error", message: "missing ," });
});

// The curve of 1/x leaves the view at x = -5, -0.2, 0.2 and 5; a line along its pole would add
// ends near 0. They are sorted because the order and direction of the lines don't matter.
test("implicit curves", () => {
  const implicit = { type: "implicit" };
  const [circle = [], ...others] = sample("x^2+y^2-9", implicit);
  expect(others).toEqual([]);
  expect(circle[0]).toEqual(circle.at(-1));
  for (const { x, y } of circle) expect(Math.hypot(x, y)).toBeCloseTo(3, 2);
  // To the edges of the view, and not along the poles.
  expect(
    getEnds(sample("y-1/x", implicit))
      .flat()
      .toSorted((a, b) => a - b),
  ).toEqual([-5, -0.2, 0.2, 5].map((x) => expect.closeTo(x, 2)));
  expect(sample("x^2+y^2+1", implicit)).toEqual([]);
});

// x² equals x+2 at -1 and 2, and only between them is the first formula the lower one.
test("the area between two curves ends where they meet", () => {
  const band = { type: "bounded-inequality" };
  const [outline = [], ...others] = sample("x^2", band, "x+2");
  expect(others).toEqual([]);
  const xs = outline.map(({ x }) => x);
  expect([Math.min(...xs), Math.max(...xs)]).toEqual([-1, 2].map((x) => expect.closeTo(x, 5)));
  expect(sample("tan(x)", band, "sqrt(x)").length).toBeGreaterThan(1);
});

test("points, vectors and fields", () => {
  const points = (text: string) => sample(text, { type: "point-list" })[0];
  expect(points("3,5 -6,8")).toEqual([
    { x: 3, y: 5 },
    { x: -6, y: 8 },
  ]);
  // With a = 2 the terms a/2 and 2a are 1 and 4. The 7 has no partner and is dropped.
  expect(points("(1; a/2) [sqrt(4) 2a] 7")).toEqual([
    { x: 1, y: 1 },
    { x: 2, y: 4 },
  ]);
  const decimals = [
    { x: 30, y: 4.5 },
    { x: 60.5, y: 8 },
  ];
  // Where a semicolon or a bar separates the coordinates, a comma is a decimal one; below, the
  // semicolon stands between points and the comma separates.
  expect(points("30;4,5 60,5;8")).toEqual(decimals);
  expect(points("(30 | 4,5) (60{,}5 | 8)")).toEqual(decimals);
  const three = [1, 3, 5].map((x) => ({ x, y: x + 1 }));
  for (const text of ["1,2; 3,4; 5,6", "1,2 3,4; 5,6", "(1,2) (3,4); (5,6)"]) {
    expect(points(text)).toEqual(three);
  }
  expect(points("(0,0) (2,3); (1,1) (4,5)")).toHaveLength(4);
  // The steps are numbers of positions, held between 1 and 200: one column of 200 places. The
  // first vector is -5 · 0.5 = -2.5 across, and 0 up because ln(-5) has no value.
  const field = { type: "vector-field", xstep: 0, ystep: 500, scale: 0.5 };
  const [places = [], vectors = []] = sample("x", field, "ln(y)");
  expect([places.length, places[0], vectors[0]]).toEqual([
    200,
    { x: -5, y: -5 },
    { x: -2.5, y: 0 },
  ]);
});

test("an expression that can't be sampled leaves the others alone", () => {
  // A result carries all fields of its request, so it can be sent again with another formula.
  const items = ["x", "q", "2 +"].map((expStr) => ({ ...run("x"), expStr }));
  const { expressions } = Plot2dProcessor.handleMessageData(items);
  expect(expressions.map((result) => (result.type === "error" ? result.message : "ok"))).toEqual([
    "ok",
    "“q” is neither a coordinate here nor a variable with a value",
    expect.stringContaining("Unexpected end"),
  ]);
});
