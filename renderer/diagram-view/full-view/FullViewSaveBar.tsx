/*
 * Draws the foot of the dialog and decides when a save or a close may go through. The button, the
 * timer and the keyboard shortcut share one save method, which asks canSave first, so none of them
 * can start a save while another runs or while the confirmation is open. The component stores no
 * diagram itself: it combines the dialog's isDirty with the document's status and calls onSave or
 * onClose.
 */
import { Component, type ReactNode } from "react";
import type { DocumentStatus } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { DialogActions } from "../../ui/dialogs/DialogActions.tsx";
import { DialogStatus } from "../../ui/dialogs/DialogStatus.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { type KeyInfo, keydownStack } from "../../ui/dom/keydownStack.ts";
import { commandKeyName, pageKeys } from "../../ui/menus/commandKeys.ts";

interface FullViewSaveBarProps {
  /** Every change is everybody's at once. */
  readonly inColMode: boolean;
  /** Changes wait that the document doesn't have yet. */
  readonly isDirty: boolean;
  readonly saveStatus: DocumentStatus;
  readonly onSave: () => void;
  readonly onClose: () => void;
}

const ConfirmLayer = modalService.getModalDialog();
const autosaveInterval = 15_000;

/** The foot of the full view. Nothing of it gets lost: it saves by itself, and asks before closing. */
export class FullViewSaveBar extends Component<
  FullViewSaveBarProps,
  { readonly isConfirming: boolean }
> {
  override state = { isConfirming: false };
  /**
   * Stays undefined in inColMode; clearInterval accepts that.
   */
  private autosave: ReturnType<typeof setInterval> | undefined;

  /**
   * The key handler is registered in both modes, so the shortcut is still caught when there is
   * nothing to save. The timer can call save blindly, because save does nothing without changes.
   */
  override componentDidMount(): void {
    keydownStack.stack(this.handleKey);
    if (!this.props.inColMode) this.autosave = setInterval(this.save, autosaveInterval);
  }

  override componentWillUnmount(): void {
    keydownStack.remove(this.handleKey);
    clearInterval(this.autosave);
  }

  /**
   * A failed or outstanding save of the document counts too, so the button remains usable for
   * another try after isDirty has been cleared.
   */
  private hasChanges(): boolean {
    const { isDirty, saveStatus } = this.props;
    return isDirty || saveStatus === "error" || saveStatus === "unsave";
  }

  private canSave(): boolean {
    const { inColMode, saveStatus } = this.props;
    return !inColMode && saveStatus !== "saving" && !this.state.isConfirming && this.hasChanges();
  }

  private readonly save = (): void => {
    if (this.canSave()) this.props.onSave();
  };

  /**
   * Asks only about edits that the document doesn't have. If just the document's own save failed,
   * it closes without a question; while a save runs, it does nothing.
   */
  readonly close = (): void => {
    if (this.canSave() && this.props.isDirty) this.setState({ isConfirming: true });
    else if (this.props.saveStatus !== "saving") this.props.onClose();
  };

  private readonly handleKey = (info: KeyInfo): void => {
    const { altKey, ctrlKey, keyCode, metaKey, shiftKey } = info.event;
    // On a Mac the command key counts, and only without Ctrl; elsewhere it is Ctrl.
    const isHeld = appEnvironment.isMac() ? metaKey && !ctrlKey : ctrlKey;
    if (keyCode !== pageKeys.save.keyCode || !isHeld || altKey || shiftKey) return;
    // Set before save checks anything, so other handlers don't get this key even if no save
    // follows. Keys that don't match have returned above and go on to them.
    info.stopOther = true;
    this.save();
  };

  /**
   * The order decides: inColMode comes before any status, and a running save before pending
   * changes.
   */
  private getLabel(): string {
    const { inColMode, saveStatus } = this.props;
    if (inColMode) return "InSync";
    if (saveStatus === "saving") return "Saving";
    return this.hasChanges() ? "Save" : "Saved";
  }

  override render(): ReactNode {
    const { isDirty, onClose, saveStatus } = this.props;
    const isSaving = saveStatus === "saving";
    return (
      <>
        <DialogActions>
          <Button dialogAction disabled={isSaving} onClick={this.close}>
            Close
          </Button>
          <Button
            dialogAction
            variant="primary"
            disabled={!this.canSave()}
            loading={isSaving}
            onClick={this.save}
          >
            {this.getLabel()}
          </Button>
          {isDirty && <small className="dg-save-hint">({commandKeyName}+S)</small>}
        </DialogActions>
        {saveStatus === "error" && (
          <DialogStatus
            tone="error"
            message="Error on saving. Please try again or refresh the page."
          />
        )}
        <ConfirmLayer show={this.state.isConfirming}>
          <ConfirmDialog
            show
            title="Discard diagram changes"
            label="There are unsaved changes, are you sure to close"
            okLabel="Discard"
            okVariant="danger"
            onClose={(isConfirmed) => {
              // Reset for both answers, since an open confirmation blocks saving. After a refusal
              // the changes are still there and the timer can save them; after "Discard" the
              // dialog closes without onSave.
              this.setState({ isConfirming: false });
              if (isConfirmed) onClose();
            }}
          />
        </ConfirmLayer>
      </>
    );
  }
}
