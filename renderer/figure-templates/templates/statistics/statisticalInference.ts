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
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  filledStyle,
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
  labelReadoutRow,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

/** In the views with several intervals the middle of the axis is at 230. */
const estimateX = (estimate: Formula): Formula => `230 + unit * (${estimate} - axisCenter)`;

/** From one margin below the estimate to one above, in its row. */
const intervalNodes = (estimate: Formula, row: number, dotOpacity: Formula = 1) => {
  const y = `70 + ${row} * row`;
  const [low, high] = [estimateX(`(${estimate} - margin)`), estimateX(`(${estimate} + margin)`)];
  return [
    polylineNode([low, y], [high, y]),
    ...[low, high].map((x) => polylineNode([x, `${y} - 5`], [x, `${y} + 5`])),
    filledStyle(circleNode([estimateX(estimate), y], 3.5), dotOpacity),
  ];
};

// In standard errors. Every interval covers the mean at 99 %, the third one misses it at 95 %, and
// the fifth at 90 %, too.
const sampleShifts = [-0.6, 0.9, -2.2, 0.3, 1.8];

const confidenceIntervals = defineSizedTemplate(
  500,
  445,
  "confidence-intervals",
  "Confidence intervals and estimate comparisons",
  "Statistical inference",
  "Normal-mean intervals with KNOWN population sigma: mean +/- z sigma/sqrt(n), using two-sided 90%, 95% or 99% critical values. Five deterministic illustrative samples show coverage of the chosen population mean, not a random coverage experiment. Comparison mode displays four editable estimates with a shared standard error, without meta-analysis pooling. No estimated-sigma t interval or clinical inference.",
  [
    choiceParameter("kind", "View", [
      "Single mean interval",
      "Illustrative interval coverage",
      "Estimate comparison",
    ]),
    choiceParameter("confidence", "Confidence level", ["90%", "95%", "99%"], 1),
    numberParameter("mean", "Mean / coverage reference", -1, 1, 0.2, 0.1),
    numberParameter("sigma", "Known population sigma", 0.5, 2, 1, 0.1),
    numberParameter("count", "Sample size n", 5, 100, 25, 1),
    ...shownFor(
      "kind",
      [2],
      ...[-0.8, -0.2, 0.5, 1.1].map((value, index) =>
        numberParameter(`effect${index}`, `Estimate ${index + 1}`, -2, 2, value, 0.1),
      ),
    ),
  ],
  [
    textLabelDefinition("confidenceLabel", "Confidence", "Confidence caption"),
    textLabelDefinition("axis", "Estimate", "Horizontal axis"),
    textLabelDefinition("interval", "Interval", "Interval caption"),
    ...shownFor(
      "kind",
      [2],
      ...[1, 2, 3, 4].map((study) =>
        textLabelDefinition(`study${study - 1}`, `Study ${study}`, `Study caption ${study}`),
      ),
    ),
  ],
  {
    critical: "confidence == 0 ? 1.64485362695 : confidence == 1 ? 1.95996398454 : 2.57582930355",
    se: "sigma / sqrt(count)",
    margin: "critical * se",
    axisCenter: "kind == 1 ? mean : 0",
    extent: `margin + (kind == 1 ? 2.4 * se
      : max(0.25, abs(effect0), abs(effect1), abs(effect2), abs(effect3)))`,
    unit: "150 / extent",
    row: "max(38, 30 * textScale / scale)",
    bottom: "kind == 0 ? 180 : 110 + (kind == 1 ? 4 : 3) * row",
  },
  [
    readoutNode(
      "[confidenceLabel] = {confidence == 0 ? 90 : confidence == 1 ? 95 : 99}%",
      [230, 30],
      [0, -12],
    ),
    arrowNode([45, "bottom"], [415, "bottom"]),
    labelNode("axis", [230, "bottom"], [0, 40]),
    ...nodesWhen(
      "kind == 0",
      polylineNode([120, 115], [340, 115]),
      polylineNode([120, 108], [120, 122]),
      polylineNode([340, 108], [340, 122]),
      dotNode([230, 115], 4),
      ...[-1, 0, 1].map((end) =>
        tickNode(`round(mean + ${end} * margin, 3)`, [230 + 110 * end, "bottom"], [0, 17]),
      ),
      readoutNode(
        "[interval] = [{round(mean - margin, 3)}, {round(mean + margin, 3)}]",
        [230, "bottom"],
        [0, 67],
      ),
    ),
    ...nodesWhen(
      "kind > 0",
      auxiliaryPolylineNode([230, 50], [230, "bottom - 15"]),
      ...[-1, -0.5, 0, 0.5, 1].map((end) => {
        const tick = tickNode(
          `round(axisCenter + ${end} * extent, 2)`,
          [230 + 150 * end, "bottom"],
          [0, 17],
        );
        return Number.isInteger(end) ? tick : withCondition("75 * scale >= 1.95 * fontSize", tick);
      }),
    ),
    ...nodesWhen(
      "kind == 1",
      // An empty dot marks an interval without the mean.
      ...sampleShifts.flatMap((shift, row) =>
        intervalNodes(`(mean + ${shift} * se)`, row, `critical >= ${Math.abs(shift)}`),
      ),
    ),
    ...nodesWhen(
      "kind == 2",
      ...[0, 1, 2, 3].flatMap((study) => [
        ...intervalNodes(`effect${study}`, study),
        labelNode(`study${study}`, [395, `70 + ${study} * row`], [0, 4.55], "start", true),
      ]),
    ),
  ],
  "statistics uncertainty confidence interval error bar forest estimate coverage known sigma",
);

/**
 * What scales p^(a-1) (1-p)^(b-1) to an area of 1: (a+b-1)! / ((a-1)! (b-1)!). The shapes are whole,
 * and the second is at most 15.
 */
const getBetaScale = (a: string, b: string) =>
  [
    `(${a} + ${b} - 1)`,
    ...Array.from({ length: 14 }, (_, index) => {
      const factor = index + 1;
      return `(${b} > ${factor} ? (${a} - 1 + ${factor}) / ${factor} : 1)`;
    }),
  ].join(" * ");

interface BetaDensity {
  readonly a: string;
  readonly b: string;
  readonly scale: string;
}

/** At the ends of the range 0 stands for a number with a logarithm. */
const getBetaDensity = (p: string, { a, b, scale }: BetaDensity) =>
  `${scale} * pow(max(1e-12, ${p}), ${a} - 1) * pow(max(1e-12, 1 - ${p}), ${b} - 1)`;

/** Of a flat density any place will do. */
const getBetaMode = (a: string, b: string) =>
  `${a} + ${b} > 2 ? (${a} - 1) / (${a} + ${b} - 2) : 0.5`;

const before: BetaDensity = { a: "beforeA", b: "beforeB", scale: "beforeNorm" };
const after: BetaDensity = { a: "a", b: "b", scale: "afterNorm" };

const betaCurve = (index: string, density: BetaDensity) =>
  sampleNode(index, 0, 1, [
    `65 + 350 * ${index}`,
    `230 - 155 * ${getBetaDensity(index, density)} / maximum`,
  ]);

const bayesianUpdating = defineSizedTemplate(
  510,
  465,
  "bayesian-updating",
  "Bayesian prior, likelihood and posterior",
  "Bayesian inference",
  "Exact beta-binomial updating for an unknown Bernoulli success probability. Positive integer prior shapes update to a+s, b+n-s. Successes are capped at the trial count and the effective count is displayed. Prior/posterior mode compares normalized densities; likelihood/posterior mode normalizes the binomial likelihood over probability before plotting. A common vertical scale preserves relative heights. No arbitrary prior, MCMC or credible-interval solver.",
  [
    choiceParameter("kind", "View", ["Prior and posterior", "Normalized likelihood and posterior"]),
    numberParameter("alpha", "Prior alpha", 1, 5, 2, 1),
    numberParameter("beta", "Prior beta", 1, 5, 2, 1),
    numberParameter("trials", "Trials n", 0, 10, 8, 1),
    numberParameter("successes", "Successes (capped at n)", 0, 10, 6, 1),
  ],
  [
    labelDefinition("probability", "p", "Probability axis"),
    ...shownFor("kind", [0], textLabelDefinition("prior", "Prior", "Prior caption")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("likelihood", "Normalized likelihood", "Likelihood caption"),
    ),
    textLabelDefinition("posterior", "Posterior", "Posterior caption"),
    textLabelDefinition("mean", "Posterior mean", "Posterior-mean caption"),
    textLabelDefinition("observed", "Successes / trials", "Observed-count caption"),
  ],
  {
    s: "min(successes, trials)",
    a: "alpha + s",
    b: "beta + trials - s",
    // The likelihood, normalized over p, is a density of the same family.
    beforeA: "kind ? s + 1 : alpha",
    beforeB: "kind ? trials - s + 1 : beta",
    beforeNorm: getBetaScale("beforeA", "beforeB"),
    afterNorm: getBetaScale("a", "b"),
    beforeMode: getBetaMode("beforeA", "beforeB"),
    afterMode: getBetaMode("a", "b"),
    maximum: `max(${getBetaDensity("beforeMode", before)}, ${getBetaDensity("afterMode", after)})`,
  },
  [
    ...axisArrowNodes([65, 230], 425, 50),
    dashedStyle(betaCurve("p", before)),
    betaCurve("q", after),
    ...[0, 0.5, 1].map((p) => tickNode(p, [65 + 350 * p, 230], [0, 17])),
    labelNode("probability", [240, 230], [0, 41]),
    ...nodesWhen("kind == 0", ...legendNodes("prior", "dashed", [65, 35])),
    ...nodesWhen("kind == 1", ...legendNodes("likelihood", "dashed", [65, 35])),
    ...legendNodes("posterior", "solid", [65, 35], -1),
    readoutNode("[mean] = {round(a / (a + b), 3)}", [240, 230], [0, 67]),
    readoutNode("[observed] = {s} / {trials}", [240, 230], [0, 91]),
  ],
  "Bayesian inference beta binomial prior posterior likelihood updating probability",
);

const getNormalDensity = (z: string) => `exp(-0.5 * ${z}^2) / ${Math.sqrt(2 * Math.PI)}`;

/** The normal distribution function, from a polynomial that is right to seven digits. */
const getNormalShare = (z: string): string => {
  const t = `(1 / (1 + 0.2316419 * abs(${z})))`;
  const tail = [1.330274429, -1.821255978, 1.781477937, -0.356563782, 0.31938153].reduce(
    (polynomial, coefficient) => `${t} * (${coefficient} + ${polynomial})`,
    "0",
  );
  return `abs((${z} >= 0) - ${getNormalDensity(z)} * ${tail})`;
};

/** The share of the alternative's density in the rejected tails. */
const getPower = (effect: string) =>
  `(1 - ${getNormalShare(`(critical - ${effect})`)}
    + (kind == 1 ? 0 : ${getNormalShare(`(-critical - ${effect})`)}))`;

const zDensityPoint = (z: string, mean: Formula = 0): TemplatePoint => [
  axisX(z, -4, 8),
  axisY(getNormalDensity(`(${z} - ${mean})`), 0, 0.45),
];

const hypothesisPower = defineWideTemplate(
  "hypothesis-power",
  "Z-test rejection regions and power",
  "Statistical inference",
  "Known-standard-error Gaussian Z tests with two-sided or upper one-sided alternatives. Alpha selects tabulated standard-normal critical values. The alternative mean is delta standard errors above zero; power integrates the shown rejection tails using a bounded normal-CDF approximation. The power-curve view is two-sided. Illustrative planning model only: no unknown-variance t test, sequential testing or data fitting.",
  [
    choiceParameter("kind", "Construction", [
      "Two-sided rejection",
      "Upper one-sided rejection",
      "Two-sided power curve",
    ]),
    choiceParameter("alpha", "Significance α", ["0.01", "0.05", "0.10"], 1),
    numberParameter("effect", "Mean shift / standard error", 0, 4, 2, 0.25),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("z", "z", "Standardized statistic"),
      textLabelDefinition("density", "Density", "Probability density"),
    ),
    ...shownFor("kind", [2], labelDefinition("effect", "δ", "Standardized effect")),
    textLabelDefinition("power", "Power", "Rejection probability"),
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("legend", "Solid: null; dashed: alternative", "Density legend"),
    ),
    labelDefinition("level", "α"),
  ],
  {
    critical: `kind == 1
      ? (alpha == 0 ? 2.326347874 : alpha == 1 ? 1.644853627 : 1.281551566)
      : (alpha == 0 ? 2.575829304 : alpha == 1 ? 1.959963985 : 1.644853627)`,
    selectedPower: getPower("effect"),
  },
  [
    ...nodesWhen(
      "kind < 2",
      ...axisFrameNodes("z", "density"),
      filledStyle(sampleNode("upperTail", "critical", 8, zDensityPoint("upperTail"), 270), 0.18),
      withCondition(
        "kind == 0",
        filledStyle(
          sampleNode("lowerTail", -4, "-critical", zDensityPoint("lowerTail"), 270),
          0.18,
        ),
      ),
      sampleNode("z", -4, 8, zDensityPoint("z")),
      dashedStyle(sampleNode("shifted", -4, 8, zDensityPoint("shifted", "effect"))),
      ...[-4, 0, 4, 8].map((z) => axisTickTextX(z, 85 + (340 * (z + 4)) / 12)),
      labelReadoutRow("legend", 2),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("effect", "power"),
      sampleNode("delta", 0, 4, [axisX("delta", 0, 4), axisY(getPower("delta"))]),
      dotNode([axisX("effect", 0, 4), axisY("selectedPower")]),
      ...[0, 2, 4].map((effect) => axisTickTextX(effect, 85 + 85 * effect)),
      axisTickTextY(1, 80),
    ),
    valueReadoutRow("power", "selectedPower"),
    valueReadoutRow("level", "alpha == 0 ? 0.01 : alpha == 1 ? 0.05 : 0.1", 1),
  ],
  "Z test power significance alpha rejection Gaussian normal statistical inference",
);

export const statisticalInference: readonly DrawingTemplate[] = [
  confidenceIntervals,
  bayesianUpdating,
  hypothesisPower,
];
