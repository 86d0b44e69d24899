/*
 * Shows the login button and, depending on state, the login dialog and a notice about an account
 * deletion. The notice is read from browser storage after mounting, so the first render goes
 * without it. The mounted instance publishes itself in a static field, through which the sidebar
 * prompt opens the same dialog. Each way to that dialog runs through requestLoginDialog, which
 * asks for a save first.
 */
import { Component } from "react";
import { logService } from "../model/environment/logService.ts";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { accountDeletion, type DeletionNotice } from "./accountDeletion.ts";
import { DeleteAccountCompletedDialog, DeleteAccountTokenDialog } from "./DeletionNoticeDialog.tsx";
import { LoginDialog } from "./LoginDialog.tsx";

interface LoginNameAreaProps {
  /** Signing in loads the page anew, and takes what is saved into the account. */
  readonly requestSaveDocument: () => void;
}

interface LoginNameAreaState {
  readonly isLoggingIn: boolean;
  /**
   * Undefined until the storage has been read, when nothing was stored, and again once the notice
   * is closed.
   */
  readonly notice?: DeletionNotice | undefined;
}

/** The place in the header from which somebody unknown signs in. */
export class LoginNameArea extends Component<LoginNameAreaProps, LoginNameAreaState> {
  /** For other places that lead to the login dialog. */
  static mounted: LoginNameArea | undefined;

  override state: LoginNameAreaState = { isLoggingIn: false };

  override componentDidMount() {
    LoginNameArea.mounted = this;
    accountDeletion
      .readNotice()
      .then((notice) => this.setState({ notice }))
      .catch(logService.warn);
  }

  override componentWillUnmount() {
    // Clears the field just when it still points here: an instance that mounted before this one
    // went keeps its place.
    if (LoginNameArea.mounted === this) LoginNameArea.mounted = undefined;
  }

  requestLoginDialog = () => {
    this.props.requestSaveDocument();
    this.setState({ isLoggingIn: true });
  };

  /**
   * The type in state decides which stored entry goes, so it is read before the state is cleared.
   * Removing the token is not waited for: the notice closes at once, and a failure is merely
   * logged.
   */
  private readonly closeNotice = () => {
    if (this.state.notice?.type === "token") {
      accountDeletion.clearDeleteAccountToken().catch(logService.warn);
    } else accountDeletion.clearCompleted();
    this.setState({ notice: undefined });
  };

  override render() {
    const { isLoggingIn, notice } = this.state;
    return (
      <>
        <login-name className="need-login">
          <button type="button" {...pressOrKey(false, this.requestLoginDialog)}>
            Login
          </button>
        </login-name>
        {notice?.type === "token" && (
          <DeleteAccountTokenDialog
            token={notice.token}
            onLogin={this.requestLoginDialog}
            onClose={this.closeNotice}
          />
        )}
        {notice?.type === "completed" && (
          <DeleteAccountCompletedDialog
            onLogin={() => {
              // Going on to the login ends this notice, whereas the token dialog's onLogin leaves
              // both its notice and the stored token in place.
              this.closeNotice();
              this.requestLoginDialog();
            }}
            onClose={this.closeNotice}
          />
        )}
        {isLoggingIn && <LoginDialog onClose={() => this.setState({ isLoggingIn: false })} />}
      </>
    );
  }
}
