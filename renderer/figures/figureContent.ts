import type { FigureContent } from "../diagram-shapes/shapeContents.ts";
import { ScientificFigureDialog } from "./dialog/ScientificFigureDialog.tsx";
import { ScientificFigureDrawing } from "./ScientificFigureDrawing.tsx";
import { showFigureGeometry } from "./showFigureGeometry.ts";

/** What the shape library needs to offer figures as shapes. */
export const figureContent: FigureContent = {
  computeFigureGeometry: (shape) => showFigureGeometry(shape),
  Drawing: ScientificFigureDrawing,
  Dialog: ScientificFigureDialog,
};
