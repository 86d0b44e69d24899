/*
 * Builds three school figures: angles at crossing or parallel lines, a triangle with its
 * transformed image, and a clock, ruler or protractor to read. Each template takes the shared
 * lesson preset, which decides whether answers are drawn: nodes wrapped in `onlyInWorkedExample`
 * carry the solution, and worksheets leave them out or show an unknown or a blank instead.
 * Positions are formula strings, so the drawings follow the parameters. `polarPoint` serves the
 * angle texts, the clock and the protractor, and `gridPoint` serves the coordinate grid.
 */
import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  answerBlankNode,
  labelInstanceNode,
  lessonPresetParameter,
  mathRowNode,
  onlyInWorkedExample,
  textNode,
} from "../../kit/lessonPreset.ts";
import {
  arcNode,
  arrowNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/** Degrees count from the right, counterclockwise. */
const polarPoint = (
  [x, y]: readonly [Formula, Formula],
  radius: Formula,
  degrees: Formula,
): TemplatePoint => [
  `${x} + ${radius} * cos(radians(${degrees}))`,
  `${y} - ${radius} * sin(radians(${degrees}))`,
];

/** Narrow angles have their text farther out, between the arms. */
const angleTextPoint = (
  vertex: readonly [Formula, Formula],
  size: string,
  direction: string,
): TemplatePoint =>
  polarPoint(vertex, `max(43, 0.75 * fontSize / (scale * sin(radians((${size}) / 2))))`, direction);

/**
 * The crossing that carries the given angle: the centre for two intersecting lines, or one of the
 * two crossings with the parallels. The template exposes it as `vertexX` and `vertexY`, which the
 * arc and texts use.
 */
const firstVertex = ["kind ? topX : 160", "kind ? topY : 105"] as const;
/**
 * The other crossing, drawn for the parallel construction alone; the corresponding angle stands
 * here.
 */
const secondVertex = ["bottomX", "bottomY"] as const;
/**
 * The supplement lies between the given angle and 180 degrees, so its text goes on the bisector:
 * for 55 degrees the size is 125 and the direction 117.5.
 */
const supplement = angleTextPoint(["vertexX", "vertexY"], "180 - angle", "(180 + angle) / 2");
/**
 * The same size and direction as the given angle, at the other vertex, because corresponding
 * angles are equal.
 */
const correspondingAngle = angleTextPoint(secondVertex, "angle", "angle / 2");
/**
 * A small arrowhead pointing right, put at the same x on both lines to mark them as parallel. It
 * takes the name of a height and splices it into sums.
 */
const parallelMark = (y: string) => polylineNode([48, `${y} - 4`], [53, y], [48, `${y} + 4`]);

/**
 * The transversal runs through (160, 105), and the parallels lie `halfGap` above and below it.
 * Multiplying by dx / dy finds where the transversal meets them; angles from 20 to 160 degrees
 * keep `dy` above zero. At 55 degrees `halfGap` is about 37.2, so one crossing is near (134, 142)
 * and the other near (186, 68). At 20 degrees the minimum of 27.5 applies, still less than `dy`,
 * about 36.9, so the crossings stay on the drawn line.
 */
const angleRelationships = defineTemplate(
  "angle-relationships",
  "Angles and parallel lines",
  "Mathematics",
  "Intersecting lines or parallel lines cut by a transversal. The given angle determines supplementary, vertically opposite and corresponding angles. Worksheets retain the given angle and show unknowns.",
  [
    choiceParameter(
      "kind",
      "Construction",
      ["Intersecting lines", "Parallel lines and transversal"],
      1,
    ),
    numberParameter("angle", "Given angle (degrees)", 20, 160, 55, 1),
    lessonPresetParameter,
  ],
  [labelDefinition("unknown", "x", "Unknown angle")],
  {
    a: "radians(angle)",
    dx: "108 * cos(a)",
    dy: "108 * sin(a)",
    // An angle has room for its text between the parallel lines.
    halfGap: "max(0.42 * dy, 27.5)",
    topX: "160 - halfGap * dx / dy",
    topY: "105 + halfGap",
    bottomX: "160 + halfGap * dx / dy",
    bottomY: "105 - halfGap",
    vertexX: firstVertex[0],
    vertexY: firstVertex[1],
  },
  [
    withCondition("kind == 0", polylineNode([35, 105], [285, 105])),
    ...nodesWhen(
      "kind",
      polylineNode([35, "topY"], [285, "topY"]),
      polylineNode([35, "bottomY"], [285, "bottomY"]),
      parallelMark("topY"),
      parallelMark("bottomY"),
    ),
    polylineNode(["160 - dx", "105 + dy"], ["160 + dx", "105 - dy"]),
    arcNode(["vertexX", "vertexY"], 23, "-angle", 0),
    textNode("angle", angleTextPoint(["vertexX", "vertexY"], "angle", "angle / 2"), "°", [0, 4.55]),
    onlyInWorkedExample(textNode("180 - angle", supplement, "°", [0, 4.55])),
    withCondition("worksheet", labelInstanceNode("unknown", supplement, 1, [0, 4.55])),
    ...nodesWhen(
      "kind",
      arcNode([...secondVertex], 23, "-angle", 0),
      onlyInWorkedExample(textNode("angle", correspondingAngle, "°", [0, 4.55])),
      withCondition(
        "worksheet",
        labelNode("unknown", correspondingAngle, [0, 4.55], "middle", true),
      ),
    ),
  ],
  "angles transversal corresponding alternate supplementary vertical opposite worksheet",
);

/**
 * One grid unit is 15, with the origin at (160, 105) and y upward. The arguments get parentheses
 * here because images arrive as sums such as `xx * -3 + xy * -1 + shiftX`.
 */
const gridPoint = (x: Formula, y: Formula): TemplatePoint => [
  `160 + 15 * (${x})`,
  `105 - 15 * (${y})`,
];

/**
 * Grid units, either plain numbers or formulas, before `gridPoint` scales them.
 */
type GridPlace = readonly [x: Formula, y: Formula];
/**
 * Off-centre, so that reflections and rotations move it visibly. Its farthest coordinate is 3, so
 * doubling it or shifting it by 3 still stays within the grid, which reaches 6 each way.
 */
const triangle: readonly GridPlace[] = [
  [-3, -1],
  [-1, -1],
  [-1, 1],
];
/**
 * Repeats the first corner at the end to close the outline. The map works in grid units, before
 * scaling; the identity gives the original.
 */
const triangleNode = (map: (place: GridPlace) => GridPlace) =>
  polylineNode(...[...triangle, ...triangle.slice(0, 1)].map((place) => gridPoint(...map(place))));

/**
 * One matrix with a shift covers the four transformations, so the image is drawn by a single node.
 * A rotation by 90 degrees has xx = yy = 0, xy = −1 and yx = 1, which takes (−3, −1) to (1, −3).
 * Reflection in y = x swaps the coordinates through `xy` and `yx`. Enlargement is the last branch
 * of `xx` and `yy`, so a further kind needs its own test before it. In a worksheet the image and
 * its legend entry disappear together.
 */
const coordinateTransformations = defineTemplate(
  "coordinate-transformations",
  "Coordinate transformations",
  "Mathematics",
  "A triangle and its image under translation, reflection, rotation or positive enlargement. Rotation and enlargement are about the origin. Dashed outlines show the original; worksheets hide the image.",
  [
    choiceParameter("kind", "Transformation", [
      "Translation",
      "Reflection",
      "Rotation",
      "Enlargement",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("dx", "Horizontal translation", -3, 3, 3, 1),
      numberParameter("dy", "Vertical translation", -3, 3, 2, 1),
    ),
    ...shownFor(
      "kind",
      [1],
      choiceParameter("axis", "Mirror line", ["x-axis", "y-axis", "y = x"], 1),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("angle", "Counterclockwise rotation (degrees)", -180, 180, 90, 1),
    ),
    ...shownFor("kind", [3], numberParameter("factor", "Scale factor", 0.5, 2, 2)),
    lessonPresetParameter,
  ],
  [
    textLabelDefinition("a", "Original", "Original figure caption"),
    textLabelDefinition("image", "Image", "Transformed figure caption"),
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
  ],
  {
    legendY: "195 + 38 * captionScale / scale",
    theta: "radians(angle)",
    // The image of (x, y) is (xx * x + xy * y + shiftX, yx * x + yy * y + shiftY).
    xx: "kind == 0 ? 1 : kind == 1 ? (axis == 2 ? 0 : axis ? -1 : 1) : kind == 2 ? cos(theta) : factor",
    xy: "kind == 1 && axis == 2 ? 1 : kind == 2 ? -sin(theta) : 0",
    yx: "kind == 1 && axis == 2 ? 1 : kind == 2 ? sin(theta) : 0",
    yy: "kind == 0 ? 1 : kind == 1 ? (axis == 2 ? 0 : axis ? 1 : -1) : kind == 2 ? cos(theta) : factor",
    shiftX: "kind == 0 ? dx : 0",
    shiftY: "kind == 0 ? dy : 0",
  },
  [
    // Bars, since lines can't be faint
    ...Array.from({ length: 13 }, (_, line) => 15 * (line - 6)).flatMap((distance) => [
      filledStyle(rectangleNode(160 + distance, 15, 0.45, 180), 0.16, false),
      filledStyle(rectangleNode(70, 105 + distance, 180, 0.45), 0.16, false),
    ]),
    arrowNode(gridPoint(-7, 0), gridPoint(7, 0)),
    arrowNode(gridPoint(0, -6), gridPoint(0, 6)),
    labelNode("x", gridPoint(7, 0), [9, 0]),
    labelNode("y", gridPoint(0, 6), [0, -9]),
    dashedStyle(triangleNode((place) => place)),
    onlyInWorkedExample(
      triangleNode(([x, y]) => [
        `xx * ${x} + xy * ${y} + shiftX`,
        `yx * ${x} + yy * ${y} + shiftY`,
      ]),
    ),
    dashedStyle(polylineNode([65, "legendY"], [85, "legendY"])),
    labelNode("a", [93, "legendY"], [0, 4.55], "start", true),
    ...[
      polylineNode([190, "legendY"], [210, "legendY"]),
      labelNode("image", [218, "legendY"], [0, 4.55], "start", true),
    ].map((node) => onlyInWorkedExample<TemplateNode>(node)),
    ...[-4, -2, 2, 4].flatMap((value) => [
      textNode(value, gridPoint(value, -6), "", [0, 14], 0.75),
      textNode(value, gridPoint(-6, value), "", [-14, 4.55], 0.75),
    ]),
  ],
  "reflection rotation translation enlargement coordinate grid transformation image",
);

/**
 * Kept readonly and spread into a new array where it is passed straight to a node.
 */
const clockCenter = [160, 103] as const;
/**
 * Angles count counterclockwise from the right, while a clock runs clockwise from the top, hence
 * the 90 minus. At 3:20 the hour hand points to 90 − 30 × 3.333 = −10 degrees and the minute hand
 * to −30. Every fifth of the 60 ticks is longer, reaching in to 72 instead of 76. The reading
 * shows hour 0 as 12 and puts a zero before minutes below 10, so 3:05 keeps two digits.
 */
const clockNodes = [
  circleNode([...clockCenter], 80),
  repeatNode("tick", 0, 60, [
    polylineNode(
      polarPoint(clockCenter, 80, "6 * tick"),
      polarPoint(clockCenter, "(mod(tick, 5) ? 76 : 72)", "6 * tick"),
    ),
  ]),
  ...Array.from({ length: 12 }, (_, index) => index + 1).map((hour) =>
    textNode(hour, polarPoint(clockCenter, 59, 90 - 30 * hour), "", [0, 4.55]),
  ),
  arrowNode([...clockCenter], polarPoint(clockCenter, 30, "90 - 30 * (hour + minute / 60)")),
  arrowNode([...clockCenter], polarPoint(clockCenter, 49, "90 - 6 * minute")),
  filledStyle(circleNode([...clockCenter], 2)),
  onlyInWorkedExample(
    mathRowNode(
      [
        { type: "value", value: "hour ? hour : 12" },
        { type: "literal", text: ":" },
        { type: "literal", text: "0", when: "minute < 10" },
        { type: "value", value: "minute" },
      ],
      [160, 209],
    ),
  ),
];

/**
 * The scale is 25 per centimetre, starting at x = 35 for the object, the ticks and the numbers
 * alike; they must change together. An object of 6.4 cm is 160 wide and ends at 195. The 101 ticks
 * include both ends of the 100 millimetres, and every tenth is longer.
 */
const rulerNodes = [
  rectangleNode(35, 130, 250, 38),
  rectangleNode(35, 93, "25 * length", 18),
  repeatNode("tick", 0, 101, [
    polylineNode(["35 + 2.5 * tick", 130], ["35 + 2.5 * tick", "mod(tick, 10) ? 136 : 143"]),
  ]),
  ...Array.from({ length: 11 }, (_, length) =>
    textNode(length, [35 + 25 * length, 168], "", [0, 18]),
  ),
  onlyInWorkedExample(readoutNode("{length} cm", [160, "readingY"])),
];

/**
 * The middle of the straight edge; the half circle rises from here.
 */
const protractorCenter = [160, 170] as const;
/**
 * Marks stand every 10 degrees, with longer ones at multiples of 30, where the numbers are. The
 * numbers 0 and 180 are raised so that they do not sit on the base line. The pointer is split: a
 * line out to 57 and an arrow from 90 to 116, leaving the ring of numbers at 72 uncovered.
 */
const protractorNodes = [
  arcNode([...protractorCenter], 100, -180, 0),
  polylineNode([60, 170], [270, 170]),
  ...Array.from({ length: 19 }, (_, mark) =>
    polylineNode(
      polarPoint(protractorCenter, 100, 10 * mark),
      polarPoint(protractorCenter, mark % 3 === 0 ? 89 : 94, 10 * mark),
    ),
  ),
  ...[0, 30, 60, 90, 120, 150, 180].map((angle) =>
    textNode(angle, polarPoint(protractorCenter, 72, angle), "", [0, angle % 180 ? 4.55 : -8]),
  ),
  polylineNode([...protractorCenter], polarPoint(protractorCenter, 57, "angle")),
  arrowNode(polarPoint(protractorCenter, 90, "angle"), polarPoint(protractorCenter, 116, "angle")),
  onlyInWorkedExample(textNode("angle", [160, 209], "°")),
];

/**
 * The three instruments share the answer position `readingY`. On the ruler it moves down with the
 * text size, to stay below the numbers under the scale; otherwise it is 209, the height used by
 * the clock and protractor readings. The answer blank is placed 2 below it, so a new instrument
 * should put its reading at the same height.
 */
const measurementTools = defineTemplate(
  "measurement-tools",
  "Clocks, rulers and protractors",
  "Mathematics",
  "An analog clock with a continuously geared hour hand, a centimetre ruler with millimetre marks, or a semicircular protractor. The worked reading can be hidden for worksheets.",
  [
    choiceParameter("kind", "Instrument", ["Clock", "Ruler", "Protractor"]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("hour", "Hour", 0, 11, 3, 1),
      numberParameter("minute", "Minute", 0, 59, 20, 1),
    ),
    ...shownFor("kind", [1], numberParameter("length", "Object length (cm)", 0.2, 10, 6.4)),
    ...shownFor("kind", [2], numberParameter("angle", "Angle (degrees)", 0, 180, 60, 1)),
    lessonPresetParameter,
  ],
  [],
  { readingY: "kind == 1 ? 168 + 52 * textScale / scale : 209" },
  [
    ...nodesWhen("kind == 0", ...clockNodes),
    ...nodesWhen("kind == 1", ...rulerNodes),
    ...nodesWhen("kind == 2", ...protractorNodes),
    answerBlankNode([160, "readingY + 2"], 64),
  ],
  "time clock analog measuring ruler length centimetre millimetre protractor degrees worksheet",
);

export const measurementFigures: readonly DrawingTemplate[] = [
  angleRelationships,
  coordinateTransformations,
  measurementTools,
];
