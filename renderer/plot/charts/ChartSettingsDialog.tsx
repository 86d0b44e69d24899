/*
 * Runs the dialog in which a data chart is edited by a page in an iframe, and talks with that page
 * by messages. The page reports that it is loaded and is sent the chart; once it reports the chart
 * as shown, the cover goes and OK is enabled. Neither OK nor adding to another document reads the
 * chart directly: both ask the page for it, and the answer arrives later as a message. That answer
 * goes to the first waiting copy taker, or to onOk if none waits.
 */
import { Component, createRef, type ReactNode } from "react";
import { entityUpdater } from "../../diagram/entities/entityUpdater.ts";
import { mapDiagrams } from "../../diagram/entities/mapDiagrams.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { ProgressBar } from "../../ui/controls/ProgressBar.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { waitingChanges } from "../../ui/dialogs/waitingChanges.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { chartEditorAddress, chartEditorOrigin, readMessage } from "./chartEditorMessages.ts";
import "./ChartSettingsDialog.css";
import type { ChartPageMessage, ChartShape, DataChart, DialogMessage } from "./types.ts";

interface ChartSettingsDialogProps {
  /**
   * Sent to the page at the start, and the base into which the edited data are merged at the end.
   */
  readonly plotly: ChartShape<DataChart>;
  /** Whether the page of the document is dark. */
  readonly isDark: boolean;
  readonly onOk: (plotly: ChartShape<DataChart>) => void;
  readonly onClose: () => void;
}

interface ChartSettingsDialogState {
  /** Until the editor in the frame shows the chart. */
  readonly okDisabled: boolean;
  /** The cover over the frame is fading out. */
  readonly isHiding: boolean;
  /** The user has changed something in the editor. */
  readonly isChanged: boolean;
  /**
   * Once set it stands in place of the cover, and nothing here clears it.
   */
  readonly errorMsg?: string;
}

/**
 * Fetched once for the module, so that renders share one component type. With a new type React
 * would mount the content afresh, and the iframe would load again.
 */
const ModalDialog = modalService.getModalDialog();

/** Has a data chart edited by the chart editor, whose page it shows in a frame. */
export class ChartSettingsDialog extends Component<
  ChartSettingsDialogProps,
  ChartSettingsDialogState
> {
  override state: ChartSettingsDialogState = {
    okDisabled: true,
    isHiding: false,
    isChanged: false,
  };
  private readonly frame = createRef<HTMLIFrameElement>();
  private unmounted = false;
  /** Each wants the chart as it is, and leaves the dialog open. */
  private readonly copyTakers: ((plotly: ChartShape<DataChart>) => void)[] = [];

  override componentDidMount(): void {
    // React can mount the same instance a second time, as StrictMode does in development; the flag
    // must then be taken back or delayed steps would stay blocked.
    this.unmounted = false;
    window.addEventListener("message", this.handleOnMessage);
  }

  override componentWillUnmount(): void {
    this.unmounted = true;
    window.removeEventListener("message", this.handleOnMessage);
  }

  private sendIframeMessage(message: DialogMessage): void {
    // The browser delivers the message only if the page in the frame has this origin. Before the
    // frame exists the call does nothing.
    this.frame.current?.contentWindow?.postMessage(JSON.stringify(message), chartEditorOrigin);
  }

  private readonly handleOnMessage = (event: MessageEvent): void => {
    // The window is looked up for each event, because the ref is empty until the iframe is
    // rendered.
    const sender = { window: this.frame.current?.contentWindow, origin: chartEditorOrigin };
    const message = readMessage<ChartPageMessage>(event, sender, pageActions);
    if (message) this.handleAction(message);
  };

  private handleAction(message: ChartPageMessage): void {
    const { onOk, plotly } = this.props;
    switch (message.action) {
      case "plotly_loaded":
        this.later(() => this.sendChart(), 100);
        return;
      case "plotly_data_loaded":
        // The cover goes in two steps. It first fades while OK is still disabled, and 500 ms later
        // okDisabled turns false, which removes it and frees the button together.
        this.setState({ isHiding: true });
        this.later(() => this.setState({ okDisabled: false, isHiding: false }), 500);
        return;
      case "plotly_load_error":
        this.setState({ errorMsg: loadError });
        return;
      case "plotly_changed":
        // The page may report many changes, but the first is enough for the state and spares
        // further renders.
        if (!this.state.isChanged) this.setState({ isChanged: true });
        // No key that is pressed in the frame is heard outside it.
        waitingChanges.noteWriting();
        return;
      case "plotly_left":
        // Moves the keyboard focus from the frame on to the OK button of the dialog around it. A
        // disabled button doesn't take it.
        this.frame.current
          ?.closest("[role=dialog]")
          ?.querySelector<HTMLElement>("button.ok")
          ?.focus();
        return;
      case "plotly_data_received": {
        const { calculatedMap, jexcelSource, layout, traces } = message;
        // The fields are picked one by one so that the action of the message doesn't end up in the
        // chart. Other fields of plotlyData keep their old values.
        const edited = { calculatedMap, jexcelSource, layout, traces };
        // An answer doesn't say which request it belongs to, so takers are served in the order
        // they asked. With one taker waiting, the first answer goes to it and the next one to
        // onOk.
        const take = this.copyTakers.shift() ?? onOk;
        take({ ...plotly, plotlyData: { ...plotly.plotlyData, ...edited } });
      }
    }
  }

  private later(run: () => void, delay: number): void {
    // The flag is read when the delay is over, so a step planned before the dialog closed does
    // nothing afterwards.
    scheduler.next(() => !this.unmounted && run(), delay);
  }

  private sendChart(): void {
    // This is the chart from the props, without any edits made in the page.
    const { jexcelSource, layout, traces } = this.props.plotly.plotlyData;
    this.sendIframeMessage({ action: "plotly_set_data", traces, layout, jexcelSource });
  }

  /**
   * Returns at once, before there is a result. Whoever needs the chart gets it through
   * "plotly_data_received".
   */
  private readonly requestChart = (): void =>
    this.sendIframeMessage({ action: "plotly_request_data" });

  private readonly addTo = async (document: EditorModel): Promise<EditorModel> => {
    const plotly = await new Promise<ChartShape<DataChart>>((resolve) => {
      // The taker is queued before the request goes out; an answer that found the queue empty
      // would go to onOk instead.
      this.copyTakers.push(resolve);
      this.requestChart();
    });
    // The edited chart is put into the document passed in, and onOk isn't called, so the dialog
    // can stay open.
    return mapDiagrams(document, (diagram) => entityUpdater.changeEntityInData(diagram, plotly));
  };

  override render(): ReactNode {
    // Leaves 100 pixels of the window free up to the largest size: a window 1200 wide gives 1100,
    // one 1600 wide gives 1400. When graphing is disabled no frame is rendered, so no message
    // comes and OK stays disabled.
    const width = Math.min(1400, window.innerWidth - 100);
    const height = Math.min(900, window.innerHeight - 100);
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Chart settings"
          size="wide"
          scroll="body"
          className="chart-settings-dialog"
          style={{ ...modalService.getCenterStyle(), width, maxWidth: width, height }}
          isOkDisabled={this.state.okDisabled}
          hasChanges={() => this.state.isChanged}
          addTo={this.addTo}
          onOk={this.requestChart}
          onCancel={this.props.onClose}
        >
          {appEnvironment.graphingDisabled() ? "Graphing disabled" : this.renderEditor()}
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderEditor(): ReactNode {
    // The two themes are independent: the interface around the chart may be dark while the page of
    // the document is light.
    const theme = document.documentElement.dataset.uiTheme ?? "light";
    const page = this.props.isDark ? "dark" : "light";
    return (
      <div className="chart-editor-frame">
        <iframe
          ref={this.frame}
          title="Chart editor"
          src={`${chartEditorAddress}?theme=${theme}&page=${page}`}
        />
        {this.renderCover()}
      </div>
    );
  }

  private renderCover(): ReactNode {
    const { errorMsg, isHiding, okDisabled } = this.state;
    // The error is looked at first, because okDisabled is usually still true when loading fails
    // and the progress bar would otherwise stay.
    if (errorMsg) {
      return (
        <div className="chart-editor-error" role="alert">
          <p>⚠ {errorMsg}</p>
        </div>
      );
    }
    if (!okDisabled) return null;
    return (
      <div className={classNames("chart-editor-cover", isHiding && "hiding")}>
        {!isHiding && <ProgressBar />}
      </div>
    );
  }
}

/**
 * Handed to readMessage with each event. A new action needs an entry here as well as a case in
 * handleAction; the type rejects unknown names but doesn't notice one left out.
 */
const pageActions: readonly ChartPageMessage["action"][] = [
  "plotly_loaded",
  "plotly_data_loaded",
  "plotly_load_error",
  "plotly_changed",
  "plotly_left",
  "plotly_data_received",
];

const loadError = "Could not load Plot Library, please try to reopen Dialog or refresh the Page";
