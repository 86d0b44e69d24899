/*
 * Tells why saving has stopped and offers two ways on: reload, or go on editing. The text comes
 * from the caller, and both choices are only passed back, so reloading itself is the caller's
 * work.
 */
import { Button } from "../../ui/controls/Button.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import "./SaveUnavailableDialog.css";

interface SaveUnavailableDialogProps {
  readonly message: string;
  readonly onReload: () => void;
  readonly onIgnore: () => void;
}

const ModalDialog = modalService.getModalDialog();

/** The store refuses this page's saves until it is loaded anew: the session ended, or another one
 * changed the document. */
export function SaveUnavailableDialog({ message, onReload, onIgnore }: SaveUnavailableDialogProps) {
  // Closing the frame counts as "Continue to Edit", so the page is reloaded only by the button
  // that says so. The footer of its own replaces the usual pair of buttons.
  return (
    <ModalDialog show>
      <DialogFrame
        show
        title="Document saving unavailable"
        size="medium"
        style={{ ...modalService.getCenterStyle(), width: 440 }}
        onClose={onIgnore}
        renderFooterContent={() => (
          <div className="save-unavailable-buttons">
            <Button onClick={onIgnore}>Continue to Edit</Button>
            <Button variant="primary" onClick={onReload}>
              Reload
            </Button>
          </div>
        )}
      >
        <div className="save-unavailable-message">
          <Icon name="warning" size={24} />
          {message}
        </div>
      </DialogFrame>
    </ModalDialog>
  );
}
