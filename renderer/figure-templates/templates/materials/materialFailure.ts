/*
 * Crystal defects, cracks and fatigue rules are described here as three parameterised drawings.
 * The first two place their nodes by hand on a canvas of given size, while the fatigue one takes
 * its frame, scales and readout rows from the wide-template helpers. Lattices are nested repeat
 * nodes whose counters appear by name in the position formulas, and they are built once and
 * switched on by condition. The crystal views are purely schematic and show no numbers; the other
 * two calculate readouts from their parameters. As conditions refer to views by index, the order
 * of the choices matters.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { subtractExpr } from "../../kit/expressions.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { calloutNodes, dotNode, readoutNode } from "../../kit/plotNodes.ts";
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

// Defects in crystals, cracks, and what repeated loads do.

/** Of seven by seven atoms; the middle one is at (213, 161). */
const plainLattice = repeatNode("row", 0, 7, [
  repeatNode("column", 0, 7, [
    withCondition(
      "!(row == 3 && column == 3)",
      circleNode(["105 + 36 * column", "65 + 32 * row"], 4),
    ),
  ]),
]);

/** Six atoms in the lower rows are as wide as the seven above. */
const edgeLattice = repeatNode("edgeRow", 0, 7, [
  repeatNode("edgeColumn", 0, "edgeRow < 3 ? 7 : 6", [
    circleNode(["105 + (edgeRow < 3 ? 36 : 43.2) * edgeColumn", "65 + 32 * edgeRow"], 4),
  ]),
]);

/**
 * The plain lattice leaves out its middle atom, so both of its views can put a larger circle at
 * (213, 161). In the edge lattice both parts span 216, as six gaps of 36 above and five of 43.2
 * below, so the outer columns stay aligned while the middle upper column ends at y = 129, above
 * the core at 145. The circuit goes five steps right, six down, five left and six up. It ends at x
 * = 105 instead of 141, and the last arrow closes that gap of 36, one upper spacing. Changing a
 * spacing means moving these fixed points too.
 */
const crystalDefects = defineSizedTemplate(
  620,
  430,
  "crystal-defects",
  "Point defects and dislocations",
  "Materials microstructure",
  "Controlled lattice schematics for a vacancy, substitutional atom and an extra half-plane terminating at an edge-dislocation core. The edge lattice relaxes schematically rather than using an elastic displacement solution. Screw mode shows a helical-plane schematic around a line with parallel Burgers-vector direction; it does not depict particles moving on a helix. No atomistic relaxation, defect-energy calculation or crystal-plasticity simulation.",
  [
    choiceParameter("kind", "Defect", [
      "Vacancy",
      "Substitutional atom",
      "Edge dislocation",
      "Screw dislocation schematic",
      "Burgers circuit",
    ]),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("vacancy", "Vacancy", "Vacancy caption")),
    ...shownFor("kind", [1], textLabelDefinition("solute", "Substitution", "Solute caption")),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("extra", "Extra half-plane", "Extra-plane caption"),
      textLabelDefinition("core", "Core", "Dislocation-core caption"),
    ),
    ...shownFor("kind", [3], textLabelDefinition("line", "Dislocation line", "Line caption")),
    ...shownFor("kind", [2, 3, 4], labelDefinition("burgers", "b", "Burgers vector")),
    ...shownFor(
      "kind",
      [3],
      textLabelDefinition("screwNote", "Helical plane schematic", "Screw-projection note"),
    ),
    ...shownFor(
      "kind",
      [4],
      textLabelDefinition(
        "circuit",
        "Equal lattice steps / closure failure",
        "Burgers-circuit caption",
      ),
    ),
  ],
  {},
  [
    withCondition("kind < 2", plainLattice),
    withCondition("kind == 2 || kind == 4", edgeLattice),
    ...nodesWhen(
      "kind == 0",
      circleNode([213, 161], 8),
      ...calloutNodes("vacancy", [221, 159], [395, 115]),
    ),
    ...nodesWhen(
      "kind == 1",
      filledStyle(circleNode([213, 161], 8), 0.55),
      ...calloutNodes("solute", [221, 159], [395, 115]),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode([213, 42], [213, 132]),
      labelNode("extra", [213, 30], [0, -7]),
      ...calloutNodes("core", [213, 145], [395, 140]),
      arrowNode([165, 300], [240, 300]),
      labelNode("burgers", [240, 300], [14, 4.55], "start", true),
    ),
    ...nodesWhen(
      "kind == 3",
      sampleNode("t", 0, 6 * Math.PI, ["235 + 66 * cos(t)", "300 - 12 * t + 8 * sin(t)"]),
      auxiliaryPolylineNode([235, 50], [235, 320]),
      repeatNode("turn", 0, 7, [
        polylineNode(
          [235, "300 - 12 * π * turn"],
          ["235 + 66 * cos(π * turn)", "300 - 12 * π * turn"],
        ),
      ]),
      ...calloutNodes("line", [235, 55], [395, 45]),
      arrowNode([340, 250], [340, 160]),
      labelNode("burgers", [340, 160], [14, 4.55], "start", true),
      labelNode("screwNote", [235, 340], [0, 28]),
    ),
    ...nodesWhen(
      "kind == 4",
      arrowNode([141, 65], [321, 65]),
      arrowNode([321, 65], [321, 257]),
      arrowNode([321, 257], [105, 257]),
      arrowNode([105, 257], [105, 65]),
      arrowNode([105, 65], [141, 65]),
      labelNode("burgers", [123, 65], [0, -20]),
      labelNode("circuit", [213, 300], [0, 28]),
    ),
  ],
  "materials crystal vacancy substitution edge screw dislocation Burgers defect lattice",
);

/**
 * The cracks are drawn at fixed sizes, so the half-length changes the readouts and not the
 * picture; the first three views have a crack from the left edge, the last one a crack inside the
 * plate. With 50 MPa, 5 mm and 200 GPa the intensity is 50 * sqrt(π * 0.005) = 6.267 MPa√m and the
 * release 1000 * 39.27 / 200 = 196.35 J/m². High stress with a low modulus can take the release
 * past two million, so from 100000 on it is rounded to a whole number. The modulus starts at 1, so
 * the division can't meet zero.
 */
const fractureMechanics = defineSizedTemplate(
  500,
  470,
  "fracture-mechanics",
  "Crack modes and stress intensity",
  "Fracture mechanics",
  "Mode I opening, mode II in-plane sliding and mode III out-of-plane tearing schematics, plus an infinite-plate central crack of total length 2a. The mode-I example uses KI=sigma sqrt(pi a) and plane-stress G=KI^2/E. Stress is MPa, a is mm and E is GPa. No finite-width correction, toughness verdict, crack growth, mixed-mode criterion or safety assessment.",
  [
    choiceParameter("kind", "Construction", [
      "Mode I: opening",
      "Mode II: sliding",
      "Mode III: tearing",
      "Central crack: KI and G",
    ]),
    ...shownFor(
      "kind",
      [3],
      numberParameter("stress", "Remote tensile stress (MPa)", 1, 200, 50, 1),
      numberParameter("halfLength", "Crack half-length a (mm)", 0.5, 20, 5, 0.5),
      numberParameter("modulus", "Young modulus (GPa)", 1, 300, 200, 1),
    ),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("mode0", "Mode I: opening", "Opening caption")),
    ...shownFor("kind", [1], textLabelDefinition("mode1", "Mode II: sliding", "Sliding caption")),
    ...shownFor("kind", [2], textLabelDefinition("mode2", "Mode III: tearing", "Tearing caption")),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("length", "2a", "Total crack length"),
      labelDefinition("intensity", "K(I)", "Stress intensity"),
      labelDefinition("release", "G", "Plane-stress energy release"),
    ),
  ],
  {
    // MPa√m from MPa and mm, and J/m² from that and GPa
    intensity: "stress * sqrt(π / 1000 * halfLength)",
    release: "1000 * intensity^2 / modulus",
  },
  [
    rectangleNode(100, 90, 300, 190),
    withCondition("kind < 3", polylineNode([100, 185], [250, 185])),
    ...nodesWhen("kind == 0", arrowNode([170, 160], [170, 110]), arrowNode([170, 210], [170, 260])),
    ...nodesWhen("kind == 1", arrowNode([155, 140], [215, 140]), arrowNode([215, 230], [155, 230])),
    // Out of the plane above, into it below
    ...nodesWhen(
      "kind == 2",
      circleNode([170, 140], 12),
      dotNode([170, 140]),
      circleNode([170, 230], 12),
      polylineNode([162, 222], [178, 238]),
      polylineNode([162, 238], [178, 222]),
    ),
    ...[0, 1, 2].map((mode) =>
      withCondition(`kind == ${mode}`, labelNode(`mode${mode}`, [250, 280], [0, 35])),
    ),
    ...nodesWhen(
      "kind == 3",
      polylineNode([195, 185], [305, 185]),
      ...[175, 250, 325].flatMap((x) => [
        arrowNode([x, 90], [x, 50]),
        arrowNode([x, 280], [x, 320]),
      ]),
      arrowNode([195, 25], [305, 25], true),
      labelNode("length", [250, 25], [0, -7]),
      readoutNode("[intensity] = {round(intensity, 3)} MPa√m", [250, 310], [0, 47]),
      readoutNode(
        "[release] = {release < 100000 ? round(release, 3) : round(release)} J/m²",
        [250, 310],
        [0, 70],
      ),
    ),
  ],
  "fracture crack opening sliding tearing stress intensity energy release Griffith",
);

/**
 * The Basquin curve is sampled by decade from 3 to 8, each 68 units wide, so the tick for a
 * million cycles is at x = 289. Exponent -0.1 gives about 1.995 at the left end, 1 at decade 6 and
 * 0.631 at the right; the steepest, -0.2, reaches 3.98, just under the axis top of 4. The Goodman
 * line joins 1 on one axis to 1 on the other, so a point is below it when the two ratios add up to
 * less than 1: 0.3 and 0.4 make 0.7. The two conditions exclude each other, so one verdict shows.
 */
const fatigueModels = defineWideTemplate(
  "fatigue-models",
  "Basquin, Goodman and Miner models",
  "Fatigue mechanics",
  "Illustrative normalized fatigue models: Basquin stress amplitude sigma/sigmaRef=(N/10^6)^b; Goodman line sigmaA/sigmaE=1-sigmaM/sigmaU for tensile mean stress; or Palmgren-Miner damage D=sum(ni/Ni). These ideal relations omit scatter, sequence effects, residual stress and material calibration. A point below the Goodman line is only below this model boundary, never a safety or life prediction.",
  [
    choiceParameter("kind", "Construction", [
      "Basquin stress-life law",
      "Goodman mean-stress diagram",
      "Miner accumulated damage",
    ]),
    numberParameter("exponent", "Basquin exponent b", -0.2, -0.05, -0.1, 0.01),
    numberParameter("mean", "Mean stress / ultimate stress", 0, 0.9, 0.3, 0.1),
    numberParameter("amplitude", "Amplitude / endurance stress", 0, 1, 0.4, 0.1),
    ...[0.2, 0.3, 0.1].map((value, index) =>
      numberParameter(`damage${index}`, `Cycle fraction ${index + 1}`, 0, 1.5, value, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("cycles", "N", "Cycles"),
      labelDefinition("stress", "σ(a) / σ(ref)"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("mean", "σ(m) / σ(u)"),
      labelDefinition("amplitude", "σ(a) / σ(e)"),
    ),
    ...shownFor("kind", [2], labelDefinition("damage", "D"), labelDefinition("fraction", "n / N")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("below", "Below model boundary", "Below line"),
      textLabelDefinition("above", "On or above model boundary", "Above line"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("block1", "1"),
      labelDefinition("block2", "2"),
      labelDefinition("block3", "3"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("cycles", "stress"),
      // By the decimal logarithm of the cycles
      sampleNode("t", 3, 8, [axisX("t", 3, 8), axisY("pow(10, exponent * (t - 6))", 0, 4)]),
      ...[3, 6, 8].map((decade) => axisTickTextX(10 ** decade, 85 + 68 * (decade - 3))),
      axisTickTextY(4, 80),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("mean", "amplitude"),
      polylineNode([85, 80], [425, 270]),
      dotNode([axisX("mean", 0, 1), axisY("amplitude")], 4),
      axisTickTextX(1, 425),
      axisTickTextY(1, 80),
      // 0.7 + 0.3 is a little less than 1 to a computer.
      withCondition("round(mean + amplitude, 6) < 1", labelReadoutRow("below")),
      withCondition("round(mean + amplitude, 6) >= 1", labelReadoutRow("above")),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("fraction", "damage"),
      ...[0, 1, 2].flatMap((block) => {
        // The bar's top depends on a parameter, so it is a formula, and its height has to be built
        // with subtractExpr: a JavaScript minus on such a string would give NaN. The height is 270
        // minus the top because 270 is the baseline and y grows downwards. The range of 1.5 equals
        // the largest cycle fraction allowed, so a bar can't outgrow the axis, and the dashed line
        // at 1 has to use the same range to be comparable. The bars show separate fractions; their
        // sum, 0.6 by default, appears just in the readout.
        const top = axisY(`damage${block}`, 0, 1.5);
        return [
          filledStyle(rectangleNode(130 + 100 * block, top, 45, subtractExpr(270, top)), 0.18),
          labelNode(`block${block + 1}`, [152.5 + 100 * block, 270], [0, 20], "middle", true),
        ];
      }),
      dashedStyle(polylineNode([85, axisY(1, 0, 1.5)], [425, axisY(1, 0, 1.5)])),
      axisTickTextY(1, axisY(1, 0, 1.5)),
      valueReadoutRow("damage", "damage0 + damage1 + damage2"),
    ),
  ],
  "fatigue Basquin Goodman Miner damage stress life mean stress engineering materials",
);

/**
 * The list is the module's one export, so a further drawing has to be entered here to be available
 * elsewhere. The lattices aren't listed, since they are nodes used inside the first template and
 * not templates themselves.
 */
export const materialFailure: readonly DrawingTemplate[] = [
  crystalDefects,
  fractureMechanics,
  fatigueModels,
];
