/*
 * Defines a template of gas processes and cycles drawn as pressure against volume. Parameters,
 * derived formulas and nodes are tied together by names inside formula strings, so renaming a
 * parameter means changing every string that uses it. The state helper turns volume and pressure
 * into figure coordinates, and the curves, arrows and shading that depend on the ratio go through
 * it or repeat its scale. The chosen kind decides which one of five node groups appears over the
 * shared axes.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";

/** Volumes run from 1 to the ratio. */
const stateAt = (volume: Formula, pressure: Formula): TemplatePoint => [
  `65 + 180 * (${volume} - 1) / (ratio - 1)`,
  `180 - ${pressure}`,
];

// On an isotherm pressure times volume stays the same.
const [hot, cold] = [120, 60];
/**
 * Samples the curve as v runs from 1 to the ratio. For 120 and ratio 2 it goes from y 60 at the
 * left to y 120 at the right. The shaded variant passes 180 as baseline, the height of the volume
 * axis.
 */
const isotherm = (constant: number, baseline?: number) =>
  sampleNode("v", 1, "ratio", stateAt("v", `${constant} / v`), baseline);

/**
 * Yields 33 points from volume 1 to the ratio, as an outline needs explicit corners instead of a
 * sampled curve. The ratio stays in the text, so the points follow the parameter.
 */
const stirlingSide = (constant: number) =>
  Array.from({ length: 33 }, (_, step): TemplatePoint => {
    // Thirty-seconds are exact in binary, so the numbers pasted into the formulas carry no
    // rounding tail. At share 0.5 and ratio 2 the volume is 1.5, which puts the hot side at y 100.
    const share = step / 32;
    return [65 + 180 * share, `180 - ${constant} / (1 + ${share} * (ratio - 1))`];
  });
/**
 * The hot side runs rightward and the cold one back leftward. Without the reversal the outline
 * would cross itself. The template repeats the first point to close it.
 */
const stirlingOutline = [...stirlingSide(hot), ...stirlingSide(cold).toReversed()];

/**
 * The arrows run between left and right, 0.05 to either side of the middle volume, and reverse
 * swaps these two, so one formula pair turns every arrow that uses them. With ratio 2 they are
 * 1.45 and 1.55. The ratio starts at 1.3, which keeps ratio - 1 away from zero. The Stirling work
 * label uses 90, the mean of 120 and 60, to stand midway between the isotherms.
 */
export const pressureVolumeDiagrams = defineTemplate(
  "thermodynamic-diagrams",
  "Pressure–volume processes and cycles",
  "Physics",
  "Relative pressure–volume diagrams: isobaric, isochoric, ideal-gas isothermal, rectangular cycle or Stirling cycle. Shading is work by the gas (the enclosed area for a cycle). Isotherms obey pV = constant; axes are relative, without claimed material data.",
  [
    choiceParameter(
      "kind",
      "Process",
      ["Isobaric", "Isochoric", "Isothermal", "Rectangular cycle", "Stirling cycle"],
      4,
    ),
    numberParameter("ratio", "Volume ratio", 1.3, 3, 2),
    choiceParameter("reverse", "Direction", [
      "Expansion / clockwise",
      "Compression / counterclockwise",
    ]),
    choiceParameter("shade", "Work shading", ["Hidden", "Shown"], 1),
  ],
  [
    labelDefinition("pressure", "p", "Pressure axis"),
    labelDefinition("volume", "V", "Volume axis"),
    labelDefinition("work", "W", "Work annotation"),
  ],
  {
    mid: "(1 + ratio) / 2",
    left: "reverse ? mid + 0.05 : mid - 0.05",
    right: "reverse ? mid - 0.05 : mid + 0.05",
  },
  [
    arrowNode([35, 180], [290, 180]),
    arrowNode([35, 180], [35, 25]),
    labelNode("pressure", [35, 25], [-12, 0]),
    labelNode("volume", [290, 180], [0, 18]),
    ...nodesWhen(
      "kind == 0",
      polylineNode([65, 80], [245, 80]),
      withCondition("shade", filledStyle(rectangleNode(65, 80, 180, 100), 0.12)),
      arrowNode(stateAt("left", 100), stateAt("right", 100)),
      withCondition("shade", labelNode("work", [155, 145], [0, 0], "middle", true)),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([155, 60], [155, 150]),
      arrowNode([155, "reverse ? 96 : 114"], [155, "reverse ? 114 : 96"]),
    ),
    ...nodesWhen(
      "kind == 2",
      isotherm(hot),
      withCondition("shade", filledStyle(isotherm(hot, 180), 0.12)),
      arrowNode(stateAt("left", `${hot} / left`), stateAt("right", `${hot} / right`)),
    ),
    ...nodesWhen(
      "kind == 3",
      rectangleNode(65, 60, 180, 90),
      withCondition("shade", filledStyle(rectangleNode(65, 60, 180, 90), 0.12)),
      arrowNode(stateAt("left", 120), stateAt("right", 120)),
      arrowNode(stateAt("right", 30), stateAt("left", 30)),
      withCondition("shade", labelNode("work", [155, 106], [0, 0], "middle", true)),
    ),
    ...nodesWhen(
      "kind == 4",
      isotherm(hot),
      isotherm(cold),
      polylineNode(stateAt(1, hot), stateAt(1, cold)),
      polylineNode(stateAt("ratio", `${hot} / ratio`), stateAt("ratio", `${cold} / ratio`)),
      withCondition(
        "shade",
        filledStyle(polylineNode(...stirlingOutline, ...stirlingOutline.slice(0, 1)), 0.12),
      ),
      arrowNode(stateAt("left", `${hot} / left`), stateAt("right", `${hot} / right`)),
      arrowNode(stateAt("right", `${cold} / right`), stateAt("left", `${cold} / left`)),
      withCondition("shade", labelNode("work", [155, "180 - 90 / mid"], [0, 4.55], "middle", true)),
    ),
  ],
  "thermodynamics pressure volume isothermal isobaric isochoric Stirling engine work cycle",
);
