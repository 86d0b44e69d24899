import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, tickNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTicksY,
  axisTickTextY,
  axisX,
  axisY,
  columnX,
  dashedLevelNode,
  defineWideTemplate,
  labelReadoutRow,
  namedCircleNodes,
  textLabelValues,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Studies: how they are set up, compared and watched over time.

const studies = [0, 1, 2];
/** Pairs of them in a comparison, single ones in a series */
const measurements = [0, 1, 2, 3, 4, 5];

const sumOf = (terms: readonly string[]) => terms.join(" + ");

const effectX = (effect: string) => axisX(effect, "effectLow", "effectHigh");

/** Shows a number of the effects' range on its axis. */
const effectTickNode = (effect: string) =>
  tickNode(`round(${effect}, 2)`, [effectX(effect), "bottom"], [0, 20]);

const differenceY = (difference: string) => axisY(difference, "low", "high");

const studyComparisons = defineSizedTemplate(
  540,
  650,
  "study-comparisons",
  "Forest estimates and agreement plots",
  "Research methods",
  "Three estimates with normal 95% intervals, six fixed-mean paired differences with bias and descriptive limits mean±1.96 sample SD, or fixed-effect inverse-variance pooling of the estimates. Agreement means are illustrative fixed x=1..6; pooled uncertainty assumes independent estimates and known SEs. No random-effects meta-analysis, clinical equivalence judgment or inference from real study data.",
  [
    choiceParameter("kind", "Construction", [
      "Forest estimates",
      "Mean-difference agreement",
      "Fixed-effect pooled estimate",
    ]),
    ...shownFor(
      "kind",
      [0, 2],
      ...[0.2, 0.6, -0.1].map((value, index) =>
        numberParameter(`effect${index}`, `Estimate ${index + 1}`, -2, 2, value, 0.1),
      ),
      ...[0.2, 0.3, 0.25].map((value, index) =>
        numberParameter(`error${index}`, `Standard error ${index + 1}`, 0.1, 1, value, 0.05),
      ),
    ),
    ...shownFor(
      "kind",
      [1],
      ...[0.1, -0.2, 0.3, -0.1, 0.2, 0].map((value, index) =>
        numberParameter(`difference${index}`, `Paired difference ${index + 1}`, -2, 2, value, 0.1),
      ),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 2],
      textLabelDefinition("study0", "Study 1"),
      textLabelDefinition("study1", "Study 2"),
      textLabelDefinition("study2", "Study 3"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("pooled", "Pooled")),
    ...shownFor("kind", [0, 2], textLabelDefinition("effect", "Effect (difference scale)")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("mean", "Pair mean"),
      textLabelDefinition("difference", "Difference"),
      textLabelDefinition("bias", "Bias"),
      textLabelDefinition("spread", "Limit half-width"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("interval", "95% interval half-width")),
    ...shownFor("kind", [0], textLabelDefinition("legend", "Points and normal 95% intervals")),
  ],
  {
    ...textLabelValues,
    row: "max(80, 3.5 * textFontSize / scale)",
    bottom: "95 + (kind == 2 ? 4 : 3) * row",
    weight: sumOf(studies.map((study) => `1 / error${study}^2`)),
    pooled: `(${sumOf(studies.map((study) => `effect${study} / error${study}^2`))}) / weight`,
    half: "1.96 / sqrt(weight)",
    effectLow: `min(0, pooled - half, ${studies.map((study) => `effect${study} - 1.96 * error${study}`)}) - 0.2`,
    effectHigh: `max(0, pooled + half, ${studies.map((study) => `effect${study} + 1.96 * error${study}`)}) + 0.2`,
    bias: `(${sumOf(measurements.map((pair) => `difference${pair}`))}) / 6`,
    sd: `sqrt((${sumOf(measurements.map((pair) => `(difference${pair} - bias)^2`))}) / 5)`,
    low: `min(bias - 1.96 * sd, ${measurements.map((pair) => `difference${pair}`)}) - 0.2`,
    high: `max(bias + 1.96 * sd, ${measurements.map((pair) => `difference${pair}`)}) + 0.2`,
  },
  [
    ...nodesWhen(
      "kind != 1",
      ...studies.flatMap((study) => {
        const [effect, y] = [`effect${study}`, `95 + ${study} * row`];
        return [
          polylineNode(
            [effectX(`${effect} - 1.96 * error${study}`), y],
            [effectX(`${effect} + 1.96 * error${study}`), y],
          ),
          dotNode([effectX(effect), y], 4),
          labelNode(`study${study}`, [85, y], [-22, 4], "end"),
        ];
      }),
      dashedStyle(polylineNode([effectX("0"), 55], [effectX("0"), "bottom"])),
      arrowNode([85, "bottom"], [440, "bottom"]),
      effectTickNode("0"),
      // An end that is too close to the 0 goes without its number.
      ...["effectLow", "effectHigh"].map((end) =>
        withCondition(`340 * abs(${end}) / (effectHigh - effectLow) > 2 * em`, effectTickNode(end)),
      ),
      labelNode("effect", [255, "bottom"], [0, 45]),
    ),
    withCondition("kind == 0", labelNode("legend", [255, "bottom"], [0, 72])),
    ...nodesWhen(
      "kind == 2",
      filledStyle(
        polylineNode(
          [effectX("pooled - half"), "95 + 3 * row"],
          [effectX("pooled"), "85 + 3 * row"],
          [effectX("pooled + half"), "95 + 3 * row"],
          [effectX("pooled"), "105 + 3 * row"],
          [effectX("pooled - half"), "95 + 3 * row"],
        ),
        0.3,
      ),
      labelNode("pooled", [85, "95 + 3 * row"], [-22, 4], "end"),
      valueReadoutRow("pooled", "pooled", 1, "", [255, "bottom"]),
      valueReadoutRow("interval", "half", 2, "", [255, "bottom"]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("mean", "difference"),
      ...measurements.map((pair) =>
        dotNode([axisX(pair + 1, 0, 7), differenceY(`difference${pair}`)], 3.5),
      ),
      ...[-1, 0, 1].map((side) => dashedLevelNode(differenceY(`bias + ${1.96 * side} * sd`))),
      ...axisTicksX([1, 3, 6], 0, 7),
      axisTickTextY("bias", differenceY("bias")),
      valueReadoutRow("bias", "bias"),
      valueReadoutRow("spread", "1.96 * sd", 1),
    ),
  ],
  "forest plot fixed effect meta analysis Bland Altman agreement paired differences confidence interval",
);

const observationPoint = (index: number): TemplatePoint => [
  axisX(index + 1, 0, 7),
  axisY(`z${index}`, "low", "high"),
];

const lags = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

const timeSeriesDiagnostics = defineWideTemplate(
  "time-series-diagnostics",
  "Run sequences, autocorrelation and control charts",
  "Statistical diagnostics",
  "Six editable observations form a run-sequence plot or standardized individual values against known center and sigma with ±3 reference limits. These are not estimated control limits or a process-capability claim. The separate AR(1) panel shows theoretical rho(k)=rho^k for |rho|<1, not sample autocorrelations or confidence bands. No forecasting, AR fitting or automatic alarm decisions.",
  [
    choiceParameter("kind", "Construction", [
      "Run sequence",
      "Theoretical AR(1) autocorrelation",
      "Known-sigma reference chart",
    ]),
    ...shownFor(
      "kind",
      [0, 2],
      ...[0, 0.7, -0.4, 0.9, 0.1, -0.5].map((value, index) =>
        numberParameter(`observation${index}`, `Observation ${index + 1}`, -5, 5, value, 0.1),
      ),
    ),
    ...shownFor("kind", [1], numberParameter("rho", "AR(1) correlation ρ", -0.8, 0.8, 0.5, 0.1)),
    ...shownFor(
      "kind",
      [2],
      numberParameter("center", "Known process center", -1, 1, 0, 0.25),
      numberParameter("sigma", "Known process σ", 0.5, 2, 1, 0.25),
    ),
  ],
  [
    ...shownFor("kind", [0, 2], textLabelDefinition("index", "Observation index")),
    ...shownFor("kind", [0], textLabelDefinition("value", "Value")),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("lag", "Lag k"),
      labelDefinition("correlation", "ρ(k)"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("standardized", "(y − μ) / σ"),
      textLabelDefinition("legend", "Dashed: known center and ±3σ"),
    ),
  ],
  {
    r0: 1,
    ...Object.fromEntries(lags.slice(1).map((lag) => [`r${lag}`, `rho * r${lag - 1}`])),
    ...Object.fromEntries(
      measurements.map((index) => [
        `z${index}`,
        `kind == 0 ? observation${index} : (observation${index} - center) / sigma`,
      ]),
    ),
    low: "min(-4, z0, z1, z2, z3, z4, z5)",
    high: "max(4, z0, z1, z2, z3, z4, z5)",
  },
  [
    ...nodesWhen(
      "kind != 1",
      polylineNode(...measurements.map(observationPoint)),
      ...measurements.map((index) => dotNode(observationPoint(index))),
      axisTickTextY("low", 270),
      axisTickTextY("high", 80),
      ...axisTicksX([1, 3, 6], 0, 7),
    ),
    ...nodesWhen("kind == 0", ...axisFrameNodes("index", "value")),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("index", "standardized"),
      ...[-3, 0, 3].map((limit) => dashedLevelNode(axisY(limit, "low", "high"))),
      labelReadoutRow("legend"),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("lag", "correlation"),
      polylineNode([85, 175], [425, 175]),
      ...lags.flatMap((lag) => {
        const top: TemplatePoint = [85 + 34 * lag, axisY(`r${lag}`, -1, 1)];
        return [polylineNode([85 + 34 * lag, 175], top), dotNode(top, 2.5)];
      }),
      ...axisTicksX([0, 5, 10], 0, 10),
      ...axisTicksY([-1, 0, 1], -1, 1),
    ),
  ],
  "time series run sequence ACF autocorrelation AR1 Shewhart control chart known sigma",
);

const unitNodes = (treatment: string, column: number): readonly TemplateNode[] => [
  circleNode([columnX(column), "y"], "radius"),
  labelInstanceNode(treatment, [columnX(column), "y"], column < 2 ? "2 * t" : "2 * t + 1"),
];

const experimentalDesigns = defineWideTemplate(
  "experimental-designs",
  "Randomized, paired and blocked designs",
  "Experimental design",
  "Two-treatment allocation schematics: completely randomized allocation from a common pool, one A and one B randomized within each matched pair, or balanced A/B assignments within each block. A/B are editable treatment labels. Fixed balanced arrangements illustrate structure and are not freshly randomized assignments, an outcome analysis, sample-size calculation or clinical protocol.",
  [
    choiceParameter("kind", "Construction", [
      "Completely randomized allocation",
      "Matched-pair allocation",
      "Randomized block allocation",
    ]),
    ...shownFor("kind", [1, 2], numberParameter("count", "Pairs / blocks", 2, 4, 3, 1)),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("pool", "Units")),
    labelDefinition("a", "A"),
    labelDefinition("b", "B"),
    ...shownFor("kind", [0], textLabelDefinition("random", "Random allocation")),
    ...shownFor("kind", [1], textLabelDefinition("pair", "Pair ", "Pair prefix")),
    ...shownFor("kind", [2], textLabelDefinition("block", "Block ", "Block prefix")),
    ...shownFor("kind", [1], textLabelDefinition("pairs", "Randomize A/B within each pair")),
    ...shownFor("kind", [2], textLabelDefinition("blocks", "Randomize A/B within each block")),
    textLabelDefinition("fixed", "Illustrative allocation"),
  ],
  {
    ...textLabelValues,
    col: "max(125, 7 * fontSize / scale)",
    row: "max(150, 7 * fontSize / scale)",
    radius: "max(30, 2 * em)",
    // From the first unit of a group to the last
    groupWidth: "(kind == 1 ? 1 : 3) * col",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...namedCircleNodes("pool", [100, 180]),
      ...namedCircleNodes("a", [420, 70]),
      ...namedCircleNodes("b", [420, 290]),
      arrowNode(["105 + radius", 180], ["415 - radius", 70]),
      arrowNode(["105 + radius", 180], ["415 - radius", 290]),
      labelNode("random", [255, -20], [0, -25]),
      labelNode("fixed", [255, "290 + radius"], [0, 50]),
    ),
    ...nodesWhen(
      "kind > 0",
      repeatNode(
        "t",
        0,
        "count",
        [
          ...["pair", "block"].map((label, index) =>
            withCondition(`kind == ${index + 1}`, {
              ...labelNode(label, [0, "y"], [-25, 4], "end"),
              instance: "t",
              suffix: "t + 1",
            }),
          ),
          ...unitNodes("a", 0),
          ...unitNodes("b", 1),
          ...nodesWhen("kind == 2", ...unitNodes("b", 2), ...unitNodes("a", 3)),
          dashedStyle(
            rectangleNode(
              "90 - radius",
              "y - radius - 20",
              "groupWidth + 2 * radius + 20",
              "2 * radius + 40",
            ),
          ),
        ],
        { y: "100 + t * row" },
      ),
      labelNode("fixed", ["100 + groupWidth / 2", "100 + (count - 1) * row + radius"], [0, 60]),
    ),
    withCondition("kind == 1", labelNode("pairs", ["100 + groupWidth / 2", 0], [0, -25])),
    withCondition("kind == 2", labelNode("blocks", ["100 + groupWidth / 2", 0], [0, -25])),
  ],
  "experimental design randomized allocation matched pairs blocking controlled comparison treatment research",
);

export const researchMethods: readonly DrawingTemplate[] = [
  studyComparisons,
  timeSeriesDiagnostics,
  experimentalDesigns,
];
