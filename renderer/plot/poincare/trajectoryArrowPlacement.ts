import type { Point } from "../../model/records/types.ts";
import type { TrajectoryArrowStyle } from "../types.ts";
import type { PlotRegion } from "../worker/types.ts";

export interface FlowArrow {
  readonly point: Point;
  /** In radians, counter-clockwise. */
  readonly angle: number;
}

/**
 * Where the arrow of a trajectory stands. The path backwards in time runs against the flow, but the
 * arrow always shows the flow.
 */
export function trajectoryArrowPlacement(
  forward: PlotRegion,
  backward: PlotRegion,
  style: TrajectoryArrowStyle,
): FlowArrow | undefined {
  if (style === "none") return undefined;
  if (style === "end") {
    const start = forward[0] ?? backward[0];
    return start && { point: start, angle: getStartAngle(start, forward[1], backward[1]) };
  }
  const isForward = forward.length > 1;
  const path = isForward ? forward : backward;
  const middle = Math.floor(path.length / 2);
  const [before, point] = [path[middle - 1], path[middle]];
  if (!before || !point) return undefined;
  return { point, angle: isForward ? getAngle(before, point) : getAngle(point, before) };
}

function getStartAngle(start: Point, next: Point | undefined, previous: Point | undefined): number {
  if (next) return getAngle(start, next);
  return previous ? getAngle(previous, start) : 0;
}

const getAngle = (from: Point, to: Point) => Math.atan2(to.y - from.y, to.x - from.x);
