/*
 * Edits a working copy of a function plot and shows it in the preview beside the setting pages.
 * Every edit, whether from a page or from a drag in the preview, goes through change(), which
 * updates the copy at once and schedules onApply. Saving or closing doesn't wait for that delay:
 * the pending plot is handed over immediately. The view state and the plot errors concern the
 * dialog alone and never reach the plot.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { beforeSaveKey } from "../../ui/dom/beforeSaveKey.ts";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import { getAxisSetting } from "../buildPlotInfo.ts";
import { plotExpressionFactory } from "../plotExpressionFactory.ts";
import type {
  FunctionPlotShape,
  PlotAxes,
  PlotError,
  PlotExpression,
  PlotExpressionKind,
  PlotVariable,
} from "../types.ts";
import { FunctionPlotPreview, type PlotState, type PlotViewState } from "./FunctionPlotPreview.tsx";
import { PlotAxesTypeSettings } from "./PlotAxesTypeSettings.tsx";
import { PlotAxisSettingsPanel } from "./PlotAxisSettingsPanel.tsx";
import { PlotExpressionList } from "./PlotExpressionList.tsx";
import { PlotVariablesList } from "./PlotVariablesList.tsx";
import { type PlotSettingsTab, plotExpressionTypeChooser } from "./plotExpressionTypeChooser.tsx";
import { writeAxisSetting } from "./writeAxisSetting.ts";
import "./plotSettings.css";

interface FunctionPlotSettingsDialogProps {
  readonly plot: FunctionPlotShape;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly fixedContextHandler: FixedContextHandler;
  /** Hands the plot back while the dialog stays open. */
  readonly onApply: (plot: FunctionPlotShape) => void;
  /** With the plot, if it has changed since it was applied last. */
  readonly onClose: (plot: FunctionPlotShape | undefined) => void;
}

interface FunctionPlotSettingsDialogState {
  /** The working copy. */
  readonly plot: FunctionPlotShape;
  /**
   * Derived from plot and stored beside it, so that its identity changes only when the plot does.
   * Building it in render would make the preview redraw for each change of tab.
   */
  readonly plotState: PlotState;
  readonly tab: PlotSettingsTab;
  /** The expression that the user goes on with: the first, then each new one. */
  readonly selectedId: string | undefined;
  /**
   * What the preview reported last, passed on to the rows of the expression list.
   */
  readonly plotErrors: readonly PlotError[];
  readonly viewState: PlotViewState;
}

/**
 * Fetched once, outside render: if the component type changed between renders, React would mount
 * the whole dialog anew.
 */
const Modal = modalService.getModalDialog();
/**
 * One shared empty list keeps its identity from render to render, which a new [] would not.
 */
const noExpressions: readonly PlotExpression[] = [];
const noVariables: readonly PlotVariable[] = [];
/** A smaller phase portrait can't be read, nor clicked into. */
const smallestDisc = 40;

/**
 * The settings of a function plot beside a preview of it. The diagram gets every change as soon as
 * the user pauses, so that a drag or a word is one step to undo.
 */
export class FunctionPlotSettingsDialog extends Component<
  FunctionPlotSettingsDialogProps,
  FunctionPlotSettingsDialogState
> {
  override state: FunctionPlotSettingsDialogState = {
    plot: this.props.plot,
    plotState: toPlotState(this.props.plot),
    tab: "expression",
    selectedId: this.props.plot.functions?.[0]?.model.id,
    plotErrors: [],
    viewState: { fullView: false },
  };
  /**
   * The one pending hand-over of the working copy. Saving, closing and unmounting cancel it.
   */
  private readonly applying = scheduler.createLaterRunObject("latest", 400);

  private stopApplyingOnSave: (() => void) | undefined;

  override componentDidMount() {
    // A save within the delay would miss the latest edits, so they are applied first. Without a
    // pending change the plot has already been handed over.
    this.stopApplyingOnSave = beforeSaveKey(() => {
      if (!this.applying.delayExists()) return;
      this.applying.cancel();
      this.props.onApply(this.state.plot);
    });
  }

  /**
   * A pending change is dropped here, not applied; close() has to pass it on before the dialog
   * goes away.
   */
  override componentWillUnmount() {
    this.stopApplyingOnSave?.();
    this.applying.cancel();
  }

  private change(part: Partial<FunctionPlotShape>): void {
    // The updater form matters: several changes in one event each build on the one before. Adding
    // a disc changes the functions and then the position, and with a plain object the second
    // change would undo the first.
    this.setState(({ plot }) => {
      const changed = { ...plot, ...part };
      return { plot: changed, plotState: toPlotState(changed) };
    });
    // State is read when the delay ends, not now, so the plot handed over includes edits made in
    // the meantime.
    this.applying.later(() => this.props.onApply(this.state.plot));
  }

  private readonly changeFunctions = (functions: readonly PlotExpression[]) =>
    this.change({ functions });
  private readonly changeVariables = (variables: readonly PlotVariable[]) =>
    this.change({ variables });
  private readonly changeAxes = (axes: PlotAxes) => this.change({ axes });

  private readonly changePosition = (scale: Point, delta: Point) => {
    const { axes, settings } = this.state.plot;
    // The scale is stored in the axes and the delta in the settings, yet both go into one change,
    // so the preview never shows one without the other.
    this.change({
      axes: {
        ...axes,
        xAxis: writeAxisSetting(axes?.xAxis, "scale", scale.x),
        yAxis: writeAxisSetting(axes?.yAxis, "scale", scale.y),
      },
      settings: { ...settings, centerXDelta: delta.x, centerYDelta: delta.y },
    });
  };

  private readonly addExpression = (kind: PlotExpressionKind) => {
    const { functions = noExpressions } = this.state.plot;
    // Taken from the existing functions before the new one is created, to give it an index that
    // none of them uses.
    const index = plotExpressionFactory.findFreeIndex(functions);
    const added = plotExpressionFactory.create(kind, index);
    this.setState({ selectedId: added.model.id });
    this.changeFunctions([...functions, added]);
    // Needs no updated state: showDisc changes only axes and settings, and change() merges them
    // with the functions just added.
    if (kind === "poincare-disc") this.showDisc();
  };

  /** The disc has radius 1, which is next to nothing at the scale of most plots. */
  private showDisc(): void {
    const { axes, shapeViewSize } = this.state.plotState;
    // A scale of 40 or more on the x axis is left alone, along with the position the user has
    // chosen.
    if (getAxisSetting(axes?.xAxis, "scale") >= smallestDisc) return;
    const { height, width } = shapeViewSize;
    // A plot of 300 by 200 gets the scale 88, so the disc is 176 wide and leaves 12 free above and
    // below.
    const scale = Math.round(Math.min(width, height) * 0.44);
    // Half the width across and half the height up puts the origin, and with it the disc, in the
    // middle. For 300 by 200 the delta is (150, -100).
    this.changePosition({ x: scale, y: scale }, { x: width / 2, y: -height / 2 });
  }

  private readonly close = () => {
    // Must be read before cancel(), after which nothing would be pending and the last edits would
    // be lost.
    const isPending = this.applying.delayExists();
    this.applying.cancel();
    this.props.onClose(isPending ? this.state.plot : undefined);
  };

  override render(): ReactNode {
    const { fixedContextHandler } = this.props;
    const { plotState, tab, viewState } = this.state;
    return (
      <Modal show>
        <DialogFrame
          show
          title="Function Plot"
          size="wide"
          className="plot-settings-dialog"
          style={modalService.getCenterStyle()}
          showCancel={false}
          okLabel="Done"
          onOk={this.close}
          onClose={this.close}
        >
          <div className="plot-settings">
            <div className="plot-settings-pages">
              <ToggleButtonGroup<PlotSettingsTab>
                items={plotExpressionTypeChooser.getTabItems()}
                selectedKeys={[tab]}
                variant="segmented"
                ariaLabel="Settings"
                onSelect={({ key }) => this.setState({ tab: key, selectedId: undefined })}
              />
              {this.renderPage()}
            </div>
            <FunctionPlotPreview
              plotState={plotState}
              viewState={viewState}
              isDark={fixedContextHandler.isDarkMode()}
              ground={fixedContextHandler.getMainThemeColor()}
              onScaleAndDeltaChange={this.changePosition}
              onViewSizeChange={(viewSize) => this.changeView({ viewSize })}
              onFullViewChange={(fullView) => this.changeView({ fullView })}
              onRendered={this.handleRendered}
            />
          </div>
        </DialogFrame>
      </Modal>
    );
  }

  /**
   * Merges like change() but schedules nothing: resizing or switching to full view is no edit of
   * the plot.
   */
  private changeView(part: Partial<PlotViewState>): void {
    this.setState(({ viewState }) => ({ viewState: { ...viewState, ...part } }));
  }

  private readonly handleRendered = (plotErrors: readonly PlotError[]) => {
    // Most answers have none; the rows needn't be drawn for each of them.
    if (plotErrors.length > 0 || this.state.plotErrors.length > 0) this.setState({ plotErrors });
  };

  private renderPage(): ReactNode {
    const { fixedContextHandler, MathTypeClss } = this.props;
    // Choosing a tab clears selectedId, so returning to the expressions doesn't select one again.
    const { plot, plotErrors, selectedId, tab } = this.state;
    const { axes } = plot;
    switch (tab) {
      case "expression":
        return (
          <>
            <div className="plot-settings-add">
              <MenuButton<PlotExpressionKind>
                label="Add"
                items={plotExpressionTypeChooser.getAddActionItems()}
                onItemSelect={this.addExpression}
              />
            </div>
            <PlotExpressionList
              expressions={plot.functions ?? noExpressions}
              selectedId={selectedId}
              plotErrors={plotErrors}
              MathTypeClss={MathTypeClss}
              requestPickerSettings={fixedContextHandler.getMtFuncs().requestColorPickerSettings}
              onExpressionsChange={this.changeFunctions}
            />
            <PlotVariablesList
              variables={plot.variables ?? noVariables}
              onVariablesChange={this.changeVariables}
            />
          </>
        );
      case "axes":
        return <PlotAxesTypeSettings axes={axes} onAxesChange={this.changeAxes} />;
      // Both axis pages use the same component in the same place. The key makes React mount a
      // fresh one, so no input state passes from one axis to the other.
      case "x-axis":
        return (
          <PlotAxisSettingsPanel
            key={tab}
            axis={axes?.xAxis}
            gridLines="vertical"
            fixedContextHandler={fixedContextHandler}
            onAxisChange={(xAxis) => this.changeAxes({ ...this.state.plot.axes, xAxis })}
          />
        );
      // As for the x axis, the axes are read from state when the callback runs. The other axis
      // then keeps its newest values even if the panel reports late.
      case "y-axis":
        return (
          <PlotAxisSettingsPanel
            key={tab}
            axis={axes?.yAxis}
            gridLines="horizontal"
            fixedContextHandler={fixedContextHandler}
            onAxisChange={(yAxis) => this.changeAxes({ ...this.state.plot.axes, yAxis })}
          />
        );
    }
  }
}

/** What the preview shows; it draws nothing while it gets the same record. */
function toPlotState({ axes, data, functions, settings, variables }: FunctionPlotShape): PlotState {
  // The size comes from the shape's own data, so the preview keeps the plot's proportions outside
  // full view. A plot that has never been moved has no centre delta and counts as 0.
  const { height, width } = geometry.rectWidthHeight(data);
  return {
    axes,
    expressions: functions ?? noExpressions,
    variables: variables ?? noVariables,
    delta: { x: settings?.centerXDelta ?? 0, y: settings?.centerYDelta ?? 0 },
    shapeViewSize: { width, height },
  };
}
