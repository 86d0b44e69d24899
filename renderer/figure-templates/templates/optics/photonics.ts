/*
 * Defines three wide figures on guided light, frequency doubling and laser cavities. In each, a
 * kind parameter switches between constructions, and the curves, captions and readouts are
 * formulas of the same parameters, so the drawn and printed values agree. For the fiber, the index
 * difference gives na, from which the acceptance slope and v follow; the parameter limits keep na
 * below 0.4, so the root in slope stays real. With cladding 1.45, contrast 0.01, radius 4 and
 * wavelength 1.3, na is about 0.171 and v about 3.30, above the 2.405 boundary.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  dashedStyle,
  filledStyle,
  insideLabelNode,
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
  axisTicksX,
  axisTickTextX,
  axisTickTextY,
  axisX,
  axisY,
  dashedLevelNode,
  defineWideTemplate,
  labelReadoutRow,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Light in fibers, crystals and cavities.

const opticalFibers = defineWideTemplate(
  "optical-fibers",
  "Step-index fibers and numerical aperture",
  "Guided-wave optics",
  "Ideal circular step-index fiber in air: NA=sqrt(ncore²-nclad²), acceptance half-angle=asin(NA), V=2*pi*a*NA/lambda. The weak-guidance single-mode boundary is V=2.405. Views show an acceptance cone, index profile or V versus core radius. Rays are schematic; no Bessel-mode solver, bend loss, graded index or wavelength-dependent indices.",
  [
    choiceParameter("kind", "Construction", [
      "Acceptance cone",
      "Step-index profile",
      "V-number and cutoff",
    ]),
    numberParameter("cladding", "Cladding index", 1.3, 1.5, 1.45, 0.01),
    numberParameter("contrast", "Core minus cladding index", 0.001, 0.05, 0.01, 0.001),
    numberParameter("radius", "Core radius (µm)", 2, 8, 4, 0.5),
    numberParameter("wavelength", "Wavelength (µm)", 0.4, 1.6, 1.3, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("air", "Air", "Incident medium"),
      textLabelDefinition("core", "Core", "Core caption"),
      textLabelDefinition("cladding", "Cladding", "Cladding caption"),
    ),
    labelDefinition("na", "NA"),
    ...shownFor("kind", [0], labelDefinition("angle", "θ(max)")),
    labelDefinition("v", "V"),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("coordinate", "r / a"),
      labelDefinition("index", "n", "Refractive index"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("radius", "a (µm)", "Radius axis"),
      textLabelDefinition("single", "Single-mode range", "Below cutoff"),
      textLabelDefinition("multi", "Above single-mode cutoff", "Above cutoff"),
    ),
  ],
  {
    core: "cladding + contrast",
    na: "sqrt(core^2 - cladding^2)",
    // The tangent of the acceptance angle
    slope: "na / sqrt(1 - na^2)",
    angle: "atan2(slope, 1) * 180 / π",
    v: "2 * π * radius * na / wavelength",
    vmax: "2 * π * 8 * na / wavelength",
    top: "max(3, vmax)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(240, 80, 220, 190),
      rectangleNode(240, 125, 220, 100),
      arrowNode([85, "175 - 150 * slope"], [240, 175]),
      arrowNode([85, "175 + 150 * slope"], [240, 175]),
      labelNode("air", [120, 55]),
      insideLabelNode("core", [350, 175]),
      labelNode("cladding", [350, 80], [0, -18]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("coordinate", "index"),
      polylineNode([85, 220], [170, 220], [170, 100], [340, 100], [340, 220], [425, 220]),
      axisTickTextY("cladding", 220),
      axisTickTextY("core", 100),
      ...axisTicksX([-2, -1, 0, 1, 2], -2, 2),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("radius", "v"),
      polylineNode([85, 270], [425, axisY("vmax", 0, "top")]),
      dashedLevelNode(axisY(2.405, 0, "top")),
      axisTickTextY(2.405, axisY(2.405, 0, "top")),
      axisTickTextX(8, 425),
      valueReadoutRow("v", "v", 1),
      withCondition("v < 2.405", labelReadoutRow("single", 2)),
      withCondition("v >= 2.405", labelReadoutRow("multi", 2)),
    ),
    valueReadoutRow("na", "na"),
    withCondition("kind == 0", valueReadoutRow("angle", "angle", 1, "°")),
  ],
  "optical fiber waveguide numerical aperture acceptance cone V number cutoff",
);

/** The square of sin(πq) / πq, which is 1 in the middle. */
const getConversion = (q: string) => `(abs(${q}) < 1e-6 ? 1 : (sin(π * ${q}) / (π * ${q}))^2)`;

/**
 * The named formulas are empty because getConversion writes its expression straight into the
 * nodes: once with "t" for the curve and once with "mismatch" for the readout. It inserts its
 * argument without brackets, so a bare name or number is what fits. At q = 0.5 the result is (1 /
 * (π / 2))^2, about 0.405; at other whole numbers than 0 it vanishes, and at 0 the guard avoids
 * dividing zero by zero. The curve and its axis both use -3 to 3, the limits of the parameter, and
 * have to change with it. The fundamental label is drawn twice, as two photons enter for one that
 * leaves.
 */
const nonlinearPhaseMatching = defineWideTemplate(
  "nonlinear-phase-matching",
  "Second harmonic and phase matching",
  "Nonlinear optics",
  "Undepleted second-harmonic generation: two input photons at omega produce one at 2omega. Relative conversion follows sinc²(deltaK*L/2), using q=deltaK*L/(2*pi). A periodically poled domain sketch illustrates sign reversal of the quadratic coefficient d, not a material-specific efficiency model. No pump depletion, dispersion solver, focusing or quasi-phase-matching optimization.",
  [
    choiceParameter("kind", "Construction", [
      "Second-harmonic frequency conversion",
      "Phase-mismatch conversion envelope",
      "Periodically poled domains",
    ]),
    numberParameter("mismatch", "Normalized mismatch q", -3, 3, 0.5, 0.25),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("input", "ω", "Fundamental frequency"),
      labelDefinition("output", "2ω", "Second harmonic"),
      textLabelDefinition("crystal", "Nonlinear crystal", "Nonlinear medium"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("mismatch", "Δk L / (2π)"),
      textLabelDefinition("conversion", "Relative conversion"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("positive", "+d"),
      labelDefinition("negative", "−d"),
      textLabelDefinition("poling", "Alternating nonlinear domains", "Poling caption"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(205, 120, 100, 120),
      arrowNode([80, 140], [200, 160]),
      arrowNode([80, 220], [200, 200]),
      arrowNode([310, 180], [440, 180]),
      labelNode("input", [110, 130], [0, -17]),
      labelInstanceNode("input", [110, 230], 1, [0, 22], false),
      labelNode("output", [390, 180], [0, -20]),
      labelNode("crystal", [255, 270], [0, 45]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("mismatch", "conversion"),
      sampleNode("t", -3, 3, [axisX("t", -3, 3), axisY(getConversion("t"))]),
      ...axisTicksX([-3, 0, 3], -3, 3),
      axisTickTextY(1, 80),
      valueReadoutRow("conversion", getConversion("mismatch")),
    ),
    ...nodesWhen(
      "kind == 2",
      ...Array.from({ length: 8 }, (_, domain) => {
        // Eight domains of 42.5 fill the span from 85 to 425. The captions sit over the middle of
        // the first domain, 106.25, and under that of the second, 148.75, so they move if the
        // width changes.
        const outline = rectangleNode(85 + 42.5 * domain, 140, 42.5, 95);
        // Even domains are filled and stand for +d, the odd ones stay empty for −d. The two
        // captions on the first pair rely on this order.
        return domain % 2 === 0 ? filledStyle(outline, 0.15) : outline;
      }),
      labelNode("positive", [106.25, 115]),
      labelNode("negative", [148.75, 265]),
      labelReadoutRow("poling"),
    ),
  ],
  "nonlinear optical SHG second harmonic phase matching sinc periodically poled",
);

/**
 * Place of the cavity on the stability map: the origin is (255, 170), with 80 per unit of g1 and
 * 50 per unit of g2 upward. Both values at 0.5 give (295, 145). The shaded regions and the ticks
 * repeat these scales as numbers, so a change here has to be made there too.
 */
const parametersPoint: TemplatePoint = ["255 + 80 * g1", "170 - 50 * g2"];

/**
 * The product of g1 and g2 decides the caption: 0.5 times 0.5 is 0.25, strictly stable. Within
 * 1e-6 of 0 or 1 it counts as marginal, which absorbs rounding of the decimal parameters, and what
 * is neither is unstable. On the map, the shaded areas are bounded by g2 = 1 / g1, cut off at 2;
 * sampling starts at 0.001 to avoid dividing by zero, and side -1 mirrors the curve into the
 * opposite quadrant. A length of 0.5 m with index 1 gives a spacing of about 299.8 MHz. Mode lines
 * stay 70 apart, since their axis counts in units of that spacing.
 */
const laserResonators = defineWideTemplate(
  "laser-resonators",
  "Laser resonator stability and longitudinal modes",
  "Laser engineering",
  "Two-mirror paraxial cavity with g_i=1-L/R_i, a g1-g2 stability map, or five longitudinal resonances relative to a reference mode. Strict stability is 0<g1*g2<1; boundaries are marked marginal and can be degenerate. FSR=c/(2nL) assumes a nondispersive uniform index. Mirror curvature is schematic. No Gaussian eigenmode, misalignment, gain or real-cavity stability solver.",
  [
    choiceParameter("kind", "Construction", [
      "Cavity and stability",
      "g1–g2 stability map",
      "Longitudinal mode spacing",
    ]),
    numberParameter("g1", "First mirror g parameter", -1.5, 1.5, 0.5, 0.1),
    numberParameter("g2", "Second mirror g parameter", -1.5, 1.5, 0.5, 0.1),
    numberParameter("length", "Cavity length (m)", 0.1, 2, 0.5, 0.1),
    numberParameter("index", "Refractive index", 1, 1.8, 1, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("first", "Mirror 1", "First mirror"),
      textLabelDefinition("second", "Mirror 2", "Second mirror"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("g1Label", "g₁", "First g axis"),
      labelDefinition("g2Label", "g₂", "Second g axis"),
    ),
    ...shownFor("kind", [0, 1], labelDefinition("product", "g₁g₂", "Stability product")),
    labelDefinition("spacing", "FSR", "Free spectral range"),
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("stable", "Strictly stable", "Stable caption"),
      textLabelDefinition("unstable", "Unstable", "Unstable caption"),
      textLabelDefinition("marginal", "Marginal boundary", "Boundary caption"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("frequency", "(ν − ν₀) / FSR", "Relative mode frequency"),
    ),
  ],
  {
    product: "g1 * g2",
    // In MHz
    spacing: "149.896229 / (index * length)",
    stable: "product > 1e-6 && product < 0.999999",
    marginal: "min(abs(product), abs(product - 1)) < 1e-6",
  },
  [
    ...nodesWhen(
      "kind == 0",
      // Mirrors with g < 1 are hollow towards the light.
      sampleNode("s", -1, 1, ["115 - 12 * (1 - s^2) * (1 - g1)", "165 + 65 * s"]),
      sampleNode("s", -1, 1, ["405 + 12 * (1 - s^2) * (1 - g2)", "165 + 65 * s"]),
      dashedStyle(polylineNode([115, 165], [405, 165])),
      arrowNode([135, 145], [385, 145], true),
      labelNode("first", [115, 235], [0, 20]),
      labelNode("second", [405, 235], [0, 20]),
    ),
    ...nodesWhen(
      "kind == 1",
      arrowNode([75, 170], [435, 170]),
      arrowNode([255, 280], [255, 50]),
      ...[-1, 1].map((side) =>
        filledStyle(
          sampleNode(
            "t",
            0.001,
            2,
            [`255 + ${80 * side} * t`, `170 - ${50 * side} * min(2, 1 / t)`],
            170,
          ),
          0.12,
        ),
      ),
      dotNode(parametersPoint),
      labelNode("g1Label", [435, 170], [15, 0], "start"),
      labelNode("g2Label", [255, 50], [0, -18]),
      ...[-2, -1, 1, 2].flatMap((value) => [
        // Outside the stable regions
        tickNode(value, [255 + 80 * value, 170], [0, value < 0 ? -9 : 17]),
        value < 0
          ? tickNode(value, [255, 170 - 50 * value], [12, 4.55], "start")
          : tickNode(value, [255, 170 - 50 * value], [-12, 4.55], "end"),
      ]),
    ),
    ...nodesWhen(
      "kind < 2",
      valueReadoutRow("product", "product"),
      valueReadoutRow("spacing", "spacing", 1, " MHz"),
      withCondition("stable", labelReadoutRow("stable", 2)),
      withCondition("marginal", labelReadoutRow("marginal", 2)),
      withCondition("!stable && !marginal", labelReadoutRow("unstable", 2)),
    ),
    ...nodesWhen(
      "kind == 2",
      arrowNode([75, 240], [440, 240]),
      ...[-2, -1, 0, 1, 2].flatMap((mode) => [
        polylineNode([255 + 70 * mode, 240], [255 + 70 * mode, 95]),
        tickNode(mode, [255 + 70 * mode, 240]),
      ]),
      labelNode("frequency", [255, 240], [0, 44]),
      valueReadoutRow("spacing", "spacing", 0, " MHz"),
    ),
  ],
  "laser cavity resonator g parameter stability longitudinal modes free spectral range",
);

/**
 * The one export of the module; a further template has to be listed here to be found by its users.
 */
export const photonics: readonly DrawingTemplate[] = [
  opticalFibers,
  nonlinearPhaseMatching,
  laserResonators,
];
