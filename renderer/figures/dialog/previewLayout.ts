import { geometry } from "../../model/geometry/geometry.ts";
import { shapeTransforms } from "../../model/geometry/shapeTransforms.ts";
import type { Point } from "../../model/records/types.ts";
import type { LabelBox } from "../labels/labelBoxes.ts";
import type { FigureShape, ScientificFigureData } from "../types.ts";

/** Where the paper with the figure lies in the preview, and where the figure lies on it. */
export interface PreviewLayout {
  readonly width: number;
  readonly height: number;
  readonly left: number;
  readonly top: number;
  /** Added to the figure's coordinates. */
  readonly offset: Point;
}

export interface PreviewSize {
  readonly width: number;
  readonly height: number;
}

/** Around the figure and its labels */
const margin = 20;

/**
 * The paper is as large as the figure and what sticks out of it, and stands in the middle of the
 * viewport. With an anchor the figure stays where that is instead.
 */
export function getPreviewLayout(
  { data }: FigureShape,
  viewport: PreviewSize,
  content?: LabelBox,
  anchor?: Point,
): PreviewLayout {
  const corners = shapeTransforms.rectTo4Points(data);
  const { p1, p2 } = geometry.getBoundingRectFromPoints([
    ...corners,
    ...(content ? [content, { x: content.x + content.width, y: content.y + content.height }] : []),
  ]);
  const offset = { x: margin - p1.x, y: margin - p1.y };
  const width = Math.max(1, p2.x - p1.x) + 2 * margin;
  const height = Math.max(1, p2.y - p1.y) + 2 * margin;
  return {
    width,
    height,
    left: Math.max(0, anchor ? anchor.x - offset.x : (viewport.width - width) / 2),
    top: Math.max(0, anchor ? anchor.y - offset.y : (viewport.height - height) / 2),
    offset,
  };
}

export function moveFigure(shape: FigureShape, by: Point): FigureShape {
  const { data } = shape;
  const [p1, p2] = [geometry.addPoint(data.p1, by), geometry.addPoint(data.p2, by)];
  return { ...shape, data: { ...data, p1, p2 } };
}

/** A way on the screen as the figure has it before it is mirrored, skewed and turned. */
export function toShapeAxes(data: ScientificFigureData, way: Point): Point {
  const center = geometry.getCenterPoint(data);
  const end = shapeTransforms.reversePoint(data, geometry.addPoint(center, way));
  return geometry.substractPoint(end, shapeTransforms.reversePoint(data, center));
}
