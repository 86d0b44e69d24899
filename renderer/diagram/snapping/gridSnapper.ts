/*
 * Adjusts the offset of a drag so that one chosen point of the moving entities lands on the grid.
 * Points come from a label's position, a line's vertices, a symbol's terminals or the group's box.
 * Each point proposes its own corrected offset, and the shortest one applies to everything that
 * moves.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { compositeShapeRegistry } from "../entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../entities/entityClassifier.ts";
import { getLinePoints } from "../paths/linePoints.ts";
import type { DiagramEntity, GridSnapOptions } from "../types.ts";

interface SnappedMove {
  readonly delta: Point;
  /** Otherwise the shape's management snaps the move. */
  readonly handled: boolean;
}

type Grid = Pick<GridSnapOptions, "delta" | "gridSize">;

/** Corrects a move so that what moves ends on the grid. */
export const gridSnapper = {
  snapSingle(entity: DiagramEntity, options: GridSnapOptions): SnappedMove {
    const points = getPoints(entity, options);
    return points
      ? { delta: gridSnapper.getMinDeltaForPoints(points, options), handled: true }
      : { delta: options.delta, handled: false };
  },

  /** By the terminals of a symbol among them, or else by the box around them. */
  snapEntities: (entities: readonly DiagramEntity[], options: GridSnapOptions): Point =>
    gridSnapper.getMinDeltaForPoints(
      gridSnapper.findTerminals(entities) ?? geometry.getPointsFromPointTupple(options.groupBox),
      options,
    ),

  // Searches depth first and returns the terminals of the first symbol that has some. Those of
  // later symbols are ignored, and an empty list doesn't end the search.
  findTerminals(entities: readonly DiagramEntity[]): readonly Point[] | undefined {
    for (const entity of entities) {
      const points = entityClassifier.isGroupedEntity(entity)
        ? gridSnapper.findTerminals(entity.entities)
        : entityClassifier.isCompositeShape(entity) &&
          compositeShapeRegistry.getShapeManagement(entity).getTerminals?.(entity);
      if (points && points.length > 0) return points;
    }
    return undefined;
  },

  /** The shortest of the moves that put one of the points on the grid. */
  getMinDeltaForPoints(points: readonly Point[], { delta, gridSize }: Grid): Point {
    // Without points there is no first proposal, and the offset is returned unchanged.
    const [first, ...rest] = points.map((point) =>
      gridSnapper.calculateNewDelta(point, delta, gridSize),
    );
    // Whole moves are compared, not the corrections to them. On a tie the earlier point wins.
    return rest.reduce(
      (best, next) =>
        geometry.distanceFromVector(next) < geometry.distanceFromVector(best) ? next : best,
      first ?? delta,
    );
  },

  // The target is snapped, not the offset, so points that start off the grid end on it. With a
  // point at 7, an offset of 6 and a target of 13 that snaps to 15, the new offset is 8.
  calculateNewDelta: (point: Point, delta: Point, gridSize: number): Point =>
    geometry.substractPoint(
      geometry.snapToGridSize(geometry.addPoint(point, delta), gridSize),
      point,
    ),
};

function getPoints(
  entity: DiagramEntity,
  { groupBox }: GridSnapOptions,
): readonly Point[] | undefined {
  if (entityClassifier.isDiagramEditor(entity)) return [entity.shape.data.p];
  if (entityClassifier.isLineOrPolygon(entity)) return getLinePoints(entity);
  const terminals = gridSnapper.findTerminals([entity]);
  // A single symbol without terminals gives undefined here, which leaves the snapping to its
  // management. A group falls back to its box.
  if (terminals || !entityClassifier.isGroupedEntity(entity)) return terminals;
  return geometry.getPointsFromPointTupple(groupBox);
}
