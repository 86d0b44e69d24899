/*
 * Lets the user set the options for one picture, with a preview that follows them. A change goes
 * into the state at once and asks for a delayed redraw, which renders to a canvas off the page and
 * then copies the result to the visible one. A running number tells which preview is the newest.
 * The download is started from outside through the public method and uses the same state.
 */
import { Component, createRef, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { SvgSpinner } from "../ui/controls/SvgSpinner.tsx";
import { downloadFile } from "../ui/dom/downloadFile.ts";
import { exportStateStore } from "./exportStateStore.ts";
import { ImageExportFields } from "./ImageExportFields.tsx";
import { imageExportGenerator } from "./imageExportGenerator.ts";
import { getFileName } from "./imageFileNames.ts";
import type { ImageExportState } from "./types.ts";

interface ImageExportOptionsProps {
  readonly fixedContextHandler: FixedContextHandler;
  readonly requestMathAreaElement: () => HTMLElement | undefined;
  readonly isDiagram?: boolean;
}

interface ImageExportOptionsState extends ImageExportState {
  readonly isLoading: boolean;
}

/** A larger area would keep the page busy at every change of an option. */
const mostPreviewLines = 100;
const spinnerSize = 50;

/** The options for one math area or diagram, over a picture of what they give. */
export class ImageExportOptions extends Component<
  ImageExportOptionsProps,
  ImageExportOptionsState
> {
  override state: ImageExportOptionsState = {
    ...exportStateStore.getInitState(this.props.isDiagram),
    isLoading: false,
  };
  private readonly canvas = createRef<HTMLCanvasElement>();
  /**
   * Puts off the redraw after a change, so that typing a padding doesn't start a costly preview
   * for each digit.
   */
  private readonly delayRender = scheduler.createLaterRunObject("latest", "a-little-while");
  /** Tells the newest preview from those that a change has made old. */
  private previewRequest = 0;

  override componentDidMount(): void {
    void this.drawPreview();
  }

  override componentWillUnmount(): void {
    // Raising the number makes a preview that is still under way old, so it won't set state after
    // the unmount; the cancel takes care of one that hasn't begun.
    this.previewRequest++;
    this.delayRender.cancel();
    const { isLoading, ...options } = this.state;
    exportStateStore.storeState(options, this.props.isDiagram);
  }

  private readonly change = (change: Partial<ImageExportState>) => {
    // setState merges the partial change; the cast only satisfies its type.
    this.setState(change as ImageExportState);
    this.delayRender.later(() => void this.drawPreview());
  };

  private async drawPreview(): Promise<void> {
    // If preview 1 is still running when a change starts preview 2, the number is 2 when the first
    // one ends, so its picture is dropped and the spinner stays for the second.
    const request = ++this.previewRequest;
    this.setState({ isLoading: true });
    try {
      // Drawn on a canvas of its own, so that an old preview never comes over a newer one
      const { data, width } = await imageExportGenerator.exportToCanvas(
        this.getElement(),
        {
          ...exportStateStore.getCommonExportOptions(this.state, this.props.fixedContextHandler),
          throwIfLinesMoreThan: mostPreviewLines,
        },
        document.createElement("canvas"),
      );
      const canvas = this.canvas.current;
      if (request !== this.previewRequest || !canvas) return;
      // Setting the size also clears the old picture. The pixel size comes from the drawn canvas,
      // while the style uses the width reported with it, so the two may differ.
      canvas.width = data.width;
      canvas.height = data.height;
      canvas.style.width = `${width}px`;
      // drawImage throws for a source canvas without width or height.
      if (data.width && data.height) canvas.getContext("2d")?.drawImage(data, 0, 0);
    } catch (error) {
      console.error("The preview could not be drawn", error);
    }
    // Reached after a failure too, so the spinner doesn't stay; the earlier picture is then still
    // on the canvas.
    if (request === this.previewRequest) this.setState({ isLoading: false });
  }

  private getElement(): HTMLElement {
    const element = this.props.requestMathAreaElement();
    // During a preview this is caught and logged; during a download it rejects the promise, and
    // the dialog shows its message.
    if (!element) throw new Error("There is nothing to export at the caret");
    return element;
  }

  async downloadExportFile(): Promise<void> {
    const { fixedContextHandler, isDiagram } = this.props;
    const { state } = this;
    // The line limit is added for the preview only, so an area too long to preview can still be
    // requested here.
    const request = exportStateStore.stateToExport(state, fixedContextHandler, this.getElement());
    const { data } = await imageExportGenerator.export(request);
    downloadFile(data, getFileName(isDiagram ? "diagram" : "math", state.imageType));
  }

  override render(): ReactNode {
    return (
      <div className="image-export">
        <div className="image-export-preview">
          <canvas ref={this.canvas} role="img" aria-label="Preview" />
          {this.state.isLoading && (
            <svg width={spinnerSize} height={spinnerSize} aria-hidden="true">
              <SvgSpinner width={spinnerSize} height={spinnerSize} />
            </svg>
          )}
        </div>
        <ImageExportFields
          state={this.state}
          isDiagram={this.props.isDiagram}
          onChange={this.change}
        />
      </div>
    );
  }
}
