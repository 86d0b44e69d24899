/*
 * Connects stored function plots to the diagram's shape library. Creation is handed on to
 * `plotTraceFactory`, and drawing turns the record of the shape into the props of
 * `FunctionPlotView`, with defaults for what the record lacks.
 */
import type { ReactNode } from "react";
import type { PlotContent, PlotViewProps } from "../diagram-shapes/shapeContents.ts";
import { buildPlotInfo } from "./buildPlotInfo.ts";
import { plotTraceFactory } from "./charts/plotTraceFactory.ts";
import { FunctionPlotView } from "./FunctionPlotView.tsx";
import type { FunctionPlotShape, PlotExpression, PlotVariable } from "./types.ts";

// One list for all, since a plot is sampled anew when it gets another one.
const noExpressions: readonly PlotExpression[] = [];
/**
 * An inline `[]` would be a new list at each render, and the plot would be sampled again each
 * time.
 */
const noVariables: readonly PlotVariable[] = [];

/** What the diagram's shape library asks of function plots. */
export const functionPlotContent: PlotContent = {
  createFunctionPlot: plotTraceFactory.createFunctionPlot,
  View: FunctionPlotContent,
};

function FunctionPlotContent(props: PlotViewProps): ReactNode {
  const { height, isDark, isTurned, shape, styleId, width } = props;
  // The cast checks nothing at run time; functions, variables and settings may be absent and get
  // their defaults below.
  const { axes, functions, settings, variables } = shape as FunctionPlotShape;
  return (
    <FunctionPlotView
      styleId={styleId}
      plotInfo={buildPlotInfo(axes, { width, height, isDark })}
      expressions={functions ?? noExpressions}
      variables={variables ?? noVariables}
      shapeView={{ p1: { x: 0, y: 0 }, p2: { x: width, y: height } }}
      delta={{ x: settings?.centerXDelta ?? 0, y: settings?.centerYDelta ?? 0 }}
      isDark={isDark}
      isTurned={isTurned}
    />
  );
}
