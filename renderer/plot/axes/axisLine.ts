import type { Point } from "../../model/records/types.ts";
import { axisTickGeometry } from "../axisTickGeometry.ts";
import type { AxisInfo, PlotInfo } from "../plotInfo.ts";
import type { MathPlotSettings, PlotDomain } from "../worker/types.ts";
import { type AxisTick, axisTickStepper } from "./axisTickStepper.ts";

/**
 * One axis in the drawing. Both are drawn by the same code: it speaks of places along the axis and
 * of distances across it, which grow to the right and downwards.
 */
export interface AxisLine {
  readonly isX: boolean;
  readonly info: AxisInfo;
  /** Its left or its top end. */
  readonly start: Point;
  readonly length: number;
  readonly range: PlotDomain;
  readonly ticks: readonly AxisTick[];
  readonly step: number;
  /** Upright lines are sharp on whole pixels; askew ones would have steps. */
  readonly shapeRendering: "crispEdges" | "auto";
}

/** The axes through the origin. */
export function createAxisLines(
  { xAxis, yAxis }: PlotInfo,
  { domainToViewScale: scale, view }: MathPlotSettings,
  isTurned = false,
): { readonly x: AxisLine; readonly y: AxisLine } {
  const { centerDelta, p1, viewHeight, viewWidth } = view;
  const x = axisTickGeometry.getXMinMax(centerDelta, scale.x, viewWidth);
  const y = axisTickGeometry.getYMinMax(centerDelta, scale.y, viewHeight);
  const shapeRendering = isTurned ? "auto" : "crispEdges";
  return {
    x: {
      isX: true,
      shapeRendering,
      info: xAxis,
      start: axisTickGeometry.getXStart(p1, viewHeight, centerDelta),
      length: viewWidth,
      range: x,
      ...getTicks(xAxis, x),
    },
    y: {
      isX: false,
      shapeRendering,
      info: yAxis,
      start: axisTickGeometry.getYTickStart(p1, centerDelta),
      length: viewHeight,
      range: y,
      ...getTicks(yAxis, y),
    },
  };
}

const getTicks = ({ majorStepsResolved, unitType }: AxisInfo, range: PlotDomain) =>
  axisTickStepper.run({ majorSteps: majorStepsResolved, range, unitType });

/** Where a value stands along the axis. */
export function getPlace({ isX, length, range, start }: AxisLine, value: number): number {
  const way = ((value - range.from) / (range.to - range.from)) * length;
  return isX ? start.x + way : start.y + length - way;
}

export const toPoint = ({ isX, start }: AxisLine, place: number, across: number): Point =>
  isX ? { x: place, y: start.y + across } : { x: start.x + across, y: place };

/** Between the major ticks and beyond them to both ends of the axis. */
export function getMinorPlaces(axis: AxisLine, from: number, to: number): readonly number[] {
  const [first] = axis.ticks;
  if (!first) return [];
  const parts = axis.info.minorStep + 1;
  const step = axis.step / parts;
  const lowest = Math.ceil((from - first.value) / step);
  const highest = Math.floor((to - first.value) / step);
  return Array.from({ length: Math.max(0, highest - lowest + 1) }, (_, index) => lowest + index)
    .filter((index) => index % parts !== 0)
    .map((index) => getPlace(axis, first.value + index * step));
}
