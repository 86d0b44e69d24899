/*
 * Holds one chart under edit and exchanges it by messages with the window around the frame. A
 * chart arrives in load, which fills the sheet first and then puts sources, traces and layout into
 * the state; the panels, the drawn chart and the sheet report their changes back into that same
 * state. Traces are stored by column identity, and deriveTraces turns them into names for the
 * panels and into data for the plot. When the notebook asks for the chart, getChart builds it from
 * the state and from the sheet as it is at that moment.
 */
import { Component, createRef, type ReactNode } from "react";
import { logService } from "../renderer/model/environment/logService.ts";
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
import { classNames } from "../renderer/ui/dom/classNames.ts";
import { chartSpreadsheetConverter } from "./chartSpreadsheetConverter.ts";
import { columnReferences } from "./columnReferences.ts";
import { attributes } from "./panels/attributes.ts";
import { axisRange } from "./panels/axisRange.ts";
import { ChartDefaultEditor, type FullFigure } from "./panels/ChartDefaultEditor.tsx";
import { loadFormulas } from "./sheet/FormulaEngine.ts";
import { SpreadsheetGrid } from "./sheet/SpreadsheetGrid.tsx";
import { chartTraces } from "./traceKinds.ts";

type Rows = SpreadsheetSource["data"];

interface ChartEditorRootProps {
  /** Whether the page on which the chart stands is dark. */
  readonly isDark: boolean;
}

interface ChartEditorRootState {
  /** They name columns by their identity. */
  readonly traces: readonly ChartTrace[];
  /**
   * The place in this array is the column's present place in the sheet: with [1, 9, 2], identity 2
   * is column "C".
   */
  readonly columnIds: readonly number[];
  readonly layout: ChartLayout;
  readonly sources: ReturnType<typeof chartSpreadsheetConverter.spreadsheetToDataSources>;
  /**
   * What the last drawing handed to onDrawn. It is empty until then, so panels that depend on
   * drawn axes or legends are not offered before the first drawing.
   */
  readonly full: FullFigure;
  /** A chart has come. */
  readonly isReady: boolean;
}

interface DerivedTraces {
  /**
   * The traces and sources from which the other two were made, compared by reference.
   */
  readonly cause: readonly unknown[];
  /** With the names of their columns, for the panels. */
  readonly named: readonly ChartTrace[];
  /** With their data, for the chart. */
  readonly merged: readonly ChartTrace[];
}

/**
 * A chart, its spreadsheet and its panels. The chart comes from the notebook around the frame, and
 * goes back to it when it asks.
 */
export class ChartEditorRoot extends Component<ChartEditorRootProps, ChartEditorRootState> {
  override state: ChartEditorRootState = {
    traces: [],
    columnIds: [],
    layout: {},
    sources: { dataSources: {}, dataSourceOptions: [], calculatedMap: {} },
    full: { traces: [], layout: {} },
    isReady: false,
  };
  private readonly grid = createRef<SpreadsheetGrid>();
  /** What the state says, as long as it says the same. */
  private derived: DerivedTraces = { cause: [], named: [], merged: [] };

  override componentDidMount(): void {
    window.addEventListener("message", this.handleMessage);
    window.addEventListener("keydown", this.leaveOnEscape);
    // Sent after the listeners are in place, so that an answer to it finds handleMessage
    // listening.
    this.send({ action: "plotly_loaded" });
    // On their way before there is a chart to draw; who needs them hears of a failure.
    Promise.all([loadChartEngine(), loadFormulas()]).catch(() => {});
  }

  /**
   * Tells the notebook of a change, judged by reference, so a handler has to put a new object in
   * the state for it to count. A change of full alone is not reported, as that comes from drawing
   * and not from an edit. The update that first sets isReady is left out too, because
   * previous.isReady is still false there.
   */
  override componentDidUpdate(_props: ChartEditorRootProps, previous: ChartEditorRootState): void {
    const { layout, sources, traces } = this.state;
    const isSame =
      layout === previous.layout && sources === previous.sources && traces === previous.traces;
    if (previous.isReady && !isSame) this.send({ action: "plotly_changed" });
  }

  override componentWillUnmount(): void {
    window.removeEventListener("message", this.handleMessage);
    window.removeEventListener("keydown", this.leaveOnEscape);
  }

  private send(message: ChartPageMessage): void {
    // The browser delivers this only if the parent window has the origin notebookOrigin.
    window.parent.postMessage(JSON.stringify(message), notebookOrigin);
  }

  /** In the sheet Tab goes from cell to cell. */
  private readonly leaveOnEscape = (event: KeyboardEvent): void => {
    // An Escape that a control has used for itself, and marked with preventDefault, does not leave
    // the editor.
    if (event.key === "Escape" && !event.defaultPrevented) this.send({ action: "plotly_left" });
  };

  /**
   * readMessage is given the expected window, its origin and the known actions. The load started
   * here is not awaited, because it catches its own errors and answers with a message of its own.
   */
  private readonly handleMessage = (event: MessageEvent): void => {
    const sender = { window: window.parent, origin: notebookOrigin };
    const message = readMessage<DialogMessage>(event, sender, dialogActions);
    if (message?.action === "plotly_set_data") this.load(message);
    if (message?.action === "plotly_request_data") {
      this.send({ action: "plotly_data_received", ...this.getChart() });
    }
  };

  /**
   * The order matters. The grid needs its data before readSheet asks it for column identities and
   * formula values, and readSheet has to queue those identities before changeTraces, whose updater
   * looks names up in them. Changed round, the names would be matched with the columns of the
   * former sheet. A step that throws ends in plotly_load_error instead of plotly_data_loaded.
   */
  private async load(chart: EditedChart): Promise<void> {
    try {
      await loadChartEngine();
      await this.grid.current?.setData(chart.jexcelSource);
      const { layout, traces } = chartFigure.copy(chart);
      this.readSheet(chart.jexcelSource);
      this.changeTraces(traces);
      this.setState({ layout, isReady: true });
      this.grid.current?.focus();
      this.send({ action: "plotly_data_loaded" });
    } catch (error) {
      logService.warn(error);
      this.send({ action: "plotly_load_error" });
    }
  }

  /**
   * Sets identities and sources in one update, so that they belong to the same state of the sheet.
   * The sources are a new object each time, which makes deriveTraces work anew and counts as a
   * change in componentDidUpdate.
   */
  private readonly readSheet = (jexcelSource: SpreadsheetSource): void => {
    const grid = this.grid.current;
    if (!grid) return;
    const sources = chartSpreadsheetConverter.spreadsheetToDataSources(jexcelSource, grid);
    this.setState({ columnIds: grid.getColumnIds(), sources });
  };

  /** Also with what was typed a moment ago. */
  private getChart(): EditedChart {
    const { layout } = this.state;
    // The ref is set here, because the grid is rendered unconditionally and messages are heard
    // only while this component is mounted.
    const grid = this.grid.current as SpreadsheetGrid;
    const traces = columnReferences.toNames(this.state.traces, grid.getColumnIds());
    const jexcelSource = grid.getData();
    // Computed from the grid's present data rather than taken from the state, so that the formula
    // values match the jexcelSource sent with them.
    const { calculatedMap } = chartSpreadsheetConverter.spreadsheetToDataSources(
      jexcelSource,
      grid,
    );
    return { traces: chartTraces.extractTracesInfo(traces), layout, jexcelSource, calculatedMap };
  }

  /**
   * Gives the same object until traces or sources change. The identities need no place in cause,
   * since readSheet sets them only together with new sources. The first call computes, because
   * cause starts empty and traces differ from undefined.
   */
  private deriveTraces(): DerivedTraces {
    const { columnIds, sources, traces } = this.state;
    const cause = [traces, sources];
    if (cause.some((value, index) => value !== this.derived.cause[index])) {
      const named = columnReferences.toNames(traces, columnIds);
      const merged = traceSourceMerger.mergeTraces(named, sources.dataSources);
      this.derived = { cause, named, merged };
    }
    return this.derived;
  }

  /**
   * Takes traces with column names, as the panels have them, and stores them by identity. The
   * updater form makes it use identities queued just before.
   */
  private readonly changeTraces = (named: readonly ChartTrace[]): void =>
    this.setState(({ columnIds }) => ({ traces: columnReferences.toIds(named, columnIds) }));
  private readonly changeLayout = (layout: ChartLayout): void => this.setState({ layout });

  private readonly followPaste = (before: Rows, after: Rows): void => {
    const { named } = this.deriveTraces();
    const traces = chartTraces.followData(named, before, after);
    // Getting the same array back means that the traces stay as they are, and the state is left
    // alone.
    if (traces !== named) this.changeTraces(traces);
  };

  /** The chart writes its numbers as the user does. */
  private readonly writeCommas = (): void =>
    this.setState(({ layout }) =>
      layout.separators === "," ? null : { layout: { ...layout, separators: "," } },
    );

  // What the user changes in the chart itself

  private readonly handleRelayout = (changes: ChartChanges): void =>
    this.setState(({ layout }) => ({
      layout: attributes.setAll(layout, axisRange.readZoom(changes)),
    }));

  /**
   * A value that is an array holds one entry for each of indexes, in their order. With indexes [2,
   * 0] and name ["x", "y"], trace 2 becomes "x" and trace 0 becomes "y", while trace 1 is returned
   * as the same object. A single value goes to each listed trace.
   */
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
    const { full, isReady, layout, sources } = this.state;
    // A drawing stores full and so renders once more; the cached result keeps merged the same
    // array in that pass. The plot waits for isReady, but the grid is there from the start,
    // because load fills it through its ref.
    const { merged, named } = this.deriveTraces();
    return (
      <div className="chart-editor">
        <ChartDefaultEditor
          traces={named}
          layout={layout}
          full={full}
          options={sources.dataSourceOptions}
          onTracesChange={this.changeTraces}
          onLayoutChange={this.changeLayout}
        />
        <div className={classNames("chart-preview", this.props.isDark && "chart-on-dark")}>
          {isReady && (
            <ChartPlotArea
              traces={merged}
              layout={layout}
              isDark={this.props.isDark}
              isEditable
              onRelayout={this.handleRelayout}
              onRestyle={this.handleRestyle}
              onDrawn={({ _fullData, _fullLayout }) =>
                this.setState({ full: { traces: _fullData, layout: _fullLayout } })
              }
            />
          )}
        </div>
        <SpreadsheetGrid
          ref={this.grid}
          onDataChange={this.readSheet}
          onPaste={this.followPaste}
          onDecimalComma={this.writeCommas}
        />
      </div>
    );
  }
}

/**
 * Each action here has its branch in handleMessage, so a new one needs both.
 */
const dialogActions: readonly DialogMessage["action"][] = [
  "plotly_set_data",
  "plotly_request_data",
];
