/*
 * Draws a reactor feeding a separator, with an optional recycle and purge, or a heat exchanger
 * with two streams. In the first view the layout is a chain from left to right: each vessel's
 * width comes from its label, and the position of everything after it is derived from that width.
 * The exchanger uses fixed coordinates, and its flow choice merely reverses the lower stream and
 * swaps that stream's labels.
 */
import type {} from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
} from "../../kit/nodes.ts";
import { dotNode } from "../../kit/plotNodes.ts";

/**
 * Estimates the width of a name at half a font size per unit of textLength, plus 1.4 font sizes of
 * padding, and never goes below min. A length of 7 gives 4.9 * textFontSize / scale, which beats a
 * minimum of 100 once textFontSize / scale is above 20.4. The label is the bare key, read inside
 * the formula, so edited text resizes its box.
 */
const boxWidth = (label: string, min: number) =>
  `max(${min}, (0.5 * textLength(${label}) + 1.4) * textFontSize / scale)`;

/**
 * At minimum widths the reactor spans 120 to 220, the separator 275 to 395, and the outlet is at
 * 450. The recycle line drops from the separator's middle and rejoins the feed at 80, ahead of the
 * reactor; a second, short arrow shows its direction along the bottom. Any recycle choice but 0
 * draws that loop, and choice 2 adds the purge from the same corner. For counterflow the lower
 * arrow runs from 430 to 30, and the cold inlet label moves to the right with its tail.
 */
export const processFlow = defineSizedTemplate(
  470,
  295,
  "process-engineering",
  "Process flows and heat exchangers",
  "Chemical engineering",
  "Reactor–separator flow with optional recycle/purge, or a two-stream parallel/counterflow heat-exchanger schematic. Arrowheads specify stream directions; a recycle mixer joins fresh feed upstream of the reactor. Equipment and stream labels are editable. No mass/energy balance, process simulation or detailed P&ID symbols.",
  [
    choiceParameter("kind", "Process", ["Reactor and separator", "Heat exchanger"]),
    ...shownFor(
      "kind",
      [0],
      choiceParameter("recycle", "Recycle loop", ["None", "Recycle", "Recycle with purge"], 1),
    ),
    ...shownFor(
      "kind",
      [1],
      choiceParameter("flow", "Stream arrangement", ["Parallel flow", "Counterflow"], 1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("feed", "Feed"),
      textLabelDefinition("reactor", "Reactor"),
      textLabelDefinition("separator", "Separator"),
      textLabelDefinition("product", "Product"),
      textLabelDefinition("recycleLabel", "Recycle"),
      textLabelDefinition("purge", "Purge"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("hotIn", "Hot in"),
      textLabelDefinition("hotOut", "Hot out"),
      textLabelDefinition("coldIn", "Cold in"),
      textLabelDefinition("coldOut", "Cold out"),
      labelDefinition("heat", "Q̇", "Transferred heat"),
    ),
  ],
  {
    // Vessels are as wide as their names need, and what follows them moves on.
    reactorWidth: boxWidth("reactor", 100),
    reactorMid: "120 + reactorWidth / 2",
    reactorRight: "120 + reactorWidth",
    separatorLeft: "reactorRight + 55",
    separatorWidth: boxWidth("separator", 120),
    separatorMid: "separatorLeft + separatorWidth / 2",
    separatorRight: "separatorLeft + separatorWidth",
    outlet: "separatorRight + 55",
  },
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(120, 75, "reactorWidth", 80),
      rectangleNode("separatorLeft", 75, "separatorWidth", 80),
      insideLabelNode("reactor", ["reactorMid", 115]),
      insideLabelNode("separator", ["separatorMid", 115]),
      arrowNode([20, 115], [120, 115]),
      arrowNode(["reactorRight", 115], ["separatorLeft", 115]),
      arrowNode(["separatorRight", 115], ["outlet", 115]),
      labelNode("feed", [55, 75], [0, -12]),
      labelNode("product", ["outlet - 25", 75], [0, -12]),
      ...nodesWhen(
        "recycle",
        polylineNode(["separatorMid", 155], ["separatorMid", 225], [80, 225]),
        arrowNode([80, 225], [80, 115]),
        arrowNode(["separatorMid - 65", 225], ["separatorMid - 95", 225]),
        dotNode([80, 115], 2),
        labelNode("recycleLabel", ["(80 + separatorMid) / 2", 258]),
      ),
      ...nodesWhen(
        "recycle == 2",
        arrowNode(["separatorMid", 225], ["outlet - 25", 225]),
        labelNode("purge", ["outlet - 40", 260]),
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      rectangleNode(120, 65, 230, 140),
      arrowNode([30, 100], [430, 100]),
      arrowNode(["flow ? 430 : 30", 170], ["flow ? 30 : 430", 170]),
      arrowNode([235, 115], [235, 155]),
      labelNode("heat", [235, 135], [18, 4.55], "start", true),
      labelNode("hotIn", [55, 65]),
      labelNode("hotOut", [410, 65]),
      labelNode("coldIn", ["flow ? 410 : 55", 220]),
      labelNode("coldOut", ["flow ? 55 : 410", 220]),
    ),
  ],
  "chemical engineering process flow reactor separator recycle purge heat exchanger counterflow parallel flow",
);
