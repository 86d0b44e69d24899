import type {
  Expression,
  LabelAnchor,
  MathPart,
  MathRowNode,
  TemplateNode,
  TemplatePoint,
  TextNode,
} from "../../figures/types.ts";
import { mathRowNode, textNode } from "./lessonPreset.ts";
import { arrowNode, circleNode, filledStyle, labelNode } from "./nodes.ts";

// What plots have besides their curves.

/** To the right and up from the point where they meet. */
export const axisArrowNodes = (
  [x, y]: TemplatePoint,
  right: Expression,
  top: Expression,
): readonly TemplateNode[] => [arrowNode([x, y], [right, y]), arrowNode([x, y], [x, top])];

/** The axes of a plot 280 wide and 150 high, whose origin is at (65, 215), with their names. */
export const plotAxesNodes = (xLabelKey: string, yLabelKey: string): readonly TemplateNode[] => [
  ...axisArrowNodes([65, 215], 355, 55),
  labelNode(xLabelKey, [210, 215], [0, 42]),
  labelNode(yLabelKey, [210, 30]),
];

/** A small number at a scale; below its place if nothing else is said. */
export const tickNode = (
  value: Expression,
  at: TemplatePoint,
  offset: TemplatePoint = [0, 18],
  anchor?: LabelAnchor,
): TextNode => textNode(value, at, "", offset, 0.75, anchor);

export const tickLeftNode = (value: Expression, at: TemplatePoint): TextNode =>
  tickNode(value, at, [-12, 0], "end");

export const dotNode = (at: TemplatePoint, radius: Expression = 3) =>
  filledStyle(circleNode(at, radius));

/**
 * A row of results, written as it reads: "[lambda] = {round(wavelength, 4)} nm" has a label in
 * brackets and a formula in braces.
 */
export const readoutNode = (row: string, at: TemplatePoint, offset?: TemplatePoint): MathRowNode =>
  mathRowNode(
    row
      .split(/(\[\w+\]|\{[^}]+\})/)
      .filter(Boolean)
      .map(readPart),
    at,
    offset,
  );

function readPart(text: string): MathPart {
  const inner = text.slice(1, -1);
  if (text.startsWith("[")) return { type: "label", key: inner };
  if (text.startsWith("{")) return { type: "value", value: inner };
  return { type: "literal", text };
}
