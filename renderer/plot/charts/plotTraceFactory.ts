import type { CompositeShapeEntity } from "../../diagram/types.ts";
import type { Box, Point } from "../../model/types.ts";
import type { ChartKind, PlotlyData } from "./types.ts";

/** Makes the records of new charts and of new function plots. */
export const plotTraceFactory = {
  /** Nothing for a text that is no kind of chart. */
  create(_kind: ChartKind | (string & {})): PlotlyData | undefined {
    return undefined;
  },

  createFunctionPlot(shape: CompositeShapeEntity, _box: Box, _origin: Point): CompositeShapeEntity {
    return shape;
  },
};
