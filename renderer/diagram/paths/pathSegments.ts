/*
 * Reads and builds path segments, which come either as a bare point or as a point with an incoming
 * and an outgoing handle. The getters hide that difference, and changes go through create, which
 * picks the shorter form again when neither handle is left. Handles are offsets from their point,
 * and nothing is changed in place.
 */
import type { HandledSegment, PathPoint, PathSegment } from "../types.ts";

type Handle = PathPoint | null | undefined;

/**
 * A bare point begins with a number, a handled segment with its point, itself an array.
 */
const isSegmentPoint = (segment: PathSegment): segment is PathPoint => !Array.isArray(segment[0]);

/** One point of a vector path, with or without handles. */
export const pathSegments = {
  getSegmentPoint: (segment: PathSegment): PathPoint =>
    isSegmentPoint(segment) ? segment : segment[0],
  getHandleIn: (segment: PathSegment): PathPoint | undefined =>
    isSegmentPoint(segment) ? undefined : (segment[1] ?? undefined),
  getHandleOut: (segment: PathSegment): PathPoint | undefined =>
    isSegmentPoint(segment) ? undefined : (segment[2] ?? undefined),

  /** A bare point when there are no handles. */
  create: (point: PathPoint, handleIn?: Handle, handleOut?: Handle): PathSegment =>
    handleIn || handleOut
      ? ([point, handleIn ?? undefined, handleOut ?? undefined] as HandledSegment)
      : point,

  // Without a handle the old one goes; [0, 0] still counts as a handle, since an array is truthy.
  setHandleIn: (segment: PathSegment, handle: Handle): PathSegment =>
    pathSegments.create(
      pathSegments.getSegmentPoint(segment),
      handle,
      pathSegments.getHandleOut(segment),
    ),
  setHandleOut: (segment: PathSegment, handle: Handle): PathSegment =>
    pathSegments.create(
      pathSegments.getSegmentPoint(segment),
      pathSegments.getHandleIn(segment),
      handle,
    ),

  /** Handles count from the point, so they go along. */
  segmentAddDelta(segment: PathSegment, dx: number, dy: number): PathSegment {
    return pathSegments.create(
      pathSegments.segPointAdd(pathSegments.getSegmentPoint(segment), [dx, dy]),
      pathSegments.getHandleIn(segment),
      pathSegments.getHandleOut(segment),
    );
  },

  segPointEquals: (a: PathPoint, b: PathPoint): boolean => a[0] === b[0] && a[1] === b[1],
  segPointAdd: (a: PathPoint, b: PathPoint): PathPoint => [a[0] + b[0], a[1] + b[1]],
  segPointSubstract: (a: PathPoint, b: PathPoint): PathPoint => [a[0] - b[0], a[1] - b[1]],
  // Handles are left out of account, and the numbers have to match exactly.
  segMainPointEquals: (a: PathSegment, b: PathSegment): boolean =>
    pathSegments.segPointEquals(pathSegments.getSegmentPoint(a), pathSegments.getSegmentPoint(b)),
};
