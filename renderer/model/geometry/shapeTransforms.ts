import type { Point, ShapeRect } from "../records/types.ts";
import { rectHeight, rectWidth } from "./boxGeometry.ts";
import { type GenericLine, mapLinePoints } from "./genericLines.ts";
import {
  flipHorizontallyPoint,
  getCenterPoint,
  rotatorAround,
  substractPoint,
} from "./pointGeometry.ts";
import { skewerAround, skewGeometry, toShapeRect } from "./skewGeometry.ts";

type Corners = readonly [Point, Point, Point, Point];

export type ResizeHandle =
  "left-top" | "top" | "top-right" | "right" | "right-bottom" | "bottom" | "bottom-left" | "left";

interface ResizeOptions {
  /** Width and height grow by the same factor. */
  readonly keepRatio?: boolean;
  /** The centre stays instead of the opposite side. */
  readonly symmetricResize?: boolean;
}

/**
 * Between the frame that a shape is described in and the place where it is drawn: mirrored, then
 * skewed, then turned, each about the middle of the frame.
 */
export const shapeTransforms = {
  pointTransformed: (frame: ShapeRect, point: Point): Point => drawerOf(frame)(point),

  /** For many points, one after the other. */
  createPointTransformer: (frame: ShapeRect): ((point: Point) => Point) => drawerOf(frame),

  pointsTransformed: (frame: ShapeRect, points: readonly Point[]): readonly Point[] =>
    points.map(drawerOf(frame)),

  genericLinesTransformed<Line extends GenericLine>(
    frame: ShapeRect,
    lines: readonly Line[],
  ): readonly Line[] {
    const draw = drawerOf(frame);
    return lines.map((line) => mapLinePoints(line, draw));
  },

  segmentPointTransformedFromDetails(
    center: Point,
    rotation: number | undefined,
    skewX: number | undefined,
    flipX: boolean | undefined,
    [x, y]: readonly [number, number],
  ): readonly [number, number] {
    const point = drawerAround(center, { rotation, skewX, flipX })({ x, y });
    return [point.x, point.y];
  },

  /** From the drawn place back into the frame. */
  reversePoint: (frame: ShapeRect, point: Point): Point => reverse(frame, point),

  /** As `reversePoint`, for a handle that slides along one height of the frame. */
  reversePointFixedY: (frame: ShapeRect, y: number, point: Point): Point =>
    reverse(frame, point, y),

  /** The drawn corners in the shape's own order: top left, top right, bottom right, bottom left. */
  rectTo4Points(frame: ShapeRect): Corners {
    const [a, b, c, d] = skewGeometry.rectTo4PointsSkewed(frame, frame.skewX, frame.rotation);
    return frame.flipX ? [b, a, d, c] : [a, b, c, d];
  },

  /** The frame whose own top left, top right and bottom right corners are drawn at these places. */
  threePointsToRectangleInfo(a: Point, b: Point, c: Point): ShapeRect {
    const isFlipped = (c.x - a.x) * (b.y - a.y) - (c.y - a.y) * (b.x - a.x) > 0;
    const d = { x: c.x - (b.x - a.x), y: a.y + (c.y - b.y) };
    const frame = isFlipped
      ? { ...skewGeometry.threePointsToRectangleInfo(b, a, d), flipX: true }
      : skewGeometry.threePointsToRectangleInfo(a, b, c);
    return makeSureNonZeroWidthHeight(frame);
  },

  moveControlPoint,
};

const drawerOf = (frame: ShapeRect) => drawerAround(getCenterPoint(frame), frame);

function drawerAround(
  center: Point,
  { rotation, skewX, flipX }: Omit<ShapeRect, "p1" | "p2">,
): (point: Point) => Point {
  const rotate = rotatorAround(center, rotation ?? 0);
  const skew = skewerAround(center, skewX);
  return (point) => rotate(skew(flipX ? flipHorizontallyPoint(point, center.x) : point));
}

function reverse(frame: ShapeRect, drawn: Point, fixedY?: number): Point {
  const center = getCenterPoint(frame);
  const { x, y } = rotatorAround(center, -(frame.rotation ?? 0))(drawn);
  const point = skewerAround(center, -(frame.skewX ?? 0))({ x, y: fixedY ?? y });
  return frame.flipX ? flipHorizontallyPoint(point, center.x) : point;
}

function makeSureNonZeroWidthHeight(frame: ShapeRect): ShapeRect {
  const { p1, p2 } = frame;
  if (p1.x !== p2.x && p1.y !== p2.y) return frame;
  const far = { x: p1.x === p2.x ? p2.x + 1 : p2.x, y: p1.y === p2.y ? p2.y + 1 : p2.y };
  return { ...frame, p2: far };
}

// Which way each handle lies from the middle
const handleSides: Record<ResizeHandle, readonly [number, number]> = {
  "left-top": [-1, -1],
  top: [0, -1],
  "top-right": [1, -1],
  right: [1, 0],
  "right-bottom": [1, 1],
  bottom: [0, 1],
  "bottom-left": [-1, 1],
  left: [-1, 0],
};

/**
 * The frame after a handle was dragged to a point: its side or corner follows the pointer, the
 * opposite one stays. Dragged past that, the shape is mirrored. The result replaces all fields.
 */
function moveControlPoint(
  handle: ResizeHandle,
  frame: ShapeRect,
  pointer: Point,
  { keepRatio, symmetricResize }: ResizeOptions = {},
): ShapeRect {
  const [sideX, sideY] = handleSides[handle];
  const [width, height] = [rectWidth(frame), rectHeight(frame)];
  const center = getCenterPoint(frame);
  const draw = drawerOf(frame);
  const fixed = symmetricResize
    ? center
    : draw({ x: center.x - (sideX * width) / 2, y: center.y - (sideY * height) / 2 });

  // The way from the fixed point to the pointer, along the frame's own axes
  const way = substractPoint(
    reverse(frame, { x: center.x + pointer.x - fixed.x, y: center.y + pointer.y - fixed.y }),
    center,
  );
  const share = symmetricResize ? 2 : 1;
  let newWidth = sideX ? way.x * sideX * share : width;
  let newHeight = sideY ? way.y * sideY * share : height;
  if (keepRatio) {
    const growth = Math.max(
      sideX ? Math.abs(newWidth) / (width || 1) : 0,
      sideY ? Math.abs(newHeight) / (height || 1) : 0,
    );
    newWidth = Math.sign(newWidth) * width * growth;
    newHeight = Math.sign(newHeight) * height * growth;
  }

  // Upside down is mirrored and turned by half.
  const isUpsideDown = newHeight < 0;
  const isMirrored = newWidth < 0 !== isUpsideDown;
  // A slanted side stays where it is when the one across passes it. Passing the top or bottom
  // shows the mirror image, which slants the other way.
  const slant = isMirrored && !sideX ? -1 : 1;
  const details = {
    rotation: (frame.rotation ?? 0) + (isUpsideDown ? 180 : 0),
    skewX: slant * (frame.skewX ?? 0),
    flipX: Boolean(frame.flipX) !== isMirrored,
  };
  const size = { x: Math.max(Math.abs(newWidth), 1), y: Math.max(Math.abs(newHeight), 1) };
  const toHandle = drawerAround(
    { x: 0, y: 0 },
    details,
  )({
    x: (sideX * size.x) / 2,
    y: (sideY * size.y) / 2,
  });
  const middle = symmetricResize ? center : { x: fixed.x + toHandle.x, y: fixed.y + toHandle.y };
  return toShapeRect(
    {
      p1: { x: middle.x - size.x / 2, y: middle.y - size.y / 2 },
      p2: { x: middle.x + size.x / 2, y: middle.y + size.y / 2 },
    },
    details.rotation,
    details.skewX,
    details.flipX,
  );
}
