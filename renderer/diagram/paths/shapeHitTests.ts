/*
 * Finds the entities a rectangle touches and the points where two outlines meet. Entities are
 * first broken down into lines, curves and ellipses; a comparison of boxes may then rule a pair
 * out, and otherwise the lines of one are intersected with those of the other by the routine for
 * their kinds. The rectangle joins in as a temporary entity that carries its own lines, so the
 * same path serves both questions.
 */
import { quadraticToCubic } from "../../model/geometry/bezierGeometry.ts";
import type {
  CubicBezierData,
  EllipseData,
  GenericLine,
  LineData,
} from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Box, Point } from "../../model/records/types.ts";
import { compositeShapeRegistry } from "../entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../entities/entityClassifier.ts";
import type { BreakdownInfo, DiagramEntity } from "../types.ts";

/** What a rectangle touches and where the outlines of entities cross. Groups answer by their members. */
export const shapeHitTests = {
  /** First those that cross its border, then those with a point inside. */
  getShapesIntersectOrInsideWithRect<Entity extends DiagramEntity>(
    entities: readonly Entity[],
    rect: Box,
  ): readonly Entity[] {
    const inside = entities.filter((entity) => shapeHitTests.shapePointInsideRect(entity, rect));
    const border = {
      id: idGenerator.nextTemporaryEntity(),
      breakDownInfo: { data: geometry.pointsToLines(geometry.getPointsRect(rect)) },
    };
    // What has an end inside is left out here, even if it crosses the border too, so nothing is
    // listed twice. An outline that surrounds the whole rectangle has neither and isn't found.
    const crossing = entities.filter(
      (entity) =>
        !inside.includes(entity) && shapeHitTests.getIntersects(border, entity).length > 0,
    );
    return [...crossing, ...inside];
  },

  shapePointInsideRect(entity: DiagramEntity, rect: Box): boolean {
    if (entityClassifier.isGroupedEntity(entity)) {
      return entity.entities.some((member) => shapeHitTests.shapePointInsideRect(member, rect));
    }
    // The corners may come in any order, but the bounds need left before right and top before
    // bottom.
    const { p1, p2 } = geometry.normalizePointTupple(rect);
    const bounds = { left: p1.x, top: p1.y, right: p2.x, bottom: p2.y };
    const lines = shapeHitTests.getBreakDownInfo(entity)?.data ?? [];
    // Only ends are tried. A curve that merely bulges into the rectangle has none inside and is
    // found by its crossing with the border.
    return lines.some((line) =>
      getEnds(line).some((point) => geometry.pointInsideRect(point, bounds)),
    );
  },

  getIntersects(a: DiagramEntity, b: DiagramEntity): readonly Point[] {
    if (entityClassifier.isGroupedEntity(a)) {
      return a.entities.flatMap((member) => shapeHitTests.getIntersects(member, b));
    }
    if (entityClassifier.isGroupedEntity(b)) {
      return b.entities.flatMap((member) => shapeHitTests.getIntersects(a, member));
    }
    const first = shapeHitTests.getBreakDownInfo(a);
    const second = first && shapeHitTests.getBreakDownInfo(b);
    if (!second || shapeHitTests.isBoxNoIntersection(first, second)) return [];
    return shapeHitTests.getIntersectsFromPaths(first.data, second.data);
  },

  /** To know whether there are any, stop at the first pair that crosses. */
  getIntersectsFromPaths(
    first: readonly GenericLine[],
    second: readonly GenericLine[],
    stopsAtFirst = false,
  ): readonly Point[] {
    // Kept over all pairs, so a line that runs through a corner of a square reports that corner
    // once, not once for each side.
    const points: Point[] = [];
    for (const a of first) {
      for (const b of second) {
        // A corner belongs to both of the lines that meet there.
        const found = intersect(a, b).filter((point) => !points.some(isSamePlace(point)));
        points.push(...found);
        if (stopsAtFirst && points.length > 0) return points;
      }
    }
    return points;
  },

  /** Whether their boxes already tell that the outlines don't cross. */
  isBoxNoIntersection(a: BreakdownInfo, b: BreakdownInfo): boolean {
    if (!a.boxLines && !b.boxLines) return false;
    const [linesA, linesB] = [a.boxLines ?? a.data, b.boxLines ?? b.data];
    // Boxes that don't cross may still lie one in the other: a line from (40, 40) to (50, 50) in a
    // box from 0 to 100 crosses none of its sides but can meet the outline within. The pair then
    // has to be compared in full.
    if (startsInside(linesB, a.boxLines) || startsInside(linesA, b.boxLines)) return false;
    return shapeHitTests.getIntersectsFromPaths(linesA, linesB, true).length === 0;
  },

  getBreakDownInfo(entity: DiagramEntity): BreakdownInfo | undefined {
    if (entityClassifier.isTemporaryEntity(entity)) return entity.breakDownInfo;
    if (entityClassifier.isCompositeShape(entity)) {
      return compositeShapeRegistry.getShapeManagement(entity).getBreakdownInfo(entity);
    }
    if (!entityClassifier.isLineOrPolygon(entity)) return undefined;
    if (!entity.type || entity.type === "polygon") {
      // A polygon gets its closing side as well: four points make four lines, but only three in a
      // polyline.
      return { data: geometry.pointsToLines(entity.data, entity.type === "polygon") };
    }
    return { data: geometry.toAbsoluteControlPointCubics(entity.data) };
  },
};

const isSamePlace = (point: Point) => (other: Point) =>
  geometry.distance2Points(point, other) < 0.1;

const getEnds = (line: GenericLine): readonly Point[] =>
  geometry.isEllipseData(line) ? [line.end1, line.end2] : [line.p1, line.p2];

function startsInside(
  [first]: readonly GenericLine[],
  box: readonly LineData[] | undefined,
): boolean {
  const [start] = first ? getEnds(first) : [];
  return !!start && !!box && geometry.pointInsidePolygonLines(start, box);
}

/**
 * Quadratics become cubics first, which leaves three kinds. A line in second place is swapped to
 * the front, so a mixed pair needs one routine only; the swap can't repeat, as the line then comes
 * first.
 */
function intersect(a: GenericLine, b: GenericLine): readonly Point[] {
  if (geometry.isQuadraticBezierData(a)) return intersect(quadraticToCubic(a), b);
  if (geometry.isQuadraticBezierData(b)) return intersect(a, quadraticToCubic(b));
  if (geometry.isLineData(a)) {
    if (geometry.isLineData(b)) return geometry.intersectLineToLine(a, b);
    return geometry.isEllipseData(b)
      ? geometry.intersectLineToEllipse(a, b)
      : geometry.intersectCubicBezierLineToLine(b as CubicBezierData, a);
  }
  if (geometry.isLineData(b)) return intersect(b, a);
  if (geometry.isEllipseData(a)) {
    return geometry.isEllipseData(b)
      ? geometry.intersectEllipseToEllipse(a, b)
      : geometry.intersectBezierToEllipse(b as CubicBezierData, a);
  }
  return geometry.isEllipseData(b)
    ? geometry.intersectBezierToEllipse(a as CubicBezierData, b as EllipseData)
    : geometry.intersectCubicBezierLineToCubicBezier(a as CubicBezierData, b as CubicBezierData);
}
