/*
 * Lists the kinds of plot on offer, each with its label and the shape type it needs, and draws the
 * icon of a kind. getPlotKinds filters the list anew at each call, so a kind appears as soon as
 * its shape type is in the registry.
 */
import type { ReactNode } from "react";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { chartIcons } from "../../diagram-shapes/chartIcons.ts";
import type { PlotKind } from "./types.ts";

interface PlotKindEntry {
  readonly kind: PlotKind;
  readonly label: string;
  /** Of the shape that draws it. */
  readonly shapeType: string;
}

/**
 * Many kinds share the type "plotly", so they appear or disappear together. The filter keeps the
 * order given here.
 */
const entries: readonly PlotKindEntry[] = [
  { kind: "function", label: "Function Plot", shapeType: "plot" },
  { kind: "3d-func", label: "Function 3d Plot", shapeType: "plotly" },
  { kind: "xymatrix", label: "XyMatrix (Comm.)", shapeType: "xymatrix" },
  { kind: "scatter", label: "Scatter Plot", shapeType: "plotly" },
  { kind: "line", label: "Line Plot", shapeType: "plotly" },
  { kind: "area", label: "Area Plot", shapeType: "plotly" },
  { kind: "contour", label: "Contour Plot", shapeType: "plotly" },
  { kind: "heatmap", label: "Heatmap Plot", shapeType: "plotly" },
  { kind: "pie", label: "Pie Plot", shapeType: "plotly" },
  { kind: "bar", label: "Bar Plot", shapeType: "plotly" },
  { kind: "surface", label: "Surface 3d Plot", shapeType: "plotly" },
  { kind: "scatter3d", label: "Scatter 3d Plot", shapeType: "plotly" },
  { kind: "mesh3d", label: "Mesh 3d Plot", shapeType: "plotly" },
];

/** Those whose shapes are there. */
export const getPlotKinds = (): readonly PlotKindEntry[] =>
  entries.filter(({ shapeType }) => compositeShapeRegistry.hasType(shapeType));

/**
 * The stroke follows the text colour around it. Screen readers skip the icon, so the name has to
 * come from text beside it.
 */
export const PlotKindIcon = ({ kind }: { readonly kind: PlotKind }): ReactNode => (
  <svg
    width={23}
    height={20}
    viewBox="0 0 23 20"
    fill="none"
    stroke="currentColor"
    strokeLinejoin="round"
    aria-hidden="true"
  >
    <path d={chartIcons[kind]} />
  </svg>
);
