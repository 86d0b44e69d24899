import type {
  CubicBezierData,
  LineData,
  PathSegment,
  QuadraticBezierData,
} from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { PathWalker } from "../paths/PathWalker.ts";

export interface WaveOptions {
  /** How long the line stays straight at its ends. */
  readonly leadIn?: number | undefined;
  readonly leadOut?: number | undefined;
  /** The height of the first half wave, which goes to the left for a positive one. */
  readonly amplitude?: number | undefined;
  /** Moves the whole wave sideways. */
  readonly offset?: number | undefined;
}

export const waveStep = 5;
const waveAmplitude = 2.5;
// A whole number of steps may come out a hair short.
const roundingError = 1e-6;

/** Waves and ruler marks along a line. */
export const shaftPatterns = {
  /** Half waves from point to point, and what is left of the way as a straight piece. */
  getWaveLines: (start: Point, end: Point, options: WaveOptions = {}): readonly PathSegment[] =>
    drawWave(new PathWalker([{ p1: start, p2: end }]), options),

  getWaveLineCubics: (
    cubics: readonly CubicBezierData[],
    options: WaveOptions = {},
  ): readonly PathSegment[] => drawWave(new PathWalker(cubics), options),

  /** Marks across the line; their spacing goes on over its vertices. */
  getRulerMarks(
    segments: readonly PathSegment[],
    spacing: number,
    length: number,
  ): readonly LineData[] {
    const walker = new PathWalker(segments);
    // Closer marks would not be told apart, and no spacing at all would never come to an end.
    const step = Math.max(spacing, 1);
    const marks: LineData[] = [];
    for (let distance = step; distance < walker.totalLength - roundingError; distance += step) {
      marks.push({
        p1: walker.getPoint(distance, length / 2),
        p2: walker.getPoint(distance, -length / 2),
      });
    }
    return marks;
  },
};

function drawWave(
  walker: PathWalker,
  { leadIn = 0, leadOut = 0, amplitude = waveAmplitude, offset = 0 }: WaveOptions,
): readonly PathSegment[] {
  const at = (distance: number, aside = 0) =>
    geometry.roundPoint(walker.getPoint(distance, offset + aside));
  const pieces: PathSegment[] = [];
  let position = 0;
  let point = at(0);
  const drawTo = (distance: number, aside?: number) => {
    const length = distance - position;
    if (length < roundingError) return;
    const p2 = at(distance);
    const piece: LineData | QuadraticBezierData =
      aside === undefined
        ? { p1: point, p2, length }
        : { p1: point, cp: at(distance - length / 2, aside), p2, length };
    pieces.push(piece);
    position = distance;
    point = p2;
  };

  const end = walker.totalLength - leadOut;
  if (leadIn < end) {
    drawTo(leadIn);
    const halfWaves = Math.floor((end - leadIn) / waveStep + roundingError);
    for (let index = 1; index <= halfWaves; index++) {
      drawTo(leadIn + index * waveStep, index % 2 ? amplitude : -amplitude);
    }
    drawTo(end);
  }
  drawTo(walker.totalLength);
  return pieces;
}
