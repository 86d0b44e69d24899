import type { CompositeShapeEntity } from "../../diagram/types.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Box, Point } from "../../model/records/types.ts";
import { plot3dItemPresets } from "../plot3d/plot3dItemPresets.ts";
import type { FunctionPlotShape, PlotAxisSettings } from "../types.ts";
import { createSampleChart, sampleCharts } from "./sampleCharts.ts";
import type { DataChartKind, PlotlyData } from "./types.ts";

/** Makes the records of new charts and of new function plots. */
export const plotTraceFactory = {
  /** Nothing for a text that is no kind of chart. */
  create(kind: string): PlotlyData | undefined {
    if (kind === "3d-func") {
      return {
        type: "3d-func",
        expressions: [plot3dItemPresets.create("surface")],
        layout: { autosize: false, margin: { l: 1, r: 1, b: 1, t: 1 } },
        axes: { x: { range: "auto" }, y: { range: "auto" }, z: { range: "auto" } },
      };
    }
    return Object.hasOwn(sampleCharts, kind) ? createSampleChart(kind as DataChartKind) : undefined;
  },

  /** The origin is measured in the box, from its left edge and from its bottom edge downwards. */
  createFunctionPlot(shape: CompositeShapeEntity, box: Box, origin: Point): FunctionPlotShape {
    return {
      ...shape,
      type: "plot",
      data: box,
      settings: { centerXDelta: origin.x, centerYDelta: origin.y },
      axes: { xAxis: newAxis, yAxis: newAxis },
      functions: [
        {
          model: modelFactory.createOneTextEditor("4 * sin(x) + 5 * cos(x/2)"),
          style: { strokeColor: [74, 144, 226, 0.8], thickness: 2 },
        },
      ],
    };
  },
};

const newAxis: PlotAxisSettings = {
  settings: {
    axisThickness: 1,
    majorTextColor: [50, 50, 50],
    axisColor: [50, 50, 50],
    majorSteps: "auto",
    scale: 13,
  },
};
