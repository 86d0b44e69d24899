import type { PathSegment } from "../model/genericLines.ts";
import { geometry } from "../model/geometry.ts";
import type { Point } from "../model/types.ts";

interface WalkedSegment {
  readonly segment: PathSegment;
  readonly length: number;
  readonly lengthSoFar: number;
}

/** Finds points along a chain of segments by their distance from its start. */
export class PathWalker {
  readonly totalLength: number;
  private readonly segments: readonly WalkedSegment[];
  // Callers mostly ask for growing distances, so the search goes on where the last one ended.
  private lastIndex = 0;

  constructor(segments: readonly PathSegment[]) {
    let lengthSoFar = 0;
    this.segments = segments.map((segment) => {
      const length = geometry.pathLength(segment);
      const walked = { segment, length, lengthSoFar };
      lengthSoFar += length;
      return walked;
    });
    this.totalLength = lengthSoFar;
  }

  /** Moved sideways by the offset: to the left for a positive one. */
  getPoint(distance: number, offset = 0): Point {
    const { segment, lengthSoFar } = this.findSegment(distance);
    const within = distance - lengthSoFar;
    if (geometry.isCubicBezierData(segment)) {
      return geometry.pointAtDistanceCubic(segment, within, offset);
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

const origin = { x: 0, y: 0 };
const nowhere: WalkedSegment = {
  segment: { p1: origin, p2: origin },
  length: 0,
  lengthSoFar: 0,
};
