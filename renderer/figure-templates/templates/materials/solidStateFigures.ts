/*
 * Defines two drawing templates, one for band and junction diagrams and one for diffraction
 * geometry, and hands them out as a list. Each has a kind choice, counted from 0, that decides
 * which parameters, labels and nodes belong to the current diagram. Repeated parts are built once
 * at load by mapping over fixed positions; quantities that follow the sliders remain expression
 * strings. These strings read parameters and the derived values of their template, so renaming a
 * derived value means changing the node lists as well. Label names tie the definitions to the
 * nodes in the same way.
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
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

// Empty bands are lighter than filled ones; the dashed line is the Fermi level.
const bandNodes = [
  { label: "conductor", x: 30, height: 200, fermi: 155 },
  { label: "semiconductor", x: 165, height: 75, fermi: 140 },
  { label: "insulator", x: 300, height: 30, fermi: 140 },
].flatMap(({ fermi, height, label, x }) => [
  filledStyle(rectangleNode(x, 35, 90, height), 0.12),
  label === "conductor"
    ? filledStyle(rectangleNode(x, 155, 90, 80), 0.25, false)
    : filledStyle(rectangleNode(x, 170, 90, 65), 0.25),
  labelNode(label, [x + 45, 275]),
  dashedStyle(polylineNode([x, fermi], [x + 90, fermi])),
]);

/** The edge of a band, bent where the halves of the crystal meet. */
const bandEdgeNodes = (y: number) => [
  polylineNode([65, y], [135, y]),
  sampleNode("u", -1, 1, ["200 + 65 * u", `${y} + bend * (1 + sin(π / 2 * u))`]),
  polylineNode([265, `${y} + 2 * bend`], [350, `${y} + 2 * bend`]),
];

/**
 * Both depletion widths add up to 130, and the higher charge block is kept at 45, so equal areas
 * follow from the ratio. For ND/NA = 4, wp is 104, wn 26, rhoP 11.25 and rhoN 45, and both areas
 * are 1170. Ratios from 0.25 to 4 keep the boundaries between x 96 and 304, inside the field
 * line's flat ends at 65 and 350. The field's lowest point stays at y 245 for every ratio. With
 * barrier 1, bend is 25 and both band edges drop by 50; slanted leader lines join them to captions
 * that had to move.
 */
const semiconductorDevices = defineSizedTemplate(
  460,
  315,
  "semiconductor-devices",
  "Energy bands and p–n junctions",
  "Semiconductor physics",
  "Schematic conductor/semiconductor/insulator bands, an equilibrium p–n band diagram, and abrupt-junction depletion charge/field profiles. At equilibrium EF is flat; Ec and Ev bend together. Wp/Wn=ND/NA and charge-density heights balance integrated charge. Axes are normalized; no material-specific Poisson solution, applied bias or carrier statistics.",
  [
    choiceParameter(
      "kind",
      "Diagram",
      ["Band comparison", "Equilibrium p–n bands", "Depletion charge and field"],
      1,
    ),
    ...shownFor("kind", [1], numberParameter("barrier", "Relative band bending", 0.5, 1.4, 1, 0.1)),
    ...shownFor(
      "kind",
      [2],
      numberParameter("dopingRatio", "Doping ratio ND/NA", 0.25, 4, 1, 0.25),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("conductor", "Metal", "Conductor caption"),
      textLabelDefinition("semiconductor", "Semiconductor"),
      textLabelDefinition("insulator", "Insulator"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("ec", "E(c)", "Conduction edge"),
      labelDefinition("ev", "E(v)", "Valence edge"),
      labelDefinition("ef", "E(F)", "Fermi level"),
    ),
    ...shownFor("kind", [0, 1], labelDefinition("energy", "E", "Energy axis")),
    ...shownFor("kind", [2], labelDefinition("position", "x", "Position axis")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("pSide", "p-type"),
      textLabelDefinition("nSide", "n-type"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("charge", "ρ", "Charge-density axis"),
      labelDefinition("field", "Eₓ", "Electric-field axis"),
      labelDefinition("wpLabel", "−Wₚ", "p depletion boundary"),
      labelDefinition("wnLabel", "Wₙ", "n depletion boundary"),
    ),
  ],
  {
    bend: "25 * barrier",
    // The names of the band edges keep away from that of the Fermi level.
    labelGap: "22 * textScale / scale",
    ecY: "65 + 2 * bend",
    evY: "170 + 2 * bend",
    ecCaption: "min(ecY, 155 - labelGap)",
    evCaption: "max(evY, 155 + labelGap)",
    // Both sides have the same charge, so the weaker doped one is depleted farther.
    wp: "130 * dopingRatio / (1 + dopingRatio)",
    wn: "130 / (1 + dopingRatio)",
    left: "200 - wp",
    right: "200 + wn",
    rhoP: "45 / max(1, dopingRatio)",
    rhoN: "rhoP * dopingRatio",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...bandNodes,
      arrowNode([13, 235], [13, 25]),
      labelNode("energy", [13, 15]),
    ),
    ...nodesWhen(
      "kind == 1",
      arrowNode([35, 240], [35, 25]),
      labelNode("energy", [35, 15]),
      ...bandEdgeNodes(65),
      ...bandEdgeNodes(170),
      dashedStyle(polylineNode([65, 155], [350, 155])),
      polylineNode([350, "ecY"], [365, "ecCaption"]),
      polylineNode([350, "evY"], [365, "evCaption"]),
      labelNode("ec", [370, "ecCaption"], [12, 0], "start", true),
      labelNode("ev", [370, "evCaption"], [12, 0], "start", true),
      labelNode("ef", [370, 155], [12, 0], "start", true),
      labelNode("pSide", [90, 275]),
      labelNode("nSide", [315, 275]),
    ),
    ...nodesWhen(
      "kind == 2",
      arrowNode([45, 80], [375, 80]),
      arrowNode([45, 140], [45, 20]),
      labelNode("charge", [45, 10]),
      filledStyle(rectangleNode("left", 80, "wp", "rhoP"), 0.16),
      filledStyle(rectangleNode(200, "80 - rhoN", "wn", "rhoN"), 0.16),
      arrowNode([45, 180], [375, 180]),
      arrowNode([45, 260], [45, 155]),
      labelNode("field", [45, 155], [-15, 0], "end", true),
      polylineNode([65, 180], ["left", 180], [200, 245], ["right", 180], [350, 180]),
      auxiliaryPolylineNode(["left", 28], ["left", 260]),
      auxiliaryPolylineNode(["right", 28], ["right", 260]),
      labelNode("wpLabel", ["left", 285]),
      labelNode("wnLabel", ["right", 285]),
      labelNode("position", [375, 180], [0, 25]),
    ),
  ],
  "semiconductor band gap conductor insulator pn junction depletion charge field Fermi level doping solid state",
);

/**
 * Each plane gets a ray that comes down from the left and one that leaves upwards to the right,
 * both 90 long and meeting at x 165. Subtracting the sine moves a point up, because y grows
 * downwards. At 30 degrees the upper incoming ray starts near (87, 55) and hits (165, 100). The y
 * value is written into the string at load, while angleR is left for the template to supply. The
 * planes stay 60 apart whatever spacing is chosen, so d acts on the wavelength readout and not on
 * the drawing.
 */
const braggPlaneNodes = [100, 160].flatMap((y) => [
  polylineNode([65, y], [315, y]),
  arrowNode(["165 - 90 * cos(angleR)", `${y} - 90 * sin(angleR)`], [165, y]),
  arrowNode([165, y], ["165 + 90 * cos(angleR)", `${y} - 90 * sin(angleR)`]),
]);

/**
 * Column 0 and row 0 give the origin O at (240, 150), and one step of a* is 60 wide. Three columns
 * lie to the left and one to the right, because G and the centre of the Ewald circle lie left of
 * O. Only the vertical step follows ratio: at 1.5 the outer rows are at y 60 and 240. Row −1
 * produces "150 - 60 * ratio * -1", so the expression needs a minus sign to be accepted directly
 * after the multiplication.
 */
const latticeNodes = [-3, -2, -1, 0, 1].flatMap((column) =>
  [-1, 0, 1].map((row) => dotNode([240 + 60 * column, `150 - 60 * ratio * ${row}`], 1.5)),
);

/**
 * G is 60 left of O and 60 * ratio above it. A centre on the horizontal line through O has equal
 * distance R to both when (R − 60)² + (60 * ratio)² = R², which gives R = 30 * (1 + ratio²). Since
 * 60 stands for 1/a, the wavelength is 60a / R, or 2a / (1 + ratio²). With a = 0.4 and ratio 1, R
 * is 60, the centre lies straight below G, and λ is 0.4 nm. Bragg mode gives 2 * 0.3 * sin 30° / 1
 * = 0.3 nm. Changing the 60 means changing the lattice dots, gy and radius together.
 */
const crystalDiffraction = defineSizedTemplate(
  390,
  325,
  "crystal-diffraction",
  "Bragg and reciprocal-space geometry",
  "Crystallography",
  "Bragg reflection uses nλ=2d sinθ. Reciprocal-space modes use the crystallographic convention a*=1/a (no 2π), with b*/a* set by the aspect ratio. The 2D Ewald construction selects G=(−a*,b*) and calculates its elastic wavelength; the circle passes exactly through O and G. Plane lengths and lattice drawings are schematic; no structure factors or full diffraction pattern.",
  [
    choiceParameter("kind", "Geometry", [
      "Bragg planes",
      "Reciprocal lattice",
      "Ewald construction",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("angle", "Bragg angle θ (degrees)", 15, 65, 30, 5),
      numberParameter("spacing", "Plane spacing d (nm)", 0.1, 0.5, 0.3, 0.05),
      numberParameter("order", "Reflection order n", 1, 3, 1, 1),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("lattice", "Direct lattice a (nm)", 0.2, 1, 0.4, 0.05),
      numberParameter("ratio", "Reciprocal aspect b*/a*", 0.75, 1.5, 1, 0.05),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("d", "d", "Plane spacing"),
      labelDefinition("theta", "θ", "Bragg angle"),
    ),
    ...shownFor("kind", [0, 2], labelDefinition("lambda", "λ", "Wavelength")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("incoming", "Incident"),
      textLabelDefinition("outgoing", "Diffracted"),
    ),
    ...shownFor("kind", [1, 2], labelDefinition("origin", "O", "Reciprocal origin")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("reflection", "G", "Reflection point"),
      labelDefinition("incident", "kᵢ", "Incident wavevector"),
      labelDefinition("scattered", "kₛ", "Scattered wavevector"),
      labelDefinition("transfer", "g", "Reciprocal vector"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("aStar", "a*", "First reciprocal basis"),
      labelDefinition("bStar", "b*", "Second reciprocal basis"),
    ),
  ],
  {
    angleR: "radians(angle)",
    // The circle with its centre on the axis that passes through O and G
    radius: "30 * (1 + ratio^2)",
    center: "240 - radius",
    gy: "150 - 60 * ratio",
    wavelength: "kind == 0 ? 2 * spacing * sin(angleR) / order : 2 * lattice / (1 + ratio^2)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...braggPlaneNodes,
      arrowNode([45, 100], [45, 160], true),
      labelNode("d", [45, 130], [-12, 0], "end", true),
      arcNode([165, 100], 30, 180, "180 + angle"),
      labelNode("theta", [113, 100], [-8, -3.5], "end", true),
      labelNode("incoming", [100, 15]),
      labelNode("outgoing", [270, 15]),
      readoutNode("[lambda] = {round(wavelength, 4)} nm", [185, 160], [0, 28]),
    ),
    ...nodesWhen(
      "kind > 0",
      ...latticeNodes,
      labelNode("origin", [240, 150], [12, 22], "start", true),
    ),
    ...nodesWhen(
      "kind == 1",
      arrowNode([240, 150], [300, 150]),
      arrowNode([240, 150], [240, "gy"]),
      labelNode("aStar", [300, 150], [12, 10], "start", true),
      labelNode("bStar", [240, "gy"], [15, -15], "start", true),
      readoutNode(
        "[aStar] = {round(1 / lattice, 3)} nm⁻¹;  [bStar] = {round(ratio / lattice, 3)} nm⁻¹",
        [185, 285],
      ),
    ),
    ...nodesWhen(
      "kind == 2",
      circleNode(["center", 150], "radius"),
      arrowNode(["center", 150], [240, 150]),
      arrowNode(["center", 150], [180, "gy"]),
      arrowNode([240, 150], [180, "gy"]),
      dotNode([180, "gy"]),
      labelNode("reflection", [180, "gy"], [-10, -18], "end", true),
      labelNode("incident", ["(center + 240) / 2", 150], [0, 12]),
      labelNode("scattered", ["(center + 180) / 2", "(150 + gy) / 2"], [-5, 0], "end", true),
      labelNode("transfer", [210, "(150 + gy) / 2"], [20, 0], "start", true),
      readoutNode("[lambda] = {round(wavelength, 4)} nm", [185, 285]),
    ),
  ],
  "crystallography Bragg diffraction reciprocal lattice Ewald wavevector plane spacing elastic reflection",
);

/**
 * The two templates are not exported themselves, so this list is how they leave the module; a
 * further template defined here has to be added to it.
 */
export const solidStateFigures: readonly DrawingTemplate[] = [
  semiconductorDevices,
  crystalDiffraction,
];
