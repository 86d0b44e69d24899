/*
 * Builds one template that draws three count distributions as sticks for k = 0 to 24. A chain of
 * named formulas, generated at load time, gives the masses; the sticks, the vertical scale and the
 * displayed total all read those names. The kind parameter switches the formulas, the moments and
 * the parameters on offer together, so its numbering must agree throughout.
 */
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { labelNode, polylineNode, withCondition } from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickNode } from "../../kit/plotNodes.ts";

const counts = Array.from({ length: 25 }, (_, count) => count);
const masses = counts.map((count) => `p${count}`);

/** Zero in place of a number that has a logarithm. */
const power = (base: string, exponent: Formula) => `pow(max(1e-30, ${base}), ${exponent})`;

/** Each mass from the one before it, but the binomial one: there a probability of 1 divides by 0. */
const massValues = Object.fromEntries(
  counts.flatMap((k) => {
    // Beyond k = trials the ways factor is 0, and the max keeps the exponent from going negative,
    // where a tiny base would overflow and spoil the product. Ten trials at 0.4 give p4 = 210 *
    // 0.0256 * 0.046656 = 0.251.
    const binomial = `ways${k} * ${power("probability", k)}
      * ${power("1 - probability", `max(0, trials - ${k})`)}`;
    // Count 0 has no predecessor and starts the chain. Later masses rely on the previous one
    // having used the same kind: a rate of 4 gives 0.0183, 0.0733, 0.1465.
    const [poisson, geometric] = k
      ? [`p${k - 1} * rate / ${k}`, `p${k - 1} * (1 - success)`]
      : ["exp(-rate)", "success"];
    // Binomial coefficients step by step: for 10 trials 1, 10, 45, then 45 * 8 / 3 = 120. The
    // factor turns 0 just after k = trials and stays so.
    return [
      [`ways${k}`, k ? `ways${k - 1} * (trials - ${k - 1}) / ${k}` : 1],
      [`p${k}`, `kind == 0 ? ${binomial} : kind == 1 ? ${poisson} : ${geometric}`],
    ];
  }),
);

/**
 * Negating around floor rounds up, so a largest mass of 0.251 gives a top of 0.3. A geometric
 * probability of 0.05 leaves a long tail, and the mass shown is then only 1 - 0.95^25 = 0.7226.
 * Each readout name is both a label and a value.
 */
export const discreteDistributions = defineSizedTemplate(
  500,
  510,
  "discrete-distributions",
  "Binomial, Poisson and geometric distributions",
  "Probability distributions",
  "Exact probability masses for a binomial count, Poisson count or geometric number of failures before the first success. The plot shows k=0 through 24 without renormalizing truncated tails; displayed mass reports the portion shown. Mean and variance describe the full distribution. Independent Bernoulli trials and a constant success probability are assumed. No sampling, fitting or hypothesis testing.",
  [
    choiceParameter("kind", "Distribution", [
      "Binomial count",
      "Poisson count",
      "Geometric failures",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("trials", "Number of trials", 1, 16, 10, 1),
      numberParameter("probability", "Success probability", 0, 1, 0.4, 0.05),
    ),
    ...shownFor("kind", [1], numberParameter("rate", "Poisson mean", 0, 10, 4, 0.5)),
    ...shownFor(
      "kind",
      [2],
      numberParameter("success", "Geometric success probability", 0.05, 1, 0.3, 0.05),
    ),
  ],
  [
    labelDefinition("x", "k", "Count axis"),
    labelDefinition("y", "P(X = k)", "Probability mass axis"),
    textLabelDefinition("mean", "Mean", "Mean caption"),
    textLabelDefinition("variance", "Variance", "Variance caption"),
    textLabelDefinition("mass", "Mass shown", "Displayed mass caption"),
  ],
  {
    ...massValues,
    mean: "kind == 0 ? trials * probability : kind == 1 ? rate : (1 - success) / success",
    variance: `kind == 0 ? trials * probability * (1 - probability)
      : kind == 1 ? rate : (1 - success) / success^2`,
    mass: masses.join(" + "),
    largest: `max(max(${masses.slice(0, 12)}), max(${masses.slice(12)}))`,
    // The next twentieth
    top: "-floor(-20 * largest) / 20",
  },
  [
    ...axisArrowNodes([75, 270], 425, 55),
    labelNode("x", [250, 270], [0, 47]),
    labelNode("y", [250, 40], [0, -8]),
    ...counts.map((k) =>
      withCondition(
        `p${k} > 1e-12`,
        polylineNode([85 + 13 * k, 270], [85 + 13 * k, `270 - 190 * p${k} / top`]),
      ),
    ),
    ...[0, 5, 10, 15, 20].map((k) => tickNode(k, [85 + 13 * k, 270])),
    ...[0, 0.5, 1].map((part) =>
      tickNode(`round(top * ${part}, 3)`, [75, 270 - 190 * part], [-12, 4.55], "end"),
    ),
    ...["mean", "variance", "mass"].map((result, row) =>
      readoutNode(`[${result}] = {round(${result}, 4)}`, [250, 270], [0, 72 + 23 * row]),
    ),
  ],
  "probability PMF binomial Poisson geometric distribution expected value variance tails",
);
