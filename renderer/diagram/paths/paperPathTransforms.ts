/*
 * Rewrites the segments of a vector path one by one through the visitor, and tells whether a
 * handle is absent or has no length.
 */
import type { PathJson, PathPoint, PathSegment } from "../types.ts";
import { pathVisitor } from "./pathVisitor.ts";

export const paperPathTransforms = {
  segmentTransform: (transform: (segment: PathSegment) => PathSegment, path: PathJson): PathJson =>
    pathVisitor.update(path, ([kind, attributes]) => [
      kind,
      { ...attributes, segments: attributes.segments.map(transform) },
    ]),

  isZeroSegmentPoint: (pair: PathPoint | null | undefined): boolean =>
    !pair || (pair[0] === 0 && pair[1] === 0),
};
