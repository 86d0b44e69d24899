import { expect, it } from "vitest";
import { drawFigure } from "../drawFigure.ts";

// Numbers that figures compute, against the laws of their subjects.

it.each([
  ["number-lines", { start: -1, denominator: 4, first: 3 }, "-0.25"],
  ["fraction-models", { numerator: 9, notation: 1 }, "2 1/4"],
  ["annotated-geometry", { kind: 0, width: 4, height: 3 }, "5"],
  ["solids-nets", { solid: 3, width: 6, height: 4, measure: 2 }, "96"],
  ["algebra-models", { kind: 2, a: 4, b: 3 }, "12"],
  ["probability-models", { replacement: 1, aCount: 3, bCount: 2 }, "0.3"],
  ["probability-models", { kind: 1, event: 2, threshold: 7 }, "0.583"],
  ["probability-models", { kind: 1, event: 3, threshold: 12, outcomes: 3 }, "0"],
  ["measurement-tools", { hour: 0, minute: 5 }, "12:05"],
  ["boundary-optics", { angle: 40, n1: 1, n2: 1.5 }, "25.4°"],
  ["rotational-mechanics", { angle: 60, length: 1, force: 10 }, "τ = 8.66 N·m"],
  ["fluid-mechanics", { kind: 2, ratio: 2, speed: 2 }, "p₁−p₂ = -1500 Pa"],
  ["plane-stress", { sx: 60, sy: 20, shear: 30, angle: 25 }, "σₓ′ = 75.8"],
  ["plane-stress", { sx: 60, sy: 20, shear: 30 }, "σ₁ = 76.1"],
  ["molecular-orbitals", { basis: 1, valence: 10 }, "Bond order = 3"],
  ["molecular-orbitals", { basis: 2, valence: 13 }, "Bond order = 1.5"],
  ["molecular-orbitals", { basis: 0, sElectrons: 3 }, "Bond order = 0.5"],
])("%s with %j shows %s", (figure, parameters, answer) => {
  expect(drawFigure(figure, parameters).texts).toContain(answer);
});

it("keeps every answer out of the worksheet, and the given numbers in it", () => {
  const { texts } = drawFigure("tape-models", { a: 3, b: 2, unitValue: 7, worksheet: 1 });
  expect(texts).toEqual(["A", "B", "Each unit", "7"]);
});

it("sorts the observations of a box plot", () => {
  const draw = (...observations: readonly number[]) =>
    drawFigure("statistical-displays", {
      kind: 2,
      ...Object.fromEntries(observations.map((value, index) => [`d${index + 1}`, value])),
    }).paths;
  expect(draw(9, 1, 8, 2.5, 5)).toEqual(draw(1, 2.5, 5, 8, 9));
  expect(draw(5, 9, 1, 8, 2.5)).toEqual(draw(1, 2.5, 5, 8, 9));
});

it("lets the moon's light grow to the full moon and shrink again", () => {
  const getDarkWidth = (phase: number): number => {
    const dark = drawFigure("sun-earth-moon", { phase }).paths.filter(
      ({ style }) => style?.fillOpacity === 0.45,
    );
    const middle = dark.flatMap(({ lines }) =>
      lines.filter(({ p1 }) => Math.abs(p1.y - 130) < 0.001).map(({ p1 }) => p1.x),
    );
    return middle.length === 0 ? 0 : Math.max(...middle) - Math.min(...middle);
  };
  const widths = [0, 1, 2, 3, 4, 5, 6, 7].map((phase) => Math.round(getDarkWidth(phase)));
  expect(widths).toEqual([50, 43, 25, 7, 0, 7, 25, 43]);
});
