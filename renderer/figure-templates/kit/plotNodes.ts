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
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  polylineNode,
} from "./nodes.ts";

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
  tickNode(value, at, [-12, 4.55], "end");

export const dotNode = (at: TemplatePoint, radius: Expression = 3) =>
  filledStyle(circleNode(at, radius));

/** Names a part of the drawing from outside, at the end of a leader. */
export const calloutNodes = (
  labelKey: string,
  part: TemplatePoint,
  end: TemplatePoint,
): readonly TemplateNode[] => [
  auxiliaryPolylineNode(part, end),
  labelNode(labelKey, end, [12, 4.55], "start", true),
];

/** What a solid or dashed curve shows. Rows grow with their text; those above have negative numbers. */
export const legendNodes = (
  labelKey: string,
  line: "solid" | "dashed",
  [x, y]: readonly [number, number],
  row = 0,
): readonly TemplateNode[] => {
  const lineY = `${y} + ${22 * row} * captionScale / scale`;
  const sample = polylineNode([x, lineY], [x + 25, lineY]);
  return [
    line === "dashed" ? dashedStyle(sample) : sample,
    labelNode(labelKey, [x + 35, y], [8, 4.55 + 22 * row], "start", true),
  ];
};

/**
 * A row of results, written as it reads: "[lambda] = {round(wavelength, 4)} nm" has a label in
 * brackets and a formula in braces. What follows a number belongs to it: units are upright.
 */
export const readoutNode = (row: string, at: TemplatePoint, offset?: TemplatePoint): MathRowNode =>
  mathRowNode(
    row
      .split(/(\[\w+\]|\{[^}]+\}[^[{;]*)/)
      .filter(Boolean)
      .map(readPart),
    at,
    offset,
  );

function readPart(text: string): MathPart {
  if (text.startsWith("[")) return { type: "label", key: text.slice(1, -1) };
  if (!text.startsWith("{")) return { type: "literal", text };
  const [value = "", append] = text.slice(1).split("}");
  return { type: "value", value, append };
}
