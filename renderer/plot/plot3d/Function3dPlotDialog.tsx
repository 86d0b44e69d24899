/*
 * Edits a 3D function plot in a modal dialog, with settings on one side and a live preview on the
 * other. The state begins with the plot from the props, and the settings, the add menu and the
 * camera of the preview all change this working copy through one method, which replaces records
 * instead of mutating them. The preview sends back the errors of its items, and the expression
 * list shows them in the rows. OK hands the working copy to `onClose`; cancelling calls it with
 * nothing. The body is drawn once the chart engine has loaded.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import { entityUpdater } from "../../diagram/entities/entityUpdater.ts";
import { mapDiagrams } from "../../diagram/entities/mapDiagrams.ts";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { logService } from "../../model/environment/logService.ts";
import { ProgressBar } from "../../ui/controls/ProgressBar.tsx";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import type { MenuItem } from "../../ui/menus/MenuList.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { type ChartChanges, ChartPlotArea } from "../charts/ChartPlotArea.tsx";
import { loadChartEngine } from "../charts/loadChartEngine.ts";
import type { ChartShape, Function3dPlot } from "../charts/types.ts";
import { Function3dPlotView } from "./Function3dPlotView.tsx";
import { Plot3dAxesSettings } from "./Plot3dAxesSettings.tsx";
import { Plot3dExpressionList } from "./Plot3dExpressionList.tsx";
import "./plot3dSettings.css";
import { plot3dItemPresets } from "./plot3dItemPresets.ts";
import type { Plot3dExpressionKind, Plot3dItemError } from "./types.ts";

interface Function3dPlotDialogProps {
  /**
   * The plot as it was opened. It stays untouched, and `hasChanges` compares the working copy with
   * it.
   */
  readonly plot: ChartShape<Function3dPlot>;
  /** Whether the page of the document is dark. */
  readonly isDark: boolean;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly requestPickerSettings: () => ColorPickerSettings;
  /** With the edited plot, or with nothing when the user takes it all back. */
  readonly onClose: (plot?: ChartShape<Function3dPlot>) => void;
}

type Tab = "expression" | "axes";

interface Function3dPlotDialogState {
  /** The working copy. */
  readonly plot: ChartShape<Function3dPlot>;
  readonly selectedTab: Tab;
  /**
   * Matched to the rows by model id; empty when no item failed in the last answer.
   */
  readonly plotErrors: readonly Plot3dItemError[];
  /** The colour scales come with the chart engine. */
  readonly isReady: boolean;
  /** The item that was added last: the user types its formula next. */
  readonly addedId?: string;
}

/**
 * Taken once for the module: a new component type in each render would make React remount
 * everything inside the dialog.
 */
const Modal = modalService.getModalDialog();

/** The items and axes of a 3D plot, beside a preview that can be turned. */
export class Function3dPlotDialog extends Component<
  Function3dPlotDialogProps,
  Function3dPlotDialogState
> {
  override state: Function3dPlotDialogState = {
    plot: this.props.plot,
    selectedTab: "expression",
    plotErrors: [],
    isReady: false,
  };

  /**
   * The swatches call `getNamedColorScale` while they render, so the body has to wait for the
   * engine; `isReady` marks that moment.
   */
  override componentDidMount(): void {
    loadChartEngine().then(
      () => this.setState({ isReady: true }),
      (error) => logService.warn(error),
    );
  }

  /**
   * Merges into the latest state through the updater form, so two changes in one batch, such as a
   * camera and an axis, both survive. The merge is one level deep: a caller that passes `layout`
   * or `expressions` must pass it whole.
   */
  private readonly raisePlotDataChange = (change: Partial<Function3dPlot>): void =>
    this.setState(({ plot }) => ({
      plot: { ...plot, plotlyData: { ...plot.plotlyData, ...change } },
    }));

  /**
   * The new item goes to the end. Both state changes happen in one handler so that the list, which
   * ignores a change of `addedId` alone, is drawn with the new id and the new row together.
   */
  private readonly handleItemSelect = (kind: Plot3dExpressionKind): void => {
    const added = plot3dItemPresets.create(kind);
    this.setState({ addedId: added.model.id });
    this.raisePlotDataChange({
      expressions: [...this.state.plot.plotlyData.expressions, added],
    });
  };

  /** The diagram shows the plot from where it was looked at last. */
  private readonly handleRelayout = (changes: ChartChanges): void => {
    const camera = changes["scene.camera"];
    if (!camera) return;
    const { layout } = this.state.plot.plotlyData;
    // The scene is stored with nothing but its camera, since `buildSceneLayout` adds the axes anew
    // from `plotlyData.axes`. The `expressions` array stays the same one, so the preview asks for
    // no new samples.
    this.raisePlotDataChange({ layout: { ...layout, scene: { camera } } });
  };

  /**
   * If an item had an error and the next answer has none, the empty list is still stored, which
   * clears the message in the row.
   */
  private readonly handleRendered = (plotErrors: readonly Plot3dItemError[]): void => {
    // Most answers have none; the rows needn't be drawn for each of them.
    if (plotErrors.length > 0 || this.state.plotErrors.length > 0) this.setState({ plotErrors });
  };

  override render(): ReactNode {
    const { onClose, plot } = this.props;
    const { axes, expressions } = this.state.plot.plotlyData;
    const isDisabled = appEnvironment.graphingDisabled();
    // Leaves 100 pixels of the window free, up to a limit: a window 1000 wide gives 900, one 1600
    // wide gives 1200.
    const width = Math.min(1200, window.innerWidth - 100);
    const height = Math.min(800, window.innerHeight - 100);
    // `hasChanges` compares by identity, which works because edits replace `expressions` or
    // `axes`. Turning the camera changes only `layout` and does not count, though OK still passes
    // it on. `addTo` and `onOk` read the state when they are called, so they get the latest
    // working copy.
    return (
      <Modal show>
        <DialogFrame
          show
          title="3D function plot"
          size="wide"
          scroll="body"
          className="plot3d-dialog"
          style={{ ...modalService.getCenterStyle(), width, height }}
          showOk={!isDisabled}
          hasChanges={() =>
            expressions !== plot.plotlyData.expressions || axes !== plot.plotlyData.axes
          }
          addTo={(document) =>
            mapDiagrams(document, (diagram) =>
              entityUpdater.changeEntityInData(diagram, this.state.plot),
            )
          }
          onOk={() => onClose(this.state.plot)}
          onCancel={() => onClose()}
        >
          {isDisabled ? "Graphing disabled" : this.renderBody()}
        </DialogFrame>
      </Modal>
    );
  }

  private renderBody(): ReactNode {
    const { isDark } = this.props;
    const { isReady, plot, selectedTab } = this.state;
    if (!isReady) return <ProgressBar />;
    return (
      <div className="plot3d-settings">
        <div className="plot3d-pages">
          <ToggleButtonGroup<Tab>
            items={tabs}
            selectedKeys={[selectedTab]}
            variant="segmented"
            ariaLabel="Settings"
            onSelect={({ key }) => this.setState({ selectedTab: key })}
          />
          {this.renderTabContent(selectedTab)}
        </div>
        <div className={classNames("plot3d-preview", isDark && "chart-on-dark")}>
          <Function3dPlotView plotlyData={plot.plotlyData} onRendered={this.handleRendered}>
            {(figure) =>
              figure && (
                <ChartPlotArea {...figure} isDark={isDark} onRelayout={this.handleRelayout} />
              )
            }
          </Function3dPlotView>
        </div>
      </div>
    );
  }

  /**
   * Draws only the chosen page. The edits of both pages live in the dialog's state, so switching
   * loses none of them.
   */
  private renderTabContent(tab: Tab): ReactNode {
    const { MathTypeClss, requestPickerSettings } = this.props;
    const { axes, expressions } = this.state.plot.plotlyData;
    if (tab === "axes") {
      return (
        <Plot3dAxesSettings
          axes={axes}
          requestPickerSettings={requestPickerSettings}
          onAxesChange={(changed) => this.raisePlotDataChange({ axes: changed })}
        />
      );
    }
    return (
      <>
        <MenuButton<Plot3dExpressionKind>
          label="Add"
          items={addItems}
          onItemSelect={this.handleItemSelect}
        />
        <Plot3dExpressionList
          expressions={expressions}
          addedId={this.state.addedId}
          plotErrors={this.state.plotErrors}
          MathTypeClss={MathTypeClss}
          requestPickerSettings={requestPickerSettings}
          onExpressionsChange={(changed) => this.raisePlotDataChange({ expressions: changed })}
        />
      </>
    );
  }
}

const tabs = [
  { key: "expression", element: "Expressions" },
  { key: "axes", element: "Axes" },
] as const;

/**
 * The example is only shown in the menu; a new item gets its formula from `plot3dItemPresets`.
 */
const kinds: readonly (readonly [Plot3dExpressionKind, name: string, example: string])[] = [
  ["surface", "Regular", "(z = 2x * y)"],
  ["implicit", "Implicit", "(0 = cos(x) + y + z)"],
  ["parametric", "Parametric Surface", "(x(u,v) y(u,v) z(u,v))"],
  ["parametric-curve", "Parametric Curve", "(x(u) y(u) z(u))"],
  ["point-list", "Points", "(4,5,6 1,1,1)"],
  ["vector", "Vector", "(1,1,1) (3,3,3)"],
  ["vector-field", "Vector Field", "i,j,k"],
];

const addItems: readonly MenuItem<Plot3dExpressionKind>[] = kinds.map(([value, name, example]) => ({
  value,
  display: (
    <>
      {name} <span className="plot-kind-example">{example}</span>
    </>
  ),
}));
