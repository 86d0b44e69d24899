import { geometry } from "../../model/geometry/geometry.ts";
import { skewGeometry } from "../../model/geometry/skewGeometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { LabelAnchor, LabelEditorModel, LabelPlacement, LabelTransform } from "../types.ts";

/** A rendered label, or a record of its size. */
export type LabelBox = Pick<HTMLElement, "offsetWidth" | "offsetHeight">;

// Where each anchor lies from the middle of the box, in halves of its size
export const anchorSides: Record<LabelAnchor, readonly [number, number]> = {
  center: [0, 0],
  "left-top": [-1, -1],
  top: [0, -1],
  "top-right": [1, -1],
  left: [-1, 0],
  right: [1, 0],
  "bottom-left": [-1, 1],
  bottom: [0, 1],
  "right-bottom": [1, 1],
};

/**
 * Between the point that a label hangs on and the middle of its box. The label is skewed and turned
 * about that point, so the middle moves with every change of its angles.
 */
export const anchorGeometry = {
  transform: (point: Point, center: Point, { rotation, skewX }: LabelTransform): Point =>
    geometry.pointRotate(skewGeometry.pointSkewed(center, skewX, point), center, rotation ?? 0),

  /** The place of the anchor on a box of this size. */
  getSamplePosition(
    anchor: LabelAnchor | undefined,
    width: number,
    height: number,
    transform: LabelTransform,
    center: Point = { x: width / 2, y: height / 2 },
  ): Point {
    const [sideX, sideY] = anchorSides[anchor ?? "center"] ?? anchorSides.center;
    const spot = { x: center.x + (sideX * width) / 2, y: center.y + (sideY * height) / 2 };
    return anchorGeometry.transform(spot, center, transform);
  },

  calculateCenterPointWithWh(
    anchorPoint: Point,
    anchor: LabelAnchor | undefined,
    width: number,
    height: number,
    transform: LabelTransform,
  ): Point {
    const origin = { x: 0, y: 0 };
    const spot = anchorGeometry.getSamplePosition(anchor, width, height, transform, origin);
    return geometry.substractPoint(anchorPoint, spot);
  },

  calculateCenterPoint: (
    { shape }: Pick<LabelEditorModel, "shape">,
    { offsetWidth, offsetHeight }: LabelBox,
  ): Point =>
    anchorGeometry.calculateCenterPointWithWh(
      shape.data.p,
      shape.anchor,
      offsetWidth,
      offsetHeight,
      shape.data,
    ),

  /** The new placement, moved so that the middle of the box stays where the old one had it. */
  shiftToKeepCenter(
    previous: LabelPlacement,
    next: LabelPlacement,
    anchor: LabelAnchor | undefined,
    { offsetWidth, offsetHeight }: LabelBox,
  ): LabelPlacement {
    if (!anchor || anchor === "center") return next;
    const centerOf = (data: LabelPlacement) =>
      anchorGeometry.calculateCenterPointWithWh(data.p, anchor, offsetWidth, offsetHeight, data);
    const shift = geometry.substractPoint(centerOf(previous), centerOf(next));
    return { ...next, p: geometry.addPoint(next.p, shift) };
  },
};
