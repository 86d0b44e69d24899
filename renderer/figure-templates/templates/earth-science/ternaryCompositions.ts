/*
 * Places mixtures of three components in a triangle and shows a grid, one point, or two points
 * with their mixture. Raw weights are first divided by their sum, then the parts of P and Q are
 * blended into those of M, and mixturePoint turns the parts into coordinates. The points are
 * strings of formulas over names such as pA, which the template's derived values define, so both
 * sides must spell them alike. The readout uses the same values as the markers and can't drift
 * from them.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  auxiliaryPolylineNode,
  circleNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/** The place of a mixture in the triangle, by its parts of A, B and C, which make 1. */
const mixturePoint = (a: Formula, b: Formula, c: Formula): TemplatePoint => [
  `65 * ${a} + 355 * ${b} + 210 * ${c}`,
  `225 - 190 * ${c}`,
];

/**
 * The order of the names has to match the names on the left. The cast is needed because map gives
 * an array of unknown length. The arguments are bare names, which matters because mixturePoint
 * puts them straight into products: a sum would need its own parentheses.
 */
const [pPoint, qPoint, mPoint] = ["p", "q", "m"].map((name) =>
  mixturePoint(`${name}A`, `${name}B`, `${name}C`),
) as [TemplatePoint, TemplatePoint, TemplatePoint];

/**
 * Used in capitals for the derived names (pA) and in lower case for the parameter and label keys
 * (a, qa).
 */
const components = ["A", "B", "C"] as const;

/**
 * P's weights have the bare keys a, b and c, Q's are qa, qb and qc; the sums in the template rely
 * on this. A weight absent from the list starts at 0.
 */
const weightParameters = (endmember: "P" | "Q", weights: readonly number[]) =>
  components.map((component, index) =>
    numberParameter(
      `${endmember === "Q" ? "q" : ""}${component.toLowerCase()}`,
      `${endmember}: ${component} weight`,
      0,
      100,
      weights[index] ?? 0,
      1,
    ),
  );

/**
 * Square brackets refer to labels and braces hold formulas, so renamed components carry over to
 * the readout. With the default weights, point p reads 30%, 40% and 30%.
 */
const compositionNode = (point: string) =>
  readoutNode(
    `[${point}]: ${components
      .map((component) => `[${component.toLowerCase()}]={round(100 * ${point}${component}, 1)}%`)
      .join("  ")}`,
    [210, 300],
  );

/**
 * P's default weights 30, 40, 30 give the point (224.5, 168) and Q's 10, 20, 70 give (224.5, 92),
 * so separation is 76: enough to name Q (over 50), too little to name M (over 100). M's marker and
 * readout stay in either case. If all weights are zero, the test on the sum avoids a division by
 * zero and gives thirds. Each quarter step draws three guides, holding A, B and C constant in
 * turn; the ticks below the base count B, so 25 stands at x 137.5.
 */
export const ternaryCompositions = defineSizedTemplate(
  420,
  345,
  "ternary-compositions",
  "Ternary compositions and mixing",
  "Mixtures and geochemistry",
  "Equilateral A–B–C composition triangle with quarter-fraction guides, a composition point P, or mixing of endmembers P and Q. Nonnegative input weights are normalized to sum to one; three zero weights mean equal thirds. Mix parameter is the mass/mole fraction of Q on the chosen consistent composition basis. Markers and displayed fractions use the same barycentric construction. No phase boundaries, phase-equilibrium solver or inferred tie lines.",
  [
    choiceParameter(
      "kind",
      "View",
      ["Composition grid", "Composition point", "Two-endmember mixing"],
      1,
    ),
    ...shownFor("kind", [1, 2], ...weightParameters("P", [30, 40, 30])),
    ...shownFor(
      "kind",
      [2],
      ...weightParameters("Q", [10, 20, 70]),
      numberParameter("fraction", "Fraction of endmember Q", 0, 1, 0.5, 0.05),
    ),
  ],
  [
    labelDefinition("a", "A", "Component A"),
    labelDefinition("b", "B", "Component B"),
    labelDefinition("c", "C", "Component C"),
    ...shownFor("kind", [1, 2], labelDefinition("p", "P", "First endmember")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("q", "Q", "Second endmember"),
      labelDefinition("m", "M", "Mixture"),
    ),
  ],
  {
    sumP: "a + b + c",
    sumQ: "qa + qb + qc",
    pA: "sumP ? a / sumP : 1 / 3",
    pB: "sumP ? b / sumP : 1 / 3",
    pC: "sumP ? c / sumP : 1 / 3",
    qA: "sumQ ? qa / sumQ : 1 / 3",
    qB: "sumQ ? qb / sumQ : 1 / 3",
    qC: "sumQ ? qc / sumQ : 1 / 3",
    mA: "(1 - fraction) * pA + fraction * qA",
    mB: "(1 - fraction) * pB + fraction * qB",
    mC: "(1 - fraction) * pC + fraction * qC",
    // Points that are close to one another leave no room for all the names.
    separation: `sqrt((${pPoint[0]} - (${qPoint[0]}))^2 + (190 * (pC - qC))^2)`,
  },
  [
    polylineNode([65, 225], [355, 225], [210, 35], [65, 225]),
    ...[0.25, 0.5, 0.75].flatMap((part) => [
      auxiliaryPolylineNode(mixturePoint(part, 1 - part, 0), mixturePoint(part, 0, 1 - part)),
      auxiliaryPolylineNode(mixturePoint(1 - part, part, 0), mixturePoint(0, part, 1 - part)),
      auxiliaryPolylineNode(mixturePoint(1 - part, 0, part), mixturePoint(0, 1 - part, part)),
      tickNode(100 * part, [65 + 290 * part, 250], [0, 4.55]),
    ]),
    labelNode("a", [65, 225], [-18, 5], "end", true),
    labelNode("b", [355, 225], [18, 5], "start", true),
    labelNode("c", [210, 35], [0, -20]),
    ...nodesWhen(
      "kind",
      dotNode(pPoint),
      auxiliaryPolylineNode(pPoint, [45, 150]),
      labelNode("p", [45, 150], [-12, 0], "end", true),
    ),
    withCondition("kind == 1", compositionNode("p")),
    ...nodesWhen(
      "kind == 2",
      polylineNode(pPoint, qPoint),
      dotNode(qPoint),
      ...nodesWhen(
        "separation > 50",
        auxiliaryPolylineNode(qPoint, [375, 90]),
        labelNode("q", [375, 90], [12, 0], "start", true),
      ),
      circleNode(mPoint, 5),
      ...nodesWhen(
        "separation > 100 && fraction > 0.1 && fraction < 0.9",
        auxiliaryPolylineNode(mPoint, [375, 150]),
        labelNode("m", [375, 150], [12, 0], "start", true),
      ),
      compositionNode("m"),
    ),
  ],
  "ternary barycentric composition triangle Gibbs mixture geochemistry alloy three components mixing",
);
