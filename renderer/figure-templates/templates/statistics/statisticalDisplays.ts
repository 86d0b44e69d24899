import type { NamedValues } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
} from "../../kit/nodes.ts";

const frequencies = [2, 4, 5, 3, 1, 2];
const observations = [1, 3, 5, 7, 9];

/** Sorts five values, wherever they begin: each step puts the lesser of two places first. */
const sortingSteps = [
  [0, 1],
  [3, 4],
  [2, 4],
  [2, 3],
  [1, 4],
  [0, 3],
  [0, 2],
  [1, 3],
  [1, 2],
] as const;

function sortObservations(): NamedValues {
  const values: Record<string, string> = {};
  const places = observations.map((_, index) => `d${index + 1}`);
  sortingSteps.forEach(([first, second], step) => {
    const pair = `(${places[first]}, ${places[second]})`;
    values[`lo${step}`] = `min${pair}`;
    values[`hi${step}`] = `max${pair}`;
    [places[first], places[second]] = [`lo${step}`, `hi${step}`];
  });
  const [minimum = "", second, median = "", fourth, maximum = ""] = places;
  return {
    ...values,
    minimum,
    q1: `(${minimum} + ${second}) / 2`,
    median,
    q3: `(${fourth} + ${maximum}) / 2`,
    maximum,
  };
}

const boxPlotX = (value: Formula) => `35 + 24 * ${value}`;

export const statisticalDisplays = defineTemplate(
  "statistical-displays",
  "Dot plots, histograms and box plots",
  "Statistics",
  "Dot plots use frequencies at values 1–6. Histograms use six unit-width bins [0,1), …, [5,6]. Box plots use five editable observations; quartiles are medians of the two halves excluding the overall median, with min/max whiskers.",
  [
    choiceParameter("kind", "Display", ["Dot plot", "Histogram", "Box plot"]),
    ...shownFor(
      "kind",
      [0, 1],
      ...frequencies.map((frequency, index) =>
        numberParameter(`f${index}`, `Frequency ${index + 1}`, 0, 8, frequency, 1),
      ),
    ),
    ...shownFor(
      "kind",
      [2],
      ...observations.map((observation, index) =>
        numberParameter(`d${index + 1}`, `Observation ${index + 1}`, 0, 10, observation),
      ),
    ),
  ],
  [
    textLabelDefinition("x", "Value", "Horizontal axis"),
    textLabelDefinition("y", "Frequency", "Vertical axis"),
  ],
  sortObservations(),
  [
    arrowNode([35, 170], [285, 170]),
    labelNode("x", [160, 207]),
    ...nodesWhen(
      "kind == 0",
      ...frequencies.flatMap((_, index) => [
        repeatNode(`dot${index}`, 0, `f${index}`, [
          circleNode([55 + 42 * index, `156 - 14 * dot${index}`], 3),
        ]),
        textNode(index + 1, [55 + 42 * index, 190]),
      ]),
    ),
    ...nodesWhen(
      "kind == 1",
      arrowNode([35, 170], [35, 35]),
      labelNode("y", [35, 25]),
      ...frequencies.map((_, index) =>
        filledStyle(
          rectangleNode(35 + 40 * index, `170 - 15 * f${index}`, 40, `15 * f${index}`),
          0.15,
        ),
      ),
      ...[0, 1, 2, 3, 4, 5, 6].map((edge) => textNode(edge, [35 + 40 * edge, 190])),
      ...[2, 4, 6, 8].map((frequency) =>
        textNode(frequency, [35, 170 - 15 * frequency], "", [-12, 4.55]),
      ),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode([boxPlotX("minimum"), 103], [boxPlotX("maximum"), 103]),
      filledStyle(rectangleNode(boxPlotX("q1"), 83, "24 * (q3 - q1)", 40), 0.12),
      ...["minimum", "maximum"].map((end) =>
        polylineNode([boxPlotX(end), 91], [boxPlotX(end), 115]),
      ),
      polylineNode([boxPlotX("median"), 83], [boxPlotX("median"), 123]),
      ...[0, 2, 4, 6, 8, 10].flatMap((value) => [
        polylineNode([boxPlotX(value), 167], [boxPlotX(value), 173]),
        textNode(value, [boxPlotX(value), 190]),
      ]),
    ),
  ],
  "data frequency statistics dot plot histogram box whisker quartile median distribution",
);
