/*
 * Draws one of three two-body constructions, chosen by "kind": an ellipse with a velocity arrow,
 * two equal-time sectors, or a Hohmann transfer. Nearly all geometry is kept as text expressions
 * over the parameters and a shared table of named values. A mean anomaly goes through the Newton
 * chain to an eccentric anomaly, which the orbit formula turns into coordinates for dots, arrows
 * and sector outlines. The primary stays at [240, 175] in every construction. The names used
 * inside the expressions must match the keys of that table, as TypeScript doesn't check the text.
 */
import type { NamedValues, SampleNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { calloutNodes, dotNode, readoutNode } from "../../kit/plotNodes.ts";

/** By the eccentric anomaly: 0 is the periapsis on the right, and the body goes around the left. */
const orbitPoint = (anomaly: string): TemplatePoint => [
  `240 + 110 * (cos(${anomaly}) - eccentricity)`,
  `175 - 110 * minor * sin(${anomaly})`,
];

/** Kepler's equation, solved by six Newton steps; the last value has the number 6. */
const solveKepler = (name: string, mean: string): NamedValues => ({
  [`${name}0`]: mean,
  ...Object.fromEntries(
    [0, 1, 2, 3, 4, 5].map((step) => {
      // Each entry of the chain refers to the one before it, and step 0 is the mean anomaly
      // itself, the starting guess.
      const guess = `${name}${step}`;
      // The mean is pasted in after a minus sign, so a sum needs its own brackets, as in "(π +
      // sweep)"; without them the sweep would be added instead of subtracted. The divisor stays at
      // 0.25 or more, since the eccentricity ends at 0.75. With e = 0.5 and a mean of 55 degrees,
      // 0.960 radians, the first step gives 0.960 + 0.410 / 0.713, about 1.534.
      return [
        `${name}${step + 1}`,
        `${guess} - (${guess} - eccentricity * sin(${guess}) - ${mean}) / (1 - eccentricity * cos(${guess}))`,
      ];
    }),
  ),
});

/** What the line from the primary sweeps. The first and the last sample are the primary itself. */
function sectorNode(index: string, from: string, to: string): SampleNode {
  // Index 1 gives the start angle and index 78 the end angle, hence the division by 77. These are
  // eccentric anomalies, so both ends must already be solved; 0 and π need no solving, as there
  // the mean and eccentric anomalies agree.
  const [x, y] = orbitPoint(`(${from} + (${to} - ${from}) * (${index} - 1) / 77)`);
  // The limits lie half a step inside the ends, so a small rounding error in the index can't turn
  // an end into an arc point.
  const isPrimary = `${index} < 0.5 || ${index} > 78.5`;
  // Both coordinates use the same test, so they jump to the primary together. The outline then
  // runs from the focus to the arc, along it and back.
  const outline = sampleNode(index, 0, 79, [
    `${isPrimary} ? 240 : ${x}`,
    `${isPrimary} ? 175 : ${y}`,
  ]);
  return filledStyle(outline, 0.18);
}

/**
 * A pair of expressions, not numbers: the dot, the arrow, its tip and the caption line all follow
 * the anomaly through the sixth Newton value.
 */
const body = orbitPoint("current6");

/**
 * The semi-major axis is 110, so e = 0.5 puts the periapsis at x = 295 and the apoapsis at 75.
 * Dividing by speed keeps the arrow's length constant, and speed can't be zero while minor is
 * above zero. In the transfer the outer radius is fixed and the inner one shrinks: ratio 2 gives
 * inner 55 and transferA 82.5, so the half ellipse runs from x = 295 to 130, touching both
 * circles. Its readout is 0.1547 + 0.1298, shown as 0.2845.
 */
export const orbitalMechanics = defineSizedTemplate(
  640,
  430,
  "orbital-mechanics",
  "Kepler orbits and Hohmann transfer",
  "Orbital mechanics",
  "Bound elliptical orbit with primary at a focus, mean anomaly solved by six Newton updates (eccentricity<=0.75), and a tangent velocity direction. Equal-time mode shades sectors with equal mean-anomaly spans at periapsis and apoapsis. Hohmann mode is a coplanar two-impulse transfer between circular orbits, giving total delta-v normalized by the initial circular speed. These are two-body constructions; no N-body propagation or mission optimization.",
  [
    choiceParameter("kind", "Construction", [
      "Ellipse and tangent velocity",
      "Equal-time swept areas",
      "Hohmann transfer",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("eccentricity", "Eccentricity e", 0, 0.75, 0.5, 0.05),
    ),
    ...shownFor("kind", [0], numberParameter("anomaly", "Mean anomaly (degrees)", 0, 360, 55, 5)),
    ...shownFor(
      "kind",
      [1],
      numberParameter("sweepDegrees", "Equal mean-anomaly span (degrees)", 20, 80, 45, 5),
    ),
    ...shownFor("kind", [2], numberParameter("ratio", "Outer / inner radius", 1.2, 3, 2, 0.1)),
  ],
  [
    textLabelDefinition("primary", "Primary", "Central-body caption"),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("planet", "Body", "Orbiting-body caption"),
      labelDefinition("velocity", "v", "Velocity direction"),
      textLabelDefinition("periapsis", "Periapsis", "Closest approach"),
      textLabelDefinition("apoapsis", "Apoapsis", "Farthest approach"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("equal", "Equal time / equal swept area", "Sector caption"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("burn1", "Burn 1", "First burn"),
      textLabelDefinition("burn2", "Burn 2", "Second burn"),
      textLabelDefinition("delta", "Total delta-v / v1", "Normalized transfer cost"),
    ),
  ],
  {
    minor: "sqrt(1 - eccentricity^2)",
    mean: "radians(anomaly)",
    sweep: "radians(sweepDegrees)",
    ...solveKepler("current", "mean"),
    ...solveKepler("peri", "sweep"),
    ...solveKepler("apo", "(π + sweep)"),
    // An arrow of 55 along the orbit
    speed: "sqrt(sin(current6)^2 + (minor * cos(current6))^2)",
    velocityX: `${body[0]} - 55 * sin(current6) / speed`,
    velocityY: `${body[1]} - 55 * minor * cos(current6) / speed`,
    inner: "110 / ratio",
    transferA: "(110 + inner) / 2",
    transferB: "sqrt(110 * inner)",
  },
  [
    ...nodesWhen(
      "kind == 1",
      sectorNode("near", "0", "peri6"),
      sectorNode("far", "π", "apo6"),
      labelNode("equal", [240, 310], [0, 30]),
    ),
    withCondition("kind < 2", sampleNode("t", 0, 2 * Math.PI, orbitPoint("t"))),
    dotNode([240, 175], 5),
    ...calloutNodes("primary", [240, 175], [420, 280]),
    ...nodesWhen(
      "kind == 0",
      dotNode(body, 4),
      arrowNode(body, ["velocityX", "velocityY"]),
      ...calloutNodes("planet", body, [430, 45]),
      labelNode(
        "velocity",
        ["velocityX", "velocityY"],
        ["-16 * sin(current6)", "4.55 - 16 * cos(current6)"],
        "middle",
        true,
      ),
      labelNode("periapsis", orbitPoint("0"), [14, 4.55], "start", true),
      // Below, as the orbit may reach far to the left
      auxiliaryPolylineNode(orbitPoint("π"), [orbitPoint("π")[0], 290]),
      labelNode("apoapsis", [orbitPoint("π")[0], 290], [0, 14], "middle", true),
    ),
    ...nodesWhen(
      "kind == 2",
      dashedStyle(circleNode([240, 175], "inner")),
      dashedStyle(circleNode([240, 175], 110)),
      sampleNode("u", 0, Math.PI, [
        "240 + transferA * cos(u) - transferA + inner",
        "175 - transferB * sin(u)",
      ]),
      arrowNode(["240 + inner", 175], ["240 + inner", 135]),
      arrowNode([130, 175], [130, 215]),
      ...calloutNodes("burn1", ["240 + inner", 175], [380, 135]),
      labelNode("burn2", [130, 175], [-18, 20], "end", true),
      readoutNode(
        `[delta] = {round(sqrt(2 * ratio / (1 + ratio)) - 1
          + (1 - sqrt(2 / (1 + ratio))) / sqrt(ratio), 4)}`,
        [240, 310],
        [0, 30],
      ),
    ),
  ],
  "astronomy astrodynamics orbital mechanics Kepler ellipse mean anomaly equal area Hohmann transfer delta v",
);
