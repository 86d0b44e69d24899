/*
 * Keeps the list of a diagram's charts and draws them, with at most one settings dialog beside
 * them. Notices of changes and removals wait in a queue until `processPlotly` folds them into the
 * state, while a request to edit sets the state at once. A dialog that ends with OK hands the
 * changed shape to the owner and leaves the list alone, so the picture changes only after a notice
 * brings the new shape back and the queue is processed.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import type { CompositeShapeEntity } from "../../diagram/types.ts";
import type { ChartNotice } from "../../diagram-shapes/shapeContents.ts";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { logService } from "../../model/environment/logService.ts";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { Function3dPlotDialog } from "../plot3d/Function3dPlotDialog.tsx";
import { Function3dPlotView } from "../plot3d/Function3dPlotView.tsx";
import type { Plot3dItemError } from "../plot3d/types.ts";
import { ChartPicture } from "./ChartPicture.tsx";
import { ChartSettingsDialog } from "./ChartSettingsDialog.tsx";
import { chartRecords } from "./chartRecords.ts";
import { PlotlyChartView } from "./PlotlyChartView.tsx";
import type { ChartShape, DataChart, Function3dPlot } from "./types.ts";

export type PlotlyLayerAction =
  ChartNotice | { readonly type: "edit"; readonly plotly: CompositeShapeEntity };

interface PlotlyLayerProps {
  readonly isDark: boolean;
  readonly requestPickerSettings: () => ColorPickerSettings;
  /**
   * Called only while the dialog of a function plot renders; the settings of a data chart do
   * without it.
   */
  readonly requestMathTypeClss: () => ComponentClass<MathEditorProps>;
  /** A changed shape, for the diagram to keep. */
  readonly onPlotlyChange: (shape: ChartShape) => void;
  /** A chart's settings were cancelled. */
  readonly onCancel: () => void;
}

interface PlotlyLayerState {
  readonly items: readonly ChartShape[];
  /**
   * The shape as it was when editing was requested. Notices for the same id that are applied later
   * change `items`, but not the open dialog.
   */
  readonly plotlyToEdit?: ChartShape | undefined;
}

/**
 * Draws the charts of a diagram. The shapes of the charts only report what they are; when the diagram
 * has rendered, it has all reports applied at once.
 */
export class PlotlyLayer extends Component<PlotlyLayerProps, PlotlyLayerState> {
  override state: PlotlyLayerState = { items: [] };
  private actionQueue: ChartNotice[] = [];

  /**
   * New callbacks alone cause no rendering. The OK and cancel handlers read `this.props` when they
   * run, so they still reach the latest ones.
   */
  override shouldComponentUpdate(next: PlotlyLayerProps, nextState: PlotlyLayerState): boolean {
    return nextState !== this.state || next.isDark !== this.props.isDark;
  }

  readonly notifyPlotly = (action: PlotlyLayerAction): void => {
    if (action.type === "edit") this.setState({ plotlyToEdit: action.plotly as ChartShape });
    else this.actionQueue.push(action);
  };

  processPlotly(): void {
    if (this.actionQueue.length === 0) return;
    const actions = this.actionQueue;
    // The updater below may run later and reads `actions` then. With a fresh array in place,
    // notices that arrive meanwhile wait for the next call and aren't applied twice.
    this.actionQueue = [];
    this.setState(({ items }) => ({ items: actions.reduce(applyNotice, items) }));
  }

  private readonly closeDialog = (): void => this.setState({ plotlyToEdit: undefined });

  private readonly cancelDialog = (): void => {
    this.closeDialog();
    this.props.onCancel();
  };

  private readonly handlePlotlyConfigOk = (shape: ChartShape): void => {
    this.props.onPlotlyChange(shape);
    this.closeDialog();
  };

  override render(): ReactNode {
    return (
      <div className="diagram-plotly-layer">
        {this.state.items.map((shape) => this.renderChart(shape))}
        {this.renderDialog()}
      </div>
    );
  }

  /** Nothing for a record that can't be read. */
  private renderChart(shape: ChartShape): ReactNode {
    const { isDark } = this.props;
    if (isFunctionPlot(shape)) {
      return (
        <Function3dPlotView key={shape.id} plotlyData={shape.plotlyData} onRendered={logErrors}>
          {(figure) => <ChartPicture figure={figure} isDark={isDark} positionData={shape.data} />}
        </Function3dPlotView>
      );
    }
    return isDataChart(shape) && <PlotlyChartView key={shape.id} plotly={shape} isDark={isDark} />;
  }

  private renderDialog(): ReactNode {
    const { isDark, requestMathTypeClss, requestPickerSettings } = this.props;
    const { plotlyToEdit: plotly } = this.state;
    if (!plotly) return null;
    // This dialog has one callback for both endings: a changed shape means OK, and nothing means
    // cancel.
    if (isFunctionPlot(plotly)) {
      return (
        <Function3dPlotDialog
          plot={plotly}
          isDark={isDark}
          MathTypeClss={requestMathTypeClss()}
          requestPickerSettings={requestPickerSettings}
          onClose={(changed) =>
            changed ? this.handlePlotlyConfigOk(changed) : this.cancelDialog()
          }
        />
      );
    }
    return (
      isDataChart(plotly) && (
        <ChartSettingsDialog
          plotly={plotly}
          isDark={isDark}
          onOk={this.handlePlotlyConfigOk}
          onClose={this.cancelDialog}
        />
      )
    );
  }
}

/** The dialog of the plot shows them at their items. */
const logErrors = (errors: readonly Plot3dItemError[]): void => {
  if (errors.length > 0) logService.info(errors);
};

const isFunctionPlot = (shape: ChartShape): shape is ChartShape<Function3dPlot> =>
  chartRecords.isFunctionPlot(shape.plotlyData);

const isDataChart = (shape: ChartShape): shape is ChartShape<DataChart> =>
  chartRecords.isDataChart(shape.plotlyData);

/** What comes back after it was removed stands above the others. */
function applyNotice(items: readonly ChartShape[], notice: ChartNotice): readonly ChartShape[] {
  if (notice.type === "remove") return items.filter(({ id }) => id !== notice.id);
  const shape = notice.plotly as ChartShape;
  const index = items.findIndex(({ id }) => id === shape.id);
  // From [a, b], a removal of a and then a change of a give [b] and [b, a]. A change without the
  // removal finds a at index 0 and leaves it there.
  if (index < 0) return [...items, shape];
  // `with` copies the list, so the one in the previous state stays untouched.
  return items[index] === shape ? items : items.with(index, shape);
}
