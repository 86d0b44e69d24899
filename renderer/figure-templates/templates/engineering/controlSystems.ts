/*
 * Draws a feedback loop, a cascade, or a loop with a disturbance added to the output, as fixed
 * blocks and arrows. The kind choice, counted from 0, switches groups of nodes: the loop is shared
 * by layouts 0 and 2, which differ in what lies between the plant and the output. The sign choice
 * swaps one mark at the summing circle and has no effect on the cascade, which has no such circle.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import { choiceParameter, defineTemplate, labelDefinition } from "../../kit/defineTemplate.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * Here x is the left edge but y the middle line, so arrows can use the same y. The width is fixed
 * at 68: a block at 133 must have its outgoing arrow start at 201.
 */
const blockNodes = (
  label: string,
  x: number,
  y: number,
  height: number,
): readonly TemplateNode[] => [
  rectangleNode(x, y - height / 2, 68, height),
  labelNode(label, [x + 34, y], [0, 4.55], "middle", true),
];

/**
 * One editable label appears at up to three places, and the instance number tells the copies
 * apart. Give each new plus its own number.
 */
const plus = (instance: number, x: number, y: number) =>
  labelInstanceNode("plus", [x, y], instance, [0, 0]);

/**
 * Arrows stop 12 short of a summing circle's center, at its rim. The feedback tap at 257 lies
 * right of the second circle, which ends at 242, so the loop also senses the disturbance.
 */
export const controlSystems = defineTemplate(
  "control-systems",
  "Control-system block diagrams",
  "Engineering",
  "Editable signal-flow presets: negative/positive feedback, a cascade, and feedback with an output disturbance. Blocks and transfer functions are annotations, not an automatic algebra or stability solver.",
  [
    choiceParameter("kind", "Layout", ["Feedback loop", "Cascade", "Feedback with disturbance"]),
    choiceParameter("sign", "Feedback sign", ["Negative", "Positive"]),
  ],
  [
    labelDefinition("input", "R(s)", "Input"),
    labelDefinition("output", "Y(s)", "Output"),
    labelDefinition("plant", "G(s)", "Plant"),
    labelDefinition("sensor", "H(s)", "Feedback block"),
    labelDefinition("controller", "C(s)", "Controller"),
    labelDefinition("error", "E(s)", "Error signal"),
    labelDefinition("disturbance", "D(s)", "Disturbance"),
    labelDefinition("plus", "+", "Positive sign"),
    labelDefinition("minus", "−", "Negative sign"),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 1",
      arrowNode([22, 95], [90, 95]),
      ...blockNodes("controller", 90, 95, 46),
      arrowNode([158, 95], [190, 95]),
      ...blockNodes("plant", 190, 95, 46),
      arrowNode([258, 95], [302, 95]),
    ),
    ...nodesWhen(
      "kind != 1",
      circleNode([72, 83], 12),
      arrowNode([18, 83], [60, 83]),
      arrowNode([84, 83], [133, 83]),
      ...blockNodes("plant", 133, 83, 46),
      // Feedback measures the output after a disturbance.
      polylineNode([257, 83], [257, 165], [201, 165]),
      ...blockNodes("sensor", 133, 165, 40),
      polylineNode([133, 165], [72, 165]),
      arrowNode([72, 165], [72, 95]),
      filledStyle(circleNode([257, 83], 2)),
      plus(0, 53, 67),
      withCondition("!sign", labelNode("minus", [91, 113], [0, 0], "middle", true)),
      withCondition("sign", plus(1, 91, 113)),
      labelNode("error", [106, 45]),
    ),
    withCondition("kind == 0", arrowNode([201, 83], [302, 83])),
    ...nodesWhen(
      "kind == 2",
      arrowNode([201, 83], [218, 83]),
      circleNode([230, 83], 12),
      arrowNode([242, 83], [302, 83]),
      arrowNode([230, 28], [230, 71]),
      labelNode("disturbance", [230, 14]),
      plus(2, 211, 62),
    ),
    labelNode("input", [27, 35]),
    labelNode("output", [284, 35]),
  ],
  "control theory feedback transfer function signal flow controller disturbance cascade",
);
