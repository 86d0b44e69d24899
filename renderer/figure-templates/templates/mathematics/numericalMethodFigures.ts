/*
 * Describes two figures of applied mathematics: discretization sketches with four variants, and
 * bifurcation diagrams with four normal forms. The first is assembled from node lists with fixed
 * coordinates that are built once when the module loads, and the chosen kind only decides which
 * list is shown. The second maps equilibria to the canvas through one coordinate helper, and its
 * slider moves nothing but the guide line and its caption. In both, the kind number is the
 * position in the option list, and it ties parameters, labels and nodes together.
 */
import type { DrawingTemplate, LabelAnchor, TemplatePoint } from "../../../figures/types.ts";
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
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode, tickNode } from "../../kit/plotNodes.ts";

/**
 * Positions are canvas units with y growing downward, not grid indexes, so north has the smaller
 * y.
 */
interface GridPoint {
  /**
   * Doubles as the key of a label definition in the template, so renaming one means renaming the
   * other.
   */
  readonly label: string;
  /**
   * The coefficient before division by h². Within each stencil the weights add up to zero, 1 - 2 +
   * 1 on the line and 4 · 1 - 4 in the plane, so a constant field gives a zero derivative.
   */
  readonly weight: number;
  readonly x: number;
  readonly y: number;
}

/**
 * The radius 17 is repeated wherever a connecting line has to end on the rim, so it can't be
 * changed here alone. The label isn't read; callers place the name themselves, because its
 * position differs between the two stencils.
 */
const weightNodes = ({ weight, x, y }: GridPoint) => [
  circleNode([x, y], 17),
  tickNode(weight, [x, y], [0, 4.55]),
];

/**
 * The template's connecting lines are written out for these positions: 80 + 17 gives the 97 where
 * the first begins, and 200 - 17 the 183 where it ends. Moving a point means moving those lines as
 * well.
 */
const lineStencil: readonly GridPoint[] = [
  { label: "left", weight: 1, x: 80, y: 130 },
  { label: "center", weight: -2, x: 200, y: 130 },
  { label: "right", weight: 1, x: 320, y: 130 },
];

/** A neighbour in the plane, and where its name stands beside it. */
interface Neighbor extends GridPoint {
  /**
   * Measured from the centre of the circle, so 25 sideways leaves 8 units beyond the rim.
   */
  readonly offset: TemplatePoint;
  /**
   * Has to suit the offset: a name on the left uses "end" so that longer text grows away from the
   * circle, not into it.
   */
  readonly anchor: LabelAnchor;
}

/**
 * Each neighbour shares either x = 200 or y = 140 with the centre, which the connecting lines rely
 * on.
 */
const planeNeighbors: readonly Neighbor[] = [
  { label: "north", weight: 1, x: 200, y: 45, offset: [0, -25], anchor: "middle" },
  { label: "south", weight: 1, x: 200, y: 235, offset: [25, 4.55], anchor: "start" },
  { label: "west", weight: 1, x: 90, y: 140, offset: [-25, 4.55], anchor: "end" },
  { label: "east", weight: 1, x: 310, y: 140, offset: [25, 4.55], anchor: "start" },
];

/**
 * The centre is added apart from its neighbours since it has no line of its own; its name goes up
 * and to the right, between the north and east arms.
 */
const planeStencilNodes = [
  ...planeNeighbors.flatMap((point) => {
    const { anchor, label, offset, x, y } = point;
    // One of the two signs is zero, which makes the line run straight from rim to rim. North gives
    // 0 and 1, hence a line from (200, 62) to (200, 123). A diagonal neighbour would move 17 along
    // both axes and leave a gap at each circle.
    const [right, down] = [Math.sign(200 - x), Math.sign(140 - y)];
    return [
      polylineNode([x + 17 * right, y + 17 * down], [200 - 17 * right, 140 - 17 * down]),
      ...weightNodes(point),
      labelNode(label, [x, y], offset, anchor, true),
    ];
  }),
  ...weightNodes({ label: "ij", weight: -4, x: 200, y: 140 }),
  labelNode("ij", [200, 140], [25, -27], "start", true),
];

/**
 * The arrows start at the middle of the faces of a square from (145, 85) to (255, 195) and all
 * point outward, so a positive flux leaves the cell on every side.
 */
const volumeNodes = [
  rectangleNode(145, 85, 110, 110),
  insideLabelNode("cell", [200, 140]),
  arrowNode([200, 85], [200, 35]),
  labelNode("fluxN", [200, 35], [0, -15], "middle", true),
  arrowNode([200, 195], [200, 245]),
  labelNode("fluxS", [200, 245], [0, 25], "middle", true),
  arrowNode([145, 140], [85, 140]),
  labelNode("fluxW", [85, 140], [-15, 4.55], "end", true),
  arrowNode([255, 140], [315, 140]),
  labelNode("fluxE", [315, 140], [15, 4.55], "start", true),
];

/**
 * The inner lines divide the rectangle into 6 columns of 35 and 5 rows of 30. Top and bottom share
 * one label definition, and the instance numbers 0 and 1 tell its two places apart.
 */
const meshNodes = [
  rectangleNode(95, 65, 210, 150),
  ...[130, 165, 200, 235, 270].map((x) => auxiliaryPolylineNode([x, 65], [x, 215])),
  ...[95, 125, 155, 185].map((y) => auxiliaryPolylineNode([95, y], [305, y])),
  labelNode("bcLeft", [95, 140], [-15, 4.55], "end", true),
  labelNode("bcRight", [305, 140], [15, 4.55], "start", true),
  labelInstanceNode("bcZero", [200, 35], 0, [0, 0], false),
  labelInstanceNode("bcZero", [200, 260], 1, [0, 0], false),
];

/**
 * The spacing appears only in the readout and changes neither the drawing nor the weights. With h
 * = 0.5 the line stencil still shows 1, -2, 1, although the coefficients after division are 4, -8,
 * 4.
 */
const numericalMethods = defineSizedTemplate(
  400,
  345,
  "numerical-methods",
  "Discretization and numerical methods",
  "Applied mathematics",
  "Uniform-grid centered second-derivative stencils (three-point 1D or five-point 2D), a finite-volume cell with outward face fluxes, and a small structured mesh with left/right Dirichlet and top/bottom zero-normal-gradient boundaries. Stencil weights must be divided by h². These are annotations, not a PDE solver or arbitrary mesh generator.",
  [
    choiceParameter("kind", "Diagram", [
      "1D three-point stencil",
      "2D five-point stencil",
      "Finite-volume fluxes",
      "Mesh and boundary conditions",
    ]),
    ...shownFor("kind", [0, 1], numberParameter("spacing", "Grid spacing h", 0.1, 2, 0.5, 0.1)),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("left", "uᵢ₋₁", "Left sample"),
      labelDefinition("center", "uᵢ", "Center sample"),
      labelDefinition("right", "uᵢ₊₁", "Right sample"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("north", "uᵢⱼ₊₁", "North sample"),
      labelDefinition("south", "uᵢⱼ₋₁", "South sample"),
      labelDefinition("west", "uᵢ₋₁ⱼ", "West sample"),
      labelDefinition("east", "uᵢ₊₁ⱼ", "East sample"),
      labelDefinition("ij", "uᵢⱼ", "Center 2D sample"),
    ),
    ...shownFor("kind", [0, 1], labelDefinition("h", "h", "Grid spacing")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("fluxN", "F(N)", "North flux"),
      labelDefinition("fluxS", "F(S)", "South flux"),
      labelDefinition("fluxW", "F(W)", "West flux"),
      labelDefinition("fluxE", "F(E)", "East flux"),
      labelDefinition("cell", "P", "Cell center"),
    ),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("bcLeft", "u = uₗ", "Left boundary"),
      labelDefinition("bcRight", "u = uᵣ", "Right boundary"),
      labelDefinition("bcZero", "∂u/∂n = 0", "Top and bottom boundary"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      polylineNode([97, 130], [183, 130]),
      polylineNode([217, 130], [303, 130]),
      ...lineStencil.flatMap((point) => [
        ...weightNodes(point),
        labelNode(point.label, [point.x, 80]),
      ]),
      readoutNode("[h] = {round(spacing, 2)}", [200, 150], [0, 30]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...planeStencilNodes,
      readoutNode("[h] = {round(spacing, 2)}", [200, 310]),
    ),
    ...nodesWhen("kind == 2", ...volumeNodes),
    ...nodesWhen("kind == 3", ...meshNodes),
  ],
  "numerical methods finite difference stencil Laplacian finite volume flux discretization structured mesh PDE boundary conditions",
);

/**
 * Puts the origin at (180, 120), with r = 1 at 290 and x = 1 at 45. The arguments are pasted
 * behind a multiplication without brackets, so they must be products or powers such as -1 * x^2; a
 * sum would be scaled only in its first term.
 */
const equilibriumPoint = (r: string, x: string): TemplatePoint => [
  `180 + 110 * ${r}`,
  `120 - 75 * ${x}`,
];

/** The roots of r, or of -r. */
const rootCurve = (from: number, to: number, sign = "") =>
  sampleNode("x", from, to, equilibriumPoint(`${sign}x^2`, "x"));

/**
 * Shared by the guide line and both placements of its caption, so they stay together. The slider's
 * range of ±0.8 keeps it between 92 and 268.
 */
const focusEnd: TemplatePoint = ["180 + 110 * focus", 210];

/**
 * Stability follows from the derivative on each branch. For the saddle-node it is -2x, so the
 * upper half is solid and the lower dashed. Elsewhere x = 0 has derivative r and turns dashed to
 * the right of the origin. The pitchfork branches have -2r: negative in the supercritical case,
 * where r = x², and positive in the subcritical one, where r = -x². The equation labels are looked
 * up by a key ending in the kind number, so those keys must follow the option order.
 */
const bifurcations = defineSizedTemplate(
  415,
  335,
  "nonlinear-bifurcations",
  "Canonical bifurcation diagrams",
  "Applied mathematics",
  "Equilibria versus parameter r for x′=r−x², x′=rx−x², x′=rx−x³ and x′=rx+x³. Solid branches are stable and dashed branches unstable, from the sign of ∂x′/∂x. The guide marks a selected parameter, not a trajectory. These are canonical analytic diagrams, not numerical continuation or an arbitrary nonlinear-system solver.",
  [
    choiceParameter("kind", "Normal form", [
      "Saddle-node",
      "Transcritical",
      "Supercritical pitchfork",
      "Subcritical pitchfork",
    ]),
    numberParameter("focus", "Highlighted parameter r₀", -0.8, 0.8, 0.4, 0.1),
  ],
  [
    labelDefinition("parameter", "r", "Parameter axis"),
    labelDefinition("state", "x", "Equilibrium axis"),
    labelDefinition("focusLabel", "r₀", "Highlighted parameter"),
    textLabelDefinition("stable", "Stable"),
    textLabelDefinition("unstable", "Unstable"),
    ...shownFor("kind", [0], labelDefinition("equation0", "x′ = r − x²", "Normal-form equation")),
    ...shownFor("kind", [1], labelDefinition("equation1", "x′ = rx − x²", "Normal-form equation")),
    ...shownFor("kind", [2], labelDefinition("equation2", "x′ = rx − x³", "Normal-form equation")),
    ...shownFor("kind", [3], labelDefinition("equation3", "x′ = rx + x³", "Normal-form equation")),
  ],
  {},
  [
    // Unstable branches are dashed. But for the first, x = 0 is an equilibrium, on the axis itself.
    withCondition("kind == 0", arrowNode([45, 120], [325, 120])),
    ...nodesWhen(
      "kind > 0",
      polylineNode([45, 120], [180, 120]),
      dashedStyle(polylineNode([180, 120], [290, 120])),
      arrowNode([290, 120], [325, 120]),
    ),
    arrowNode([180, 215], [180, 20]),
    labelNode("parameter", [325, 120], [12, 4.55], "start", true),
    labelNode("state", [180, 20], [-18, 0], "end", true),
    ...nodesWhen("kind == 0", rootCurve(0, 1), dashedStyle(rootCurve(-1, 0))),
    ...nodesWhen(
      "kind == 1",
      dashedStyle(polylineNode([70, 195], [180, 120])),
      polylineNode([180, 120], [290, 45]),
    ),
    withCondition("kind == 2", rootCurve(-1, 1)),
    withCondition("kind == 3", dashedStyle(rootCurve(-1, 1, "-1 * "))),
    auxiliaryPolylineNode(["180 + 110 * focus", 25], focusEnd),
    // On the side where the axis isn't
    withCondition("focus >= 0", labelNode("focusLabel", focusEnd, [8, 4.55], "start", true)),
    withCondition("focus < 0", labelNode("focusLabel", focusEnd, [-8, 4.55], "end", true)),
    polylineNode([65, 255], [90, 255]),
    labelNode("stable", [100, 255], [0, 4.55], "start", true),
    dashedStyle(polylineNode([230, 255], [255, 255])),
    labelNode("unstable", [265, 255], [0, 4.55], "start", true),
    ...[0, 1, 2, 3].map((kind) =>
      withCondition(`kind == ${kind}`, labelNode(`equation${kind}`, [180, 255], [0, 32])),
    ),
  ],
  "nonlinear dynamics bifurcation saddle node transcritical pitchfork equilibria stable unstable branches",
);

export const numericalMethodFigures: readonly DrawingTemplate[] = [numericalMethods, bifurcations];
