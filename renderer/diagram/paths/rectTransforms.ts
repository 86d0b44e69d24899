/*
 * Applies a transformation to the corners of a rotated, skewed or mirrored box and works out from
 * them the box, angle, skew and flip that draw the result. The transforming methods differ only in
 * how they move a point; moveCorners does the rest and returns a new record. The method for the
 * label editor stands apart and builds its box from the measured size of an element.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import { pointScaling } from "../../model/geometry/pointScaling.ts";
import { shapeTransforms } from "../../model/geometry/shapeTransforms.ts";
import { skewGeometry } from "../../model/geometry/skewGeometry.ts";
import type { Box, Point, ShapeRect } from "../../model/records/types.ts";
import { anchorGeometry } from "../snapping/anchorGeometry.ts";
import type { MeasuredLabel } from "../snapping/editorFrameSnapShapes.ts";
import type { LabelEditorModel } from "../types.ts";

/**
 * Turns, skews, scales and mirrors a box as it is drawn: its corners move, and the box that has
 * them follows. Whatever else the record holds stays.
 */
export const rectTransforms = {
  skewXAtCenter: <Rect extends ShapeRect>(rect: Rect, angle: number, center: Point): Rect =>
    moveCorners(rect, (point) => skewGeometry.pointSkewed(center, angle, point)),

  rotateAround: <Rect extends ShapeRect>(rect: Rect, angle: number, center: Point): Rect =>
    moveCorners(rect, geometry.rotatorAround(center, angle)),

  scaleFromTo: <Rect extends ShapeRect>(rect: Rect, from: Box, to: Box, flip = false): Rect =>
    moveCorners(rect, (point) => pointScaling.scalePoint(point, from, to, flip)),

  flipHorizontally: <Rect extends ShapeRect>(rect: Rect): Rect =>
    moveCorners(rect, (point) =>
      geometry.flipHorizontallyPoint(point, geometry.getCenterPoint(rect).x),
    ),

  flipVertically: <Rect extends ShapeRect>(rect: Rect): Rect =>
    moveCorners(rect, (point) =>
      geometry.flipVerticallyPoint(point, geometry.getCenterPoint(rect).y),
    ),

  /** To the other side of the point, as in a mirror that stands there. */
  flipToLineThroughPoint<Rect extends ShapeRect>(rect: Rect, point: Point): Rect {
    // Gives a second place on the mirror, which stands at a right angle to the way from the centre
    // to the point. A box centred on (0, 0) with the point at (10, 0) is mirrored over x = 10 and
    // lands around (20, 0).
    const along = geometry.pointRotate(geometry.getCenterPoint(rect), point, -90);
    return moveCorners(rect, (corner) => geometry.reflectPointOverLine(corner, point, along));
  },

  /** A half turn about the point. */
  flipToPoint: <Rect extends ShapeRect>(rect: Rect, point: Point): Rect =>
    moveCorners(rect, (corner) => geometry.reflectPoint(corner, point)),

  buildTransformedRectForEditor(element: MeasuredLabel, label: LabelEditorModel): ShapeRect {
    const { x, y } = anchorGeometry.calculateCenterPoint(label, element);
    const { rotation, skewX, flipX } = label.shape.data;
    // Client sizes leave CSS transforms out, so this is the box before turning, and the label's
    // angle, skew and flip are passed on beside it.
    const [right, down] = [element.clientWidth / 2, element.clientHeight / 2];
    return {
      p1: { x: x - right, y: y - down },
      p2: { x: x + right, y: y + down },
      rotation,
      skewX,
      flipX,
    };
  },
};

function moveCorners<Rect extends ShapeRect>(rect: Rect, move: (point: Point) => Point): Rect {
  // Three corners settle the fourth of a parallelogram.
  const [topLeft, topRight, bottomRight] = shapeTransforms.rectTo4Points(rect);
  const frame = shapeTransforms.threePointsToRectangleInfo(
    move(topLeft),
    move(topRight),
    move(bottomRight),
  );
  // Taken out so that no old angle, skew or flip outlives the new frame.
  const { rotation: _rotation, skewX: _skewX, flipX: _flipX, ...rest } = rect;
  return { ...rest, ...frame } as Rect;
}
