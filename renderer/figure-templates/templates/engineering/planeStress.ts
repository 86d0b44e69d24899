/*
 * Shows a stressed square turned by an angle next to its Mohr's circle, with five readouts. The
 * four inputs give the circle's mean and radius, and these with the doubled angle give the
 * stresses on the turned faces. The square's arrows, the marked point on the circle and the
 * readouts use those same values and so agree. With the defaults the mean is 40 and the radius
 * 36.1, and the turned stresses are 75.8, 4.2 and 4.0.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import { defineSizedTemplate, labelDefinition, numberParameter } from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  circleNode,
  dashedStyle,
  filledStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/** Of the circle, with shear positive upward. */
const stressPoint = (normal: string, shear: string): TemplatePoint => [
  `325 + ${normal} * fit`,
  `117 - ${shear} * fit`,
];

/** Tension pulls at a face, compression pushes; the side is 1 or -1. */
const normalArrow = (stress: string, side: number, place: (along: string) => TemplatePoint) =>
  withCondition(
    `abs(${stress}) > 0.001`,
    arrowNode(
      place(`${side} * (${stress} > 0 ? 41 : 65)`),
      place(`${side} * (${stress} > 0 ? 65 : 41)`),
    ),
  );

/** The arrows on one x face and on the y face beside it. */
const faceNodes = (side: number): readonly TemplateNode[] => {
  // For positive shear and side 1, the arrow runs from 17 to -17: upward on the right face, as y
  // grows downward, and to the left on the bottom face. Side -1 reverses both, so opposite faces
  // form balancing couples. Negative shear flips the four arrows through shearSign.
  const [start, end] = [`${17 * side} * shearSign`, `${-17 * side} * shearSign`];
  return [
    normalArrow("xp", side, (x) => [x, 0]),
    normalArrow("yp", side, (y) => [0, y]),
    ...nodesWhen(
      "abs(tp) > 0.001",
      arrowNode([37 * side, start], [37 * side, end]),
      arrowNode([start, 37 * side], [end, 37 * side]),
    ),
  ];
};

/**
 * The sum of the normal stresses doesn't change with rotation, so yp is taken from xp. The floor
 * of 30 in fit avoids dividing by zero when no stress is set; otherwise the far side of the circle
 * lies at most 85 units from the origin. The 0.001 limits on the arrows hide rounding residue,
 * such as the tiny sine of 180° at an angle of 90. The group turns by -a to go counterclockwise on
 * a downward y axis.
 */
export const planeStress = defineSizedTemplate(
  480,
  340,
  "plane-stress",
  "Plane stress and Mohr’s circle",
  "Engineering",
  "Tension-positive plane stress with positive τxy acting upward on the +x face. A counterclockwise element rotation θ maps to −2θ on the circle with shear positive upward. All stresses share the same user-chosen unit; deformation and strain are not calculated.",
  [
    numberParameter("sx", "Normal stress σx", -100, 100, 60, 1),
    numberParameter("sy", "Normal stress σy", -100, 100, 20, 1),
    numberParameter("shear", "Shear stress τxy", -60, 60, 30, 1),
    numberParameter("angle", "Element rotation θ (degrees)", -90, 90, 25, 1),
  ],
  [
    labelDefinition("sigma", "σ", "Normal-stress axis"),
    labelDefinition("tau", "τ", "Shear-stress axis"),
    labelDefinition("sx", "σₓ′", "Rotated x stress"),
    labelDefinition("sy", "σᵧ′", "Rotated y stress"),
    labelDefinition("txy", "τₓᵧ′", "Rotated shear"),
    labelDefinition("principal1", "σ₁", "Maximum principal stress"),
    labelDefinition("principal2", "σ₂", "Minimum principal stress"),
  ],
  {
    mean: "(sx + sy) / 2",
    half: "(sx - sy) / 2",
    radius: "sqrt(half^2 + shear^2)",
    a: "radians(angle)",
    // In the axes of the turned element
    xp: "mean + half * cos(2 * a) + shear * sin(2 * a)",
    yp: "2 * mean - xp",
    tp: "shear * cos(2 * a) - half * sin(2 * a)",
    shearSign: "tp > 0 ? 1 : -1",
    fit: "85 / max(30, abs(mean) + radius)",
  },
  [
    arrowNode([230, 117], [448, 117]),
    arrowNode([325, 208], [325, 24]),
    labelNode("sigma", [448, 117], [0, 22]),
    labelNode("tau", [325, 24], [-20, 0]),
    circleNode(stressPoint("mean", "0"), "radius * fit"),
    dashedStyle(polylineNode(stressPoint("mean", "radius"), stressPoint("mean", "-radius"))),
    polylineNode(stressPoint("sx", "shear"), stressPoint("sy", "-shear")),
    filledStyle(circleNode(stressPoint("xp", "tp"), 3)),
    groupNode(
      [100, 117],
      [rectangleNode(-28, -28, 56, 56), ...faceNodes(-1), ...faceNodes(1)],
      "-a",
    ),
    readoutNode("[sx] = {round(xp, 1)}", [100, 235], [0, 0]),
    readoutNode("[sy] = {round(yp, 1)}", [100, 235], [0, 23]),
    readoutNode("[txy] = {round(tp, 1)}", [100, 235], [0, 46]),
    readoutNode("[principal1] = {round(mean + radius, 1)}", [340, 235], [0, 0]),
    readoutNode("[principal2] = {round(mean - radius, 1)}", [340, 235], [0, 23]),
  ],
  "mechanics materials strength Mohr circle stress principal tension compression shear transformation",
);
