import { Component, type ReactNode } from "react";
import type { Box, Point } from "../model/records/types.ts";
import { createAxisLines } from "./axes/axisLine.ts";
import { PlotAxesView } from "./axes/PlotAxesView.tsx";
import { PlotGrid } from "./axes/PlotGrid.tsx";
import { FunctionPlotRequester } from "./FunctionPlotRequester.tsx";
import { PlotSettingsBuilder } from "./PlotSettingsBuilder.ts";
import type { PlotInfo } from "./plotInfo.ts";
import type { PlotError, PlotExpression, PlotVariable } from "./types.ts";

interface FunctionPlotViewProps {
  /** Unique in the page. */
  readonly styleId: string;
  readonly plotInfo: PlotInfo;
  readonly expressions: readonly PlotExpression[];
  readonly variables: readonly PlotVariable[];
  /** Where the plot stands in the drawing around it. */
  readonly shapeView: Box;
  /** The origin, from the box's left edge to the right and from its bottom edge downwards. */
  readonly delta: Point;
  readonly isDark: boolean;
  readonly isTurned?: boolean;
  readonly onRendered?: ((errors: readonly PlotError[]) => void) | undefined;
  /** In the preview of the settings one can click into a phase portrait. */
  readonly inSettingArea?: boolean;
}

/** Draws a function plot as SVG: grid, axes, and what is plotted. */
export class FunctionPlotView extends Component<FunctionPlotViewProps> {
  private readonly settingsBuilder = new PlotSettingsBuilder();

  private buildMathPlotSettings() {
    const { delta, plotInfo, shapeView } = this.props;
    const { axes, xAxis, yAxis } = plotInfo;
    return this.settingsBuilder.build(
      shapeView,
      axes.axisType,
      xAxis.scale,
      yAxis.scale,
      delta.x,
      delta.y,
    );
  }

  override render(): ReactNode {
    const { isDark, isTurned, plotInfo } = this.props;
    const settings = this.buildMathPlotSettings();
    const { view } = settings;
    // A box that is dragged to nothing has no range to show.
    if (!(view.viewWidth > 2 && view.viewHeight > 2)) return null;
    const axes = createAxisLines(plotInfo, settings, isTurned);
    return (
      <g>
        <PlotGrid {...axes} box={view} isDark={isDark} />
        <PlotAxesView
          {...axes}
          info={plotInfo}
          settings={settings}
          ground={isDark ? "#1e1e1e" : "#fff"}
          plot={
            <FunctionPlotRequester
              key="plot"
              settings={settings}
              expressions={this.props.expressions}
              variables={this.props.variables}
              onRendered={this.props.onRendered}
              styleId={this.props.styleId}
              inSettingArea={this.props.inSettingArea}
            />
          }
        />
      </g>
    );
  }
}
