/*
 * Draws three algebra pictures from one template: signed tiles with their collected sum, a balance
 * that tips towards the heavier expression, and a rectangle split into the partial products of
 * (x+a)(x+b). Small builders produce the node lists at load, and the kind choice puts one of the
 * three lists on show. Counts are passed as expressions, so repeated tiles, blocks and strips
 * follow the parameters. The derived values place the pans and the rectangle, and the balance and
 * factoring lists refer to them by name. Results go through onlyInWorkedExample, with an answer
 * blank beside them.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
import {
  answerBlankNode,
  labelInstanceNode,
  lessonPresetParameter,
  onlyInWorkedExample,
  textNode,
} from "../../kit/lessonPreset.ts";
import {
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  withCondition,
} from "../../kit/nodes.ts";

// Every tile has a label of its own that a user may move; documents find it by its number, so the
// numbers of the groups stay apart and never change.

interface TileGroup {
  /**
   * An expression, here the bare name of a parameter. It also forms the name of the loop index, so
   * it must remain a plain identifier.
   */
  readonly count: string;
  /**
   * Left edge of the first column; further columns step right by the tile width plus 3.
   */
  readonly left: number;
  /**
   * Top edge of the first row; further rows step down by the tile height plus 4.
   */
  readonly top: number;
  readonly width: number;
  readonly height: number;
  /**
   * Tiles placed side by side before the next row begins.
   */
  readonly columns: number;
  /**
   * Name of a label definition, not the text shown; positive and negative groups share one.
   */
  readonly label: string;
  /**
   * Adds a darker fill and a diagonal stroke, and moves the label numbers up by 100.
   */
  readonly isNegative: boolean;
}

/**
 * Six tiles, the parameter's maximum, fill two rows and end at y 119, just above the unit tiles at
 * 124. A higher maximum or a taller tile would make the two overlap.
 */
const xTile = { top: 35, width: 18, height: 40, columns: 3, label: "x" };
/**
 * Eight tiles take three rows and end at y 186, which leaves room for the written sum at y 205.
 */
const unitTile = { top: 124, width: 18, height: 18, columns: 3, label: "unit" };
const tileGroups: readonly TileGroup[] = [
  {
    count: "squares",
    left: 30,
    top: 35,
    width: 54,
    height: 54,
    columns: 1,
    label: "square",
    isNegative: false,
  },
  { count: "positiveX", left: 120, ...xTile, isNegative: false },
  { count: "negativeX", left: 220, ...xTile, isNegative: true },
  { count: "positiveUnits", left: 120, ...unitTile, isNegative: false },
  { count: "negativeUnits", left: 220, ...unitTile, isNegative: true },
];

/**
 * Places tiles row by row from the index alone. For positiveX at index 4, the column is mod(4, 3)
 * = 1 and the row floor(4 / 3) = 1, so the tile starts at x 120 + 21 = 141 and y 35 + 44 = 79.
 */
function tileGroupNode(group: TileGroup): TemplateNode {
  const { columns, count, height, isNegative, label, left, top, width } = group;
  const index = `${count}Index`;
  // tileX and tileY are names that the last argument of repeatNode defines anew for each index, so
  // these nodes make sense just inside that repeat.
  const tile = rectangleNode("tileX", "tileY", width, height);
  const center: TemplatePoint = [`tileX + ${width / 2}`, `tileY + ${height / 2}`];
  return repeatNode(
    index,
    0,
    count,
    [
      filledStyle(tile, isNegative ? 0.5 : 0.1),
      labelInstanceNode(label, center, isNegative ? `100 + ${index}` : index),
      ...(isNegative
        ? [
            polylineNode(
              ["tileX + 2", `tileY + ${height - 2}`],
              [`tileX + ${width - 2}`, "tileY + 2"],
            ),
          ]
        : []),
    ],
    {
      tileX: `${left} + mod(${index}, ${columns}) * ${width + 3}`,
      tileY: `${top} + floor(${index} / ${columns}) * ${height + 4}`,
    },
  );
}

/** "+" or "−" between two terms of the sum. */
const signNodes = (difference: string, x: number, instance: number) => [
  withCondition(`${difference} >= 0`, labelInstanceNode("plus", [x, 205], instance, [0, 0])),
  withCondition(`${difference} < 0`, labelInstanceNode("minus", [x, 205], instance, [0, 0])),
];

/**
 * The sum shows like terms after opposite tiles cancel. Two positive and five negative x tiles
 * give −3, drawn as a minus sign followed by abs(−3) = 3; a difference of zero takes the plus
 * sign.
 */
const tileNodes = [
  ...tileGroups.map(tileGroupNode),
  ...[
    textNode("squares", [60, 205], "x²"),
    ...signNodes("positiveX - negativeX", 113, 1),
    textNode("abs(positiveX - negativeX)", [155, 205], "x"),
    ...signNodes("positiveUnits - negativeUnits", 215, 2),
    textNode("abs(positiveUnits - negativeUnits)", [255, 205]),
  ].map(onlyInWorkedExample),
  answerBlankNode([190, 207], 110),
];

/** A pan hangs from either end of the beam. Counters lie beside the blocks, or on them. */
function panNodes(side: 0 | 1, xCount: string, unitCount: string): readonly TemplateNode[] {
  const [x, y] = side === 0 ? ["leftPanX", "leftPanY"] : ["rightPanX", "rightPanY"];
  // The side is part of both index names, which keeps the two pans' loops apart.
  const [block, unit] = [`balanceX${side}`, `balanceUnit${side}`];
  // Blocks stand 14 apart on the pan line at y + 62. Up to three leave room beside them: with
  // three, floor(24 / 9) = 2 counters fit in a row. Four would leave just one, so the counters
  // then go above the blocks in rows of five. Label numbers are 200 to 203 on the left and 220 to
  // 223 on the right.
  return [
    polylineNode([x, y], [x, `${y} + 62`], [`${x} - 36`, `${y} + 62`], [`${x} + 36`, `${y} + 62`]),
    repeatNode(block, 0, xCount, [
      filledStyle(rectangleNode(`${x} - 30 + 14 * ${block}`, `${y} + 36`, 12, 26), 0.12),
      labelInstanceNode(
        "x",
        [`${x} - 24 + 14 * ${block}`, `${y} + 49`],
        `${200 + 20 * side} + ${block}`,
      ),
    ]),
    repeatNode(
      unit,
      0,
      unitCount,
      [filledStyle(circleNode([`${x} + counterX`, `${y} + counterY`], 3.5), 0.3)],
      {
        isOnTop: `${xCount} > 3`,
        perRow: `isOnTop ? 5 : floor((66 - 14 * ${xCount}) / 9)`,
        counterX: `isOnTop ? 12 * mod(${unit}, perRow) - 24
          : 14 * ${xCount} - 25.5 + 9 * mod(${unit}, perRow)`,
        counterY: `(isOnTop ? 32 : 58) - 8 * floor(${unit} / perRow)`,
      },
    ),
  ];
}

/**
 * The beam ends use the same tilt as the pans, so both move together. At −0.12 the left end drops
 * from y 95 to about 105.8, while the support keeps its tip at the pivot (160, 95).
 */
const balanceNodes = [
  ...panNodes(0, "leftX", "leftUnits"),
  ...panNodes(1, "rightX", "rightUnits"),
  polylineNode([70, "95 - 90 * sin(tilt)"], [250, "95 + 90 * sin(tilt)"]),
  polylineNode([160, 95], [140, 177], [180, 177], [160, 95]),
  labelNode("value", [139, 205], [0, 0], "end"),
  labelNode("equals", [160, 205], [0, 0], "middle", true),
  onlyInWorkedExample(textNode("xValue", [185, 205])),
  answerBlankNode([190, 207], 34),
];

/**
 * For a = 2 and b = 3 the 62-wide square gets three strips on its right, two below, and 2 * 3 = 6
 * small squares in the corner, matching x² + 5x + 6. The corner loop sits inside the row loop
 * because it needs factorRow. Starts of 1000, 1100 and 2000 keep the x label numbers distinct.
 */
const factoringNodes = [
  filledStyle(rectangleNode("factorLeft", "factorTop", 62, 62), 0.1),
  labelInstanceNode("square", ["factorLeft + 31", "factorTop + 31"], 1000),
  repeatNode("factorColumn", 0, "b", [
    filledStyle(rectangleNode("factorLeft + 62 + 15 * factorColumn", "factorTop", 15, 62), 0.17),
    labelInstanceNode(
      "x",
      ["factorLeft + 69.5 + 15 * factorColumn", "factorTop + 31"],
      "1000 + factorColumn",
    ),
  ]),
  repeatNode("factorRow", 0, "a", [
    filledStyle(rectangleNode("factorLeft", "factorTop + 62 + 15 * factorRow", 62, 15), 0.17),
    labelInstanceNode(
      "x",
      ["factorLeft + 31", "factorTop + 69.5 + 15 * factorRow"],
      "1100 + factorRow",
    ),
    repeatNode("factorUnit", 0, "b", [
      filledStyle(
        rectangleNode(
          "factorLeft + 62 + 15 * factorUnit",
          "factorTop + 62 + 15 * factorRow",
          15,
          15,
        ),
        0.25,
      ),
    ]),
  ]),
  labelInstanceNode("x", ["factorLeft + 31", "factorTop - 16"], 2000),
  textNode("b", ["factorLeft + 62 + 7.5 * b", "factorTop - 16"]),
  labelInstanceNode("x", ["factorLeft - 18", "factorTop + 31"], 2001),
  textNode("a", ["factorLeft - 18", "factorTop + 62 + 7.5 * a"]),
  ...[
    labelNode("squaredTerm", [100, 207], [0, 0], "end"),
    textNode("a + b", [145, 207], "x +"),
    textNode("a * b", [205, 207]),
  ].map(onlyInWorkedExample),
  answerBlankNode([160, 211], 120),
];

/**
 * The tilt has a fixed size, so it shows which side is heavier but not by how much. The defaults
 * give 2 * 3 + 1 = 7 and 1 * 3 + 4 = 7, hence level; with x = 1 it is 3 against 5 and the right
 * pan sinks. factorLeft and factorTop centre the rectangle on (160, 106) as a and b grow.
 */
export const algebraModels = defineTemplate(
  "algebra-models",
  "Algebra tiles and balance",
  "Mathematics",
  "Signed algebra tiles (light positive, dark crossed negative), an equation balance, or an (x+a)(x+b) area model. Balance tilt compares the two expressions at the specified x; it does not solve an equation. Factoring layouts use positive integer a and b.",
  [
    choiceParameter("kind", "Representation", [
      "Signed algebra tiles",
      "Equation balance",
      "Factoring rectangle",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("squares", "Positive x² tiles", 0, 2, 1, 1),
      numberParameter("positiveX", "Positive x tiles", 0, 6, 2, 1),
      numberParameter("negativeX", "Negative x tiles", 0, 6, 1, 1),
      numberParameter("positiveUnits", "Positive unit tiles", 0, 8, 3, 1),
      numberParameter("negativeUnits", "Negative unit tiles", 0, 8, 2, 1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("leftX", "Left x coefficient", 1, 4, 2, 1),
      numberParameter("rightX", "Right x coefficient", 0, 4, 1, 1),
      numberParameter("leftUnits", "Left unit counters", 0, 9, 1, 1),
      numberParameter("rightUnits", "Right unit counters", 0, 9, 4, 1),
      numberParameter("xValue", "Value of x for balance", 1, 6, 3, 1),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("a", "Factor a", 1, 4, 2, 1),
      numberParameter("b", "Factor b", 1, 4, 3, 1),
    ),
    lessonPresetParameter,
  ],
  [
    labelDefinition("x", "x", "x tile"),
    labelDefinition("square", "x²", "x² tile"),
    labelDefinition("unit", "1", "Unit tile"),
    labelDefinition("equals", "=", "Equality sign"),
    labelDefinition("value", "x", "Balance value"),
    labelDefinition("squaredTerm", "x² +", "Factored x² term"),
    labelDefinition("plus", "+", "Addition sign"),
    labelDefinition("minus", "−", "Subtraction sign"),
  ],
  {
    leftWeight: "leftX * xValue + leftUnits",
    rightWeight: "rightX * xValue + rightUnits",
    // The heavier side goes down.
    tilt: "leftWeight == rightWeight ? 0 : leftWeight > rightWeight ? -0.12 : 0.12",
    leftPanX: "160 - 85 * cos(tilt)",
    leftPanY: "95 - 85 * sin(tilt)",
    rightPanX: "160 + 85 * cos(tilt)",
    rightPanY: "95 + 85 * sin(tilt)",
    factorLeft: "160 - (62 + 15 * b) / 2",
    factorTop: "106 - (62 + 15 * a) / 2",
  },
  [
    ...nodesWhen("kind == 0", ...tileNodes),
    ...nodesWhen("kind == 1", ...balanceNodes),
    ...nodesWhen("kind == 2", ...factoringNodes),
  ],
  "school algebra signed positive negative tiles balance equation factoring quadratic distributive area model",
);
