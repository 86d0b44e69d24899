import { MonotonicCubicSpline } from "./MonotonicCubicSpline.ts";
import type { HandwritingStrokes, Stroke, StrokePoint } from "./types.ts";

const joinDistance = 8;
const strokeCount = 4;
const pointCount = 20;
const emptyStroke: Stroke = Array.from({ length: pointCount }, () => ({ x: 0, y: 0, time: 0 }));

/** Brings a drawing of any size, speed and number of strokes into the 160 numbers that the network
 * takes. The operations run in the order in which they stand. */
export const strokePreprocessing = {
  /** A stroke that begins where the last one ended goes on with it. */
  connectStrokes(strokes: HandwritingStrokes): HandwritingStrokes {
    if (strokes.length < 2) return strokes;
    const joined: Stroke[] = [];
    for (const stroke of strokes) {
      const end = joined.at(-1)?.at(-1);
      const [start] = stroke;
      const isNear = end && start && Math.hypot(start.x - end.x, start.y - end.y) < joinDistance;
      if (isNear) joined.push([...(joined.pop() as Stroke), ...stroke]);
      else joined.push(stroke);
    }
    return joined;
  },

  /** Into a box of side 1 around the origin, with the proportions kept; the time begins at 1. */
  scaleAndSlide(strokes: HandwritingStrokes): HandwritingStrokes {
    const points = strokes.flat();
    if (points.length === 0) throw new Error("There is nothing drawn.");
    const x = rangeOf(points.map((point) => point.x));
    const y = rangeOf(points.map((point) => point.y));
    const startTime = rangeOf(points.map((point) => point.time)).min;
    const width = x.max - x.min + 1;
    const height = y.max - y.min + 1;
    const scale = Math.min(1 / width, 1 / height);
    const place = (point: StrokePoint): StrokePoint => ({
      x: (point.x - x.min) * scale - (width * scale) / 2,
      y: (point.y - y.min) * scale - (height * scale) / 2,
      time: point.time - startTime + 1,
    });
    return strokes.map((stroke) => stroke.map(place));
  },

  /** Always four strokes of twenty points, which lie evenly in time. */
  spaceEvenlyStrokes: (strokes: HandwritingStrokes): HandwritingStrokes =>
    Array.from({ length: strokeCount }, (_, i) => spaceEvenly(strokes[i] ?? [])),

  flatStrokesToArray: (strokes: HandwritingStrokes): readonly number[] =>
    strokes.flatMap((stroke) => stroke.flatMap(({ x, y }) => [x, y])),
};

function rangeOf(values: readonly number[]): { readonly min: number; readonly max: number } {
  let min = Number.POSITIVE_INFINITY;
  let max = Number.NEGATIVE_INFINITY;
  for (const value of values) {
    if (value < min) min = value;
    if (value > max) max = value;
  }
  return { min, max };
}

function spaceEvenly(stroke: Stroke): Stroke {
  if (stroke.length < 2) return emptyStroke;
  const times = separateEqual(stroke.map(({ time }) => time));
  const curveX = new MonotonicCubicSpline(
    times,
    stroke.map(({ x }) => x),
  );
  const curveY = new MonotonicCubicSpline(
    times,
    stroke.map(({ y }) => y),
  );
  const first = times[0] as number;
  const last = times.at(-1) as number;
  const steps = pointCount - 1;
  return emptyStroke.map((_, i) => {
    const time = (i * last + (steps - i) * first) / steps;
    const x = roundTo4(curveX.interpolate(time));
    const y = roundTo4(curveY.interpolate(time));
    return { x, y, time };
  });
}

/** Several events can come within one millisecond, and a curve needs its knots apart. */
function separateEqual(times: readonly number[]): readonly number[] {
  const result: number[] = [];
  times.forEach((time, i) => {
    result.push(time === times[i - 1] ? (result[i - 1] as number) + 0.01 : time);
  });
  return result;
}

const roundTo4 = (value: number): number => Math.round(value * 10_000) / 10_000;
