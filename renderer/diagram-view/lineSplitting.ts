/*
 * Adds a vertex to a polyline, a polygon or a chain of curves at the place closest to a given
 * point. Points can be worked on directly, while curves are made absolute for the search and
 * relative again for the entity. When there is nothing to split, the curve helper returns the very
 * array it got, and that identity is how its caller knows to keep the entity.
 */
import type { ArrowEntity, PolygonEntity } from "../diagram/types.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";

/** Gives the line a new vertex where it is nearest to the point; the very entity at a joint. */
export function splitLineAt(
  entity: ArrowEntity | PolygonEntity,
  point: Point,
): ArrowEntity | PolygonEntity {
  if (!entity.type || entity.type === "polygon") {
    return { ...entity, data: splitPolyline(entity.data, entity.type === "polygon", point) };
  }
  const cubics = geometry.toAbsoluteControlPointCubics(entity.data);
  const split = splitBeziers(cubics, point);
  return split === cubics
    ? entity
    : { ...entity, data: split.map(geometry.toRelativeControlPointCubic) };
}

function splitPolyline(points: readonly Point[], closed: boolean, point: Point): readonly Point[] {
  const sides = geometry.pointsToLines(points, closed);
  const nearest = findNearest(sides.map(({ p1, p2 }) => geometry.distanceToLine(point, p1, p2)));
  const side = sides[nearest];
  if (!side) return points;
  // Clamped to the box of the side, so the vertex stays between its ends even when the point lies
  // beyond one of them.
  const vertex = geometry.clampPoint(
    geometry.getMiddlePointLine(side.p1, side.p2, geometry.ratioAlongLine(point, side.p1, side.p2)),
    geometry.normalizePointTupple(side).p1,
    geometry.normalizePointTupple(side).p2,
  );
  // Side n starts at point n, so the vertex goes in at n + 1. On the closing side of a polygon
  // with 4 points that is index 4, the end of the list.
  return points.toSpliced(nearest + 1, 0, vertex);
}

function splitBeziers(
  cubics: readonly CubicBezierData[],
  point: Point,
): readonly CubicBezierData[] {
  const places = cubics.map((cubic) => geometry.nearestPointOnBezier(point, cubic));
  const nearest = findNearest(places.map(({ distance }) => distance));
  const [cubic, place] = [cubics[nearest], places[nearest]];
  // The rounding makes a place very near an end count as that end; the split itself uses the exact
  // location.
  const ratio = place && geometry.round2(place.location);
  if (!cubic || !place || ratio === 0 || ratio === 1) return cubics;
  return cubics.toSpliced(nearest, 1, ...geometry.splitPath(cubic, place.location));
}

/**
 * The first one wins a tie. For an empty list this is -1, so the lookups find undefined and the
 * callers return their input.
 */
const findNearest = (distances: readonly number[]): number =>
  distances.indexOf(Math.min(...distances));
