import type { Point } from "../model/records/types.ts";
import type { PlotDomain } from "./worker/types.ts";

/** Where the axes of a plot lie in the drawing, and what range of the plane each of them shows. */
export const axisTickGeometry = {
  /** The left end of the x axis. */
  getXStart: (topLeft: Point, height: number, centerDelta: Point): Point => ({
    x: topLeft.x,
    y: topLeft.y + height + centerDelta.y,
  }),

  /** The top end of the y axis. */
  getYTickStart: (topLeft: Point, centerDelta: Point): Point => ({
    x: topLeft.x + centerDelta.x,
    y: topLeft.y,
  }),

  getXMinMax: (centerDelta: Point, scale: number, width: number): PlotDomain => ({
    from: -centerDelta.x / scale,
    to: (width - centerDelta.x) / scale,
  }),

  getYMinMax: (centerDelta: Point, scale: number, height: number): PlotDomain => ({
    from: centerDelta.y / scale,
    to: (height + centerDelta.y) / scale,
  }),
};
