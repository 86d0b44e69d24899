/*
 * Hands sampled points to the chart as scatter traces, in the order in which they came. A curve is
 * a line whose colour is either fixed or follows z, and a point list becomes separate markers or a
 * single connected line. Defaults for width, size and symbol are filled in here, those for colours
 * by traceColors.
 */
import type { ChartTrace } from "../../charts/types.ts";
import type { PointColumns } from "../../worker/types.ts";
import type { ParametricCurveItem, PointListItem } from "../types.ts";
import { traceColors } from "./traceColors.ts";

/** A curve is coloured by its height, unless it has a single colour. */
export const ParametricCurveTraceBuilder = {
  build({ lineStyle }: ParametricCurveItem, { x, y, z }: PointColumns): readonly ChartTrace[] {
    const scale = lineStyle?.colorScale;
    // Given the column z as its colour, the chart looks up each point in the colorscale; a string
    // colours the whole line. An absent lineStyle counts as no single colour.
    const color = traceColors.isSingleColor(scale)
      ? { color: traceColors.getColor(scale.value) }
      : { color: z, colorscale: traceColors.resolveColorScale(scale) };
    return [
      {
        type: "scatter3d",
        mode: "lines",
        x,
        y,
        z,
        showlegend: false,
        hoverinfo: "x+y+z",
        line: { width: lineStyle?.width ?? 5, autocolorscale: false, ...color },
      },
    ];
  },
};

/** Marks, or one line through all points. */
export const PointListTraceBuilder = {
  build(item: PointListItem, { x, y, z }: PointColumns): readonly ChartTrace[] {
    const { markerSymbol = "circle", size = 6 } = item;
    const common = { type: "scatter3d", x, y, z, hoverinfo: "x+y+z", showlegend: false };
    const color = traceColors.getColor(item.color);
    // "line" is not a symbol the chart knows, so it selects another mode, and size becomes the
    // width of the line.
    if (markerSymbol === "line") {
      return [{ ...common, mode: "lines", line: { width: size, color } }];
    }
    const border = { color: "rgb(204, 204, 204)", width: 1 };
    return [
      { ...common, mode: "markers", marker: { symbol: markerSymbol, size, color, line: border } },
    ];
  },
};
