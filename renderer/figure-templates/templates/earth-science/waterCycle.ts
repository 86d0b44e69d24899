/*
 * Draws a fixed landscape with numbered arrows and a legend that names the numbers. The list of
 * processes yields the label definitions and the legend rows, while the numbers beside the arrows
 * are written by hand and have to follow the same order. The detailed view adds to the simple one
 * and moves nothing in it.
 */
import {
  choiceParameter,
  defineSizedTemplate,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, textNode, worksheetPromptNodes } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  cubicNode,
  filledStyle,
  nodesWhen,
  polylineNode,
} from "../../kit/nodes.ts";

/**
 * The position decides the number in the drawing, one higher than the index, and whether a process
 * belongs to the simple view. Moving an entry means changing the matching textNode as well.
 */
const processes = [
  "Evaporation",
  "Condensation",
  "Precipitation",
  "Runoff",
  "Infiltration",
  "Groundwater flow",
  "Transpiration",
];
/** The detailed view adds the rest. */
const simpleCount = 4;

/**
 * Eight rays, 45 degrees apart, run from 19 to 26 pixels from (40, 35). The sun's circle has
 * radius 14 around the same point, which leaves a gap of 5; the centre is repeated there and has
 * to move along.
 */
const sunRays = Array.from({ length: 8 }, (_, ray) => {
  const [x, y] = [Math.cos((ray * Math.PI) / 4), Math.sin((ray * Math.PI) / 4)];
  return polylineNode([40 + 19 * x, 35 + 19 * y], [40 + 26 * x, 35 + 26 * y]);
});

/**
 * Labels from simpleCount on carry a showWhen for the detailed view; for the others the spread of
 * false adds nothing. The cloud is four curves, each starting where the last one ended, and the
 * last returns to (130, 69), so shifting one joint means editing two curves. The legend step is at
 * least 38, which puts the seventh row at 36 + 6 * 38 = 264, and it grows with the text size so
 * that rows don't run into each other.
 */
export const waterCycle = defineSizedTemplate(
  580,
  300,
  "water-cycle",
  "Water cycle",
  "Earth science",
  "A schematic ocean–land water cycle. The simple view has four processes; the detailed view adds infiltration, groundwater flow and transpiration. Numbers connect the drawing to editable process labels. Worksheet mode blanks that legend. Storage and fluxes are not to scale.",
  [
    choiceParameter("detail", "Detail level", [
      "Simple: four processes",
      "Detailed: seven processes",
    ]),
    lessonPresetParameter,
  ],
  processes.map((process, index) => ({
    ...textLabelDefinition(`process${index}`, process, `Process ${index + 1}`),
    ...(index >= simpleCount && { showWhen: { parameter: "detail", equals: 1 } }),
  })),
  { legendStep: "max(38, 1.4 * textFontSize / scale)" },
  [
    filledStyle(
      polylineNode(
        [20, 170],
        [110, 170],
        [165, 128],
        [205, 90],
        [248, 126],
        [308, 154],
        [308, 235],
        [20, 235],
        [20, 170],
      ),
      0.04,
    ),
    ...[0, 12, 24].map((depth) =>
      cubicNode([
        [20, 178 + depth],
        [44, 167 + depth],
        [80, 189 + depth],
        [110, 176 + depth],
      ]),
    ),
    circleNode([40, 35], 14),
    ...sunRays,
    cubicNode(
      [
        [130, 69],
        [110, 50],
        [125, 30],
        [145, 37],
      ],
      [
        [145, 37],
        [150, 5],
        [194, 7],
        [196, 35],
      ],
      [
        [196, 35],
        [225, 17],
        [245, 62],
        [222, 69],
      ],
      [
        [222, 69],
        [195, 75],
        [155, 74],
        [130, 69],
      ],
    ),
    arrowNode([61, 153], [88, 77]),
    arrowNode([94, 55], [126, 48]),
    arrowNode([219, 79], [228, 115]),
    arrowNode([234, 143], [137, 167]),
    textNode(1, [63, 110]),
    textNode(2, [109, 41]),
    textNode(3, [244, 94]),
    textNode(4, [188, 144]),
    ...nodesWhen(
      "detail",
      arrowNode([264, 155], [264, 218]),
      arrowNode([248, 242], [116, 242]),
      polylineNode([150, 143], [150, 111], [140, 103], [150, 121], [162, 106]),
      arrowNode([151, 98], [157, 77]),
      textNode(5, [281, 191]),
      textNode(6, [183, 263]),
      textNode(7, [137, 91], "", [-12, 0]),
    ),
    ...processes.flatMap((_, index) => {
      // The key and the number come from one index, so a row names the arrow with that number.
      const prompt = worksheetPromptNodes(
        `process${index}`,
        index + 1,
        [334, `36 + ${index} * legendStep`],
        150,
      );
      // This uses the same limit as the label definitions; if the two differed, a row and its
      // editable label would no longer appear together.
      return index < simpleCount ? prompt : nodesWhen("detail", ...prompt);
    }),
  ],
  "school geography earth science hydrology water cycle evaporation condensation rain runoff groundwater transpiration",
);
