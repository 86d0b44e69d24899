/*
 * Builds two wide drawings, one of conics with their focal distances and one of subspaces of the
 * plane. In both, the kind parameter picks which groups of nodes, labels and readouts apply, and
 * its numbers follow the order of the choices. Small helpers turn mathematical coordinates into
 * formula text for the screen, flipping y and bracketing their arguments so that whole expressions
 * can be passed. The distances and coordinates shown are computed from the same values that place
 * the points, so text and figure change together.
 */
import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { mathRowNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";
import { columnX, defineWideTemplate, textLabelValues } from "../../kit/wideTemplateKit.ts";

// Conics by their distances, and the subspaces of a map of the plane.

const conicPoint = (x: Formula, y: Formula): TemplatePoint => [
  `250 + 65 * (${x})`,
  `180 - 65 * (${y})`,
];

/**
 * The point P is computed once for the chosen conic, and curve, segments and readout share it. For
 * the parabola with p = 0.8 and parameter 0.7, P is (0.392, 1.12), and both its distance to the
 * focus and its distance to the directrix are 1.192. For the ellipse with focus 1.2, minor is 1.6
 * and d1 + d2 is 4; a focus limit of 1.6 keeps that root real. Rounding to four places hides
 * floating-point residue. The largest parabola point has y = 2.4, just where the sampled curve
 * ends, so wider parameter ranges need a longer curve.
 */
const conicConstructions = defineWideTemplate(
  "conic-constructions",
  "Conic focus and distance constructions",
  "Analytic geometry",
  "A parabola with focus/directrix and equal distances, an ellipse with two focal distances summing to 2a, or a hyperbola with focal-distance difference 2a and asymptotes. Ellipse a=2; hyperbola a=b=1. Points follow the actual curves. This complements orbital ellipses and generic curve drawing; it is not a general quadratic parser or rotated-conic solver.",
  [
    choiceParameter("kind", "Construction", [
      "Parabola and directrix",
      "Ellipse focal sum",
      "Hyperbola focal difference",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("p", "Parabola focal distance", 0.5, 1.2, 0.8, 0.1),
      numberParameter("parameter", "Parabola point parameter", 0.3, 1, 0.7, 0.1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("focus", "Ellipse focal offset", 0.8, 1.6, 1.2, 0.1),
      numberParameter("angle", "Ellipse point angle (degrees)", 25, 75, 50, 5),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("hyper", "Hyperbola point parameter", 0.3, 1, 0.7, 0.1),
    ),
  ],
  [
    labelDefinition("point", "P"),
    ...shownFor("kind", [1, 2], labelDefinition("f1", "F₁"), labelDefinition("f2", "F₂")),
    ...shownFor(
      "kind",
      [0],
      labelDefinition("focus", "F"),
      textLabelDefinition("directrix", "Directrix"),
      labelDefinition("equal", "PF = PD"),
    ),
    ...shownFor("kind", [1], labelDefinition("sum", "PF₁ + PF₂")),
    ...shownFor("kind", [2], labelDefinition("difference", "|PF₁ − PF₂|")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("parabola", "Equal distances to focus and directrix"),
    ),
    ...shownFor("kind", [1], textLabelDefinition("ellipse", "Focal sum = 2a")),
    ...shownFor("kind", [2], textLabelDefinition("hyperbola", "Focal difference = 2a")),
  ],
  {
    minor: "sqrt(4 - focus^2)",
    radians: "angle * π / 180",
    focal: "kind == 1 ? focus : sqrt(2)",
    // On the curve
    px: `kind == 0 ? p * parameter^2
      : kind == 1 ? 2 * cos(radians)
      : (exp(hyper) + exp(-hyper)) / 2`,
    py: `kind == 0 ? 2 * p * parameter
      : kind == 1 ? minor * sin(radians)
      : (exp(hyper) - exp(-hyper)) / 2`,
    d1: "sqrt((px + focal)^2 + py^2)",
    d2: "sqrt((px - focal)^2 + py^2)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      sampleNode("t", -2.4, 2.4, conicPoint("t^2 / (4 * p)", "t")),
      dashedStyle(polylineNode(conicPoint("-p", -2.6), conicPoint("-p", 2.6))),
      labelNode("directrix", conicPoint("-p", -2.5), [-15, 0], "end"),
      dotNode(conicPoint("p", 0)),
      labelNode("focus", conicPoint("p", 0), [25, 12], "start"),
      polylineNode(conicPoint("p", 0), conicPoint("px", "py"), conicPoint("-p", "py")),
      labelNode("point", conicPoint("px", "py"), [0, -30], "start"),
      readoutNode("[equal] = {round(sqrt((px - p)^2 + py^2), 4)}", [250, 360], [0, 30]),
      labelNode("parabola", [250, 360], [0, 65]),
    ),
    ...nodesWhen(
      "kind == 1",
      sampleNode("t", 0, 2 * Math.PI, conicPoint("2 * cos(t)", "minor * sin(t)")),
      readoutNode("[sum] = {round(d1 + d2, 4)}", [250, 360], [0, 30]),
      labelNode("ellipse", [250, 360], [0, 65]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...[-1, 1].flatMap((side) => [
        sampleNode(
          "t",
          -1.25,
          1.25,
          conicPoint(`${side} * (exp(t) + exp(-t)) / 2`, "(exp(t) - exp(-t)) / 2"),
        ),
        dashedStyle(polylineNode(conicPoint(-2.2, -2.2 * side), conicPoint(2.2, 2.2 * side))),
      ]),
      readoutNode("[difference] = {round(abs(d1 - d2), 4)}", [250, 360], [0, 30]),
      labelNode("hyperbola", [250, 360], [0, 65]),
    ),
    ...nodesWhen(
      "kind > 0",
      dotNode(conicPoint("-focal", 0)),
      dotNode(conicPoint("focal", 0)),
      labelNode("f1", conicPoint(-2.4, 0), [-18, 0], "end"),
      labelNode("f2", conicPoint(2.4, 0), [18, 0], "start"),
      polylineNode(
        conicPoint(-2.25, 0),
        conicPoint("-focal", 0),
        conicPoint("px", "py"),
        conicPoint("focal", 0),
        conicPoint(2.25, 0),
      ),
      labelNode("point", conicPoint("px", "py"), [28, -5], "start"),
    ),
    dotNode(conicPoint("px", "py"), 3.5),
  ],
  "parabola directrix ellipse hyperbola conic focus distance locus eccentricity",
);

/** Of the panel whose origin is at that x. */
const panelPoint = (x: Formula, y: Formula, origin: Formula = 220): TemplatePoint => [
  `${origin} + 62 * (${x})`,
  `180 - 62 * (${y})`,
];

/**
 * With the origin at 220 the axes reach from 96 to 406 across and from about 44 to 310 down, so
 * the readouts anchored at 340 stay below them. The origin is a formula because the second panel
 * of the rank-one map has a position that isn't a fixed number here.
 */
const panelAxesNodes = (origin: Formula): readonly TemplateNode[] => [
  arrowNode(panelPoint(-2, 0, origin), panelPoint(3, 0, origin)),
  arrowNode(panelPoint(0, -2.1, origin), panelPoint(0, 2.2, origin)),
];

/**
 * Writes a label and a coordinate pair as one row, so an edited label keeps its numbers beside it.
 * With a = 1, b = 1 and shear 0.5, the call for w gives "w = (1.5, 1)". The coordinates are
 * formula text placed inside round(), which is why a constant zero is passed as "0". The label key
 * must be one that is shown for the current kind. The offset of 33 leaves the captions at 65 and
 * the readouts at 82 and 104 their own lines.
 */
const coordinatesNode = (labelKey: string, x: string, y: string, at: TemplatePoint) =>
  mathRowNode(
    [
      { type: "label", key: labelKey },
      { type: "literal", text: " = (" },
      { type: "value", value: `round(${x}, 4)` },
      { type: "literal", text: ", " },
      { type: "value", value: `round(${y}, 4)` },
      { type: "literal", text: ")" },
    ],
    at,
    [0, 33],
  );

/**
 * With a = 1, b = 1 and s = 0.5, w is (1.5, 1), and the dashed sides pass through a u = (1, 0), w
 * and b v = (0.5, 1), completing the parallelogram. The rank-one map sends (1, 1) to (1.5, 0),
 * using the same wx. For the affine case solutionX is 0.5, and 0.5 + 0.5 * 1 gives c = 1 again.
 * The nullspace runs along (-s, 1), and the solution line is that line moved right by a, which is
 * at least 0.5, so the two don't coincide. Rank and nullity are written as 1 because they hold for
 * each shear. The largest wx, 2.7, still fits the axis that ends at 3.
 */
const linearSubspaces = defineWideTemplate(
  "linear-subspaces",
  "Bases, nullspaces and affine solutions",
  "Linear algebra",
  "An oblique basis u=(1,0), v=(s,1); kernel and range of A(x,y)=(x+s y,0); or the affine solution line x+s y=c parallel to the nullspace. Coordinates and particular solutions are computed for these exact 2D examples. This adds explicit subspace/solution geometry beyond SVD and projection presets; it is not an arbitrary matrix or linear-system solver.",
  [
    choiceParameter("kind", "Construction", [
      "Oblique basis and coordinates",
      "Nullspace and range of a rank-one map",
      "Particular plus homogeneous solutions",
    ]),
    numberParameter("shear", "Shear s", -0.8, 0.8, 0.5, 0.2),
    numberParameter("a", "First coefficient / c", 0.5, 1.5, 1, 0.25),
    numberParameter("b", "Second coefficient / free parameter", 0.5, 1.5, 1, 0.25),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("u", "u"),
      labelDefinition("v", "v"),
      labelDefinition("w", "w"),
    ),
    ...shownFor("kind", [2], labelDefinition("xp", "xₚ")),
    ...shownFor("kind", [1], labelDefinition("input", "x"), labelDefinition("output", "Ax")),
    ...shownFor("kind", [2], labelDefinition("answer", "xₚ + t n")),
    ...shownFor(
      "kind",
      [1, 2],
      labelDefinition("rank", "Rank"),
      labelDefinition("nullity", "Nullity"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("basis", "w = a u + b v")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("kernel", "Input: dashed nullspace"),
      textLabelDefinition("range", "Output: horizontal range"),
      textLabelDefinition("map", "A"),
      labelDefinition("equation", "A(x,y) = (x + s y,0)"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("solutions", "Solid: solutions; dashed: nullspace"),
    ),
  ],
  {
    ...textLabelValues,
    col: "max(480, 22 * em)",
    wx: "a + shear * b",
    solutionX: "a - shear * b",
  },
  [
    ...nodesWhen("kind != 1", ...panelAxesNodes(220)),
    ...nodesWhen(
      "kind == 0",
      arrowNode(panelPoint(0, 0), panelPoint(1, 0)),
      labelNode("u", panelPoint(1, 0), [0, 26]),
      arrowNode(panelPoint(0, 0), panelPoint("shear", 1)),
      labelNode("v", panelPoint("shear", 1), [0, -7]),
      dashedStyle(
        polylineNode(panelPoint("a", 0), panelPoint("wx", "b"), panelPoint("shear * b", "b")),
      ),
      arrowNode(panelPoint(0, 0), panelPoint("wx", "b")),
      labelNode("w", panelPoint("wx", "b"), [8, -4], "start"),
      coordinatesNode("w", "wx", "b", [220, 340]),
      labelNode("basis", [220, 340], [0, 65]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...panelAxesNodes(100),
      ...panelAxesNodes(columnX(1)),
      dashedStyle(polylineNode(panelPoint("2 * shear", -2, 100), panelPoint("-2 * shear", 2, 100))),
      arrowNode(panelPoint(-1.8, 0, columnX(1)), panelPoint(3, 0, columnX(1))),
      dotNode(panelPoint("a", "b", 100), 3.5),
      dotNode(panelPoint("wx", 0, columnX(1)), 3.5),
      labelNode("kernel", [100, 15], [0, -15]),
      labelNode("range", [columnX(1), 15], [0, -15]),
      arrowNode([columnX(0.4), 150], [columnX(0.6), 150]),
      labelNode("map", [columnX(0.5), 150], [0, -24]),
      coordinatesNode("input", "a", "b", [100, 340]),
      coordinatesNode("output", "wx", "0", [columnX(1), 340]),
      labelNode("equation", [columnX(0.5), 340], [0, 65]),
    ),
    ...nodesWhen(
      "kind == 2",
      dashedStyle(polylineNode(panelPoint("2 * shear", -2), panelPoint("-2 * shear", 2))),
      polylineNode(panelPoint("a + 2 * shear", -2), panelPoint("a - 2 * shear", 2)),
      dotNode(panelPoint("a", 0), 3.5),
      polylineNode(panelPoint("a", 0), panelPoint("a + 0.3", -0.25), panelPoint(3.5, -1)),
      labelNode("xp", panelPoint(3.7, -1), [20, 0], "start"),
      dotNode(panelPoint("solutionX", "b"), 3.5),
      coordinatesNode("answer", "solutionX", "b", [220, 340]),
      labelNode("solutions", [220, 340], [0, 65]),
    ),
    ...nodesWhen(
      "kind > 0",
      readoutNode("[rank] = 1", ["kind == 1 ? 100 + col / 2 : 220", 340], [0, 82]),
      readoutNode("[nullity] = 1", ["kind == 1 ? 100 + col / 2 : 220", 340], [0, 104]),
    ),
  ],
  "linear algebra basis coordinates nullspace kernel column space range rank nullity affine particular homogeneous",
);

/**
 * Both constructions leave the module through this list, while the point and axis helpers stay
 * private to it.
 */
export const conicsAndSubspaces: readonly DrawingTemplate[] = [conicConstructions, linearSubspaces];
