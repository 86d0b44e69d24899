/*
 * Builds two templates, one for random walks and one for a two-state Markov chain. The walks are
 * computed once, when the module loads, and their points are written as plain numbers into
 * formulas that pick one of three examples. The Markov chain is computed in the formulas
 * themselves, each probability from the one before, because its parameters can be edited. In both,
 * a fixed list of steps is laid out in advance, and the steps parameter only selects how much is
 * shown or which value is read out.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  circleNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTicksY,
  axisTickTextY,
  axisX,
  axisY,
  columnArrowNode,
  columnX,
  curvedArrowNodes,
  dashedLevelNode,
  defineWideTemplate,
  labelReadoutRow,
  namedCircleNodes,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Random walks, and chains of states.

/** The square lattice's steps to the right, down, left and up. */
const directions = [
  [1, 0],
  [0, 1],
  [-1, 0],
  [0, -1],
] as const;

/**
 * One generated sequence carries a one-dimensional and a two-dimensional walk side by side, so an
 * example number selects a pair of walks.
 */
interface WalkPoint {
  /** After as many steps in one dimension. */
  readonly one: number;
  readonly x: number;
  /**
   * Subtracted from 175 when plotted, so a positive value lies towards the arrowhead of the
   * vertical axis.
   */
  readonly y: number;
}

/**
 * Has to match the upper limit of the steps parameter, since a later step would have no point to
 * draw.
 */
const stepCount = 32;

/** A linear congruential generator: the same seed gives the same walk for ever. */
function walk(seed: number): readonly WalkPoint[] {
  // The whole walk follows from this number; nothing random is read from outside.
  let state = seed;
  let point: WalkPoint = { one: 0, x: 0, y: 0 };
  // Begins with the start, so points[n] is the place after n steps and the list has 33 entries.
  const points = [point];
  for (let step = 0; step < stepCount; step++) {
    // Math.imul keeps the low 32 bits of the product, which a plain multiplication could lose to
    // rounding. The shift by zero then makes the sum an unsigned 32-bit number. Seed 37 gives
    // 61587425 + 1013904223 = 1075491648.
    state = (Math.imul(1664525, state) + 1013904223) >>> 0;
    // High bits are used because the low bits of such a generator repeat after short cycles. For
    // seed 37 the first state shifted by 25 is 32, and 32 % 4 = 0 picks [1, 0]. The remainder is
    // within the table, so the fallback only satisfies the type checker.
    const [dx, dy] = directions[(state >>> 25) % 4] ?? [0, 0];
    // Takes a different bit from the two used above. In the same example the shifted state is 128,
    // which is even, so the one-dimensional walk goes to -1.
    const direction = (state >>> 23) % 2 === 1 ? 1 : -1;
    point = { one: point.one + direction, x: point.x + dx, y: point.y + dy };
    points.push(point);
  }
  return points;
}

/**
 * Three seeds, to agree with the three names that choose unpacks and the three options of the
 * realization parameter.
 */
const walks = [37, 91, 173].map(walk);

/**
 * The largest distance from zero along the named coordinates, plus 1. The extra unit keeps the
 * path off the edge of its range and the result above zero, so it can be a divisor.
 */
const getReach = (points: readonly WalkPoint[], ...coordinates: readonly (keyof WalkPoint)[]) =>
  1 + Math.max(...points.flatMap((point) => coordinates.map((name) => Math.abs(point[name]))));

/**
 * Taken over all three walks, so the vertical scale stays the same when the example changes. The
 * plane view instead scales each example by its own reach.
 */
const reach = getReach(walks.flat(), "one");

/** What belongs to the chosen example. */
const choose = (getValue: (points: readonly WalkPoint[]) => number): string => {
  // The values end up as literals in a conditional formula. Its outer brackets let callers
  // multiply the result, as in xyUnit * (...).
  const [first, second, third] = walks.map(getValue);
  return `(realization == 0 ? ${first} : realization == 1 ? ${second} : ${third})`;
};

/**
 * Includes 0 and 32: one more point than there are steps.
 */
const stepIndices = Array.from({ length: stepCount + 1 }, (_, index) => index);

/**
 * Count 0 falls on x = 85, 16 on 255 and 32 on 425, the same ends as the straight mean-square
 * line.
 */
const countX = (count: number) => 85 + (340 * count) / stepCount;

/**
 * All 32 segments exist and their conditions hide those beyond the chosen count. The mean-square
 * view needs just one straight line for any step length, because the tick texts carry the factor:
 * at a length of 0.5, the ticks for 16 and 32 steps read 4 and 8. With the defaults of 24 steps
 * and length 1, MSD is 24 and RMS about 4.9.
 */
const randomWalks = defineWideTemplate(
  "random-walks",
  "Random-walk realizations and mean-square displacement",
  "Stochastic processes",
  "Three fixed seeded examples of symmetric one-dimensional or cardinal-step two-dimensional walks, plus the ensemble relation mean-square displacement=N*a² for independent steps of length a. The selected path is not an ensemble estimate and does not re-randomize. Axes use step counts/step-length units; RMS and MSD use the chosen a. No stochastic differential-equation solver or uncertainty inference.",
  [
    choiceParameter("kind", "Construction", [
      "One-dimensional walk",
      "Two-dimensional walk",
      "Ensemble mean-square displacement",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      choiceParameter("realization", "Fixed example", ["Example 1", "Example 2", "Example 3"]),
    ),
    numberParameter("steps", "Number of steps", 4, 32, 24, 1),
    numberParameter("length", "Step length a", 0.1, 2, 1, 0.1),
  ],
  [
    ...shownFor("kind", [0, 2], labelDefinition("count", "N", "Step-count axis")),
    ...shownFor("kind", [0, 1], labelDefinition("position", "x / a", "Normalized displacement")),
    ...shownFor("kind", [1], labelDefinition("y", "y / a", "Normalized vertical displacement")),
    labelDefinition("msd", "MSD", "Ensemble mean-square displacement"),
    labelDefinition("rms", "RMS", "Ensemble RMS displacement"),
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("example", "Open: start; filled: end (one realization)", "Walk legend"),
    ),
  ],
  {
    xyUnit: choose((points) => 100 / getReach(points, "x", "y")),
    ...Object.fromEntries(
      stepIndices.flatMap((index) => {
        // Each coordinate becomes a choice among the three examples at this step.
        const at = (coordinate: keyof WalkPoint) =>
          choose((points) => points[index]?.[coordinate] ?? 0);
        // xyUnit is 100 divided by the reach, so a plane path stays less than 100 units from its
        // start at [255, 175] in either direction.
        return [
          [`oy${index}`, axisY(at("one"), -reach, reach)],
          [`wx${index}`, `255 + xyUnit * ${at("x")}`],
          [`wy${index}`, `175 - xyUnit * ${at("y")}`],
        ];
      }),
    ),
  },
  [
    ...stepIndices.slice(1).flatMap((index) => {
      // Index 0 is left out of this loop because a segment needs a point before it. It needs no
      // end dot either, as the smallest step count is 4.
      const linePoint: TemplatePoint = [countX(index), `oy${index}`];
      const planePoint: TemplatePoint = [`wx${index}`, `wy${index}`];
      return [
        ...nodesWhen(
          `kind == 0 && steps >= ${index}`,
          polylineNode([countX(index - 1), `oy${index - 1}`], linePoint),
        ),
        ...nodesWhen(
          `kind == 1 && steps >= ${index}`,
          polylineNode([`wx${index - 1}`, `wy${index - 1}`], planePoint),
        ),
        withCondition(`kind == 0 && steps == ${index}`, dotNode(linePoint)),
        withCondition(`kind == 1 && steps == ${index}`, dotNode(planePoint)),
      ];
    }),
    ...nodesWhen("kind == 0", ...axisFrameNodes("count", "position"), circleNode([85, 175], 3)),
    ...nodesWhen(
      "kind == 1",
      arrowNode([75, 175], [435, 175]),
      arrowNode([255, 280], [255, 55]),
      labelNode("position", [435, 175], [12, 0], "start"),
      labelNode("y", [255, 55], [0, -18]),
      circleNode([255, 175], 3),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("count", "msd"),
      polylineNode([85, 270], [425, 80]),
      ...[0, 16, 32].map((count) => axisTickTextY(`${count} * length^2`, axisY(count, 0, 32))),
    ),
    ...nodesWhen("kind != 1", ...axisTicksX([0, 16, 32], 0, 32)),
    valueReadoutRow("rms", "length * sqrt(steps)"),
    valueReadoutRow("msd", "steps * length^2", 1),
    withCondition("kind < 2", labelReadoutRow("example", 2)),
  ],
  "stochastic Brownian random walk diffusion mean square displacement RMS seeded example",
);

/**
 * Ends at 8, the upper limit of the steps parameter; the b8 fallback in currentB depends on that
 * too.
 */
const chainSteps = [0, 1, 2, 3, 4, 5, 6, 7, 8];

/**
 * No range is passed to axisY, as with the stationary level, so that both are placed on one scale.
 */
const probabilityPoint = (step: number): TemplatePoint => [axisX(step, 0, 8), axisY(`b${step}`)];

/**
 * Column 1 repeats the loop of column 0, moved right by col. The ends are tied to radius, so the
 * loop rises with a larger circle.
 */
const selfLoopNodes = (column: number) => {
  const at = (x: number, y: Formula): TemplatePoint => [`${x} + ${column} * col`, y];
  return curvedArrowNodes(at(70, "155 - radius"), at(10, 15), at(190, 15), at(130, "155 - radius"));
};

/**
 * With p = 0.3, q = 0.2 and a start of 0, the formulas give b1 = 0.3, b2 = 0.3 + 0.5 * 0.3 = 0.45
 * and b5 = 0.58125, nearing 0.3 / 0.5 = 0.6. The absorbing view works through qEffective = 0,
 * which makes the stationary value 1, so the recurrence and the B→B readout must use it rather
 * than q. The divisor stays positive because p is at least 0.1. currentB tests steps 0 to 7 in
 * turn and leaves b8 for the rest.
 */
const markovChains = defineWideTemplate(
  "markov-chains",
  "Two-state Markov chains",
  "Stochastic processes",
  "Two-state transition graph, discrete probability evolution, or an absorbing B state. p=P(A→B), q=P(B→A); b(n+1)=p+(1-p-q)b(n). The stationary B probability is p/(p+q), with q=0 in the absorbing view. Initial B probability and step count are editable. This is a two-state homogeneous example, not a general transition-matrix, hidden-state or inference tool.",
  [
    choiceParameter("kind", "Construction", [
      "Transition probabilities",
      "Probability evolution",
      "Absorbing state B",
    ]),
    numberParameter("p", "P(A → B)", 0.1, 0.9, 0.3, 0.1),
    numberParameter("q", "P(B → A)", 0.1, 0.9, 0.2, 0.1),
    numberParameter("initial", "Initial P(B)", 0, 1, 0, 0.1),
    numberParameter("steps", "Displayed step", 0, 8, 5, 1),
  ],
  [
    ...shownFor(
      "kind",
      [0, 2],
      labelDefinition("a", "A"),
      labelDefinition("b", "B"),
      labelDefinition("ab", "P(A→B)"),
    ),
    ...shownFor("kind", [0], labelDefinition("ba", "P(B→A)")),
    ...shownFor("kind", [0, 2], labelDefinition("aa", "P(A→A)"), labelDefinition("bb", "P(B→B)")),
    labelDefinition("stationary", "π(B)"),
    labelDefinition("current", "P(B,n)"),
    ...shownFor("kind", [1], labelDefinition("step", "n"), labelDefinition("probability", "P(B)")),
  ],
  {
    col: "max(260, 14 * fontSize / scale)",
    radius: "max(36, 2 * fontSize / scale)",
    qEffective: "kind == 2 ? 0 : q",
    b0: "initial",
    ...Object.fromEntries(
      chainSteps.slice(1).map((step) => [`b${step}`, `p + (1 - p - qEffective) * b${step - 1}`]),
    ),
    stationary: "p / (p + qEffective)",
    currentB: chainSteps
      .slice(0, -1)
      .reduceRight((rest, step) => `steps == ${step} ? b${step} : ${rest}`, "b8"),
  },
  [
    ...nodesWhen(
      "kind != 1",
      ...namedCircleNodes("a", [100, 160]),
      ...namedCircleNodes("b", [columnX(1), 160]),
      ...selfLoopNodes(0),
      ...selfLoopNodes(1),
      readoutNode("[aa] = {round(1 - p, 4)}", [100, 0], [0, -25]),
      readoutNode("[bb] = {round(1 - qEffective, 4)}", [columnX(1), 0], [0, -25]),
      readoutNode("[stationary] = {round(stationary, 4)}", [columnX(0.5), 240], [0, 65]),
      readoutNode("[current] = {round(currentB, 4)}", [columnX(0.5), 240], [0, 87]),
    ),
    ...nodesWhen(
      "kind == 0",
      ...curvedArrowNodes(
        ["105 + radius", 145],
        [columnX(0.35), 75],
        [columnX(0.65), 75],
        ["95 + col - radius", 145],
      ),
      readoutNode("[ab] = {round(p, 4)}", [columnX(0.5), 95], [0, -30]),
      ...curvedArrowNodes(
        ["95 + col - radius", 180],
        [columnX(0.65), 260],
        [columnX(0.35), 260],
        ["105 + radius", 180],
      ),
      readoutNode("[ba] = {round(q, 4)}", [columnX(0.5), 240], [0, 30]),
    ),
    ...nodesWhen(
      "kind == 2",
      columnArrowNode(0, 160, "radius"),
      readoutNode("[ab] = {round(p, 4)}", [columnX(0.5), 160], [0, 40]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("step", "probability"),
      ...axisTicksY([0, 0.5, 1]),
      ...axisTicksX([0, 4, 8], 0, 8),
      dashedLevelNode(axisY("stationary")),
      polylineNode(...chainSteps.map(probabilityPoint)),
      ...chainSteps.map((step) => dotNode(probabilityPoint(step))),
      valueReadoutRow("stationary", "stationary", 1),
      valueReadoutRow("current", "currentB", 2),
    ),
  ],
  "Markov transition probability stationary distribution absorbing chain stochastic recurrence",
);

export const stochasticProcesses: readonly DrawingTemplate[] = [randomWalks, markovChains];
