import { registerShapes } from "../diagram/compositeShapeRegistry.ts";
import { arcShape, DocArcManagement } from "./arcShapes.tsx";
import { arrowHeadShapes } from "./arrowHeadShapes.ts";
import { basicShapes } from "./basicShapes.ts";
import { bentArrows } from "./bentArrows.ts";
import { blockArrows } from "./blockArrows.ts";
import { flowchartShapes } from "./flowchartShapes.ts";
import { geometricShapes } from "./geometricShapes.ts";
import { NotFoundManagement } from "./notFoundShape.tsx";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import { roundedRectangles } from "./roundedRectangles.ts";
import { SquareShapeManagement } from "./SquareShapeManagement.ts";

const rows = [
  ...geometricShapes,
  ...roundedRectangles,
  ...basicShapes,
  arcShape,
  ...arrowHeadShapes,
  ...blockArrows,
  ...bentArrows,
  ...flowchartShapes,
];

/** Hands every type of shape to the diagram editor, once at start. */
export function registerShapeLibrary(): void {
  registerShapes(
    [
      ...rows.map((row) =>
        row.squareUntil ? new SquareShapeManagement(row) : new OutlineShapeManagement(row),
      ),
      new DocArcManagement(),
    ],
    new NotFoundManagement(),
  );
}
