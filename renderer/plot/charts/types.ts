// The records of data charts and 3D function plots, stored with their shape in a diagram. Traces and
// layouts follow the Plotly figure schema; only what is read here is typed.

import type { CompositeShapeEntity } from "../../diagram/types.ts";
import type { Plot3dAxes, Plot3dExpression } from "../plot3d/types.ts";

export type PlotlyData = DataChart | Function3dPlot;

export type ChartKind = PlotlyData["type"];

export type DataChartKind =
  | "scatter"
  | "line"
  | "area"
  | "bar"
  | "contour"
  | "heatmap"
  | "pie"
  | "surface"
  | "mesh3d"
  | "scatter3d";

export interface DataChart {
  /** What the chart was made as. Its traces may have become others since. */
  readonly type: DataChartKind;
  readonly traces: readonly ChartTrace[];
  readonly layout: ChartLayout;
  readonly jexcelSource: SpreadsheetSource;
  /** Cell name to the last value of its formula, unless that is empty. */
  readonly calculatedMap?: CalculatedMap | undefined;
}

export interface Function3dPlot {
  readonly type: "3d-func";
  readonly expressions: readonly Plot3dExpression[];
  readonly layout: ChartLayout;
  readonly axes: Plot3dAxes;
}

export interface ChartShape<Data extends PlotlyData = PlotlyData> extends CompositeShapeEntity {
  readonly type: "plotly";
  readonly plotlyData: Data;
}

/**
 * An attribute such as `x` may have a partner `xsrc` that names a column of the spreadsheet ("A"), or
 * several. Its numbers are then taken from there when the chart is drawn.
 */
export interface ChartTrace {
  readonly type: string;
  readonly [attribute: string]: unknown;
}

export interface ChartLayout {
  readonly [attribute: string]: unknown;
}

export interface SpreadsheetSource {
  /** Rows of cell texts; that of a formula begins with "=". */
  readonly data: readonly (readonly CellText[])[];
  readonly columns: readonly SpreadsheetColumn[];
}

/** Charts of other origin may hold plain numbers. */
export type CellText = string | number | null | undefined;

interface SpreadsheetColumn {
  /** In pixels. */
  readonly width?: number | string | undefined;
  readonly [attribute: string]: unknown;
}

export type CalculatedMap = { readonly [cellName: string]: CellValue };

/** Undefined is a gap. */
export type CellValue = number | string | undefined;

export type ColumnValues = { readonly [columnName: string]: readonly CellValue[] };

export interface ChartDataSources {
  readonly dataSources: ColumnValues;
  readonly dataSourceOptions: readonly { readonly value: string; readonly label: string }[];
}

/** What the page and the chart editor in its frame tell each other, as JSON text. */
export type ChartEditorMessage = DialogMessage | ChartPageMessage;

export type DialogMessage =
  | ({ readonly action: "plotly_set_data" } & EditedChart)
  | { readonly action: "plotly_request_data" };

export type ChartPageMessage =
  | {
      readonly action:
        | "plotly_loaded"
        | "plotly_data_loaded"
        | "plotly_load_error"
        | "plotly_changed"
        /** The keyboard goes back to the dialog. */
        | "plotly_left";
    }
  | ({ readonly action: "plotly_data_received" } & EditedChart);

/** All of a data chart that the chart editor changes. */
export type EditedChart = Omit<DataChart, "type">;
