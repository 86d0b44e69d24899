import { Component } from "react";
import { logService } from "../../model/environment/logService.ts";
import { ProcessingDialog } from "../../ui/dialogs/ProcessingDialog.tsx";
import { ltiApi } from "./ltiApi.ts";

interface PrepareSharedDocDialogProps {
  readonly docId: string;
  readonly action: "share" | "unshare";
  /** The service did it, also when the dialog is closed by then. */
  readonly onDone: (shared: boolean) => void;
  readonly onClose: () => void;
}

/** Shares a student's document with the instructor, or ends that. */
export class PrepareSharedDocDialog extends Component<
  PrepareSharedDocDialogProps,
  { readonly hasFailed: boolean }
> {
  override state = { hasFailed: false };
  private timer: ReturnType<typeof setTimeout> | undefined;

  override componentDidMount() {
    // Long enough to be read, and to be closed after a slip.
    this.timer = setTimeout(this.run, 200);
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
  }

  private readonly run = async () => {
    const { docId, action, onDone } = this.props;
    const isShare = action === "share";
    try {
      await (isShare ? ltiApi.shareStdToIns(docId) : ltiApi.unshareStdToIns(docId));
    } catch (error) {
      logService.error(error);
      this.setState({ hasFailed: true });
      return;
    }
    onDone(isShare);
  };

  override render() {
    const { action, onClose } = this.props;
    return (
      <ProcessingDialog
        title="Prepare shared document"
        processingMessage={action === "share" ? "Sharing Document..." : "Unsharing Document..."}
        errorMessage={this.state.hasFailed && "Error occured, please close and try again"}
        onClose={onClose}
      />
    );
  }
}
