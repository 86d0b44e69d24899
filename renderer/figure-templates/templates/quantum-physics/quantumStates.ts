/*
 * Draws a qubit state on a projected ball and a chain of spin analyzers. For the ball, one
 * projection turns three coordinates into two formulas, used alike for axes, circles and the
 * state, so that they agree in perspective. The derived values lead from angles to `sx`, `sy`,
 * `sz`, then to the projected point, then to the side where its caption goes. The chain is built
 * once for three analyzers, with conditions that hide the later ones, and its readouts come from a
 * single conditional probability.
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
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";
import { defineWideTemplate, labelReadoutRow, valueReadoutRow } from "../../kit/wideTemplateKit.ts";

/** Of a point of the unit ball, seen from the front and a little from above. */
const projectPoint = (x: Formula, y: Formula, z: Formula): TemplatePoint => [
  `225 + 92 * (${Math.sqrt(0.75)} * ${x} - 0.5 * ${y})`,
  `180 + 92 * (0.25 * ${x} + ${Math.sqrt(3) / 4} * ${y} - ${Math.sqrt(0.75)} * ${z})`,
];

/**
 * Formula texts, not numbers: they name `sx`, `sy` and `sz`, which the template derives. Becoming
 * derived values themselves, they let nodes and caption conditions refer to the projected point by
 * a short name.
 */
const [stateX, stateY] = projectPoint("sx", "sy", "sz");

/**
 * Tips lie at 1.3 radii, so that the z arrow, for one, still shows beyond the outline after
 * projection. Each offset moves its label further out from the centre. `as const` keeps the
 * offsets as pairs instead of arrays of any length.
 */
const ballAxes = [
  { label: "x", tip: projectPoint(1.3, 0, 0), offset: [14, 12] },
  { label: "y", tip: projectPoint(0, 1.3, 0), offset: [-14, 12] },
  { label: "z", tip: projectPoint(0, 0, 1.3), offset: [0, -18] },
] as const;

/**
 * The projection keeps lengths across the line of sight, so a plain circle of radius 92 is the
 * ball's true outline. A pure state at theta 55 and phi 110 lands near (167, 159), left of and
 * above the centre, and its caption goes to (90, 60). The test at 225 must be the same in
 * `captionX` and both label conditions, or the text runs back over its guide line. At r = 0 the
 * arrow would have no direction, so only the dot remains. With r = 0.65 and theta 55 the
 * probabilities are 0.686 and 0.314.
 */
const blochSphere = defineSizedTemplate(
  520,
  435,
  "bloch-sphere",
  "Bloch sphere and qubit states",
  "Quantum-state geometry",
  "Orthographic Bloch-sphere projection with unit axes, equator, a meridian and a state vector. Pure-state length is one; mixed-state length is r in [0,1]. Z-measurement probabilities are p(0)=(1+r cos(theta))/2 and p(1)=1-p(0). Angles are spherical coordinates; the projected sphere is not a multiqubit state or a general dynamics/tomography simulation.",
  [
    choiceParameter("kind", "View", ["Pure state", "Mixed state", "Z-measurement probabilities"]),
    numberParameter("theta", "Polar angle theta (degrees)", 0, 180, 55, 5),
    numberParameter("phi", "Azimuth phi (degrees)", 0, 360, 110, 5),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("radius", "Bloch-vector length r", 0, 1, 0.65, 0.05),
    ),
  ],
  [
    labelDefinition("x", "x", "X axis"),
    labelDefinition("y", "y", "Y axis"),
    labelDefinition("z", "z", "Z axis"),
    textLabelDefinition("state", "State", "State-vector caption"),
    labelDefinition("length", "r", "Vector length"),
    labelDefinition("p0", "P(0)", "Zero probability"),
    labelDefinition("p1", "P(1)", "One probability"),
  ],
  {
    r: "kind == 0 ? 1 : radius",
    sx: "r * sin(radians(theta)) * cos(radians(phi))",
    sy: "r * sin(radians(theta)) * sin(radians(phi))",
    sz: "r * cos(radians(theta))",
    stateX,
    stateY,
    captionX: "stateX >= 225 ? 400 : 90",
    captionY: "stateY < 180 ? 60 : 300",
  },
  [
    circleNode([225, 180], 92),
    dashedStyle(
      sampleNode("equator", 0, 2 * Math.PI, projectPoint("cos(equator)", "sin(equator)", 0)),
    ),
    dashedStyle(
      sampleNode("meridian", 0, 2 * Math.PI, projectPoint("sin(meridian)", 0, "cos(meridian)")),
    ),
    ...ballAxes.flatMap(({ label, offset, tip }) => [
      arrowNode([225, 180], tip),
      labelNode(label, tip, offset),
    ]),
    withCondition("r > 0.001", arrowNode([225, 180], ["stateX", "stateY"])),
    dotNode(["stateX", "stateY"]),
    auxiliaryPolylineNode(["stateX", "stateY"], ["captionX", "captionY"]),
    withCondition(
      "stateX >= 225",
      labelNode("state", ["captionX", "captionY"], [12, 4.55], "start", true),
    ),
    withCondition(
      "stateX < 225",
      labelNode("state", ["captionX", "captionY"], [-12, 4.55], "end", true),
    ),
    withCondition("kind < 2", readoutNode("[length] = {r}", [225, 300], [0, 36])),
    ...nodesWhen(
      "kind == 2",
      readoutNode("[p0] = {round((1 + sz) / 2, 3)}", [225, 300], [0, 36]),
      readoutNode("[p1] = {round((1 - sz) / 2, 3)}", [225, 300], [0, 62]),
    ),
  ],
  "quantum qubit Bloch sphere pure mixed state spin measurement probability",
);

/** Each stands higher than the last, where the selected beam reaches it. */
const analyzerNodes = [0, 1, 2].flatMap((analyzer) => {
  // The steps match the positive output, which ends 65 right and 65 up: from (165, 235) it reaches
  // (230, 170), and the next centre is (305, 170). Change the rise here and in the arrows
  // together.
  const [x, y] = [165 + 140 * analyzer, 235 - 65 * analyzer];
  // The label "tilted" exists only for kinds 1 and 2, the same ones that draw the middle analyzer.
  const axis = analyzer === 1 ? "tilted" : "z";
  // Kind n shows n + 1 analyzers. The joining arrow needs a further analyzer, hence `>` instead of
  // `>=`; it stops 2 short of the next box. The short bar across the end of the lower path marks
  // it as blocked.
  return nodesWhen(
    `kind >= ${analyzer}`,
    rectangleNode(x - 20, `${y} - half`, 40, "2 * half"),
    labelInstanceNode(axis, [x, y], analyzer),
    arrowNode([x + 22, y - 10], [x + 65, y - 65]),
    polylineNode([x + 22, y + 10], [x + 55, y + 40]),
    polylineNode([x + 45, y + 40], [x + 65, y + 40]),
    labelInstanceNode("positive", [x + 65, y - 65], analyzer, [0, -17], false),
    labelInstanceNode("negative", [x + 65, y + 40], analyzer, [15, 4], false),
    ...(analyzer < 2
      ? nodesWhen(`kind > ${analyzer}`, arrowNode([x + 65, y - 65], [x + 118, y - 65]))
      : []),
  );
});

/**
 * The first analyzer passes half of an unpolarized beam whatever its axis. Turning to the tilted
 * axis and back to z takes the same angle, so one `probability` serves both steps and is squared
 * for three analyzers. At 90 degrees it is 0.5, and the joint values are 0.5, 0.25 and 0.125. At
 * 180 degrees nothing passes the second analyzer. `half` grows with the font but not below 22,
 * which keeps the ports, 10 above and below the middle, on the box.
 */
const sternGerlach = defineWideTemplate(
  "stern-gerlach",
  "Sequential Stern-Gerlach analyzers",
  "Quantum measurement",
  "Unpolarized spin-1/2 input is filtered through the positive output of one, two or three analyzers: z, then an axis at theta, then z again. Conditional positive probability is cos²(theta/2); joint throughput is 1/2, (1/2)cos² or (1/2)cos^4. Negative outputs are blocked, not recombined. Schematic spatial paths do not model field forces or coherent beam recombination.",
  [
    choiceParameter("kind", "Analyzer chain", [
      "One z analyzer",
      "z then tilted axis",
      "z then tilted axis then z",
    ]),
    numberParameter("angle", "Middle-axis angle (degrees)", 0, 180, 90, 15),
  ],
  [
    textLabelDefinition("source", "Unpolarized", "Input beam"),
    labelDefinition("z", "z", "z analyzer"),
    ...shownFor("kind", [1, 2], labelDefinition("tilted", "n", "Middle analyzer")),
    labelDefinition("positive", "+", "Selected outcome"),
    labelDefinition("negative", "−", "Blocked outcome"),
    labelDefinition("joint", "P(all +)", "Joint throughput"),
    ...shownFor(
      "kind",
      [1, 2],
      labelDefinition("conditional", "P(+ | +)", "Adjacent conditional probability"),
    ),
    textLabelDefinition("legend", "Negative ports blocked", "Port caption"),
  ],
  {
    probability: "cos(radians(angle / 2))^2",
    half: "max(22, 1.2 * fontSize / scale)",
  },
  [
    labelNode("source", [90, 235], [0, 30]),
    arrowNode([65, 235], [145, 235]),
    ...analyzerNodes,
    valueReadoutRow("joint", "0.5 * (kind == 0 ? 1 : kind == 1 ? probability : probability^2)"),
    withCondition("kind > 0", valueReadoutRow("conditional", "probability", 1)),
    labelReadoutRow("legend", 2),
  ],
  "Stern Gerlach spin half sequential analyzer projection conditional probability quantum measurement",
);

export const quantumStates: readonly DrawingTemplate[] = [blochSphere, sternGerlach];
