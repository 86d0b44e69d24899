import type { Box, Point } from "../records/types.ts";
import { flipHorizontallyPoint, getCenterPoint } from "./pointGeometry.ts";

/** Takes points from one box to the same relative places in another, mirrored there if asked. */
export const pointScaling = {
  scalePoint: (point: Point, source: Box, target: Box, flip = false): Point =>
    scalerBetween(source, target, flip)(point),
};

function scalerBetween(source: Box, target: Box, flip: boolean): (point: Point) => Point {
  const scaleX = scaleAxis(source, target, "x");
  const scaleY = scaleAxis(source, target, "y");
  const middle = getCenterPoint(target).x;
  return (point) => {
    const scaled = { x: scaleX(point.x), y: scaleY(point.y) };
    return flip ? flipHorizontallyPoint(scaled, middle) : scaled;
  };
}

function scaleAxis({ p1, p2 }: Box, target: Box, axis: "x" | "y"): (value: number) => number {
  const length = p2[axis] - p1[axis];
  const start = target.p1[axis];
  // In a box without extent every place is its start.
  if (!length) return () => start;
  const factor = (target.p2[axis] - start) / length;
  return (value) => start + (value - p1[axis]) * factor;
}
