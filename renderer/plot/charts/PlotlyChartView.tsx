/*
 * Turns a stored data chart into a figure: its spreadsheet becomes named columns, the traces take
 * the columns they name, and the merged traces go to the picture together with the stored layout.
 */
import { useMemo } from "react";
import { ChartPicture } from "./ChartPicture.tsx";
import { spreadsheetSourceConverter } from "./spreadsheetSourceConverter.ts";
import { traceSourceMerger } from "./traceSourceMerger.ts";
import type { ChartShape, DataChart } from "./types.ts";

interface PlotlyChartViewProps {
  readonly plotly: ChartShape<DataChart>;
  readonly isDark: boolean;
}

/** A data chart in a document. */
export function PlotlyChartView({ isDark, plotly }: PlotlyChartViewProps) {
  const { calculatedMap, jexcelSource, layout, traces } = plotly.plotlyData;
  const merged = useMemo(() => {
    const { dataSources } = spreadsheetSourceConverter.spreadsheetToDataSources(
      jexcelSource,
      calculatedMap,
    );
    return traceSourceMerger.mergeTraces(traces, dataSources);
  }, [calculatedMap, jexcelSource, traces]);
  // A switch of `isDark` alone hands on the identical figure object, since neither the traces nor
  // the layout have changed.
  const figure = useMemo(() => ({ traces: merged, layout }), [merged, layout]);
  return <ChartPicture figure={figure} isDark={isDark} positionData={plotly.data} />;
}
