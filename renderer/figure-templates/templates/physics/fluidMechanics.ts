/*
 * Draws a U-tube manometer, a pair of hydraulic pistons or a widening pipe, and prints the
 * quantity that follows from the inputs. The three node lists are fixed arrays whose strings name
 * parameters and derived values, such as yl or outletHalf, that are defined in the template at the
 * end. The template shows one list at a time by kind. Geometry and readouts share the same inputs,
 * so a drawing changes together with its number.
 */
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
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
import { readoutNode } from "../../kit/plotNodes.ts";

/**
 * The liquid is one closed outline through both arms, drawn at one unit per centimetre. A height
 * of 20 puts the left level at y = 122 and the right at 102, and at 1000 kg/m³ the readout is 1000
 * * 9.81 * 20 / 100 = 1962 Pa. Levels stay between 92 and 132, clear of the tube's inner floor at
 * 157; a wider range for height must keep that. At height 0 the arrow would have no length, so it
 * is left out.
 */
const manometerNodes = [
  polylineNode([70, 40], [70, 181], [214, 181], [214, 40]),
  polylineNode([94, 40], [94, 157], [190, 157], [190, 40]),
  filledStyle(
    polylineNode(
      [70, "yl"],
      [94, "yl"],
      [94, 157],
      [190, 157],
      [190, "yr"],
      [214, "yr"],
      [214, 181],
      [70, 181],
      [70, "yl"],
    ),
    0.13,
  ),
  labelNode("p1", [82, 25]),
  labelNode("p2", [202, 25]),
  auxiliaryPolylineNode([94, "yl"], [253, "yl"]),
  auxiliaryPolylineNode([214, "yr"], [253, "yr"]),
  withCondition("abs(height) > 0", arrowNode([245, "yl"], [245, "yr"], true)),
  labelNode("height", [245, 112], [25, 0]),
  readoutNode("[pressure] = {round(density * 9.81 * height / 100, 1)} Pa", [160, 210]),
];

/**
 * The input side is fixed at a width of 35, and the output side grows to the right from x = 160. A
 * ratio of 2 gives a width of 49.5 and turns 10 N into 20 N; at the largest ratio, 4, the right
 * wall is at 230. Both pistons end at y = 109, where the liquid begins.
 */
const pistonNodes = [
  polylineNode([55, 70], [55, 178], ["outputRight", 178], ["outputRight", 70]),
  polylineNode([90, 70], [90, 146], [160, 146], [160, 70]),
  filledStyle(
    polylineNode(
      [55, 109],
      [90, 109],
      [90, 146],
      [160, 146],
      [160, 109],
      ["outputRight", 109],
      ["outputRight", 178],
      [55, 178],
      [55, 109],
    ),
    0.13,
  ),
  rectangleNode(55, 101, 35, 8),
  rectangleNode(160, 101, "outputWidth", 8),
  arrowNode([72.5, 45], [72.5, 98]),
  arrowNode(["outputMiddle", 98], ["outputMiddle", 45]),
  labelNode("force1", [47, 46]),
  labelNode("force2", ["outputMiddle + 21", 46]),
  labelNode("area1", [72, 133]),
  labelNode("area2", ["outputMiddle", 133]),
  readoutNode("[force2] = {round(force * ratio, 1)} N", [160, 210]),
];

/**
 * At a ratio of 1 the outlet is 112 ± 22, level with the inlet walls at 90 and 134. The outlet
 * arrow shrinks with the speed, from 60 to 30 at a ratio of 2. There 2 m/s becomes 1 m/s, and
 * p₁−p₂ is 0.5 * 1000 * (1 - 4) = -1500 Pa: negative, since the slower outlet has the higher
 * pressure.
 */
const pipeNodes = [
  polylineNode([25, 90], [110, 90], [185, "112 - outletHalf"], [295, "112 - outletHalf"]),
  polylineNode([25, 134], [110, 134], [185, "112 + outletHalf"], [295, "112 + outletHalf"]),
  arrowNode([35, 112], [95, 112]),
  arrowNode([202, 112], ["202 + 60 / ratio", 112]),
  labelNode("area1", [65, 70]),
  labelNode("area2", [240, "92 - outletHalf"]),
  labelNode("speed1", [65, 155]),
  labelNode("speed2", [240, "132 + outletHalf"]),
  readoutNode("[speed2] = {round(outletSpeed, 2)} m/s", [160, 235]),
  readoutNode("[pressure] = {round(0.5 * density * (outletSpeed^2 - speed^2), 1)} Pa", [160, 272]),
];

/**
 * Density serves the manometer and the pipe, and ratio the pistons and the pipe, so a new range or
 * default for either affects two drawings.
 */
export const fluidMechanics = defineSizedTemplate(
  320,
  300,
  "fluid-mechanics",
  "Manometers, hydraulics and flow",
  "Physics",
  "U-tube pressure difference, ideal equal-height hydraulic pistons, and a horizontal ideal Bernoulli/continuity pipe. Area ratio drives piston/pipe diameters by its square root and flow speed by continuity. Steady incompressible flow, negligible losses; schematic lengths are not a pressure or velocity scale.",
  [
    choiceParameter("kind", "Construction", [
      "U-tube manometer",
      "Hydraulic pistons",
      "Horizontal Bernoulli pipe",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("height", "Right-minus-left level (cm)", -40, 40, 20, 1),
    ),
    ...shownFor(
      "kind",
      [0, 2],
      numberParameter("density", "Fluid density (kg/m³)", 500, 14000, 1000, 100),
    ),
    ...shownFor("kind", [1, 2], numberParameter("ratio", "Area ratio A₂/A₁", 1, 4, 2, 0.1)),
    ...shownFor("kind", [1], numberParameter("force", "Input force F₁ (N)", 1, 100, 10, 1)),
    ...shownFor("kind", [2], numberParameter("speed", "Inlet speed v₁ (m/s)", 0.2, 5, 2, 0.1)),
  ],
  [
    labelDefinition("p1", "p₁", "Left / inlet pressure"),
    labelDefinition("p2", "p₂", "Right / outlet pressure"),
    labelDefinition("height", "Δh", "Height difference"),
    labelDefinition("pressure", "p₁−p₂", "Pressure difference"),
    labelDefinition("area1", "A₁", "Input area"),
    labelDefinition("area2", "A₂", "Output area"),
    labelDefinition("force1", "F₁", "Input force"),
    labelDefinition("force2", "F₂", "Output force"),
    labelDefinition("speed1", "v₁", "Inlet speed"),
    labelDefinition("speed2", "v₂", "Outlet speed"),
  ],
  {
    yl: "112 + height / 2",
    yr: "112 - height / 2",
    // Areas grow with the squares of widths.
    outputWidth: "35 * sqrt(ratio)",
    outputMiddle: "160 + outputWidth / 2",
    outputRight: "160 + outputWidth",
    outletHalf: "22 * sqrt(ratio)",
    outletSpeed: "speed / ratio",
  },
  [
    ...nodesWhen("kind == 0", ...manometerNodes),
    ...nodesWhen("kind == 1", ...pistonNodes),
    ...nodesWhen("kind == 2", ...pipeNodes),
  ],
  "fluid mechanics hydrostatics manometer pressure Pascal hydraulic Bernoulli continuity pipe",
);
