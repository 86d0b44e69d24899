/*
 * Leads through the deletion of an account as a chain of steps in one dialog. From the choice, one
 * path goes to a confirmation that saves all work and requests a token; the other goes to the
 * input of a token and then to a last confirmation that deletes. OK moves forward or starts the
 * action, cancel moves back, and the state holds the step along with the mode and the token, which
 * both survive going back and forth. The actions run through one method that handles progress and
 * failure.
 */
import { Component, type ReactNode } from "react";
import { TextArea } from "../ui/controls/formParts.tsx";
import { RadioButton } from "../ui/controls/RadioButton.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { accountDeletion } from "./accountDeletion.ts";
import "./accounts.css";

interface DeleteAccountDialogProps {
  /** Fails when a document can't be saved: with the session its work would be lost. */
  readonly saveAllWork: () => Promise<void>;
  readonly onClose: () => void;
}

/**
 * The mode is the choice made in the first step and decides only where that step leads; from there
 * on the step alone tells where the user is.
 */
type DeletionMode = "request-token" | "delete-with-token";
type DeletionStep = "select" | "request-confirm" | "token-input" | "delete-confirm";

interface DeleteAccountDialogState {
  readonly step: DeletionStep;
  readonly mode: DeletionMode;
  readonly token: string;
  readonly errorMessage: string;
  readonly isProcessing: boolean;
}

/**
 * The order of the entries is the order of the radio buttons. The record type demands both texts
 * for each mode.
 */
const modes: Readonly<Record<DeletionMode, { title: string; description: string }>> = {
  "request-token": {
    title: "Request Account Deletion Token",
    description: "Create a short-lived token, log out, then log in again to confirm deletion.",
  },
  "delete-with-token": {
    title: "Input Token and Delete Account",
    description: "Use a deletion token from a previous request to permanently delete this account.",
  },
};

const Modal = modalService.getModalDialog();

/** Leads through the two stages of deleting an account. */
export class DeleteAccountDialog extends Component<
  DeleteAccountDialogProps,
  DeleteAccountDialogState
> {
  override state: DeleteAccountDialogState = {
    step: "select",
    mode: "request-token",
    token: "",
    errorMessage: "",
    isProcessing: false,
  };

  private show(step: DeletionStep) {
    // An error belongs to the step it came up in, so each move clears it.
    this.setState({ step, errorMessage: "" });
  }

  /**
   * What OK does in each step: the first two only check and move on, the confirmations start the
   * action.
   */
  private readonly ok = () => {
    const { step, mode, token } = this.state;
    switch (step) {
      case "select":
        return this.show(mode === "request-token" ? "request-confirm" : "token-input");
      case "token-input":
        // A token of nothing but blanks counts as missing. The state keeps the text as typed, and
        // it is trimmed again on sending: " abc\n" passes here and is sent as "abc".
        if (token.trim()) return this.show("delete-confirm");
        return this.setState({ errorMessage: "Please input the delete-account token" });
      case "request-confirm":
        return this.run(async () => {
          // Before the request, since that ends the session. When saving fails, the exception
          // skips the request, and its message is shown in this step, where OK tries again.
          await this.props.saveAllWork();
          await accountDeletion.requestToken();
        }, "Could not request delete-account token");
      case "delete-confirm":
        return this.run(
          () => accountDeletion.deleteAccount(token.trim()),
          "Could not delete account",
        );
    }
  };

  /** The page loads anew when it succeeds. */
  private async run(action: () => Promise<void>, failure: string) {
    // Clears the error of an earlier attempt together with the start, so that it doesn't stand
    // beside the progress.
    this.setState({ isProcessing: true, errorMessage: "" });
    try {
      await action();
    } catch (error) {
      // Prefers the reason that the error gives. The fixed text steps in when the message is
      // missing or empty, as with new Error("").
      const errorMessage = (error as Partial<Error>).message || failure;
      // Only a failure ends the processing. After a success the dialog stays busy until the page
      // is gone, so the action can't look ready to be started again.
      this.setState({ isProcessing: false, errorMessage });
    }
  }

  /**
   * One step back: from the last confirmation to the token, which is still filled in, and from the
   * other two to the choice. Only the choice itself closes the dialog.
   */
  private readonly cancel = () => {
    const { step } = this.state;
    if (step === "select") this.props.onClose();
    else this.show(step === "delete-confirm" ? "token-input" : "select");
  };

  override render() {
    const { step, errorMessage, isProcessing } = this.state;
    // The steps in which OK starts an action are labelled "Confirm", the others "Next". Of the two
    // only the deletion gets the danger colour.
    const isConfirmation = step === "request-confirm" || step === "delete-confirm";
    return (
      <Modal show>
        <DialogFrame
          show
          title="Delete Account"
          className="login-dialog"
          size="medium"
          style={{ ...modalService.getCenterStyle(), width: 430 }}
          message={errorMessage}
          messageStyle={{ maxWidth: 390 }}
          isProgressing={isProcessing}
          okLabel={isConfirmation ? "Confirm" : "Next"}
          okVariant={step === "delete-confirm" ? "danger" : "primary"}
          cancelLabel={step === "select" ? "Close" : "Back"}
          onOk={this.ok}
          onCancel={this.cancel}
          onClose={this.props.onClose}
        >
          <div className="account-text">{this.renderStep()}</div>
        </DialogFrame>
      </Modal>
    );
  }

  private renderStep(): ReactNode {
    const { step, mode, token } = this.state;
    switch (step) {
      case "select":
        // The cast is needed because Object.keys yields plain strings. Selecting only changes the
        // mode; the step changes with OK.
        return (
          <>
            <p>Choose how you want to continue.</p>
            {(Object.keys(modes) as DeletionMode[]).map((value) => (
              <div key={value} className="account-choice" data-selected={value === mode}>
                <RadioButton
                  name="delete-account-mode"
                  value={value}
                  checked={value === mode}
                  label={
                    <span>
                      <b>{modes[value].title}</b>
                      {modes[value].description}
                    </span>
                  }
                  onSelect={() => this.setState({ mode: value })}
                />
              </div>
            ))}
          </>
        );
      case "request-confirm":
        return (
          <>
            <p>
              <b>After you confirm, Tolvane will request a delete-account token and log you out.</b>
            </p>
            <p>
              The token will be shown after logout. Copy it, log in again, then choose "Input Token
              and Delete Account" to finish deleting the account.
            </p>
            <p>The token expires in 15 minutes.</p>
          </>
        );
      case "token-input":
        // Typing also removes the complaint about a missing token, which would otherwise stay
        // until the next press.
        return (
          <>
            <p>Paste the account deletion token that was shown after logout.</p>
            <TextArea
              className="account-token"
              aria-label="Account deletion token"
              autoFocus
              spellCheck={false}
              rows={4}
              value={token}
              onChange={(event) => this.setState({ token: event.target.value, errorMessage: "" })}
            />
          </>
        );
      case "delete-confirm":
        return (
          <>
            <p className="account-danger">
              <b>This will permanently delete your account and all related documents.</b>
            </p>
            <p>
              This action cannot be undone. Make sure you are logged in as the same user who
              requested the token.
            </p>
          </>
        );
    }
  }
}
