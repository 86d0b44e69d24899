import type { CubicBezierData, PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";

interface WalkedSegment {
  readonly segment: PathSegment;
  readonly length: number;
  readonly lengthSoFar: number;
  /** Of a curve: how long it is up to each of its steps. */
  readonly steps?: readonly number[] | undefined;
}

// Finding the place of one length exactly takes a search over the whole curve, and a wave asks for
// hundreds. Between the ends of so many chords the error is far below a pixel.
const stepCount = 200;

/** Finds points along a chain of segments by their distance from its start. */
export class PathWalker {
  readonly totalLength: number;
  private readonly segments: readonly WalkedSegment[];
  // Callers mostly ask for growing distances, so the search goes on where the last one ended.
  private lastIndex = 0;

  constructor(segments: readonly PathSegment[]) {
    let lengthSoFar = 0;
    this.segments = segments.map((segment) => {
      const steps = geometry.isCubicBezierData(segment) ? measureSteps(segment) : undefined;
      const length = steps?.at(-1) ?? geometry.pathLength(segment);
      const walked = { segment, length, lengthSoFar, steps };
      lengthSoFar += length;
      return walked;
    });
    this.totalLength = lengthSoFar;
  }

  /** Moved sideways by the offset: to the left for a positive one. */
  getPoint(distance: number, offset = 0): Point {
    const { segment, lengthSoFar, steps } = this.findSegment(distance);
    const within = distance - lengthSoFar;
    if (steps && geometry.isCubicBezierData(segment)) {
      return geometry.pointAtRatioCubic(segment, findRatio(steps, within), offset);
    }
    const { p1, p2 } = segment;
    return geometry.getMiddlePointLine(
      p1,
      p2,
      within / (geometry.distance2Points(p1, p2) || 1),
      offset,
    );
  }

  private findSegment(distance: number): WalkedSegment {
    if (distance < (this.segments[this.lastIndex]?.lengthSoFar ?? 0)) this.lastIndex = 0;
    while (this.lastIndex < this.segments.length - 1) {
      const { length, lengthSoFar } = this.segments[this.lastIndex] as WalkedSegment;
      if (distance <= lengthSoFar + length) break;
      this.lastIndex++;
    }
    return this.segments[this.lastIndex] ?? nowhere;
  }
}

function measureSteps(cubic: CubicBezierData): readonly number[] {
  let length = 0;
  let point = cubic.p1;
  const steps = [0];
  for (let step = 1; step <= stepCount; step++) {
    const next = geometry.pointAtRatioCubic(cubic, step / stepCount);
    length += geometry.distance2Points(point, next);
    point = next;
    steps.push(length);
  }
  return steps;
}

function findRatio(steps: readonly number[], length: number): number {
  const after = steps.findIndex((end) => end >= length);
  if (after <= 0) return after < 0 ? 1 : 0;
  const [start, end] = [steps[after - 1] as number, steps[after] as number];
  return (after - 1 + (length - start) / (end - start)) / stepCount;
}

const origin = { x: 0, y: 0 };
const nowhere: WalkedSegment = {
  segment: { p1: origin, p2: origin },
  length: 0,
  lengthSoFar: 0,
};
