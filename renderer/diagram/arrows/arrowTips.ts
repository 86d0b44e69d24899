import type { CubicBezierData, LineData, PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { ArrowTipName } from "../types.ts";
import { cutEnd, cutStart } from "./arrowShafts.ts";
import { arrowTipShapes, type TipArc, type TipShape } from "./arrowTipShapes.ts";

/** A tip as it is drawn: an outline around `p`, whose x axis is turned by the rotation. */
export interface ArrowTipInfo {
  readonly rotation: number;
  readonly p: Point;
  readonly points?: readonly Point[] | undefined;
  readonly lines?: readonly PathSegment[] | undefined;
  readonly circle?: { readonly cp: Point; readonly r: number } | undefined;
  readonly arc?: TipArc | undefined;
  /** False: no outline. */
  readonly stroke?: boolean | undefined;
  /** True: filled with the colour of the line. */
  readonly fill?: boolean | undefined;
}

/** What is left of a line's first or last segment, and what the tip there asks of the shaft. */
export interface ArrowEndInfo<Segment extends Straight | CubicBezierData> {
  readonly segment: Segment;
  readonly doubleLineDistance: number;
  readonly waveLineDistance: number;
  readonly tip: ArrowTipInfo | null;
}

export interface TipSize {
  readonly thickness: number;
  readonly headScale: number;
}

type Straight = LineData;
type Segment = Straight | CubicBezierData;
type End = "head" | "tail";
type TipName = ArrowTipName | undefined;

/** Puts tips on lines: at both ends, in the middle of segments and on joints. */
export const arrowTips = {
  /** The tip stands at the end of the line, which is shortened for it. */
  getEndInfo<Line extends Segment>(
    segment: Line,
    end: End,
    name: TipName,
    size: TipSize,
    angleRatio = 0,
  ): ArrowEndInfo<Line> {
    const shape = getShape(name);
    const isClosedCurve =
      geometry.isCubicBezierData(segment) && geometry.pointEquals(segment.p1, segment.p2);
    if (!shape || isClosedCurve) {
      return { segment, doubleLineDistance: 0, waveLineDistance: 0, tip: null };
    }
    const cut = end === "head" ? cutEnd : cutStart;
    const { anchorDistance, lineDistance, ...distances } = getDistances(shape, end, size);
    const toAnchor = cut(segment, anchorDistance);
    const anchor = end === "head" ? toAnchor.p2 : toAnchor.p1;
    // A body that lies between the anchor and the end of a curve has to reach from one to the other.
    const spans =
      !angleRatio && anchorDistance > size.thickness && geometry.isCubicBezierData(segment);
    const [from, to] = end === "head" ? [anchor, segment.p2] : [segment.p1, anchor];
    return {
      ...distances,
      segment: cut(segment, anchorDistance + lineDistance),
      tip: drawTip(
        shape,
        anchor,
        spans ? geometry.angleFrom2Points360P(from, to) : getEndAngle(segment, end, angleRatio),
        end,
        size,
      ),
    };
  },

  /** One for each segment. */
  getMiddleTips: (
    segments: readonly Segment[],
    name: TipName,
    size: TipSize,
    { mVer, mAngleBy = 6 }: { readonly mVer?: number | undefined; readonly mAngleBy?: number },
  ): readonly ArrowTipInfo[] | undefined => {
    const shape = getShape(name);
    return (
      shape &&
      segments.map((segment) => {
        const offset = mVer === 1 ? centerDeltaFromArrowHead(name, size) : 0;
        const middle = geometry.pathLength(segment) / 2 + offset;
        const pointAt = (distance: number) => getPointAt(segment, distance);
        // The direction is that of the stretch under the tip's body.
        const isAhead = mVer === 1 && !isPointingRight(name);
        const [from, to] = isAhead ? [middle, middle + mAngleBy] : [middle - mAngleBy, middle];
        const angle = geometry.isLineData(segment)
          ? geometry.angleFrom2Points360P(segment.p1, segment.p2)
          : getChordAngle(segment, Math.max(from, 0), Math.max(to, 0));
        return drawTip(shape, pointAt(middle), angle, "head", size);
      })
    );
  },

  /** One for each joint: a tip that points forward goes with the segment before it. */
  getBreakpointTips(
    segments: readonly Segment[],
    name: TipName,
    size: TipSize,
  ): readonly ArrowTipInfo[] | undefined {
    const shape = getShape(name);
    if (!shape || segments.length < 2) return undefined;
    return segments.slice(1).map((next, index) => {
      const angle = isPointingRight(name)
        ? getEndAngle(segments[index] as Segment, "head")
        : getEndAngle(next, "tail");
      return drawTip(shape, next.p1, angle, "head", size);
    });
  },
};

const pointingRight: ReadonlySet<TipName> = new Set<ArrowTipName>([
  ">",
  "2>",
  "f>",
  "fh>",
  "elg>",
  ")",
  ">>",
  "2>>",
  ">|",
  "2>|",
  ">>|",
  "2>>|",
  "hook-up-)",
  "hook-down-)",
]);

const isPointingRight = (name: TipName): boolean => pointingRight.has(name);

function getShape(name: TipName): TipShape | undefined {
  return name && name !== "no" && Object.hasOwn(arrowTipShapes, name)
    ? arrowTipShapes[name]
    : undefined;
}

// Sizes

const scalesByThickness = {
  chevron: [1, 1.3, 1.6, 1.9, 2.3, 2.7, 3.1, 3.7],
  bar: [1, 1.2, 1.4, 1.6, 1.7, 2, 2.3, 2.7],
};

function getScale({ scale }: TipShape, { thickness, headScale }: TipSize): number {
  const known = scalesByThickness[scale][thickness - 1];
  return known ? known * headScale : 1 + (thickness ** 1.2 / 4) * headScale;
}

/**
 * The distances that a line gives up for a tip at its end: up to the tip's anchor, from there to
 * the end of the shaft (a negative one lets it reach into the tip), and more for special shafts.
 */
function getDistances(shape: TipShape, end: End, size: TipSize) {
  const scale = getScale(shape, size);
  const { thickness } = size;
  const isOutward = isFacingOutward(shape, end);
  const [low, high] = shape.extent;
  const isTurned = shape.facing === "line" ? end === "tail" : isOutward;
  const [beyond, onLine] = isTurned ? [-low, high] : [high, -low];
  const strokeHalf = shape.isFilled ? 0 : thickness / 2;
  const lineDistance = getLineDistance(shape, isOutward, scale, thickness);
  return {
    anchorDistance: beyond * scale + strokeHalf,
    lineDistance,
    doubleLineDistance: isOutward && !shape.isFilled ? getWingDistance(shape, 1.5, scale) : 0,
    waveLineDistance: Math.max(onLine * scale - lineDistance, 3),
  };
}

function isFacingOutward({ facing }: TipShape, end: End): boolean {
  return facing === "outward" || facing === (end === "head" ? "forward" : "backward");
}

/** A thick line would stick out beside the point of a filled tip, so it ends where that is wider. */
function getLineDistance(shape: TipShape, isOutward: boolean, scale: number, thickness: number) {
  if (!shape.isFilled) return 0;
  const [, length] = shape.extent;
  return isOutward ? 0.7 * length * scale : -getWingDistance(shape, thickness / 2, scale);
}

/** How far behind the tip's point its side is so far from the middle. */
function getWingDistance({ wing }: TipShape, height: number, scale: number): number {
  if (!wing) return 0;
  const { cp, end } = wing;
  const [a, b, c] = [end.y - 2 * cp.y, 2 * cp.y, height / scale];
  const t = Math.min(a ? (Math.sqrt(b * b + 4 * a * c) - b) / (2 * a) : c / b, 1);
  return (2 * t * (1 - t) * cp.x + t * t * end.x) * scale;
}

type CenterDelta = readonly [start: number, byScale: number, byThickness: number];

// From a tip's anchor to the middle of its looks, forward along the line
const centerDeltas: Partial<Record<ArrowTipName, CenterDelta>> = {
  ...forAll(["f>", "fh>", ">|", "2>|"], [5, 6, 1.8]),
  ...forAll(["f<", "fh<"], [-6.5, -6, -1.8]),
  ...forAll([">", "2>"], [6, 6, 1.8]),
  ...forAll(["<", "2<", "|<", "2|<"], [-7, -6, -1.8]),
  ...forAll([")", "hook-up-(", "hook-down-("], [2.5, 3, 0.8]),
  "(": [-3, -3, -0.8],
  ...forAll(["hook-up-)", "hook-down-)"], [-3.2, -3, -0.8]),
  "elg>": [7, 7, 3],
  "elg<": [-9, -7, -3],
  "||": [-3, -3, -0.5],
  ...forAll([">>", "2>>"], [10, 8.5, 3.6]),
  ...forAll(["<<", "2<<"], [-10, -8.5, -2.8]),
  ...forAll([">>|", "2>>|"], [9, 9, 3.8]),
  ...forAll(["|<<", "2|<<"], [-10, -8.5, -3.8]),
};

function forAll(names: readonly ArrowTipName[], delta: CenterDelta) {
  return Object.fromEntries(names.map((name) => [name, delta]));
}

export function centerDeltaFromArrowHead(name: TipName, { thickness, headScale }: TipSize): number {
  const [start, byScale, byThickness] = (name && centerDeltas[name]) ?? [0, 0, 0];
  return start + byScale * (headScale - 1) + byThickness * (thickness - 1);
}

// Directions

function getEndAngle(segment: Segment, end: End, ratio = 0): number {
  if (!geometry.isCubicBezierData(segment)) {
    return geometry.angleFrom2Points360P(segment.p1, segment.p2);
  }
  return end === "head"
    ? geometry.angleEndPointOfCubicLine360(segment, ratio)
    : geometry.angleStartPointOfCubicLine360(segment, ratio);
}

const getPointAt = (segment: Segment, distance: number): Point =>
  geometry.isCubicBezierData(segment)
    ? geometry.pointAtDistanceCubic(segment, distance)
    : geometry.pointAtDistance(segment.p1, segment.p2, distance);

function getChordAngle(cubic: CubicBezierData, from: number, to: number): number {
  const [start, end] = [getPointAt(cubic, from), getPointAt(cubic, to)];
  return geometry.pointEquals(start, end)
    ? geometry.angleStartPointOfCubicLine360(cubic, geometry.bezierRatioFromDistance(cubic, to))
    : geometry.angleFrom2Points360P(start, end);
}

// Drawing

function drawTip(
  shape: TipShape,
  anchor: Point,
  angle: number,
  end: End,
  size: TipSize,
): ArrowTipInfo {
  const { facing, lines, arc, isFilled } = shape;
  const isTurned = facing === "forward" || (facing === "outward" && end === "head");
  const scale = getScale(shape, size);
  const grow = ({ x, y }: Point) => ({ x: x * scale, y: y * scale });
  return {
    rotation: geometry.normalizeAngle(angle + (isTurned ? 180 : 0)),
    p: anchor,
    ...(lines && { lines: lines.map((line) => geometry.mapLinePoints(line, grow)) }),
    ...(arc && {
      arc: {
        ...arc,
        p1: grow(arc.p1),
        p2: grow(arc.p2),
        rx: arc.rx * scale,
        ry: arc.ry * scale,
      },
    }),
    ...(isFilled && { fill: true, stroke: false }),
  };
}
