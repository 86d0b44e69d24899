import type { Box, Point } from "../../model/records/types.ts";

// How the box of a label lies to lines and to other labels.

export interface LabelBox extends Point {
  readonly width: number;
  readonly height: number;
}

export const growBox = ({ height, width, x, y }: LabelBox, by: number): LabelBox => ({
  x: x - by,
  y: y - by,
  width: width + 2 * by,
  height: height + 2 * by,
});

export const moveBox = (box: LabelBox, by: Point): LabelBox => ({
  ...box,
  x: box.x + by.x,
  y: box.y + by.y,
});

const getBoxCenter = ({ height, width, x, y }: LabelBox): Point => ({
  x: x + width / 2,
  y: y + height / 2,
});

/** In square pixels. */
export function getOverlap(a: LabelBox, b: LabelBox): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y);
  return Math.max(0, width) * Math.max(0, height);
}

/** Whether any of it lies in the box; touching counts. */
export function segmentMeetsBox({ p1, p2 }: Box, box: LabelBox): boolean {
  const range = { from: 0, to: 1 };
  const clip = (start: number, change: number, least: number, most: number): void => {
    if (Math.abs(change) < 1e-9) {
      if (start < least || start > most) range.to = -1;
      return;
    }
    const [a, b] = [(least - start) / change, (most - start) / change];
    range.from = Math.max(range.from, Math.min(a, b));
    range.to = Math.min(range.to, Math.max(a, b));
  };
  clip(p1.x, p2.x - p1.x, box.x, box.x + box.width);
  clip(p1.y, p2.y - p1.y, box.y, box.y + box.height);
  return range.from <= range.to;
}

/** Where the ray from the middle of the box to a point leaves it; nothing when the point is inside. */
export function getExitPoint(box: LabelBox, point: Point): Point | undefined {
  const center = getBoxCenter(box);
  const [dx, dy] = [point.x - center.x, point.y - center.y];
  const times = Math.max(Math.abs(dx) / (box.width / 2), Math.abs(dy) / (box.height / 2));
  return times > 1 ? { x: center.x + dx / times, y: center.y + dy / times } : undefined;
}

/** On the first one; nothing for parallel segments. */
export function getSegmentCrossing(first: Box, second: Box): Point | undefined {
  const [ax, ay] = [first.p2.x - first.p1.x, first.p2.y - first.p1.y];
  const [bx, by] = [second.p2.x - second.p1.x, second.p2.y - second.p1.y];
  const cross = ax * by - ay * bx;
  if (Math.abs(cross) < 1e-8) return undefined;
  const [dx, dy] = [second.p1.x - first.p1.x, second.p1.y - first.p1.y];
  const t = (dx * by - dy * bx) / cross;
  const u = (dx * ay - dy * ax) / cross;
  const isOnBoth = t >= 0 && t <= 1 && u >= 0 && u <= 1;
  return isOnBoth ? { x: first.p1.x + t * ax, y: first.p1.y + t * ay } : undefined;
}
