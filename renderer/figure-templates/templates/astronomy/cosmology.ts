/*
 * Draws light bent by a point mass and light stretched by expansion, as two templates with three
 * views each. `kind` selects the view, and parameters feed formula text that the nodes use as
 * coordinates. Most plots take their frame, ticks and scales from the wide kit, so a marker agrees
 * with the ticks only if both are given the same range. Views made of rows instead use `row`, a
 * distance that grows with the text, and everything below the second row has to be placed from it.
 */
import type { DrawingTemplate, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  repeatNode,
  sampleNode,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTicksY,
  axisX,
  axisY,
  dashedLevelNode,
  defineWideTemplate,
  textLabelValues,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Light bent by mass, and stretched on its way.

const angleX = (angle: Formula) => axisX(angle, -2.5, 2.5);
/**
 * Takes the same range as the horizontal scale, but upwards: -2.5 lies at 270, 0 at 175 and 2.5 at
 * 80.
 */
const angleY = (angle: Formula) => axisY(angle, -2.5, 2.5);

/**
 * The two images are the roots of beta = theta - 1/theta, so their product is -1: beta 0.7 gives
 * about 1.41 and -0.71, drawn near x 351 and 207. In the mapping both dots therefore lie where the
 * dashed level meets a branch. The branches stop at ±0.36 because 1/theta runs off the plot near
 * zero. Offsets up to 2 keep the images between -0.95 and 2.42, inside the ±2.5 axes. Readouts
 * begin at row 1, as row 0 would fall on the name of the angle axis.
 */
const gravitationalLensing = defineWideTemplate(
  "gravitational-lensing",
  "Point-mass gravitational lensing",
  "Gravitational astronomy",
  "Thin point-mass lens in Einstein-angle units: source offset beta gives images theta±=(beta±sqrt(beta²+4))/2. Views show collinear sky-plane positions, the lens mapping beta=theta-1/theta on separate branches, or a perfectly aligned Einstein ring. Positions are angular, not physical ray paths. No extended mass profile, cosmological distance calculator or full gravitational ray tracing.",
  [
    choiceParameter("kind", "Construction", [
      "Source and two image positions",
      "Point-lens mapping",
      "Aligned Einstein ring",
    ]),
    numberParameter("beta", "Source offset / Einstein angle", 0.1, 2, 0.7, 0.1),
  ],
  [
    ...shownFor("kind", [0, 1], labelDefinition("angle", "θ / θ(E)")),
    ...shownFor("kind", [1], labelDefinition("sourceAngle", "β / θ(E)")),
    ...shownFor("kind", [0, 2], textLabelDefinition("lens", "Lens")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("source", "Unlensed source"),
      textLabelDefinition("positive", "Image +"),
      textLabelDefinition("negative", "Image −"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("ring", "Einstein ring"),
      textLabelDefinition("aligned", "Source aligned behind lens"),
    ),
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("thetaPlus", "θ(+) / θ(E)"),
      labelDefinition("thetaMinus", "θ(−) / θ(E)"),
    ),
  ],
  {
    ...textLabelValues,
    positiveImage: "(beta + sqrt(beta^2 + 4)) / 2",
    negativeImage: "(beta - sqrt(beta^2 + 4)) / 2",
    ringRadius: "max(85, 4 * tem)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      arrowNode([70, 180], [450, 180]),
      labelNode("angle", [255, 270], [0, 65]),
      dotNode([255, 180], 4),
      labelNode("lens", [255, 180], [0, 25]),
      filledStyle(circleNode([angleX("beta"), 180], 3), 0.25),
      labelNode("source", [angleX("beta"), 80], [-8, 4], "end"),
      polylineNode([angleX("beta"), 170], [angleX("beta"), 80]),
      dotNode([angleX("positiveImage"), 180], 4),
      labelNode("positive", [angleX("positiveImage"), 140], [8, 4], "start"),
      polylineNode([angleX("positiveImage"), 170], [angleX("positiveImage"), 140]),
      dotNode([angleX("negativeImage"), 180], 4),
      labelNode("negative", [angleX("negativeImage"), 240], [-8, 4], "end"),
      polylineNode([angleX("negativeImage"), 190], [angleX("negativeImage"), 240]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("angle", "sourceAngle"),
      sampleNode("t", -2.5, -0.36, [angleX("t"), angleY("t - 1 / t")]),
      sampleNode("t", 0.36, 2.5, [angleX("t"), angleY("t - 1 / t")]),
      dashedLevelNode(angleY("beta")),
      ...axisTicksX([-2, 0, 2], -2.5, 2.5),
      ...axisTicksY([-2, 0, 2], -2.5, 2.5),
      dotNode([angleX("positiveImage"), angleY("beta")], 3.5),
      dotNode([angleX("negativeImage"), angleY("beta")], 3.5),
    ),
    ...nodesWhen(
      "kind < 2",
      valueReadoutRow("thetaPlus", "positiveImage", 1),
      valueReadoutRow("thetaMinus", "negativeImage", 2),
    ),
    ...nodesWhen(
      "kind == 2",
      circleNode([255, 170], "ringRadius"),
      dotNode([255, 170], 4),
      labelNode("lens", [255, 170], [0, 20]),
      labelNode("ring", ["255 + ringRadius", 170], [25, 4], "start"),
      labelNode("aligned", [255, "170 + ringRadius"], [0, 48]),
    ),
  ],
  "astronomy gravitational lens point mass Einstein ring image positions parity thin lens mapping",
);

/** Nine galaxies, and the distance between two of them. */
const epochNodes = (labelKey: string, y: Formula, size: Formula): readonly TemplateNode[] => [
  labelNode(labelKey, [40, y], [-20, 4], "end"),
  repeatNode("i", -1, 2, [
    repeatNode("j", -1, 2, [dotNode([`255 + 38 * i * ${size}`, `${y} + 25 * j * ${size}`], 3.5)]),
  ]),
  polylineNode(
    [255, `${y} + 25 * ${size} + 15`],
    [`255 + 38 * ${size}`, `${y} + 25 * ${size} + 15`],
  ),
];

/**
 * The arrow starts where the sine does and spans one period, so it measures the wavelength: 60
 * ends at 160, and 60 * 1.8 = 108 ends at 208. The length needs its brackets in the divisor;
 * without them "60 * ratio" would divide by 60 and then multiply by the ratio, shortening the wave
 * instead of stretching it.
 */
const waveNodes = (labelKey: string, y: Formula, length: Formula): readonly TemplateNode[] => [
  sampleNode("x", 100, 440, ["x", `${y} + 14 * sin(2 * π * (x - 100) / (${length}))`]),
  labelNode(labelKey, [270, y], [0, -42]),
  arrowNode([100, `${y} + 35`], [`100 + ${length}`, `${y} + 35`], true),
];

/**
 * `row` must follow the spread to replace the kit's value; here it separates two epochs or two
 * waves, which need more room than text boxes. The speed axis ends at 18000 because that is the
 * largest product of the sliders, 90 * 200, so the dot cannot leave the plot. With 70 and 100 it
 * shows 7000 km/s at about (255, 196), on the line that ends at 200 * h0. Changing either slider's
 * limit means changing the axis ranges, the ticks and the line's end together. A ratio of 1.8
 * widens the marked gap from 38 to 68.4 and reads as z = 0.8.
 */
const hubbleExpansion = defineWideTemplate(
  "hubble-expansion",
  "Hubble relation and cosmological expansion",
  "Cosmology",
  "Low-redshift v=H0 d, uniform expansion between two illustrative epochs, or cosmological wavelength stretching lambda(observed)/lambda(emitted)=a(observed)/a(emitted)=1+z. Galaxy positions are schematic comoving markers. The Hubble plot is a low-z relation, not a relativistic recession-speed estimator or a fitted cosmological expansion history; peculiar velocities are omitted.",
  [
    choiceParameter("kind", "Construction", [
      "Low-redshift Hubble relation",
      "Two epochs of uniform expansion",
      "Cosmological wavelength stretching",
    ]),
    numberParameter("h0", "Hubble constant (km/s/Mpc)", 50, 90, 70, 5),
    numberParameter("distance", "Distance (Mpc)", 20, 200, 100, 10),
    numberParameter("ratio", "Scale-factor ratio", 1.2, 2.5, 1.8, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("distance", "Distance (Mpc)"),
      textLabelDefinition("velocity", "Recession speed (km/s)"),
      labelDefinition("speed", "v"),
    ),
    ...shownFor("kind", [2], labelDefinition("redshift", "z")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("early", "Earlier epoch"),
      textLabelDefinition("later", "Later epoch"),
      textLabelDefinition("relative", "Proper separations expand uniformly"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("emitted", "Emitted wavelength"),
      textLabelDefinition("observed", "Observed wavelength"),
      labelDefinition("stretch", "λ(obs) / λ(emit)"),
    ),
    ...shownFor("kind", [1], labelDefinition("scaleRatio", "a(later) / a(earlier)")),
  ],
  {
    ...textLabelValues,
    row: "kind == 2 ? max(220, 12 * textFontSize / scale) : max(170, 8 * textFontSize / scale)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("distance", "velocity"),
      polylineNode([85, 270], [425, axisY("200 * h0", 0, 18000)]),
      dotNode([axisX("distance", 0, 200), axisY("h0 * distance", 0, 18000)], 4),
      ...axisTicksX([0, 100, 200], 0, 200),
      ...axisTicksY([0, 9000, 18000], 0, 18000),
      valueReadoutRow("speed", "h0 * distance", 1, " km/s"),
    ),
    ...nodesWhen(
      "kind == 1",
      ...epochNodes("early", 80, 1),
      ...epochNodes("later", "80 + row", "ratio"),
      labelNode("relative", [255, "80 + row + 25 * ratio"], [0, 55]),
      valueReadoutRow("scaleRatio", "ratio", 1, "", [255, "80 + row + 25 * ratio"]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...waveNodes("emitted", 80, 60),
      ...waveNodes("observed", "80 + row", "60 * ratio"),
      readoutNode("[stretch] = {round(ratio, 4)}", [255, "115 + row"], [0, 45]),
      readoutNode("[redshift] = {round(ratio - 1, 4)}", [255, "115 + row"], [0, 67]),
    ),
  ],
  "cosmology Hubble expansion redshift galaxy distance recession scale factor wavelength stretching",
);

/**
 * Both templates are otherwise private to this module, and this list is how they are handed on.
 */
export const cosmology: readonly DrawingTemplate[] = [gravitationalLensing, hubbleExpansion];
