import { pathVisitor } from "../diagram/pathVisitor.ts";
import type { CompositeShapeEntity, PathJson } from "../diagram/types.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import type { ShapePart } from "./outlinePen.ts";
import { type PathDataShape, pathDataShapeConversions } from "./pathDataShapeConversions.ts";
import type { ShapeRow } from "./shapeRow.ts";

/** Of shapes whose outline is a path of their own instead of a function of their parameters. */
export abstract class PathManagement extends OutlineShapeManagement {
  constructor(row: Omit<ShapeRow, "outline">) {
    super({ ...row, outline: () => [] });
  }

  /** In fractions of the box. */
  protected abstract getPath(shape: CompositeShapeEntity): PathJson | undefined;

  override getParts(shape: CompositeShapeEntity): readonly ShapePart[] {
    const paperData = this.getPath(shape);
    if (!paperData) return [];
    const lines = pathDataShapeConversions.flattenToLines({
      data: shape.data,
      path: { paperData },
    });
    const isEvenOdd = paperData[0] === "CompoundPath" && paperData[1].fillRule === "evenodd";
    const isOpen = pathVisitor.getSimplePaths(paperData).every(([, { closed }]) => !closed);
    return [
      { lines, ...(isEvenOdd && { fillRule: "evenodd" }), ...(isOpen && { paint: "stroke" }) },
    ];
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
