// The crop as a parallelogram on the image, in the image's own pixels, and what a drag makes of it.
import { clamp } from "../model/geometry/clamp.ts";
import type { Point } from "../model/records/types.ts";
import type { CropEdits } from "./types.ts";

/**
 * The edges u and v have their full length in pixels, so a corner lies half of u and half of v
 * away from the centre.
 */
export interface CropGeometry {
  readonly center: Point;
  /** Along the top edge, and down the left side. */
  readonly u: Point;
  readonly v: Point;
  /** Top left, top right, bottom right, bottom left. */
  readonly corners: readonly [Point, Point, Point, Point];
  /** From the centre, with both from -0.5 to 0.5. */
  point(a: number, b: number): Point;
}

/**
 * The signs say which sides follow the pointer: -1 is left or top, 1 is right or bottom, and 0
 * leaves that length alone. applyMovement multiplies by them, so dragging the left side leftwards
 * widens the crop.
 */
export interface CropHandle {
  readonly x: -1 | 0 | 1;
  readonly y: -1 | 0 | 1;
  readonly name: string;
}

export type CropMode = "draw" | "move" | "rotate" | "skew" | CropHandle;

/**
 * All three are in image pixels. Drawing and rotating read the two end points, the other modes
 * only the distance.
 */
export interface CropMovement {
  readonly distance: Point;
  readonly from: Point;
  readonly to: Point;
}

interface Size {
  readonly width: number;
  readonly height: number;
}

export const cropHandles: readonly CropHandle[] = [
  { x: -1, y: -1, name: "top left" },
  { x: 0, y: -1, name: "top" },
  { x: 1, y: -1, name: "top right" },
  { x: 1, y: 0, name: "right" },
  { x: 1, y: 1, name: "bottom right" },
  { x: 0, y: 1, name: "bottom" },
  { x: -1, y: 1, name: "bottom left" },
  { x: -1, y: 0, name: "left" },
];

/** The whole image. */
export const defaultCropEdits: CropEdits = {
  rotation: 0,
  skew: 0,
  crop: { x: 0, y: 0, width: 1, height: 1 },
};

const smallestPart = 0.01;
/**
 * In degrees. The tangent grows without bound towards 90, so the slant has to stop well before
 * that.
 */
const greatestSkew = 60;
const toRadians = (degrees: number): number => (degrees / 180) * Math.PI;
const toDegrees = (radians: number): number => (radians / Math.PI) * 180;

/** Moving a crop there and back leaves a rounding error. */
export function isCropEdited({ crop, rotation, skew = 0 }: CropEdits): boolean {
  const values = [rotation, skew, crop.x, crop.y, crop.width - 1, crop.height - 1];
  return values.some((value) => Math.abs(value) > 1e-6);
}

/**
 * Slanting and turning happen around the centre, so crop.x and crop.y are the corner of the
 * rectangle before either. On an 80 by 40 image, the middle half turned by 90 has its centre at
 * (40, 20), u = (0, 40), v = (-20, 0) and its top left corner at (50, 0).
 */
export function cropGeometry({ crop, rotation, skew = 0 }: CropEdits, size: Size): CropGeometry {
  const [width, height] = [crop.width * size.width, crop.height * size.height];
  const center = { x: crop.x * size.width + width / 2, y: crop.y * size.height + height / 2 };
  const u = toImage({ x: width, y: 0 }, rotation, skew);
  const v = toImage({ x: 0, y: height }, rotation, skew);
  const point = (a: number, b: number): Point => ({
    x: center.x + a * u.x + b * v.x,
    y: center.y + a * u.y + b * v.y,
  });
  const corners = [point(-0.5, -0.5), point(0.5, -0.5), point(0.5, 0.5), point(-0.5, 0.5)] as const;
  return { center, u, v, corners, point };
}

/** A way along the crop's own axes, slanted and turned as the crop is. */
function toImage({ x, y }: Point, rotation: number, skew: number): Point {
  const [cos, sin] = [Math.cos(toRadians(rotation)), Math.sin(toRadians(rotation))];
  // The slant comes before the turn, so it runs along the crop's own top edge and leaves the
  // height measured across that edge unchanged.
  const slanted = x + Math.tan(toRadians(skew)) * y;
  return { x: cos * slanted - sin * y, y: sin * slanted + cos * y };
}

/** Shrinks and moves a crop until it lies inside the image. */
export function normalizeCropEdits(edits: CropEdits, size: Size): CropEdits {
  const { crop, skew: givenSkew = 0 } = edits;
  const values = [edits.rotation, givenSkew, size.width, size.height, ...Object.values(crop)];
  if (!values.every(Number.isFinite) || size.width <= 0 || size.height <= 0) {
    throw new Error("Invalid crop.");
  }
  // The remainder keeps the sign of its left side, hence the second round: -90 becomes 270, and
  // 360 becomes 0.
  const rotation = ((edits.rotation % 360) + 360) % 360;
  const skew = clamp(givenSkew, -greatestSkew, greatestSkew);
  const width = Math.max(smallestPart, crop.width);
  const height = Math.max(smallestPart, crop.height);
  const { center, u, v } = cropGeometry({ rotation, skew, crop: { ...crop, width, height } }, size);
  // The upright box around the parallelogram. A whole 80 by 40 image turned by 90 needs a box of
  // 40 by 80, so the scale becomes 0.5 and the crop ends as the middle half.
  const [boxWidth, boxHeight] = [Math.abs(u.x) + Math.abs(v.x), Math.abs(u.y) + Math.abs(v.y)];
  // One factor for both sides keeps the proportions, and the 1 keeps a crop that already fits from
  // growing. The centre can be clamped only after this, when half the box is no more than half the
  // image.
  const scale = Math.min(1, size.width / boxWidth, size.height / boxHeight);
  const [halfWidth, halfHeight] = [(boxWidth * scale) / 2, (boxHeight * scale) / 2];
  const x = clamp(center.x, halfWidth, size.width - halfWidth) / size.width;
  const y = clamp(center.y, halfHeight, size.height - halfHeight) / size.height;
  return {
    rotation,
    skew,
    crop: {
      x: x - (width * scale) / 2,
      y: y - (height * scale) / 2,
      width: width * scale,
      height: height * scale,
    },
  };
}

/** What a drag over that way makes of the edits that were there when it began. */
export function changeCrop(
  mode: CropMode,
  edits: CropEdits,
  movement: CropMovement,
  size: Size,
): CropEdits {
  // Normalizing comes last, so applyMovement may return a crop that is too small or reaches
  // outside, or an angle beyond a full turn.
  return normalizeCropEdits(applyMovement(mode, edits, movement, size), size);
}

function applyMovement(
  mode: CropMode,
  edits: CropEdits,
  { distance, from, to }: CropMovement,
  size: Size,
): CropEdits {
  const { crop, rotation, skew = 0 } = edits;
  const [cos, sin] = [Math.cos(toRadians(rotation)), Math.sin(toRadians(rotation))];
  const slope = Math.tan(toRadians(skew));
  // The distance turned back into the crop's own directions: at a rotation of 90, a pointer that
  // goes 10 down the image has gone 10 along the top edge.
  const along = cos * distance.x + sin * distance.y;
  const down = cos * distance.y - sin * distance.x;
  switch (mode) {
    case "move":
      return {
        ...edits,
        crop: {
          ...crop,
          x: crop.x + distance.x / size.width,
          y: crop.y + distance.y / size.height,
        },
      };
    // A new crop drops the old rotation and skew. The minimum and the absolute value let the drag
    // run in any direction.
    case "draw":
      return {
        ...defaultCropEdits,
        crop: {
          x: Math.min(from.x, to.x) / size.width,
          y: Math.min(from.y, to.y) / size.height,
          width: Math.abs(to.x - from.x) / size.width,
          height: Math.abs(to.y - from.y) / size.height,
        },
      };
    case "rotate": {
      const { center } = cropGeometry(edits, size);
      const angleOf = ({ x, y }: Point) => Math.atan2(y - center.y, x - center.x);
      // The difference may be a full turn off where atan2 jumps from 180 to -180; normalizing the
      // rotation takes that out again.
      return { ...edits, rotation: rotation + toDegrees(angleOf(to) - angleOf(from)) };
    }
    case "skew": {
      // The knob hangs half the crop's height below its centre.
      const tangent = slope + (2 * along) / (crop.height * size.height);
      return { ...edits, skew: toDegrees(Math.atan(tangent)) };
    }
    default: {
      const [oldWidth, oldHeight] = [crop.width * size.width, crop.height * size.height];
      // Going down a slanted side also goes sideways, and that share must not change the width.
      // With a slope of 1, a drag of 10 along and 10 down at the bottom right adds only height.
      const width = Math.max(smallestPart * size.width, oldWidth + mode.x * (along - slope * down));
      const height = Math.max(smallestPart * size.height, oldHeight + mode.y * down);
      // The side or corner across from the handle stays where it is.
      const shift = toImage(
        { x: (mode.x * (width - oldWidth)) / 2, y: (mode.y * (height - oldHeight)) / 2 },
        rotation,
        skew,
      );
      const { center } = cropGeometry(edits, size);
      return {
        ...edits,
        crop: {
          x: (center.x + shift.x - width / 2) / size.width,
          y: (center.y + shift.y - height / 2) / size.height,
          width: width / size.width,
          height: height / size.height,
        },
      };
    }
  }
}
