/*
 * Runs the import of a chosen archive and shows how far it is. `choose` makes an `ArchiveImporter`
 * for the file, `start` runs it with a fresh token, and the state goes from "none" over
 * "importing" to "stop", "failed" or "success". The Stop button and unmounting cancel the token in
 * `operation`. The importer outlives a single run, so a start after a stop or a failure calls
 * `run` on the same object again.
 */
import { Component, type ReactNode } from "react";
import { asyncUtils, CancellationToken } from "../../model/environment/asyncUtils.ts";
import { logService } from "../../model/environment/logService.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { ArchiveDropZone } from "./ArchiveDropZone.tsx";
import { ArchiveImporter, type ImportProgress } from "./ArchiveImporter.ts";
import "./archive.css";
import { ImportExportProgressLog } from "./ImportExportProgressLog.tsx";

interface ImportArchiveDialogProps {
  readonly onClose: () => void;
  /** Something was added to this directory, which is new in the store. */
  readonly onImportedDirInfoChange: (directoryId: string) => void;
}

interface ImportArchiveDialogState {
  readonly file?: File | undefined;
  readonly progressing: ImportProgress;
  readonly state: "none" | "importing" | "stop" | "failed" | "success";
  /** Of the import that failed, or the name of the new directory. */
  readonly detail: string;
}

const ImportLayer = modalService.getModalDialog();
const nothingDone: ImportProgress = {
  entityCount: 0,
  entityIdx: 0,
  resourceCount: 0,
  resourceIdx: 0,
  resourceProgressRatio: 0,
  logText: "",
};

/**
 * The keys are the states in which the start button shows. "importing" and "success" are missing,
 * so after a success a file has to be chosen again, which sets "none" and brings the button back.
 */
const startLabels = { none: "Import", stop: "Resume Import", failed: "Retry Import" };

/** Imports a `.tolvane` file where no host does it. */
export class ImportArchiveDialog extends Component<
  ImportArchiveDialogProps,
  ImportArchiveDialogState
> {
  override state: ImportArchiveDialogState = {
    progressing: nothingDone,
    state: "none",
    detail: "",
  };
  private importer: ArchiveImporter | undefined;
  /**
   * Belongs to the latest run. The one made here serves no run, but spares the callers of `cancel`
   * a test for undefined.
   */
  private operation = new CancellationToken();

  /**
   * Cancels a run that is still going when the parent removes the dialog. Once that run settles,
   * `start` can still report its directory.
   */
  override componentWillUnmount() {
    this.operation.cancel();
  }

  /**
   * Another file needs another importer, or a start would go on with the earlier file. `detail`
   * may keep its old text, as "none" doesn't show it.
   */
  private readonly choose = (file: File) => {
    this.importer = new ArchiveImporter(file);
    this.setState({ file, progressing: nothingDone, state: "none" });
  };

  private readonly start = async () => {
    const { importer } = this;
    if (!importer) return;
    const operation = new CancellationToken();
    this.operation = operation;
    this.setState({ state: "importing" });
    try {
      const detail = await importer.run(operation, (progressing) => this.setState({ progressing }));
      this.setState({ state: "success", detail });
    } catch (error) {
      // A stop by the user arrives as an abort error. It isn't logged, and the button then offers
      // to resume.
      if (asyncUtils.isAbortError(error)) {
        this.setState({ state: "stop" });
      } else {
        logService.error(error);
        // What was thrown may have no message or an empty one, and then the fixed text is shown.
        const { message } = error as Partial<Error>;
        this.setState({ state: "failed", detail: message || "Unable to import" });
      }
    }
    // Also what a stopped import has brought is there.
    const directoryId = importer.getRootImportedDirServerId();
    // Reached after success, stop and failure alike, so the parent can be called more than once
    // for one file. Without a directory id there is nothing to report.
    if (directoryId) this.props.onImportedDirInfoChange(directoryId);
  };

  private describeState(): string {
    const { state, detail } = this.state;
    switch (state) {
      case "none":
        return "";
      case "importing":
        return "Importing to .tolvane file...";
      case "stop":
        return "Importing has been stoped.";
      case "failed":
        return `Importing failed, please retry. Details: ${detail}`;
      case "success":
        return `Importing successfully! New Folder "${detail}" added`;
    }
  }

  override render(): ReactNode {
    const { file, progressing, state } = this.state;
    const isImporting = state === "importing";
    return (
      <ImportLayer show>
        <DialogFrame
          show
          title="Import .tolvane file"
          size="medium"
          style={modalService.getCenterStyle()}
          showOk={false}
          cancelLabel="Close"
          isCancelDisabled={isImporting}
          onClose={() => {
            // A running import has to be stopped before the dialog can be closed from here.
            if (!isImporting) this.props.onClose();
          }}
        >
          <div className="import-archive">
            <ArchiveDropZone disabled={isImporting} name={file?.name} onFile={this.choose} />
            <div className="archive-action">
              <span role="status">{this.describeState()}</span>
              {isImporting && <Button onClick={() => this.operation.cancel()}>Stop</Button>}
              {state in startLabels && (
                <Button variant="primary" disabled={!file} onClick={this.start}>
                  {startLabels[state as keyof typeof startLabels]}
                </Button>
              )}
            </div>
            <ImportExportProgressLog progressing={progressing} />
          </div>
        </DialogFrame>
      </ImportLayer>
    );
  }
}
