/*
 * Turns edits of a boxed shape into new records: helpers compute a new rect from `shape.data`, and
 * `withRect` puts it back beside the other fields of `data`. Bounds, outline and handles start
 * from the four corners that `rectTo4Points` gives, so they follow rotation and skew. Drags of a
 * handle enter at `moveControlPoint`, where the key chooses between skewing and resizing. The base
 * class recognises a stale outline by the identity of `data`, so a change has to build a new
 * `data` object and not write into the old one.
 */
import { controlMetrics } from "../diagram/arrows/controlMetrics.ts";
import { controlPointOptions } from "../diagram/arrows/controlPointOptions.ts";
import { rectTransforms } from "../diagram/paths/rectTransforms.ts";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import { gridSnapper } from "../diagram/snapping/gridSnapper.ts";
import type {
  BreakdownInfo,
  CompositeShapeEntity,
  ControlPointMoveInfo,
  MinMax,
  MoveOptions,
  PositionDetails,
  RotationPoints,
  ShapeControlPoint,
  ShapeCreationInfo,
  SubSelection,
  ZoomInfo,
} from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { type ResizeHandle, shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import type { Box, Point, ShapeRect } from "../model/records/types.ts";
import { ShapeManagementBase } from "./ShapeManagementBase.tsx";
import { snapHandle } from "./snapHandle.ts";

/** Of shapes that fill a box: moved, resized, turned, skewed and mirrored with it. */
export abstract class RectShapeManagement<
  Shape extends CompositeShapeEntity<ShapeRect> = CompositeShapeEntity,
> extends ShapeManagementBase<Shape> {
  /** Width and height of a new shape. */
  protected getDefaultSize(): readonly [number, number] {
    return [70, 40];
  }

  /**
   * A missing size and a size of 0 both fall back to the default, since `||` is used: a
   * `shapeWidth` of 0 with a `shapeHeight` of 90 gives 70 by 90. `size` is spread after `info` so
   * that its values win.
   */
  createShape(info: ShapeCreationInfo): Shape {
    const [width, height] = this.getDefaultSize();
    const size = {
      shapeWidth: info.shapeWidth || width,
      shapeHeight: info.shapeHeight || height,
    };
    return shapePlacement.createRectWrapShape({ ...info, ...size }, this.getType()) as Shape;
  }

  // Places

  getBreakdownInfoWhenInvalidCache(shape: Shape): BreakdownInfo {
    // Reached through `getBreakdownInfo`, which keeps the result on the record until `data` or
    // `settings` is another object.
    return { data: getSides(shape.data) };
  }

  /**
   * Encloses the corners after turning, so it can differ from `p1` and `p2`: a box of 70 by 40
   * turned by 90 degrees is bounded by 40 by 70.
   */
  getBoundingRect({ data }: Shape): Box {
    return geometry.getBoundingRectFromPoints(shapeTransforms.rectTo4Points(data));
  }

  minMaxHorizontal(shape: Shape): MinMax {
    const { p1, p2 } = this.getBoundingRect(shape);
    return { min: p1.x, max: p2.x };
  }

  minMaxVertical(shape: Shape): MinMax {
    const { p1, p2 } = this.getBoundingRect(shape);
    return { min: p1.y, max: p2.y };
  }

  getCentralPoint({ data }: Shape): Point {
    return geometry.getCenterPoint(data);
  }

  // Fields, because callers take them off the object and test whether they are there

  getPositionDetails = ({ data }: Shape): PositionDetails => ({
    type: "position-size",
    x: data.p1.x,
    y: data.p1.y,
    w: geometry.rectWidth(data),
    h: geometry.rectHeight(data),
  });

  /**
   * The declared type admits undefined, so a subclass can set the field to that, and a caller that
   * tests for it finds no rotation handle.
   */
  getRotationPoints: ((shape: Shape, zoom: ZoomInfo) => RotationPoints) | undefined = (
    { data },
    zoom,
  ) => controlPointOptions.getRotationPoint(data, data.rotation ?? 0, zoom);

  /** The corner that is drawn first stays. */
  handleResize = (shape: Shape, width: number, height: number): Shape => {
    // The new corner is computed in the box before it is turned, then carried to where it would be
    // drawn, because `moveControlPoint` expects a drawn position. With `p1` at (10, 20) and a size
    // of 100 by 50 the corner is (110, 70) before that step.
    const { p1 } = shape.data;
    const corner = { x: p1.x + width, y: p1.y + height };
    const drawn = shapeTransforms.pointTransformed(shape.data, corner);
    const rect = shapeTransforms.moveControlPoint("right-bottom", shape.data, drawn);
    return this.withRect(shape, rect);
  };

  // Handles

  override getControlPoints(
    { data }: Shape,
    _subSelection: SubSelection | undefined,
    zoom: ZoomInfo,
  ): readonly ShapeControlPoint[] {
    const { flipX, rotation } = data;
    // The order matters: left top, right top, right bottom, left bottom of the unturned box.
    // Handles on the edges sit midway between neighbouring corners.
    const [a, b, c, d] = shapeTransforms.rectTo4Points(data);
    const middle = geometry.getCenterPoint;
    const points: readonly ShapeControlPoint[] = [
      { key: "left-top", p: a, cursor: "nwse-resize" },
      { key: "top", p: middle(a, b), cursor: "ns-resize" },
      { key: "top-right", p: b, cursor: "nesw-resize" },
      { key: "right", p: middle(b, c), cursor: "ew-resize" },
      { key: "right-bottom", p: c, cursor: "nwse-resize" },
      { key: "bottom", p: middle(c, d), cursor: "ns-resize" },
      { key: "bottom-left", p: d, cursor: "nesw-resize" },
      { key: "left", p: middle(d, a), cursor: "ew-resize" },
      { key: "skew-x", p: getSkewHandle(data, flipX ? c : d, zoom), type: "skew" },
    ];
    // The limit is a length on screen, hence the division: 12.5 units at a zoom of 2, 50 at a zoom
    // of 0.5. Both sides must be within it before the handles get `smaller`.
    const limit = 25 / zoom.zoomRatio;
    const smaller = geometry.rectWidth(data) <= limit && geometry.rectHeight(data) <= limit;
    return points.map((point) => ({ ...point, rotation, ...(smaller && { smaller }) }));
  }

  override moveControlPoint(info: ControlPointMoveInfo<Shape>): Shape {
    const { isAlt, isShift, key, point, shape } = info;
    if (key === "skew-x") return this.withRect(shape, skewTo(shape.data, point));
    // A key that is neither the skew handle nor a resize handle gives back the same record.
    if (!isResizeHandle(key)) return shape;
    const options = { keepRatio: isShift, symmetricResize: isAlt };
    // Skewing has returned by now, so snapping applies to resizing alone.
    const target = snapHandle(info);
    return this.withRect(shape, shapeTransforms.moveControlPoint(key, shape.data, target, options));
  }

  changeShapeData(shape: Shape, key: string, value: unknown): Shape {
    return { ...shape, data: { ...shape.data, [key]: value } };
  }

  /** The parameters of the type stay; the new box says all about its own fields. */
  protected withRect(shape: Shape, rect: ShapeRect): Shape {
    // The three optional fields are taken out first, because a rect says "none" by leaving them
    // out. If the old data has a rotation of 30 and `rect` has no rotation, the result has none; a
    // plain spread of `rect` over the old data would keep the 30.
    const { flipX: _flipX, rotation: _rotation, skewX: _skewX, ...parameters } = shape.data;
    return { ...shape, data: { ...parameters, ...rect } };
  }

  // Transforms

  move(shape: Shape, delta: Point, { snapGridOptions }: MoveOptions = {}): Shape {
    // From a grid size of 2 up, `delta` is ignored and the way comes from the corners and the
    // grid.
    const way =
      snapGridOptions && snapGridOptions.gridSize >= 2
        ? gridSnapper.getMinDeltaForPoints(
            shapeTransforms.rectTo4Points(shape.data),
            snapGridOptions,
          )
        : delta;
    const { p1, p2 } = shape.data;
    // The spread of `shape.data` is needed here, since `withRect` would otherwise drop rotation,
    // skew and flip.
    return this.withRect(shape, {
      ...shape.data,
      p1: geometry.addPoint(p1, way),
      p2: geometry.addPoint(p2, way),
    });
  }

  scale(shape: Shape, from: Box, to: Box, isFlipX?: boolean): Shape {
    return this.withRect(shape, rectTransforms.scaleFromTo(shape.data, from, to, isFlipX));
  }

  rotate(shape: Shape, degrees: number): Shape {
    return this.rotateAround(shape, degrees, geometry.getCenterPoint(shape.data));
  }

  rotateAround(shape: Shape, degrees: number, center: Point): Shape {
    return this.withRect(shape, rectTransforms.rotateAround(shape.data, degrees, center));
  }

  skewXAtCenter(shape: Shape, skewX: number, center: Point): Shape {
    return this.withRect(shape, rectTransforms.skewXAtCenter(shape.data, skewX, center));
  }

  flipHorizontally(shape: Shape): Shape {
    return this.withRect(shape, rectTransforms.flipHorizontally(shape.data));
  }

  flipVertically(shape: Shape): Shape {
    return this.withRect(shape, rectTransforms.flipVertically(shape.data));
  }

  flipToLineThroughPoint(shape: Shape, point: Point): Shape {
    return this.withRect(shape, rectTransforms.flipToLineThroughPoint(shape.data, point));
  }

  flipToPoint(shape: Shape, point: Point): Shape {
    return this.withRect(shape, rectTransforms.flipToPoint(shape.data, point));
  }
}

/** The sides of the box as it is drawn. */
export const getSides = (rect: ShapeRect) =>
  geometry.pointsToLines(shapeTransforms.rectTo4Points(rect), true);

/**
 * Typed as a set of plain strings so that `has` takes any key, while the entries are still checked
 * against `ResizeHandle`.
 */
const resizeHandles: ReadonlySet<string> = new Set<ResizeHandle>([
  "left-top",
  "top",
  "top-right",
  "right",
  "right-bottom",
  "bottom",
  "bottom-left",
  "left",
]);
const isResizeHandle = (key: string): key is ResizeHandle => resizeHandles.has(key);

/** Below the corner that is at the bottom left before the shape is turned. */
function getSkewHandle(rect: ShapeRect, corner: Point, { zoomRatio }: ZoomInfo): Point {
  // The corner is turned back, lowered, and turned again with the shape, so the handle stays
  // beyond the bottom edge at any rotation. Dividing by the zoom keeps its distance the same on
  // screen.
  const center = geometry.getCenterPoint(rect);
  const rotation = rect.rotation ?? 0;
  const { x, y } = geometry.pointRotate(corner, center, -rotation);
  const below = { x, y: y + controlMetrics.skewControlDistance() / zoomRatio };
  return geometry.pointRotate(below, center, rotation);
}

/**
 * In degrees, to either side. Near 90 the tangent grows without bound and the box would be drawn
 * out endlessly.
 */
const steepest = 80;

/** The bottom edge follows the pointer sideways. */
function skewTo(rect: ShapeRect, pointer: Point): ShapeRect {
  const { flipX, p1, p2, rotation = 0 } = rect;
  // The pointer is turned back first, so that sideways is measured along the unturned box.
  const { x } = geometry.pointRotate(pointer, geometry.getCenterPoint(rect), -rotation);
  // With `p1.x` at 0 and a height of 40, a pointer at x = 20 gives atan2(20, 20), which is 45
  // degrees. At x = 200 it gives about 84, cut to 80 below.
  const angle = geometry.toDegree(Math.atan2(x - p1.x, geometry.rectHeight(rect) / 2));
  const skewX = geometry.round2(Math.max(-steepest, Math.min(angle, steepest)));
  // Zero and false values are left out, which makes `withRect` remove those fields from the
  // record.
  return {
    p1,
    p2,
    ...(rotation && { rotation }),
    ...(skewX && { skewX }),
    ...(flipX && { flipX }),
  };
}
