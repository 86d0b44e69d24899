import { geometry } from "../model/geometry/geometry.ts";
import type { Box } from "../model/records/types.ts";

/** The measures of a shape's box that outlines are written in, before it is skewed and turned. */
export interface BoxFrame {
  readonly x0: number;
  readonly y0: number;
  readonly x1: number;
  readonly y1: number;
  /** The centre. */
  readonly cx: number;
  readonly cy: number;
  readonly w: number;
  readonly h: number;
  /** The shorter side. */
  readonly short: number;
}

export function toBoxFrame(box: Box): BoxFrame {
  const { p1, p2 } = box;
  const { x: cx, y: cy } = geometry.getCenterPoint(box);
  const [w, h] = [p2.x - p1.x, p2.y - p1.y];
  return { x0: p1.x, y0: p1.y, x1: p2.x, y1: p2.y, cx, cy, w, h, short: Math.min(w, h) };
}
