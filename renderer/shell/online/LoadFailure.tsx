/*
 * Tells in a small dialog that another dialog's code failed to load, under the title that dialog
 * would have had; closing it calls onClose, by which the parent takes it away.
 */
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";

interface LoadFailureProps {
  readonly title: string;
  readonly onClose: () => void;
}

const Modal = modalService.getModalDialog();

/** In place of a dialog whose code didn't come. */
export function LoadFailure({ title, onClose }: LoadFailureProps) {
  return (
    <Modal show>
      <ConfirmDialog
        show
        title={title}
        buttonType="Close"
        label="This dialog could not be loaded. Please check your connection and try again."
        onClose={onClose}
      />
    </Modal>
  );
}
