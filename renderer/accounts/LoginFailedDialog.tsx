/*
 * Shows a fixed warning that signing in went wrong, with no OK button and no state of its own, so
 * it stays up until the owner reacts to onClose and takes it away.
 */
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import "./accounts.css";

/**
 * Taken once as the module loads, so every render uses the same component type; React would mount
 * the content anew for a different one.
 */
const Modal = modalService.getModalDialog();

export function LoginFailedDialog({ onClose }: { readonly onClose: () => void }) {
  return (
    <Modal show>
      <DialogFrame
        show
        title="Login failed"
        className="login-failed-dialog"
        size="medium"
        style={{
          ...modalService.getCenterStyle(),
          height: 180,
          border: "1px solid var(--ui-danger-action)",
        }}
        showOk={false}
        cancelLabel="Close"
        onCancel={onClose}
      >
        <div className="account-warning">
          <Icon name="warning" size={28} />
          There is problem with login process, please try again later or login with different
          account
        </div>
      </DialogFrame>
    </Modal>
  );
}
