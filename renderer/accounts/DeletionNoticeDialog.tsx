/*
 * Provides the two notices that follow a deletion request on the signed-out page: the token to be
 * copied, and the word that the account is gone. Both put their text into one shared frame, whose
 * OK button leads to the login and whose cancel button closes. They only show what they are given;
 * keeping the token and deciding when a notice appears is up to the caller.
 */
import { Component, type ReactNode } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { TextArea } from "../ui/controls/formParts.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./accounts.css";

interface NoticeProps {
  readonly onLogin: () => void;
  readonly onClose: () => void;
}

const Modal = modalService.getModalDialog();

/** What a signed-out page has to tell about a deletion; signing in is one press away. */
function DeletionNoticeDialog(props: NoticeProps & { title: string; children: ReactNode }) {
  const { title, onLogin, onClose, children } = props;
  return (
    <Modal show>
      <DialogFrame
        show
        title={title}
        className="login-dialog"
        size="medium"
        style={{ ...modalService.getCenterStyle(), width: 430 }}
        overlayStyle={{ background: "rgb(0 0 0 / 35%)" }}
        cancelLabel="Close"
        okLabel="Login"
        onOk={onLogin}
        onCancel={onClose}
      >
        <div className="account-text">{children}</div>
      </DialogFrame>
    </Modal>
  );
}

interface DeleteAccountTokenDialogProps extends NoticeProps {
  readonly token: string;
}

/** Shows the token that the deletion will ask for; nobody can ask for the same one again. */
export class DeleteAccountTokenDialog extends Component<
  DeleteAccountTokenDialogProps,
  { readonly isCopied: boolean }
> {
  override state = { isCopied: false };

  private readonly copy = async () => {
    try {
      // Rejects when the browser denies access to the clipboard. Where navigator.clipboard doesn't
      // exist at all, the call throws, and the catch covers that as well. In both cases the label
      // must not claim a copy.
      await navigator.clipboard.writeText(this.props.token);
    } catch {
      // The text stands there to be copied by hand.
      return;
    }
    this.setState({ isCopied: true });
    // Two seconds later the button offers copying again.
    setTimeout(() => this.setState({ isCopied: false }), 2000);
  };

  override render() {
    // The token stands in a read-only field that selects its whole text on focus, so copying by
    // hand takes one click and the usual keys, without the risk of missing a character.
    const { token, onLogin, onClose } = this.props;
    return (
      <DeletionNoticeDialog title="Account Deletion Token" onLogin={onLogin} onClose={onClose}>
        <p>
          Copy this token now. Log in again, open Account Info, choose Initiate Account Deletion,
          then select "Input Token and Delete Account".
        </p>
        <TextArea
          className="account-token"
          aria-label="Account deletion token"
          readOnly
          rows={4}
          value={token}
          onFocus={(event) => event.target.select()}
        />
        <Button onClick={this.copy}>{this.state.isCopied ? "✓ Copied" : "Copy Token"}</Button>
      </DeletionNoticeDialog>
    );
  }
}

/**
 * Takes no data about the account, only the two ways out, which it passes on unchanged to the
 * shared frame.
 */
export function DeleteAccountCompletedDialog(props: NoticeProps) {
  return (
    <DeletionNoticeDialog title="Account Deletion Completed" {...props}>
      <p>
        Your account and related documents have been deleted. The next login will start as a new
        empty account.
      </p>
    </DeletionNoticeDialog>
  );
}
