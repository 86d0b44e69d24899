/*
 * Finds the outer edges of a set of shapes, by taking the extent of each along both axes and then
 * the smallest and largest values. Entities of other kinds have no extent and drop out.
 */
import { getLinePoints } from "../paths/linePoints.ts";
import type { DiagramEntity, MinMax, ScreenRect } from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";

/** Measures lines, polygons and composite shapes. */
export const entityAlignment = {
  /** Around lines, polygons and composite shapes; nothing when there are none. */
  getMinMaxBoundaryEntities(entities: readonly DiagramEntity[]): ScreenRect | undefined {
    const horizontal = entities.flatMap((entity) => getExtent(entity, "x") ?? []);
    const vertical = entities.flatMap((entity) => getExtent(entity, "y") ?? []);
    // Both axes skip the same entities, so one check is enough. Without it, Math.min of nothing
    // would give Infinity.
    if (horizontal.length === 0) return undefined;
    return {
      left: Math.min(...horizontal.map(({ min }) => min)),
      top: Math.min(...vertical.map(({ min }) => min)),
      right: Math.max(...horizontal.map(({ max }) => max)),
      bottom: Math.max(...vertical.map(({ max }) => max)),
    };
  },
};

/** Control points don't count. */
function getExtent(entity: DiagramEntity, axis: "x" | "y"): MinMax | undefined {
  if (!entityClassifier.isGeneralShape(entity)) return undefined;
  if (entityClassifier.isCompositeShape(entity)) {
    const management = compositeShapeRegistry.getShapeManagement(entity);
    return axis === "x" ? management.minMaxHorizontal(entity) : management.minMaxVertical(entity);
  }
  const places = getLinePoints(entity).map((point) => point[axis]);
  // A level line from (0, 5) to (9, 5) has 0 to 9 along x, and 5 to 5 along y.
  return { min: Math.min(...places), max: Math.max(...places) };
}
