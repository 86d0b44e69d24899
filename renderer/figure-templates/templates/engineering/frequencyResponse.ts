/*
 * Plots gain and phase of four simple filters above each other on a shared logarithmic frequency
 * axis. Both curves sample the exponent u and carry the same formulas, which go from u to the
 * frequency ratio, then to the denominator's real and imaginary parts, and last to decibels and
 * degrees. At the corner of a first-order low-pass both parts are 1, giving -3.01 dB at zero gain
 * and -45°.
 */
import type { NamedValues, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import { auxiliaryPolylineNode, labelNode, polylineNode, sampleNode } from "../../kit/nodes.ts";

/** Of the filter at 10^u times its corner frequency: 1, jw, 1 or -w² over the denominator. */
const response: NamedValues = {
  w: `exp(u * ${Math.LN10})`,
  re: "kind < 2 ? 1 : 1 - w^2",
  im: "kind < 2 ? w : 2 * damping * w",
  numerator: "kind == 1 ? w : kind == 3 ? w^2 : 1",
  db: "gain - 10 * log10((re^2 + im^2) / numerator^2)",
  phase: "(kind == 1 ? 90 : kind == 3 ? 180 : 0) - 180 / π * atan2(im, re)",
};

/**
 * Even steps in u are even steps on the logarithmic axis: four decades of 62.5 units fill 55 to
 * 305. The y formula may use db or phase because the response values travel with the node.
 */
const curveNode = (y: string) => ({
  ...sampleNode("u", -2, 2, ["55 + 62.5 * (u + 2)", y]),
  samples: 100,
  values: response,
});

/**
 * Neighbors must stay a factor of ten apart, since the ticks are placed by index and not by value.
 */
const decades = [0.01, 0.1, 1, 10, 100];

/**
 * The label may be a formula, but y is a plain number, so a tick stays put when the filter
 * changes.
 */
const tickAtY = (value: number | string, y: number): readonly TemplateNode[] => [
  polylineNode([51, y], [55, y]),
  textNode(value, [55, y], "", [-9, 4.55], 0.75, "end"),
];

/**
 * One dB is one unit. Phase is scaled by 0.6 or 0.3 so that 90° and 180° both span 54 units and
 * share the ticks.
 */
export const frequencyResponse = defineSizedTemplate(
  340,
  390,
  "frequency-response",
  "Bode frequency response",
  "Engineering",
  "Exact normalized first/second-order low-pass and high-pass responses. Frequency is ω/ω₀ on a logarithmic axis; gain is dB. Positive damping excludes singular undamped resonance. No arbitrary transfer-function solver or stability margins.",
  [
    choiceParameter("kind", "Filter", [
      "First-order low-pass",
      "First-order high-pass",
      "Second-order low-pass",
      "Second-order high-pass",
    ]),
    numberParameter("gain", "Passband gain (dB)", -6, 6, 0, 1),
    {
      // biome-ignore lint/suspicious/noApproximativeNumericConstant: it is shown to the user
      ...numberParameter("damping", "Damping ratio ζ", 0.2, 2, 0.707, 0.01),
      showWhen: { parameter: "kind", atLeast: 2 },
    },
  ],
  [
    textLabelDefinition("magnitude", "Magnitude (dB)"),
    textLabelDefinition("phase", "Phase (°)"),
    labelDefinition("frequency", "ω/ω₀", "Normalized frequency"),
  ],
  {},
  [
    polylineNode([55, 25], [55, 133], [305, 133]),
    polylineNode([55, 205], [55, 325], [305, 325]),
    labelNode("magnitude", [180, 13]),
    labelNode("phase", [180, 185]),
    labelNode("frequency", [180, 355], [0, 25]),
    ...decades.flatMap((frequency, index) => {
      // The middle decade lands on 180, where the vertical guides mark the corner frequency.
      const x = 55 + 62.5 * index;
      return [
        polylineNode([x, 129], [x, 133]),
        polylineNode([x, 321], [x, 325]),
        textNode(frequency, [x, 355], "", [0, 0], 0.75),
      ];
    }),
    ...[-80, -40, 0].flatMap((db) => tickAtY(db, 45 - db)),
    ...[-1, 0, 1].flatMap((turn) => tickAtY(`${turn} * (kind < 2 ? 90 : 180)`, 267 - 54 * turn)),
    auxiliaryPolylineNode([180, 25], [180, 133]),
    auxiliaryPolylineNode([180, 205], [180, 325]),
    auxiliaryPolylineNode([55, 45], [305, 45]),
    auxiliaryPolylineNode([55, 267], [305, 267]),
    curveNode("45 - db"),
    curveNode("267 - (kind < 2 ? 0.6 : 0.3) * phase"),
  ],
  "Bode frequency response filter low pass high pass resonance damping logarithmic magnitude phase",
);
