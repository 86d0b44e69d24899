import type {
  ArcNode,
  ArrowNode,
  CircleNode,
  CubicNode,
  Expression,
  GroupNode,
  LabelAnchor,
  LabelNode,
  NamedValues,
  PathNode,
  PolylineNode,
  RepeatNode,
  SampleNode,
  SnapNode,
  SpringNode,
  TemplateNode,
  TemplatePoint,
  TextNode,
} from "../../figures/types.ts";
import { addExpr, multiplyExpr, subtractExpr } from "./expressions.ts";

// What a drawing is made of. Any coordinate may be a number, a name or a formula.

export const polylineNode = (...points: readonly TemplatePoint[]): PolylineNode => ({
  type: "polyline",
  points,
});

/** A construction line, drawn dashed. */
export const auxiliaryPolylineNode = (...points: readonly TemplatePoint[]): PolylineNode => ({
  ...polylineNode(...points),
  auxiliary: true,
});

export const rectangleNode = (
  x: Expression,
  y: Expression,
  width: Expression,
  height: Expression,
): PolylineNode => {
  const [right, bottom] = [addExpr(x, width), addExpr(y, height)];
  return polylineNode([x, y], [right, y], [right, bottom], [x, bottom], [x, y]);
};

export const circleNode = (center: TemplatePoint, radius: Expression): CircleNode => ({
  type: "circle",
  center,
  radius,
});

/** From one angle to another in degrees, which grow clockwise from the right. */
export const arcNode = (
  center: TemplatePoint,
  radius: Expression,
  from: Expression,
  to: Expression,
): ArcNode => ({ type: "arc", center, radius, from, to });

/** The part of a quarter's radius at which its handles stand. */
const quarterHandle = 0.55228475;

export const ellipseCubicNode = (
  cx: Expression,
  cy: Expression,
  rx: Expression,
  ry: Expression,
): CubicNode => {
  const [handleX, handleY] = [multiplyExpr(quarterHandle, rx), multiplyExpr(quarterHandle, ry)];
  const [left, right] = [subtractExpr(cx, rx), addExpr(cx, rx)];
  const [top, bottom] = [subtractExpr(cy, ry), addExpr(cy, ry)];
  const [innerLeft, innerRight] = [subtractExpr(cx, handleX), addExpr(cx, handleX)];
  const [innerTop, innerBottom] = [subtractExpr(cy, handleY), addExpr(cy, handleY)];
  return cubicNode(
    [
      [right, cy],
      [right, innerBottom],
      [innerRight, bottom],
      [cx, bottom],
    ],
    [
      [cx, bottom],
      [innerLeft, bottom],
      [left, innerBottom],
      [left, cy],
    ],
    [
      [left, cy],
      [left, innerTop],
      [innerLeft, top],
      [cx, top],
    ],
    [
      [cx, top],
      [innerRight, top],
      [right, innerTop],
      [right, cy],
    ],
  );
};

type CubicPoints = readonly [
  from: TemplatePoint,
  control: TemplatePoint,
  control2: TemplatePoint,
  to: TemplatePoint,
];

export const cubicNode = (...segments: readonly CubicPoints[]): CubicNode => ({
  type: "cubic",
  segments: segments.map(([from, cp, cp2, to]) => ({ from, cp, cp2, to })),
});

export const arrowNode = (from: TemplatePoint, to: TemplatePoint, both = false): ArrowNode => ({
  type: "arrow",
  from,
  to,
  both,
});

export const springNode = (
  from: TemplatePoint,
  to: TemplatePoint,
  turns: Expression,
): SpringNode => ({ type: "spring", from, to, turns });

/** A curve; with a baseline the region between it and that height. */
export const sampleNode = (
  index: string,
  from: Expression,
  to: Expression,
  point: TemplatePoint,
  baseline?: Expression,
): SampleNode => ({
  type: "sample",
  index,
  from,
  to,
  point,
  samples: 80,
  ...(baseline !== undefined && { baseline }),
});

/** The offset is in pixels of a label of 13 px, and grows with the label. */
export const labelNode = (
  key: string,
  at: TemplatePoint,
  offset: TemplatePoint = [0, 0],
  anchor: LabelAnchor = "middle",
  inside = false,
): LabelNode => ({ type: "label", key, at, offset, anchor, inside });

/** Written on top of a body: a mass, a charge. */
export const insideLabelNode = (key: string, at: TemplatePoint): LabelNode =>
  labelNode(key, at, [0, 4], "middle", true);

export const degreeTextNode = (
  value: Expression,
  at: TemplatePoint,
  offset: TemplatePoint,
): TextNode => ({ type: "text", value, append: "°", at, offset });

export const snapNode = (...points: readonly TemplatePoint[]): SnapNode => ({
  type: "snap",
  points,
});

/** Turned by radians about its origin, which comes to lie at the point. */
export const groupNode = (
  at: TemplatePoint,
  nodes: readonly TemplateNode[],
  rotation: Expression = 0,
  scale: Expression = 1,
): GroupNode => ({ type: "group", at, nodes, rotation, scale });

/** The nodes once for every index from `from` up to, but not including, `to`. */
export const repeatNode = (
  index: string,
  from: Expression,
  to: Expression,
  nodes: readonly TemplateNode[],
  values?: NamedValues,
): RepeatNode => ({ type: "repeat", index, from, to, ...(values && { values }), nodes });

/** Drawn only while the condition, and the one it may have already, isn't 0. */
export const withCondition = <Node extends TemplateNode>(
  condition: Expression,
  node: Node,
): Node => ({
  ...node,
  when: node.when === undefined ? condition : multiplyExpr(condition, node.when),
});

export const nodesWhen = (
  condition: Expression,
  ...nodes: readonly TemplateNode[]
): readonly TemplateNode[] => nodes.map((node) => withCondition(condition, node));

export const filledStyle = <Node extends PathNode>(
  node: Node,
  fillOpacity: Expression = 1,
  stroke = true,
): Node => ({ ...node, style: { fill: true, fillOpacity, stroke } });

/** A body in the light of a sun or lamp, and its dark side: these aren't exchanged on a dark page. */
export const litStyle = <Node extends PathNode>(node: Node): Node => ({
  ...node,
  style: { fill: true, brightness: 1 },
});
export const darkStyle = <Node extends PathNode>(
  node: Node,
  fillOpacity: Expression = 1,
  stroke = false,
): Node => ({ ...node, style: { fill: true, brightness: 0, fillOpacity, stroke } });

export const dashedStyle = <Node extends PathNode>(node: Node): Node => ({
  ...node,
  style: { dashed: true },
});
