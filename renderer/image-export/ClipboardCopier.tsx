/*
 * Copies a picture of the math area or diagram to the clipboard without asking for options.
 * Mounting starts a short timer, then the export request is built, the image generated and
 * written, and the owner asked to close. A failure leaves the component standing with an error
 * text. The lifecycle methods and the copy share a flag that tells whether the component is still
 * mounted.
 */
import { Component, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { exportStateStore } from "./exportStateStore.ts";
import { imageExportGenerator } from "./imageExportGenerator.ts";

interface ClipboardCopierProps {
  readonly imageType: "PNG" | "SVG";
  readonly fixedContextHandler: FixedContextHandler;
  readonly requestMathAreaElement: () => HTMLElement | undefined;
  readonly isDiagram?: boolean;
  readonly onProgressing: (isProgressing: boolean) => void;
  readonly onClose: () => void;
}

/** So that the dialog is seen before the work begins. */
const delay = 200;
const messageDuration = 3000;

const kinds = {
  PNG: {
    done: "Copied PNG Image to Clipboard",
    failed: "There was an error on generating Image, please close and try again",
    // A PNG goes to the clipboard as binary data under its own type, while SVG is written as text,
    // so that pasting gives the code.
    write: (image: Blob) => navigator.clipboard.write([new ClipboardItem({ "image/png": image })]),
  },
  SVG: {
    done: "Copied SVG Code to Clipboard",
    failed: "There was an error on generating SVG, please close and try again",
    write: async (image: Blob) => navigator.clipboard.writeText(await image.text()),
  },
};

/** Copies with the options of the last export, as soon as it is shown. */
export class ClipboardCopier extends Component<ClipboardCopierProps, { readonly failed: boolean }> {
  override state = { failed: false };
  private isGone = false;

  override componentDidMount(): void {
    // React can mount the same instance again, as Strict Mode does in development; the flag would
    // otherwise stay true and block the copy.
    this.isGone = false;
    scheduler.next(() => {
      if (!this.isGone) void this.copy();
    }, delay);
  }

  override componentWillUnmount(): void {
    this.isGone = true;
  }

  private async copy(): Promise<void> {
    const { fixedContextHandler, imageType, onClose, onProgressing } = this.props;
    const { done, write } = kinds[imageType];
    onProgressing(true);
    try {
      const element = this.props.requestMathAreaElement();
      if (!element) throw new Error("There is nothing to export at the caret");
      // The image type comes last so that it overrides the one in the stored options.
      const state = { ...exportStateStore.getInitState(this.props.isDiagram), imageType };
      const request = exportStateStore.stateToExport(state, fixedContextHandler, element);
      await write((await imageExportGenerator.export(request)).data);
      fixedContextHandler.getMtFuncs().showMessage(done, "info", messageDuration);
      // The message appears even if the dialog was closed meanwhile; only the request to close
      // depends on still being mounted.
      if (!this.isGone) onClose();
    } catch (error) {
      console.error("The picture could not be copied", error);
      // After an unmount the error is logged, but neither the state nor the owner is touched.
      if (this.isGone) return;
      this.setState({ failed: true });
      onProgressing(false);
    }
  }

  override render(): ReactNode {
    return this.state.failed ? (
      <p role="alert" className="image-export-error">
        {kinds[this.props.imageType].failed}
      </p>
    ) : (
      <p role="status">Copying to Clipboard</p>
    );
  }
}
