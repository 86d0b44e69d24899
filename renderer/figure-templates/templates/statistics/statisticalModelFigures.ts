/*
 * Builds two drawing templates: small directed graphs with shaded observed nodes, and Kaplan–Meier
 * step curves for one or two cohorts. Both are declared as data, in which parameters feed formula
 * strings and nodes take their coordinates and conditions from those strings. For the curves,
 * cohortParameters supplies the counts, cohortValues turns them into formulas under names such as
 * nA1 and sA1, and cohortNodes refers to these names again. The names are joined from a prefix,
 * the cohort letter and the interval number, so a renamed prefix has to change wherever it is
 * read.
 */
import type {
  DrawingTemplate,
  NamedValues,
  TemplateNode,
  TemplateParameter,
  TemplatePoint,
} from "../../../figures/types.ts";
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
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickLeftNode, tickNode } from "../../kit/plotNodes.ts";

/** Observed variables are shaded. */
const variableNodes = (
  label: string,
  at: TemplatePoint,
  isObserved: Formula,
): readonly TemplateNode[] => [
  filledStyle(circleNode(at, 23), `0.22 * (${isObserved})`),
  insideLabelNode(label, at),
];

/**
 * Columns stand at x = 70, 210 and 350. Arrow ends are set off by the circle radius of 23 so that
 * they stop at the rims: 65 + 23 = 88 and 195 - 23 = 172 downwards, x + 23 and x + 140 - 23
 * across. A new radius in variableNodes therefore needs new offsets here.
 */
const markovStepNodes = [0, 1, 2].flatMap((step) => {
  // The last column gets no arrow to the right, as no state follows it.
  const x = 70 + 140 * step;
  return [
    ...variableNodes(`z${step + 1}`, [x, 65], 0),
    ...variableNodes(`x${step + 1}`, [x, 195], 1),
    arrowNode([x, 88], [x, 172]),
    ...(step < 2 ? [arrowNode([x + 23, 65], [x + 117, 65])] : []),
  ];
});

/**
 * Formulas compare a choice by its zero-based position, so the order of the options matters.
 * Observed is 0, 1 or 2, which shades the middle node above 0 and the outer nodes only at 2. The
 * first three graphs share their nodes and differ only in which ends of the two arrows are
 * swapped: 93 and 187 are the facing rims of the first pair, 233 and 327 those of the second. A
 * fork swaps the first arrow, a collider the second.
 */
const probabilisticGraphs = defineSizedTemplate(
  420,
  275,
  "probabilistic-graphs",
  "Probabilistic graphical models",
  "Statistics",
  "Directed chain, common-cause fork, collider, three-step hidden Markov model and iid plate notation. Shaded nodes are observed; unshaded nodes are latent/unobserved. HMM observations are shaded and the plate has a shared unobserved parameter. These are editable graph schematics, not probability inference or causal-identification results.",
  [
    choiceParameter("kind", "Graph", [
      "Chain",
      "Fork",
      "Collider",
      "Hidden Markov model",
      "IID plate",
    ]),
    ...shownFor(
      "kind",
      [0, 1, 2],
      choiceParameter("observed", "Observed nodes", ["None", "Middle node", "All"]),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1, 2],
      labelDefinition("x", "X", "First variable"),
      labelDefinition("y", "Y", "Middle variable"),
      labelDefinition("z", "Z", "Last variable"),
    ),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("z1", "z₁", "State 1"),
      labelDefinition("z2", "z₂", "State 2"),
      labelDefinition("z3", "z₃", "State 3"),
      labelDefinition("x1", "x₁", "Observation 1"),
      labelDefinition("x2", "x₂", "Observation 2"),
      labelDefinition("x3", "x₃", "Observation 3"),
    ),
    ...shownFor(
      "kind",
      [4],
      labelDefinition("theta", "θ", "Shared parameter"),
      labelDefinition("xi", "xᵢ", "Repeated observation"),
      labelDefinition("plate", "i = 1, …, N", "Plate range"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind < 3",
      ...variableNodes("x", [70, 130], "observed == 2"),
      ...variableNodes("y", [210, 130], "observed > 0"),
      ...variableNodes("z", [350, 130], "observed == 2"),
      // Chain →→, fork ←→, collider →←
      arrowNode(["kind == 1 ? 187 : 93", 130], ["kind == 1 ? 93 : 187", 130]),
      arrowNode(["kind == 2 ? 327 : 233", 130], ["kind == 2 ? 233 : 327", 130]),
    ),
    ...nodesWhen("kind == 3", ...markovStepNodes),
    ...nodesWhen(
      "kind == 4",
      ...variableNodes("theta", [210, 45], 0),
      ...variableNodes("xi", [210, 170], 1),
      arrowNode([210, 68], [210, 147]),
      rectangleNode(115, 115, 190, 120),
      labelNode("plate", [290, 220], [0, 0], "end", true),
    ),
  ],
  "Bayesian network graphical model HMM hidden Markov iid plate latent observed collider common cause statistics machine learning",
);

// Kaplan–Meier curves: six intervals, each with its events and, after them, its censored subjects.

type Cohort = "A" | "B";

/**
 * Numbered from one, because index 0 is kept for the start, where survival is 1. Parameters,
 * formulas and curve points all run over this list.
 */
const intervals = [1, 2, 3, 4, 5, 6];

/**
 * The limits keep every later division valid. An interval removes at most 6 + 3 = 9 subjects, so
 * the smallest cohort of 60 still has 60 - 5 * 9 = 15 at risk in the sixth.
 */
const cohortParameters = (
  cohort: Cohort,
  size: number,
  events: readonly number[],
  censored: readonly number[],
): readonly TemplateParameter[] => [
  numberParameter(`cohort${cohort}`, `Initial group ${cohort} size`, 60, 200, size, 10),
  ...intervals.flatMap((interval, index) => {
    // Puts the event and censoring inputs of one interval under a common heading.
    const group = `Group ${cohort}: interval ${interval}`;
    // The value is optional because an index past the end of a shorter default list gives
    // undefined; the destructuring below then makes it 0.
    const counts: readonly (readonly [key: string, name: string, max: number, value?: number])[] = [
      ["d", "events", 6, events[index]],
      ["c", "censored", 3, censored[index]],
    ];
    return counts.map(([key, name, max, value = 0]) => ({
      ...numberParameter(
        `${key}${cohort}${interval}`,
        `${cohort}: ${name} at interval ${interval}`,
        0,
        max,
        value,
        1,
      ),
      group,
    }));
  }),
];

/** n: the subjects at risk in an interval; s: the part that survives it. */
const cohortValues = (cohort: Cohort): NamedValues => {
  // Gives the shared key, so named("d", 2) for cohort A is dA2, the same key that cohortParameters
  // declares.
  const named = (name: string, interval: number) => `${name}${cohort}${interval}`;
  // Each entry refers only to parameters and to entries before it. With A's defaults, nA1 = 60 and
  // sA1 = 1 * (60 - 6) / 60 = 0.9; then nA2 = 60 - 6 - 0 = 54 and sA2 = 0.9 * 48 / 54 = 0.8.
  // Censored subjects leave only the next risk set, so they count as at risk for the events of
  // their own interval.
  const steps = intervals.flatMap((interval): readonly [string, Formula][] => {
    // Zero for the first interval, which selects the initial cohort size in place of a previous
    // risk set.
    const before = interval - 1;
    const [atRisk, events] = [named("n", interval), named("d", interval)];
    return [
      [
        atRisk,
        before
          ? `${named("n", before)} - ${named("d", before)} - ${named("c", before)}`
          : `cohort${cohort}`,
      ],
      [named("s", interval), `${named("s", before)} * (${atRisk} - ${events}) / ${atRisk}`],
    ];
  });
  // The first interval that at most half survive; the products may end a hair above it.
  const median = intervals.reduceRight(
    (later, interval) =>
      `${named("s", interval)} <= 0.50000000000001 ? ${interval} * spacing : ${later}`,
    "0",
  );
  // The median is nested from the last interval outwards, so interval 1 is tested first. Its 0 can
  // stand for "not reached" because a median that is reached is at least 1 * spacing, and spacing
  // starts at 1.
  return { [`s${cohort}0`]: 1, ...Object.fromEntries(steps), [`median${cohort}`]: median };
};

/**
 * Maps survival 1 to y = 55, 0.5 to 130 and 0 to 205. The argument is not bracketed, so a sum
 * passed here would be only partly multiplied; the callers pass single names.
 */
const survivalY = (survival: Formula) => `205 - 150 * ${survival}`;

/**
 * Relies on the names from cohortValues and on labelA or labelB from the template's values.
 */
const cohortNodes = (cohort: Cohort): readonly TemplateNode[] => {
  const y = (interval: number) => survivalY(`s${cohort}${interval}`);
  const curve = polylineNode(
    [55, 55],
    ...intervals.flatMap((interval): readonly TemplatePoint[] => {
      // Two points at one x make a step: level at the old survival, then a drop to the new one.
      // For A's first default interval the curve runs to [100, 55] and falls to [100, 70].
      const x = 55 + 45 * interval;
      return [
        [x, y(interval - 1)],
        [x, y(interval)],
      ];
    }),
  );
  // Both median readouts may share this place because their conditions exclude each other. The
  // tuple type lets the pair be spread into fixed arguments.
  const readoutPlace: [TemplatePoint, TemplatePoint] = [
    [185, 205],
    [0, cohort === "A" ? 85 : 120],
  ];
  return [
    cohort === "A" ? curve : dashedStyle(curve),
    ...intervals.flatMap((interval) => {
      // The count itself is the condition, so zero draws no mark. The cross uses the survival
      // after the drop, in keeping with censoring after events.
      const x = 55 + 45 * interval;
      return nodesWhen(
        `c${cohort}${interval}`,
        polylineNode([x - 4, y(interval)], [x + 4, y(interval)]),
        polylineNode([x, `${y(interval)} - 4`], [x, `${y(interval)} + 4`]),
      );
    }),
    auxiliaryPolylineNode([325, y(6)], [350, `label${cohort}`]),
    labelNode(`group${cohort}`, [350, `label${cohort}`], [12, 0], "start", true),
    withCondition(
      `median${cohort}`,
      readoutNode(`[group${cohort}]: [median] = {median${cohort}}`, ...readoutPlace),
    ),
    withCondition(
      `median${cohort} == 0`,
      readoutNode(`[group${cohort}]: [median] = [notReached]`, ...readoutPlace),
    ),
  ];
};

/**
 * A larger y is lower on the page, so the cohort with the smaller final survival is the one whose
 * caption is pushed down by labelGap; on a tie that is B. Only labelA tests kind, since otherwise
 * a hidden cohort B could move A's caption, while labelB is used only when B is drawn. The median
 * guide divides medianA by spacing to get the interval back: A's defaults first reach 0.5 or less
 * at interval 6, which gives x = 55 + 45 * 6 = 325.
 */
const survivalCurves = defineSizedTemplate(
  525,
  415,
  "survival-reliability",
  "Kaplan–Meier survival and reliability",
  "Biostatistics and reliability",
  "Kaplan–Meier steps for one/two cohorts at six equally spaced times. Events precede censoring at ties; + marks one or more censors after the event drop. Cohorts start with 60–200 subjects and each interval allows ≤6 events/≤3 censors, ensuring positive risk sets. Remaining subjects stay at risk at the view endpoint. Median is the first time survival ≤0.5, or not reached. Grouped counts only; no confidence intervals, Cox fitting or clinical inference.",
  [
    choiceParameter("kind", "Cohorts", ["One cohort", "Two cohorts"]),
    numberParameter("spacing", "Follow-up interval (time units)", 1, 6, 1, 1),
    ...cohortParameters("A", 60, [6, 6, 6, 6, 5, 4], [0, 1, 0, 2, 1, 1]),
    ...shownFor("kind", [1], ...cohortParameters("B", 80, [3, 4, 4, 3, 3, 2], [1, 1, 1, 0, 1, 1])),
  ],
  [
    textLabelDefinition("probability", "Survival probability"),
    textLabelDefinition("time", "Follow-up time"),
    textLabelDefinition("groupA", "Group A", "Group A caption"),
    ...shownFor("kind", [1], textLabelDefinition("groupB", "Group B", "Group B caption")),
    textLabelDefinition("censor", "+ Censored"),
    textLabelDefinition("median", "Median"),
    textLabelDefinition("notReached", "Not reached"),
  ],
  {
    ...cohortValues("A"),
    ...cohortValues("B"),
    // The captions stay below the top, and the lower curve's below the other one's.
    labelTop: "55 + 1.5 * textFontSize / scale",
    labelGap: "1.6 * textFontSize / scale",
    aBase: `max(${survivalY("sA6")}, labelTop)`,
    bBase: `max(${survivalY("sB6")}, labelTop)`,
    labelA: "kind == 1 && sA6 < sB6 ? max(aBase, bBase + labelGap) : aBase",
    labelB: "sA6 >= sB6 ? max(bBase, aBase + labelGap) : bBase",
  },
  [
    ...axisArrowNodes([55, 205], 340, 30),
    labelNode("probability", [55, 10], [0, 0], "start", true),
    labelNode("censor", [350, 205], [12, 45], "start", true),
    labelNode("time", [185, 205], [0, 43]),
    ...[0, 0.5, 1].map((survival) => tickLeftNode(survival, [55, 205 - 150 * survival])),
    ...[0, 3, 6].map((interval) => tickNode(`${interval} * spacing`, [55 + 45 * interval, 205])),
    withCondition(
      "kind == 0 && medianA",
      auxiliaryPolylineNode(
        [55, 130],
        ["55 + 45 * medianA / spacing", 130],
        ["55 + 45 * medianA / spacing", 205],
      ),
    ),
    ...cohortNodes("A"),
    ...nodesWhen("kind == 1", ...cohortNodes("B")),
  ],
  "Kaplan Meier survival reliability censoring cohort event median biostatistics clinical engineering failure",
);

/**
 * Neither template is exported by name, so a new one has to join this list to be reachable.
 */
export const statisticalModelFigures: readonly DrawingTemplate[] = [
  probabilisticGraphs,
  survivalCurves,
];
