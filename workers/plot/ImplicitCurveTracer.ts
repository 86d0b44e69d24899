import type { Point } from "../../renderer/model/records/types.ts";
import type { PlotDomain, PlotRegion } from "../../renderer/plot/worker/types.ts";
import { findRoot } from "./findRoot.ts";
import { spacedValues } from "./spacedValues.ts";

type PlaneFunction = (x: number, y: number) => number;

const none = -1;

/**
 * Finds where a function of the plane is zero, by marching squares: every cell of a grid whose corners
 * differ in sign has a stretch of the curve between two of its edges. A closed line ends where it
 * began.
 */
export class ImplicitCurveTracer {
  private readonly compute: PlaneFunction;
  private readonly xs: readonly number[];
  private readonly ys: readonly number[];
  private readonly values: Float64Array;
  /** The place of the curve on an edge, by the edge's number; null where it has none after all. */
  private readonly crossings = new Map<number, Point | null>();
  /** Which edges an edge is joined to, two for each. */
  private readonly links: Int32Array;

  constructor(compute: PlaneFunction, x: PlotDomain, y: PlotDomain, columns: number, rows: number) {
    this.compute = compute;
    this.xs = spacedValues(x.from, x.to, columns + 1);
    this.ys = spacedValues(y.from, y.to, rows + 1);
    this.values = new Float64Array(this.xs.length * this.ys.length);
    this.links = new Int32Array(this.values.length * 4).fill(none);
  }

  trace(): readonly PlotRegion[] {
    const { xs, ys, values } = this;
    let index = 0;
    for (const y of ys) for (const x of xs) values[index++] = this.compute(x, y);
    for (let row = 0; row + 1 < ys.length; row++) {
      for (let column = 0; column + 1 < xs.length; column++) this.readCell(column, row);
    }
    return this.collectLines();
  }

  /** Corners and edges are taken in turn, from the lower left corner and the lower edge on. */
  private readCell(column: number, row: number): void {
    const { values } = this;
    const width = this.xs.length;
    const first = row * width + column;
    const a = (values[first] as number) > 0;
    const b = (values[first + 1] as number) > 0;
    const c = (values[first + width + 1] as number) > 0;
    const d = (values[first + width] as number) > 0;
    if (a === b && b === c && c === d) return;
    // Where the function has no value, no line is known to run.
    const corners = [first, first + 1, first + width, first + width + 1];
    if (corners.some((corner) => !Number.isFinite(values[corner]))) return;
    const lower = first * 2;
    const right = lower + 3;
    const upper = (first + width) * 2;
    const left = lower + 1;
    if (a === c && b === d) {
      // Two lines pass. They go around the corners whose sign isn't that of the middle.
      const x = ((this.xs[column] as number) + (this.xs[column + 1] as number)) / 2;
      const y = ((this.ys[row] as number) + (this.ys[row + 1] as number)) / 2;
      const isFirstInside = this.compute(x, y) > 0 === a;
      this.join(lower, isFirstInside ? right : left);
      this.join(upper, isFirstInside ? left : right);
      return;
    }
    const crossed = [a !== b && lower, b !== c && right, c !== d && upper, d !== a && left];
    const [from, to] = crossed.filter((edge) => edge !== false);
    this.join(from as number, to as number);
  }

  private join(edge: number, other: number): void {
    if (!this.getCrossing(edge) || !this.getCrossing(other)) return;
    this.link(edge, other);
    this.link(other, edge);
  }

  private link(edge: number, other: number): void {
    const { links } = this;
    links[links[edge * 2] === none ? edge * 2 : edge * 2 + 1] = other;
  }

  private getCrossing(edge: number): Point | null {
    let crossing = this.crossings.get(edge);
    if (crossing === undefined) {
      crossing = this.findCrossing(edge);
      this.crossings.set(edge, crossing);
    }
    return crossing;
  }

  /** Even edges run to the right of a corner, odd ones upwards. */
  private findCrossing(edge: number): Point | null {
    const width = this.xs.length;
    const corner = edge >> 1;
    const isUpwards = edge % 2 === 1;
    const x = this.xs[corner % width] as number;
    const y = this.ys[Math.floor(corner / width)] as number;
    const from = this.values[corner] as number;
    const to = this.values[corner + (isUpwards ? width : 1)] as number;
    if (isUpwards) {
      const end = this.ys[Math.floor(corner / width) + 1] as number;
      const root = findRoot((at) => this.compute(x, at), y, end, from, to);
      return root === undefined ? null : { x, y: root };
    }
    const end = this.xs[(corner % width) + 1] as number;
    const root = findRoot((at) => this.compute(at, y), x, end, from, to);
    return root === undefined ? null : { x: root, y };
  }

  private collectLines(): readonly PlotRegion[] {
    const lines: Point[][] = [];
    const edges = [...this.crossings.keys()];
    const isEnd = (edge: number) => this.links[edge * 2 + 1] === none;
    // What is left when the open lines are taken are rings, and any edge can be their start.
    for (const edge of [...edges.filter(isEnd), ...edges]) {
      const line = this.takeLine(edge);
      if (line.length > 1) lines.push(line);
    }
    return lines;
  }

  private takeLine(start: number): Point[] {
    const line: Point[] = [];
    let edge = start;
    while (edge !== none) {
      line.push(this.crossings.get(edge) as Point);
      edge = this.takeLink(edge);
    }
    return line;
  }

  /** Goes on to the next edge and forgets the way there and back. */
  private takeLink(edge: number): number {
    const { links } = this;
    const slot = links[edge * 2] === none ? edge * 2 + 1 : edge * 2;
    const next = links[slot] as number;
    links[slot] = none;
    if (next !== none) links[links[next * 2] === edge ? next * 2 : next * 2 + 1] = none;
    return next;
  }
}
