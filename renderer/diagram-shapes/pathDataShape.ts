import { pathVisitor } from "../diagram/paths/pathVisitor.ts";
import type { CompositeShapeEntity, PathJson } from "../diagram/types.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import type { ShapePart } from "./outlinePen.ts";
import { type PathDataShape, pathDataShapeConversions } from "./pathDataShapeConversions.ts";
import type { ShapeRow } from "./shapeRow.ts";

/** Of shapes whose outline is a path of their own instead of a function of their parameters. */
export abstract class PathManagement extends OutlineShapeManagement {
  constructor(row: Omit<ShapeRow, "outline">) {
    super({ ...row, outline: () => [], combines: "all" });
  }

  /** In fractions of the box. */
  protected abstract getPath(shape: CompositeShapeEntity): PathJson | undefined;

  /** Open paths, such as the wires of a symbol, are never filled. */
  override getParts({ data, ...shape }: CompositeShapeEntity): readonly ShapePart[] {
    const path = this.getPath({ data, ...shape });
    if (!path) return [];
    const fillRule = path[0] === "CompoundPath" ? path[1].fillRule : undefined;
    const getLines = (isClosed: boolean) =>
      pathVisitor
        .getSimplePaths(path)
        .filter(([, { closed }]) => closed === isClosed)
        .flatMap((paperData) =>
          pathDataShapeConversions.flattenToLines({ data, path: { paperData } }),
        );
    const parts: readonly ShapePart[] = [
      { lines: getLines(true), ...(fillRule === "evenodd" && { fillRule }) },
      { lines: getLines(false), paint: "stroke" },
    ];
    return parts.filter(({ lines }) => lines.length > 0);
  }
}

/** What is left when shapes are united, subtracted or divided. */
export class PathDataManagement extends PathManagement {
  constructor() {
    super({ type: "path-data-shape", snaps: "ends" });
  }

  protected getPath(shape: CompositeShapeEntity): PathJson | undefined {
    return (shape as Partial<PathDataShape>).path?.paperData;
  }
}
