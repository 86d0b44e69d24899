/*
 * Works out everything there is to draw of an arrow, once for points and once for curves. The tips
 * at the ends come first, because they shorten the first and last segment and say how far a double
 * line or a wave has to hold back. The shaft is then built from the shortened course with those
 * distances, and the tips along the way are added.
 */
import type { CubicBezierData, LineData } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type { LineLook } from "../types.ts";
import { type ArrowShaftInfo, arrowShafts, type ShaftContext } from "./arrowShafts.ts";
import { type ArrowEndInfo, type ArrowTipInfo, arrowTips } from "./arrowTips.ts";

/** The tips and the shaft of an arrow; entities have these fields under the same names. */
export interface ArrowLook extends Omit<LineLook, "style"> {
  readonly thickness?: number | undefined;
}

/** Everything there is to draw of an arrow. */
export interface ArrowInfo {
  readonly pathsInfo: ArrowShaftInfo;
  readonly headInfo: ArrowTipInfo | null;
  readonly tailInfo: ArrowTipInfo | null;
  readonly middleInfo?: readonly ArrowTipInfo[] | undefined;
  readonly bpHeadInfo?: readonly ArrowTipInfo[] | undefined;
}

/**
 * Middle and breakpoint tips are placed on the full lines here, so a large head does not shift
 * them. The builder for curves places them on what the end tips have left.
 */
export function buildStraightArrowInfo(points: readonly Point[], look: ArrowLook): ArrowInfo {
  const lines = geometry.pointsToLines(points);
  const [first, last] = [lines[0], lines.at(-1)];
  // Fewer than two points make no segment, so no tip has a direction to follow.
  if (!first || !last) return { pathsInfo: { points }, headInfo: null, tailInfo: null };
  const size = getSize(look);
  // Each end gives way by itself, whatever the other one takes.
  const tail = arrowTips.getEndInfo(first, "tail", look.tail, size);
  const head = arrowTips.getEndInfo(last, "head", look.head, size);
  // Only the outer points come from the shortened ends. With the points 0, 3 and 50 on a line and
  // a tail longer than 3, the list starts as 3, 3, 50, and the double is removed.
  const shaftPoints = geometry.removePointsDuplicationAtStartEnd([
    tail.segment.p1,
    ...points.slice(1, -1),
    head.segment.p2,
  ]);
  return {
    pathsInfo: arrowShafts.getLineShape(look.shaft, shaftPoints, getContext(tail, head, look)),
    headInfo: head.tip,
    tailInfo: tail.tip,
    middleInfo: arrowTips.getMiddleTips(lines, look.middle, size, look),
    bpHeadInfo: arrowTips.getBreakpointTips(lines, look.bpHead, size),
  };
}

/** For a chain of curves with absolute control points. */
export function buildBezierArrowInfo(
  cubics: readonly CubicBezierData[],
  look: ArrowLook,
): ArrowInfo {
  const [first, last] = [cubics[0], cubics.at(-1)];
  if (!first || !last) return { pathsInfo: {}, headInfo: null, tailInfo: null };
  const size = getSize(look);
  // A distance along the curve, turned into a ratio; none or zero gives 0.
  const getRatio = (cubic: CubicBezierData) =>
    look.angleBy ? geometry.ratioFromDistance(cubic, look.angleBy) : 0;
  const tail = arrowTips.getEndInfo(first, "tail", look.tail, size, getRatio(first));
  // The head works on the chain that the tail has already cut, so on a single curve it can take
  // only what the tail has left.
  const withTail = [tail.segment, ...cubics.slice(1)];
  const end = withTail.at(-1) as CubicBezierData;
  const head = arrowTips.getEndInfo(end, "head", look.head, size, getRatio(last));
  // A tip may have taken a whole segment.
  const remaining = [...withTail.slice(0, -1), head.segment].filter(
    (cubic, index, all) =>
      (index > 0 && index < all.length - 1) || !geometry.pointEquals(cubic.p1, cubic.p2),
  );
  return {
    pathsInfo: arrowShafts.getLineCubicShape(remaining, getContext(tail, head, look), look.shaft),
    headInfo: head.tip,
    tailInfo: tail.tip,
    middleInfo: arrowTips.getMiddleTips(remaining, look.middle, size, look),
    bpHeadInfo: arrowTips.getBreakpointTips(remaining, look.bpHead, size),
  };
}

const getSize = ({ thickness = 1, headScale = 1 }: ArrowLook) => ({ thickness, headScale });

const getContext = (
  tail: ArrowEndInfo<LineData | CubicBezierData>,
  head: ArrowEndInfo<LineData | CubicBezierData>,
  { settings }: ArrowLook,
): ShaftContext => ({
  tailDoubleLineDistance: tail.doubleLineDistance,
  headDoubleLineDistance: head.doubleLineDistance,
  tailWaveLineDistance: tail.waveLineDistance,
  headWaveLineDistance: head.waveLineDistance,
  settings,
});
