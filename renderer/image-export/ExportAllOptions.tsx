/*
 * Turns the outermost math areas of the page into pictures, one after another, and downloads them
 * as one ZIP file. The export is started from outside through the public method, while the fields
 * only change the state. That state holds the picture options together with the progress count,
 * and the options go back to the store on unmount.
 */
import { Component, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { downloadFile } from "../ui/dom/downloadFile.ts";
import { exportStateStore } from "./exportStateStore.ts";
import { ImageExportFields } from "./ImageExportFields.tsx";
import { imageExportGenerator } from "./imageExportGenerator.ts";
import { getFileName } from "./imageFileNames.ts";
import type { ImageExportState } from "./types.ts";

interface ExportAllOptionsProps {
  readonly fixedContextHandler: FixedContextHandler;
}

interface ExportAllOptionsState extends ImageExportState {
  readonly done: number;
}

/** Every math area of the document as a picture of its own, numbered in one archive. */
export class ExportAllOptions extends Component<ExportAllOptionsProps, ExportAllOptionsState> {
  override state: ExportAllOptionsState = { ...exportStateStore.getInitState(), done: 0 };
  private isGone = false;

  override componentDidMount(): void {
    this.isGone = false;
  }

  override componentWillUnmount(): void {
    this.isGone = true;
    // The progress count is taken out, so that only real options are stored.
    const { done, ...options } = this.state;
    exportStateStore.storeState(options);
  }

  /** Areas inside another one are part of its picture. */
  private getAreas(): HTMLElement[] {
    const root = this.props.fixedContextHandler.getMtFuncs().getMathTypeHtmlElement();
    const areas = root?.querySelectorAll<HTMLElement>(".role-mathmode-area") ?? [];
    // The search starts at the parent because closest also tests the element itself and would
    // otherwise drop every area.
    return Array.from(areas).filter((area) => !area.parentElement?.closest(".role-mathmode-area"));
  }

  async downloadExportFile(): Promise<void> {
    // The options are read once here, so a change made during the run doesn't mix settings within
    // one archive.
    const { state } = this;
    const { BlobReader, BlobWriter, ZipWriter } = await import("@zip.js/zip.js");
    const archive = new ZipWriter(new BlobWriter("application/zip"), { useWebWorkers: false });
    const areas = this.getAreas();
    // Padding makes the names sort in document order: 12 areas give two digits, from "01" to "12".
    const digits = String(areas.length).length;
    for (const [index, area] of areas.entries()) {
      // Closing the dialog ends the run before the next area, and nothing is downloaded.
      if (this.isGone) return;
      const request = exportStateStore.stateToExport(state, this.props.fixedContextHandler, area);
      // In a narrow cell it is drawn smaller.
      const { zoom } = area.style;
      // The inline zoom is cleared just for the export; the finally below puts it back even when
      // the export fails.
      area.style.zoom = "";
      const { data } = await imageExportGenerator.export(request).finally(() => {
        area.style.zoom = zoom;
      });
      const number = String(index + 1).padStart(digits, "0");
      await archive.add(`math-${number}.${state.imageType.toLowerCase()}`, new BlobReader(data));
      this.setState({ done: index + 1 });
    }
    downloadFile(await archive.close(), getFileName("math", "ZIP"));
  }

  override render(): ReactNode {
    const { done } = this.state;
    const count = this.getAreas().length;
    return (
      <div className="image-export">
        <p role="status">
          {done > 0
            ? `${done} of ${count} math areas exported`
            : `${count} math areas, each as a picture of its own in one ZIP file`}
        </p>
        <ImageExportFields
          state={this.state}
          onChange={(change) => this.setState(change as ImageExportState)}
        />
      </div>
    );
  }
}
