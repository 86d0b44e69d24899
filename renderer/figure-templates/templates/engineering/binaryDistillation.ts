/*
 * Draws a two-component distillation column in one of three views picked by kind: the column with
 * its balances, the equilibrium plot, or that plot with a staircase of steps. No number is worked
 * out here; the code builds formula strings whose names are parameters or earlier named values.
 * The chain runs from the feed to the reflux, then to the point where the operating lines meet,
 * then down the staircase and on to the step count. The nodes read those names, so renaming a
 * value means changing each formula that mentions it.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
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
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { calloutNodes, legendNodes, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/** The share of the light component in the liquid to the right, in the vapor upward. */
const compositionPoint = (x: Formula, y: Formula): TemplatePoint => [
  `140 + 240 * ${x}`,
  `265 - 200 * (${y})`,
];

/**
 * Equilibrium curve: a liquid share of 0.5 at volatility 2.5 gives 1.25 / 1.75 = 0.714 in the
 * vapor. The argument is pasted in without parentheses, so pass a single name and not a sum.
 */
const getVapor = (liquid: string) => `volatility * ${liquid} / (1 + (volatility - 1) * ${liquid})`;
/**
 * The same curve solved for the liquid, which lets a step move sideways from a known vapor share
 * without iteration. From 0.9 at volatility 2.5 it gives 0.9 / 1.15 = 0.783. The two formulas must
 * stay exact inverses, or the corners of the staircase leave the drawn curve.
 */
const getLiquid = (vapor: string) => `${vapor} / (volatility - (volatility - 1) * ${vapor})`;

/**
 * Numbering starts at 1 because x0 and y0 hold the starting point on the diagonal at the
 * distillate. The staircase values, the count and the polylines share this list, so its length is
 * the cap on steps.
 */
const steps = Array.from({ length: 12 }, (_, index) => index + 1);

/** A step is made while the one before it hasn't reached the bottoms. The last ends on the diagonal. */
const staircaseValues = Object.fromEntries(
  steps.flatMap((step) => {
    // Each pair goes across to the curve, then down to an operating line: x1 needs y0, and y1
    // needs x1. At or above the feed the rectifying line applies, below it the stripping line.
    // With the defaults x1 = 0.783 gives y1 = 0.832. Below the bottoms the stripping line drops
    // under the diagonal, so max takes over: x9 = 0.073 would give 0.062 and becomes 0.073.
    const [x, before] = [`x${step}`, step - 1];
    return [
      [x, getLiquid(`y${before}`)],
      [
        `y${step}`,
        `${x} >= feed ? (reflux * ${x} + distillate) / (reflux + 1)
          : max(${x}, bottoms + (intersectionY - bottoms) * (${x} - bottoms) / (feed - bottoms))`,
      ],
    ];
  }),
);

/**
 * The 0.5 floor on reflux matters when the feed vapor is richer than the distillate: feed 0.7 at
 * volatility 4 gives 0.903, so a distillate of 0.75 makes the ratio negative. The defaults give
 * 1.6 * 0.867 = 1.387. As the x values fall from step to step, stages adds up true comparisons
 * that come first in the list, and stages >= step shows exactly those steps, 9 with the defaults.
 * D/F and B/F share a denominator and add up to 1.
 */
export const binaryDistillation = defineSizedTemplate(
  760,
  510,
  "binary-distillation",
  "Binary distillation and McCabe-Thiele",
  "Separation engineering",
  "Ideal binary separation with constant relative volatility and saturated-liquid feed (q=1). Rectifying/stripping lines meet at the feed composition; reflux is a chosen multiple of the feed-pinch minimum, bounded below by 0.5. A maximum of twelve equilibrium steps is drawn, stopping after crossing the bottoms specification; the count reports steps shown. Column mode shows normalized component balances. No multicomponent VLE, enthalpy balance, pressure effects or rigorous column simulator.",
  [
    choiceParameter("kind", "View", [
      "Column and material balance",
      "Equilibrium and operating lines",
      "McCabe-Thiele steps",
    ]),
    numberParameter("volatility", "Relative volatility alpha", 1.5, 4, 2.5, 0.1),
    numberParameter("feed", "Feed light-component fraction zF", 0.3, 0.7, 0.5, 0.05),
    numberParameter("distillate", "Distillate fraction xD", 0.75, 0.95, 0.9, 0.05),
    numberParameter("bottoms", "Bottoms fraction xB", 0.05, 0.25, 0.1, 0.05),
    numberParameter("multiple", "Minimum-reflux multiplier", 1.2, 3, 1.6, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("feedLabel", "Feed", "Feed caption"),
      textLabelDefinition("distillateLabel", "Distillate", "Distillate caption"),
      textLabelDefinition("bottomsLabel", "Bottoms", "Bottoms caption"),
      textLabelDefinition("refluxLabel", "Reflux", "Reflux caption"),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      labelDefinition("x", "x", "Liquid composition axis"),
      labelDefinition("y", "y", "Vapor composition axis"),
      textLabelDefinition("equilibrium", "Equilibrium", "Equilibrium legend"),
      textLabelDefinition("operating", "Operating lines", "Operating-line legend"),
    ),
    ...shownFor(
      "kind",
      [0],
      labelDefinition("dRatio", "D/F", "Distillate fraction of feed"),
      labelDefinition("bRatio", "B/F", "Bottoms fraction of feed"),
    ),
    labelDefinition("r", "R", "Actual reflux ratio"),
    ...shownFor("kind", [2], textLabelDefinition("stagesLabel", "Steps shown", "Staircase count")),
  ],
  {
    feedVapor: getVapor("feed"),
    reflux: "max(0.5, multiple * (distillate - feedVapor) / (feedVapor - feed))",
    intersectionY: "(reflux * feed + distillate) / (reflux + 1)",
    x0: "distillate",
    y0: "distillate",
    ...staircaseValues,
    stages: steps.map((step) => `(x${step - 1} > bottoms)`).join(" + "),
  },
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(205, 70, 70, 200),
      ...[0, 1, 2, 3, 4].map((tray) =>
        polylineNode([205, 100 + 32 * tray], [275, 100 + 32 * tray]),
      ),
      arrowNode([100, 175], [205, 175]),
      labelNode("feedLabel", [100, 175], [-12, 4.55], "end", true),
      // The condenser, and what it returns
      polylineNode([240, 70], [240, 40], [360, 40], [360, 80]),
      circleNode([360, 95], 15),
      arrowNode([360, 110], [435, 110]),
      labelNode("distillateLabel", [435, 110], [12, 4.55], "start", true),
      polylineNode([360, 110], [360, 140], [275, 140]),
      arrowNode([310, 140], [275, 140]),
      ...calloutNodes("refluxLabel", [315, 140], [435, 205]),
      // The reboiler
      polylineNode([240, 270], [240, 310], [345, 310]),
      circleNode([360, 310], 15),
      arrowNode([375, 310], [435, 310]),
      polylineNode([360, 295], [360, 245], [275, 245]),
      labelNode("bottomsLabel", [435, 310], [12, 4.55], "start", true),
      readoutNode(
        "[dRatio] = {round((feed - bottoms) / (distillate - bottoms), 3)};  [bRatio] = {round((distillate - feed) / (distillate - bottoms), 3)}",
        [350, 350],
        [0, 30],
      ),
    ),
    ...nodesWhen(
      "kind > 0",
      arrowNode(compositionPoint(0, 0), compositionPoint(1.1, 0)),
      arrowNode(compositionPoint(0, 0), compositionPoint(0, 1.1)),
      auxiliaryPolylineNode(compositionPoint(0, 0), compositionPoint(1, 1)),
      sampleNode("liquid", 0, 1, compositionPoint("liquid", getVapor("liquid"))),
      dashedStyle(
        polylineNode(
          compositionPoint("distillate", "distillate"),
          compositionPoint("feed", "intersectionY"),
          compositionPoint("bottoms", "bottoms"),
        ),
      ),
      auxiliaryPolylineNode(compositionPoint("feed", 0), compositionPoint("feed", "intersectionY")),
      labelNode("x", compositionPoint(0.5, 0), [0, 42]),
      labelNode("y", compositionPoint(0, 1.1), [-12, -3], "end", true),
      ...[0, 0.5, 1].flatMap((share) => [
        tickNode(share, compositionPoint(share, 0), [0, 17]),
        tickNode(share, compositionPoint(0, share), [-12, 4.55], "end"),
      ]),
      ...legendNodes("equilibrium", "solid", [410, 65]),
      ...legendNodes("operating", "dashed", [410, 65], 1),
    ),
    ...nodesWhen(
      "kind == 2",
      ...steps.map((step) =>
        withCondition(
          `stages >= ${step}`,
          polylineNode(
            compositionPoint(`x${step - 1}`, `y${step - 1}`),
            compositionPoint(`x${step}`, `y${step - 1}`),
            compositionPoint(`x${step}`, `y${step}`),
          ),
        ),
      ),
      readoutNode("[stagesLabel] = {stages}", [260, 265], [0, 105]),
    ),
    readoutNode(
      "[r] = {round(reflux, 3)}",
      ["kind ? 260 : 350", "kind ? 265 : 350"],
      [0, "kind ? 82 : 64"],
    ),
  ],
  "chemical engineering binary distillation McCabe Thiele equilibrium operating line reflux column material balance",
);
