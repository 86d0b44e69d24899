/*
 * Describes four earth-science figures as data: seismic waves, faults and folds, groundwater flow,
 * and mixtures of three components. Small helpers build formula strings or groups of nodes, which
 * the templates combine with their parameters and named values. The helpers refer to names such as
 * phase, dip, throw, foldSign or headGap without declaring them, so they only work in a template
 * that supplies these. The parameter kind picks the view, and conditions around the nodes keep the
 * other views out. Coordinates grow downward, so something that rises gets a smaller y.
 */
import type { DrawingTemplate, TemplatePoint } from "../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../kit/defineTemplate.ts";
import type { Formula } from "../kit/formulas.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../kit/nodes.ts";
import { axisArrowNodes, dotNode, readoutNode, tickNode } from "../kit/plotNodes.ts";

/** A particle of a wave that goes to the right; six make one wavelength. */
const particleNodes = Array.from({ length: 11 }, (_, index) => {
  // Neighbors are a sixth of a turn apart, so their swings differ by at most 1. Lengthwise that is
  // 9 units against a spacing of 24, which keeps the dots in order and at least 15 apart. The same
  // swing moves a dot along x for the P wave and along y, by up to 20, for the S wave. At a phase
  // of 45° the first dot is at x = 76.4 in the one and at y = 144.1 in the other. The test of kind
  // only tells 0 from the rest, which is enough because the dots are drawn just for kinds 0 and 1.
  const swing = `sin(${index} * π / 3 + radians(phase))`;
  return dotNode([
    `${70 + 24 * index} + (kind ? 0 : 9 * ${swing})`,
    `130 + (kind ? 20 * ${swing} : 0)`,
  ]);
});

/** The ground shakes from an arrival on, less and less. */
const pulse = (arrival: string, halfWaves: number, decay: number) =>
  `(u < ${arrival} ? 0 : exp(-${decay} * (u - ${arrival})) * sin(${halfWaves} * π * (u - ${arrival})))`;

/**
 * The trace lasts 1.5 times the S travel time, so S always arrives at 2/3 of the width, at x =
 * 235, and only P moves when the velocities change. With 60 km, 6 and 3.5 km/s, P takes 10 s of
 * 25.71 s and lands at x = 160. The lowest vp is above the highest vs, so P stays to the left of
 * S, and their names point away from each other. pulse reads the variable u, so it has to stand
 * inside a sample node that uses this name. The travel-time view is scaled to the S time as well:
 * its S line always ends at y = 80.
 */
const seismicWaves = defineSizedTemplate(
  440,
  370,
  "seismology",
  "Seismic waves, arrivals and travel times",
  "Seismology",
  "Longitudinal P and transverse S particle-motion schematics; an illustrative seismogram with physically placed arrivals; or homogeneous-medium travel-time lines. Distances are km and velocities km/s, with vP>vS throughout the controls. Arrival times equal distance/velocity. Trace pulse shape and amplitude are illustrative, not a recorded waveform, magnitude estimate or Earth ray-tracing/inversion model.",
  [
    choiceParameter("kind", "Diagram", [
      "P-wave motion",
      "S-wave motion",
      "Seismogram arrivals",
      "Travel times",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("phase", "Particle-motion phase (degrees)", 0, 360, 45, 15),
    ),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("distance", "Source distance (km)", 20, 100, 60, 10),
      numberParameter("vp", "P velocity (km/s)", 5, 8, 6, 0.5),
      numberParameter("vs", "S velocity (km/s)", 3, 4.5, 3.5, 0.5),
    ),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("pMotion", "P: longitudinal motion")),
    ...shownFor("kind", [1], textLabelDefinition("sMotion", "S: transverse motion")),
    ...shownFor("kind", [0, 1], textLabelDefinition("propagation", "Propagation")),
    ...shownFor("kind", [2], textLabelDefinition("amplitude", "Amplitude")),
    ...shownFor(
      "kind",
      [3],
      textLabelDefinition("travel", "Travel time (s)"),
      textLabelDefinition("distanceAxis", "Distance (km)"),
    ),
    ...shownFor("kind", [2], labelDefinition("time", "t (s)", "Time axis")),
    ...shownFor(
      "kind",
      [2, 3],
      labelDefinition("p", "P", "P arrival"),
      labelDefinition("s", "S", "S arrival"),
      labelDefinition("tp", "t(P)", "P travel time"),
      labelDefinition("ts", "t(S)", "S travel time"),
    ),
  ],
  {
    pTime: "distance / vp",
    sTime: "distance / vs",
    duration: "1.5 * sTime",
    pAt: "pTime / duration",
    sAt: "sTime / duration",
  },
  [
    ...nodesWhen(
      "kind < 2",
      auxiliaryPolylineNode([55, 130], [335, 130]),
      ...particleNodes,
      arrowNode([100, 205], [280, 205]),
      labelNode("propagation", [185, 205], [0, 28]),
    ),
    ...nodesWhen(
      "kind == 0",
      labelNode("pMotion", [185, 30]),
      arrowNode([160, 80], [210, 80], true),
    ),
    ...nodesWhen(
      "kind == 1",
      labelNode("sMotion", [185, 30]),
      arrowNode([185, 55], [185, 100], true),
    ),
    ...nodesWhen(
      "kind == 2",
      labelNode("amplitude", [55, 10], [0, 0], "start", true),
      labelNode("time", [185, 205], [0, 43]),
      sampleNode("u", 0, 1, [
        "55 + 270 * u",
        `140 - 40 * (0.5 * ${pulse("pAt", 20, 18)} + ${pulse("sAt", 14, 12)})`,
      ]),
      auxiliaryPolylineNode(["55 + 270 * pAt", 85], ["55 + 270 * pAt", 205]),
      auxiliaryPolylineNode(["55 + 270 * sAt", 85], ["55 + 270 * sAt", 205]),
      labelNode("p", ["55 + 270 * pAt", 85], [-10, 0], "end", true),
      labelNode("s", ["55 + 270 * sAt", 85], [10, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 3",
      labelNode("travel", [55, 10], [0, 0], "start", true),
      labelNode("distanceAxis", [185, 205], [0, 43]),
      polylineNode([55, 205], [325, "205 - 125 * pTime / sTime"]),
      polylineNode([55, 205], [325, 80]),
      labelNode("p", [325, "205 - 125 * pTime / sTime"], [12, 15], "start", true),
      labelNode("s", [325, 80], [12, -15], "start", true),
    ),
    ...nodesWhen(
      "kind >= 2",
      ...axisArrowNodes([55, 205], 335, 30),
      tickNode(0, [55, 205]),
      tickNode("round(kind == 2 ? duration : distance, 1)", [325, 205]),
      readoutNode("[tp] = {round(pTime, 2)} s; [ts] = {round(sTime, 2)} s", [185, 205], [0, 85]),
    ),
  ],
  "seismology geophysics earthquake primary secondary P S waves particle motion arrivals seismogram travel time",
);

/**
 * The fault's x at a given depth, as formula text. The line passes through (150, 40) and moves
 * right as y grows; a dip of 60° shifts it by 0.577 for each unit of depth, so it's at 167.3 for y
 * = 70. The dip is measured from the horizontal and starts at 50°, so the tangent isn't 0. The
 * result is a bare sum, which callers may add to but would have to put in parentheses before
 * multiplying.
 */
const faultX = (y: Formula) => `150 + (${y} - 40) / tan(radians(dip))`;

/** One layer, on both sides of the fault; the right side is the one that hangs over it. */
const layerBlocks = [70, 115, 160].flatMap((top, unit) => {
  // Lower units are darker, 0.06, 0.14 and 0.22, and both halves of a unit share the value, so
  // that a layer can be followed across the fault.
  const opacity = 0.06 + 0.08 * unit;
  const bottom = top + 45;
  // The moved edges also go into faultX, so the right block is cut anew along the fault at its new
  // height instead of being shifted with its old edge, which would open a gap or an overlap. With
  // a dip of 60° and a throw of 25, the first layer's top goes from 70 to 95 and its left corner
  // from x = 167.3 to 181.8.
  const [movedTop, movedBottom] = [`(${top} + throw)`, `(${bottom} + throw)`];
  return [
    filledStyle(
      polylineNode(
        [55, top],
        [faultX(top), top],
        [faultX(bottom), bottom],
        [55, bottom],
        [55, top],
      ),
      opacity,
    ),
    filledStyle(
      polylineNode(
        [faultX(movedTop), movedTop],
        [355, movedTop],
        [355, movedBottom],
        [faultX(movedBottom), movedBottom],
        [faultX(movedTop), movedTop],
      ),
      opacity,
    ),
    labelNode(`unit${unit}`, [85, top + 22], [0, 4.55], "middle", true),
  ];
});

/**
 * The vertical shift of a folded layer at x: a bell curve centered on 205 that falls to 1 / e at
 * 85 units to either side, as 85² is 7225. The minus has to apply after the power, or the curve
 * would grow outward. For an anticline foldSign is −1, which lifts the middle, since smaller y is
 * higher. The shift isn't quite 0 at the edges: at x = 75 and an amplitude of 35 it's still 3.4.
 */
const foldY = (x: Formula) => `foldSign * amplitude * exp(-(${x} - 205)^2 / 7225)`;

/**
 * A positive throw moves the right block down, so the reverse fault negates it. The two arrows
 * share the heights upper and lower, which trade values for the reverse fault: for the normal one
 * the right arrow runs from 100 down to 155 and the left one back up, for the reverse one both
 * turn round. The unit names occur in both groups of nodes, but the conditions on kind let only
 * one group draw them. In the fold view the names take the same shift as the curves, so they stay
 * between the layer boundaries at 80, 122, 164 and 206.
 */
const faultsAndFolds = defineSizedTemplate(
  420,
  330,
  "structural-geology",
  "Faults, folds and geological sections",
  "Structural geology",
  "Three labeled stratigraphic units offset by a right-dipping normal/reverse fault, or smoothly layered anticline/syncline sections. Normal-fault hanging wall (right block) moves down; reverse-fault hanging wall moves up. Dip is a geometric section angle and throw is a drawing-coordinate displacement, not a measured length. Fold curves are controlled schematic layers; no balanced-section reconstruction, tectonic stress inversion or stereonet solver.",
  [
    choiceParameter("kind", "Structure", [
      "Normal fault",
      "Reverse fault",
      "Anticline",
      "Syncline",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("dip", "Fault dip (degrees)", 50, 75, 60, 1),
      numberParameter("displacement", "Vertical throw (drawing units)", 10, 35, 25, 1),
    ),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("amplitude", "Fold amplitude (drawing units)", 20, 50, 35, 1),
    ),
  ],
  [
    textLabelDefinition("unit0", "A", "Upper unit"),
    textLabelDefinition("unit1", "B", "Middle unit"),
    textLabelDefinition("unit2", "C", "Lower unit"),
  ],
  {
    throw: "kind == 1 ? -displacement : displacement",
    foldSign: "kind == 2 ? -1 : 1",
    // Beside the fault the blocks slide past one another.
    upper: "kind ? 155 : 100",
    lower: "kind ? 100 : 155",
  },
  [
    ...nodesWhen(
      "kind < 2",
      ...layerBlocks,
      polylineNode([faultX(30), 30], [faultX(265), 265]),
      arrowNode([`${faultX("upper")} + 20`, "upper"], [`${faultX("lower")} + 20`, "lower"]),
      arrowNode([`${faultX("lower")} - 20`, "lower"], [`${faultX("upper")} - 20`, "upper"]),
    ),
    ...nodesWhen(
      "kind >= 2",
      ...[0, 1, 2].map((unit) =>
        labelNode(
          `unit${unit}`,
          [75, `${102 + 42 * unit} + ${foldY(75)}`],
          [0, 4.55],
          "middle",
          true,
        ),
      ),
      ...[80, 122, 164, 206].map((y) => sampleNode("x", 55, 355, ["x", `${y} + ${foldY("x")}`])),
    ),
  ],
  "geology stratigraphy cross section normal reverse fault hanging wall throw dip anticline syncline fold sedimentary",
);

/**
 * An open tube with its water level, 3 units for each metre of head above y = 200. Heads of 10 to
 * 30 m put the level between 170, which is the top of the column, and 110, still below the rim at
 * 65. In the readout, square brackets insert a label and braces a formula's value. The sign
 * decides on which side of x = 220 it stands, and headGap widens with the text size so that the
 * two readouts don't run into each other.
 */
const tubeNodes = (x: number, head: string, label: string, side: "-" | "+") => [
  polylineNode([x - 8, 200], [x - 8, 65]),
  polylineNode([x + 8, 200], [x + 8, 65]),
  polylineNode([x - 8, `200 - 3 * ${head}`], [x + 8, `200 - 3 * ${head}`]),
  readoutNode(`[${label}] = {${head}} m`, [`220 ${side} headGap`, 40], [0, -20]),
];

/** How far the water sinks toward the well, on one side of it. */
const coneNode = (wellX: number, reach: number) => ({
  ...sampleNode("u", 0, 1, [
    `${wellX} + ${reach} * u`,
    "100 + 70 * log(influence / r) / log(influence / wellRadius)",
  ]),
  values: { r: "wellRadius + u * (influence - wellRadius)" },
});

/**
 * Water moves toward the lower head: the sections slope down to the left like their flow arrow,
 * and the Darcy column draws one of two arrows, or none when the heads are equal. Its discharge
 * keeps the sign, so 15 m against 25 m gives −1.2 m³/day. The well's cone is a ratio of
 * logarithms, so it always runs from 170 at the casing, the level drawn inside the well, to 100 at
 * the outer radius, on the line of the initial head. Only the readout tells the real drawdown,
 * 1.832 m for the defaults. The outer radius is at least 50 and the well's at most 2, so the
 * logarithm stays positive.
 */
const groundwaterFlow = defineSizedTemplate(
  650,
  410,
  "groundwater-flow",
  "Aquifers, Darcy flow and pumping wells",
  "Hydrogeology",
  "Unconfined/confined aquifer cross-sections, a saturated Darcy column Q=KA(h₁−h₂)/L, or an ideal confined steady pumping-well drawdown s(r)=Q ln(R/r)/(2πKb). Well curves are normalized vertically to display the cone; the reported well drawdown is in metres. Sections and piezometer heights are schematic. Homogeneous horizontal flow and a specified outer radius; no transient Theis solution, multiple-well superposition or groundwater simulation.",
  [
    choiceParameter("kind", "View", [
      "Unconfined aquifer",
      "Confined aquifer",
      "Darcy column",
      "Pumping well",
    ]),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("conductivity", "Hydraulic conductivity K (m/day)", 0.5, 10, 2, 0.5),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("area", "Column area A (m²)", 1, 10, 3, 1),
      numberParameter("length", "Column length L (m)", 10, 100, 50, 5),
      numberParameter("headLeft", "Left hydraulic head h₁ (m)", 10, 30, 25, 1),
      numberParameter("headRight", "Right hydraulic head h₂ (m)", 10, 30, 15, 1),
    ),
    ...shownFor(
      "kind",
      [3],
      numberParameter("pumping", "Pumping Q (m³/day)", 10, 100, 50, 5),
      numberParameter("thickness", "Aquifer thickness b (m)", 5, 30, 10, 1),
      numberParameter("influence", "Outer constant-head radius R (m)", 50, 200, 100, 10),
      numberParameter("wellRadius", "Well radius (m)", 0.5, 2, 1, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("ground", "Ground surface", "Ground caption"),
      textLabelDefinition("aquifer", "Aquifer", "Aquifer caption"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("water", "Water table", "Water-table caption")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("confining", "Confining layer", "Confining-layer caption"),
      textLabelDefinition("head", "Potentiometric head", "Confined-head caption"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("h1", "h₁", "Left head"),
      labelDefinition("h2", "h₂", "Right head"),
      labelDefinition("flow", "Q", "Signed discharge"),
      labelDefinition("lengthLabel", "L", "Column length"),
    ),
    ...shownFor(
      "kind",
      [3],
      textLabelDefinition("initial", "Initial head", "Initial-head caption"),
      labelDefinition("drawdown", "s(w)", "Well drawdown"),
      textLabelDefinition("note", "Vertical scale schematic", "Drawing-scale note"),
    ),
  ],
  {
    headGap: "max(90, 3.8 * fontSize / scale)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      rectangleNode(55, 65, 340, 185),
      filledStyle(rectangleNode(55, 205, 340, 45), 0.14),
      arrowNode([290, 175], [165, 175]),
      labelNode("ground", [415, 65], [12, 0], "start", true),
      labelNode("aquifer", [415, 175], [12, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 0",
      filledStyle(polylineNode([55, 150], [395, 125], [395, 205], [55, 205], [55, 150]), 0.06),
      labelNode("water", [415, 125], [12, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 1",
      filledStyle(rectangleNode(55, 100, 340, 35), 0.22),
      filledStyle(rectangleNode(55, 135, 340, 70), 0.06),
      auxiliaryPolylineNode([55, 85], [395, 70]),
      labelNode("confining", [415, 117], [12, 0], "start", true),
      labelNode("head", [225, 45], [0, -18]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...tubeNodes(130, "headLeft", "h1", "-"),
      ...tubeNodes(310, "headRight", "h2", "+"),
      rectangleNode(85, 170, 280, 50),
      withCondition("headLeft > headRight", arrowNode([180, 195], [270, 195])),
      withCondition("headLeft < headRight", arrowNode([270, 195], [180, 195])),
      arrowNode([85, 250], [365, 250], true),
      labelNode("lengthLabel", [225, 250], [0, 20]),
      readoutNode(
        "[flow] = {round(conductivity * area * (headLeft - headRight) / length, 3)} m³/day",
        [225, 250],
        [0, 58],
      ),
    ),
    ...nodesWhen(
      "kind == 3",
      auxiliaryPolylineNode([55, 100], [395, 100]),
      coneNode(223, -158),
      coneNode(237, 158),
      polylineNode([223, 45], [223, 245], [237, 245], [237, 45]),
      polylineNode([223, 170], [237, 170]),
      arrowNode([230, 95], [230, 20]),
      labelNode("initial", [415, 100], [12, 0], "start", true),
      labelNode("note", [225, 280], [0, 35]),
      readoutNode(
        "[drawdown] = {round(pumping * log(influence / wellRadius) / (2 * π * conductivity * thickness), 3)} m",
        [225, 280],
        [0, 68],
      ),
    ),
  ],
  "hydrogeology groundwater aquifer Darcy hydraulic head pumping well drawdown Thiem",
);

/** The place of a mixture in the triangle, by its parts of A, B and C, which make 1. */
const mixturePoint = (a: Formula, b: Formula, c: Formula): TemplatePoint => [
  `65 * ${a} + 355 * ${b} + 210 * ${c}`,
  `225 - 190 * ${c}`,
];

/**
 * The positions of P, Q and M as formulas over names such as pA, which the values of the ternary
 * template have to define. mixturePoint multiplies its arguments without parentheses, so plain
 * names and numbers work but the text of a sum would not. The cast is needed because map returns
 * an array without a fixed length, and taking it apart would otherwise allow for undefined points.
 */
const [pPoint, qPoint, mPoint] = ["p", "q", "m"].map((name) =>
  mixturePoint(`${name}A`, `${name}B`, `${name}C`),
) as [TemplatePoint, TemplatePoint, TemplatePoint];

/**
 * The capitals end the names of the normalized parts, as in pA; in lower case the same letters
 * name the raw weights and the labels of the corners.
 */
const components = ["A", "B", "C"] as const;

/**
 * Makes one parameter per component. The weights of P are called plainly a, b and c, those of Q
 * are qa, qb and qc, and the sums in the template rely on exactly these names. A default that is
 * missing from the list becomes 0.
 */
const weightParameters = (endmember: "P" | "Q", weights: readonly number[]) =>
  components.map((component, index) =>
    numberParameter(
      `${endmember === "Q" ? "q" : ""}${component.toLowerCase()}`,
      `${endmember}: ${component} weight`,
      0,
      100,
      weights[index] ?? 0,
      1,
    ),
  );

/**
 * For "p" this puts together the label of the point and three percentages, shown for instance as
 * "P: A=33.3%  B=33.3%  C=33.3%". The argument also starts the names of the values, so it has to
 * be p, q or m. Each share is rounded by itself, and therefore the three needn't add up to exactly
 * 100.
 */
const compositionNode = (point: string) =>
  readoutNode(
    `[${point}]: ${components
      .map((component) => `[${component.toLowerCase()}]={round(100 * ${point}${component}, 1)}%`)
      .join("  ")}`,
    [210, 300],
  );

/**
 * Weights are divided by their sum, and a sum of 0 takes the branch with thirds instead of
 * dividing. M is a weighted mean of P and Q, so its parts make 1 too and it lies on the line
 * between them. With the default weights P is at (224.5, 168), Q at (224.5, 92) and, for half of
 * each, M at (224.5, 130). Their separation of 76 is enough to name Q but not M. M also loses its
 * name close to either end, while its circle and readout stay. The ticks below the triangle count
 * the percentage of B, from left to right.
 */
const ternaryCompositions = defineSizedTemplate(
  420,
  345,
  "ternary-compositions",
  "Ternary compositions and mixing",
  "Mixtures and geochemistry",
  "Equilateral A–B–C composition triangle with quarter-fraction guides, a composition point P, or mixing of endmembers P and Q. Nonnegative input weights are normalized to sum to one; three zero weights mean equal thirds. Mix parameter is the mass/mole fraction of Q on the chosen consistent composition basis. Markers and displayed fractions use the same barycentric construction. No phase boundaries, phase-equilibrium solver or inferred tie lines.",
  [
    choiceParameter(
      "kind",
      "View",
      ["Composition grid", "Composition point", "Two-endmember mixing"],
      1,
    ),
    ...shownFor("kind", [1, 2], ...weightParameters("P", [30, 40, 30])),
    ...shownFor(
      "kind",
      [2],
      ...weightParameters("Q", [10, 20, 70]),
      numberParameter("fraction", "Fraction of endmember Q", 0, 1, 0.5, 0.05),
    ),
  ],
  [
    labelDefinition("a", "A", "Component A"),
    labelDefinition("b", "B", "Component B"),
    labelDefinition("c", "C", "Component C"),
    ...shownFor("kind", [1, 2], labelDefinition("p", "P", "First endmember")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("q", "Q", "Second endmember"),
      labelDefinition("m", "M", "Mixture"),
    ),
  ],
  {
    sumP: "a + b + c",
    sumQ: "qa + qb + qc",
    pA: "sumP ? a / sumP : 1 / 3",
    pB: "sumP ? b / sumP : 1 / 3",
    pC: "sumP ? c / sumP : 1 / 3",
    qA: "sumQ ? qa / sumQ : 1 / 3",
    qB: "sumQ ? qb / sumQ : 1 / 3",
    qC: "sumQ ? qc / sumQ : 1 / 3",
    mA: "(1 - fraction) * pA + fraction * qA",
    mB: "(1 - fraction) * pB + fraction * qB",
    mC: "(1 - fraction) * pC + fraction * qC",
    // Points that are close to one another leave no room for all the names.
    separation: `sqrt((${pPoint[0]} - (${qPoint[0]}))^2 + (190 * (pC - qC))^2)`,
  },
  [
    polylineNode([65, 225], [355, 225], [210, 35], [65, 225]),
    ...[0.25, 0.5, 0.75].flatMap((part) => [
      auxiliaryPolylineNode(mixturePoint(part, 1 - part, 0), mixturePoint(part, 0, 1 - part)),
      auxiliaryPolylineNode(mixturePoint(1 - part, part, 0), mixturePoint(0, part, 1 - part)),
      auxiliaryPolylineNode(mixturePoint(1 - part, 0, part), mixturePoint(0, 1 - part, part)),
      tickNode(100 * part, [65 + 290 * part, 250], [0, 4.55]),
    ]),
    labelNode("a", [65, 225], [-18, 5], "end", true),
    labelNode("b", [355, 225], [18, 5], "start", true),
    labelNode("c", [210, 35], [0, -20]),
    ...nodesWhen(
      "kind",
      dotNode(pPoint),
      auxiliaryPolylineNode(pPoint, [45, 150]),
      labelNode("p", [45, 150], [-12, 0], "end", true),
    ),
    withCondition("kind == 1", compositionNode("p")),
    ...nodesWhen(
      "kind == 2",
      polylineNode(pPoint, qPoint),
      dotNode(qPoint),
      ...nodesWhen(
        "separation > 50",
        auxiliaryPolylineNode(qPoint, [375, 90]),
        labelNode("q", [375, 90], [12, 0], "start", true),
      ),
      circleNode(mPoint, 5),
      ...nodesWhen(
        "separation > 100 && fraction > 0.1 && fraction < 0.9",
        auxiliaryPolylineNode(mPoint, [375, 150]),
        labelNode("m", [375, 150], [12, 0], "start", true),
      ),
      compositionNode("m"),
    ),
  ],
  "ternary barycentric composition triangle Gibbs mixture geochemistry alloy three components mixing",
);

/**
 * The only export of the module; a new template has to be added here to be available outside.
 */
export const geologyFigures: readonly DrawingTemplate[] = [
  seismicWaves,
  faultsAndFolds,
  groundwaterFlow,
  ternaryCompositions,
];
