import { logService } from "../model/environment/logService.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { PageSettings } from "../model/records/types.ts";
import { computeFigureGeometry } from "./computeFigureGeometry.ts";
import type { FigureGeometry, FigureShape } from "./types.ts";

/**
 * The geometry for whatever shows or writes a document. Should its template fail for the stored
 * values, the figure is an empty dashed box, and the rest of the document is still there.
 */
export function showFigureGeometry(
  shape: FigureShape,
  pageSettings?: PageSettings,
  withoutLayout?: boolean,
): FigureGeometry {
  try {
    return computeFigureGeometry(shape, pageSettings, withoutLayout);
  } catch (error) {
    logService.warn(error);
    const lines = geometry.pointsToLines(geometry.getPointsRect(shape.data));
    return { fontSize: 1, paths: [{ lines, auxiliary: true }], labels: [], points: [] };
  }
}
