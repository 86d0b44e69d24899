/*
 * Draws a Fourier partial sum as a solid curve over its dashed target wave. The coefficients are
 * computed as numbers when the module loads and written into formula strings, which then choose by
 * `kind` and `terms`. The solid curve adds nine sine products at every setting; those past the
 * chosen count simply have a zero coefficient.
 */
import type { SampleNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { auxiliaryPolylineNode, dashedStyle, labelNode, sampleNode } from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/**
 * Indices 0 to 8 match the upper limit of 9 on the `terms` parameter; raising that limit alone
 * would add no more sines. Inside the formula strings, `terms` means the parameter, not this
 * array.
 */
const terms = Array.from({ length: 9 }, (_, term) => term);

/**
 * Index 1 gives 4 / (3π) ≈ 0.424 for the square wave, −1 / π ≈ −0.318 for the sawtooth and −8 /
 * (9π²) ≈ −0.090 for the triangle.
 */
const getCoefficient = (term: number) => {
  const odd = 2 * term + 1;
  const sign = term % 2 ? -1 : 1;
  const square = 4 / (Math.PI * odd);
  const sawtooth = (sign * 2) / (Math.PI * (term + 1));
  const triangle = (sign * 8) / (Math.PI * odd) ** 2;
  // With `terms` at 4, indices 0 to 3 keep their values and index 4 becomes 0, because 4 <= 4.
  return `terms <= ${term} ? 0 : kind == 0 ? ${square} : kind == 1 ? ${sawtooth} : ${triangle}`;
};

/** From −π to π. */
const waveCurve = (index: string, height: string): SampleNode => ({
  ...sampleNode(index, -Math.PI, Math.PI, [`250 + 175 / π * ${index}`, `165 - 78 * (${height})`]),
  samples: 100,
});

/**
 * The three pieces meet at −1 for t = −π / 2 and at 1 for t = π / 2, so the target has no jump.
 */
const triangleWave = "t < -π / 2 ? -2 - 2 / π * t : t > π / 2 ? 2 - 2 / π * t : 2 / π * t";

export const fourierSeries = defineSizedTemplate(
  520,
  490,
  "fourier-series",
  "Fourier partial sums and harmonics",
  "Harmonic analysis",
  "The first one to nine nonzero sine terms for unit-amplitude square, sawtooth and triangle waves on [-pi,pi]. Solid is the exact partial sum and dashed is the target. Odd harmonics are used for square/triangle waves; their displayed term count differs from the highest harmonic. At jumps, Fourier sums tend to the midpoint; square/sawtooth retain Gibbs overshoot. No arbitrary waveform analysis, FFT or data import.",
  [
    choiceParameter("kind", "Waveform", ["Square wave", "Sawtooth wave", "Triangle wave"]),
    numberParameter("terms", "Nonzero terms", 1, 9, 4, 1),
  ],
  [
    labelDefinition("x", "x", "Phase axis"),
    labelDefinition("y", "f(x)", "Amplitude axis"),
    labelDefinition("left", "−π", "Left phase tick"),
    labelDefinition("right", "π", "Right phase tick"),
    textLabelDefinition("count", "Terms", "Term-count caption"),
    textLabelDefinition("legend", "Solid: partial sum; dashed: target", "Curve legend"),
  ],
  Object.fromEntries(
    terms.flatMap((term) => [
      [`frequency${term}`, `kind == 1 ? ${term + 1} : ${2 * term + 1}`],
      [`coefficient${term}`, getCoefficient(term)],
    ]),
  ),
  [
    ...axisArrowNodes([75, 280], 435, 45),
    auxiliaryPolylineNode([75, 165], [425, 165]),
    dashedStyle(
      waveCurve("t", `kind == 0 ? (t >= 0 ? 1 : -1) : kind == 1 ? t / π : ${triangleWave}`),
    ),
    waveCurve(
      "x",
      terms.map((term) => `coefficient${term} * sin(frequency${term} * x)`).join(" + "),
    ),
    ...[-1, 0, 1].map((height) => tickNode(height, [75, 165 - 78 * height], [-12, 4.55], "end")),
    labelNode("left", [75, 280], [0, 19]),
    tickNode(0, [250, 280], [0, 19]),
    labelNode("right", [425, 280], [0, 19]),
    labelNode("x", [250, 280], [0, 49]),
    labelNode("y", [75, 40], [-14, 0], "end", true),
    readoutNode("[count] = {terms}", [250, 280], [0, 72]),
    labelNode("legend", [250, 280], [0, 106]),
  ],
  "Fourier series partial sums harmonics square sawtooth triangle Gibbs signal approximation",
);
