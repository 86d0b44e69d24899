/*
 * Keeps width and height equal when a size is set or a handle is dragged. Scaling may break this,
 * and the record then changes its type.
 */
import type { CompositeShapeEntity, ControlPointMoveInfo } from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box } from "../model/records/types.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";

/** Of types that stay as wide as high, until they are stretched together with others. */
export class SquareShapeManagement extends OutlineShapeManagement {
  getTransformedShapeTypeWhenConstrainBroken = (): string => this.row.squareUntil ?? this.getType();

  override handleResize = (
    shape: CompositeShapeEntity,
    width: number,
    height: number,
  ): CompositeShapeEntity => {
    const { p1, p2 } = shape.data;
    // One number is used for both sides, the one that changed: 50 by 50 asked to become 50 by 80
    // turns into 80 by 80. If both differ, the width wins.
    const size = width === geometry.rectWidth(shape.data) ? height : width;
    const [right, bottom] = [p1.x + size, p1.y + size];
    return p2.x === right && p2.y === bottom
      ? shape
      : { ...shape, data: { ...shape.data, p2: { x: right, y: bottom } } };
  };

  override moveControlPoint(info: ControlPointMoveInfo): CompositeShapeEntity {
    // `RectShapeManagement` reads this flag as `keepRatio`, so the proportion holds without the
    // key being pressed.
    info.isShift = true;
    return super.moveControlPoint(info);
  }

  override scale(
    shape: CompositeShapeEntity,
    from: Box,
    to: Box,
    isFlipX?: boolean,
  ): CompositeShapeEntity {
    const scaled = super.scale(shape, from, to, isFlipX);
    const { height, width } = geometry.rectWidthHeight(scaled.data);
    // Turned corners come back with the last digits changed.
    return Math.abs(width - height) < 1e-6
      ? scaled
      : { ...scaled, type: this.getTransformedShapeTypeWhenConstrainBroken() };
  }
}
