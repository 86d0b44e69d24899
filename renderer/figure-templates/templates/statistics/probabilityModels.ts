import type { Expression, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  answerBlankNode,
  labelInstanceNode,
  lessonPresetParameter,
  onlyInWorkedExample,
  textNode,
} from "../../kit/lessonPreset.ts";
import {
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
} from "../../kit/nodes.ts";

type Place = readonly [x: number, y: number];

// Branches end before the letter of their outcome and go on behind it.

/** The probability stands above a branch that rises, and below one that falls. */
function branchNodes(
  from: Place,
  to: Place,
  outcome: "a" | "b",
  instance: number,
  probability: Expression,
) {
  const end: Place = [to[0] - 12, to[1]];
  const [x, y] = [(from[0] + end[0]) / 2, (from[1] + end[1]) / 2];
  const rise = from[1] - to[1];
  const room = 7 + Math.abs(rise) / 6;
  // Below, the top of the digits is as far away, whatever their size.
  const at: TemplatePoint = [x, rise > 0 ? y - room : y + room];
  const offset: TemplatePoint = [0, rise > 0 ? 0 : 9.1];
  return [
    polylineNode(from, end),
    labelInstanceNode(outcome, to, instance, [0, 4.55]),
    onlyInWorkedExample(textNode(probability, at, "", offset)),
  ];
}

const firstDraws = [
  { outcome: "a", count: "aCount", y: 80 },
  { outcome: "b", count: "bCount", y: 186 },
] as const;

const treeNodes = firstDraws.flatMap((first, index) => [
  ...branchNodes(
    [30, 133],
    [142, first.y],
    first.outcome,
    index,
    `round(${first.count} / total, 3)`,
  ),
  ...firstDraws.flatMap((second, place) => {
    const y = first.y + (place === 0 ? -28 : 28);
    const left = second === first ? `(${second.count} - replacement)` : second.count;
    const probability = `${left} / (total - replacement)`;
    const joint = `round(${first.count} / total * ${probability}, 3)`;
    return [
      ...branchNodes(
        [154, first.y],
        [284, y],
        second.outcome,
        10 + 2 * index + place,
        `round(${probability}, 3)`,
      ),
      onlyInWorkedExample(textNode(joint, [354, y], "", [0, 4.55])),
      answerBlankNode([354, y + 6], 50),
    ];
  }),
]);

export const probabilityModels = defineSizedTemplate(
  400,
  270,
  "probability-models",
  "Probability trees and grids",
  "Statistics",
  "Two draws from an A/B collection, with or without replacement, or an equally likely 1…n × 1…n sample-space grid. Grid cells show sums. Branch and joint probabilities are calculated and rounded to three decimals; worksheet mode hides probabilities/cell answers while retaining given counts and headers.",
  [
    choiceParameter("kind", "Representation", ["Two-draw probability tree", "Sample-space grid"]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("aCount", "Initial A objects", 1, 9, 3, 1),
      numberParameter("bCount", "Initial B objects", 1, 9, 2, 1),
      choiceParameter("replacement", "Sampling", ["With replacement", "Without replacement"]),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("outcomes", "Outcomes on each device (1…n)", 2, 6, 6, 1),
      choiceParameter(
        "event",
        "Highlighted event",
        ["None", "Matching outcomes", "Sum at least k", "Sum equals k"],
        3,
      ),
      numberParameter("threshold", "k", 2, 12, 7, 1),
    ),
    lessonPresetParameter,
  ],
  [
    labelDefinition("a", "A", "Outcome A"),
    labelDefinition("b", "B", "Outcome B"),
    textLabelDefinition("joint", "Joint P", "Joint probability heading"),
    labelDefinition("probability", "P(event)", "Event probability"),
    labelDefinition("equals", "=", "Equality sign"),
  ],
  {
    total: "aCount + bCount",
    gridLeft: 90,
    gridTop: 40,
    n: "outcomes",
    size: "170 / n",
    t: "threshold - 1",
    // Of the n² cells, those with a sum up to t, and those with a sum of k
    below:
      "t < 2 ? 0 : t >= 2 * n ? n^2 : t < n + 1 ? t * (t - 1) / 2 : n^2 - (2 * n - t) * (2 * n - t + 1) / 2",
    matching: "max(0, min(threshold - 1, 2 * n + 1 - threshold, n))",
    selected: "event == 0 ? 0 : event == 1 ? n : event == 2 ? n^2 - below : matching",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...treeNodes,
      labelInstanceNode("a", [30, 21], 100, [0, 0]),
      textNode("aCount", [62, 21]),
      labelInstanceNode("b", [111, 21], 100, [0, 0]),
      textNode("bCount", [144, 21]),
      labelNode("joint", [354, 18]),
      filledStyle(circleNode([30, 133], 2.5)),
    ),
    ...nodesWhen(
      "kind",
      repeatNode("row", 1, "n + 1", [
        textNode("row", ["gridLeft - 18", "gridTop + (row - 0.5) * size + 5"]),
        textNode("row", ["gridLeft + (row - 0.5) * size", "gridTop - 10"]),
        repeatNode(
          "column",
          1,
          "n + 1",
          [
            filledStyle(
              rectangleNode(
                "gridLeft + (column - 1) * size",
                "gridTop + (row - 1) * size",
                "size",
                "size",
              ),
              "isSelected ? 0.22 : 0",
            ),
            onlyInWorkedExample(
              textNode("row + column", [
                "gridLeft + (column - 0.5) * size",
                "gridTop + (row - 0.5) * size + 5",
              ]),
            ),
          ],
          {
            isSelected:
              "event == 1 && row == column || event == 2 && row + column >= threshold || event == 3 && row + column == threshold",
          },
        ),
      ]),
      labelNode("probability", [133, 245], [0, 0], "end"),
      labelNode("equals", [158, 245]),
      onlyInWorkedExample(textNode("round(selected / n^2, 3)", [205, 245])),
      answerBlankNode([210, 247], 58),
    ),
  ],
  "school probability statistics tree replacement conditional joint sample space dice spinner grid outcomes events",
);
