/*
 * Draws a box of particles as a solid, liquid or gas, with a key below it. The template works out
 * a grid from the count, and the repeat node gives each particle a column, a row and from these a
 * centre (px, py). The shared particle nodes are drawn around that centre, so they work only
 * inside a repeat that defines particle, px and py.
 */
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  answerBlankNode,
  lessonPresetParameter,
  onlyInWorkedExample,
} from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * The key below the box uses the same two fills as the particles, which keeps A light and B dark
 * in both.
 */
const [lightFill, darkFill] = [0.08, 0.65];

/**
 * In a mixture the odd indices are dark, so 5 particles give 3 of A and 2 of B. A molecule has its
 * atoms 6 to each side with radius 4, so the bond from -2 to +2 just joins their rims.
 */
const particleNodes = [
  withCondition(
    "composition < 2",
    filledStyle(
      circleNode(["px", "py"], 5.5),
      `composition && mod(particle, 2) ? ${darkFill} : ${lightFill}`,
    ),
  ),
  ...nodesWhen(
    "composition == 2",
    polylineNode(["px - 2", "py"], ["px + 2", "py"]),
    filledStyle(circleNode(["px - 6", "py"], 4), lightFill),
    filledStyle(circleNode(["px + 6", "py"], 4), darkFill),
  ),
  ...nodesWhen(
    "motion",
    withCondition("state == 2", arrowNode(["px + 9", "py - 5"], ["px + 17", "py - 13"])),
    withCondition(
      "state == 1",
      polylineNode(["px - 3", "py - 9"], ["px", "py - 12"], ["px + 3", "py - 9"]),
    ),
  ),
];

/**
 * The 0.999999 rounds the square root up without adding a column for perfect squares: 12 gives 4
 * columns and 3 rows, 16 gives 4 and 4. A gas spreads its grid over 204 by 115, while solids and
 * liquids build up from a bottom row at y = 165. The liquid's shift depends on the index alone, so
 * a particle keeps its shift between drawings. Neighbours in a row stay at least 27 - 6 = 21
 * apart, more than the 20 a molecule spans.
 */
export const particleModels = defineTemplate(
  "particle-models",
  "Particle models of matter",
  "Chemistry",
  "Solid, liquid and gas arrangements for one element, an unbonded A/B mixture or identical bonded AB molecules. The count means particles for elements/mixtures and molecules for AB. State changes preserve that count; positions and motion arrows are schematic, not a molecular simulation.",
  [
    choiceParameter("state", "State", ["Solid", "Liquid", "Gas"], 2),
    choiceParameter("composition", "Composition", [
      "Element A",
      "Mixture of A and B",
      "Compound AB",
    ]),
    numberParameter("count", "Particles / AB molecules", 4, 24, 12, 1),
    choiceParameter("motion", "Motion arrows", ["Hidden", "Shown"], 1),
    lessonPresetParameter,
  ],
  [
    labelDefinition("a", "A", "Species A"),
    labelDefinition("b", "B", "Species B"),
    textLabelDefinition("solid", "Solid", "Solid caption"),
    textLabelDefinition("liquid", "Liquid", "Liquid caption"),
    textLabelDefinition("gas", "Gas", "Gas caption"),
  ],
  {
    columns: "floor(sqrt(count) + 0.999999)",
    rows: "floor((count + columns - 1) / columns)",
    sx: "state == 2 ? 204 / columns : state ? 27 : composition == 2 ? 25 : 21",
    sy: "state == 2 ? 115 / rows : state ? 22 : 21",
  },
  [
    rectangleNode(30, 25, 260, 155),
    repeatNode("particle", 0, "count", particleNodes, {
      column: "mod(particle, columns)",
      row: "floor(particle / columns)",
      // A liquid is a grid out of order.
      px: "160 + (column - 0.5 * (columns - 1)) * sx + (state == 1 ? 3 * sin(2.4 * particle) : 0)",
      py: "state == 2 ? 45 + (row + 0.5) * sy : 165 + (row - rows + 1) * sy + (state ? 3 * cos(1.7 * particle) : 0)",
    }),
    filledStyle(circleNode([68, 201], 5.5), lightFill),
    labelNode("a", [85, 201], [0, 4.55], "middle", true),
    ...nodesWhen(
      "composition",
      filledStyle(circleNode([119, 201], 5.5), darkFill),
      labelNode("b", [136, 201], [0, 4.55], "middle", true),
    ),
    ...["solid", "liquid", "gas"].map((state, index) =>
      withCondition(`state == ${index}`, onlyInWorkedExample(labelNode(state, [232, 204]))),
    ),
    answerBlankNode([232, 207], 80),
  ],
  "school primary middle science particles matter states solid liquid gas element mixture compound molecules atoms",
);
