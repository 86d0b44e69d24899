import type { Point } from "../../model/records/types.ts";

export interface PlotPosition {
  /** Pixels per unit of each axis. */
  readonly scale: Point;
  /** The origin, from the left edge and from the bottom edge downwards. */
  readonly delta: Point;
}

/** A wheel may report a long way for one notch. */
const longestStep = 40;
const [smallestScale, largestScale] = [0.1, 500];

/** Grows or shrinks a plot around a point of its box, which stays where it is. */
export function zoomPlot(
  { delta, scale }: PlotPosition,
  step: number,
  height: number,
  fixed: Point,
): PlotPosition {
  const wanted = Math.exp(Math.min(Math.max(step, -longestStep), longestStep) * 0.006);
  // Both axes stop together, so that a circle stays one.
  const factor = Math.min(
    Math.max(wanted, smallestScale / Math.min(scale.x, scale.y)),
    largestScale / Math.max(scale.x, scale.y),
  );
  return {
    scale: { x: round(scale.x * factor), y: round(scale.y * factor) },
    delta: {
      x: round(fixed.x + (delta.x - fixed.x) * factor),
      y: round(fixed.y + (height + delta.y - fixed.y) * factor - height),
    },
  };
}

const round = (value: number) => Math.round(value * 1e6) / 1e6;
