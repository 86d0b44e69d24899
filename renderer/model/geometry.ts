import * as bezierGeometry from "./bezierGeometry.ts";
import * as boxGeometry from "./boxGeometry.ts";
import * as controlPoints from "./controlPoints.ts";
import { mapLinePoints, type PathSegment } from "./genericLines.ts";
import * as lineJoints from "./lineJoints.ts";
import * as pathIntersections from "./pathIntersections.ts";
import * as pointGeometry from "./pointGeometry.ts";
import { rounding } from "./rounding.ts";
import type { Point, ShapeRect } from "./types.ts";

/**
 * Points, boxes and curves of diagrams under one name. Coordinates are unzoomed CSS pixels with y
 * growing downwards; angles are degrees from the right, clockwise on the screen.
 */
export const geometry = {
  ...pointGeometry,
  ...boxGeometry,
  ...bezierGeometry,
  ...controlPoints,
  ...pathIntersections,
  ...lineJoints,
  round2: rounding.round2,
  round4: rounding.round4,

  roundPath: <Segment extends PathSegment>(segment: Segment): Segment =>
    mapLinePoints(segment, pointGeometry.roundPoint),

  bezierRotate: <Segment extends PathSegment>(
    segment: Segment,
    center: Point,
    degrees: number,
  ): Segment => mapLinePoints(segment, pointGeometry.rotatorAround(center, degrees)),

  /** Turned with the box of the shape; its skew and mirroring are left out. */
  rotateGenericLinesByShapeRect<Segment extends PathSegment>(
    { data }: { readonly data: ShapeRect },
    segments: readonly Segment[],
  ): readonly Segment[] {
    if (!data.rotation) return segments;
    const rotate = pointGeometry.rotatorAround(pointGeometry.getCenterPoint(data), data.rotation);
    return segments.map((segment) => mapLinePoints(segment, rotate));
  },
};
