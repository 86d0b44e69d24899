/*
 * Asks whether to quit, naming the unsaved documents and the dialogs still open. It keeps no
 * state: both lists come in as props, and the answer goes out through onClose and onQuit.
 */
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";

interface QuitDialogProps {
  readonly unsavedNames: readonly string[];
  /** What was written in them is in no document yet. */
  readonly openDialogs: readonly string[];
  readonly onQuit: () => void;
  readonly onClose: () => void;
}

const ModalDialog = modalService.getModalDialog();

/** Asked when the window is to close over unsaved work. */
export function QuitDialog({ unsavedNames, openDialogs, onQuit, onClose }: QuitDialogProps) {
  // An empty list gets no line. The separator carries the inner quotes, so the names A and B read
  // "A", "B".
  return (
    <ModalDialog show>
      <ConfirmDialog
        show
        title="Unsaved changes"
        label="There is an Unsaved Document, do you want to quit ?"
        placeHolder={
          <>
            {unsavedNames.length > 0 && (
              <div className="confirm-label">{unsavedNames.join(", ")}</div>
            )}
            {openDialogs.length > 0 && (
              <div className="confirm-label">
                What was written in "{openDialogs.join('", "')}" isn't confirmed yet.
              </div>
            )}
          </>
        }
        okLabel="Yes"
        okVariant="danger"
        cancelLabel="No"
        onClose={(confirmed) => {
          // Closing comes first and for both answers; onQuit follows only after Yes.
          onClose();
          if (confirmed) onQuit();
        }}
      />
    </ModalDialog>
  );
}
