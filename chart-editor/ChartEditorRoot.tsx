import { Component, createRef, type ReactNode } from "react";
import { logService } from "../renderer/model/logService.ts";
import { type ChartChanges, ChartPlotArea } from "../renderer/plot/charts/ChartPlotArea.tsx";
import { notebookOrigin, readMessage } from "../renderer/plot/charts/chartEditorMessages.ts";
import { chartFigure } from "../renderer/plot/charts/chartFigure.ts";
import { loadChartEngine } from "../renderer/plot/charts/loadChartEngine.ts";
import { traceSourceMerger } from "../renderer/plot/charts/traceSourceMerger.ts";
import type {
  ChartLayout,
  ChartPageMessage,
  ChartTrace,
  DialogMessage,
  EditedChart,
  SpreadsheetSource,
} from "../renderer/plot/charts/types.ts";
import { chartSpreadsheetConverter } from "./chartSpreadsheetConverter.ts";
import { attributes } from "./panels/attributes.ts";
import { ChartDefaultEditor, type FullFigure } from "./panels/ChartDefaultEditor.tsx";
import { FormulaEngine } from "./sheet/FormulaEngine.ts";
import { SpreadsheetGrid } from "./sheet/SpreadsheetGrid.tsx";
import { chartTraces } from "./traceKinds.ts";

interface ChartEditorRootState {
  readonly traces: readonly ChartTrace[];
  readonly layout: ChartLayout;
  readonly jexcelSource: SpreadsheetSource;
  readonly sources: ReturnType<typeof chartSpreadsheetConverter.spreadsheetToDataSources>;
  readonly full: FullFigure;
  /** A chart has come. */
  readonly isReady: boolean;
}

/**
 * A chart, its spreadsheet and its panels. The chart comes from the notebook around the frame, and
 * goes back to it when it asks.
 */
export class ChartEditorRoot extends Component<object, ChartEditorRootState> {
  override state: ChartEditorRootState = {
    traces: [],
    layout: {},
    jexcelSource: { data: [[]], columns: [] },
    sources: { dataSources: {}, dataSourceOptions: [], calculatedMap: {} },
    full: { traces: [], layout: {} },
    isReady: false,
  };
  private readonly grid = createRef<SpreadsheetGrid>();
  /** The traces with their data, as long as neither has changed. */
  private merged: { readonly cause: readonly unknown[]; readonly traces: readonly ChartTrace[] } = {
    cause: [],
    traces: [],
  };

  override componentDidMount(): void {
    window.addEventListener("message", this.handleMessage);
    this.send({ action: "plotly_loaded" });
    // On their way before there is a chart to draw; who needs them hears of a failure.
    Promise.all([loadChartEngine(), FormulaEngine.load()]).catch(() => {});
  }

  override componentWillUnmount(): void {
    window.removeEventListener("message", this.handleMessage);
  }

  private send(message: ChartPageMessage): void {
    window.parent.postMessage(JSON.stringify(message), notebookOrigin);
  }

  private readonly handleMessage = (event: MessageEvent): void => {
    const sender = { window: window.parent, origin: notebookOrigin };
    const message = readMessage<DialogMessage>(event, sender, dialogActions);
    if (message?.action === "plotly_set_data") this.load(message);
    if (message?.action === "plotly_request_data") {
      this.send({ action: "plotly_data_received", ...this.getChart() });
    }
  };

  private async load(chart: EditedChart): Promise<void> {
    try {
      await loadChartEngine();
      await this.grid.current?.setData(chart.jexcelSource);
      const { layout, traces } = chartFigure.copy(chart);
      this.setState({ traces, layout, isReady: true });
      this.readSheet(chart.jexcelSource);
      this.send({ action: "plotly_data_loaded" });
    } catch (error) {
      logService.warn(error);
      this.reportFailure();
    }
  }

  private readonly reportFailure = (): void => this.send({ action: "plotly_load_error" });

  private readonly readSheet = (jexcelSource: SpreadsheetSource): void => {
    const grid = this.grid.current;
    if (!grid) return;
    const sources = chartSpreadsheetConverter.spreadsheetToDataSources(jexcelSource, grid);
    this.setState({ jexcelSource, sources });
  };

  /** Also with what was typed a moment ago. */
  private getChart(): EditedChart {
    const { layout, traces } = this.state;
    const grid = this.grid.current as SpreadsheetGrid;
    const jexcelSource = grid.getData();
    const { calculatedMap } = chartSpreadsheetConverter.spreadsheetToDataSources(
      jexcelSource,
      grid,
    );
    return { traces: chartTraces.extractTracesInfo(traces), layout, jexcelSource, calculatedMap };
  }

  private getMergedTraces(): readonly ChartTrace[] {
    const cause = [this.state.traces, this.state.sources];
    if (cause.some((value, index) => value !== this.merged.cause[index])) {
      const traces = traceSourceMerger.mergeTraces(
        this.state.traces,
        this.state.sources.dataSources,
      );
      this.merged = { cause, traces };
    }
    return this.merged.traces;
  }

  private readonly changeTraces = (traces: readonly ChartTrace[]): void =>
    this.setState({ traces });
  private readonly changeLayout = (layout: ChartLayout): void => this.setState({ layout });

  // What the user changes in the chart itself

  private readonly handleRelayout = (changes: ChartChanges): void =>
    this.setState(({ layout }) => ({ layout: attributes.setAll(layout, changes) }));

  private readonly handleRestyle = (changes: ChartChanges, indexes: readonly number[]): void =>
    this.setState(({ traces }) => ({
      traces: traces.map((trace, traceIndex) => {
        const position = indexes.indexOf(traceIndex);
        if (position < 0) return trace;
        return Object.entries(changes).reduce(
          (changed, [path, value]) =>
            attributes.set(changed, path, Array.isArray(value) ? value[position] : value),
          trace,
        );
      }),
    }));

  override render(): ReactNode {
    const { full, isReady, layout, sources, traces } = this.state;
    return (
      <div className="chart-editor">
        <ChartDefaultEditor
          traces={traces}
          layout={layout}
          full={full}
          options={sources.dataSourceOptions}
          onTracesChange={this.changeTraces}
          onLayoutChange={this.changeLayout}
        />
        <div className="chart-preview">
          {isReady && (
            <ChartPlotArea
              traces={this.getMergedTraces()}
              layout={layout}
              isEditable
              onRelayout={this.handleRelayout}
              onRestyle={this.handleRestyle}
              onDrawn={({ _fullData, _fullLayout }) =>
                this.setState({ full: { traces: _fullData, layout: _fullLayout } })
              }
              onFailed={this.reportFailure}
            />
          )}
        </div>
        <SpreadsheetGrid ref={this.grid} onDataChange={this.readSheet} />
      </div>
    );
  }
}

const dialogActions: readonly DialogMessage["action"][] = [
  "plotly_set_data",
  "plotly_request_data",
];
