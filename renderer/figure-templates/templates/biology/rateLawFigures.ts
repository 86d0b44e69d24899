/*
 * Plots rate laws for enzymes, chemical reactions and radioactive decay. The helpers return
 * formula text or curve nodes: parameter names go in as strings, are pasted into larger formulas,
 * and get their values only when the template is evaluated. The reaction chain and the decay chain
 * share the same mathematics for the middle substance, its amount and the time of its peak, as
 * well as one frame of axes. Because the formulas are joined as text, parentheses around a pasted
 * part decide whether the result is right.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  auxiliaryPolylineNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickLeftNode, tickNode } from "../../kit/plotNodes.ts";

/** Enzymes: the rate at a concentration s of substrate. */
const saturationCurve = (maximum: string, constant: string) =>
  sampleNode("s", 0, "sMax", [
    "45 + s * xScale",
    `180 - yScale * ${maximum} * s / (${constant} + s)`,
  ]);

/**
 * The inhibitor enters through `alpha`, and each kind changes only one constant: kind 1 the
 * apparent Km, kind 2 the apparent maximum. The horizontal range is six times the larger Km, so
 * the curve with that Km ends at 6/7 of its maximum. With km 1, inhibitor 2 and kind 1, `alpha`
 * and the apparent Km are 3, `sMax` is 18 and `xScale` 15. `yScale` puts `vmax` at y = 50 whatever
 * its value, which is why that line and the half-maximum at 115 can be constants.
 */
const enzymeKinetics = defineSizedTemplate(
  360,
  330,
  "biochemical-kinetics",
  "Enzyme reaction-rate curves",
  "Biochemistry",
  "Steady-state Michaelis–Menten initial rates with v = Vmax[S]/(Km+[S]). Competitive inhibition increases apparent Km by α=1+[I]/Ki; pure noncompetitive inhibition divides Vmax by α with unchanged Km. Solid is uninhibited, dashed inhibited. Concentration/rate units are arbitrary but consistent; no data fitting or mixed inhibition.",
  [
    choiceParameter("kind", "Kinetic model", [
      "Michaelis–Menten",
      "Competitive inhibition",
      "Pure noncompetitive inhibition",
    ]),
    numberParameter("vmax", "Maximum rate Vmax", 0.5, 5, 2, 0.1),
    numberParameter("km", "Michaelis constant Km", 0.2, 4, 1, 0.1),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("inhibitor", "Inhibitor ratio [I]/Ki", 0, 5, 2, 0.25),
    ),
  ],
  [
    labelDefinition("substrate", "[S]", "Substrate axis"),
    labelDefinition("rate", "v", "Rate axis"),
    labelDefinition("maxLabel", "Vₘₐₓ", "Maximum rate"),
    ...shownFor("kind", [0], labelDefinition("kmLabel", "Kₘ", "Michaelis constant")),
    ...shownFor(
      "kind",
      [1, 2],
      textLabelDefinition("baseline", "Control", "Uninhibited curve"),
      textLabelDefinition("inhibited", "Inhibited"),
    ),
    labelDefinition("apparentV", "Vₘₐₓ′", "Apparent maximum rate"),
    labelDefinition("apparentK", "Kₘ′", "Apparent Michaelis constant"),
  ],
  {
    alpha: "1 + inhibitor",
    apparentKm: "km * (kind == 1 ? alpha : 1)",
    apparentMax: "vmax / (kind == 2 ? alpha : 1)",
    sMax: "6 * max(km, apparentKm)",
    xScale: "270 / sMax",
    yScale: "130 / vmax",
    legendShift: "10 * captionScale / scale",
  },
  [
    ...axisArrowNodes([45, 180], 330, 30),
    labelNode("substrate", [330, 180], [12, 4.55], "start", true),
    labelNode("rate", [45, 20]),
    auxiliaryPolylineNode([45, 50], [315, 50]),
    labelNode("maxLabel", [45, 50], [-10, 0], "end", true),
    saturationCurve("vmax", "km"),
    ...nodesWhen(
      "kind == 0",
      auxiliaryPolylineNode([45, 115], ["45 + km * xScale", 115], ["45 + km * xScale", 180]),
      labelNode("kmLabel", ["45 + km * xScale", 180], [0, 22]),
      tickNode("vmax / 2", [45, 115], [-10, 4.55], "end"),
    ),
    ...nodesWhen(
      "kind > 0",
      dashedStyle(saturationCurve("apparentMax", "apparentKm")),
      polylineNode([52, 245], [78, 245]),
      labelNode("baseline", [88, 245], [0, 4.55], "start", true),
      dashedStyle(polylineNode(["192 + legendShift", 245], ["218 + legendShift", 245])),
      labelNode("inhibited", ["228 + legendShift", 245], [0, 4.55], "start", true),
    ),
    readoutNode(
      "[apparentV] = {round(apparentMax, 3)};  [apparentK] = {round(apparentKm, 3)}",
      [180, 295],
      [0, 12],
    ),
  ],
  "enzyme kinetics biochemistry Michaelis Menten saturation competitive pure noncompetitive inhibitor rate substrate",
);

/**
 * How much there is of the second of two substances, where the first becomes the second at the rate
 * `first` and the second goes on at the rate `second`. Equal rates have a formula of their own.
 */
const intermediateAmount = (first: string, second: string, time: string) =>
  `(abs(${second} - ${first}) < 1e-6
    ? ${first} * ${time} * exp(-${first} * ${time})
    : ${first} * (exp(-${first} * ${time}) - exp(-${second} * ${time})) / (${second} - ${first}))`;

/**
 * The time at which the second substance is most plentiful, where its gain and loss are equal. For
 * rates 0.5 and 0.8 it is log(1.6) / 0.3 ≈ 1.57. Equal rates would give 0 / 0, so the limit 1 /
 * first is used. Unlike the amount above, this text has no parentheses around its conditional: use
 * it as a whole function argument, as in `min(duration, …)`, or add them.
 */
const intermediatePeakTime = (first: string, second: string) =>
  `abs(${second} - ${first}) < 1e-6 ? 1 / ${first} : log(${second} / ${first}) / (${second} - ${first})`;

/** A curve over the duration; its amount begins between 0 and 1. */
const amountCurve = (amount: string) =>
  sampleNode("t", 0, "duration", ["55 + 270 * t / duration", `205 - 150 * ${amount}`]);

/**
 * The frame that belongs to `amountCurve`: time runs from x = 55 to 325, and amounts from 0 at y =
 * 205 to 1 at y = 55. Change both together, or the ticks no longer fit the curves. A template that
 * uses these nodes needs a parameter called `duration`.
 */
const amountScaleNodes = [
  ...axisArrowNodes([55, 205], 335, 30),
  tickLeftNode(1, [55, 55]),
  tickNode(0, [55, 205]),
  tickNode("duration", [325, 205]),
];

/**
 * Orders 0 to 2 share one curve, chosen inside the formula. With 1 M and k = 0.2, the half-lives
 * are 2.5, 3.466 and 5 s, and zero order reaches zero after 5 s, where `max` keeps it from going
 * negative. In the chain, C is what remains of 1 after A and B. `peakAt` is capped by the
 * duration: rates of 0.2 peak at 5 s, so a span of 2 s puts the tag's pointer at the right edge.
 * The label of A has the fixed height 92.5 = 205 − 150 · 0.75, which matches `aTagX`, the time
 * when three quarters are left.
 */
const reactionKinetics = defineSizedTemplate(
  420,
  355,
  "chemical-reaction-kinetics",
  "Reaction orders and consecutive reactions",
  "Chemical kinetics",
  "Zero-, first- and second-order single-reactant kinetics, or irreversible first-order A→B→C. Curves use relative concentrations and seconds. k has units M/s, 1/s or 1/(M·s) for order 0, 1 or 2; chain constants use 1/s. Zero-order concentration stops at zero. The chain handles k₁=k₂ analytically and conserves A+B+C. No reversible networks or arbitrary kinetic solver.",
  [
    choiceParameter(
      "kind",
      "Reaction",
      ["Zero order", "First order", "Second order", "Consecutive A → B → C"],
      1,
    ),
    ...shownFor(
      "kind",
      [0, 2],
      numberParameter("initial", "Initial concentration (M)", 0.5, 2, 1, 0.1),
    ),
    numberParameter("duration", "Time span (s)", 2, 12, 6, 1),
    ...shownFor(
      "kind",
      [0, 1, 2],
      numberParameter("rate", "Rate constant k (order-dependent units)", 0.05, 0.5, 0.2, 0.05),
    ),
    ...shownFor(
      "kind",
      [3],
      numberParameter("k1", "First rate constant k₁ (1/s)", 0.2, 1, 0.5, 0.1),
      numberParameter("k2", "Second rate constant k₂ (1/s)", 0.2, 1, 0.8, 0.1),
    ),
  ],
  [
    textLabelDefinition("concentration", "Relative concentration"),
    labelDefinition("time", "t (s)", "Time axis"),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("a", "A", "Reactant"),
      labelDefinition("b", "B", "Intermediate"),
      labelDefinition("c", "C", "Product"),
    ),
    ...shownFor("kind", [0, 1, 2], textLabelDefinition("half", "Half-life")),
  ],
  {
    halfLife: `kind == 0 ? initial / (2 * rate)
    : kind == 1 ? log(2) / rate : 1 / (rate * initial)`,
    peakAt: `min(duration, ${intermediatePeakTime("k1", "k2")})`,
    peakB: intermediateAmount("k1", "k2", "peakAt"),
    peakX: "55 + 270 * peakAt / duration",
    // Above all curves: the peak may lie below that of A.
    bTagX: "peakX + 14 / 13 * fontSize / scale",
    bTagY: "205 - 150 * max(peakB, exp(-k1 * peakAt)) - 12 / 13 * fontSize / scale",
    endC: `1 - exp(-k1 * duration) - ${intermediateAmount("k1", "k2", "duration")}`,
    // Where three quarters of A are left, no other curve is near.
    aTagX: "55 + 270 * min(1, log(4 / 3) / (k1 * duration))",
  },
  [
    ...amountScaleNodes,
    labelNode("concentration", [55, 10], [0, 0], "start", true),
    labelNode("time", [185, 205], [0, 43]),
    ...nodesWhen(
      "kind < 3",
      amountCurve(`(kind == 0 ? max(0, 1 - rate * t / initial)
      : kind == 1 ? exp(-rate * t) : 1 / (1 + rate * initial * t))`),
      readoutNode("[half] = {round(halfLife, 3)} s", [185, 205], [0, 69]),
    ),
    ...nodesWhen(
      "kind == 3",
      amountCurve("exp(-k1 * t)"),
      dashedStyle(amountCurve(intermediateAmount("k1", "k2", "t"))),
      amountCurve(`(1 - exp(-k1 * t) - ${intermediateAmount("k1", "k2", "t")})`),
      labelNode("a", ["aTagX", 92.5], [8, -4], "start", true),
      auxiliaryPolylineNode(["peakX", "205 - 150 * peakB"], ["bTagX", "bTagY"]),
      labelNode("b", ["bTagX", "bTagY"], [6, 0], "start", true),
      labelNode("c", [325, "205 - 150 * endC"], [12, 0], "start", true),
    ),
  ],
  "chemical reaction kinetics zero first second order half life concentration time consecutive intermediate",
);

/** By its share of the nuclides at the start, or by its share of the activity. */
const daughterAmount = (time: string) =>
  `${intermediateAmount("lambda1", "lambda2", time)} * (quantity ? lambda2 / lambda1 : 1)`;

/**
 * Half-lives become decay constants, and the chain then reuses the formulas for consecutive
 * reactions. With half-lives of 4 and 2 s the daughter peaks at 4 s with an amount of 0.25; as
 * activity this is multiplied by lambda2 / lambda1 = 2 and gives 0.5, exactly on the parent's
 * curve. An activity peak lies on that curve whenever it falls within the view, so it stays within
 * the frame. The half-life marker meets the curve at y = 130, half the height, and is left out
 * when `half1` exceeds the duration, since it would run past the right end of the axis.
 */
const nuclearDecay = defineSizedTemplate(
  400,
  370,
  "nuclear-decay",
  "Radioactive decay and parent–daughter chains",
  "Nuclear physics",
  "Single radioactive parent or a unit-branching parent→radioactive daughter→stable chain, initially all parent. Curves show nuclide amount relative to initial parent, or activity relative to initial parent activity. Bateman's two-member solution includes the equal-half-life limit. Half-lives and time are seconds. A marker shows the parent half-life when it lies within the view. No branching networks, dose calculation or isotope database.",
  [
    choiceParameter("kind", "Decay system", ["Single nuclide", "Parent–daughter chain"]),
    choiceParameter("quantity", "Vertical quantity", ["Nuclide amount", "Activity"]),
    numberParameter("half1", "Parent half-life (s)", 1, 10, 4, 0.5),
    ...shownFor("kind", [1], numberParameter("half2", "Daughter half-life (s)", 0.5, 10, 2, 0.5)),
    numberParameter("duration", "Time span (s)", 5, 30, 12, 1),
  ],
  [
    ...shownFor("quantity", [0], labelDefinition("amount", "N / N₀", "Relative amount")),
    ...shownFor("quantity", [1], labelDefinition("activity", "A / A₀", "Relative activity")),
    labelDefinition("time", "t (s)", "Time axis"),
    labelDefinition("parent", "P", "Parent"),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("daughter", "D", "Daughter"),
      labelDefinition("stable", "S", "Stable product"),
    ),
    textLabelDefinition("half", "Half-life", "Parent half-life"),
    labelDefinition("lambda", "λ", "Parent decay constant"),
  ],
  {
    lambda1: "log(2) / half1",
    lambda2: "log(2) / half2",
    parentAt: "min(duration / 6, half1 / 2)",
    peakAt: `min(duration, ${intermediatePeakTime("lambda1", "lambda2")})`,
    peakX: "55 + 270 * peakAt / duration",
    peakY: `205 - 150 * ${daughterAmount("peakAt")}`,
    daughterTagX: "peakX + 30 / 13 * fontSize / scale",
    daughterTagY: "peakY - 17 / 13 * fontSize / scale",
  },
  [
    ...amountScaleNodes,
    withCondition("quantity == 0", labelNode("amount", [55, 15])),
    withCondition("quantity == 1", labelNode("activity", [55, 15])),
    labelNode("time", [185, 205], [0, 53]),
    amountCurve("exp(-lambda1 * t)"),
    labelNode(
      "parent",
      ["55 + 270 * parentAt / duration", "205 - 150 * exp(-lambda1 * parentAt)"],
      [8, -15],
      "start",
      true,
    ),
    withCondition(
      "duration >= half1",
      auxiliaryPolylineNode(
        [55, 130],
        ["55 + 270 * half1 / duration", 130],
        ["55 + 270 * half1 / duration", 205],
      ),
    ),
    withCondition(
      "kind == 0",
      readoutNode("[half] = {half1} s; [lambda] = {round(lambda1, 4)} s⁻¹", [185, 205], [0, 76]),
    ),
    ...nodesWhen(
      "kind == 1",
      dashedStyle(amountCurve(daughterAmount("t"))),
      auxiliaryPolylineNode(["peakX", "peakY"], ["daughterTagX", "daughterTagY"]),
      labelNode("daughter", ["daughterTagX", "daughterTagY"], [6, 0], "start", true),
      readoutNode("[half] = {half1} s; [parent] → [daughter] → [stable]", [185, 205], [0, 76]),
    ),
  ],
  "nuclear radioactivity radioactive decay half life activity Bateman parent daughter chain isotope",
);

/**
 * The order of the list is enzymes, reactions, decay. The helpers and the single templates stay
 * private to the module, so their formulas can change without touching other modules as long as
 * the parameter and label keys stay the same.
 */
export const rateLawFigures: readonly DrawingTemplate[] = [
  enzymeKinetics,
  reactionKinetics,
  nuclearDecay,
];
