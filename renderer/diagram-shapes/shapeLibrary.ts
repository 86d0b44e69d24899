/*
 * Gathers the shapes of the diagram editor and registers them in one call. Shapes that are told by
 * a row of data are wrapped in a common management class, while the others bring a class of their
 * own. Plots, charts and figures join only if the caller passes their contents.
 */
import { setDiagramNeighbours } from "../diagram/diagramNeighbours.ts";
import { registerShapes } from "../diagram/entities/compositeShapeRegistry.ts";
import { arcShape, DocArcManagement } from "./arcShapes.tsx";
import { arrowHeadShapes } from "./arrowHeadShapes.ts";
import { AxisManagement } from "./axisShape.tsx";
import { basicShapes } from "./basicShapes.ts";
import { bentArrows } from "./bentArrows.ts";
import { blockArrows } from "./blockArrows.ts";
import { ChartManagement } from "./chartShape.tsx";
import { ComplexManagement } from "./complexShape.tsx";
import { ellipseCuts } from "./ellipseCuts.ts";
import { FigureManagement } from "./figureShape.tsx";
import { flowchartShapes } from "./flowchartShapes.ts";
import { FreeDrawingManagement } from "./freeDrawingShape.tsx";
import { GenericShapeManagement } from "./genericShape.tsx";
import { geometricShapes } from "./geometricShapes.ts";
import { ImageManagement } from "./imageShape.tsx";
import { LineBoxManagement } from "./lineBoxShape.tsx";
import { NotFoundManagement } from "./notFoundShape.tsx";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import { PathDataManagement } from "./pathDataShape.ts";
import { PlotManagement } from "./plotShape.tsx";
import { roundedRectangles } from "./roundedRectangles.ts";
import { SquareShapeManagement } from "./SquareShapeManagement.ts";
import type { ShapeContents } from "./shapeContents.ts";
import { SpringManagement } from "./springShape.tsx";
import { XyMatrixManagement } from "./xyMatrixShape.tsx";
import { xyMatrixNeighbours } from "./xymatrix/xyMatrixService.ts";

/**
 * One flat list for everything that is described by data. `arcShape` is a single row and the
 * others are lists, hence the missing spread.
 */
const rows = [
  ...geometricShapes,
  ...roundedRectangles,
  ...basicShapes,
  ...ellipseCuts,
  arcShape,
  ...arrowHeadShapes,
  ...blockArrows,
  ...bentArrows,
  ...flowchartShapes,
];

/** Hands every type of shape to the diagram editor, once at start. */
export function registerShapeLibrary({ charts, figures, plots }: ShapeContents = {}): void {
  // Gives the diagram the neighbours of XY matrices, which come from a service of their own and
  // not from a management class.
  setDiagramNeighbours(xyMatrixNeighbours);
  // A row with `squareUntil` gets the class for shapes that stay square, and any other row the
  // plain outline class. Contents that are absent add an empty list, so their type isn't
  // registered at all. The management for types that aren't found is passed separately, outside
  // the list.
  registerShapes(
    [
      ...rows.map((row) =>
        row.squareUntil ? new SquareShapeManagement(row) : new OutlineShapeManagement(row),
      ),
      new DocArcManagement(),
      new LineBoxManagement(),
      new PathDataManagement(),
      new GenericShapeManagement(),
      new FreeDrawingManagement(),
      new ComplexManagement(),
      new ImageManagement(),
      new SpringManagement(),
      new AxisManagement(),
      new XyMatrixManagement(),
      ...(plots ? [new PlotManagement(plots)] : []),
      ...(charts ? [new ChartManagement(charts)] : []),
      ...(figures ? [new FigureManagement(figures)] : []),
    ],
    new NotFoundManagement(),
  );
}
