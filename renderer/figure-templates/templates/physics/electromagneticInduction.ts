/*
 * Draws three induction experiments: a loop in a changing field, a magnet moving by a coil, and a
 * rod sliding on rails. Two choices, polarity and change, are compared in the single value
 * clockwise, which sets the direction of the induced current or field in each experiment. The loop
 * and the rod share the field symbols, the current arrow and the emf value, while the magnet has
 * its own drawing and shows no number.
 */
import type {} from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  cubicNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

/** Dots for a field out of the page, crosses for one into it. */
const fieldNodes = [110, 150, 190, 230].flatMap((x) =>
  [110, 145].flatMap((y) => [
    withCondition("polarity == 0", dotNode([x, y], 2)),
    ...nodesWhen(
      "polarity == 1",
      polylineNode([x - 4, y - 4], [x + 4, y + 4]),
      polylineNode([x - 4, y + 4], [x + 4, y - 4]),
    ),
  ]),
);

/**
 * One closed turn from two curves, down on the right and back up on the left. The control points
 * lie 20 to the side, so a curve bulges by three quarters of that, 15. Turns are also 15 apart, so
 * neighbours overlap and read as one coil from about x = 190 to 280.
 */
const coilTurnNodes = [205, 220, 235, 250, 265].map((x) =>
  cubicNode(
    [
      [x, 85],
      [x + 20, 85],
      [x + 20, 180],
      [x, 180],
    ],
    [
      [x, 180],
      [x - 20, 180],
      [x - 20, 85],
      [x, 85],
    ],
  ),
);

/**
 * For a field out of the page that increases, polarity and change are both 0, so clockwise holds
 * and the current's own field points into the page. With 3 turns, 0.04 m² and 0.5 T/s the readout
 * is -0.06 V; a decreasing field gives +0.06 V. So a counterclockwise emf counts as positive in
 * flux mode, whereas the rod formula gives a magnitude, for example 0.5 * 0.4 * 0.5 = 0.1 V. The
 * rod's positive end is where the current leaves it, at the bottom when clockwise. For the magnet,
 * clockwise means that the induced field points left, against an approaching north pole.
 */
export const electromagneticInduction = defineSizedTemplate(
  395,
  300,
  "electromagnetic-induction",
  "Faraday induction and Lenz's law",
  "Electromagnetism",
  "Changing uniform flux through N identical turns, a magnet approaching/receding from a side-view coil, or a rod sliding on rails. Dot/cross fields point out of/into the page. Loop arrows follow Lenz's law; magnet mode shows the induced axial field rather than an ambiguous side-view current. Flux mode uses ε=−NA dB/dt and rod mode |ε|=Bℓ|v|. Ideal circuits; no resistance/current magnitude or field solver.",
  [
    choiceParameter("kind", "Experiment", ["Changing flux", "Magnet and coil", "Sliding rod"]),
    choiceParameter("polarity", "Field or leading pole", [
      "Out of page / north",
      "Into page / south",
    ]),
    choiceParameter("change", "Change direction", [
      "Increasing / approaching / right",
      "Decreasing / receding / left",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("turns", "Turns N", 1, 10, 3, 1),
      numberParameter("area", "Loop area (m²)", 0.01, 0.1, 0.04, 0.01),
      numberParameter("rate", "Field-change magnitude (T/s)", 0.1, 2, 0.5, 0.1),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("field", "Field magnitude B (T)", 0.1, 1, 0.5, 0.1),
      numberParameter("length", "Rod length ℓ (m)", 0.1, 1, 0.4, 0.1),
      numberParameter("speed", "Speed magnitude (m/s)", 0.1, 2, 0.5, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 2],
      labelDefinition("b", "B", "Magnetic field"),
      labelDefinition("i", "I", "Induced current"),
      labelDefinition("emf", "ε", "Induced emf"),
    ),
    ...shownFor("kind", [1, 2], labelDefinition("velocity", "v", "Motion")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("north", "N", "North pole"),
      textLabelDefinition("south", "S", "South pole"),
      labelDefinition("induced", "B(ind)", "Induced axial field"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("positive", "+", "Positive rod end"),
      labelDefinition("negative", "−", "Negative rod end"),
    ),
  ],
  {
    // Lenz: the current works against the change. Two minuses make it turn as two pluses do.
    clockwise: "polarity == change",
    emfValue: `kind == 0
    ? (clockwise ? -1 : 1) * turns * area * rate
    : field * length * speed`,
  },
  [
    ...nodesWhen(
      "kind != 1",
      ...fieldNodes,
      arrowNode(["clockwise ? 120 : 230", 80], ["clockwise ? 230 : 120", 80]),
      labelNode("i", [175, 80], [0, -20]),
      labelNode("b", [305, 135], [12, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 0",
      rectangleNode(70, 80, 210, 100),
      readoutNode("[emf] = {round(emfValue, 4)} V", [185, 180], [0, 55]),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode([300, 80], [70, 80], [70, 180], [300, 180]),
      polylineNode([250, 80], [250, 180]),
      arrowNode(["change ? 280 : 220", 45], ["change ? 220 : 280", 45]),
      labelNode("velocity", [250, 45], [0, -15]),
      labelNode("positive", [300, "clockwise ? 180 : 80"], [12, 0], "start", true),
      labelNode("negative", [300, "clockwise ? 80 : 180"], [12, 0], "start", true),
      readoutNode("|[emf]| = {round(emfValue, 4)} V", [185, 180], [0, 55]),
    ),
    ...nodesWhen(
      "kind == 1",
      filledStyle(rectangleNode(55, 110, 90, 45), 0.1),
      labelNode("north", ["polarity ? 78 : 122", 132], [0, 4.55], "middle", true),
      labelNode("south", ["polarity ? 122 : 78", 132], [0, 4.55], "middle", true),
      ...coilTurnNodes,
      arrowNode(["change ? 130 : 75", 65], ["change ? 75 : 130", 65]),
      labelNode("velocity", [100, 65], [0, -15]),
      arrowNode(["clockwise ? 335 : 295", 132], ["clockwise ? 295 : 335", 132]),
      labelNode("induced", [315, 132], [0, -25]),
    ),
  ],
  "Faraday Lenz electromagnetic induction changing magnetic flux coil magnet motional emf sliding rod",
);
