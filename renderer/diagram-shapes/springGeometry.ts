import type { CubicBezierData, LineData, PathSegment } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box } from "../model/records/types.ts";

export interface SpringValues {
  /** How far each stroke gets on. */
  readonly distance: number;
  /** How far its bulge reaches beyond its ends. */
  readonly smallDistance: number;
  /** The part of the first, partial stroke that is left out. */
  readonly trimPercentage: number;
  readonly ends: "none" | "start" | "end" | "both";
  readonly endLength: number;
}

export const springDefaults: SpringValues = {
  distance: 20,
  smallDistance: 6,
  trimPercentage: 0,
  ends: "none",
  endLength: 20,
};

/** The coil of a spring across a box. */
export const springGeometry = {
  getLines(box: Box, values: SpringValues): readonly PathSegment[] {
    const { p1, p2 } = box;
    const y = (p1.y + p2.y) / 2;
    const [start, end] = [
      { x: p1.x, y },
      { x: p2.x, y },
    ];
    if (p2.x <= p1.x || p1.y === p2.y) return [{ p1: start, p2: end }];
    const { ends } = values;
    if (ends === "none") return getCoil(box, values);

    const straight = springGeometry.getEndLength(box, values);
    const hasStart = ends !== "end";
    const hasEnd = ends !== "start";
    const from = hasStart ? p1.x + straight : p1.x;
    const to = hasEnd ? p2.x - straight : p2.x;
    // A little too long, so that the last stroke can be chosen
    const room = hasEnd ? 2 * (values.distance + values.smallDistance) : 0;
    const coil = getCoil(
      { p1: { x: from, y: p1.y }, p2: { x: to + room, y: p2.y } },
      hasStart ? { ...values, trimPercentage: 0 } : values,
    );
    const strokes = hasEnd ? endInTheMiddle(coil, box, from, to) : coil;
    const [first, last] = [strokes[0], strokes.at(-1)];
    if (!first || !last) return [{ p1: start, p2: end }];
    return [
      ...(hasStart ? [{ p1: start, p2: first.p1 }] : []),
      ...strokes,
      ...(hasEnd ? [{ p1: last.p2, p2: end }] : []),
    ];
  },

  getEndLength: (box: Box, { endLength, ends }: SpringValues): number =>
    Math.max(0, Math.min(endLength, springGeometry.getMaxEndLength(box, ends))),

  getMaxEndLength: ({ p1, p2 }: Box, ends: SpringValues["ends"]): number =>
    Math.max(0, p2.x - p1.x) / (ends === "both" ? 3 : 2),
};

/** Protects against a stored distance of nothing, which would never reach the end. */
const mostStrokes = 1000;

/** Strokes down and up in turn, from the middle of the left edge until the right edge cuts them. */
function getCoil({ p1, p2 }: Box, values: SpringValues): readonly CubicBezierData[] {
  const { x: x0, y: y0 } = p1;
  const { x: x1, y: y1 } = p2;
  const advance = Math.max(values.distance, (x1 - x0) / mostStrokes);
  const bulge = values.smallDistance;
  const forward = (x: number) => stroke(x, y0, x + advance + bulge, y1, x + advance);
  const backward = (x: number) => stroke(x, y1, x - bulge, y0, x + advance);

  const coil: CubicBezierData[] = [];
  const edge: LineData = { p1: { x: x1, y: y0 - 1 }, p2: { x: x1, y: y1 + 1 } };
  /** Whether the stroke was cut. */
  const add = (cubic: CubicBezierData): boolean => {
    if (Math.max(cubic.p1.x, cubic.cp.x, cubic.cp2.x, cubic.p2.x) < x1) {
      coil.push(cubic);
      return false;
    }
    const pieces = geometry.splitBezierByLine(cubic, edge);
    coil.push(pieces[0] ?? cubic);
    return pieces.length > 0;
  };

  const { partial, width } = getFirstStroke(backward(x0 - advance), x0, (y0 + y1) / 2, values);
  if (partial && add(partial)) return coil;
  let isForward = true;
  for (let x = x0 + width; x < x1; x += advance) {
    if (add(isForward ? forward(x) : backward(x))) break;
    isForward = !isForward;
  }
  return coil;
}

const stroke = (x: number, y: number, bulge: number, endY: number, endX: number) => ({
  p1: { x, y },
  cp: { x: bulge, y },
  cp2: { x: bulge, y: endY },
  p2: { x: endX, y: endY },
});

/** The upper half of a backward stroke, moved so that it begins at the left edge. */
function getFirstStroke(
  whole: CubicBezierData,
  left: number,
  middle: number,
  { trimPercentage }: SpringValues,
): { readonly partial?: CubicBezierData; readonly width: number } {
  const level = getCrossLine({ x: -1e5, y: middle }, { x: 1e5, y: middle });
  const upper = geometry.splitBezierByLine(whole, level).at(-1) ?? whole;
  const width = left - upper.p1.x;
  const trim = width * Math.max(0, Math.min(trimPercentage, 1));
  if (trim === width) return { width: 0 };
  const moved = moveRight(upper, width);
  if (!trim) return { partial: moved, width };
  const x = left + trim;
  const cut = getCrossLine({ x, y: -1e5 }, { x, y: 1e5 });
  const rest = geometry.splitBezierByLine(moved, cut).at(-1) ?? moved;
  return { partial: moveRight(rest, -trim), width: width - trim };
}

const getCrossLine = (p1: LineData["p1"], p2: LineData["p2"]): LineData => ({ p1, p2 });

const moveRight = (cubic: CubicBezierData, by: number): CubicBezierData =>
  geometry.mapLinePoints(cubic, ({ x, y }) => ({ x: x + by, y }));

/** Ends halfway down the stroke that comes nearest to a place, stretched to reach it. */
function endInTheMiddle(
  coil: readonly CubicBezierData[],
  { p1, p2 }: Box,
  from: number,
  to: number,
): readonly CubicBezierData[] {
  const halves = coil.flatMap((cubic, index) => {
    if (cubic.p1.y !== p1.y || cubic.p2.y !== p2.y) return [];
    const [half] = geometry.splitPath(cubic, 0.5);
    return half.p2.x > from ? [{ half, index }] : [];
  });
  const [first, ...others] = halves;
  if (!first) return coil;
  const distance = ({ half }: typeof first) => Math.abs(half.p2.x - to);
  const last = others.reduce(
    (best, next) => (distance(next) < distance(best) ? next : best),
    first,
  );
  const stretch = (to - from) / (last.half.p2.x - from);
  return [...coil.slice(0, last.index), last.half].map((cubic) =>
    geometry.mapLinePoints(cubic, ({ x, y }) => ({ x: from + (x - from) * stretch, y })),
  );
}
