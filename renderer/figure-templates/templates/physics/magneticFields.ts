/*
 * Draws the field of a bar magnet, a solenoid or an end-on wire in one template, with `kind`
 * selecting which groups of nodes appear. The magnet and the solenoid share the same outer loops,
 * since both end at x = 112 and x = 208; the wire has circles instead. Nodes for the largest line
 * count are created up front, and conditions on `density` hide the surplus. Arrow directions come
 * from `reverse`, so the lines themselves stay put when the polarity changes.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  circleNode,
  cubicNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
} from "../../kit/nodes.ts";

/** Points right, and left once the poles or the current are turned round. */
const fieldArrow = (left: number, right: number, y: number | string) =>
  arrowNode([`reverse ? ${right} : ${left}`, y], [`reverse ? ${left} : ${right}`, y]);

/** From one end of the magnet to the other, above or below it. */
function loopNodes(side: -1 | 1, line: number): readonly TemplateNode[] {
  // Lines leave the end face 3 apart: above the magnet they start at y = 105, 102, 99 and 96,
  // which keeps them within its height of 91 to 125.
  const end = 108 + side * (3 + 3 * line);
  const handle = 108 + side * (40 + 20 * line);
  // The arrow's height is the curve's midpoint, a quarter of the end plus three quarters of the
  // handle. For the innermost upper line that is 0.25 * 105 + 0.75 * 68 = 77.25; changing the
  // curve's points means changing this sum, or the arrow leaves the line.
  return nodesWhen(
    `kind < 2 && ${line} < density`,
    cubicNode([
      [112, end],
      [65, handle],
      [255, handle],
      [208, end],
    ]),
    fieldArrow(153, 167, 0.25 * end + 0.75 * handle),
  );
}

/**
 * Has to cover the largest `density`, which is 4; a higher slider limit without more entries here
 * would add no lines.
 */
const lines = [0, 1, 2, 3];

export const magneticFields = defineTemplate(
  "magnetic-fields",
  "Magnetic fields",
  "Physics",
  "Schematic field lines for a bar magnet, a solenoid or a straight wire viewed end-on. Arrows form closed magnetic paths; reversing poles/current reverses every field arrow. A dot means current out of the page and a cross means into it. Field strength and arbitrary sources are not solved.",
  [
    choiceParameter("kind", "Source", ["Bar magnet", "Solenoid", "Straight wire (end-on)"]),
    choiceParameter("reverse", "Polarity / current", [
      "N left / current out",
      "N right / current in",
    ]),
    numberParameter("density", "Field-line count per side", 1, 4, 3, 1),
  ],
  [
    textLabelDefinition("north", "N", "North pole"),
    textLabelDefinition("south", "S", "South pole"),
    labelDefinition("current", "I", "Current"),
  ],
  {},
  [
    ...lines.flatMap((line) => loopNodes(-1, line)),
    ...lines.flatMap((line) => loopNodes(1, line)),
    ...nodesWhen(
      "kind == 0",
      filledStyle(rectangleNode(112, 91, 48, 34), 0.18),
      rectangleNode(160, 91, 48, 34),
      labelNode("north", ["reverse ? 190 : 130", 107], [0, 4.55], "middle", true),
      labelNode("south", ["reverse ? 130 : 190", 107], [0, 4.55], "middle", true),
      // Inside, the field runs on from south to north.
      fieldArrow(169, 151, 108),
    ),
    ...nodesWhen(
      "kind == 1",
      labelNode("north", ["reverse ? 208 : 112", 108], ["reverse ? 14 : -14", 0]),
      labelNode("south", ["reverse ? 112 : 208", 108], ["reverse ? -14 : 14", 0]),
      fieldArrow(169, 151, 121),
      sampleNode("coil", 0, 1, ["112 + 96 * coil", "108 + 17 * sin(16 * π * coil)"]),
      polylineNode([112, 108], [101, 108], [101, 151]),
      polylineNode([208, 108], [219, 108], [219, 151]),
    ),
    ...nodesWhen(
      "kind == 2",
      circleNode([160, 108], 8),
      ...nodesWhen("!reverse", filledStyle(circleNode([160, 108], 2))),
      ...nodesWhen(
        "reverse",
        polylineNode([156, 104], [164, 112]),
        polylineNode([156, 112], [164, 104]),
      ),
      ...lines.flatMap((line) => {
        // Gives 24, 43, 62 and 81. The largest circle reaches y = 189 at the bottom, the point
        // from which the current label is offset downwards.
        const radius = 24 + 19 * line;
        // The arrow sits on the top of the circle, where the tangent is horizontal. Its two x
        // values are passed larger first, so it points left until `reverse` swaps them.
        return nodesWhen(
          `${line} < density`,
          circleNode([160, 108], radius),
          // Counterclockwise about a current that comes out of the page
          fieldArrow(166, 154, 108 - radius),
        );
      }),
      labelNode("current", [160, 189], [0, 22]),
    ),
  ],
  "magnet magnetism magnetic field solenoid wire current right hand rule north south",
);
