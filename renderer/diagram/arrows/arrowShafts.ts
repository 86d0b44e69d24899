/*
 * Builds the body of an arrow from its course, as points, as pieces or as both. The name of the
 * shaft is reduced to a pattern, and each pattern makes its pieces from the segments, with the
 * distances that the tips ask for and a gap where the settings want one. Polylines and curves have
 * separate methods, as double polylines must be joined at their corners while curves are offset
 * one by one. The functions that cut the ends are shared by both.
 */
import type { CubicBezierData, LineData, PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { entitySettings } from "../entities/entitySettings.ts";
import type { ArrowSettingValues, ShaftType } from "../types.ts";
import { shaftPatterns, waveStep } from "./shaftPatterns.ts";

/** What is drawn as one path: a polyline, then pieces, which join where their ends meet. */
export interface ArrowShaftInfo {
  readonly points?: readonly Point[] | undefined;
  readonly lines?: readonly PathSegment[] | undefined;
}

/** What the tips and the settings of an arrow ask of its shaft. */
export interface ShaftContext {
  /** How much sooner both lines of a double shaft end. */
  readonly tailDoubleLineDistance?: number | undefined;
  readonly headDoubleLineDistance?: number | undefined;
  /** How long a wave stays straight. */
  readonly tailWaveLineDistance?: number | undefined;
  readonly headWaveLineDistance?: number | undefined;
  readonly settings?: Partial<ArrowSettingValues> | undefined;
}

const doubleLineSpacing = 3;
/**
 * The straight piece at an end where the tip shortens both lines of a double wave.
 */
const doubleWaveLead = 3;

/** The body of a line, an arrow or a connection. Dots and dashes come when it is drawn. */
export const arrowShafts = {
  getLineShape(
    shaft: ShaftType | undefined,
    points: readonly Point[],
    context: ShaftContext,
  ): ArrowShaftInfo {
    const lines = geometry.pointsToLines(points);
    const cut = getGapCutter(context, lines.length === 1);
    switch (getPattern(shaft)) {
      case "wave": {
        // The distances for the tips apply to the outer ends of the polyline; a wave that begins
        // or ends at an inner vertex gets no straight piece.
        const wave = lines.flatMap(({ p1, p2 }, index) =>
          shaftPatterns.getWaveLines(p1, p2, {
            leadIn: index === 0 ? context.tailWaveLineDistance : 0,
            leadOut: index === lines.length - 1 ? context.headWaveLineDistance : 0,
          }),
        );
        return { lines: cut(wave, "ratio") };
      }
      case "ruler":
        // The points draw the line itself and the pieces its marks. Neither goes through the gap
        // cutter.
        return { points, lines: getRulerMarks(lines, context) };
      case "double": {
        const { lines1, lines2 } = createParallelLines(lines, context);
        return { lines: [...cut(lines1), ...cut(lines2)] };
      }
      case "double wave": {
        const { lines1, lines2 } = createParallelLines(lines, context);
        return {
          lines: [lines1, lines2].flatMap((side) => cut(waveAlongSide(side, context), "ratio")),
        };
      }
      default: {
        // Without a gap the cutter gives back the very array it got, so comparing the two tells
        // whether the shaft can still be drawn from its points.
        const pieces = cut(lines);
        return pieces === lines ? { points } : { lines: pieces };
      }
    }
  },

  /** For a chain of curves with absolute control points. */
  getLineCubicShape(
    cubics: readonly CubicBezierData[],
    context: ShaftContext,
    shaft?: ShaftType,
  ): ArrowShaftInfo {
    const cut = getGapCutter(context, cubics.length === 1);
    const {
      tailWaveLineDistance: leadIn = 0,
      headWaveLineDistance: leadOut = 0,
      tailDoubleLineDistance: cutIn = 0,
      headDoubleLineDistance: cutOut = 0,
    } = context;
    switch (getPattern(shaft)) {
      case "wave":
        return {
          lines: cut(shaftPatterns.getWaveLineCubics(cubics, { leadIn, leadOut }), "ratio"),
        };
      case "ruler":
        // There is no form of curves as points, so the curves themselves go in front of their
        // marks.
        return { lines: [...cubics, ...getRulerMarks(cubics, context)] };
      case "double":
        return {
          lines: sides.flatMap((offset) => {
            // One curve may become several parallel ones. The ends are cut once they are in one
            // list, so that only the outermost pieces of the side are touched.
            const side = cubics.flatMap((cubic) => geometry.parallelCubicBezier(cubic, offset));
            return cut(cutEnds(side, cutIn, cutOut));
          }),
        };
      case "double wave": {
        const shortened = cutEnds(cubics, cutIn, cutOut);
        // The cut has already removed part of the straight piece, so only the rest is kept: 10
        // with a cut of 4 leaves 6, and a cut larger than the piece leaves 0.
        const leads = {
          leadIn: Math.max(0, leadIn - cutIn),
          leadOut: Math.max(0, leadOut - cutOut),
        };
        return {
          lines: sides.flatMap((offset) =>
            cut(shaftPatterns.getWaveLineCubics(shortened, { ...leads, offset }), "ratio"),
          ),
        };
      }
      default:
        return { lines: cut(cubics) };
    }
  },
};

/**
 * Half the spacing on either side of the line, 1.5 and -1.5.
 */
const sides = [doubleLineSpacing / 2, -doubleLineSpacing / 2];

/** The segment without so much of its start; only its end point when nothing is left. */
export function cutStart<Segment extends PathSegment>(segment: Segment, distance: number): Segment {
  // A segment without extent has no direction to cut along, so it is returned as it is.
  if (!distance || geometry.pointEquals(segment.p1, segment.p2)) return segment;
  // Only the point is moved and a curve keeps its control points; equal ends are the sign that a
  // segment is used up.
  if (distance >= geometry.pathLength(segment)) return { ...segment, p1: segment.p2 };
  if (geometry.isLineData(segment)) {
    return { ...segment, p1: geometry.pointAtDistance(segment.p1, segment.p2, distance) };
  }
  return geometry.splitPath(segment, geometry.ratioFromDistance(segment, distance))[1];
}

/**
 * The same from the other end, down to the start point. A curve is measured from its start, so
 * taking 10 from a length of 50 splits it at 40 and keeps the first part.
 */
export function cutEnd<Segment extends PathSegment>(segment: Segment, distance: number): Segment {
  if (!distance || geometry.pointEquals(segment.p1, segment.p2)) return segment;
  const length = geometry.pathLength(segment);
  if (distance >= length) return { ...segment, p2: segment.p1 };
  if (geometry.isLineData(segment)) {
    return { ...segment, p2: geometry.pointAtDistance(segment.p2, segment.p1, distance) };
  }
  return geometry.splitPath(segment, geometry.ratioFromDistance(segment, length - distance))[0];
}

function cutEnds<Segment extends PathSegment>(
  segments: readonly Segment[],
  atStart: number,
  atEnd: number,
): readonly Segment[] {
  const last = segments.length - 1;
  // A single segment is both first and last. Its start is cut before its end, so the second cut
  // sees what the first has left: 4 and 4 from a length of 10 leave 2, while 7 and 7 leave only
  // the point at 7.
  return segments.map((segment, index) => {
    const started = index === 0 ? cutStart(segment, atStart) : segment;
    return index === last ? cutEnd(started, atEnd) : started;
  });
}

/**
 * Names that differ only in dots or dashes share a pattern, and a name that is not listed is drawn
 * as a plain line.
 */
function getPattern(shaft: ShaftType | undefined) {
  switch (shaft) {
    case "~":
    case "~.":
      return "wave";
    case "|":
      return "ruler";
    case "2-":
    case "2.":
    case "2--":
      return "double";
    case "2~":
    case "2~.":
      return "double wave";
    default:
      return "plain";
  }
}

/** Only a line of one segment has a gap. */
function getGapCutter({ settings }: ShaftContext, isOneSegment: boolean) {
  // The settings are read once, and the cutter they give is used for both sides of a double shaft,
  // so each side gets the same width and position. A width of zero means no gap.
  const width = entitySettings.getArrowOrConnectionSettings(settings, "breakWidth");
  const place = entitySettings.getArrowOrConnectionSettings(settings, "breakPositionPercentage");
  return (segments: readonly PathSegment[], mode?: "ratio"): readonly PathSegment[] =>
    width && isOneSegment ? geometry.insertBreakForPaths(segments, width, place, mode) : segments;
}

const getRulerMarks = (segments: readonly PathSegment[], { settings }: ShaftContext) =>
  shaftPatterns.getRulerMarks(
    segments,
    entitySettings.getArrowOrConnectionSettings(settings, "separatorDistance"),
    entitySettings.getArrowOrConnectionSettings(settings, "separatorLength"),
  );

/** Both lines of a double shaft, joined at their corners. */
function createParallelLines(lines: readonly LineData[], context: ShaftContext) {
  // Each side is shortened at its outer ends before the two are joined. Both lists have one line
  // for each segment of the polyline, in the same order, and there are two offsets, which is what
  // the cast relies on.
  const { tailDoubleLineDistance = 0, headDoubleLineDistance = 0 } = context;
  const [first, second] = sides.map((offset) =>
    cutEnds(
      lines.map(({ p1, p2 }) => geometry.parallelLine(p1, p2, offset)),
      tailDoubleLineDistance,
      headDoubleLineDistance,
    ),
  ) as [readonly LineData[], readonly LineData[]];
  return geometry.jointParallelLines(first, second);
}

/** The wave keeps its phase over corners, where a side is longer or shorter than its line was. */
function waveAlongSide(
  side: readonly LineData[],
  { tailDoubleLineDistance, headDoubleLineDistance }: ShaftContext,
): readonly PathSegment[] {
  return side.flatMap((line, index) => {
    // Spread last below, so at a corner its lead replaces the one chosen by position.
    const atCorner = getCornerWave(line);
    return shaftPatterns.getWaveLines(line.p1, line.p2, {
      leadIn: index === 0 && tailDoubleLineDistance ? doubleWaveLead : 0,
      leadOut: index === side.length - 1 && headDoubleLineDistance ? doubleWaveLead : 0,
      ...atCorner,
    });
  });
}

function getCornerWave({ p1, original, startPointScale }: LineData) {
  // A line without these fields gets no correction and keeps the leads it was given.
  if (!original || !startPointScale) return undefined;
  const moved = geometry.distance2Points(p1, original.p1);
  // The side starts earlier than its line did, so the extra length is run straight and the wave
  // begins where the line began.
  if (startPointScale === "extend") return { leadIn: moved };
  // The start has moved forward, so the wave waits for the next whole step of the old line. With a
  // step of 5 and a move of 1.5 that is 1 step: a lead of 3.5, and a flipped amplitude as 1 is
  // odd. A move of 6 gives 2 steps, a lead of 4 and no flip.
  const steps = Math.floor(moved / waveStep) + 1;
  // The half waves that were cut away leave the next one on the other side.
  return { leadIn: steps * waveStep - moved, ...(steps % 2 && { amplitude: -2.5 }) };
}
