/*
 * Draws light absorption in a sample and the separation of peaks in a column, each with three
 * views chosen by `kind`. Derived values are shared between curves, marker dots and readouts, so a
 * number shown agrees with the drawing. Two views show a proportional law as a fixed diagonal from
 * (85, 270) to (425, 80): there the parameters change the tick texts, not the line. For
 * absorption, ε = 10000, 50 µM and 1 cm give A = 0.5 and T ≈ 0.316. Its `top` is the absorbance at
 * 100 µM, here 1, so the dot sits halfway along both axes.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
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
import { dotNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTicksY,
  axisTickTextY,
  axisX,
  axisY,
  defineWideTemplate,
  labelReadoutRow,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Light through a sample, and mixtures parted in a column.

const beerLambert = defineWideTemplate(
  "beer-lambert",
  "Beer–Lambert absorption and calibration",
  "Absorption spectroscopy",
  "Ideal monochromatic absorption with A=epsilon*c*L and transmission 10^(-A). Epsilon uses L mol^-1 cm^-1, concentration is micromolar and path length is cm. Views show a schematic cuvette, linear absorbance calibration, or intensity along the path. Beam arrow lengths are schematic. No scattering, stray light, saturation, chemical speciation or fitted experimental calibration.",
  [
    choiceParameter("kind", "Construction", [
      "Cuvette and transmission",
      "Absorbance calibration",
      "Intensity along the path",
    ]),
    numberParameter("epsilon", "Molar absorption coefficient", 1000, 50000, 10000, 1000),
    numberParameter("concentration", "Concentration (µM)", 0, 100, 50, 5),
    numberParameter("length", "Path length (cm)", 0.1, 5, 1, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("incident", "I₀", "Incident intensity"),
      labelDefinition("outgoing", "I", "Transmitted intensity"),
      labelDefinition("path", "L", "Optical path"),
    ),
    ...shownFor("kind", [1], labelDefinition("concentrationAxis", "c (µM)", "Concentration axis")),
    ...shownFor("kind", [2], labelDefinition("depth", "x / L", "Relative depth")),
    labelDefinition("absorbance", "A", "Absorbance"),
    labelDefinition("transmission", "T", "Transmission"),
    ...shownFor("kind", [2], labelDefinition("relative", "I / I₀", "Relative intensity")),
  ],
  {
    // The concentration is in µmol/l.
    absorbance: "1e-6 * epsilon * concentration * length",
    transmission: "pow(10, -absorbance)",
    top: "1e-4 * epsilon * length",
  },
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(185, 95, 130, 140),
      arrowNode([80, 165], [185, 165]),
      arrowNode([315, 165], [425, 165]),
      labelNode("incident", [130, 165], [0, -20]),
      labelNode("outgoing", [370, 165], [0, -20]),
      arrowNode([185, 270], [315, 270], true),
      labelNode("path", [250, 270], [0, 25]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("concentrationAxis", "absorbance"),
      polylineNode([85, 270], [425, 80]),
      dotNode([axisX("concentration", 0, 100), axisY("absorbance", 0, "top")]),
      ...axisTicksX([0, 50, 100], 0, 100),
      ...[0, 0.5, 1].map((part) => axisTickTextY(`${part} * top`, axisY(part))),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("depth", "relative"),
      sampleNode("t", 0, 1, [axisX("t", 0, 1), axisY("pow(10, -absorbance * t)")]),
      ...axisTicksX([0, 0.5, 1], 0, 1),
      ...axisTicksY([0, 0.5, 1]),
    ),
    valueReadoutRow("absorbance", "absorbance"),
    valueReadoutRow("transmission", "transmission", 1),
  ],
  "Beer Lambert absorption spectrophotometry absorbance calibration optical density cuvette transmission",
);

/**
 * The height is 1 at the middle and about 0.607 one `sigma` to either side; `sigma` is read from
 * the figure's parameters. The inner brackets matter for a sum: without them "4 + separation"
 * would become t - 4 + separation and move the peak the wrong way. With the largest separation the
 * second peak stands at 9, which leaves 2.5 times the largest sigma before the axis ends at 12.
 */
const peakNode = (middle: string) =>
  sampleNode("t", 0, 12, [axisX("t", 0, 12), axisY(`exp(-0.5 * ((t - (${middle})) / sigma)^2)`)]);

/**
 * Separation 3 and sigma 0.5 give a resolution of 1.5. In the second view the upper tick reads 5 /
 * (4 * sigma), here 2.5, so the dot can use `separation` on both axes and stays on the diagonal.
 * The plate-height curve falls and then rises, so its highest value is at an end; `top` compares
 * those at 0.2 and 8, and must change with that range. A = 0.5, B = 1, C = 0.25 give 5.55 and
 * 2.625, with the minimum 1.5 at u = 2. The limits of B and C keep the optimum between about 0.22
 * and 6.3, inside the axis.
 */
const chromatographyPerformance = defineWideTemplate(
  "chromatography-performance",
  "Chromatographic resolution and Van Deemter curves",
  "Separation performance",
  "Two equal-height Gaussian peaks with common sigma, resolution Rs=deltaT/(4 sigma) using baseline widths 4 sigma, or H=A+B/u+C*u with positive coefficients. The normalized Van Deemter view reports u(opt)=sqrt(B/C) and H(min)=A+2sqrt(BC). No measured peak fitting, tailing, gradient elution or instrument optimization. Curves use internally consistent relative time/velocity/plate-height units.",
  [
    choiceParameter("kind", "Construction", [
      "Two Gaussian peaks",
      "Resolution versus separation",
      "Van Deemter plate height",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("sigma", "Peak standard deviation", 0.3, 1.2, 0.5, 0.1),
      numberParameter("separation", "Peak separation", 0.5, 5, 3, 0.5),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("a", "Eddy term A", 0.2, 2, 0.5, 0.1),
      numberParameter("b", "Diffusion term B", 0.1, 4, 1, 0.1),
      numberParameter("c", "Mass-transfer term C", 0.1, 2, 0.25, 0.05),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("time", "Time", "Retention time"),
      textLabelDefinition("signal", "Signal", "Detector signal"),
    ),
    ...shownFor("kind", [1], labelDefinition("separationAxis", "Δt", "Peak separation axis")),
    ...shownFor("kind", [0, 1], labelDefinition("resolution", "R(s)", "Peak resolution")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("velocity", "u", "Relative velocity"),
      labelDefinition("height", "H", "Plate height"),
      labelDefinition("optimum", "u(opt)", "Optimal velocity"),
      labelDefinition("minimum", "H(min)", "Minimum plate height"),
    ),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("legend", "Solid: first; dashed: second", "Peak legend"),
    ),
  ],
  {
    resolution: "separation / (4 * sigma)",
    optimum: "sqrt(b / c)",
    minimum: "a + 2 * sqrt(b * c)",
    // The higher end of the curve
    top: "max(a + 5 * b + 0.2 * c, a + b / 8 + 8 * c)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("time", "signal"),
      peakNode("4"),
      dashedStyle(peakNode("4 + separation")),
      ...axisTicksX([0, 4, 8, 12], 0, 12),
      labelReadoutRow("legend", 1),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("separationAxis", "resolution"),
      polylineNode([85, 270], [425, 80]),
      dotNode([axisX("separation", 0, 5), axisY("separation", 0, 5)]),
      ...axisTicksX([0, 2.5, 5], 0, 5),
      ...[0, 0.5, 1].map((part) => axisTickTextY(`${5 * part} / (4 * sigma)`, axisY(part))),
    ),
    withCondition("kind < 2", valueReadoutRow("resolution", "resolution")),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("velocity", "height"),
      sampleNode("t", 0.2, 8, [axisX("t", 0.2, 8), axisY("a + b / t + c * t", 0, "top")]),
      dotNode([axisX("optimum", 0.2, 8), axisY("minimum", 0, "top")]),
      ...axisTicksX([0.2, 2, 4, 6, 8], 0.2, 8),
      valueReadoutRow("optimum", "optimum"),
      valueReadoutRow("minimum", "minimum", 1),
    ),
  ],
  "chromatography Gaussian peak resolution plate height Van Deemter velocity",
);

/**
 * Only this list leaves the module, so a template defined above is reachable through its entry
 * here.
 */
export const absorptionAndSeparation: readonly DrawingTemplate[] = [
  beerLambert,
  chromatographyPerformance,
];
