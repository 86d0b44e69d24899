import { shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import type { Point, ShapeRect } from "../model/records/types.ts";
import type { ParameterHandle, SlidingHandle } from "./shapeRow.ts";

type Parameters = { readonly [key: string]: unknown };

/** In the box before it is skewed and turned. */
export function placeHandle(handle: ParameterHandle, parameters: Parameters): Point {
  if ("at" in handle) return handle.at;
  const { from, parameter, shown = Number(parameters[parameter]), to, unit = 1 } = handle;
  const value = limit(shown / unit, handle);
  return { x: from[0] + (to[0] - from[0]) * value, y: from[1] + (to[1] - from[1]) * value };
}

/** The parameters that a drag to a point of the diagram changes. */
export function moveParameterHandle(
  handle: ParameterHandle,
  rect: ShapeRect,
  pointer: Point,
): Parameters {
  if ("at" in handle) return handle.drag(shapeTransforms.reversePoint(rect, pointer));
  const { from, parameter, to, unit = 1 } = handle;
  // On a skewed shape a handle keeps to its edge, however far beside that the pointer is.
  const isLevel = from[1] === to[1];
  const point = isLevel
    ? shapeTransforms.reversePointFixedY(rect, from[1], pointer)
    : shapeTransforms.reversePoint(rect, pointer);
  const [way, length] = isLevel
    ? [point.x - from[0], to[0] - from[0]]
    : [point.y - from[1], to[1] - from[1]];
  return length ? { [parameter]: limit(way / length, handle) * unit } : {};
}

const limit = (value: number, { max = 1 }: SlidingHandle): number =>
  Math.max(0, Math.min(value, max));
