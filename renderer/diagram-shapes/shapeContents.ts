import type { ComponentType, CSSProperties } from "react";
import type { CompositeShapeEntity } from "../diagram/types.ts";
import type { FigureGeometry, FigureShape } from "../figures/types.ts";
import type { Box, PageSettings, Point } from "../model/records/types.ts";

/**
 * What plots, charts and scientific figures hold is drawn elsewhere; the library only gives it a
 * box in the diagram. A type is there once its content is.
 */
export interface ShapeContents {
  readonly plots?: PlotContent | undefined;
  readonly charts?: ChartContent | undefined;
  readonly figures?: FigureContent | undefined;
}

export interface PlotContent {
  /** The shape with everything a new plot starts with; the origin is measured in the box. */
  createFunctionPlot(shape: CompositeShapeEntity, box: Box, origin: Point): CompositeShapeEntity;
  readonly View: ComponentType<PlotViewProps>;
}

export interface PlotViewProps {
  readonly shape: CompositeShapeEntity;
  /** Of the drawing, which begins at its own (0, 0). */
  readonly width: number;
  readonly height: number;
  readonly styleId: string;
  /** Whether the page is dark. */
  readonly isDark: boolean;
  /** Whether the drawing stands askew. */
  readonly isTurned: boolean;
}

export interface ChartContent {
  /** The record of a new chart; nothing for an unknown kind. */
  create(kind: string): object | undefined;
}

/** What the layer that draws the charts over a diagram is told. */
export type ChartNotice =
  | { readonly type: "change"; readonly plotly: CompositeShapeEntity }
  | { readonly type: "remove"; readonly id: string };

export interface FigureContent {
  /** In the diagram's coordinates. */
  computeFigureGeometry(shape: FigureShape): Pick<FigureGeometry, "paths" | "points">;
  readonly Drawing: ComponentType<{
    readonly shape: FigureShape;
    readonly style: CSSProperties;
    readonly pageSettings: PageSettings | undefined;
  }>;
  readonly Dialog: ComponentType<{
    readonly shape: FigureShape;
    readonly pageSettings: PageSettings | undefined;
    onCancel(): void;
    /** With the place that the drawing takes with its labels, once it is measured. */
    onConfirm(data: FigureShape["data"], drawn: Box | undefined): void;
  }>;
}
