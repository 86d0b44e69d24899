/*
 * Describes three engineering figures as data: a buckling column, a truss or hanging cable, and a
 * loaded beam. Each template lists parameters, labels, named values and nodes; the values and many
 * node coordinates are formula strings that refer to parameters and values by name, so renaming
 * one means changing the strings too. A parameter called kind picks the case, both inside formulas
 * and in the conditions around groups of nodes. Coordinates grow downward, which is why heights
 * are subtracted from a base line. Where one named value uses another, that other one stands above
 * it.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode, tickNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTickTextX,
  axisTickTextY,
  axisX,
  axisY,
  defineWideTemplate,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

/** The wall that an end of the column is fixed to; up is −1 at the top end. */
const wallNodes = (y: number, down: number) => [
  polylineNode([210, y], [280, y]),
  ...[215, 230, 245, 260, 275].map((x) => polylineNode([x, y], [x - 8, y + 12 * down])),
];

/**
 * A triangular support with its tip at y, closed by repeating the first point. With down as 1 it
 * extends 19 units below y, with −1 the same distance above it. It's one node and not a list like
 * the wall, so callers pass it without spreading.
 */
const pinNode = (y: number, down: number) =>
  polylineNode([245, y], [231, y + 19 * down], [259, y + 19 * down], [245, y]);

/**
 * The sampled curve runs from the bottom at t = 0 to the top at t = 1, and topX has to equal its x
 * at t = 1: only the fixed-free column has moved there, by the full amplitude. loadY follows from
 * the support: the pin's base is at 90 − 19 = 71, and the wall's hatching ends at 78, just below
 * 76. The factor 0.01 turns GPa times cm⁴ into kN m². With 200 GPa, 50 cm⁴ and 3 m the pinned
 * column gives π² · 100 / 9 ≈ 109.662 kN; K = 2 gives a quarter of that and K = 0.5 four times as
 * much.
 */
const columnBuckling = defineSizedTemplate(
  500,
  450,
  "column-buckling",
  "Euler column buckling",
  "Structural stability",
  "First ideal elastic buckling modes for pinned-pinned, fixed-free and fixed-fixed slender columns. Pcr=pi^2 EI/(KL)^2 with K=1, 2 or 0.5. Young modulus is GPa, second moment is cm^4 and length is metres; the result is kN. Deflection amplitude is illustrative, independent of applied load. No yielding, imperfections, post-buckling or structural design check.",
  [
    choiceParameter("kind", "End conditions", ["Pinned–pinned", "Fixed–free", "Fixed–fixed"]),
    numberParameter("modulus", "Young modulus (GPa)", 1, 300, 200, 1),
    numberParameter("inertia", "Second moment (cm⁴)", 1, 500, 50, 1),
    numberParameter("length", "Length (m)", 0.5, 10, 3, 0.5),
    numberParameter("amplitude", "Illustrated deflection", 10, 55, 30, 5),
  ],
  [
    labelDefinition("load", "P", "Compressive load"),
    labelDefinition("lengthLabel", "L", "Column length"),
    labelDefinition("factor", "K", "Effective-length factor"),
    labelDefinition("critical", "P(cr)", "Critical load"),
  ],
  {
    factor: "kind == 0 ? 1 : kind == 1 ? 2 : 0.5",
    // In kN from GPa, cm⁴ and m
    critical: "π^2 * 0.01 * modulus * inertia / (factor * length)^2",
    topX: "245 + (kind == 1 ? amplitude : 0)",
    // The load presses on the support, if there is one.
    loadY: "kind == 0 ? 71 : kind == 1 ? 90 : 76",
  },
  [
    dashedStyle(polylineNode([245, 90], [245, 290])),
    sampleNode("t", 0, 1, [
      `245 + amplitude * (kind == 0 ? sin(π * t)
        : kind == 1 ? 1 - cos(π * t / 2) : (1 - cos(2 * π * t)) / 2)`,
      "290 - 200 * t",
    ]),
    arrowNode(["topX", "loadY - 45"], ["topX", "loadY"]),
    labelNode("load", ["topX", "loadY - 25"], [18, 4.55], "start"),
    arrowNode([125, 90], [125, 290], true),
    labelNode("lengthLabel", [125, 190], [-18, 4.55]),
    ...nodesWhen("kind == 0", pinNode(90, -1), pinNode(290, 1)),
    ...nodesWhen("kind == 2", ...wallNodes(90, -1)),
    ...nodesWhen("kind > 0", ...wallNodes(290, 1)),
    readoutNode("[factor] = {factor}", [250, 310], [0, 35]),
    readoutNode("[critical] = {round(critical, 3)} kN", [250, 310], [0, 62]),
  ],
  "Euler buckling slender column effective length pinned clamped instability",
);

/**
 * Builds the hyperbolic cosine as formula text. The argument is pasted directly after a minus
 * sign, so a sum has to come in its own parentheses, or only its first term would be negated. The
 * result ends in a division by 2 and has no parentheses around the whole.
 */
const getCosh = (x: string) => `(exp(${x}) + exp(-${x})) / 2`;

/**
 * One unit serves both directions of the truss, so its aspect ratio stays true: a half-span of 2 m
 * and a rise of 1 m give min(85, 160) = 85, the base from 85 to 425 and the apex at 185. A load of
 * 40 N then gives 44.72 N in each side and 40 N in the base. Both cables are instead stretched to
 * run from y = 100 at the supports to 250 in the middle. For the catenary this means dividing by
 * stretch − 1, which stays above 0 because span / a is at least 0.1.
 */
const cablesTrusses = defineWideTemplate(
  "cables-trusses",
  "Symmetric trusses and suspended cables",
  "Cable and truss mechanics",
  "A symmetric pin-jointed triangular truss under a vertical apex load, a parabolic cable loaded uniformly per horizontal length, or a self-weight catenary. Truss member forces are exact for its shown aspect ratio. Cable drawings normalize horizontal/vertical scales separately; H=w*b²/(2f) for a parabola and H=w*a for a catenary. No arbitrary truss network, extensibility, distributed-wind or structural design check.",
  [
    choiceParameter("kind", "Construction", [
      "Symmetric triangular truss",
      "Uniform-horizontal-load parabola",
      "Self-weight catenary",
    ]),
    numberParameter("span", "Half-span b (m)", 0.5, 3, 2, 0.5),
    ...shownFor("kind", [0, 1], numberParameter("rise", "Rise / sag f (m)", 0.2, 2, 1, 0.2)),
    ...shownFor("kind", [0], numberParameter("load", "Apex load W (N)", 10, 100, 40, 10)),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("weight", "Distributed load w (N/m)", 10, 100, 30, 5),
    ),
    ...shownFor("kind", [2], numberParameter("a", "Catenary parameter a (m)", 1, 5, 2, 0.5)),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("loadLabel", "W", "Apex load"),
      labelDefinition("side", "N(side)", "Side-member compression"),
      labelDefinition("base", "N(base)", "Base-member tension"),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      labelDefinition("horizontal", "H", "Horizontal cable tension"),
      labelDefinition("maximum", "T(support)", "Support cable tension"),
    ),
  ],
  {
    // Pixels for a metre of the truss
    unit: "min(170 / span, 160 / rise)",
    apex: "270 - unit * rise",
    side: "load * sqrt(span^2 + rise^2) / (2 * rise)",
    base: "load * span / (2 * rise)",
    horizontal: "kind == 1 ? weight * span^2 / (2 * rise) : weight * a",
    stretch: getCosh("(span / a)"),
    maximum: "kind == 1 ? sqrt(horizontal^2 + (weight * span)^2) : horizontal * stretch",
  },
  [
    ...nodesWhen(
      "kind == 0",
      polylineNode(
        ["255 - unit * span", 270],
        [255, "apex"],
        ["255 + unit * span", 270],
        ["255 - unit * span", 270],
      ),
      arrowNode([255, "apex - 55"], [255, "apex"]),
      labelNode("loadLabel", [255, "apex - 30"], [17, 4.55], "start"),
      valueReadoutRow("side", "side", 0, " N"),
      valueReadoutRow("base", "base", 1, " N"),
    ),
    withCondition("kind == 1", sampleNode("t", -1, 1, ["255 + 170 * t", "250 - 150 * t^2"])),
    withCondition(
      "kind == 2",
      sampleNode("u", -1, 1, [
        "255 + 170 * u",
        `250 - 150 * (${getCosh("(span * u / a)")} - 1) / (stretch - 1)`,
      ]),
    ),
    ...nodesWhen(
      "kind > 0",
      polylineNode([85, 70], [85, 135]),
      polylineNode([425, 70], [425, 135]),
      valueReadoutRow("horizontal", "horizontal", 0, " N"),
      valueReadoutRow("maximum", "maximum", 1, " N"),
    ),
  ],
  "catenary cable truss member force tension parabolic suspended load",
);

/**
 * Both moment curves share one scale, 360 units for each unit of M / (W L): the point load's peak
 * of 0.25 is 90 high and the uniform load's 0.125 is 45 high. The gap between the diagrams grows
 * with the text size, and everything in the lower one hangs on lowerTitle or bottom so that it
 * moves along. For tip, P L³ / (3 E I) in these units leaves the factor 1000000 / 30; 4 kN, 2 m,
 * 200 GPa and 4000 cm⁴ give 1.333 mm. The deflection curve is divided by the tip value, so it ends
 * at 1 for any load.
 */
const beamInternalForces = defineSizedTemplate(
  540,
  650,
  "beam-internal-forces",
  "Beam shear, bending moment and deflection",
  "Beam mechanics",
  "Ideal Euler-Bernoulli examples: simply supported central point load or uniform load, with normalized shear/moment diagrams; or a cantilever with end force and normalized deflection. W is total applied load. Physical extrema use kN, m, GPa and cm^4, with tip deflection in mm. Small-deflection, constant-EI assumptions; no arbitrary loading, shear deformation, yielding or design assessment.",
  [
    choiceParameter("kind", "Load case", [
      "Central point load: shear and moment",
      "Uniform load: shear and moment",
      "Cantilever end-force deflection",
    ]),
    numberParameter("length", "Beam length (m)", 0.5, 3, 2, 0.5),
    numberParameter("load", "Point load (kN)", 0.5, 10, 4, 0.5),
    numberParameter("uniform", "Uniform load (kN/m)", 0.5, 10, 2, 0.5),
    numberParameter("modulus", "Young modulus (GPa)", 100, 250, 200, 10),
    numberParameter("inertia", "Second moment (cm⁴)", 1000, 10000, 4000, 500),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("shear", "V / W", "Normalized shear"),
      labelDefinition("moment", "M / (W L)", "Normalized moment"),
    ),
    labelDefinition("position", "x / L", "Beam coordinate"),
    ...shownFor("kind", [2], labelDefinition("deflection", "w / w(tip)", "Normalized deflection")),
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("maxShear", "V(max)", "Shear extremum"),
      labelDefinition("maxMoment", "M(max)", "Moment extremum"),
    ),
    ...shownFor("kind", [2], labelDefinition("tip", "w(tip)", "Tip deflection")),
  ],
  {
    total: "kind == 1 ? uniform * length : load",
    gap: "max(150, 4 * fontSize / scale)",
    lowerTitle: "200 + gap",
    bottom: "lowerTitle + 155",
    // In mm from kN, m, GPa and cm⁴
    tip: "1000000 / 30 * load * length^3 / (modulus * inertia)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      arrowNode([85, 155], [440, 155]),
      arrowNode([85, 200], [85, 65]),
      labelNode("shear", [255, 45], [0, -12]),
      ...[-0.5, 0.5].map((force) => tickNode(force, [85, 155 - 90 * force], [-14, 4.55], "end")),
      withCondition("kind == 0", polylineNode([85, 110], [255, 110], [255, 200], [425, 200])),
      withCondition("kind == 1", polylineNode([85, 110], [425, 200])),
      arrowNode([85, "bottom"], [440, "bottom"]),
      arrowNode([85, "bottom"], [85, "lowerTitle + 25"]),
      labelNode("moment", [255, "lowerTitle"], [0, -10]),
      {
        // An odd number of samples has the peak among them.
        ...sampleNode("t", 0, 1, [
          axisX("t", 0, 1),
          "bottom - 180 * (kind == 0 ? min(t, 1 - t) : t * (1 - t))",
        ]),
        samples: 81,
      },
      ...[0, 0.5, 1].map((position) => tickNode(position, [85 + 340 * position, "bottom"])),
      labelNode("position", [255, "bottom"], [0, 40]),
      valueReadoutRow("maxShear", "total / 2", 0, " kN", [255, "bottom"]),
      valueReadoutRow("maxMoment", "(kind == 0 ? 0.25 : 0.125) * total * length", 1, " kN m", [
        255,
        "bottom",
      ]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("position", "deflection"),
      sampleNode("s", 0, 1, [axisX("s", 0, 1), axisY("s^2 * (3 - s) / 2")]),
      valueReadoutRow("tip", "tip", 0, " mm"),
      ...[0, 0.5, 1].flatMap((part) => [
        axisTickTextX(part, 85 + 340 * part),
        axisTickTextY(part, 270 - 190 * part),
      ]),
    ),
  ],
  "beam shear bending moment Euler Bernoulli deflection cantilever simply supported",
);

/**
 * The templates aren't exported on their own, so one that is missing from this list can't be
 * reached through this module.
 */
export const structures: readonly DrawingTemplate[] = [
  columnBuckling,
  cablesTrusses,
  beamInternalForces,
];
