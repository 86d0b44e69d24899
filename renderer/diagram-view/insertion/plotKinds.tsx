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

const otherIcons: { readonly [kind: string]: string } = {
  function: "M11.5 2V18M2 11H21M3 7C5 1 8 1 11.5 9S18 18 20 12",
  xymatrix:
    "M2 2H7V6H2ZM16 2H21V6H16ZM2 14H7V18H2ZM16 14H21V18H16ZM7.5 4H15M13 2.5L15 4L13 5.5M4.5 6.5V13M3 11L4.5 13L6 11",
};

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
    <path d={otherIcons[kind] ?? chartIcons[kind]} />
  </svg>
);
