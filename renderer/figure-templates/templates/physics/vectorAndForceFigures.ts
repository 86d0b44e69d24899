/*
 * Builds six templates: two about vectors in general and four about forces and springs. Each one
 * pairs parameters with derived formulas and with nodes whose coordinates are strings naming both.
 * The formulas are written so that each follows the ones it uses. Moving parts hang on one or two
 * derived positions, so that a spring, its mass and its labels shift together. Arrows that would
 * have no length are left out by conditions. The array at the end is what other modules import.
 */
import type { DrawingTemplate, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
} from "../../kit/defineTemplate.ts";
import { angleRadiansExpr } from "../../kit/expressions.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  snapNode,
  springNode,
  withCondition,
} from "../../kit/nodes.ts";

// Directions are given as in mathematics, counterclockwise, so a vector's y is −length · sin.

const vectorComponents = defineTemplate(
  "vector-components",
  "Vector components",
  "Mathematics",
  "A vector and its signed Cartesian components. The angle is measured counterclockwise from the positive x-axis.",
  [
    numberParameter("angle", "Direction (degrees)", 5, 355, 35),
    numberParameter("length", "Vector length (relative)", 45, 90, 80),
  ],
  [
    labelDefinition("vector", "v", "Vector"),
    labelDefinition("horizontal", "vₓ", "Horizontal component"),
    labelDefinition("vertical", "vᵧ", "Vertical component"),
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
  ],
  {
    theta: angleRadiansExpr,
    vx: "length * cos(theta)",
    vy: "-length * sin(theta)",
    px: "160 + vx",
    py: "110 + vy",
    // The vector's name stands on the side away from its components.
    normalSign: "vx * vy < 0 ? 1 : -1",
    labelX: "abs(vx) < 0.01 ? -20 : 20 * normalSign * vy / length",
    labelY: "-20 * normalSign * vx / length",
  },
  [
    arrowNode([35, 110], [285, 110]),
    arrowNode([160, 200], [160, 20]),
    auxiliaryPolylineNode(["px", 110], ["px", "py"]),
    withCondition("abs(vx) > 0.01", arrowNode([160, 110], ["px", 110])),
    withCondition("abs(vy) > 0.01", arrowNode(["px", 110], ["px", "py"])),
    arrowNode([160, 110], ["px", "py"]),
    labelNode("vector", ["160 + 0.6 * vx", "110 + 0.6 * vy"], ["labelX", "labelY"]),
    withCondition(
      "abs(vx) > 0.01",
      labelNode("horizontal", ["160 + vx / 2", 110], [0, "vy < 0 ? 18 : -18"]),
    ),
    withCondition(
      "abs(vy) > 0.01",
      labelNode("vertical", ["px", "110 + vy / 2"], ["vx < 0 ? -16 : 16", 0]),
    ),
    labelNode("x", [285, 110], [12, 4]),
    labelNode("y", [160, 20], [12, 0]),
    snapNode([160, 110], ["px", "py"]),
  ],
  "coordinate decomposition force displacement velocity",
);

/**
 * The steepest of the three vertical extents sets fit, which keeps every tip within 78 of the
 * origin's height. By default the sum rises 86.3, so fit is about 0.904, and the added 0.001
 * avoids dividing by zero when both directions are 0. Directions stay within ±75°, so both x parts
 * are positive and sumLength is never zero. The sign of cross tells on which side the first vector
 * lies, and the sum's name goes to the other. In a parallelogram abs(cross) / sumLength is the far
 * corner's distance from the diagonal, about 24.8 by default.
 */
const vectorAddition = defineTemplate(
  "vector-addition",
  "Vector addition",
  "Mathematics",
  "Two vectors and their resultant, with triangle or parallelogram construction. Arrow lengths share one relative scale.",
  [
    choiceParameter("construction", "Construction", ["Triangle", "Parallelogram"]),
    numberParameter("angleA", "First direction (degrees)", -75, 75, 20),
    numberParameter("angleB", "Second direction (degrees)", -75, 75, 65),
    numberParameter("lengthA", "First length", 30, 95, 80),
    numberParameter("lengthB", "Second length", 30, 95, 65),
  ],
  [
    labelDefinition("a", "a", "First vector"),
    labelDefinition("b", "b", "Second vector"),
    labelDefinition("sum", "a+b", "Resultant"),
  ],
  {
    rawAX: "lengthA * cos(radians(angleA))",
    rawAY: "-lengthA * sin(radians(angleA))",
    rawBX: "lengthB * cos(radians(angleB))",
    rawBY: "-lengthB * sin(radians(angleB))",
    // One scale for all, so that nothing reaches out of the figure
    fit: "min(1, 78 / (max(abs(rawAY), abs(rawBY), abs(rawAY + rawBY)) + 0.001))",
    ax: "rawAX * fit",
    ay: "rawAY * fit",
    bx: "rawBX * fit",
    by: "rawBY * fit",
    ox: 65,
    oy: 110,
    sumX: "ax + bx",
    sumY: "ay + by",
    sx: "ox + sumX",
    sy: "oy + sumY",
    sumLength: "sqrt(sumX^2 + sumY^2)",
    cross: "ax * by - ay * bx",
    outside: "cross < 0 ? 1 : -1",
    // A parallelogram's corner may lie where the sum's name would be.
    sumClearance: `16 + (construction ? abs(cross) * scale * 13 / (sumLength * fontSize) : 0)`,
  },
  [
    arrowNode(["ox", "oy"], ["ox + ax", "oy + ay"]),
    arrowNode(["ox + ax", "oy + ay"], ["sx", "sy"]),
    ...nodesWhen(
      "construction",
      arrowNode(["ox", "oy"], ["ox + bx", "oy + by"]),
      auxiliaryPolylineNode(["ox + bx", "oy + by"], ["sx", "sy"]),
    ),
    arrowNode(["ox", "oy"], ["sx", "sy"]),
    labelNode("a", ["ox + ax / 2", "oy + ay / 2"], [0, 18]),
    labelNode("b", ["ox + ax + bx / 2", "oy + ay + by / 2"], [13, 0]),
    labelNode(
      "sum",
      ["ox + sumX / 2", "oy + sumY / 2"],
      [
        "sumClearance * outside * sumY / sumLength",
        "4.55 - sumClearance * outside * sumX / sumLength",
      ],
      "middle",
      true,
    ),
    snapNode(["ox", "oy"], ["ox + ax", "oy + ay"], ["sx", "sy"]),
  ],
  "parallelogram triangle resultant sum",
);

/**
 * This table drives the parameters, labels, formulas and nodes of the free-body diagram. The
 * number i becomes part of their names and is compared with count, so it must run from 1 without
 * gaps. With the default count of 3 the last row stays hidden. Direction and length are starting
 * values and must fit the parameter ranges below, and a fifth row would also need a higher maximum
 * for count.
 */
const forces = [
  { i: 1, text: "N", direction: 90, length: 45 },
  { i: 2, text: "mg", direction: 270, length: 45 },
  { i: 3, text: "F", direction: 0, length: 55 },
  { i: 4, text: "f", direction: 180, length: 45 },
];

/**
 * Arrows start at the body's edge, so that the length parameter measures only the visible shaft.
 * For the block, a ray from the centre leaves through whichever side it meets first: 30 / |cos|
 * for the upright sides, 21 / |sin| for the level ones, half of 60 and 42. At 45° these are about
 * 42.4 and 29.7, so the edge is at 29.7. The added 0.001 covers directions along an axis, where
 * one divisor would be zero. A particle uses 5, just outside its dot of radius 4.
 */
const freeBody = defineTemplate(
  "free-body",
  "Free-body diagram",
  "Physics",
  "External forces on a particle or block. Directions and arrow lengths are user specified; equilibrium is not assumed.",
  [
    choiceParameter("body", "Body representation", ["Particle", "Block"]),
    numberParameter("count", "Number of forces", 2, 4, 3, 1),
    ...forces.flatMap(({ direction, i, length }) =>
      [
        numberParameter(`angle${i}`, `Force ${i} direction (degrees)`, 0, 359, direction),
        numberParameter(`length${i}`, `Force ${i} arrow length`, 25, 65, length),
      ].map((parameter) => ({
        ...parameter,
        group: `Force ${i}`,
        showWhen: { parameter: "count", atLeast: i },
      })),
    ),
  ],
  [
    { ...labelDefinition("mass", "m", "Body"), showWhen: { parameter: "body", equals: 1 } },
    ...forces.map(({ i, text }) => ({
      ...labelDefinition(`force${i}`, text, `Force ${i}`),
      showWhen: { parameter: "count", atLeast: i },
    })),
  ],
  Object.fromEntries(
    forces.flatMap(({ i }) => [
      [`theta${i}`, `radians(angle${i})`],
      // From the middle to the edge of the body
      [
        `edge${i}`,
        `body
          ? min(30 / (abs(cos(theta${i})) + 0.001), 21 / (abs(sin(theta${i})) + 0.001))
          : 5`,
      ],
      [`tipX${i}`, `160 + (edge${i} + length${i}) * cos(theta${i})`],
      [`tipY${i}`, `110 - (edge${i} + length${i}) * sin(theta${i})`],
    ]),
  ),
  [
    withCondition("body", rectangleNode(130, 89, 60, 42)),
    withCondition("body == 0", filledStyle(circleNode([160, 110], 4))),
    withCondition("body", insideLabelNode("mass", [160, 110])),
    ...forces.flatMap(({ i }) =>
      nodesWhen(
        `count >= ${i}`,
        arrowNode(
          [`160 + edge${i} * cos(theta${i})`, `110 - edge${i} * sin(theta${i})`],
          [`tipX${i}`, `tipY${i}`],
        ),
        labelNode(
          `force${i}`,
          [`tipX${i}`, `tipY${i}`],
          [`13 * cos(theta${i})`, `3 - 13 * sin(theta${i})`],
        ),
      ),
    ),
    snapNode([160, 110]),
  ],
  "mechanics normal friction tension external forces",
);

/**
 * Indices of the hatch strokes, each multiplied by a spacing of 10. Walls and ceilings share them,
 * so another entry would lengthen the hatching of both beyond their fixed lines.
 */
const strokes = [0, 1, 2, 3, 4, 5];

/** A wall of 56, hatched on its left (−1) or right (1). */
const wallNodes = (x: number, y: number, side = -1): readonly TemplateNode[] => [
  polylineNode([x, y - 28], [x, y + 28]),
  ...strokes.map((stroke) =>
    polylineNode([x, y - 25 + 10 * stroke], [x + 8 * side, y - 18 + 10 * stroke]),
  ),
];

/**
 * The strokes rise 8 above the line, away from what hangs below. They start between x - 27 and x +
 * 23 and lean 7 to the right, so the last one ends level with the line's end at x + 30.
 */
const ceilingNodes = (x: number, y: number): readonly TemplateNode[] => [
  polylineNode([x - 30, y], [x + 30, y]),
  ...strokes.map((stroke) =>
    polylineNode([x - 27 + 10 * stroke, y], [x - 20 + 10 * stroke, y - 8]),
  ),
];

/**
 * The mass's left edge rests at 205, and the spring, block, labels and arrows all follow left. At
 * displacement 20 it is 225, and the force arrow runs from 246 back to 201. That arrow is always
 * 45 long and shows only the direction. At displacement 0 both arrows disappear, as neither would
 * have a direction. The range of ±35 keeps the block's right edge at 282 or less, on the floor
 * that ends at 290.
 */
const springMassHorizontal = defineTemplate(
  "spring-mass-horizontal",
  "Horizontal spring–mass",
  "Physics",
  "A spring attached to a sliding mass. Displacement changes the spring length; force arrow indicates the restoring direction.",
  [
    numberParameter("displacement", "Displacement from equilibrium", -35, 35, 20),
    numberParameter("turns", "Coil turns", 3, 10, 6, 1),
  ],
  [
    labelDefinition("mass", "m", "Mass"),
    labelDefinition("spring", "k", "Spring constant"),
    labelDefinition("position", "x", "Displacement"),
    labelDefinition("force", "F", "Restoring force"),
  ],
  { left: "205 + displacement" },
  [
    ...wallNodes(40, 105),
    polylineNode([40, 145], [290, 145]),
    springNode([40, 115], ["left", 115], "turns"),
    rectangleNode("left", 90, 42, 55),
    insideLabelNode("mass", ["left + 21", 115]),
    labelNode("spring", ["(40 + left) / 2", 115], [0, -24]),
    auxiliaryPolylineNode([205, 155], [205, 187]),
    withCondition("displacement != 0", arrowNode([205, 173], ["left", 173], true)),
    labelNode("position", ["(205 + left) / 2", 173], [0, 18]),
    ...nodesWhen(
      "displacement != 0",
      arrowNode(["left + 21", 65], ["left + 21 + (displacement > 0 ? -45 : 45)", 65]),
      labelNode("force", ["left + 21", 65], [0, -14]),
    ),
    snapNode([40, 115], ["left", 115]),
  ],
  "Hooke oscillation mechanics",
);

/**
 * The block's upper edge is top, which grows downward with the extension, while the short
 * reference line stays at y 120. At extension 20 the spring reaches from 25 to 140. The force
 * arrow stays 41 long and the weight arrow 33 whatever the extension, so their lengths can't be
 * compared as magnitudes.
 */
const springMassVertical = defineTemplate(
  "spring-mass-vertical",
  "Vertical spring–mass",
  "Physics",
  "A hanging spring and mass. Extension is measured from the indicated reference level; arrows show weight and spring force schematically.",
  [
    numberParameter("extension", "Extension (relative)", 0, 40, 20),
    numberParameter("turns", "Coil turns", 3, 10, 6, 1),
  ],
  [
    labelDefinition("mass", "m", "Mass"),
    labelDefinition("spring", "k", "Spring constant"),
    labelDefinition("weight", "mg", "Weight"),
    labelDefinition("force", "Fₛ", "Spring force"),
  ],
  { top: "120 + extension" },
  [
    ...ceilingNodes(160, 25),
    springNode([160, 25], [160, "top"], "turns"),
    rectangleNode(140, "top", 40, 32),
    insideLabelNode("mass", [160, "top + 16"]),
    labelNode("spring", [160, 80], [25, 0]),
    arrowNode([203, "top + 16"], [203, "top - 25"]),
    labelNode("force", [203, "top - 25"], [14, 0]),
    arrowNode([160, "top + 32"], [160, "top + 65"]),
    labelNode("weight", [160, "top + 65"], [24, 0]),
    auxiliaryPolylineNode([105, 120], [135, 120]),
    snapNode([160, 25], [160, "top"]),
  ],
  "Hooke gravity oscillation",
);

/**
 * The formulas ax and bx are the centres of blocks 36 wide, hence the 18 at every spring end. The
 * springs are 62 + offsetA, 64 + offsetB - offsetA and 72 - offsetB long, together always 198.
 * With offsets 12 and -12 they measure 74, 40 and 84, so the middle one never shrinks below 40.
 * The labels of the springs stay put, unlike those of the masses.
 */
const coupledSprings = defineTemplate(
  "coupled-springs",
  "Coupled spring–mass system",
  "Physics",
  "Two masses between fixed supports, connected by three springs. Mass offsets change the individual spring lengths.",
  [
    numberParameter("offsetA", "First mass displacement", -12, 12, 0),
    numberParameter("offsetB", "Second mass displacement", -12, 12, 0),
  ],
  [
    labelDefinition("massA", "m₁", "First mass"),
    labelDefinition("massB", "m₂", "Second mass"),
    labelDefinition("kA", "k₁", "Left spring"),
    labelDefinition("kB", "k₂", "Middle spring"),
    labelDefinition("kC", "k₃", "Right spring"),
  ],
  { ax: "105 + offsetA", bx: "205 + offsetB" },
  [
    ...wallNodes(25, 110),
    ...wallNodes(295, 110, 1),
    springNode([25, 110], ["ax - 18", 110], 4),
    springNode(["ax + 18", 110], ["bx - 18", 110], 4),
    springNode(["bx + 18", 110], [295, 110], 4),
    rectangleNode("ax - 18", 88, 36, 44),
    rectangleNode("bx - 18", 88, 36, 44),
    insideLabelNode("massA", ["ax", 110]),
    insideLabelNode("massB", ["bx", 110]),
    labelNode("kA", [60, 110], [0, -25]),
    labelNode("kB", [155, 110], [0, -25]),
    labelNode("kC", [260, 110], [0, -25]),
  ],
  "coupled oscillators normal modes mechanics",
);

/**
 * The templates above are not exported by themselves, so a new one can be imported elsewhere only
 * once it is listed here.
 */
export const vectorAndForceFigures: readonly DrawingTemplate[] = [
  vectorComponents,
  vectorAddition,
  freeBody,
  springMassHorizontal,
  springMassVertical,
  coupledSprings,
];
