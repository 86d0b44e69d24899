/*
 * Mounting this dialog starts the export of one tree node. What `archiveSaver` answers decides the
 * rest: without a warning `onClose` is called at once, while a warning or a failure goes into the
 * state and keeps the dialog open until the user closes it.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import type { TreeNodeRef } from "../../model/records/storeTypes.ts";
import { ProcessingDialog } from "../../ui/dialogs/ProcessingDialog.tsx";
import { archiveSaver } from "./archiveSaver.ts";

interface ExportArchiveDialogProps {
  readonly nodeInfo: TreeNodeRef;
  readonly isAnonymousUser: boolean;
  readonly onClose: () => void;
}

interface ExportArchiveDialogState {
  readonly warning?: string | undefined;
  readonly error?: string | undefined;
}

/** Makes the file as soon as it is shown, and goes when all went well. */
export class ExportArchiveDialog extends Component<
  ExportArchiveDialogProps,
  ExportArchiveDialogState
> {
  override state: ExportArchiveDialogState = {};

  override async componentDidMount() {
    const { isAnonymousUser, nodeInfo, onClose } = this.props;
    try {
      const warning = await archiveSaver.saveForWebOnline(nodeInfo, isAnonymousUser);
      // The file has been handed to the browser by now, only without some of its images, so the
      // user must get the chance to read this.
      if (warning) this.setState({ warning: `Warning: ${warning}` });
      else onClose();
    } catch (error) {
      logService.error(error);
      // The details are in the log; the user gets this fixed text.
      this.setState({ error: "Error on generating .tolvane file" });
    }
  }

  override render(): ReactNode {
    return (
      <ProcessingDialog
        title="Export Tolvane file"
        processingMessage="Process and Downloading .tolvane file..."
        warningMessage={this.state.warning}
        errorMessage={this.state.error}
        onClose={this.props.onClose}
      />
    );
  }
}
