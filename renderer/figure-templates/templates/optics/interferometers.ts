/*
 * Lays out two interferometers on a shared bench, with one parameter setting the spacing of their
 * mirrors. Source, first beam splitter and the beam between them stay fixed at the left; the
 * remaining parts hang on two named formulas, right and top. The chosen kind adds either two end
 * mirrors with return paths or a rectangle of paths closed by a second splitter.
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
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
} from "../../kit/nodes.ts";

/** Half of the light goes on, half is thrown upward. */
const beamSplitterNodes = (x: Formula, y: Formula) => [
  polylineNode([`${x} - 12`, `${y} + 12`], [`${x} + 12`, `${y} - 12`]),
  dashedStyle(rectangleNode(`${x} - 15`, `${y} - 15`, 30, 30)),
];

/**
 * Arm scales both directions at once: 1 gives right 305 and top 60, 1.25 gives 343.75 and 37.5. At
 * that upper limit the Mach–Zehnder detector ends at right + 101 = 444.75, just within the width
 * of 455, so a larger limit needs a wider drawing. Its paths follow the rectangle between (150,
 * 150) and (right, top), with splitters on these two corners and slanted mirrors on the others.
 * For Michelson the same two formulas place flat mirrors facing the splitter, and the arrows stop
 * 7 short of them.
 */
export const interferometers = defineSizedTemplate(
  455,
  325,
  "experimental-optics",
  "Optical experiment layouts",
  "Optics",
  "Top-view Michelson and Mach–Zehnder layouts with beam splitters, mirrors, source and detector. Michelson outgoing/return arms share paths; a two-headed arrow denotes the round trip. Mach–Zehnder paths run through two splitters and two turning mirrors. Geometry is schematic; no interference simulation, polarization or phase calculation.",
  [
    choiceParameter("kind", "Interferometer", ["Michelson", "Mach–Zehnder"]),
    numberParameter("arm", "Relative arm spacing", 0.75, 1.25, 1, 0.05),
  ],
  [
    textLabelDefinition("source", "Source"),
    textLabelDefinition("bs1", "BS1"),
    ...shownFor("kind", [1], textLabelDefinition("bs2", "BS2")),
    textLabelDefinition("mirror1", "M1"),
    textLabelDefinition("mirror2", "M2"),
    textLabelDefinition("detector", "Detector"),
    labelDefinition("path1", "L₁", "Arm 1"),
    labelDefinition("path2", "L₂", "Arm 2"),
  ],
  {
    right: "150 + 155 * arm",
    top: "150 - 90 * arm",
  },
  [
    rectangleNode(20, 138, 55, 24),
    labelNode("source", [47, 195]),
    arrowNode([75, 150], [130, 150]),
    ...beamSplitterNodes(150, 150),
    labelNode("bs1", [150, 150], [-24, -23], "end", true),
    ...nodesWhen(
      "kind == 0",
      arrowNode([150, 130], [150, "top + 7"], true),
      polylineNode([125, "top"], [175, "top"]),
      arrowNode([170, 150], ["right - 7", 150], true),
      polylineNode(["right", 125], ["right", 175]),
      arrowNode([150, 170], [150, 238]),
      rectangleNode(132, 238, 36, 24),
      labelNode("detector", [150, 290]),
      labelNode("mirror1", [150, "top"], [0, -20]),
      labelNode("mirror2", ["right", 150], [25, 4.55], "start", true),
      labelNode("path1", [150, "(150 + top) / 2"], [20, 0], "start", true),
      labelNode("path2", ["(150 + right) / 2", 150], [0, 25]),
    ),
    ...nodesWhen(
      "kind == 1",
      arrowNode([150, 135], [150, "top"]),
      arrowNode([150, "top"], ["right - 20", "top"]),
      arrowNode([170, 150], ["right", 150]),
      arrowNode(["right", 150], ["right", "top + 20"]),
      polylineNode([138, "top + 12"], [162, "top - 12"]),
      polylineNode(["right - 12", 162], ["right + 12", 138]),
      ...beamSplitterNodes("right", "top"),
      arrowNode(["right + 20", "top"], ["right + 65", "top"]),
      rectangleNode("right + 65", "top - 12", 36, 24),
      labelNode("detector", ["right + 83", "top"], [0, 35]),
      labelNode("bs2", ["right", "top"], [0, -24]),
      labelNode("mirror1", [150, "top"], [0, -24]),
      labelNode("mirror2", ["right", 150], [0, 30]),
      labelNode("path1", ["(150 + right) / 2", "top"], [0, -24]),
      labelNode("path2", ["(150 + right) / 2", 150], [0, 30]),
    ),
  ],
  "optical bench interferometer Michelson Mach Zehnder experiment beam splitter laser mirror detector paths",
);
