/*
 * Shows a menu of panels and turns each edit into new traces or a new layout, which it hands to
 * its owner. The figure lives in the props; the state holds only which panel, trace and axis are
 * selected. Style panels get the chart's own values beside those the engine has drawn with, so a
 * control can show a default that the chart doesn't store. Their edits return through changeTrace,
 * changeAxis or changeLayout, depending on what the panel is about.
 */
import { Component, type ReactNode } from "react";
import type {
  ChartDataSources,
  ChartLayout,
  ChartTrace,
} from "../../renderer/plot/charts/types.ts";
import { SelectBox } from "../../renderer/ui/controls/SelectBox.tsx";
import { chartTraces } from "../traceKinds.ts";
import { attributes } from "./attributes.ts";
import { axisRange } from "./axisRange.ts";
import { FieldPanel } from "./FieldPanel.tsx";
import {
  axisGroups,
  colorBarGroups,
  isForTraces,
  layoutGroups,
  legendGroups,
  traceGroups,
} from "./fields.ts";
import { findAxes } from "./findAxes.ts";
import { type PanelGroup, PanelMenu } from "./PanelMenu.tsx";
import { TracesPanel } from "./TracesPanel.tsx";

/** The chart as the engine draws it, with all its defaults. */
export interface FullFigure {
  /**
   * Read by the same index as the chart's own traces. It describes the last drawing, so for a
   * moment it can be longer or shorter than they are.
   */
  readonly traces: readonly object[];
  readonly layout: object;
}

interface ChartDefaultEditorProps {
  readonly traces: readonly ChartTrace[];
  readonly layout: ChartLayout;
  readonly full: FullFigure;
  readonly options: ChartDataSources["dataSourceOptions"];
  readonly onTracesChange: (traces: readonly ChartTrace[]) => void;
  readonly onLayoutChange: (layout: ChartLayout) => void;
}

/**
 * A selection may outlive what it points to. The render methods then fall back to the first choice
 * and leave the state as it is.
 */
interface ChartDefaultEditorState {
  readonly panel: string;
  readonly traceIndex: number;
  readonly axis?: string | undefined;
}

const firstPanel = "Structure/Traces";

/** The panels beside the chart: where its data come from, and how it looks. */
export class ChartDefaultEditor extends Component<
  ChartDefaultEditorProps,
  ChartDefaultEditorState
> {
  override state: ChartDefaultEditorState = { panel: firstPanel, traceIndex: 0 };

  /**
   * The chart's own name comes first, then the one the engine gave, and last a number counted from
   * one: index 1 is "Trace 2".
   */
  private readonly getTraceName = (index: number): string =>
    String(
      this.props.traces[index]?.name ??
        attributes.get(this.props.full.traces[index], "name") ??
        `Trace ${index + 1}`,
    );

  private readonly changeTrace = (index: number, path: string, value: unknown): void => {
    const { layout, onLayoutChange, onTracesChange, traces } = this.props;
    // Orientation concerns the whole chart and not one trace: turnBars swaps the columns of x and
    // y, so the settings of the two axes have to change places as well. A title set on xaxis thus
    // follows its values to yaxis. Choosing the present orientation again must not swap anything
    // and takes the ordinary way below.
    if (path === "orientation" && value !== traces[index]?.orientation) {
      const { xaxis, yaxis } = layout;
      onLayoutChange(attributes.setAll(layout, { xaxis: yaxis, yaxis: xaxis }));
      onTracesChange(chartTraces.turnBars(traces, value));
      return;
    }
    const trace = attributes.set(traces[index] as ChartTrace, path, value);
    // An automatic scale would go on ruling.
    const next = path === "colorscale" ? { ...trace, autocolorscale: false } : trace;
    // Only the edited trace is a new object; the others keep their identity in the new array.
    onTracesChange(traces.with(index, next));
  };

  private readonly changeLayout = (path: string, value: unknown): void =>
    this.props.onLayoutChange(attributes.set(this.props.layout, path, value));

  /**
   * Either part may be missing, as when the layout says nothing about an axis. An empty object
   * then stands in, so that changeAxis has something to write to.
   */
  private getAxis(path: string) {
    const { full, layout } = this.props;
    const own = (attributes.get(layout, path) as object | undefined) ?? {};
    const drawn = (attributes.get(full.layout, path) as object | undefined) ?? {};
    return { own, drawn, range: axisRange.find(own, drawn) };
  }

  /**
   * The new settings are worked out from the range in force, which may come from the drawing
   * alone, and are written into the axis's own settings. Without changes from axisRange the layout
   * isn't touched.
   */
  private changeAxis(path: string, field: string, value: unknown): void {
    const { own, range } = this.getAxis(path);
    const changes = axisRange.change(range, field, value);
    const { layout, onLayoutChange } = this.props;
    if (changes) onLayoutChange(attributes.set(layout, path, attributes.setAll(own, changes)));
  }

  private getPanels(): readonly PanelGroup[] {
    const { full, traces } = this.props;
    // The key counts and not its value, so a legend that is switched off keeps the panel in which
    // it can be switched on.
    const hasLegend = full.traces.some((trace) => "showlegend" in trace);
    return [
      { group: "Structure", names: ["Traces"] },
      {
        group: "Style",
        names: [
          "General",
          ...(traces.length > 0 ? ["Traces"] : []),
          ...(findAxes(full.layout).length > 0 ? ["Axes"] : []),
          ...(hasLegend ? ["Legend"] : []),
          ...(this.findColorBars().length > 0 ? ["Color Bars"] : []),
        ],
      },
    ];
  }

  /**
   * Here too the key counts, so a hidden color bar stays in the list. An index without a trace in
   * the props is left out: with three drawn traces and two remaining ones, index 2 goes.
   */
  private findColorBars = (): readonly number[] =>
    this.props.full.traces.flatMap((trace, index) =>
      "showscale" in trace && this.props.traces[index] ? [index] : [],
    );

  override render(): ReactNode {
    const panels = this.getPanels();
    // A panel can vanish while it is selected, such as the legend's when its traces are removed.
    // The first panel is shown meanwhile, and the selected one returns when it is offered again.
    const isThere = panels.some(({ group, names }) =>
      names.some((name) => `${group}/${name}` === this.state.panel),
    );
    const panel = isThere ? this.state.panel : firstPanel;
    return (
      <div className="chart-panels">
        <PanelMenu
          panels={panels}
          selected={panel}
          onSelect={(next) => this.setState({ panel: next })}
        />
        <div className="chart-panel" role="tabpanel" aria-label={panel}>
          {this.renderPanel(panel)}
        </div>
      </div>
    );
  }

  private renderPanel(panel: string): ReactNode {
    const { full, layout, onTracesChange, options, traces } = this.props;
    const layoutPanel = { record: layout, full: full.layout, onChange: this.changeLayout };
    // These names must equal the group and name from getPanels, joined by a slash. One that
    // doesn't match would end in the default branch and show the traces panel.
    switch (panel) {
      case "Style/General":
        return (
          <FieldPanel
            {...layoutPanel}
            groups={layoutGroups.filter((group) => isForTraces(group, traces))}
          />
        );
      case "Style/Traces":
        return this.renderTraceFields(
          traces.map((_, index) => index),
          traceGroups,
        );
      case "Style/Color Bars":
        return this.renderTraceFields(this.findColorBars(), colorBarGroups);
      case "Style/Legend":
        return <FieldPanel {...layoutPanel} groups={legendGroups} />;
      case "Style/Axes":
        return this.renderAxisFields();
      default:
        return (
          <TracesPanel
            traces={traces}
            options={options}
            getTraceName={this.getTraceName}
            onTracesChange={onTracesChange}
          />
        );
    }
  }

  /**
   * Shows the fields of one trace, with a selector if there are several to choose from. The index
   * serves as key, so that switching traces builds new controls and nothing half typed passes from
   * one trace to the next.
   */
  private renderTraceFields(indexes: readonly number[], groups: typeof traceGroups): ReactNode {
    const { full, traces } = this.props;
    // With indexes [1, 2] and a stored traceIndex of 0, trace 1 is shown. An empty list gives
    // undefined, and the panel stays blank.
    const index = indexes.includes(this.state.traceIndex) ? this.state.traceIndex : indexes[0];
    const trace = index === undefined ? undefined : traces[index];
    if (index === undefined || !trace) return null;
    return (
      <>
        {indexes.length > 1 && (
          <SelectBox
            ariaLabel="Trace"
            width={230}
            data={indexes.map((key) => ({ key, value: this.getTraceName(key) }))}
            value={index}
            onChange={(traceIndex) => this.setState({ traceIndex: Number(traceIndex) })}
          />
        )}
        <FieldPanel
          key={index}
          groups={groups.filter((group) => isForTraces(group, [trace]))}
          record={trace}
          full={full.traces[index]}
          onChange={(path, value) => this.changeTrace(index, path, value)}
        />
      </>
    );
  }

  private renderAxisFields(): ReactNode {
    const axes = findAxes(this.props.full.layout);
    // The stored axis may be gone from the drawing, and then the first one is shown. getPanels
    // offers this panel only if findAxes has found an axis, so the empty path is not reached from
    // there.
    const { path = "" } = axes.find((axis) => axis.path === this.state.axis) ?? axes[0] ?? {};
    const { drawn, own, range } = this.getAxis(path);
    return (
      <>
        <SelectBox
          ariaLabel="Axis"
          width={230}
          data={axes.map((axis) => ({ key: axis.path, value: axis.label }))}
          value={path}
          onChange={(axis) => this.setState({ axis })}
        />
        <FieldPanel
          key={path}
          groups={axisGroups}
          record={{ ...own, range: axisRange.getEnds(range) }}
          full={drawn}
          onChange={(field, value) => this.changeAxis(path, field, value)}
        />
      </>
    );
  }
}
