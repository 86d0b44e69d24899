import type {
  Expression,
  LabelAnchor,
  LabelNode,
  MathPart,
  MathRowNode,
  PolylineNode,
  TemplateNode,
  TemplatePoint,
  TextNode,
} from "../../figures/types.ts";
import { choiceParameter } from "./defineTemplate.ts";
import { addExpr, equalsExpr, subtractExpr } from "./expressions.ts";
import { labelNode, polylineNode, withCondition } from "./nodes.ts";

// A school figure is a worked example, or a worksheet with a blank for every answer. What is given
// (outlines, scales, counts) shows in both.

/** Stands last among a template's parameters. */
export const lessonPresetParameter = choiceParameter("worksheet", "Lesson preset", [
  "Worked example",
  "Student worksheet",
]);

const workedExampleCondition = equalsExpr("worksheet", 0);

/** For answers. */
export const onlyInWorkedExample = <Node extends TemplateNode>(node: Node): Node =>
  withCondition(workedExampleCondition, node);

/** The line for an answer, in the worksheet alone; its middle is at the point. */
export const answerBlankNode = ([x, y]: TemplatePoint, width = 44): PolylineNode => ({
  ...polylineNode([subtractExpr(x, width / 2), y], [addExpr(x, width / 2), y]),
  when: "worksheet",
});

/** A row of a legend: "3. Nucleus", in the worksheet "3" and a blank. */
export const worksheetPromptNodes = (
  key: string,
  number: number,
  at: TemplatePoint,
  width = 131,
): readonly TemplateNode[] => {
  const [x, y] = at;
  return [
    onlyInWorkedExample({
      ...labelNode(key, at, [0, 0], "start", true),
      prefix: `${number}. `,
    }),
    withCondition("worksheet", textNode(number, [subtractExpr(x, 15), y])),
    withCondition("worksheet", polylineNode(at, [addExpr(x, width), y])),
  ];
};

/** A computed number; round it with `roundToDigitsExpr` where it isn't whole. */
export const textNode = (
  value: Expression,
  at: TemplatePoint,
  append = "",
  offset: TemplatePoint = [0, 0],
  fontScale?: number,
  anchor?: LabelAnchor,
): TextNode => ({
  type: "text",
  value,
  at,
  append,
  offset,
  ...(fontScale !== undefined && { fontScale }),
  ...(anchor && { anchor }),
});

/** One of several drawings of a label; the number keeps the place a user gives it. */
export const labelInstanceNode = (
  key: string,
  at: TemplatePoint,
  instance: Expression,
  offset: TemplatePoint = [0, 4],
  inside = true,
): LabelNode => ({ ...labelNode(key, at, offset, "middle", inside), instance });

export const mathRowNode = (
  parts: readonly MathPart[],
  at: TemplatePoint,
  offset?: TemplatePoint,
): MathRowNode => ({ type: "math-row", parts, at, ...(offset && { offset }) });

export const fractionRowNodes = (
  numerator: Expression,
  denominator: Expression,
  at: TemplatePoint,
): readonly MathRowNode[] => [mathRowNode([{ type: "fraction", numerator, denominator }], at)];
