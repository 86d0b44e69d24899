/*
 * Draws three worked optimization examples on one pair of axes: a projection onto a triangle, a
 * linear objective on a circle and five steps of gradient descent. Nothing is iterated; each
 * optimum or step is a closed formula in the parameters. A single helper turns data coordinates
 * into canvas positions for all three, and the kind number selects which parameters, labels and
 * nodes take part.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

/**
 * One data unit is 70 canvas units and the origin lies at (85, 265), with y flipped, so (2, 1)
 * lands on (225, 195). The brackets let callers pass whole sums.
 */
const dataPoint = (x: Formula, y: Formula): TemplatePoint => [
  `85 + 70 * (${x})`,
  `265 - 70 * (${y})`,
];

/**
 * On the level curve with radius c the objective is c² / 2. The descent example halves the
 * vertical half-axis because 4 · (c / 2)² equals c², which gives ellipses for the same values. The
 * largest radius, 1.4, is repeated in bodyBottom and targetRight, which keep captions clear of the
 * circles.
 */
const levelRadii = [0.35, 0.7, 1.05, 1.4];

/**
 * A radius of 1 lies on the constraint circle, drawn with radius 70 to match the scale; 1.5
 * continues along the same ray and so gives the tip of the outward normal. The angle is in
 * degrees.
 */
const circlePoint = (radius: number) =>
  dataPoint(`1.5 + ${radius} * cos(radians(angle))`, `1.5 + ${radius} * sin(radians(angle))`);

/** The curvature is 1 along x and 4 along y, so each step keeps a fixed part of both distances. */
const descentPoints = [
  dataPoint("startX", "startY"),
  ...[1, 2, 3, 4, 5].map((step) =>
    dataPoint(
      `1.5 + (1 - rate)^${step} * (startX - 1.5)`,
      `1.5 + (1 - 4 * rate)^${step} * (startY - 1.5)`,
    ),
  ),
];

/**
 * Targets are never negative, so testing the sum against the bound is enough to tell whether one
 * is inside. Otherwise the nearest point lies on the slanted side: target (2, 1) with bound 2
 * gives faceX = (2 - 1 + 2) / 2 = 1.5 and y = 0.5. The clamp handles the corners: (3, 0) with
 * bound 1 gives 2, cut to 1. The largest step size, 0.45, makes the vertical descent factor 1 -
 * 1.8 = -0.8, so the path jumps across the minimum but still shrinks towards it.
 */
export const optimization = defineSizedTemplate(
  490,
  420,
  "optimization-geometry",
  "Constraints, gradients and optimization",
  "Optimization",
  "A quadratic objective projected onto the nonnegative triangle x+y≤b, a linear objective maximized on a unit circle, or five exact gradient-descent steps for f=½[(x−1.5)²+4(y−1.5)²]. The triangle optimum is the exact Euclidean projection, including vertex and feasible-target cases. Circle arrows show its outward normal; descent uses a bounded stable step. These are fixed analytic examples, not an arbitrary optimization solver.",
  [
    choiceParameter("kind", "Example", [
      "Constrained quadratic",
      "Lagrange circle",
      "Gradient descent",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("targetX", "Target x", 0, 3, 2, 0.1),
      numberParameter("targetY", "Target y", 0, 3, 1, 0.1),
      numberParameter("limit", "Triangle bound b", 0.5, 2.5, 2, 0.1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("angle", "Objective / normal angle (degrees)", 0, 360, 35, 1),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("rate", "Gradient step size", 0.05, 0.45, 0.2, 0.05),
      numberParameter("startX", "Initial x", 0.1, 2.9, 2.8, 0.1),
      numberParameter("startY", "Initial y", 0.1, 2.9, 2.6, 0.1),
    ),
  ],
  [
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
    ...shownFor("kind", [0], textLabelDefinition("target", "Target", "Target caption")),
    labelDefinition("optimum", "x*", "Optimum"),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("feasible", "Feasible region", "Constraint caption"),
    ),
    ...shownFor("kind", [1], labelDefinition("normal", "∇g", "Constraint normal")),
    ...shownFor("kind", [2], textLabelDefinition("steps", "5 gradient steps", "Iteration caption")),
  ],
  {
    insideTarget: "targetX + targetY < limit",
    // On the slanted side, or in one of its corners
    faceX: "max(0, min(limit, (targetX - targetY + limit) / 2))",
    optimumX: "insideTarget ? targetX : faceX",
    optimumY: "insideTarget ? targetY : limit - faceX",
    // The largest level circle may reach beyond the axes.
    bodyBottom: "max(295, 265 - 70 * (targetY - 1.4))",
    targetRight: "max(345, 85 + 70 * (targetX + 1.4))",
    targetHeight: "220 - 70 * targetY",
  },
  [
    withCondition(
      "kind == 0",
      filledStyle(
        polylineNode(
          dataPoint(0, 0),
          dataPoint("limit", 0),
          dataPoint(0, "limit"),
          dataPoint(0, 0),
        ),
        0.08,
      ),
    ),
    ...levelRadii.flatMap((radius) => [
      withCondition(
        "kind == 0",
        sampleNode(
          "t",
          0,
          2 * Math.PI,
          dataPoint(`targetX + ${radius} * cos(t)`, `targetY + ${radius} * sin(t)`),
        ),
      ),
      withCondition(
        "kind == 2",
        sampleNode(
          "t",
          0,
          2 * Math.PI,
          dataPoint(`1.5 + ${radius} * cos(t)`, `1.5 + ${radius / 2} * sin(t)`),
        ),
      ),
    ]),
    arrowNode([55, 265], [345, 265]),
    arrowNode([85, 295], [85, 25]),
    labelNode("x", [345, 265], [12, 4.55], "start", true),
    labelNode("y", [85, 25], [-12, 0], "end", true),
    ...nodesWhen(
      "kind == 0",
      auxiliaryPolylineNode(dataPoint("targetX", "targetY"), dataPoint("optimumX", "optimumY")),
      dotNode(dataPoint("targetX", "targetY")),
      dotNode(dataPoint("optimumX", "optimumY"), 4),
      auxiliaryPolylineNode(dataPoint("targetX", "targetY"), ["targetRight", "targetHeight"]),
      labelNode("target", ["targetRight", "targetHeight"], [12, 0], "start", true),
      labelNode("feasible", [210, "bodyBottom"], [0, 28]),
      readoutNode(
        "[optimum] = ({round(optimumX, 2)}, {round(optimumY, 2)})",
        [210, "bodyBottom"],
        [0, 60],
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      circleNode(dataPoint(1.5, 1.5), 70),
      arrowNode(dataPoint(1.5, 1.5), circlePoint(1)),
      arrowNode(circlePoint(1), circlePoint(1.5)),
      auxiliaryPolylineNode(circlePoint(1.5), [360, 65]),
      labelNode("normal", [370, 65], [0, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode(...descentPoints),
      ...descentPoints.map((point) => dotNode(point, 2)),
      dotNode(dataPoint(1.5, 1.5)),
      labelNode("steps", [210, 295], [0, 28]),
    ),
  ],
  "convex optimization KKT Lagrange multiplier feasible region gradient descent",
);
