/*
 * Defines two wide templates, each with three constructions selected by "kind", and hands them out
 * as one list. The first draws electron flow as five named circles in a row with four arrows
 * between them, or a membrane with an enzyme for the proton gradient. Light falls on columns 1 and
 * 3 because "ps2" and "ps1" are second and fourth in their track, so reordering the carriers means
 * moving it. The membrane lines break from x = 205 to 305, exactly the width of the enzyme
 * ellipse. Sizes derived from the text keep wide captions apart.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  ellipseCubicNode,
  labelNode,
  nodesWhen,
  polylineNode,
} from "../../kit/nodes.ts";
import {
  columnArrowNode,
  columnX,
  defineWideTemplate,
  labelReadoutRow,
  namedCircleNodes,
  textLabelValues,
} from "../../kit/wideTemplateKit.ts";

// What goes on in and around cells.

const cellularEnergetics = defineWideTemplate(
  "cellular-energetics",
  "Electron transport and chemiosmosis",
  "Cellular energetics",
  "Qualitative mitochondrial electron transport (NADH -> I -> III -> IV -> O2), proton-gradient-driven ATP synthase, or linear photosynthetic flow (H2O -> PSII -> chain -> PSI -> NADP+). Intermediate carriers are omitted in the abbreviated tracks. ATP synthesis uses proton return; no quantitative proton/ATP yields, free-energy scale, full Calvin/Krebs cycle or biochemical simulation.",
  [
    choiceParameter("kind", "Construction", [
      "Respiratory electron-flow track",
      "Proton gradient and ATP synthesis",
      "Photosynthetic linear electron flow",
    ]),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("nadh", "NADH"),
      textLabelDefinition("one", "I"),
      textLabelDefinition("three", "III"),
      textLabelDefinition("four", "IV"),
      textLabelDefinition("oxygen", "O₂"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("water", "H₂O"),
      textLabelDefinition("ps2", "PSII"),
      textLabelDefinition("chain", "Chain"),
      textLabelDefinition("ps1", "PSI"),
      textLabelDefinition("nadp", "NADP⁺"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("proton", "H⁺"),
      textLabelDefinition("enzyme", "ATPase"),
      textLabelDefinition("atp", "ADP + Pi → ATP"),
      textLabelDefinition("outer", "Higher H⁺"),
      textLabelDefinition("inner", "Lower H⁺"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("light", "Light")),
    ...shownFor("kind", [0, 2], textLabelDefinition("legend", "Arrows show electron flow")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("protonFlow", "Proton return drives ATP synthesis"),
    ),
  ],
  {
    ...textLabelValues,
    col: "max(150, 6 * textFontSize / scale)",
    radius: "max(25, 2 * tem)",
  },
  [
    ...(
      [
        ["kind == 0", ["nadh", "one", "three", "four", "oxygen"]],
        ["kind == 2", ["water", "ps2", "chain", "ps1", "nadp"]],
      ] as const
    ).flatMap(([condition, carriers]) =>
      nodesWhen(
        condition,
        ...carriers.flatMap((carrier, column) => namedCircleNodes(carrier, [columnX(column), 140])),
      ),
    ),
    ...nodesWhen(
      "kind != 1",
      ...[0, 1, 2, 3].map((column) => columnArrowNode(column, 140, "radius")),
      labelNode("legend", [columnX(2), 140], [0, 82]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...[1, 3].map((column) =>
        labelInstanceNode("light", [columnX(column), 140], column, [0, -60], false),
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      // The membrane, open where the enzyme is
      ...[130, 185].flatMap((y) => [
        polylineNode([70, y], [205, y]),
        polylineNode([305, y], [455, y]),
      ]),
      ellipseCubicNode(255, 155, 50, 65),
      labelNode("enzyme", [305, 155], [12, 4], "start"),
      arrowNode([255, 75], [255, 230]),
      labelNode("proton", [255, 75], [0, -25]),
      labelNode("outer", [110, 85]),
      labelNode("inner", [110, 230]),
      labelNode("atp", [255, 265], [0, 28]),
      labelReadoutRow("protonFlow", 1),
    ),
  ],
  "respiration mitochondrial electron transport ATP chemiosmosis photosynthesis light reaction",
);

/**
 * Kinds 0 and 1 share the tube between x = 230 and 270; the arrow inside runs up for xylem and
 * down for phloem. Captions and organs beside it are dx away, at least 110, and move outwards with
 * larger text. For the stoma, each guard cell is 24 wide from its centre, so the pore measures 2 +
 * 2 * gap: an opening of 0.7 gives 24.5 and a pore of 51, from 224.5 to 275.5. At 0.3 it narrows
 * to 23, from 238.5 to 261.5, which still contains the arrow ends at 246 and 254.
 */
const plantTransport = defineWideTemplate(
  "plant-transport",
  "Plant vascular transport and stomata",
  "Plant physiology",
  "Qualitative xylem water flow from roots to leaves and atmosphere; phloem source-to-sink sugar transport with loading/unloading; or an open stoma with CO2 entry and water-vapor loss. Phloem direction is source-to-sink, not universally downward. Shapes are symbolic, not leaf anatomy or a quantitative water-potential/pressure-flow model.",
  [
    choiceParameter("kind", "Construction", [
      "Xylem and transpiration",
      "Phloem source to sink",
      "Stomatal gas exchange",
    ]),
    numberParameter("opening", "Stomatal opening", 0.3, 1, 0.7, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("root", "Roots"),
      textLabelDefinition("leaf", "Leaves"),
      textLabelDefinition("vapor", "Water vapor"),
      textLabelDefinition("xylem", "Xylem"),
      textLabelDefinition("water", "Water"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("source", "Source"),
      textLabelDefinition("sink", "Sink"),
      textLabelDefinition("phloem", "Phloem"),
      textLabelDefinition("loading", "Sugar loading"),
      textLabelDefinition("unloading", "Sugar unloading"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("guard", "Guard cells"),
      textLabelDefinition("co2", "CO₂"),
      textLabelDefinition("h2o", "H₂O"),
      textLabelDefinition("pore", "Stomatal pore"),
    ),
  ],
  {
    ...textLabelValues,
    dx: "max(110, 7 * tem)",
    gap: "35 * opening",
  },
  [
    ...nodesWhen(
      "kind < 2",
      polylineNode([230, 90], [230, 270]),
      polylineNode([270, 90], [270, 270]),
    ),
    ...nodesWhen(
      "kind == 0",
      ellipseCubicNode(250, 290, 65, 22),
      ellipseCubicNode(250, 70, 65, 22),
      arrowNode([250, 265], [250, 95]),
      arrowNode([270, 48], [300, 5]),
      labelNode("root", [250, 320], [0, 20]),
      labelNode("leaf", ["230 - dx", 70], [0, 4]),
      labelNode("vapor", [320, 5], [15, 4], "start"),
      labelNode("xylem", ["270 + dx", 180], [0, 4]),
      labelNode("water", ["230 - dx", 180], [0, 4]),
    ),
    ...nodesWhen(
      "kind == 1",
      ellipseCubicNode("230 - dx", 70, 38, 24),
      ellipseCubicNode("270 + dx", 290, 38, 24),
      arrowNode(["230 - dx", 100], [220, 125]),
      arrowNode([250, 110], [250, 245]),
      arrowNode([280, 255], ["270 + dx", 260]),
      labelNode("source", ["230 - dx", 70], [0, -44]),
      labelNode("sink", ["270 + dx", 290], [0, 48]),
      labelNode("loading", ["230 - dx", 150], [-10, 0], "end"),
      labelNode("unloading", ["270 + dx", 230], [10, 0], "start"),
      labelNode("phloem", [230, 180], [-20, 4], "end"),
    ),
    ...nodesWhen(
      "kind == 2",
      ellipseCubicNode("225 - gap", 160, 24, 80),
      ellipseCubicNode("275 + gap", 160, 24, 80),
      // All through the pore, also when it is narrow
      arrowNode([225, 30], [246, 135]),
      labelNode("co2", [225, 30], [-10, 0], "end"),
      arrowNode([254, 185], [275, 290]),
      labelNode("h2o", [275, 290], [10, 4], "start"),
      polylineNode([225, 290], [247, 175]),
      labelNode("pore", [225, 290], [-10, 4], "end"),
      labelNode("guard", ["299 + gap", 160], [15, 4], "start"),
    ),
  ],
  "botany vascular xylem phloem transpiration source sink stomata guard cells gas exchange",
);

/**
 * Neither template is exported by itself, so this list is their one way out of the module, and a
 * further template defined above must be added here to be found. Both are built once, when the
 * module loads; later changes of a parameter act through the expressions and conditions inside
 * them.
 */
export const cellularProcesses: readonly DrawingTemplate[] = [cellularEnergetics, plantTransport];
