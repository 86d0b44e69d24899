/*
 * Builds one groundwater figure with four views: two aquifer sections, a Darcy column and a
 * pumping well. `kind` decides which controls, labels and nodes apply; the two aquifer sections
 * share a frame, a base layer and a flow arrow, while the other two views bring their own nodes.
 * Drawn heights and reported numbers are computed by separate formulas, so a change to the drawing
 * scale does not alter a readout, and a change to the physics must be made in the readout string.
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
  auxiliaryPolylineNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/**
 * Draws one standpipe: two walls 8 units either side of `x`, a water line, and the head value
 * above. `head` is the name of a control, not a number, and is pasted into the formulas. Each
 * metre lifts the water by 3 units from y 200, so a head of 25 stands at y 125 and the maximum of
 * 30 at 110, still below the rim at 65. The readout is placed by `headGap` from x 220 instead of
 * by `x`: at the minimum gap of 90 it sits over the tubes at 130 and 310, and larger text pushes
 * the two values apart.
 */
const tubeNodes = (x: number, head: string, label: string, side: "-" | "+") => [
  polylineNode([x - 8, 200], [x - 8, 65]),
  polylineNode([x + 8, 200], [x + 8, 65]),
  polylineNode([x - 8, `200 - 3 * ${head}`], [x + 8, `200 - 3 * ${head}`]),
  readoutNode(`[${label}] = {${head}} m`, [`220 ${side} headGap`, 40], [0, -20]),
];

/** How far the water sinks toward the well, on one side of it. */
const coneNode = (wellX: number, reach: number) => ({
  ...sampleNode("u", 0, 1, [
    `${wellX} + ${reach} * u`,
    "100 + 70 * log(influence / r) / log(influence / wellRadius)",
  ]),
  values: { r: "wellRadius + u * (influence - wellRadius)" },
});

/**
 * Discharge is signed: K 2, A 3, heads 25 and 15 and L 50 give 1.2 m³/day, and swapped heads give
 * -1.2 with the arrow reversed. Equal heads give 0 and no arrow, as both conditions are strict.
 * The cone is a ratio of logarithms, so it always runs from y 170 at the well, meeting the water
 * line there, to y 100 at the outer radius, whatever the pumping. Only the readout shows the true
 * drawdown: Q 50, K 2, b 10, R 100 and well radius 1 give about 1.832 m. `influence` must exceed
 * `wellRadius`, or the divisor reaches zero.
 */
export const groundwaterFlow = defineSizedTemplate(
  650,
  410,
  "groundwater-flow",
  "Aquifers, Darcy flow and pumping wells",
  "Hydrogeology",
  "Unconfined/confined aquifer cross-sections, a saturated Darcy column Q=KA(h₁−h₂)/L, or an ideal confined steady pumping-well drawdown s(r)=Q ln(R/r)/(2πKb). Well curves are normalized vertically to display the cone; the reported well drawdown is in metres. Sections and piezometer heights are schematic. Homogeneous horizontal flow and a specified outer radius; no transient Theis solution, multiple-well superposition or groundwater simulation.",
  [
    choiceParameter("kind", "View", [
      "Unconfined aquifer",
      "Confined aquifer",
      "Darcy column",
      "Pumping well",
    ]),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("conductivity", "Hydraulic conductivity K (m/day)", 0.5, 10, 2, 0.5),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("area", "Column area A (m²)", 1, 10, 3, 1),
      numberParameter("length", "Column length L (m)", 10, 100, 50, 5),
      numberParameter("headLeft", "Left hydraulic head h₁ (m)", 10, 30, 25, 1),
      numberParameter("headRight", "Right hydraulic head h₂ (m)", 10, 30, 15, 1),
    ),
    ...shownFor(
      "kind",
      [3],
      numberParameter("pumping", "Pumping Q (m³/day)", 10, 100, 50, 5),
      numberParameter("thickness", "Aquifer thickness b (m)", 5, 30, 10, 1),
      numberParameter("influence", "Outer constant-head radius R (m)", 50, 200, 100, 10),
      numberParameter("wellRadius", "Well radius (m)", 0.5, 2, 1, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("ground", "Ground surface", "Ground caption"),
      textLabelDefinition("aquifer", "Aquifer", "Aquifer caption"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("water", "Water table", "Water-table caption")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("confining", "Confining layer", "Confining-layer caption"),
      textLabelDefinition("head", "Potentiometric head", "Confined-head caption"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("h1", "h₁", "Left head"),
      labelDefinition("h2", "h₂", "Right head"),
      labelDefinition("flow", "Q", "Signed discharge"),
      labelDefinition("lengthLabel", "L", "Column length"),
    ),
    ...shownFor(
      "kind",
      [3],
      textLabelDefinition("initial", "Initial head", "Initial-head caption"),
      labelDefinition("drawdown", "s(w)", "Well drawdown"),
      textLabelDefinition("note", "Vertical scale schematic", "Drawing-scale note"),
    ),
  ],
  {
    headGap: "max(90, 3.8 * fontSize / scale)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      rectangleNode(55, 65, 340, 185),
      filledStyle(rectangleNode(55, 205, 340, 45), 0.14),
      arrowNode([290, 175], [165, 175]),
      labelNode("ground", [415, 65], [12, 0], "start", true),
      labelNode("aquifer", [415, 175], [12, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 0",
      filledStyle(polylineNode([55, 150], [395, 125], [395, 205], [55, 205], [55, 150]), 0.06),
      labelNode("water", [415, 125], [12, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 1",
      filledStyle(rectangleNode(55, 100, 340, 35), 0.22),
      filledStyle(rectangleNode(55, 135, 340, 70), 0.06),
      auxiliaryPolylineNode([55, 85], [395, 70]),
      labelNode("confining", [415, 117], [12, 0], "start", true),
      labelNode("head", [225, 45], [0, -18]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...tubeNodes(130, "headLeft", "h1", "-"),
      ...tubeNodes(310, "headRight", "h2", "+"),
      rectangleNode(85, 170, 280, 50),
      withCondition("headLeft > headRight", arrowNode([180, 195], [270, 195])),
      withCondition("headLeft < headRight", arrowNode([270, 195], [180, 195])),
      arrowNode([85, 250], [365, 250], true),
      labelNode("lengthLabel", [225, 250], [0, 20]),
      readoutNode(
        "[flow] = {round(conductivity * area * (headLeft - headRight) / length, 3)} m³/day",
        [225, 250],
        [0, 58],
      ),
    ),
    ...nodesWhen(
      "kind == 3",
      auxiliaryPolylineNode([55, 100], [395, 100]),
      coneNode(223, -158),
      coneNode(237, 158),
      polylineNode([223, 45], [223, 245], [237, 245], [237, 45]),
      polylineNode([223, 170], [237, 170]),
      arrowNode([230, 95], [230, 20]),
      labelNode("initial", [415, 100], [12, 0], "start", true),
      labelNode("note", [225, 280], [0, 35]),
      readoutNode(
        "[drawdown] = {round(pumping * log(influence / wellRadius) / (2 * π * conductivity * thickness), 3)} m",
        [225, 280],
        [0, 68],
      ),
    ),
  ],
  "hydrogeology groundwater aquifer Darcy hydraulic head pumping well drawdown Thiem",
);
