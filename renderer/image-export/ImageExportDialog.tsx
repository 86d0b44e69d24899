/*
 * Frames the picture export in a modal dialog and picks the body by the requested type. The two
 * bodies with options hand themselves over through a ref, and the "Export" button calls their
 * download method while the dialog shows progress or an error. The clipboard body works by itself,
 * so it gets no ref and the button is hidden; it reports progress and closing through callbacks.
 */
import { Component, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { ClipboardCopier } from "./ClipboardCopier.tsx";
import { ExportAllOptions } from "./ExportAllOptions.tsx";
import { ImageExportOptions } from "./ImageExportOptions.tsx";
import type { ImageExportRequestType } from "./types.ts";

interface ImageExportDialogProps {
  readonly type: ImageExportRequestType;
  readonly fixedContextHandler: FixedContextHandler;
  readonly requestMathAreaElement: () => HTMLElement | undefined;
  readonly isDiagram?: boolean;
  readonly onClose: () => void;
}

interface ImageExportDialogState {
  readonly isLoading: boolean;
  readonly message?: string;
}

/** What the body of the dialog can do when the user presses "Export". */
interface FileExporter {
  downloadExportFile(): Promise<void>;
}

/**
 * Taken once for the module, so that React sees the same component type at each render and keeps
 * the body mounted.
 */
const ModalDialog = modalService.getModalDialog();

export class ImageExportDialog extends Component<ImageExportDialogProps, ImageExportDialogState> {
  override state: ImageExportDialogState = { isLoading: false };
  /**
   * A plain field, since a change of the body's instance needs no new render.
   */
  private exporter: FileExporter | null = null;

  /**
   * Its identity has to stay the same: with a new function at each render, React would call the
   * old one with null and the new one with the instance every time.
   */
  private readonly setExporter = (exporter: FileExporter | null) => {
    this.exporter = exporter;
  };

  private readonly export = async () => {
    // The message of an earlier failure goes away as soon as a new attempt begins.
    this.setState({ isLoading: true, message: undefined });
    try {
      await this.exporter?.downloadExportFile();
      // The dialog stays open after a success, so the user can export again with other options.
      this.setState({ isLoading: false });
    } catch (error) {
      console.error("The picture could not be made", error);
      this.setState({ isLoading: false, message: "The picture could not be made." });
    }
  };

  override render(): ReactNode {
    const { onClose, type } = this.props;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Export image"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 540 }}
          okLabel="Export"
          cancelLabel="Close"
          showOk={type === "single" || type === "all"}
          isProgressing={this.state.isLoading}
          message={this.state.message}
          onOk={this.export}
          onClose={onClose}
        >
          {this.renderBody()}
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderBody(): ReactNode {
    const { fixedContextHandler, isDiagram, onClose, requestMathAreaElement, type } = this.props;
    const shared = { fixedContextHandler, isDiagram, requestMathAreaElement };
    switch (type) {
      case "single":
        return <ImageExportOptions ref={this.setExporter} {...shared} />;
      case "all":
        return (
          <ExportAllOptions ref={this.setExporter} fixedContextHandler={fixedContextHandler} />
        );
      // Both clipboard types end here. Whatever isn't "clipboard" is copied as SVG, so a new
      // request type needs a case of its own above.
      default:
        return (
          <ClipboardCopier
            {...shared}
            imageType={type === "clipboard" ? "PNG" : "SVG"}
            onProgressing={(isLoading) => this.setState({ isLoading })}
            onClose={onClose}
          />
        );
    }
  }
}
