/*
 * Draws the modal frame around sharing options and carries out their requests. The children are a
 * function, called at each rendering with the progress flag and `run`, so an option can start a
 * request and show itself disabled meanwhile. `run` turns a failure into the message of the frame.
 * Closing changes the workspace's state rather than this component's, by setting
 * `shareRequestInfo` to null.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { customDocuments } from "../../workspace/stateChanges.ts";
import type { Dispatch } from "../../workspace/types.ts";
import "../elements.ts";
import "./sharing.css";

/** Runs a request with the dialog's progress; a failure without words of its own gets these. */
export type RunShareRequest = (request: () => Promise<void>, failure: string) => void;

interface ShareDialogProps {
  readonly title: string;
  readonly heading: string;
  readonly dispatch: Dispatch;
  readonly children: (isProgressing: boolean, run: RunShareRequest) => ReactNode;
}

interface ShareDialogState {
  readonly isProgressing: boolean;
  readonly errorMessage: string;
}

/**
 * Fetched once at load, because a component type that changed between renderings would make React
 * mount the dialog anew.
 */
const Modal = modalService.getModalDialog();

/** The frame of both sharing dialogs: one request at a time, and what became of it. */
export class ShareDialog extends Component<ShareDialogProps, ShareDialogState> {
  override state: ShareDialogState = { isProgressing: false, errorMessage: "" };

  /**
   * Callers see a function that returns nothing and don't wait for it, so a failed request has to
   * be caught here. As the error isn't thrown on, the progress flag is reset after success and
   * failure alike.
   */
  private readonly run: RunShareRequest = async (request, failure) => {
    // The message of an earlier attempt goes away as the next one starts.
    this.setState({ isProgressing: true, errorMessage: "" });
    try {
      await request();
    } catch (error) {
      logService.warn(error);
      // The `||` also replaces an empty message, so `new Error("")` shows the words in `failure`.
      this.setState({ errorMessage: (error as Partial<Error>).message || failure });
    }
    this.setState({ isProgressing: false });
  };

  private readonly close = () =>
    this.props.dispatch(customDocuments((state) => ({ ...state, shareRequestInfo: null })));

  override render() {
    const { title, heading, children } = this.props;
    const { isProgressing, errorMessage } = this.state;
    return (
      <Modal show>
        <DialogFrame
          show
          title={title}
          className="share-dialog"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 500, maxWidth: "95vw" }}
          message={errorMessage}
          isProgressing={isProgressing}
          preventDisableButtonOnProgressing
          showOk={false}
          cancelLabel="Close"
          onCancel={this.close}
        >
          <share-dialog>
            <h2>{heading}</h2>
            {children(isProgressing, this.run)}
          </share-dialog>
        </DialogFrame>
      </Modal>
    );
  }
}
