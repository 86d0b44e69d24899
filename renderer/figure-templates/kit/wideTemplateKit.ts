import type {
  ArrowNode,
  DrawingTemplate,
  Expression,
  LabelNode,
  MathRowNode,
  NamedValues,
  PolylineNode,
  TemplateNode,
  TemplatePoint,
  TextNode,
} from "../../figures/types.ts";
import { defineTemplate } from "./defineTemplate.ts";
import {
  addExpr,
  divideExpr,
  multiplyExpr,
  roundToDigitsExpr,
  subtractExpr,
} from "./expressions.ts";
import type { Formula } from "./formulas.ts";
import { mathRowNode, textNode } from "./lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  cubicNode,
  dashedStyle,
  insideLabelNode,
  labelNode,
  polylineNode,
} from "./nodes.ts";

// Figures 540 wide and 450 high: one plot from (85, 270) to (425, 80), and rows of results below.

export const defineWideTemplate = (
  ...definition: Parameters<typeof defineTemplate>
): DrawingTemplate => ({
  ...defineTemplate(...definition),
  viewport: { width: 540, height: 450 },
});

const [left, bottom] = [85, 270];
const [plotWidth, plotHeight] = [340, 190];
const belowPlot: TemplatePoint = [255, bottom];

/** Where a value of a range lies on the plot's width. */
export const axisX = (
  value: Expression,
  min: Expression,
  max: Expression,
  x0: Expression = left,
  width: Expression = plotWidth,
): Expression =>
  addExpr(x0, divideExpr(multiplyExpr(width, subtractExpr(value, min)), subtractExpr(max, min)));

export const axisY = (value: Expression, min: Expression = 0, max: Expression = 1): Expression =>
  axisX(value, min, max, bottom, -plotHeight);

/** Both arrows; the labels are centred below and above the plot. */
export const axisFrameNodes = (xLabelKey: string, yLabelKey: string): readonly TemplateNode[] => [
  arrowNode([left, bottom], [440, bottom]),
  arrowNode([left, bottom], [left, 55]),
  labelNode(xLabelKey, belowPlot, [0, 39]),
  labelNode(yLabelKey, [255, 35], [0, -12]),
];

export const axisTickTextX = (value: Expression, x: Expression): TextNode =>
  textNode(value, [x, bottom], "", [0, 17], 0.75);

export const axisTickTextY = (value: Expression, y: Expression): TextNode =>
  textNode(roundToDigitsExpr(value, 3), [left, y], "", [-12, 4.55], 0.75, "end");

/** Numbers where they lie in a range. */
export const axisTicksX = (
  values: readonly number[],
  min: number,
  max: number,
): readonly TextNode[] => values.map((value) => axisTickTextX(value, axisX(value, min, max)));

export const axisTicksY = (values: readonly number[], min = 0, max = 1): readonly TextNode[] =>
  values.map((value) => axisTickTextY(value, axisY(value, min, max)));

/** A reference across the plot. */
export const dashedLevelNode = (y: Expression): PolylineNode =>
  dashedStyle(polylineNode([left, y], [left + plotWidth, y]));

const rowOffset = (row: number): TemplatePoint => [0, 66 + 22 * row];

/** A result below the plot: "E = 2.5 V". */
export const valueReadoutRow = (
  labelKey: string,
  value: Expression,
  row = 0,
  unit = "",
  at: TemplatePoint = belowPlot,
): MathRowNode =>
  mathRowNode(
    [
      { type: "label", key: labelKey },
      { type: "literal", text: " = " },
      { type: "value", value: roundToDigitsExpr(value, 4), append: unit },
    ],
    at,
    rowOffset(row),
  );

/** A remark among the results. Its offset is in text sizes, while rows are as high as formulas. */
export const labelReadoutRow = (
  labelKey: string,
  row = 0,
  at: TemplatePoint = belowPlot,
): LabelNode => labelNode(labelKey, at, [0, `${rowOffset(row)[1]} * textScale / captionScale`]);

/** Sizes of text in the figure's coordinates, and the pitch of diagrams made of text boxes. */
export const textLabelValues: NamedValues = {
  em: "fontSize / scale",
  tem: "textFontSize / scale",
  col: "max(180, 11 * textFontSize / scale)",
  row: "max(95, 4.5 * textFontSize / scale)",
};

/** Diagrams of circles or boxes have their first column at 100, and the next ones every `col`. */
export const columnX = (column: number): Formula => (column ? `100 + ${column} * col` : 100);

/** From a column to the next one, between two shapes of that half width. */
export const columnArrowNode = (column: number, y: Expression, halfWidth: string): ArrowNode =>
  arrowNode(
    [`105 + ${column} * col + ${halfWidth}`, y],
    [`95 + ${column + 1} * col - ${halfWidth}`, y],
  );

/** A circle of the value `radius` with its name inside. */
export const namedCircleNodes = (labelKey: string, at: TemplatePoint): readonly TemplateNode[] => [
  circleNode(at, "radius"),
  insideLabelNode(labelKey, at),
];

/** A curve whose head points where the curve was going. */
export const curvedArrowNodes = (
  from: TemplatePoint,
  control: TemplatePoint,
  control2: TemplatePoint,
  to: TemplatePoint,
): readonly TemplateNode[] => {
  const back = (end: Expression, towards: Expression) =>
    subtractExpr(end, multiplyExpr(0.12, subtractExpr(end, towards)));
  const tail: TemplatePoint = [back(to[0], control2[0]), back(to[1], control2[1])];
  return [cubicNode([from, control, control2, to]), arrowNode(tail, to)];
};
