import type { Point } from "../../renderer/model/records/types.ts";
import type { PoincareExpression } from "../../renderer/plot/types.ts";
import type { PlotScope } from "../../renderer/plot/worker/types.ts";
import { PlotExpressionEvaluator } from "./formula/PlotExpressionEvaluator.ts";

/** The flow at a point of the plane; zero where a formula has no value. */
export type FlowField = (point: Point) => Point;

export interface FlowArrow {
  readonly point: Point;
  /** In radians, counter-clockwise from the x axis. */
  readonly angle: number;
}

export interface Trajectory {
  readonly forward: readonly Point[];
  readonly backward: readonly Point[];
  readonly arrows: readonly FlowArrow[];
}

type ArrowStyle = NonNullable<PoincareExpression["arrowStyle"]>;

export interface TrajectorySettings {
  readonly stepSize: number;
  readonly maxSteps: number;
  readonly arrowStyle: ArrowStyle;
}

/** Beyond this radius, squared, a point of the disc counts as its rim. */
const rimSquared = 0.999;
const farthestSquared = 1e10;
const stillness = 1e-10;
const mostSteps = 50_000;

// Ways on the disc, whose radius is 1.
const sameWay = 1e-4;
const longestWay = 0.05;
/** Points closer than this can't be told apart. */
const shortestWay = 0.002;
const smallestPart = 2 ** -12;
/** For halved steps. The preview under the pointer has to be quick. */
const spareTries = 10_000;

/** The whole plane seen as a disc, whose rim is at infinity, and how points flow in it. */
export const phasePlane = {
  createField(p: string, q: string, scope: PlotScope): FlowField {
    const dx = new PlotExpressionEvaluator("xy", p, scope);
    const dy = new PlotExpressionEvaluator("xy", q, scope);
    return ({ x, y }) => ({ x: dx.evaluate(x, y) || 0, y: dy.evaluate(x, y) || 0 });
  },

  readSettings: (expression: PoincareExpression): TrajectorySettings => ({
    stepSize: expression.stepSize ?? 0.01,
    maxSteps: Math.min(expression.maxSteps ?? 1000, mostSteps),
    arrowStyle: expression.arrowStyle ?? "mid",
  }),

  planeToDisc({ x, y }: Point): Point {
    const length = Math.hypot(1, x, y);
    return { x: x / length, y: y / length };
  },

  /** Nothing for a point at the rim or outside. */
  discToPlane({ x, y }: Point): Point | undefined {
    const squared = x * x + y * y;
    if (!(squared < rimSquared)) return undefined;
    const length = Math.sqrt(1 - squared);
    return { x: x / length, y: y / length };
  },

  /** Through a point of the disc, along the flow and against it. */
  computeTrajectory(start: Point, field: FlowField, settings: TrajectorySettings): Trajectory {
    const planeStart = phasePlane.discToPlane(start);
    if (!planeStart) return { forward: [], backward: [], arrows: [] };
    const { stepSize, maxSteps, arrowStyle } = settings;
    const forward = integrateTrajectory(planeStart, stepSize, maxSteps, field);
    const backward = integrateTrajectory(planeStart, -stepSize, maxSteps, field);
    return { forward, backward, arrows: trajectoryArrows(forward, arrowStyle) };
  },
};

const isStill = ({ x, y }: Point) => Math.abs(x) < stillness && Math.abs(y) < stillness;

/**
 * Steps in time are equally long. Where the flow is too fast for one it is halved, as often as two halves
 * would lead elsewhere or leave a corner in the drawing. An orbit that then still jumps ends: there the
 * flow has a pole, or is at infinity.
 */
function integrateTrajectory(
  start: Point,
  step: number,
  maxSteps: number,
  field: FlowField,
): readonly Point[] {
  const path = [phasePlane.planeToDisc(start)];
  const getWay = (from: Point, to: Point) => {
    const [a, b] = [phasePlane.planeToDisc(from), phasePlane.planeToDisc(to)];
    return Math.hypot(b.x - a.x, b.y - a.y);
  };
  let point = start;
  let drawn = start;
  let stepsLeft = maxSteps;
  let part = 1;
  for (let tries = maxSteps + spareTries; stepsLeft > 0 && tries > 0; tries--) {
    part = Math.min(part, stepsLeft);
    const whole = rk4Step(point, step * part, field);
    const next = rk4Step(rk4Step(point, (step * part) / 2, field), (step * part) / 2, field);
    if (!(getWay(whole, next) <= sameWay && getWay(point, next) <= longestWay)) {
      part /= 2;
      if (part < smallestPart) break;
      continue;
    }
    point = next;
    stepsLeft -= part;
    part = Math.min(1, part * 2);
    const isEnd = point.x ** 2 + point.y ** 2 > farthestSquared || isStill(field(point));
    if (isEnd || Number.isInteger(stepsLeft) || getWay(drawn, point) > shortestWay) {
      path.push(phasePlane.planeToDisc(point));
      drawn = point;
    }
    if (isEnd) break;
  }
  return path;
}

/** One step of the classical Runge-Kutta method. */
function rk4Step(point: Point, step: number, field: FlowField): Point {
  const after = ({ x, y }: Point, part: number) => ({
    x: point.x + x * part,
    y: point.y + y * part,
  });
  const k1 = field(point);
  const k2 = field(after(k1, step / 2));
  const k3 = field(after(k2, step / 2));
  const k4 = field(after(k3, step));
  const mean = { x: k1.x + 2 * (k2.x + k3.x) + k4.x, y: k1.y + 2 * (k2.y + k3.y) + k4.y };
  return after(mean, step / 6);
}

function trajectoryArrows(path: readonly Point[], style: ArrowStyle): readonly FlowArrow[] {
  const index = style === "end" ? path.length - 1 : Math.floor(path.length / 2);
  const [before, point] = [path[index - 1], path[index]];
  if (style === "none" || !before || !point || (style === "mid" && path.length < 3)) return [];
  return [{ point, angle: Math.atan2(point.y - before.y, point.x - before.x) }];
}
