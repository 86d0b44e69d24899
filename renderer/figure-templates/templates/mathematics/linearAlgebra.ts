/*
 * Draws four views of plane matrices: a circle and its image, the three stages of a singular value
 * decomposition, the eigenvectors of a symmetric matrix, and a projection onto a line. Vectors are
 * pairs of formula strings, and `rotate` and `stretch` wrap them in further formulas, so a matrix
 * product is a nesting of calls with the first step innermost. `vectorPoint` then places the
 * result and flips y. The formulas refer by name to the parameters and to the derived angles
 * `alpha` and `beta`, and `kind` decides which group of nodes is shown.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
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
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

/**
 * Coordinates as formula text, in mathematical units with y upward; only `vectorPoint` turns them
 * into figure coordinates.
 */
type PlaneVector = readonly [x: string, y: string];

/**
 * Turns counterclockwise. Both results are in parentheses, so they can be multiplied or passed to
 * another transformation without changing the order of operations.
 */
const rotate = (angle: string, [x, y]: PlaneVector): PlaneVector => [
  `(${x} * cos(${angle}) - ${y} * sin(${angle}))`,
  `(${x} * sin(${angle}) + ${y} * cos(${angle}))`,
];

/**
 * The factors are fixed to the parameters `s1` and `s2`, so this is the diagonal matrix along the
 * x and y axes. A factor of 0 flattens the circle to a segment.
 */
const stretch = ([x, y]: PlaneVector): PlaneVector => [`(s1 * ${x})`, `(s2 * ${y})`];

/** From an origin in the figure; y grows upward. */
const vectorPoint = (x: number, y: number, unit: number, vector: PlaneVector): TemplatePoint => [
  `${x} + ${unit} * ${vector[0]}`,
  `${y} - ${unit} * ${vector[1]}`,
];

/**
 * The free variable is `t`, so nodes using this vector must sample under that same name.
 */
const unitVector: PlaneVector = ["cos(t)", "sin(t)"];

/** The three steps of the matrix, applied to the unit circle. */
const svdStages: readonly ((vector: PlaneVector) => PlaneVector)[] = [
  (vector) => rotate("beta", vector),
  (vector) => stretch(rotate("beta", vector)),
  (vector) => rotate("alpha", stretch(rotate("beta", vector))),
];

/** Two radii go along, or nobody would see that a circle turns. */
const svdStageNodes = svdStages.flatMap((transform, stage) => {
  // The centres of the three stages. The fallback is for the type of an indexed read; stages 0 to
  // 2 all have an entry.
  const x = [75, 245, 445][stage] ?? 0;
  // With the largest stretch of 2 and a unit of 36, a shape reaches 72 from its centre, down to
  // 242. That stays above the 250 that `bodyBottom` uses for this view.
  const place = (vector: PlaneVector) => vectorPoint(x, 170, 36, transform(vector));
  // The images of the two basis vectors, which are the columns of the matrix applied so far. At an
  // input rotation of −20 degrees, the first one in stage 0 is about (0.94, −0.34).
  const [first, second] = [place(["1", "0"]), place(["0", "1"])];
  return [
    sampleNode("t", 0, 2 * Math.PI, place(unitVector)),
    polylineNode([x, 170], first),
    dotNode(first, 2.5),
    auxiliaryPolylineNode([x, 170], second),
    circleNode(second, 2.5),
    labelNode(`stage${stage}`, [x, 70]),
  ];
});

/**
 * The eigenvectors of a symmetric matrix are perpendicular, so the second angle is the first plus
 * a quarter turn. Each arrow is as long as its eigenvalue and ends on the ellipse.
 */
const eigenvectorNodes = [
  { label: "first", length: "s1", angle: "alpha" },
  { label: "second", length: "s2", angle: "(alpha + π / 2)" },
].flatMap(({ angle, label, length }) => {
  // The label offset below repeats the direction of the arrow, with the sine negated because y
  // grows downward in the figure.
  const tip = vectorPoint(275, 170, 52, [`${length} * cos(${angle})`, `${length} * sin(${angle})`]);
  // An eigenvalue of 0 would give an arrow without a direction. The smallest nonzero settings are
  // 0.1 and 0.05, so this hides just the zero case.
  return nodesWhen(
    `${length} > 0.01`,
    arrowNode([275, 170], tip),
    labelNode(label, tip, [`15 * cos(${angle})`, `-15 * sin(${angle})`], "middle", true),
  );
});

/**
 * A signed distance along the line at `alpha`: −2 and 2 give the two ends of the line, and a
 * negative projection lands on the opposite side of the origin.
 */
const lineEnd = (length: Formula) =>
  vectorPoint(245, 190, 52, [`${length} * cos(alpha)`, `${length} * sin(alpha)`]);

/**
 * `projected` is the tip of v itself, and `projection` is its foot on the line. Since v is about
 * 1.80 long, the foot always stays within the drawn ±2.
 */
const [projected, projection] = [
  vectorPoint(245, 190, 52, ["1.5", "1"]),
  lineEnd("projectionLength"),
];

/**
 * `projectionLength` is the dot product of v with the unit direction of the line, about 1.78 at 25
 * degrees. `ellipseHeight` is half the vertical extent of the rotated ellipse; with stretches 2
 * and 0.65 at 90 degrees it is 2, which moves `bodyBottom` to 274, while flatter ellipses keep the
 * minimum of 222. The input rotation does not enter, as it maps the unit circle onto itself. For
 * the same reason the eigenvector view draws its ellipse without a first rotation.
 */
export const linearAlgebra = defineSizedTemplate(
  550,
  355,
  "linear-algebra-geometry",
  "Singular values, eigenvectors and projections",
  "Linear algebra",
  "Exact two-dimensional rotation/stretch constructions: A=R(α)diag(σ₁,σ₂)R(β), its three stages, a symmetric eigensystem R(α)diag(σ₁,σ₂)R(α)ᵀ, or orthogonal projection of v=(1.5,1) onto a line. Singular values are nonnegative and may be zero; their order is user-controlled. This constructs matrices from factors, rather than decomposing arbitrary matrix input. No PCA inference or numerical eigensolver.",
  [
    choiceParameter("kind", "Construction", [
      "Circle to ellipse",
      "SVD stages",
      "Symmetric eigenvectors",
      "Orthogonal projection",
    ]),
    ...shownFor(
      "kind",
      [0, 1, 2],
      numberParameter("s1", "First stretch / eigenvalue", 0, 2, 1.5, 0.1),
      numberParameter("s2", "Second stretch / eigenvalue", 0, 2, 0.65, 0.05),
    ),
    numberParameter("rotation", "Output / projection angle (degrees)", -90, 90, 25, 1),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("inputRotation", "Input rotation (degrees)", -90, 90, -20, 1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("input", "Unit circle", "Input caption"),
      textLabelDefinition("output", "Image under A", "Image caption"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("stage0", "Vᵀ", "First rotation"),
      labelDefinition("stage1", "Σ", "Diagonal stretch"),
      labelDefinition("stage2", "U", "Final rotation"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("first", "u₁", "First direction"),
      labelDefinition("second", "u₂", "Second direction"),
    ),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("vector", "v", "Projected vector"),
      labelDefinition("projection", "Pv", "Projection"),
    ),
    ...shownFor(
      "kind",
      [0, 1, 2],
      labelDefinition("stretch1", "σ₁", "First value"),
      labelDefinition("stretch2", "σ₂", "Second value"),
    ),
  ],
  {
    alpha: "radians(rotation)",
    beta: "radians(inputRotation)",
    // The name of the projection stands across the line from the vector.
    projectionSide: "alpha > atan2(1, 1.5) ? -1 : 1",
    projectionLength: "1.5 * cos(alpha) + sin(alpha)",
    // The results stand below the ellipse.
    ellipseHeight: "sqrt(s1^2 * sin(alpha)^2 + s2^2 * cos(alpha)^2)",
    bodyBottom: "kind == 1 ? 250 : max(222, 170 + 52 * ellipseHeight)",
  },
  [
    ...nodesWhen(
      "kind == 1",
      ...svdStageNodes,
      arrowNode([122, 170], [160, 170]),
      arrowNode([328, 170], [362, 170]),
    ),
    ...nodesWhen(
      "kind == 0",
      circleNode([100, 170], 52),
      sampleNode(
        "t",
        0,
        2 * Math.PI,
        vectorPoint(390, 170, 52, rotate("alpha", stretch(rotate("beta", unitVector)))),
      ),
      arrowNode([190, 170], [260, 170]),
      labelNode("input", [100, 65]),
      labelNode("output", [390, 65]),
    ),
    ...nodesWhen(
      "kind == 2",
      sampleNode(
        "t",
        0,
        2 * Math.PI,
        vectorPoint(275, 170, 52, rotate("alpha", stretch(unitVector))),
      ),
      ...eigenvectorNodes,
    ),
    ...nodesWhen(
      "kind == 3",
      auxiliaryPolylineNode(lineEnd(-2), lineEnd(2)),
      arrowNode([245, 190], projected),
      withCondition("abs(projectionLength) > 0.001", arrowNode([245, 190], projection)),
      auxiliaryPolylineNode(projected, projection),
      labelNode("vector", projected, [12, -18], "start", true),
      labelNode(
        "projection",
        projection,
        ["20 * projectionSide * sin(alpha)", "4.55 + 20 * projectionSide * cos(alpha)"],
        "middle",
        true,
      ),
    ),
    withCondition(
      "kind < 3",
      readoutNode("[stretch1] = {s1};  [stretch2] = {s2}", [275, "bodyBottom"], [0, 50]),
    ),
  ],
  "matrix SVD singular value eigenvector orthogonal projection ellipse linear algebra",
);
