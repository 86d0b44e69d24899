/*
 * Builds two school figures, flat shapes with dimensions and solids with their nets, as lists of
 * nodes whose coordinates are formula text. Parameters feed the named formulas of a template, and
 * these in turn set scale, origin and computed answers. Small helpers turn points in exercise
 * units into such text, so a changed dimension moves outlines, marks and captions together. Nodes
 * for the different shapes stand side by side under conditions on the chosen number, which ties
 * the order of the choices to the comparisons in the formulas.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { lessonPresetParameter, onlyInWorkedExample, textNode } from "../../kit/lessonPreset.ts";
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";

// Lengths are in units of the exercise; A lies at the left end of the base line.
const pointOfShape = (x: Formula, height: Formula): TemplatePoint => [
  `left + (${x}) * fit`,
  `160 - (${height}) * fit`,
];
/**
 * A is the origin of the shape. Its x formula reduces to left and its height to 160, the base line
 * that the right-angle mark and the lower chevron use as a plain number.
 */
const pointA = pointOfShape(0, 0);
/**
 * The word "width" is formula text that names the parameter, so B follows the chosen base.
 */
const pointB = pointOfShape("width", 0);
/**
 * apexX is 0 for the right triangle, which puts C straight above A. With width 7, height 5 and
 * apex 0.35, fit is min(27.1, 21) = 21, left is 86.5, and C lands at about (137.95, 55).
 */
const pointC = pointOfShape("apexX", "height");

/**
 * Shifts a point by drawing units, which do not grow with fit, so ticks and chevrons keep their
 * size. The offset is appended as text: -4 gives "… + -4". The coordinate gets no brackets, so it
 * must be a number or a sum; a bare ?: expression would take the offset into its last branch.
 */
const move = ([x, y]: TemplatePoint, dx: number, dy: number): TemplatePoint => [
  `${x} + ${dx}`,
  `${y} + ${dy}`,
];
/** Short strokes across a side; equal sides have the same. */
const sideTick = (middle: TemplatePoint, dy: number) =>
  polylineNode(move(middle, -4, -dy), move(middle, 4, dy));
/** Parallel sides have the same. */
const chevron = (tip: TemplatePoint) => polylineNode(move(tip, -10, -5), tip, move(tip, -10, 5));

/**
 * Kinds 0 to 2 are triangles, 3 and 4 have width times height as area, and 5 is the circle;
 * comparisons such as "kind < 3" break if the choices are reordered. For the scalene triangle 7
 * wide and 5 high with apex 0.35, apexX is 2.45, the right side sqrt(4.55^2 + 5^2) rounds to 6.76,
 * angle A to 63.9° and the area is 17.5. atan2 also copes with apexX 0, where it gives 90°. The
 * circle has a scale of its own, 17 per unit, and its angle mark shrinks with small radii: radius
 * 3 gives r 51 and a mark of 20.4.
 */
const annotatedGeometry = defineTemplate(
  "annotated-geometry",
  "Annotated geometry",
  "Mathematics",
  "Dimensioned right/isosceles/scalene triangles, rectangles, parallelograms and circles. Computed sides, angles and areas follow the given dimensions. Figures are schematic; angles use the actual construction. Worksheet mode hides derived answers, retaining given dimensions.",
  [
    choiceParameter(
      "kind",
      "Shape",
      [
        "Right triangle",
        "Isosceles triangle",
        "Scalene triangle",
        "Rectangle",
        "Parallelogram",
        "Circle",
      ],
      2,
    ),
    ...shownFor(
      "kind",
      [0, 1, 2, 3, 4],
      numberParameter("width", "Base / width (units)", 4, 10, 7),
      numberParameter("height", "Perpendicular height (units)", 3, 7, 5),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("apex", "Apex position (fraction of base)", 0.2, 0.8, 0.35),
    ),
    ...shownFor(
      "kind",
      [5],
      numberParameter("radius", "Radius (units)", 1, 5, 3),
      numberParameter("angle", "Central angle (degrees)", 20, 300, 65),
    ),
    choiceParameter("marks", "Construction marks", ["Hidden", "Shown"], 1),
    choiceParameter("area", "Area answer", ["Hidden", "Shown"], 1),
    lessonPresetParameter,
  ],
  [
    labelDefinition("a", "A", "First vertex"),
    labelDefinition("b", "B", "Second vertex"),
    labelDefinition("c", "C", "Third vertex"),
    labelDefinition("origin", "O", "Circle center"),
    textLabelDefinition("area", "Area", "Area caption"),
  ],
  {
    fit: "min(190 / width, 105 / height)",
    left: "160 - 0.5 * width * fit",
    apexX: "kind == 0 ? 0 : (kind == 1 ? 0.5 : apex) * width",
    rightSide: "sqrt((width - apexX)^2 + height^2)",
    angleA: "atan2(height, apexX) * 180 / π",
    areaValue: "kind < 3 ? 0.5 * width * height : kind < 5 ? width * height : π * radius^2",
    skew: "0.25 * width",
    r: "17 * radius",
    theta: "radians(angle)",
    markRadius: "min(24, 0.4 * r)",
  },
  [
    ...nodesWhen(
      "kind < 3",
      polylineNode(pointA, pointB, pointC, pointA),
      labelNode("a", pointA, [-10, 13]),
      labelNode("b", pointB, [10, 13]),
      labelNode("c", pointC, [0, -15]),
      textNode("width", [160, 184]),
      auxiliaryPolylineNode(pointC, pointOfShape("apexX", 0)),
      // Low down, where a slender triangle is broadest
      textNode("height", pointOfShape("apexX", "(kind ? 0.22 : 0.5) * height"), "", [
        "apexX > 0.6 * width ? -11 : 11",
        4.55,
      ]),
      onlyInWorkedExample(
        textNode(
          "round(rightSide, 2)",
          pointOfShape("(width + apexX) / 2", "height / 2"),
          "",
          [18, -3],
        ),
      ),
      ...nodesWhen(
        "marks",
        arcNode(pointA, 22, "-angleA", 0),
        onlyInWorkedExample(
          polylineNode(["left + 8", 146], ["left - 16", 115], ["left - 16", 101]),
        ),
        onlyInWorkedExample(textNode("round(angleA, 1)", ["left - 16", 90], "°")),
      ),
    ),
    ...nodesWhen(
      "kind == 1 && marks",
      sideTick(pointOfShape("apexX / 2", "height / 2"), 5),
      sideTick(pointOfShape("(width + apexX) / 2", "height / 2"), -5),
    ),
    withCondition(
      "kind == 3",
      polylineNode(
        pointA,
        pointB,
        pointOfShape("width", "height"),
        pointOfShape(0, "height"),
        pointA,
      ),
    ),
    ...nodesWhen(
      "kind == 4",
      polylineNode(
        pointA,
        pointB,
        pointOfShape("width - skew", "height"),
        pointOfShape("-skew", "height"),
        pointA,
      ),
      auxiliaryPolylineNode(pointA, pointOfShape(0, "height")),
      ...nodesWhen(
        "marks",
        chevron([160, 160]),
        chevron(pointOfShape("width / 2 - skew", "height")),
      ),
    ),
    ...nodesWhen(
      "kind == 3 || kind == 4",
      textNode("width", [160, 184]),
      textNode("height", pointOfShape(0, "height / 2"), "", ["kind == 4 ? 18 : -22", 0]),
      withCondition("marks", polylineNode(["left", 148], ["left + 12", 148], ["left + 12", 160])),
    ),
    ...nodesWhen(
      "kind == 5",
      circleNode([160, 110], "r"),
      polylineNode([160, 110], ["160 + r", 110]),
      labelNode("origin", [160, 110], [-12, 14]),
      textNode("radius", ["160 + r / 2", 110], "", [0, 18]),
      ...nodesWhen(
        "marks",
        polylineNode([160, 110], ["160 + r * cos(theta)", "110 - r * sin(theta)"]),
        arcNode([160, 110], "markRadius", "-angle", 0),
        onlyInWorkedExample(
          polylineNode(
            ["160 + markRadius * cos(theta / 2)", "110 - markRadius * sin(theta / 2)"],
            [230, 65],
            [260, 65],
          ),
        ),
        onlyInWorkedExample(textNode("angle", [260, 52], "°")),
      ),
    ),
    ...nodesWhen(
      "area",
      labelNode("area", [130, 209], [0, 0], "end"),
      onlyInWorkedExample(textNode("round(areaValue, 2)", [184, 209])),
      withCondition("worksheet", polylineNode([158, 211], [214, 211])),
    ),
  ],
  "school geometry triangle rectangle parallelogram circle dimensions congruence equal parallel angle area",
);

/** In lengths of the solid; y grows downward. */
const pointOfSolid = (x: Formula, y: Formula): TemplatePoint => [
  `ox + (${x}) * size`,
  `oy + (${y}) * size`,
];
/**
 * Pairs of x and y in lengths of the solid, before size and the origin ox, oy are applied. Heights
 * above the origin are therefore negative, as in [w, "-h"].
 */
type SolidPoints = readonly (readonly [Formula, Formula])[];
/**
 * Draws one connected line through the points in the given order. Nothing closes it, so a closed
 * outline has to repeat its first point at the end.
 */
const edges = (...points: SolidPoints) => polylineNode(...points.map((p) => pointOfSolid(...p)));
/** Hidden edges, folds and heights. */
const dashedEdges = (...points: SolidPoints) =>
  auxiliaryPolylineNode(...points.map((p) => pointOfSolid(...p)));

/**
 * The solid outline is the cut edge and the dashed lines are folds. For cube and cuboid, the first
 * w by h face starts a strip of widths w, d, w, d, with a w by d flap above and below it. The
 * prism strip has widths w, h and hyp, so that it wraps around the triangles attached to the first
 * face. The pyramid has a triangle of height slant on each side of its square; the left one takes
 * the place of the side caption, hence the caption's "solid < 3". The left edge measures d for the
 * prism and h for the boxes.
 */
const netNodes = [
  ...nodesWhen(
    "solid < 2",
    edges(
      [0, "-d"],
      ["w", "-d"],
      ["w", 0],
      ["2 * w + 2 * d", 0],
      ["2 * w + 2 * d", "h"],
      ["w", "h"],
      ["w", "h + d"],
      [0, "h + d"],
      [0, "-d"],
    ),
    ...["w", "w + d", "2 * w + d"].map((x) => dashedEdges([x, 0], [x, "h"])),
    dashedEdges([0, 0], ["w", 0]),
    dashedEdges([0, "h"], ["w", "h"]),
  ),
  ...nodesWhen(
    "solid == 2",
    edges(
      [0, 0],
      ["w", "-h"],
      ["w", 0],
      ["w + h + hyp", 0],
      ["w + h + hyp", "d"],
      ["w", "d"],
      ["w", "d + h"],
      [0, "d"],
      [0, 0],
    ),
    dashedEdges([0, 0], ["w", 0]),
    dashedEdges([0, "d"], ["w", "d"]),
    dashedEdges(["w", 0], ["w", "d"]),
    dashedEdges(["w + h", 0], ["w + h", "d"]),
  ),
  ...nodesWhen(
    "solid == 3",
    edges(
      [0, 0],
      ["w / 2", "-slant"],
      ["w", 0],
      ["w + slant", "w / 2"],
      ["w", "w"],
      ["w / 2", "w + slant"],
      [0, "w"],
      ["-slant", "w / 2"],
      [0, 0],
    ),
    dashedEdges([0, 0], ["w", 0], ["w", "w"], [0, "w"], [0, 0]),
    dashedEdges([0, "w / 2"], ["-slant", "w / 2"]),
    textNode("round(slant, 2)", pointOfSolid("-slant", "w / 2"), "", [-12, 4.55], undefined, "end"),
  ),
  textNode("w", ["ox + (solid == 2 ? 0.65 : 0.5) * w * size", "oy - 10"]),
  withCondition(
    "solid < 3",
    textNode("solid == 2 ? d : h", ["ox - 18", "oy + 0.5 * (solid == 2 ? d : h) * size"]),
  ),
];

/**
 * Depth is drawn as a slanted shift by (ex, ey). For the boxes ey is negative, so the back lies
 * higher and the three edges meeting at (ex, ey) are dashed. For the prism ey is positive: the
 * shifted triangle lies lower, the base rectangle is in view, and its slanting edge alone is
 * dashed. The pyramid uses fixed fractions of w instead; its apex stands h above (0.75 * w, -0.15
 * * w), the middle of the drawn base, and the height arrow beside it spans the same two levels.
 */
const solidViewNodes = [
  ...nodesWhen(
    "solid < 2",
    edges([0, 0], ["w", 0], ["w", "-h"], [0, "-h"], [0, 0]),
    edges([0, "-h"], ["ex", "ey - h"], ["w + ex", "ey - h"], ["w", "-h"]),
    edges(["w", 0], ["w + ex", "ey"], ["w + ex", "ey - h"]),
    dashedEdges([0, 0], ["ex", "ey"], ["w + ex", "ey"]),
    dashedEdges(["ex", "ey"], ["ex", "ey - h"]),
  ),
  ...nodesWhen(
    "solid == 2",
    edges([0, 0], ["w", 0], ["w", "-h"], [0, 0]),
    edges(["w", 0], ["w + ex", "ey"], ["w + ex", "ey - h"], ["w", "-h"]),
    edges([0, 0], ["ex", "ey"], ["w + ex", "ey"]),
    dashedEdges(["ex", "ey"], ["w + ex", "ey - h"]),
  ),
  ...nodesWhen(
    "solid == 3",
    edges([0, 0], ["w", 0], ["1.5 * w", "-0.3 * w"], ["0.75 * w", "-0.15 * w - h"], [0, 0]),
    edges(["w", 0], ["0.75 * w", "-0.15 * w - h"]),
    dashedEdges([0, 0], ["0.5 * w", "-0.3 * w"], ["1.5 * w", "-0.3 * w"]),
    dashedEdges(["0.5 * w", "-0.3 * w"], ["0.75 * w", "-0.15 * w - h"]),
    dashedEdges(["0.75 * w", "-0.15 * w - h"], ["0.75 * w", "-0.15 * w"]),
    // Inside of a slender pyramid there is no room for it.
    arrowNode(["ox - 14", "oy - 0.15 * w * size"], ["ox - 14", "oy - (0.15 * w + h) * size"], true),
    textNode("h", ["ox - 28", "oy - (0.15 * w + 0.5 * h) * size"], "", [0, 4.55]),
  ),
  textNode(
    "w",
    pointOfSolid("0.5 * w + (solid == 2 ? ex : 0)", "solid == 2 ? ey : 0"),
    "",
    [0, 20],
  ),
  ...nodesWhen(
    "solid < 3",
    textNode("h", [
      "solid == 2 ? ox + (w + ex) * size + 18 : ox - 18",
      "oy + ((solid == 2 ? ey : 0) - 0.5 * h) * size",
    ]),
    textNode("d", pointOfSolid("(solid == 2 ? 0 : w) + ex / 2", "ey / 2"), "", [
      "solid == 2 ? -8 : 8",
      14,
    ]),
  ),
];

/**
 * The cube takes h and d from width, so the values of its hidden height and depth parameters have
 * no effect. Size fits the current view into its space: a cuboid 6 by 4 by 3 has a net 18 wide and
 * 10 high, and min(235 / 18, 135 / 10) is about 13.06. ox and oy centre the net on (160, 105),
 * allowing for parts left of or above the origin. That cuboid has volume 72 and surface 108; a
 * pyramid with w 6 and h 4 has slant 5, volume 48 and surface 96. A new solid needs a branch in
 * these formulas and in both node lists.
 */
const solidsAndNets = defineTemplate(
  "solids-nets",
  "Solids and nets",
  "Mathematics",
  "Dimensioned cube, cuboid, right-triangular prism and square pyramid, each with a fixed valid net. Dashed edges are hidden edges or folds. Lengths determine volume/surface area; perspective views are schematic. No arbitrary unfolding is attempted.",
  [
    choiceParameter(
      "solid",
      "Solid",
      ["Cube", "Cuboid", "Right-triangular prism", "Square pyramid"],
      1,
    ),
    choiceParameter("view", "Representation", ["Solid view", "Net"]),
    numberParameter("width", "Base width (units)", 2, 8, 6),
    ...shownFor("solid", [1, 2, 3], numberParameter("height", "Height (units)", 2, 7, 4)),
    ...shownFor("solid", [1, 2], numberParameter("depth", "Depth / prism length (units)", 2, 6, 3)),
    choiceParameter("measure", "Calculated answer", ["None", "Volume", "Surface area"], 1),
    lessonPresetParameter,
  ],
  [
    textLabelDefinition("volume", "Volume", "Volume caption"),
    textLabelDefinition("surface", "Surface area", "Surface area caption"),
  ],
  {
    w: "width",
    h: "solid == 0 ? width : height",
    d: "solid == 0 ? width : depth",
    hyp: "sqrt(w^2 + h^2)",
    slant: "sqrt(h^2 + 0.25 * w^2)",
    netWidth: "solid < 2 ? 2 * w + 2 * d : solid == 2 ? w + h + hyp : w + 2 * slant",
    netHeight: "solid < 2 ? h + 2 * d : solid == 2 ? d + 2 * h : w + 2 * slant",
    size: "view ? min(235 / netWidth, 135 / netHeight) : solid == 3 ? min(195 / (1.5 * w), 120 / (h + 0.3 * w)) : min(195 / (w + 0.65 * d), 120 / (h + 0.4 * d))",
    ox: "view ? 160 - 0.5 * netWidth * size + (solid == 3 ? slant * size : 0) : 55",
    oy: "view ? 105 + size * ((solid < 2 ? d : solid == 2 ? h : slant) - 0.5 * netHeight) : solid == 2 ? 150 : 167",
    ex: "0.65 * d",
    ey: "(solid == 2 ? 0.4 : -0.4) * d",
    volume: "solid == 3 ? w * w * h / 3 : solid == 2 ? 0.5 * w * h * d : w * h * d",
    surface:
      "solid == 3 ? w^2 + 2 * w * slant : solid == 2 ? w * h + d * (w + h + hyp) : 2 * (w * h + w * d + h * d)",
    resultY:
      "max(195, oy + (solid == 2 && view == 0 ? ey * size : 0)) + 32 * max(textScale, captionScale) / scale",
  },
  [
    ...nodesWhen("view", ...netNodes),
    ...nodesWhen("view == 0", ...solidViewNodes),
    withCondition("measure == 1", labelNode("volume", [135, "resultY"], [0, 0], "end")),
    withCondition("measure == 2", labelNode("surface", [135, "resultY"], [0, 0], "end")),
    ...nodesWhen(
      "measure",
      onlyInWorkedExample(textNode("round(measure == 1 ? volume : surface, 2)", [188, "resultY"])),
      withCondition("worksheet", polylineNode([160, "resultY + 2"], [215, "resultY + 2"])),
    ),
  ],
  "school geometry solids cube cuboid prism pyramid nets folding surface area volume hidden edges",
);

/**
 * The templates are private to the module, so a new one is reachable from outside once it is added
 * here.
 */
export const schoolGeometry: readonly DrawingTemplate[] = [annotatedGeometry, solidsAndNets];
