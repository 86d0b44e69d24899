/*
 * Defines two drawing templates: a sine wave with its samples, alias or repeated spectrum, and a
 * loaded transmission line shown as a circuit, a standing wave or a Smith chart. Coordinates are
 * mostly formula strings that refer to parameters and derived values by name, so renaming one
 * means changing each string that uses it. In both templates the kind parameter holds the index of
 * the chosen view, and the same index decides which parameters, labels and nodes belong to it. The
 * helpers build formula text or nodes from names, which lets one curve or point formula serve
 * several inputs.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, plotAxesNodes, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/** The height of the sampled sine at a time in seconds. */
const sineY = (frequency: string, time: string) =>
  `105 - 48 * sin(2 * π * ${frequency} * ${time} + radians(phase))`;

/**
 * Takes the name of a frequency value, not a number, so the signal and its alias share one
 * formula. Time 0 to 1 maps to x 35 to 315, and the "t" passed to sineY must match the sampled
 * variable's name.
 */
const waveNode = (frequency: string) =>
  sampleNode("t", 0, 1, ["35 + 280 * t", sineY(frequency, "t")]);

/**
 * The alias keeps its sign: a 6 Hz signal sampled at 8 Hz gives 6 - 8 * round(0.75) = -2. The
 * dashed wave needs that sign to meet the signal at the sample points with the same phase, while
 * the readout shows the absolute value, 2 Hz. Samples sit at j / sampling, so j = sampling lands
 * on t = 1. In the spectrum view, 8 Hz sampling and a 2 Hz half-width give 140 / 18, about 7.78
 * units per hertz, and the outermost base corners fall at x 35 and 315.
 */
const samplingAliasing = defineSizedTemplate(
  380,
  310,
  "sampling-aliasing",
  "Sampling and aliasing",
  "Signal processing",
  "A sinusoid sampled uniformly over one second; dashed alias uses f − fs·round(f/fs), so it agrees at every sample including phase. Spectrum mode shows triangular bandlimited replicas at integer multiples of fs, not a computed Fourier transform. Frequencies are Hz; exact Nyquist sampling can lose phase information.",
  [
    choiceParameter("kind", "View", [
      "Sampled waveform",
      "Aliased waveform",
      "Replicated spectrum",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("frequency", "Signal frequency (Hz)", 1, 6, 3, 0.25),
    ),
    numberParameter("sampling", "Sampling frequency (Hz)", 2, 16, 8, 1),
    ...shownFor("kind", [0, 1], numberParameter("phase", "Signal phase (degrees)", 0, 360, 20, 5)),
    ...shownFor(
      "kind",
      [2],
      numberParameter("bandwidth", "Spectrum half-width (Hz)", 0.5, 5, 2, 0.25),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("time", "t (s)", "Time axis"),
      labelDefinition("amplitude", "x(t)", "Signal axis"),
    ),
    ...shownFor("kind", [2], labelDefinition("freq", "f (Hz)", "Frequency axis")),
    ...shownFor("kind", [0, 1], textLabelDefinition("signal", "Signal")),
    ...shownFor("kind", [1], textLabelDefinition("alias", "Alias")),
    ...shownFor("kind", [2], textLabelDefinition("spectrum", "Spectral replicas")),
    ...shownFor("kind", [1], labelDefinition("fa", "fₐ", "Alias frequency")),
  ],
  {
    aliasFrequency: "frequency - sampling * round(frequency / sampling)",
    // The outermost copies end at the ends of the axis.
    spectrumScale: "140 / (2 * sampling + bandwidth)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      arrowNode([35, 105], [325, 105]),
      arrowNode([35, 165], [35, 35]),
      waveNode("frequency"),
      labelNode("time", [325, 165], [10, 20], "start", true),
      labelNode("amplitude", [35, 22]),
      ...[0, 0.5, 1].map((time) => tickNode(time, [35 + 280 * time, 165], [0, 10])),
      repeatNode(
        "j",
        0,
        "sampling + 1",
        [polylineNode(["sx", 105], ["sx", "sy"]), dotNode(["sx", "sy"], 2.5)],
        {
          tSample: "j / sampling",
          sx: "35 + 280 * tSample",
          sy: sineY("frequency", "tSample"),
        },
      ),
    ),
    withCondition("kind == 0", labelNode("signal", [175, 225])),
    ...nodesWhen(
      "kind == 1",
      dashedStyle(waveNode("aliasFrequency")),
      polylineNode([55, 225], [80, 225]),
      labelNode("signal", [90, 225], [0, 4.55], "start", true),
      dashedStyle(polylineNode([205, 225], [230, 225])),
      labelNode("alias", [240, 225], [0, 4.55], "start", true),
      readoutNode("[fa] = {round(abs(aliasFrequency), 2)} Hz", [175, 278]),
    ),
    ...nodesWhen(
      "kind == 2",
      arrowNode([22, 150], [330, 150]),
      labelNode("freq", [330, 200], [8, 0], "start", true),
      labelNode("spectrum", [175, 30]),
      ...[-2, -1, 0, 1, 2].flatMap((copy) => {
        // Copies are spaced by the sampling frequency around x 175. The number is written into the
        // formula here, while sampling and spectrumScale stay symbolic.
        const center = `175 + ${copy} * sampling * spectrumScale`;
        // Half-width and spacing use the same scale, so neighbouring triangles overlap once twice
        // the bandwidth exceeds the sampling frequency, as with 5 Hz and 8 Hz. Overlapping copies
        // are drawn separately, not summed.
        const triangle = polylineNode(
          [`${center} - bandwidth * spectrumScale`, 150],
          [center, 65],
          [`${center} + bandwidth * spectrumScale`, 150],
        );
        // Copy 0 is falsy, which leaves the original spectrum solid and dashes the replicas on
        // both sides.
        return [
          copy ? dashedStyle(triangle) : triangle,
          tickNode(`${copy} * sampling`, [center, 150], [0, 22]),
        ];
      }),
    ),
  ],
  "DSP Nyquist samples reconstruction aliasing sampling frequency spectrum replicas",
);

/** Where a normalized impedance r + jx lies on the Smith chart. */
function smithPoint(r: Formula, x: Formula): TemplatePoint {
  // This is |z + 1|², the shared denominator of both coordinates. It is at least 1 for r ≥ 0, so
  // the division is defined there. The brackets matter because r and x may be whole expressions or
  // negative numbers.
  const size = `((${r} + 1)^2 + (${x})^2)`;
  // Real and imaginary parts of (z - 1) / (z + 1), scaled to a circle of radius 105 around (205,
  // 145). Y grows downward, so the minus sign puts positive reactance in the upper half. For z = 2
  // + 0.6j the size is 9.36 and the point is about (242.7, 131.5).
  return [`205 + 105 * ((${r})^2 + (${x})^2 - 1) / ${size}`, `145 - 210 * (${x}) / ${size}`];
}

/**
 * Dividing by z0 first is what makes a matched load, z = 1, land at the chart's centre.
 */
const loadPoint = smithPoint("resistance / z0", "reactance / z0");

/**
 * With z0 = 50, R = 100 and X = 30, d is 23400, gr about 0.359, gi about 0.128 and the magnitude
 * about 0.381, giving SWR 2.232. R = 0 makes the magnitude 1, where the SWR quotient would divide
 * by zero; isTotal catches this with a small rounding margin and selects the ∞ readout. In the
 * envelope, max(0, …) keeps rounding from putting a negative number under the root, and 4π * s
 * makes the pattern repeat every half wavelength.
 */
const transmissionLines = defineSizedTemplate(
  425,
  350,
  "rf-transmission-lines",
  "Transmission lines and Smith chart",
  "RF engineering",
  "Lossless source–line–load schematic, voltage standing-wave magnitude versus distance from the load in wavelengths, or a reduced normalized-impedance Smith grid. Γ=(ZL−Z₀)/(ZL+Z₀), ZL=R+jX with R≥0. Smith marker uses the same exact Γ; upper half is inductive. SWR is infinite for |Γ|=1 and one for a matched load. No lossy line, matching-network synthesis or S-parameter fitting.",
  [
    choiceParameter("kind", "View", ["Source–line–load", "Standing-wave envelope", "Smith chart"]),
    numberParameter("z0", "Line impedance Z₀ (Ω)", 25, 100, 50, 1),
    numberParameter("resistance", "Load resistance R (Ω)", 0, 200, 100, 1),
    numberParameter("reactance", "Load reactance X (Ω)", -100, 100, 30, 1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("source", "Vₛ", "Source voltage"),
      labelDefinition("line", "Z₀", "Transmission line"),
      labelDefinition("load", "ZL", "Load impedance"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("distance", "l/λ", "Distance from load"),
      labelDefinition("amplitude", "|V|/|V⁺|", "Normalized voltage"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("gamma", "Γ", "Reflection coefficient"),
      textLabelDefinition("inductive", "+jX", "Inductive half"),
      textLabelDefinition("capacitive", "−jX", "Capacitive half"),
    ),
    labelDefinition("swr", "SWR", "Standing-wave ratio"),
  ],
  {
    // The reflection coefficient
    d: "(resistance + z0)^2 + reactance^2",
    gr: "(resistance^2 + reactance^2 - z0^2) / d",
    gi: "2 * z0 * reactance / d",
    magnitude: "sqrt(gr^2 + gi^2)",
    phase: "atan2(gi, gr)",
    isTotal: "magnitude >= 0.999999",
    sourceRadius: "max(22, 0.95 * fontSize / scale)",
    readoutY: "kind == 0 ? 210 : kind == 1 ? 240 : 250",
    readoutOffset: "kind == 1 ? 60 : 35",
  },
  [
    ...nodesWhen(
      "kind == 0",
      circleNode([65, 140], "sourceRadius"),
      labelNode("source", [65, 140], [0, 4.55], "middle", true),
      polylineNode([65, "140 - sourceRadius"], [65, 90], [320, 90], [320, 115]),
      polylineNode([65, "140 + sourceRadius"], [65, 190], [320, 190], [320, 165]),
      rectangleNode(310, 115, 20, 50),
      auxiliaryPolylineNode([130, 65], [130, 210]),
      auxiliaryPolylineNode([260, 65], [260, 210]),
      labelNode("line", [195, 140]),
      labelNode("load", [320, 140], [20, 4.55], "start", true),
    ),
    ...nodesWhen(
      "kind == 1",
      ...plotAxesNodes("distance", "amplitude"),
      sampleNode("s", 0, 1, [
        "65 + 280 * s",
        "215 - 70 * sqrt(max(0, 1 + magnitude^2 + 2 * magnitude * cos(phase - 4 * π * s)))",
      ]),
      ...[0, 0.5, 1].map((part) => tickNode(part, [65 + 280 * part, 240], [0, 4.55])),
    ),
    ...nodesWhen(
      "kind == 2",
      circleNode([205, 145], 105),
      auxiliaryPolylineNode([100, 145], [310, 145]),
      ...[0.5, 1, 2].map((r) =>
        dashedStyle(circleNode([205 + (105 * r) / (r + 1), 145], 105 / (r + 1))),
      ),
      // Most of an arc belongs to small resistances, so its points are close there.
      ...[-2, -0.5, 0.5, 2].map((x) =>
        dashedStyle(sampleNode("root", 0, 5.5, smithPoint("root^2", x))),
      ),
      dotNode(loadPoint),
      auxiliaryPolylineNode(loadPoint, [80, 40]),
      labelNode("gamma", [80, 40], [-10, 0], "end", true),
      labelNode("inductive", [335, 85], [0, 0], "start"),
      labelNode("capacitive", [335, 205], [0, 0], "start"),
    ),
    withCondition(
      "!isTotal",
      readoutNode(
        "[swr] = {round((1 + magnitude) / (1 - magnitude), 3)}",
        [205, "readoutY"],
        [0, "readoutOffset"],
      ),
    ),
    withCondition("isTotal", readoutNode("[swr] = ∞", [205, "readoutY"], [0, "readoutOffset"])),
  ],
  "RF microwave transmission line reflection coefficient standing wave VSWR SWR Smith chart impedance matching",
);

/**
 * The templates are private constants, so a new one leaves this module only when it is added to
 * this list.
 */
export const signalFigures: readonly DrawingTemplate[] = [samplingAliasing, transmissionLines];
