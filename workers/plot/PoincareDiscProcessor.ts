import type { Point } from "../../renderer/model/records/types.ts";
import type { PoincareExpression } from "../../renderer/plot/types.ts";
import type { PlotRegion, PlotScope } from "../../renderer/plot/worker/types.ts";
import { findBoundaryEquilibria, getTurning } from "./boundaryEquilibria.ts";
import { findFiniteEquilibria } from "./finiteEquilibria.ts";
import { type FlowArrow, type FlowField, phasePlane } from "./phasePlane.ts";

const discRadius = 0.98;
const farRadius = 1e7;

/**
 * The phase portrait of x' = P, y' = Q in the disc that stands for the whole plane. Its regions are:
 * - the rim,
 * - for each trajectory its path forwards, its path backwards, its start and its arrows,
 * - if any equilibria are shown, those in the plane and those at infinity,
 * - the arrows of the flow along the rim.
 * An arrow is two points: its place, and its direction as the `x` of the second.
 */
export const PoincareDiscProcessor = {
  runSingle(
    p: string,
    q: string,
    scope: PlotScope,
    expression: PoincareExpression,
  ): readonly PlotRegion[] {
    const { showEquilibria = false, showBoundaryEquilibria = true, trajectories = [] } = expression;
    const field = phasePlane.createField(p, q, scope);
    const settings = phasePlane.readSettings(expression);
    const boundary = findBoundaryEquilibria(field, farRadius);
    return [
      Array.from({ length: 65 }, (_, index) => onCircle((index * Math.PI) / 32, discRadius)),
      ...trajectories.flatMap(({ x0, y0 }) => {
        const start = { x: x0, y: y0 };
        const { forward, backward, arrows } = phasePlane.computeTrajectory(start, field, settings);
        return [forward, backward, [start], toRegion(arrows)];
      }),
      ...(showEquilibria || showBoundaryEquilibria
        ? [
            showEquilibria ? findFiniteEquilibria(field) : [],
            boundary.map((angle) => onCircle(angle)),
          ]
        : []),
      toRegion(boundaryFlowArrows(field, boundary)),
    ];
  },
};

const onCircle = (angle: number, radius = 1): Point => ({
  x: radius * Math.cos(angle),
  y: radius * Math.sin(angle),
});

const toRegion = (arrows: readonly FlowArrow[]): PlotRegion =>
  arrows.flatMap(({ point, angle }) => [point, { x: angle, y: 0 }]);

/** One in the middle between neighbouring equilibria, since the flow can turn only there. */
function boundaryFlowArrows(field: FlowField, equilibria: readonly number[]): readonly FlowArrow[] {
  const angles = equilibria.map((angle) => Math.atan2(Math.sin(angle), Math.cos(angle)));
  angles.sort((a, b) => a - b);
  const [first = 0] = angles;
  const places =
    angles.length === 0
      ? [0]
      : angles.map((angle, index) => (angle + (angles[index + 1] ?? first + 2 * Math.PI)) / 2);
  return places.flatMap((place) => {
    const turning = getTurning(field, place, farRadius);
    if (!(Math.abs(turning) >= 1e-15)) return [];
    return [{ point: onCircle(place), angle: place + (Math.sign(turning) * Math.PI) / 2 }];
  });
}
