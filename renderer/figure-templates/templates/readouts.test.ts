import { expect, it } from "vitest";
import { drawFigure } from "../drawFigure.ts";

// What figures compute and show, by the laws of their subjects.

it.each([
  // A test without an effect rejects as often as its level says.
  ["hypothesis-power", { effect: 0, alpha: 0 }, "Power = 0.01"],
  ["binary-distillation", { kind: 2 }, "Steps shown = 9"],
  [
    "binary-distillation",
    { kind: 2, volatility: 1.5, distillate: 0.95, bottoms: 0.05, multiple: 1.2 },
    "Steps shown = 12",
  ],
  // Where a formula of the distribution would take a logarithm of 0
  ["discrete-distributions", { probability: 1 }, "Mass shown = 1"],
  ["discrete-distributions", { kind: 1, rate: 0 }, "Mass shown = 1"],
  ["discrete-distributions", { kind: 2, success: 0.05 }, "Mass shown = 0.7226"],
  ["least-squares", {}, "SSE = 0.8"],
  ["membrane-equilibrium", { kind: 2 }, "E(ion) = -66.41 mV"],
  ["wetting-capillarity", { kind: 1, angle: 90 }, "h = 0 mm"],
  ["stern-gerlach", { kind: 2 }, "P(all +) = 0.125"],
  ["carnot-entropy", { kind: 1, hot: 400, cold: 350 }, "COP = 7"],
  // 0.7 + 0.3 isn't quite 1.
  ["fatigue-models", { kind: 1, mean: 0.7, amplitude: 0.3 }, "On or above model boundary"],
] as const)("%s with %j reads %s", (figure, parameters, text) => {
  expect(drawFigure(figure, parameters).texts).toContain(text);
});

it("sweeps equal areas in equal times", () => {
  const { paths } = drawFigure("orbital-mechanics", { kind: 1, eccentricity: 0.75 });
  const [near = 0, far] = paths.filter(({ style }) => style?.fill).map(getArea);
  expect(near).toBeGreaterThan(1000);
  expect(far).toBeCloseTo(near, -1);
});

it("draws prior and posterior with the same area", () => {
  const { paths } = drawFigure("bayesian-updating", {
    alpha: 5,
    beta: 2,
    trials: 10,
    successes: 2,
  });
  const [prior = 0, posterior] = paths.filter(({ lines }) => lines.length === 79).map(getArea);
  expect(prior).toBeGreaterThan(1000);
  expect(posterior).toBeCloseTo(prior, -2);
});

type Path = ReturnType<typeof drawFigure>["paths"][number];

/** Of the polygon through the ends of its lines. */
function getArea({ lines }: Path): number {
  const twice = lines.reduce((sum, { p1, p2 }) => sum + p1.x * p2.y - p2.x * p1.y, 0);
  return Math.abs(twice) / 2;
}
