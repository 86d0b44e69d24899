/*
 * Draws the field of a point charge, a dipole or a pair of plates, with arrows that turn when the
 * polarity is reversed. The nodes for the three modes are built together when the module loads,
 * and conditions on mode, density and reverse choose what appears. Dipole lines are traced once in
 * units of half the charge distance, then placed in a group that takes its size from separation,
 * so moving the slider needs no new tracing.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  circleNode,
  dashedStyle,
  groupNode,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { type FieldPoint, traceElectricFieldLines } from "./electricFieldLines.ts";

/** Lines leave a charge in sixteen directions, in the sparse figure in every other one. */
const directions = Array.from({ length: 16 }, (_, index) => ({
  angle: (index * Math.PI) / 8,
  isShown: index % 2 === 1 ? "density" : "1",
}));

/** The polarity turns every arrow around. */
const fieldArrowNodes = (from: TemplatePoint, to: TemplatePoint) => [
  withCondition("reverse == 0", arrowNode(from, to)),
  withCondition("reverse", arrowNode(to, from)),
];

const radialArrowNodes = (angle: number) => {
  // Page coordinates around the charge at (160, 110), which is why the group for these arrows sits
  // at [0, 0].
  const at = (radius: number): TemplatePoint => [
    160 + radius * Math.cos(angle),
    110 + radius * Math.sin(angle),
  ];
  // Radius 14 starts just outside the charge's circle of 13, and 83 ends beyond the widest
  // equipotential guide at 78.
  return fieldArrowNodes(at(14), at(83));
};

/** With a head a little behind the middle, which the polarity turns, too. */
function dipoleLineNodes(line: readonly FieldPoint[]): readonly TemplateNode[] {
  const { direction, point } = findAlong(line, 0.55);
  const [cos, sin] = [Math.cos(direction), Math.sin(direction)];
  // An end of the arrow head, 0.1 along the line and 0.05 to one side. With the normal polarity
  // sense is -1: on a line going right the ends lie 0.1 to the left of the tip, so the head points
  // right. With sense 1 they lie ahead of it and the head points back.
  const barb = (side: number): TemplatePoint => [
    `${point[0]} + sense * ${0.1 * cos - side * 0.05 * sin}`,
    `${point[1]} + sense * ${0.1 * sin + side * 0.05 * cos}`,
  ];
  return [polylineNode(...line), polylineNode(barb(1), point, barb(-1))];
}

/** The point at a part of a line's length, and where the line is going there. */
function findAlong(line: readonly FieldPoint[], part: number) {
  // The slice drops the first point, so index names the point before to in the full line.
  const segments = line.slice(1).map((to, index) => {
    const from = line[index] as FieldPoint;
    const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
    return { from, dx, dy, length: Math.hypot(dx, dy) };
  });
  // The length still to go. With segments of 1 and 3 and a part of 0.55 it starts at 2.2, is 1.2
  // after the first segment, and ends 0.4 of the way along the second.
  let rest = part * segments.reduce((sum, { length }) => sum + length, 0);
  for (const { dx, dy, from, length } of segments) {
    if (rest <= length) {
      // A segment without length would give 0 / 0, so its middle stands in.
      const covered = length ? rest / length : 0.5;
      const point: FieldPoint = [from[0] + covered * dx, from[1] + covered * dy];
      return { point, direction: Math.atan2(dy, dx) };
    }
    rest -= length;
  }
  // A line of a single point has no segments and ends here. As the lines are built at load, the
  // error would stop the module from loading.
  throw new Error("A field line without length");
}

/**
 * The positive charge is at 160 + sense * separation, thus on the left unless reversed, which
 * matches the traced lines that start at (-1, 0). The charge circles have 0.26 of the separation
 * as radius, just under the 0.27 at which tracing starts, so lines do not run into them.
 */
export const electricField = defineTemplate(
  "electric-field",
  "Electric field lines",
  "Physics",
  "Point charge, equal-and-opposite dipole, or ideal parallel-plate field. Arrows follow the force on a positive test charge. Dipole paths are integrated from Coulomb's field; plates omit fringing.",
  [
    choiceParameter(
      "mode",
      "Configuration",
      ["Point charge", "Equal dipole", "Parallel plates"],
      1,
    ),
    choiceParameter("reverse", "Polarity", ["Positive source", "Reverse polarity"]),
    choiceParameter("density", "Field-line density", ["Sparse", "Dense"], 1),
    {
      ...numberParameter("separation", "Half charge separation (relative)", 40, 52, 48),
      showWhen: { parameter: "mode", equals: 1 },
    },
    {
      ...choiceParameter("equipotential", "Equipotential guides", ["Hidden", "Shown"]),
      showWhen: { parameter: "mode", equals: 0 },
    },
  ],
  [
    labelDefinition("positive", "+", "Positive charge"),
    labelDefinition("negative", "−", "Negative charge"),
  ],
  { sense: "reverse ? 1 : -1" },
  [
    ...directions.flatMap(({ angle, isShown }) => [
      withCondition(
        `mode == 1 && ${isShown}`,
        groupNode(
          [160, 110],
          traceElectricFieldLines(angle).flatMap(dipoleLineNodes),
          0,
          "separation",
        ),
      ),
      withCondition(`mode == 0 && ${isShown}`, groupNode([0, 0], radialArrowNodes(angle))),
    ]),
    ...nodesWhen(
      "mode == 0",
      circleNode([160, 110], 13),
      withCondition("reverse == 0", insideLabelNode("positive", [160, 110])),
      withCondition("reverse", insideLabelNode("negative", [160, 110])),
      ...nodesWhen(
        "equipotential",
        ...[35, 57, 78].map((radius) => dashedStyle(circleNode([160, 110], radius))),
      ),
    ),
    ...nodesWhen(
      "mode == 1",
      circleNode(["160 - separation", 110], "0.26 * separation"),
      circleNode(["160 + separation", 110], "0.26 * separation"),
      insideLabelNode("positive", ["160 + sense * separation", 110]),
      insideLabelNode("negative", ["160 - sense * separation", 110]),
    ),
    ...nodesWhen(
      "mode == 2",
      polylineNode([55, 35], [55, 185]),
      polylineNode([265, 35], [265, 185]),
      ...[55, 85, 115, 145, 175].flatMap((y) => fieldArrowNodes([55, y], [265, y])),
      labelNode("positive", ["160 + sense * 105", 30], [0, -10]),
      labelNode("negative", ["160 - sense * 105", 30], [0, -10]),
    ),
  ],
  "electrostatics Coulomb charge dipole capacitor plates potential electric field",
);
