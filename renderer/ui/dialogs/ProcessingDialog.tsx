/*
 * Wraps a dialog frame whose look follows from the messages alone. As long as there is neither an
 * error nor a warning, it shows progress and the processing message; the first of them to arrive
 * replaces both. It has no OK button and keeps no state of its own.
 */
import { Component, type ReactNode } from "react";
import { DialogFrame } from "./DialogFrame.tsx";
import { modalService } from "./modalService.tsx";

interface ProcessingDialogProps {
  title?: string;
  processingMessage?: ReactNode;
  errorMessage?: ReactNode;
  warningMessage?: ReactNode;
  onClose: () => void;
}

/** Shows that the owner's work is running, and then how it ended, until the user closes it. */
export class ProcessingDialog extends Component<ProcessingDialogProps> {
  /**
   * Kept per instance, so that the type stays the same between renders and React does not remount
   * the dialog.
   */
  private readonly FakeModalDialog = modalService.getModalDialog();

  override render() {
    const { title = "Processing", processingMessage, errorMessage, warningMessage } = this.props;
    // An error wins over a warning, and the warning look is used only without an error. An empty
    // message counts as none, so the work still appears to be running.
    const outcome = errorMessage || warningMessage;
    return (
      <this.FakeModalDialog show>
        <DialogFrame
          show
          title={title}
          size="medium"
          style={modalService.getCenterStyle()}
          message={outcome}
          isMessageWarning={Boolean(warningMessage && !errorMessage)}
          isProgressing={!outcome}
          preventDisableButtonOnProgressing
          showOk={false}
          cancelLabel="Close"
          onClose={this.props.onClose}
        >
          <div className="ui-processing">
            {!outcome && <div role="status">{processingMessage}</div>}
          </div>
        </DialogFrame>
      </this.FakeModalDialog>
    );
  }
}
