/*
 * Draws one of three cross-sections or plans of a plate boundary, chosen by the "kind" parameter.
 * The parameters feed derived values (r, tipX, tipY), and the node formulas read both, so the
 * drawing follows the sliders without any code running here. Each group of nodes stands under a
 * condition on kind, and the line at the bottom and the mantle caption are shared by kinds 0 and
 * 1. Coordinates are in pixels with y growing downward. The key given to a labelNode has to match
 * a key in the list of label definitions.
 */
import {
  choiceParameter,
  defineTemplate,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, onlyInWorkedExample } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * The outer edges of the diverging plates stay at 25 and 295 while gap moves the inner ones: at 16
 * each plate is 119 wide and the inner edges stand at 144 and 176. The sinking slab is a closed
 * outline whose tip is 12 thick at right angles to the dip. At 40 degrees its upper corner is near
 * (225.1, 165.6) and its lower one near (217.4, 174.8). At the limit of 60 degrees the lower
 * corner reaches about 190.6, just above the line at 195, so a steeper range needs more room.
 */
export const plateTectonics = defineTemplate(
  "plate-tectonics",
  "Plate tectonic boundaries",
  "Earth science",
  "Divergent and oceanic–continental convergent boundaries in cross-section, or a transform boundary in plan view. Arrows show relative plate movement. Subduction angle and plate separation are schematic; this is not a geodynamic or earthquake model.",
  [
    choiceParameter("kind", "Boundary", [
      "Divergent (cross-section)",
      "Convergent (cross-section)",
      "Transform (plan view)",
    ]),
    ...shownFor("kind", [0], numberParameter("gap", "Divergent separation", 8, 35, 16)),
    ...shownFor("kind", [1], numberParameter("dip", "Subduction dip (degrees)", 25, 60, 40, 1)),
    lessonPresetParameter,
  ],
  [
    textLabelDefinition("oceanic", "Oceanic plate"),
    textLabelDefinition("continental", "Continental", "Continental plate"),
    textLabelDefinition("mantle", "Asthenosphere", "Mantle caption"),
    textLabelDefinition("magma", "Magma", "Magma caption"),
    textLabelDefinition("a", "Plate A", "First plate"),
    textLabelDefinition("b", "Plate B", "Second plate"),
  ],
  {
    r: "radians(dip)",
    // Where the upper side of the sinking slab ends
    tipX: "160 + 85 * cos(r)",
    tipY: "111 + 85 * sin(r)",
  },
  [
    withCondition("kind < 2", polylineNode([25, 195], [295, 195])),
    ...nodesWhen(
      "kind == 0",
      filledStyle(rectangleNode(25, 99, "135 - gap", 26), 0.14),
      filledStyle(rectangleNode("160 + gap", 99, "135 - gap", 26), 0.14),
      polylineNode(["160 - gap", 125], [160, 143], ["160 + gap", 125]),
      arrowNode([160, 178], [160, 115]),
      arrowNode([130, 80], [75, 80]),
      arrowNode([190, 80], [245, 80]),
      onlyInWorkedExample(labelNode("magma", [160, 177], [18, 0])),
    ),
    ...nodesWhen(
      "kind == 1",
      filledStyle(
        polylineNode(
          [25, 99],
          [145, 99],
          ["tipX", "tipY"],
          ["tipX - 12 * sin(r)", "tipY + 12 * cos(r)"],
          [140, 114],
          [25, 114],
          [25, 99],
        ),
        0.2,
      ),
      filledStyle(
        polylineNode([160, 98], [187, 82], [295, 82], [295, 121], [190, 121], [160, 98]),
        0.1,
      ),
      polylineNode([219, 82], [232, 58], [245, 82]),
      arrowNode([65, 42], [115, 42]),
      arrowNode([280, 48], [250, 48]),
      onlyInWorkedExample(labelNode("oceanic", [80, 91], [0, -12])),
      onlyInWorkedExample(labelNode("continental", [245, 103], [0, 4.55], "middle", true)),
    ),
    withCondition("kind < 2", onlyInWorkedExample(labelNode("mantle", [80, 177]))),
    ...nodesWhen(
      "kind == 2",
      filledStyle(rectangleNode(30, 30, 125, 155), 0.1),
      filledStyle(rectangleNode(165, 30, 125, 155), 0.18),
      auxiliaryPolylineNode([160, 25], [160, 190]),
      arrowNode([140, 65], [140, 150]),
      arrowNode([180, 150], [180, 65]),
      onlyInWorkedExample(labelNode("a", [84, 105], [0, 4.55], "middle", true)),
      onlyInWorkedExample(labelNode("b", [237, 105], [0, 4.55], "middle", true)),
    ),
  ],
  "earth geology plate tectonics subduction divergent convergent transform boundary volcano ridge fault",
);
