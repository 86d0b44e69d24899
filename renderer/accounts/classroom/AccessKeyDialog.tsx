/*
 * Fetches the access key of one document when the dialog mounts and shows it. Until the answer
 * comes a waiting text stands in its place; a failure puts a message in the frame instead, and
 * trying again means closing and reopening the dialog.
 */
import { Component } from "react";
import { logService } from "../../model/environment/logService.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { ltiApi } from "./ltiApi.ts";

interface AccessKeyDialogProps {
  readonly docId: string;
  readonly onClose: () => void;
}

/**
 * Both fields missing means that the request is still running; afterwards one of them is set.
 */
interface AccessKeyDialogState {
  readonly key?: string;
  readonly hasFailed?: boolean;
}

const Modal = modalService.getModalDialog();

/** Tells the instructor the key that the students need. */
export class AccessKeyDialog extends Component<AccessKeyDialogProps, AccessKeyDialogState> {
  override state: AccessKeyDialogState = {};

  override async componentDidMount() {
    try {
      this.setState({ key: await ltiApi.getAccessKey(this.props.docId) });
    } catch (error) {
      // The cause goes to the log, while the user gets a fixed text.
      logService.warn(error);
      this.setState({ hasFailed: true });
    }
  }

  override render() {
    // The key is compared with undefined, not tested for truth, so even an empty key would count
    // as an answer and end the waiting text.
    const { key, hasFailed } = this.state;
    return (
      <Modal show>
        <DialogFrame
          show
          title="Document access key"
          size="medium"
          style={{ ...modalService.getCenterStyle(), maxWidth: "95vw" }}
          message={hasFailed && "Error on fetching Data, please close and try again"}
          showOk={false}
          cancelLabel="Close"
          onCancel={this.props.onClose}
        >
          {key === undefined ? (
            !hasFailed && "Fetching access key..."
          ) : (
            <div className="course-key">
              Access Key: <b>{key}</b>
            </div>
          )}
        </DialogFrame>
      </Modal>
    );
  }
}
