/*
 * Searches the plane around the origin for places where both parts of a flow vanish, and returns
 * them as points of the disc. `findStarts` gathers promising places from a grid and from both
 * axes, and Newton's method follows each to a root or gives up. Several starts often reach the
 * same root, so results close together in the disc are merged, keeping the one with the weakest
 * remaining flow.
 */
import type { Point } from "../../renderer/model/records/types.ts";
import { type FlowField, phasePlane } from "./phasePlane.ts";

/**
 * A square from -3 to 3, since 50 * 0.12 = 6. The axes are searched over the same span in steps
 * half as long.
 */
const searched = { from: -3, cells: 50, side: 0.12 };
const axisSteps = 100;
const axisStep = 0.06;
const nearZero = 1e-10;
/**
 * Measured in the disc, not in the plane.
 */
const samePlace = 0.03;

interface Equilibrium {
  readonly disc: Point;
  /**
   * How much flow is left at the root found; smaller is better.
   */
  readonly rest: number;
}

/** The points of the disc where the flow of the plane stands still. */
export function findFiniteEquilibria(field: FlowField): readonly Point[] {
  const found: Equilibrium[] = [];
  for (const start of findStarts(field)) {
    const root = newtonEquilibrium(start, field);
    if (!root) continue;
    const flow = field(root);
    const candidate = {
      disc: phasePlane.planeToDisc(root),
      rest: Math.abs(flow.x) + Math.abs(flow.y),
    };
    const known = found.findIndex(
      ({ disc }) => Math.hypot(disc.x - candidate.disc.x, disc.y - candidate.disc.y) < samePlace,
    );
    if (known < 0) found.push(candidate);
    else if (candidate.rest < (found[known] as Equilibrium).rest) found[known] = candidate;
  }
  return found.map(({ disc }) => disc);
}

/** Where a search is worth while: both parts of the flow change their sign or are weak nearby. */
function findStarts(field: FlowField): readonly Point[] {
  const { from, cells, side } = searched;
  const starts: Point[] = [];
  // One more than the cells each way, so that the last ones have corners too. Neighbouring cells
  // share these values.
  const flows = Array.from({ length: cells + 1 }, (_, column) =>
    Array.from({ length: cells + 1 }, (_, row) =>
      field({ x: from + column * side, y: from + row * side }),
    ),
  );
  const at = (column: number, row: number) => flows[column]?.[row] as Point;
  for (let column = 0; column < cells; column++) {
    for (let row = 0; row < cells; row++) {
      const corners = [
        at(column, row),
        at(column + 1, row),
        at(column, row + 1),
        at(column + 1, row + 1),
      ];
      const p = corners.map(({ x }) => x);
      const q = corners.map(({ y }) => y);
      const isWeak = [...p, ...q].every((value) => Math.abs(value) < 0.1);
      // Either part alone vanishes along whole curves; a rest needs both.
      if (isWeak || (changesSign(p) && changesSign(q))) {
        starts.push({ x: from + (column + 0.5) * side, y: from + (row + 0.5) * side });
      }
    }
  }
  for (let index = 0; index < axisSteps; index++) {
    const here = from + index * axisStep;
    const next = here + axisStep;
    const middle = here + axisStep / 2;
    // On the x axis the second part decides, on the y axis the first. Zero counts too: for y' =
    // y(x - 1) the second part is zero all along the x axis, so each step there gives a start.
    if (field({ x: here, y: 0 }).y * field({ x: next, y: 0 }).y <= 0)
      starts.push({ x: middle, y: 0 });
    if (field({ x: 0, y: here }).x * field({ x: 0, y: next }).x <= 0)
      starts.push({ x: 0, y: middle });
  }
  return [...starts, { x: 0, y: 0 }];
}

function changesSign(values: readonly number[]): boolean {
  // Nearly zero is a sign of its own: 0 beside 0.5 counts as a change, four zeros don't.
  const signs = new Set(values.map((value) => (Math.abs(value) < nearZero ? 0 : Math.sign(value))));
  return signs.size > 1;
}

function newtonEquilibrium(start: Point, field: FlowField): Point | undefined {
  const h = 1e-6;
  let { x, y } = start;
  for (let step = 0; step < 50; step++) {
    const flow = field({ x, y });
    if (Math.abs(flow.x) < nearZero && Math.abs(flow.y) < nearZero) return { x, y };
    // Differences to both sides give the slopes of the flow: `px` and `qx` along x, `py` and `qy`
    // along y.
    const [right, left] = [field({ x: x + h, y }), field({ x: x - h, y })];
    const [above, below] = [field({ x, y: y + h }), field({ x, y: y - h })];
    const [px, qx] = [(right.x - left.x) / (2 * h), (right.y - left.y) / (2 * h)];
    const [py, qy] = [(above.x - below.x) / (2 * h), (above.y - below.y) / (2 * h)];
    const determinant = px * qy - py * qx;
    // Without a determinant there is no step to solve for. Written as a negation so that NaN ends
    // the search as well.
    if (!(Math.abs(determinant) >= 1e-12)) return undefined;
    // Solves for the step at which the straightened flow is zero. For x' = x - 1, y' = y from the
    // origin it is (1, 0), which is cut to 0.5; the next step reaches x = 1.
    const dx = (py * flow.y - qy * flow.x) / determinant;
    const dy = (qx * flow.x - px * flow.y) / determinant;
    // A long step would leave the neighbourhood that the search began in.
    const part = Math.min(1, 0.5 / Math.hypot(dx, dy));
    x += dx * part;
    y += dy * part;
    if (!(Math.abs(x) <= 1e6 && Math.abs(y) <= 1e6)) return undefined;
  }
  // Not settled after 50 steps, so this start yields nothing.
  return undefined;
}
