import type { Point } from "../../renderer/model/records/types.ts";
import type { MathPlotSettings, PlotDomain, PlotRegion } from "../../renderer/plot/worker/types.ts";
import { spacedValues } from "./spacedValues.ts";

/** Where the curve is for one value of its variable. A coordinate that isn't finite is no place. */
export interface CurvePlace extends Point {
  /** Of a function in pieces: which piece that is. */
  readonly branch: number;
}

/** The part of the plane that is seen, and how large it is drawn. */
export interface CurveWindow {
  readonly x: PlotDomain;
  readonly y: PlotDomain;
  readonly scale: Point;
}

interface Sample extends CurvePlace {
  readonly t: number;
}

const maxSamples = 20_000;
/** How far, in pixels, the drawn line may be from the curve. */
const tolerance = 0.2;
/** What is longer than this and can't be divided further is looked at closely: it may be a jump. */
const suspiciousLength = 2;
/** Between two of the regular samples. A curve that needs more is a solid band on the screen. */
const maxDivisions = 16;
/** By then the ends are neighbouring numbers, except around zero. */
const maxHalvings = 50;
/** To search for an end costs about as much as so many divisions. */
const divisionsPerEnd = 4;

export const curveWindow = {
  of: ({ domain, domainToViewScale: scale }: MathPlotSettings): CurveWindow => ({
    x: domain.xDomain,
    y: domain.yDomain,
    scale,
  }),

  /** For curves that give x for y: their places have the two exchanged. */
  exchange: ({ x, y, scale }: CurveWindow): CurveWindow => ({
    x: y,
    y: x,
    scale: { x: scale.y, y: scale.x },
  }),
};

/**
 * Follows a curve and gives its pieces. Samples at even distances miss what happens between them:
 * they would join both sides of a pole or a step, stop short of where a root begins, and cut off
 * peaks. So wherever the line between two samples isn't the curve, it is divided, and the ends of
 * every piece are searched for.
 */
export class CurveTracer {
  private readonly curve: (t: number) => CurvePlace;
  private readonly window: CurveWindow;
  private readonly pieces: Point[][] = [];
  private piece: Point[] = [];
  private divisionsLeft = 0;

  constructor(curve: (t: number) => CurvePlace, window: CurveWindow) {
    this.curve = curve;
    this.window = window;
  }

  trace({ from, to }: PlotDomain, count: number): readonly PlotRegion[] {
    let last: Sample | undefined;
    for (const t of spacedValues(from, to, from === to ? 1 : Math.min(count, maxSamples))) {
      const sample = this.sample(t);
      const { piece } = this;
      const { length } = piece;
      this.divisionsLeft = maxDivisions;
      if (last) this.connect(last, sample);
      else if (hasPlace(sample)) this.append(sample);
      if (piece === this.piece) this.compact(length);
      last = sample;
    }
    this.endPiece();
    return this.pieces;
  }

  /** Of what lies within one pixel's width only the highest and the lowest place are seen. */
  private compact(start: number): void {
    const { piece } = this;
    const last = piece.at(-1);
    if (!last || piece.length - start < 5) return;
    if (Math.abs(last.x - (piece[start] as Point).x) * this.window.scale.x > 1) return;
    const added = piece.splice(start);
    const lowest = added.reduce((low, point) => (point.y < low.y ? point : low));
    const highest = added.reduce((high, point) => (point.y > high.y ? point : high));
    piece.push(...added.filter((point) => [lowest, highest, last].includes(point)));
  }

  private sample(t: number): Sample {
    const { x, y, branch } = this.curve(t);
    return { t, x, y, branch };
  }

  private append({ x, y }: Sample): void {
    this.piece.push({ x, y });
  }

  private endPiece(): void {
    if (this.piece.length > 0) this.pieces.push(this.piece);
    this.piece = [];
  }

  /** Goes on from one place of the curve, which is in the piece already, to a later one. */
  private connect(from: Sample, to: Sample): void {
    if (!isSamePiece(from, to)) this.passEnd(from, to);
    else if (!hasPlace(to)) return;
    else if (this.isUnseen(from, to)) this.append(to);
    else if (this.divisionsLeft > 0) this.divide(from, to);
    else if (this.measure(from, to) > suspiciousLength) this.passJump(from, to);
    else this.append(to);
  }

  private divide(from: Sample, to: Sample): void {
    // Not in the middle: there a pole or a step often lies on the line between its sides.
    const between = this.sample(from.t + (to.t - from.t) * 0.45);
    if (isSamePiece(from, between) && this.isOnLine(from, between, to)) {
      this.append(to);
      return;
    }
    this.divisionsLeft--;
    this.connect(from, between);
    this.connect(between, to);
  }

  /** The curve ends, begins, or goes on in another piece between the two. */
  private passEnd(from: Sample, to: Sample): void {
    let before = from;
    let after = to;
    if (this.divisionsLeft > 0) {
      this.divisionsLeft -= divisionsPerEnd;
      for (const middle of this.halve(() => [before, after])) {
        if (isSamePiece(from, middle)) before = middle;
        else after = middle;
      }
    }
    if (before !== from) this.connect(from, before);
    this.endPiece();
    if (hasPlace(after)) this.append(after);
    if (after !== to) this.connect(after, to);
  }

  /** A steep curve gets shorter with the interval; a step doesn't, nor does a pole. */
  private passJump(from: Sample, to: Sample): void {
    const length = this.measure(from, to);
    let before = from;
    let after = to;
    for (const middle of this.halve(() => [before, after])) {
      if (!isSamePiece(from, middle)) {
        if (before !== from) this.append(before);
        this.passEnd(before, middle);
        this.connect(middle, to);
        return;
      }
      if (this.measure(before, middle) > this.measure(middle, after)) after = middle;
      else before = middle;
      if (this.measure(before, after) < length / 10 || this.isUnseen(before, after)) {
        this.append(to);
        return;
      }
    }
    if (before !== from) this.append(before);
    this.endPiece();
    this.append(after);
    if (after !== to) this.append(to);
  }

  /** The middle of an interval that its reader makes smaller each time. */
  private *halve(getEnds: () => readonly [Sample, Sample]): Generator<Sample> {
    for (let step = 0; step < maxHalvings; step++) {
      const [{ t: from }, { t: to }] = getEnds();
      const t = (from + to) / 2;
      if (t === from || t === to) return;
      yield this.sample(t);
    }
  }

  /** In pixels. */
  private measure(a: Point, b: Point): number {
    const { scale } = this.window;
    return Math.max(Math.abs(b.x - a.x) * scale.x, Math.abs(b.y - a.y) * scale.y);
  }

  private isOnLine(from: Sample, between: Sample, to: Sample): boolean {
    const part = (between.t - from.t) / (to.t - from.t);
    const onLine = { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part };
    return this.measure(between, onLine) < tolerance;
  }

  /** Both beyond the same edge. */
  private isUnseen(a: Point, b: Point): boolean {
    const { x, y } = this.window;
    return (
      (a.y > y.to && b.y > y.to) ||
      (a.y < y.from && b.y < y.from) ||
      (a.x > x.to && b.x > x.to) ||
      (a.x < x.from && b.x < x.from)
    );
  }
}

const hasPlace = ({ x, y }: Point): boolean => Number.isFinite(x) && Number.isFinite(y);

const isSamePiece = (a: Sample, b: Sample): boolean =>
  hasPlace(a) ? hasPlace(b) && a.branch === b.branch : !hasPlace(b);
