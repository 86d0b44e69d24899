import { samplingBudget } from "../../../workers/plot/formula/samplingBudget.ts";
import {
  type FlowField,
  phasePlane,
  type Trajectory,
  type TrajectorySettings,
} from "../../../workers/plot/phasePlane.ts";
import { logService } from "../../model/environment/logService.ts";
import type { Point } from "../../model/records/types.ts";
import type { PlotScope } from "../worker/types.ts";

const gridStep = 0.01;
const maxEntries = 500;
/** The pointer waits for an orbit, so that one that takes longer has no preview. */
const millisecondsPerOrbit = 150;
/** At the rim an orbit would begin almost at infinity. */
const rimSquared = 0.98;

const emptyOrbit: Trajectory = { forward: [], backward: [], arrows: [] };

/**
 * Computes the orbits under the pointer, here in the page, since an answer of the worker would lag
 * behind it. Places of one small cell share their orbit.
 */
export class OrbitPreviewEngine {
  private field: FlowField | undefined;
  private compiled = "";
  /** Begins with the orbit that was used the longest time ago. */
  private readonly orbits = new Map<string, Trajectory>();

  compile(p: string, q: string, scope: PlotScope): void {
    const formulas = JSON.stringify([p, q, scope]);
    if (formulas === this.compiled) return;
    this.compiled = formulas;
    this.orbits.clear();
    this.field = undefined;
    this.run(() => {
      this.field = phasePlane.createField(p, q, scope);
    });
  }

  computeOrbit(place: Point, settings: TrajectorySettings): Trajectory {
    const { field } = this;
    if (!field || place.x ** 2 + place.y ** 2 >= rimSquared) return emptyOrbit;
    const key = [toCell(place.x), toCell(place.y), ...Object.values(settings)].join("|");
    const orbit =
      this.orbits.get(key) ??
      this.run(() => phasePlane.computeTrajectory(place, field, settings)) ??
      emptyOrbit;
    this.orbits.delete(key);
    this.orbits.set(key, orbit);
    const [oldest] = this.orbits.keys();
    if (this.orbits.size > maxEntries && oldest !== undefined) this.orbits.delete(oldest);
    return orbit;
  }

  /** After a failure there are no orbits until the formulas change. */
  private run<Result>(compute: () => Result): Result | undefined {
    samplingBudget.start(millisecondsPerOrbit);
    try {
      return compute();
    } catch (error) {
      this.field = undefined;
      logService.warn("Failed to compile Poincaré disc expressions:");
      logService.warn(error);
      return undefined;
    }
  }
}

const toCell = (coordinate: number): number => Math.round(coordinate / gridStep);
