import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import type { DiagramEntity, PathJson } from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import type { ShapePart } from "./outlinePen.ts";

/** The outlines of whatever a diagram holds, for those who combine or write them. */
export const entityOutlines = {
  /** Uniting, subtracting and the like take it; nothing for what has no inside. */
  getPaperPath(entity: DiagramEntity): PathJson | undefined {
    if (entityClassifier.isCompositeShape(entity)) {
      return compositeShapeRegistry.getShapeManagement(entity).getPaperPath?.(entity);
    }
    if (!entityClassifier.isLineOrPolygon(entity)) return undefined;
    if (entity.type === "polygon") return genericPaths.fromPoints(entity.data, true);
    return entity.type === "polygon-curve"
      ? genericPaths.fromGenericLines(geometry.toAbsoluteControlPointCubics(entity.data), true)
      : undefined;
  },

  /** What is painted of a shape, from the lowest part to the topmost, as a writer of it needs. */
  getParts(entity: DiagramEntity): readonly ShapePart[] {
    if (!entityClassifier.isCompositeShape(entity)) return [];
    const management = compositeShapeRegistry.getShapeManagement(entity);
    return management instanceof OutlineShapeManagement ? management.getParts(entity) : [];
  },
};
