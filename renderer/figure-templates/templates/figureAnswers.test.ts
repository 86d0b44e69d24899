/*
 * Draws figures by name with chosen parameters and checks the texts and paths that come back. The
 * table compares one displayed answer per row with a known result; the tests after it cover what a
 * single text can't show, such as the order of input, the shape of a shadow or the place of a
 * curve's peak. Those tests measure in drawing coordinates, so they repeat offsets and scales of
 * the figures and have to change together with them. Parameters that a row leaves out are up to
 * the figure.
 */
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
  ["rotational-mechanics", { angle: 60, length: 1, force: 10 }, "τ = 8.66 N·m"],
  ["fluid-mechanics", { kind: 2, ratio: 2, speed: 2 }, "p₁−p₂ = -1500 Pa"],
  ["plane-stress", { sx: 60, sy: 20, shear: 30, angle: 25 }, "σₓ′ = 75.8"],
  ["plane-stress", { sx: 60, sy: 20, shear: 30 }, "σ₁ = 76.1"],
  ["molecular-orbitals", { basis: 1, valence: 10 }, "Bond order = 3"],
  ["molecular-orbitals", { basis: 2, valence: 13 }, "Bond order = 1.5"],
  ["molecular-orbitals", { basis: 0, sElectrons: 3 }, "Bond order = 0.5"],
  ["laser-resonators", { length: 1 }, "FSR = 149.8962 MHz"],
  // What steps of 0.1 leave of 0
  ["laser-resonators", { g1: 0.1 + 0.2 - 0.3 }, "Marginal boundary"],
  ["two-level-dynamics", { kind: 1, detuning: 3 }, "P(max) = 0.1"],
  ["hydrogen-radial", { probe: 1 }, "p(ρ,probe) = 0.5413"],
  ["markov-chains", { kind: 1, steps: 3 }, "P(B,n) = 0.525"],
  ["radiative-balance", { kind: 2 }, "T(eq) = 302.7461 K"],
  ["study-comparisons", { kind: 2 }, "Pooled = 0.1932"],
  ["genetic-linkage", { kind: 2, first: 15, second: 25 }, "r(A,C) = 0.2753"],
  ["gravitational-lensing", { beta: 1.5 }, "θ(+) / θ(E) = 2"],
  ["conic-constructions", { kind: 2, hyper: 0.4 }, "|PF₁ − PF₂| = 2"],
  ["sampling-aliasing", { kind: 1, frequency: 6, sampling: 8 }, "fₐ = 2 Hz"],
  ["sampling-aliasing", { kind: 1, frequency: 4, sampling: 8 }, "fₐ = 4 Hz"],
  ["heat-transfer", {}, "q″ = 421.05 W/m²"],
  ["heat-transfer", { layers: 0 }, "q″ = 500 W/m²"],
  ["biochemical-kinetics", { kind: 1, km: 2, inhibitor: 1 }, "Vₘₐₓ′ = 2;  Kₘ′ = 4"],
  ["chemical-reaction-kinetics", { kind: 0 }, "Half-life = 2.5 s"],
  ["chemical-reaction-kinetics", { kind: 2 }, "Half-life = 5 s"],
  ["crystal-diffraction", { kind: 0, angle: 30, spacing: 0.5, order: 1 }, "λ = 0.5 nm"],
  ["crystal-diffraction", { kind: 2 }, "λ = 0.4 nm"],
  ["viscous-flow-profiles", { kind: 1, height: 2, gradient: 500 }, "uₘₐₓ = 0.25 m/s"],
  ["quantum-wave-mechanics", { kind: 0, level: 4, wellWidth: 0.5 }, "Eₙ = 24.0659 eV; L = 0.5 nm"],
  ["quantum-wave-mechanics", { kind: 2 }, "T = 0.1014"],
  ["quantum-wave-mechanics", { kind: 2, height: 2, energyRatio: 0.2, width: 1 }, "T = 6.02 × 10⁻⁶"],
  ["electromagnetic-induction", { kind: 0 }, "ε = -0.06 V"],
  ["electromagnetic-induction", { kind: 0, polarity: 1 }, "ε = 0.06 V"],
  ["survival-reliability", { spacing: 2 }, "Group A: Median = 12"],
  ["survival-reliability", { kind: 1 }, "Group B: Median = Not reached"],
  ["rf-transmission-lines", { resistance: 50, reactance: 0 }, "SWR = 1"],
  ["rf-transmission-lines", { resistance: 0 }, "SWR = ∞"],
  ["op-amp-circuits", { kind: 1 }, "G = 3"],
  ["ternary-compositions", { a: 0, b: 0, c: 0 }, "P: A=33.3%  B=33.3%  C=33.3%"],
  ["optimization-geometry", { targetX: 3, targetY: 0 }, "x* = (2, 0)"],
  ["optimization-geometry", { targetX: 0.5, targetY: 1 }, "x* = (0.5, 1)"],
  ["blackbody-radiation", {}, "λ₁(max) = 0.527 µm"],
  ["exoplanet-detection", { impact: 0.3 }, "Depth = 2.25%"],
  ["exoplanet-detection", { impact: 1.2 }, "Depth = 0%"],
  ["genetic-inheritance", { parentA: 1, parentB: 2 }, "Dominant phenotype = 50%"],
  ["groundwater-flow", { kind: 2, headLeft: 15, headRight: 25 }, "Q = -1.2 m³/day"],
])("%s with %j shows %s", (figure, parameters, answer) => {
  // The answer has to equal one whole text, not just a part of one, so rounding, signs, units and
  // spaces all count. The last row, for example, leaves K = 2, A = 3 and L = 50 at their defaults,
  // and 2 · 3 · (15 − 25) / 50 gives −1.2.
  expect(drawFigure(figure, parameters).texts).toContain(answer);
});

it("keeps every answer out of the worksheet, and the given numbers in it", () => {
  const { texts } = drawFigure("tape-models", { a: 3, b: 2, unitValue: 7, worksheet: 1 });
  // Comparing the complete list, in order, makes any further text fail the test, which a search
  // for single texts would let through.
  expect(texts).toEqual(["A", "B", "Each unit", "7"]);
});

it("sorts the observations of a box plot", () => {
  // Numbers the observations from d1 on in the order given, so the same five values can be passed
  // in different orders. Only the paths are compared.
  const draw = (...observations: readonly number[]) =>
    drawFigure("statistical-displays", {
      kind: 2,
      ...Object.fromEntries(observations.map((value, index) => [`d${index + 1}`, value])),
    }).paths;
  expect(draw(9, 1, 8, 2.5, 5)).toEqual(draw(1, 2.5, 5, 8, 9));
  expect(draw(5, 9, 1, 8, 2.5)).toEqual(draw(1, 2.5, 5, 8, 9));
});

it("lets the moon's light grow to the full moon and shrink again", () => {
  // Measures the shadow across the moon's middle. The dark shapes are recognized by their opacity
  // of 0.45, and of their outlines only the points at y = 130 count, with a little tolerance for
  // rounding in curves.
  const getDarkWidth = (phase: number): number => {
    const dark = drawFigure("sun-earth-moon", { phase }).paths.filter(
      ({ style }) => style?.fillOpacity === 0.45,
    );
    const middle = dark.flatMap(({ lines }) =>
      lines.filter(({ p1 }) => Math.abs(p1.y - 130) < 0.001).map(({ p1 }) => p1.x),
    );
    // At full moon nothing dark is left on the middle line, and the maximum of an empty list would
    // be −Infinity instead of a width of 0.
    return middle.length === 0 ? 0 : Math.max(...middle) - Math.min(...middle);
  };
  const widths = [0, 1, 2, 3, 4, 5, 6, 7].map((phase) => Math.round(getDarkWidth(phase)));
  // The widths follow 25 · (1 + cos(45° · phase)): phase 1 gives 42.7, rounded to 43, and phase 3
  // gives 7.3, rounded to 7. Phase 0 is the new moon with all 50 units dark.
  expect(widths).toEqual([50, 43, 25, 7, 0, 7, 25, 43]);
});

it("lets a qPCR curve cross the threshold at its Cq", () => {
  const { paths } = drawFigure("pcr-qpcr", { kind: 2, cq: 20, shift: 0, threshold: 0.5 });
  // The place where cycle 20 meets the threshold, in drawing units: x = 75 + 225 = 300 and y = 235
  // − 82.5 = 152.5.
  const [x, y] = [75 + 11.25 * 20, 235 - 165 * 0.5];
  // The curve is told from the axes and other paths by its more than 70 line pieces, so fewer
  // samples in the figure would make this search fail.
  const curve = paths.find(({ lines }) => lines.length > 70)?.lines ?? [];
  // y grows downward, so a rising curve passes from at least y to less than y. The crossing
  // needn't fall on a sample; it's enough that x lies within this piece. If no piece crosses, the
  // undefined values fail the expectations.
  const crossing = curve.find(({ p1, p2 }) => p1.y >= y && p2.y < y);
  expect(crossing?.p1.x).toBeLessThanOrEqual(x);
  expect(crossing?.p2.x).toBeGreaterThanOrEqual(x);
});

it("draws a spectrum with the binomial coefficients", () => {
  const { texts } = drawFigure("spectroscopy", { neighbors: 6 });
  // Six neighbors split a line into seven, with the weights of row 6 of Pascal's triangle. The
  // pattern keeps only texts made of digits, so captions don't matter.
  expect(texts.filter((text) => /^\d+$/.test(text)).map(Number)).toEqual([1, 6, 15, 20, 15, 6, 1]);
});

it("finds the most of an intermediate also when both rates are the same", () => {
  // With equal rates the usual peak time, ln(k2 / k1) / (k2 − k1), becomes 0 / 0. Its limit is 1 /
  // k, here 2 of the 12 units of time, and the intermediate then reaches 1 / e of the starting
  // amount. In the drawing that is x = 100 and y ≈ 149.82.
  const chain = { kind: 3, k1: 0.5, k2: 0.5, duration: 12 };
  const { paths } = drawFigure("chemical-reaction-kinetics", chain);
  // The line to the letter B begins there.
  const peak = paths.find(({ auxiliary }) => auxiliary)?.lines[0]?.p1;
  expect(peak?.x).toBeCloseTo(55 + (270 * 2) / 12);
  expect(peak?.y).toBeCloseTo(205 - 150 / Math.E);
});
