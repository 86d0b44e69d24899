/*
 * Builds three statistics templates whose curves, points and readouts are computed by formula
 * strings from the user's parameters. Small helpers turn data values into drawing coordinates, and
 * curves, markers and ticks share the same scales so that they stay aligned. Loops over fixed
 * lists generate the names and formulas for repeated observations when the module loads; the
 * numbers come later, when the formulas are evaluated. The quantile plot also needs its data in
 * order, so a sequence of min and max formulas is generated first, and the mean, spread, limits
 * and dots read the resulting names.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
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
  auxiliaryPolylineNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import {
  axisArrowNodes,
  dotNode,
  legendNodes,
  readoutNode,
  tickNode,
} from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTickTextX,
  axisTickTextY,
  axisX,
  axisY,
  defineWideTemplate,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Classifiers, regressions and samples: what data say about their model.

const getLogistic = (x: string) => `1 / (1 + exp(-(${x})))`;

/**
 * Maps the unit square to the plot: (0, 0) goes to (65, 230) and (1, 1) to (415, 65). The
 * arguments are inserted after a multiplication without parentheses, so a sum has to bring its
 * own; numbers, names, products and quotients work as they are.
 */
const ratePoint = (x: Formula, y: Formula): TemplatePoint => [
  `65 + 350 * ${x}`,
  `230 - 165 * ${y}`,
];

/**
 * Scores from -6 to 10 fill the same 350 units as the rate plots, since 16 * 21.875 = 350. The
 * score ticks repeat this calculation with plain numbers, so a change of scale has to be made in
 * both places.
 */
const scoreX = (score: Formula) => `65 + 21.875 * (${score} + 6)`;

/** The density of a class's scores. */
const scoreCurve = (index: string, location: Formula) => ({
  ...sampleNode(index, -6, 10, [scoreX(index), `230 - 600 * ${index}Share * (1 - ${index}Share)`]),
  values: { [`${index}Share`]: getLogistic(`${index} - ${location}`) },
});

/**
 * With d = 2, threshold 1 and prevalence 0.3, FPR is 0.269, recall 0.731 and precision 0.538. The
 * ROC formula multiplies the odds of the false-positive rate by ed, which sends 0.269 to 0.731, so
 * the dot lies on the curve. The precision curve is rearranged to avoid 0 / 0 at zero recall:
 * there it starts at 0.3 / (0.3 + 0.7 / ed) = 0.76, and it falls to the prevalence at recall 1.
 * Each density is share * (1 - share), whose peak of 0.25 at the class location gives a height of
 * 150 units.
 */
const classificationEvaluation = defineSizedTemplate(
  530,
  465,
  "classification-evaluation",
  "Score thresholds, ROC and precision-recall",
  "Classification evaluation",
  "Analytic equal-scale logistic score distributions with negative-class location zero and positive-class location d. A threshold determines exact FPR, recall and precision for the specified prevalence. ROC and precision-recall curves follow the same model, including endpoint limits. Density curves and threshold markers are illustrative model predictions, not empirical ROC estimates or fitted classifiers. No unsupported AUC value is reported.",
  [
    choiceParameter("kind", "View", [
      "Score distributions and threshold",
      "ROC curve",
      "Precision-recall curve",
    ]),
    numberParameter("separation", "Class separation d", 0, 4, 2, 0.2),
    numberParameter("threshold", "Score threshold", -3, 7, 1, 0.2),
    numberParameter("prevalence", "Positive-class prevalence", 0.05, 0.95, 0.3, 0.05),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("negative", "Negative class", "Negative-class caption"),
      textLabelDefinition("positive", "Positive class", "Positive-class caption"),
      textLabelDefinition("score", "Score", "Score axis"),
    ),
    labelDefinition("fpr", "FPR", "False-positive rate"),
    labelDefinition("recall", "Recall", "Recall"),
    textLabelDefinition("precision", "Precision"),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("thresholdLabel", "Threshold", "Threshold caption"),
    ),
  ],
  {
    ed: "exp(separation)",
    falsePositive: getLogistic("-threshold"),
    truePositive: getLogistic("separation - threshold"),
    ppv: "prevalence * truePositive / (prevalence * truePositive + (1 - prevalence) * falsePositive)",
  },
  [
    ...axisArrowNodes([65, 230], 425, 45),
    ...nodesWhen(
      "kind == 0",
      scoreCurve("negative", 0),
      dashedStyle(scoreCurve("positive", "separation")),
      auxiliaryPolylineNode([scoreX("threshold"), 65], [scoreX("threshold"), 230]),
      ...legendNodes("negative", "solid", [65, 30]),
      ...legendNodes("positive", "dashed", [65, 30], -1),
      ...[-4, 0, 4, 8].map((score) => tickNode(score, [65 + 21.875 * (score + 6), 230], [0, 17])),
      labelNode("score", [240, 230], [0, 40]),
      readoutNode("[thresholdLabel] = {threshold}", [240, 230], [0, 114]),
    ),
    ...nodesWhen(
      "kind == 1",
      auxiliaryPolylineNode(ratePoint(0, 0), ratePoint(1, 1)),
      sampleNode("share", 0, 1, ratePoint("share", "ed * share / (1 - share + ed * share)")),
      dotNode(ratePoint("falsePositive", "truePositive")),
      labelNode("fpr", [240, 230], [0, 40]),
      labelNode("recall", [65, 40], [-12, 0], "end", true),
    ),
    ...nodesWhen(
      "kind == 2",
      auxiliaryPolylineNode(ratePoint(0, "prevalence"), ratePoint(1, "prevalence")),
      sampleNode(
        "found",
        0,
        1,
        ratePoint(
          "found",
          "prevalence / (prevalence + (1 - prevalence) / (ed * (1 - found) + found))",
        ),
      ),
      dotNode(ratePoint("truePositive", "ppv")),
      labelNode("recall", [240, 230], [0, 40]),
      labelNode("precision", [65, 40], [-12, 0], "end", true),
    ),
    ...nodesWhen(
      "kind > 0",
      ...[0, 0.5, 1].flatMap((rate) => [
        tickNode(rate, ratePoint(rate, 0), [0, 17]),
        tickNode(rate, ratePoint(0, rate), [-12, 4.55], "end"),
      ]),
    ),
    readoutNode(
      "[fpr] = {round(falsePositive, 3)};  [recall] = {round(truePositive, 3)}",
      [240, 230],
      [0, 67],
    ),
    readoutNode("[precision] = {round(ppv, 3)}", [240, 230], [0, 91]),
  ],
  "statistics machine learning classifier ROC precision recall threshold confusion diagnostic",
);

/**
 * The slope weights, the divisor 10 and the mean x of 3 in the template are worked out for exactly
 * these positions, so they can't be changed here alone.
 */
const observations = [1, 2, 3, 4, 5];
/**
 * Low maps to y = 270 and high to y = 80. The limits are padded by 1 on both sides, so high - low
 * is at least 2 and the division holds even when all responses are equal.
 */
const responseY = (value: Formula) => `270 - 190 * (${value} - low) / (high - low)`;
/**
 * Inside a template string this array turns into comma-separated names, which is how it supplies
 * the arguments of min and max below.
 */
const responses = observations.map((x) => `y${x}`);
const residuals = observations.map((x) => `residual${x}`);

/**
 * Since x has mean 3 and its squared deviations sum to 10, the slope is the sum of (x - 3) * y
 * over 10. The default responses 1, 2, 2, 4, 5 give mean 2.8, slope 1, intercept -0.2 and SSE 0.8.
 * The limits need only fit1 and fit5, because a straight line has its extremes at its ends; here
 * the axis runs from -0.2 to 6. In the residual plot 0 is included in the limits, so the dashed
 * zero line stays inside the axis.
 */
const leastSquares = defineSizedTemplate(
  520,
  510,
  "least-squares",
  "Least-squares fits and residuals",
  "Regression analysis",
  "Ordinary least squares with an intercept for five editable responses at fixed x=1,2,3,4,5. Views show the fit, vertical residuals, or a zero-centered residual plot. The slope, intercept and residual sum of squares are computed from the same data; axes automatically include the observations and fitted endpoints. No confidence bands, causal claim, weighted regression or arbitrary dataset import.",
  [
    choiceParameter("kind", "View", [
      "Data and fitted line",
      "Vertical residuals",
      "Residual plot",
    ]),
    ...[1, 2, 2, 4, 5].map((value, index) =>
      numberParameter(`y${index + 1}`, `Response at x = ${index + 1}`, -5, 10, value, 0.5),
    ),
  ],
  [
    labelDefinition("x", "x", "Predictor axis"),
    ...shownFor("kind", [0, 1], labelDefinition("y", "y", "Response axis")),
    ...shownFor("kind", [2], textLabelDefinition("residual", "Residual", "Residual axis")),
    labelDefinition("slopeLabel", "b", "Slope"),
    labelDefinition("interceptLabel", "a", "Intercept"),
    labelDefinition("error", "SSE", "Residual sum of squares"),
  ],
  {
    mean: "(y1 + y2 + y3 + y4 + y5) / 5",
    slope: "(-2 * y1 - y2 + y4 + 2 * y5) / 10",
    intercept: "mean - 3 * slope",
    ...Object.fromEntries(
      observations.flatMap((x) => [
        [`fit${x}`, `intercept + ${x} * slope`],
        [`residual${x}`, `y${x} - fit${x}`],
      ]),
    ),
    sse: residuals.map((residual) => `${residual}^2`).join(" + "),
    low: `(kind == 2 ? min(0, ${residuals}) : min(fit1, fit5, ${responses})) - 1`,
    high: `(kind == 2 ? max(0, ${residuals}) : max(fit1, fit5, ${responses})) + 1`,
  },
  [
    ...axisArrowNodes([75, 270], 435, 55),
    labelNode("x", [250, 270], [0, 47]),
    ...nodesWhen(
      "kind < 2",
      labelNode("y", [75, 40], [-12, 0], "end", true),
      polylineNode([95, responseY("fit1")], [395, responseY("fit5")]),
    ),
    ...nodesWhen(
      "kind == 2",
      labelNode("residual", [250, 40], [0, -7]),
      dashedStyle(polylineNode([75, responseY(0)], [425, responseY(0)])),
    ),
    ...observations.flatMap((x) => {
      // Gives 95 for x = 1 and 395 for x = 5, the same ends as the fitted line, so the residual
      // segments meet it.
      const place = 20 + 75 * x;
      // The conditional needs its own parentheses: responseY subtracts low right after the
      // inserted text, and without them the subtraction would apply to the last branch alone.
      return [
        dotNode([place, responseY(`(kind == 2 ? residual${x} : y${x})`)]),
        withCondition(
          "kind == 1",
          dashedStyle(polylineNode([place, responseY(`y${x}`)], [place, responseY(`fit${x}`)])),
        ),
        tickNode(x, [place, 270]),
      ];
    }),
    ...[0, 0.5, 1].map((part) =>
      tickNode(
        `round(low + ${part} * (high - low), 2)`,
        [75, 270 - 190 * part],
        [-12, 4.55],
        "end",
      ),
    ),
    readoutNode("[slopeLabel] = {round(slope, 3)}", [250, 270], [0, 72]),
    readoutNode("[interceptLabel] = {round(intercept, 3)}", [250, 270], [0, 94]),
    readoutNode("[error] = {round(sse, 3)}", [250, 270], [0, 116]),
  ],
  "statistics regression ordinary least squares OLS linear fit residual slope intercept SSE calibration",
);

/** Of six observations each, by the number of their kind. */
const samplePresets = [
  [-1.4, -0.65, -0.2, 0.25, 0.7, 1.35],
  [-3, -0.7, -0.15, 0.2, 0.8, 3],
  [0, 0.1, 0.3, 0.7, 1.5, 4],
] as const;

/** Of the six ordered observations: where the normal distribution function is (i − 0.5) / 6. */
const normalQuantiles = [-1.38299413, -0.67448975, -0.21042839, 0.21042839, 0.67448975, 1.38299413];

/**
 * A recipe can't sort, but it can compare neighbours: six rounds of that put six values in order.
 * Gives the values that the rounds compute, and the names of the sorted ones.
 */
function sortNames(names: readonly string[]) {
  // Works on a copy, so the caller's list keeps its order while names are replaced here.
  const sorted = [...names];
  const values: Record<string, string> = {};
  // As many rounds as names are needed, because a value may have to travel from one end to the
  // other and moves at most one place in a round.
  for (let round = 0; round < names.length; round++) {
    // Even rounds compare places 0-1, 2-3 and 4-5, odd rounds 1-2 and 3-4. The pairs of one round
    // don't overlap, and the upper bound keeps place + 1 inside the list.
    for (let place = round % 2; place < names.length - 1; place += 2) {
      const pair = `${sorted[place]}, ${sorted[place + 1]}`;
      // Round and place are one digit each for six names, so the generated names are distinct.
      const [least, greatest] = [`a${round}${place}`, `b${round}${place}`];
      values[least] = `min(${pair})`;
      values[greatest] = `max(${pair})`;
      // Later rounds must compare the results of this one, so the new names take the pair's
      // places, smaller first. If y0 is 3 and y1 is 1, then a00 = 1 stands at place 0 and b00 = 3
      // at place 1.
      sorted.splice(place, 2, least, greatest);
    }
  }
  return { sorted, values };
}

/**
 * Runs once, on names and not on numbers, so the same 30 formulas order any sample. The y names
 * must match the ones the template defines among its values.
 */
const { sorted: sortedNames, values: sortingValues } = sortNames(
  normalQuantiles.map((_, index) => `y${index}`),
);
const [smallest, greatest] = [sortedNames[0], sortedNames.at(-1)];

/**
 * The range of 1.6 leaves room around the outermost quantiles, ±1.383, and the reference line,
 * which ends at ±1.5. The tick positions in the template assume the same range: 106.25 units per
 * quantile around x = 255.
 */
const quantilePoint = (quantile: Formula, value: Formula): TemplatePoint => [
  axisX(quantile, -1.6, 1.6),
  axisY(value, "low", "high"),
];

/**
 * The limits cover both the data and the reference line. In the heavy-tail preset the mean is
 * 0.025 and the SD 1.959, so the line's side gives -3.109, below the smallest value of -3, and low
 * becomes -3.409. The extra 0.3 at both ends keeps the range at 0.6 when all observations are
 * equal and the SD is 0, so no scale divides by zero. Dots pair the quantiles with the sorted
 * names by index; both lists have six entries, so the fallback of 0 isn't reached.
 */
const normalQuantilePlots = defineWideTemplate(
  "normal-quantile-plots",
  "Normal quantile plots",
  "Distribution diagnostics",
  "Six ordered observations are paired with standard-normal quantiles at (i-0.5)/6. The dashed reference is sample mean plus sample standard deviation times z; it is not a fitted regression or a normality test. Presets show normal-like, heavy-tail and right-skew patterns; custom observations are sorted. Constant samples remain valid horizontal plots. No p-values or large-data import.",
  [
    choiceParameter("kind", "Sample", [
      "Normal-like example",
      "Heavy-tail example",
      "Right-skew example",
      "Six custom observations",
    ]),
    ...shownFor(
      "kind",
      [3],
      ...[-1.4, -0.65, -0.2, 0.25, 0.7, 1.35].map((value, index) =>
        numberParameter(`obs${index}`, `Observation ${index + 1}`, -5, 5, value, 0.1),
      ),
    ),
  ],
  [
    textLabelDefinition("quantile", "Normal quantile z", "Theoretical quantile"),
    textLabelDefinition("observed", "Observed value"),
    textLabelDefinition("mean", "Mean", "Sample mean"),
    textLabelDefinition("sd", "Sample SD", "Sample standard deviation"),
  ],
  {
    ...Object.fromEntries(
      normalQuantiles.map((_, index) => {
        // Takes one observation from each preset, relying on the presets being listed in the order
        // of the choices.
        const [normal, heavy, skewed] = samplePresets.map((sample) => sample[index]);
        const preset = `kind == 0 ? ${normal} : kind == 1 ? ${heavy} : kind == 2 ? ${skewed}`;
        // Supplies the last branch, which the preset text leaves open. For index 0 the whole
        // formula is kind == 0 ? -1.4 : kind == 1 ? -3 : kind == 2 ? 0 : obs0.
        return [`y${index}`, `${preset} : obs${index}`];
      }),
    ),
    ...sortingValues,
    mean: `(${sortedNames.join(" + ")}) / 6`,
    sd: `sqrt((${sortedNames.map((name) => `(${name} - mean)^2`).join(" + ")}) / 5)`,
    low: `min(${smallest}, mean - 1.6 * sd) - 0.3`,
    high: `max(${greatest}, mean + 1.6 * sd) + 0.3`,
  },
  [
    ...axisFrameNodes("quantile", "observed"),
    dashedStyle(
      polylineNode(quantilePoint(-1.5, "mean - 1.5 * sd"), quantilePoint(1.5, "mean + 1.5 * sd")),
    ),
    ...normalQuantiles.map((quantile, index) =>
      dotNode(quantilePoint(quantile, sortedNames[index] ?? 0), 3.5),
    ),
    ...[-1, 0, 1].map((quantile) => axisTickTextX(quantile, 255 + 106.25 * quantile)),
    axisTickTextY("low", 270),
    axisTickTextY("high", 80),
    valueReadoutRow("mean", "mean"),
    valueReadoutRow("sd", "sd", 1),
  ],
  "normal Q Q quantile diagnostic heavy tail skew sample distribution",
);

/**
 * The rest of the program gets these templates through this list alone, as the constants
 * themselves aren't exported.
 */
export const dataAnalysis: readonly DrawingTemplate[] = [
  classificationEvaluation,
  leastSquares,
  normalQuantilePlots,
];
