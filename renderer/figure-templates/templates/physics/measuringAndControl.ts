/*
 * Defines four wide plots and diagrams: clock noise, optical coherence, bridge sensing and
 * feedback stability. In three of them `kind` switches between separate constructions, while in
 * the noise plot it only changes the slope. Curves go through axis helpers that take a value
 * range, but the ticks are placed by hand in drawing units, with the plot running from x = 85 to
 * 425 and from y = 270 up to 80. A range and its ticks must therefore be changed together. Labels
 * limited to certain kinds have to match the conditions on the nodes that use them.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, tickNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTickTextX,
  axisTickTextY,
  axisX,
  axisY,
  defineWideTemplate,
  labelReadoutRow,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

/** Both axes are logarithmic: from 0.1 s to 100 s, and from a tenth to ten times the deviation. */
const deviationPoint = (logTime: string): TemplatePoint => [
  axisX(logTime, -1, 2),
  axisY(`slope * ${logTime}`, -1, 1),
];

/**
 * A power law is a straight line on these axes, so `kind` only has to supply the exponent: -0.5, 0
 * or 0.5. Averaging over 10 s with the first kind places the dot at log time 1 and log deviation
 * -0.5, and the readout shows 10^-0.5 = 0.316. At 100 s the steepest lines just reach the edge of
 * the vertical range, 2 * 0.5 = 1. The slider starts at 0.1, above zero, which keeps the logarithm
 * finite.
 */
const frequencyStability = defineWideTemplate(
  "frequency-stability",
  "Allan deviation noise signatures",
  "Frequency metrology",
  "Ideal normalized Allan-deviation power laws for white frequency noise (tau^-1/2), flicker frequency noise (constant), and random-walk frequency noise (tau^1/2). Both axes are logarithmic; sigma is normalized to its value at one second. These are asymptotic signatures, not estimates from time-series data or confidence intervals. No phase-noise conversion or real clock characterization.",
  [
    choiceParameter("kind", "Frequency noise", [
      "White frequency",
      "Flicker frequency",
      "Random-walk frequency",
    ]),
    numberParameter("averaging", "Averaging time (s)", 0.1, 100, 10, 0.1),
  ],
  [
    textLabelDefinition("time", "τ (s)", "Averaging time"),
    labelDefinition("deviation", "σᵧ(τ) / σᵧ(1s)", "Normalized Allan deviation"),
    labelDefinition("selected", "Relative σᵧ"),
  ],
  { slope: "0.5 * (kind - 1)" },
  [
    ...axisFrameNodes("time", "deviation"),
    sampleNode("t", -1, 2, deviationPoint("t")),
    dotNode(deviationPoint("log10(averaging)")),
    ...[-1, 0, 1, 2].map((decade) => axisTickTextX(10 ** decade, 85 + (340 * (decade + 1)) / 3)),
    ...[-1, 0, 1].map((decade) => axisTickTextY(10 ** decade, 175 - 95 * decade)),
    valueReadoutRow("selected", "pow(averaging, slope)"),
  ],
  "Allan deviation oscillator metrology white flicker random walk frequency stability",
);

/**
 * Returns expression text rather than a number, so the same formula serves the slider value and
 * the curve's running variable. With coherence 0.8, ratio 1 gives 0.8 and ratio 4 gives 2 * 2 *
 * 0.8 / 5 = 0.64; ratio 0.25 gives 0.64 as well, because swapping the beams changes nothing.
 */
const getVisibility = (ratio: string) => `2 * sqrt(${ratio}) * coherence / (1 + ${ratio})`;

/**
 * The fringe view plots 1 + contrast * cos(π * t) with the phase in units of π, so -2 to 2 shows
 * two full periods. Contrast stays between 0 and 1, hence the range 0 to 2: a contrast of 0.8
 * swings between 0.2 and 1.8. The second view varies the ratio while the coherence slider still
 * sets the height of the curve. The Gaussian view ignores both and uses only the delay, where a
 * delay of 1 reads exp(-0.5) = 0.607. The top tick is 2 for fringes and 1 for the other two.
 */
const opticalCoherence = defineWideTemplate(
  "optical-coherence",
  "Partial coherence and fringe visibility",
  "Statistical optics",
  "Two-beam interference normalized by I1+I2: I=1+V*cos(phi), V=2*sqrt(r)/(1+r)*|gamma|, with r=I2/I1. Views show fringes, intensity-balance contrast or a Gaussian temporal-coherence envelope exp[-(delay/tauC)²/2]. Gamma is a magnitude in [0,1]. No spatial propagation, Fourier reconstruction, measured spectrum or coherence-time estimation.",
  [
    choiceParameter("kind", "Construction", [
      "Partially coherent fringes",
      "Intensity imbalance and contrast",
      "Gaussian delay coherence",
    ]),
    numberParameter("ratio", "Intensity ratio I2/I1", 0.1, 10, 1, 0.1),
    numberParameter("coherence", "Coherence magnitude", 0, 1, 0.8, 0.1),
    numberParameter("delay", "Delay / coherence time", -3, 3, 1, 0.25),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("phase", "φ / π"),
      labelDefinition("intensity", "I / (I₁ + I₂)"),
    ),
    ...shownFor("kind", [1], labelDefinition("ratio", "I₂ / I₁")),
    ...shownFor("kind", [0, 1], labelDefinition("visibility", "V")),
    ...shownFor("kind", [2], labelDefinition("delay", "τ / τ(c)")),
    ...shownFor("kind", [2], labelDefinition("coherence", "|γ|")),
  ],
  { contrast: getVisibility("ratio") },
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("phase", "intensity"),
      sampleNode("t", -2, 2, [axisX("t", -2, 2), axisY("1 + contrast * cos(π * t)", 0, 2)]),
      ...[-2, 0, 2].map((phase) => axisTickTextX(phase, 255 + 85 * phase)),
      axisTickTextY(2, 80),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("ratio", "visibility"),
      sampleNode("r", 0.1, 10, [axisX("r", 0.1, 10), axisY(getVisibility("r"))]),
      axisTickTextX(10, 425),
    ),
    withCondition("kind < 2", valueReadoutRow("visibility", "contrast")),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("delay", "coherence"),
      sampleNode("u", -3, 3, [axisX("u", -3, 3), axisY("exp(-0.5 * u^2)")]),
      ...[-3, 0, 3].map((delay) => axisTickTextX(delay, 255 + (340 * delay) / 6)),
      valueReadoutRow("coherence", "exp(-0.5 * delay^2)"),
    ),
    withCondition("kind > 0", axisTickTextY(1, 80)),
  ],
  "partial coherence fringe visibility contrast interferometry Gaussian coherence envelope",
);

/** From the upper rail to the lower one, with a resistor in each half. */
const bridgeArm = (x: number, upper: string, lower: string) => {
  // The arms stand at 160 and 350, on either side of the plot's middle at 255; names go on the
  // outer side, clear of the output arrow between the arms.
  const isLeft = x < 255;
  // The wire pieces leave gaps exactly where the boxes go, 115 to 155 and 205 to 245. The middle
  // piece contains y = 180, the tap between the two resistors and the height at which the output
  // arrow is drawn, so shifting a box means shifting the wires and that arrow.
  return [
    polylineNode([x, 80], [x, 115]),
    polylineNode([x, 155], [x, 205]),
    polylineNode([x, 245], [x, 280]),
    ...[upper, lower].flatMap((resistor, half) => [
      rectangleNode(x - 12, 115 + 90 * half, 24, 40),
      labelNode(resistor, [x, 135 + 90 * half], [isLeft ? -20 : 20, 4], isLeft ? "end" : "start"),
    ]),
  ];
};

/** Of a bridge with one resistor that changes, by its relative change. */
const getBridgeRatio = (change: string) => `(1 / (2 + ${change}) - 0.5)`;

/**
 * The four resistors and the supply affect only the first view; the other two depend on `delta`
 * alone. Equal resistors read 0 V, and raising r1 to 2000 at 5 V gives 5 * (1000 / 3000 - 0.5) =
 * -0.833 V. A delta of 0.02 gives exactly -0.00495 against -0.005 for the dashed line, whose ends
 * ±0.025 are -delta / 4 at the slider limits. The error equals delta² / (4 * (2 + delta)), so it
 * is not negative, and its largest value, 0.00132 at -0.1, fits the range up to 0.0015.
 */
const bridgeSensing = defineWideTemplate(
  "bridge-sensing",
  "Wheatstone bridges and strain sensing",
  "Electrical measurement",
  "An ideal unloaded Wheatstone bridge has Vout=Vleft-Vright=Vs[R2/(R1+R2)-R4/(R3+R4)]. The quarter bridge changes R1=R(1+delta), giving Vout/Vs=1/(2+delta)-1/2, with small-change approximation -delta/4. Curves compare the exact response and linear approximation. No lead resistance, temperature compensation or instrument loading.",
  [
    choiceParameter("kind", "Construction", [
      "Four-resistor bridge",
      "Quarter-bridge response",
      "Linearization error",
    ]),
    numberParameter("supply", "Supply Vs (V)", 1, 10, 5, 1),
    numberParameter("r1", "R1 (ohm)", 100, 2000, 1000, 100),
    numberParameter("r2", "R2 (ohm)", 100, 2000, 1000, 100),
    numberParameter("r3", "R3 (ohm)", 100, 2000, 1000, 100),
    numberParameter("r4", "R4 (ohm)", 100, 2000, 1000, 100),
    numberParameter("delta", "Relative R1 change", -0.1, 0.1, 0.02, 0.01),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("r1", "R₁"),
      labelDefinition("r2", "R₂"),
      labelDefinition("r3", "R₃"),
      labelDefinition("r4", "R₄"),
      labelDefinition("supply", "Vₛ"),
      labelDefinition("out", "V(out)"),
    ),
    ...shownFor("kind", [1, 2], labelDefinition("change", "ΔR / R")),
    ...shownFor("kind", [1], labelDefinition("ratio", "V(out) / Vₛ")),
    ...shownFor("kind", [2], labelDefinition("error", "Exact minus linear")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("legend", "Solid: exact; dashed: linear", "Response legend"),
    ),
  ],
  { ratio: "r2 / (r1 + r2) - r4 / (r3 + r4)" },
  [
    ...nodesWhen(
      "kind == 0",
      ...bridgeArm(160, "r1", "r2"),
      ...bridgeArm(350, "r3", "r4"),
      polylineNode([160, 80], [350, 80]),
      polylineNode([160, 280], [350, 280]),
      labelNode("supply", [255, 80], [0, -20]),
      arrowNode([180, 180], [330, 180], true),
      valueReadoutRow("out", "supply * ratio", 1, " V"),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("change", "ratio"),
      sampleNode("t", -0.1, 0.1, [axisX("t", -0.1, 0.1), axisY(getBridgeRatio("t"), -0.03, 0.03)]),
      dashedStyle(polylineNode([85, axisY(0.025, -0.03, 0.03)], [425, axisY(-0.025, -0.03, 0.03)])),
      labelReadoutRow("legend"),
      valueReadoutRow("ratio", getBridgeRatio("delta"), 1),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("change", "error"),
      sampleNode("u", -0.1, 0.1, [
        axisX("u", -0.1, 0.1),
        axisY(`${getBridgeRatio("u")} + u / 4`, 0, 0.0015),
      ]),
      valueReadoutRow("error", `${getBridgeRatio("delta")} + delta / 4`),
    ),
    ...nodesWhen(
      "kind > 0",
      ...[-0.1, 0, 0.1].map((change) => axisTickTextX(change, 255 + 1700 * change)),
    ),
  ],
  "Wheatstone bridge strain gauge sensor instrumentation linearization",
);

/**
 * The roots are -1 ± sqrt(1 - K). Here `a` holds the real spread and `b` the imaginary one, and
 * the clamps leave at most one of them nonzero: K = 2 gives a = 0, b = 1 and dots at (255, 145)
 * and (255, 205), while K = 1 puts both at (255, 175). One unit is 70 across but 30 upwards, so
 * angles are not true. The damping curve starts at 0.25 because 1 / sqrt(0.25) = 2 is the top of
 * its axis. The three verdicts exclude one another, and gain steps of 0.5 reach 0 and 6 exactly.
 */
const controlStability = defineWideTemplate(
  "control-stability",
  "Root locus and Routh stability",
  "Feedback control",
  "The roots of s²+2s+K trace a real-to-complex locus, with damping ratio 1/sqrt(K) for K>0. A separate cubic s³+3s²+2s+K has Routh first column 1,3,(6-K)/3,K: strict stability requires 0<K<6. Zero or six are marginal boundaries. These fixed polynomials illustrate pole migration and the Routh criterion; no arbitrary transfer-function solver.",
  [
    choiceParameter("kind", "Construction", [
      "Quadratic pole locus",
      "Quadratic damping versus gain",
      "Cubic Routh first column",
    ]),
    numberParameter("gain", "Gain K", 0, 10, 2, 0.5),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("real", "Re(s)", "Real axis"),
      labelDefinition("imag", "Im(s)", "Imaginary axis"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("gain", "K", "Gain axis"),
      labelDefinition("damping", "ζ", "Damping ratio"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("first", "Routh first column", "Table caption"),
      textLabelDefinition("stable", "Strictly stable", "Stable state"),
      textLabelDefinition("boundary", "Marginal boundary", "Boundary state"),
      textLabelDefinition("unstable", "Unstable", "Unstable state"),
    ),
  ],
  {
    a: "sqrt(max(0, 1 - gain))",
    b: "sqrt(max(0, gain - 1))",
  },
  [
    ...nodesWhen(
      "kind == 0",
      arrowNode([85, 175], [440, 175]),
      labelNode("real", [440, 175], [12, 23]),
      arrowNode([325, 285], [325, 55]),
      labelNode("imag", [325, 55], [0, -18]),
      polylineNode([120, 175], [325, 175]),
      polylineNode([255, 80], [255, 270]),
      ...[-1, 1].map((side) => dotNode([`255 + ${70 * side} * a`, `175 + ${30 * side} * b`], 4)),
      tickNode(-2, [185, 175], [0, 22], "middle"),
      tickNode(0, [325, 175], [13, 22], "start"),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("gain", "damping"),
      sampleNode("t", 0.25, 10, [axisX("t", 0, 10), axisY("1 / sqrt(t)", 0, 2)]),
      axisTickTextY(2, 80),
      axisTickTextX(10, 425),
      withCondition("gain > 0", valueReadoutRow("damping", "1 / sqrt(max(0.0001, gain))")),
    ),
    ...nodesWhen(
      "kind == 2",
      labelNode("first", [255, 55], [0, -35]),
      rectangleNode(175, 80, 160, 220),
      ...[1, 3, "round((6 - gain) / 3, 3)", "gain"].map((entry, row) =>
        textNode(entry, [255, 110 + 50 * row], "", [0, 4.55]),
      ),
      withCondition("gain > 0 && gain < 6", labelReadoutRow("stable")),
      withCondition("gain == 0 || gain == 6", labelReadoutRow("boundary")),
      withCondition("gain > 6", labelReadoutRow("unstable")),
    ),
  ],
  "root locus poles Routh Hurwitz gain damping stability control",
);

export const measuringAndControl: readonly DrawingTemplate[] = [
  frequencyStability,
  opticalCoherence,
  bridgeSensing,
  controlStability,
];
