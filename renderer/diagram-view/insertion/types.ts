import type { ChartKind } from "../../plot/charts/types.ts";

/** What a new diagram can hold. */
export type PlotKind = "function" | "xymatrix" | ChartKind;
export type DrawingKind = "drawing" | PlotKind;

/** What a new diagram begins with. The definition of diagrams makes it. */
export type DiagramRequest =
  | { readonly type: "function-plot"; readonly diagramWidth: number }
  | { readonly type: "xymatrix-request"; readonly diagramWidth: number }
  | { readonly type: "plotly-request"; readonly plotType: string; readonly diagramWidth: number };
