/*
 * Defines one template with three exclusive constructions: a force on a lever, two masses over a
 * pulley, and a rolling wheel. Each construction is a constant list of nodes, and the template at
 * the end switches one of them on by the kind parameter. The lever nodes rely on the derived
 * formulas for the arrow tip and the foot of the perpendicular. The drawings keep fixed sizes,
 * while the physical quantities enter only the readouts, apart from the angle, the direction and
 * whether the speed is zero.
 */
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode, textNode } from "../../kit/lessonPreset.ts";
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
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/**
 * The lever is always 131 long and the force arrow 70, whatever length and force say. Only the
 * readout uses them: 1 m, 10 N and 60° give 8.66 N·m. The arc takes the angle in degrees, negated
 * because y grows downward, while the formulas use a, the same angle in radians.
 */
const leverNodes = [
  polylineNode([67, 133], [198, 133]),
  filledStyle(circleNode([67, 133], 4)),
  arrowNode([198, 133], ["fx", "fy"]),
  labelNode("force", ["fx", "fy"], [15, -10]),
  labelNode("radius", [130, 133], [0, -22]),
  arcNode([198, 133], 24, "-angle", 0),
  textNode("angle", ["198 + 42 * cos(a / 2)", "133 - 42 * sin(a / 2)"], "°", [10, -6], 0.8),
  dashedStyle(polylineNode([198, 133], ["footx", "footy"])),
  auxiliaryPolylineNode([67, 133], ["footx", "footy"]),
  labelNode("perpendicular", ["(67 + footx) / 2", "(133 + footy) / 2"], [-15, 12]),
  readoutNode("[torque] = {round(length * force * sin(a), 2)} N·m", [160, 203], [0, 13]),
];

/**
 * The strings hang at x 131 and 189, the pulley's centre minus and plus its radius of 29, so they
 * touch the rim. Each block is 46 wide and centred on its string. Both tension labels are
 * instances of one definition and so share its text.
 */
const pulleyNodes = [
  circleNode([160, 61], 29),
  polylineNode([160, 61], [160, 21], [133, 21], [187, 21]),
  polylineNode([131, 61], [131, 143]),
  polylineNode([189, 61], [189, 162]),
  rectangleNode(108, 143, 46, 35),
  rectangleNode(166, 162, 46, 35),
  labelNode("mass1", [131, 160], [0, 4.55], "middle", true),
  labelNode("mass2", [189, 179], [0, 4.55], "middle", true),
  arrowNode([102, 132], [102, 99]),
  labelInstanceNode("tension", [80, 115], 0, [0, 0], false),
  arrowNode([218, 150], [218, 117]),
  labelInstanceNode("tension", [241, 132], 1, [0, 0], false),
];

/**
 * The centre at y 113 and the radius of 52 put the wheel's lowest point on the ground at 165. At
 * speed 0 the arrows and the arc vanish, but both labels and the readout stay. The short last
 * arrow lies at one end of the arc and gives it a head: at the right for clockwise rolling, at the
 * left when reversed.
 */
const wheelNodes = [
  polylineNode([35, 165], [285, 165]),
  circleNode([160, 113], 52),
  polylineNode([160, 113], [160, 165]),
  labelNode("wheel", [160, 140], [18, 0]),
  ...nodesWhen(
    "speed > 0",
    arrowNode([160, 113], ["reverse ? 77 : 243", 113]),
    arcNode([160, 113], 70, -140, -40),
    arrowNode(["reverse ? 110.9 : 209.1", 62.6], ["reverse ? 106.4 : 213.6", 68]),
  ),
  labelNode("velocity", ["reverse ? 93 : 227", 92]),
  labelNode("omega", [160, 23]),
  readoutNode("[velocity] = {round(radius * speed, 2)} m/s", [160, 207]),
];

/**
 * The foot follows from projecting the pivot onto the force line, with 131 as the lever's drawn
 * length, which must match leverNodes. At 60° it lies near (165, 190), about 113 from the pivot,
 * which is 131 · sin 60°.
 */
export const rotationalMechanics = defineTemplate(
  "rotational-mechanics",
  "Torque, pulleys and rolling",
  "Physics",
  "A force at an angle to a lever, a fixed ideal pulley, or a wheel rolling without slipping. Torque is rF sinθ; rolling uses v=ωR. Pulley masses and tensions are editable annotations; no pulley acceleration or friction is inferred.",
  [
    choiceParameter("kind", "Construction", [
      "Torque and lever arm",
      "Fixed pulley",
      "Rolling without slipping",
    ]),
    ...shownFor("kind", [0], numberParameter("angle", "Force angle θ (degrees)", 15, 165, 60, 1)),
    ...shownFor("kind", [0], numberParameter("length", "Lever length r (m)", 0.2, 3, 1, 0.1)),
    ...shownFor("kind", [0], numberParameter("force", "Force F (N)", 1, 50, 10, 1)),
    ...shownFor("kind", [2], numberParameter("radius", "Wheel radius R (m)", 0.1, 2, 0.5, 0.1)),
    ...shownFor("kind", [2], numberParameter("speed", "Angular speed ω (rad/s)", 0, 10, 2, 0.1)),
    ...shownFor("kind", [2], choiceParameter("reverse", "Rolling direction", ["Right", "Left"])),
  ],
  [
    labelDefinition("force", "F", "Force label"),
    labelDefinition("radius", "r", "Lever label"),
    labelDefinition("perpendicular", "r⊥", "Moment arm"),
    labelDefinition("torque", "τ", "Torque label"),
    labelDefinition("mass1", "m₁", "Left mass"),
    labelDefinition("mass2", "m₂", "Right mass"),
    labelDefinition("tension", "T", "Tension"),
    labelDefinition("wheel", "R", "Wheel radius"),
    labelDefinition("velocity", "v", "Velocity"),
    labelDefinition("omega", "ω", "Angular velocity"),
  ],
  {
    a: "radians(angle)",
    fx: "198 + 70 * cos(a)",
    fy: "133 - 70 * sin(a)",
    // The nearest point of the force's line of action to the pivot
    footx: "67 + 131 * sin(a)^2",
    footy: "133 + 131 * sin(a) * cos(a)",
  },
  [
    ...nodesWhen("kind == 0", ...leverNodes),
    ...nodesWhen("kind == 1", ...pulleyNodes),
    ...nodesWhen("kind == 2", ...wheelNodes),
  ],
  "torque lever moment arm pulley rolling angular velocity rotational mechanics",
);
