import { Component, createRef, type ReactNode } from "react";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { AccountForm } from "./AccountForm.tsx";
import type { AccountFormKind } from "./accountForms.ts";
import "./accounts.css";

interface AccountFormDialogProps {
  readonly title: string;
  readonly className: string;
  readonly form: AccountFormKind;
  /** Absent for a form with a button of its own. */
  readonly okLabel?: string | undefined;
  readonly cancelLabel?: string | undefined;
  /** Takes the form's place when it was accepted. */
  readonly doneMessage?: string;
  readonly above?: ReactNode;
  readonly below?: ReactNode;
  /** The cancel button leads here in place of closing. */
  readonly onBack?: (() => void) | undefined;
  readonly onClose: () => void;
}

/** How the form that the record names is getting on; another form starts with nothing to tell. */
interface AccountFormDialogState {
  readonly formKey?: string;
  readonly message?: string;
  readonly progress?: "running" | "done";
}

const Modal = modalService.getModalDialog();

/** A dialog around one form at a time, with its message and its progress. */
export class AccountFormDialog extends Component<AccountFormDialogProps, AccountFormDialogState> {
  override state: AccountFormDialogState = {};
  private readonly form = createRef<AccountForm>();

  override render() {
    const { form, title, className, okLabel, cancelLabel, doneMessage, onBack, onClose } =
      this.props;
    const { formKey, ...reported } = this.state;
    const { message, progress } = formKey === form.key ? reported : {};
    const isDone = progress === "done";
    const report = (next: Omit<AccountFormDialogState, "formKey">) =>
      this.setState({ message: undefined, progress: undefined, ...next, formKey: form.key });
    return (
      <Modal show>
        <DialogFrame
          show
          title={title}
          className={className}
          size="medium"
          scroll="body"
          style={modalService.getCenterStyle()}
          message={message}
          messageStyle={{ maxWidth: 280 }}
          isProgressing={progress === "running"}
          showOk={!!okLabel && !isDone}
          okLabel={okLabel}
          cancelLabel={isDone ? "Close" : cancelLabel}
          onOk={() => this.form.current?.run()}
          onCancel={onBack ?? onClose}
          onClose={onClose}
        >
          {isDone ? (
            <div className="account-success" role="status">
              {doneMessage}
            </div>
          ) : (
            <div className="account-dialog-body">
              {this.props.above}
              <AccountForm
                key={form.key}
                ref={this.form}
                form={form}
                isProgressing={progress === "running"}
                onErrorMsg={(text) => report({ message: text })}
                onProgressing={() => report({ progress: "running" })}
                onDone={() => report({ progress: "done" })}
              />
              {this.props.below}
            </div>
          )}
        </DialogFrame>
      </Modal>
    );
  }
}
