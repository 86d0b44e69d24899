import { genericPaths } from "../diagram/paths/genericPaths.ts";
import { paperPathOperations } from "../diagram/paths/paperPathOperations.ts";
import type { CompositeShapeEntity, EntityStyle, PathJson } from "../diagram/types.ts";
import type { PathSegment } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";

/** A shape that keeps its outline: in fractions of its box, as are the places of the handles. */
export interface PathDataShape extends CompositeShapeEntity {
  readonly path: { readonly paperData: PathJson };
}

export const pathDataShapeConversions = {
  /** From what uniting, subtracting or dividing shapes has left. */
  createShape(path: PathJson, style: EntityStyle | undefined): PathDataShape {
    const box = geometry.genericLinesBbox(genericPaths.pathToLines(path));
    return {
      id: idGenerator.nextDiagramCompositeShapeId(),
      type: "path-data-shape",
      data: box,
      path: { paperData: paperPathOperations.absolutePathToBox(path, box) },
      style,
    };
  },

  /** As it stands in the diagram, for the path engine. */
  getPaperPathForImporting: ({ data, path }: Pick<PathDataShape, "data" | "path">): PathJson =>
    paperPathOperations.pathInBoxedToAbsolute(path.paperData, data),

  flattenToLines: (shape: Pick<PathDataShape, "data" | "path">): readonly PathSegment[] =>
    genericPaths.pathToLines(pathDataShapeConversions.getPaperPathForImporting(shape)),
};
