/*
 * Builds three larger templates for linear maps, optimization and complex functions. Geometry is
 * composed as text: small helpers nest formula strings into one another, and a last helper places
 * the result in the figure and turns y upward. Curves and marked points pass through the same
 * helpers, so that they agree exactly. Each template has its own origin and unit, and a few of
 * these numbers recur in its derived formulas, where they must be changed together. The kind
 * parameter selects the construction or the map.
 */
import type { DrawingTemplate, TemplatePoint } from "../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../kit/defineTemplate.ts";
import type { Formula } from "../kit/formulas.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../kit/nodes.ts";
import { dotNode, readoutNode } from "../kit/plotNodes.ts";

/**
 * The parts are formula texts, not numbers. They get pasted next to a multiplication sign, so a
 * sum must carry its own parentheses.
 */
type PlaneVector = readonly [x: string, y: string];

/**
 * Turns counterclockwise with y upward. The outer parentheses let the result be nested again. For
 * beta and (1, 0) it amounts to (cos β, sin β). Each part is pasted twice, so nested rotations
 * make the text grow quickly.
 */
const rotate = (angle: string, [x, y]: PlaneVector): PlaneVector => [
  `(${x} * cos(${angle}) - ${y} * sin(${angle}))`,
  `(${x} * sin(${angle}) + ${y} * cos(${angle}))`,
];

/**
 * Stretches along the axes by the parameters s1 and s2, so its place among the rotations matters.
 * A zero flattens the circle to a segment.
 */
const stretch = ([x, y]: PlaneVector): PlaneVector => [`(s1 * ${x})`, `(s2 * ${y})`];

/** From an origin in the figure; y grows upward. */
const vectorPoint = (x: number, y: number, unit: number, vector: PlaneVector): TemplatePoint => [
  `${x} + ${unit} * ${vector[0]}`,
  `${y} - ${unit} * ${vector[1]}`,
];

/**
 * Here t is the variable of sampleNode, so this vector has a meaning only inside a curve sampled
 * over "t".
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
  // One centre for each stage. The fallback is for the type checker and isn't reached with three
  // stages; a fourth would need a centre here.
  const x = [75, 245, 445][stage] ?? 0;
  // The largest stretch of 2 reaches 72 from the centre at this unit of 36, so the leftmost
  // drawing still begins at x 3.
  const place = (vector: PlaneVector) => vectorPoint(x, 170, 36, transform(vector));
  // Images of the two unit vectors under the same transform as the circle. A filled dot and an
  // open circle keep them apart after turning.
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
 * The directions of a symmetric matrix are perpendicular, hence the added π / 2. The arrows are
 * the half axes of the ellipse. A zero value would give an arrow without direction, so its arrow
 * and label are dropped.
 */
const eigenvectorNodes = [
  { label: "first", length: "s1", angle: "alpha" },
  { label: "second", length: "s2", angle: "(alpha + π / 2)" },
].flatMap(({ angle, label, length }) => {
  // Centre and unit must equal those of the ellipse for kind 2, or the tips would leave the curve.
  // With 1.5 and 25° the tip is near (346, 137).
  const tip = vectorPoint(275, 170, 52, [`${length} * cos(${angle})`, `${length} * sin(${angle})`]);
  return nodesWhen(
    `${length} > 0.01`,
    arrowNode([275, 170], tip),
    labelNode(label, tip, [`15 * cos(${angle})`, `-15 * sin(${angle})`], "middle", true),
  );
});

/**
 * A point on the line through (245, 190) at a signed distance. The lengths -2 and 2 give the ends
 * of the line, and a negative projection falls on the opposite side.
 */
const lineEnd = (length: Formula) =>
  vectorPoint(245, 190, 52, [`${length} * cos(alpha)`, `${length} * sin(alpha)`]);

/**
 * First the tip of v, then the foot of its perpendicular. The length is the dot product of v with
 * the line's unit direction, about 1.78 at 25°. The template's projectionLength repeats 1.5 and 1,
 * so a change of v must be made there too.
 */
const [projected, projection] = [
  vectorPoint(245, 190, 52, ["1.5", "1"]),
  lineEnd("projectionLength"),
];

/**
 * For kind 2 the ellipse omits the transposed rotation, because turning the unit circle first
 * doesn't change its image. For the same reason ellipseHeight, half the height of the ellipse,
 * doesn't contain beta. The readout stands below whichever reaches lower, the unit circle at 222
 * or the ellipse. With a first stretch of 2 at 90° the ellipse reaches 274, while the default one
 * stays above 222.
 */
const linearAlgebra = defineSizedTemplate(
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
        ["20 * sin(alpha)", "4.55 + 20 * cos(alpha)"],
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

/**
 * Origin at (85, 265) with 70 per unit, so (1.5, 1.5) lands at (190, 160). The parentheses allow
 * sums as arguments.
 */
const dataPoint = (x: Formula, y: Formula): TemplatePoint => [
  `85 + 70 * (${x})`,
  `265 - 70 * (${y})`,
];

/**
 * Distances from the target, or from the minimum along x. For the descent the y radius is halved,
 * because a curvature of 4 reaches the same value at half the distance. The largest, 1.4, recurs
 * in bodyBottom and targetRight.
 */
const levelRadii = [0.35, 0.7, 1.05, 1.4];

/**
 * A point on the ray from the circle's centre. Radius 1 is the optimum, and 1.5 the tip of the
 * normal, which points the same way as the objective.
 */
const circlePoint = (radius: number) =>
  dataPoint(`1.5 + ${radius} * cos(radians(angle))`, `1.5 + ${radius} * sin(radians(angle))`);

/** The curvature is 1 along x and 4 along y, so each step keeps a fixed part of both distances. */
const descentPoints = [
  dataPoint("startX", "startY"),
  ...[1, 2, 3, 4, 5].map((step) =>
    dataPoint(
      `1.5 + (1 - rate)^${step} * (startX - 1.5)`,
      `1.5 + (1 - 4 * rate)^${step} * (startY - 1.5)`,
    ),
  ),
];

/**
 * A target outside the triangle goes to the nearest point of the slanted side, clamped to its
 * corners. Target (2, 1) with bound 2 gives faceX 1.5 and so (1.5, 0.5). Targets are never
 * negative, so the other two sides need no case. In the descent, rate 0.2 keeps 0.8 of the x
 * distance and 0.2 of the y distance at each step. Above 0.25 the y factor is negative and the
 * path zigzags, but at the maximum of 0.45 it is -0.8 and still shrinks.
 */
const optimization = defineSizedTemplate(
  490,
  420,
  "optimization-geometry",
  "Constraints, gradients and optimization",
  "Optimization",
  "A quadratic objective projected onto the nonnegative triangle x+y≤b, a linear objective maximized on a unit circle, or five exact gradient-descent steps for f=½[(x−1.5)²+4(y−1.5)²]. The triangle optimum is the exact Euclidean projection, including vertex and feasible-target cases. Circle arrows show its outward normal; descent uses a bounded stable step. These are fixed analytic examples, not an arbitrary optimization solver.",
  [
    choiceParameter("kind", "Example", [
      "Constrained quadratic",
      "Lagrange circle",
      "Gradient descent",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("targetX", "Target x", 0, 3, 2, 0.1),
      numberParameter("targetY", "Target y", 0, 3, 1, 0.1),
      numberParameter("limit", "Triangle bound b", 0.5, 2.5, 2, 0.1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("angle", "Objective / normal angle (degrees)", 0, 360, 35, 1),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("rate", "Gradient step size", 0.05, 0.45, 0.2, 0.05),
      numberParameter("startX", "Initial x", 0.1, 2.9, 2.8, 0.1),
      numberParameter("startY", "Initial y", 0.1, 2.9, 2.6, 0.1),
    ),
  ],
  [
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
    ...shownFor("kind", [0], textLabelDefinition("target", "Target", "Target caption")),
    labelDefinition("optimum", "x*", "Optimum"),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("feasible", "Feasible region", "Constraint caption"),
    ),
    ...shownFor("kind", [1], labelDefinition("normal", "∇g", "Constraint normal")),
    ...shownFor("kind", [2], textLabelDefinition("steps", "5 gradient steps", "Iteration caption")),
  ],
  {
    insideTarget: "targetX + targetY < limit",
    // On the slanted side, or in one of its corners
    faceX: "max(0, min(limit, (targetX - targetY + limit) / 2))",
    optimumX: "insideTarget ? targetX : faceX",
    optimumY: "insideTarget ? targetY : limit - faceX",
    // The largest level circle may reach beyond the axes.
    bodyBottom: "max(295, 265 - 70 * (targetY - 1.4))",
    targetRight: "max(345, 85 + 70 * (targetX + 1.4))",
    targetHeight: "220 - 70 * targetY",
  },
  [
    withCondition(
      "kind == 0",
      filledStyle(
        polylineNode(
          dataPoint(0, 0),
          dataPoint("limit", 0),
          dataPoint(0, "limit"),
          dataPoint(0, 0),
        ),
        0.08,
      ),
    ),
    ...levelRadii.flatMap((radius) => [
      withCondition(
        "kind == 0",
        sampleNode(
          "t",
          0,
          2 * Math.PI,
          dataPoint(`targetX + ${radius} * cos(t)`, `targetY + ${radius} * sin(t)`),
        ),
      ),
      withCondition(
        "kind == 2",
        sampleNode(
          "t",
          0,
          2 * Math.PI,
          dataPoint(`1.5 + ${radius} * cos(t)`, `1.5 + ${radius / 2} * sin(t)`),
        ),
      ),
    ]),
    arrowNode([55, 265], [345, 265]),
    arrowNode([85, 295], [85, 25]),
    labelNode("x", [345, 265], [12, 4.55], "start", true),
    labelNode("y", [85, 25], [-12, 0], "end", true),
    ...nodesWhen(
      "kind == 0",
      auxiliaryPolylineNode(dataPoint("targetX", "targetY"), dataPoint("optimumX", "optimumY")),
      dotNode(dataPoint("targetX", "targetY")),
      dotNode(dataPoint("optimumX", "optimumY"), 4),
      auxiliaryPolylineNode(dataPoint("targetX", "targetY"), ["targetRight", "targetHeight"]),
      labelNode("target", ["targetRight", "targetHeight"], [12, 0], "start", true),
      labelNode("feasible", [210, "bodyBottom"], [0, 28]),
      readoutNode(
        "[optimum] = ({round(optimumX, 2)}, {round(optimumY, 2)})",
        [210, "bodyBottom"],
        [0, 60],
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      circleNode(dataPoint(1.5, 1.5), 70),
      arrowNode(dataPoint(1.5, 1.5), circlePoint(1)),
      arrowNode(circlePoint(1), circlePoint(1.5)),
      auxiliaryPolylineNode(circlePoint(1.5), [360, 65]),
      labelNode("normal", [370, 65], [0, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode(...descentPoints),
      ...descentPoints.map((point) => dotNode(point, 2)),
      dotNode(dataPoint(1.5, 1.5)),
      labelNode("steps", [210, 295], [0, 28]),
    ),
  ],
  "convex optimization KKT Lagrange multiplier feasible region gradient descent",
);

/**
 * The arguments are pasted without parentheses, so pass a plain number or name, not a sum. The
 * grid covers x 124 to 196 and y 110 to 230.
 */
const sourcePoint = (a: Formula, b: Formula): TemplatePoint => [
  `100 + 60 * ${a}`,
  `170 - 60 * ${b}`,
];

/** Where a + ib goes. */
const imagePoint = (a: Formula, b: Formula): TemplatePoint => [
  `420 + mapScale * (kind == 0 ? ${a}^2 - (${b})^2
    : kind == 1 ? ${a} / (${a}^2 + (${b})^2) : exp(${a}) * cos(${b}))`,
  `170 - mapScale * (kind == 0 ? 2 * ${a} * (${b})
    : kind == 1 ? -(${b}) / (${a}^2 + (${b})^2) : exp(${a}) * sin(${b}))`,
];

/**
 * Each grid line appears straight in the source plane and sampled in the image plane, where it may
 * bend. The map is chosen inside the image formula, so the same nodes serve all three kinds.
 */
const gridNodes = [0, 1, 2, 3, 4].flatMap((line) => {
  // Gives a = 0.4, 0.7, 1, 1.3, 1.6 and b = -1 to 1 in halves. Dividing whole numbers last keeps
  // rounding tails out of the formula text.
  const [a, b] = [(4 + 3 * line) / 10, line / 2 - 1];
  return [
    polylineNode(sourcePoint(a, -1), sourcePoint(a, 1)),
    polylineNode(sourcePoint(0.4, b), sourcePoint(1.6, b)),
    { ...sampleNode("t", -1, 1, imagePoint(a, "t")), samples: 36 },
    { ...sampleNode("t", 0.4, 1.6, imagePoint("t", b)), samples: 36 },
  ];
});

/**
 * The values of mapScale fit the image of the whole domain into one panel. The farthest reaches to
 * the right are 2.56, 2.5 and about 4.95, which end near x 507, 540 and 539. The default point 1 +
 * 0.5i squares to 0.75 + i and lands at (445.5, 136). A real part of at least 0.4 keeps the
 * reciprocal's divisor above zero.
 */
const complexMappings = defineSizedTemplate(
  640,
  415,
  "complex-mappings",
  "Complex-plane mappings",
  "Complex analysis",
  "Paired z and w planes map the same right-half-plane grid under w=z², w=1/z or w=exp(z). Domain 0.4≤Re z≤1.6 and −1≤Im z≤1 avoids the reciprocal pole and the critical point of z²; exp is injective on this strip. Output panels have map-specific display scales. Grid images are sampled curves, not a general conformal-domain solver or a Riemann-surface renderer.",
  [
    choiceParameter("kind", "Map", ["w = z²", "w = 1/z", "w = exp(z)"]),
    numberParameter("real", "Marked point: real part", 0.4, 1.6, 1, 0.1),
    numberParameter("imaginary", "Marked point: imaginary part", -1, 1, 0.5, 0.1),
  ],
  [
    textLabelDefinition("input", "z-plane", "Source plane"),
    textLabelDefinition("output", "w-plane", "Image plane"),
    labelDefinition("point", "P", "Source point"),
    labelDefinition("image", "f(P)", "Mapped point"),
    ...shownFor("kind", [0], labelDefinition("map0", "w = z²", "Map annotation")),
    ...shownFor("kind", [1], labelDefinition("map1", "w = 1/z", "Map annotation")),
    ...shownFor("kind", [2], labelDefinition("map2", "w = exp(z)", "Map annotation")),
  ],
  {
    mapScale: "kind == 0 ? 34 : kind == 1 ? 48 : 24",
  },
  [
    ...gridNodes,
    arrowNode([245, 170], [295, 170]),
    labelNode("input", [160, 50]),
    labelNode("output", [440, 50]),
    dotNode(sourcePoint("real", "imaginary")),
    dotNode(imagePoint("real", "imaginary")),
    auxiliaryPolylineNode(sourcePoint("real", "imaginary"), [65, 285]),
    labelNode("point", [65, 285], [-10, 4.55], "end", true),
    auxiliaryPolylineNode(imagePoint("real", "imaginary"), [525, 285]),
    labelNode("image", [525, 285], [10, 4.55], "start", true),
    ...[0, 1, 2].map((kind) =>
      withCondition(`kind == ${kind}`, labelNode(`map${kind}`, [310, 320], [0, 24])),
    ),
  ],
  "complex analysis analytic conformal map square reciprocal exponential grid",
);

/**
 * These three are reachable from other modules only through this list.
 */
export const planeGeometryFigures: readonly DrawingTemplate[] = [
  linearAlgebra,
  optimization,
  complexMappings,
];
