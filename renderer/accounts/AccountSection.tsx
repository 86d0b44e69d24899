/*
 * Shows the login area to an anonymous visitor and a button with the user's name to anybody else,
 * and keeps track of which account dialog is open. There is a single view in the state, so opening
 * a dialog replaces the one before, and an undefined view means that none is open. The dialogs
 * know nothing of each other: they call back, and this component moves on to the next view. The
 * notice of a failed login has a flag of its own, as it comes from the address and not from a
 * press.
 */
import { Component } from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { httpClient } from "../services/httpClient.ts";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { ProcessingDialog } from "../ui/dialogs/ProcessingDialog.tsx";
import { AccountFormDialog } from "./AccountFormDialog.tsx";
import { AccountInfoDialog } from "./AccountInfoDialog.tsx";
import { changePasswordForm, createEmailLoginForm } from "./accountForms.ts";
import "./accounts.css";
import { DeleteAccountDialog } from "./DeleteAccountDialog.tsx";
import "./elements.ts";
import { LoginFailedDialog } from "./LoginFailedDialog.tsx";
import { LoginNameArea } from "./LoginNameArea.tsx";
import { pageReload } from "./pageReload.ts";
import { SwitchCourseDialog } from "./SwitchCourseDialog.tsx";
import { type UserDetail, UserPopup } from "./UserPopup.tsx";

interface AccountSectionProps {
  readonly isAnonymous: boolean;
  readonly userDetail: UserDetail;
  readonly requestSaveDocument: () => void;
  /** Fails with the reason when work would be lost with the session. */
  readonly saveAllWork: () => Promise<void>;
}

/**
 * What a dialog needs travels with its view: the compiler doesn't let "change-password" be shown
 * without an email, and an error message exists for the logout only.
 */
type AccountView =
  | {
      readonly type:
        | "popup"
        | "account-info"
        | "create-email-login"
        | "delete-account"
        | "switch-course";
    }
  | { readonly type: "change-password"; readonly email: string }
  | { readonly type: "logout"; readonly errorMessage?: string };

interface AccountSectionState {
  readonly view?: AccountView | undefined;
  readonly hasLoginFailed: boolean;
}

/** The service sends somebody back with it whom the other network didn't let in. */
const failedLoginKey = "login-failed";

/** The header's place of the user: who it is and everything around the account. */
export class AccountSection extends Component<AccountSectionProps, AccountSectionState> {
  /**
   * Read from the address once, when the section is mounted; only the presence of the key counts,
   * not its value.
   */
  override state: AccountSectionState = {
    hasLoginFailed: appEnvironment.queryMap.has(failedLoginKey),
  };

  /**
   * Without an argument it clears the view, which is how close works.
   */
  private readonly show = (view?: AccountView) => this.setState({ view });
  private readonly close = () => this.show();

  /**
   * The order matters. Saving comes first because it needs the session that the logout ends, and
   * the page loads anew only after both succeeded. If saving fails, no logout is sent and the user
   * stays signed in.
   */
  private readonly logOut = async () => {
    // Without an error message the dialog shows the progress. After a failure the same view is set
    // again with the reason, so the dialog stays open until the user closes it.
    this.show({ type: "logout" });
    try {
      await this.props.saveAllWork();
      await httpClient.httpPost("/api/up/logout");
      pageReload.now();
    } catch (error) {
      this.show({ type: "logout", errorMessage: (error as Error).message });
    }
  };

  private readonly closeLoginFailure = () => {
    const address = new URL(location.href);
    // Other parameters stay: "?login-failed=1&x=2" becomes "?x=2".
    address.searchParams.delete(failedLoginKey);
    // Or the next load of the page would tell it again.
    history.replaceState(history.state, "", address);
    // Changing the address doesn't draw anything, so the flag has to be cleared as well for the
    // dialog to go.
    this.setState({ hasLoginFailed: false });
  };

  override render() {
    const { isAnonymous, requestSaveDocument, userDetail } = this.props;
    // The name button depends on the view as well: pressing it closes an open popup, and opens the
    // popup in place of whatever else is shown.
    const { view, hasLoginFailed } = this.state;
    return (
      <div className="account-section">
        {isAnonymous ? (
          <LoginNameArea requestSaveDocument={requestSaveDocument} />
        ) : (
          <login-name>
            <button
              type="button"
              aria-haspopup="true"
              aria-expanded={view?.type === "popup"}
              title={userDetail.displayName}
              {...pressOrKey(false, () =>
                this.show(view?.type === "popup" ? undefined : { type: "popup" }),
              )}
            >
              {userDetail.displayName || "Account"}
            </button>
          </login-name>
        )}
        {hasLoginFailed && <LoginFailedDialog onClose={this.closeLoginFailure} />}
        {view && this.renderView(view)}
      </div>
    );
  }

  private renderView(view: AccountView) {
    const { userDetail, saveAllWork } = this.props;
    // Needs no default, as each type of AccountView has its case. A new type needs one here too,
    // or nothing would be drawn for it.
    switch (view.type) {
      case "popup":
        return (
          <UserPopup
            userDetail={userDetail}
            onLogout={this.logOut}
            onOpenAccountInfo={() => this.show({ type: "account-info" })}
            onOpenSwitchCourseDialog={() => this.show({ type: "switch-course" })}
            onClose={this.close}
          />
        );
      // The way to three further dialogs. Closing one of those clears the view and doesn't lead
      // back here.
      case "account-info":
        return (
          <AccountInfoDialog
            onClose={this.close}
            onCreateEmailLogin={() => this.show({ type: "create-email-login" })}
            onChangePassword={(email) => this.show({ type: "change-password", email })}
            onInitiateAccountDeletion={() => this.show({ type: "delete-account" })}
          />
        );
      case "create-email-login":
        return (
          <AccountFormDialog
            title="Create Email Login"
            className="assign-email-login"
            form={createEmailLoginForm}
            okLabel="Create"
            doneMessage="Email login has been created, you can use Email/Password to login to this account."
            onClose={this.close}
          />
        );
      // The form is asked for at each drawing. AccountFormDialog goes by the form's key and not by
      // the object, so typed passwords survive as long as the key stays the same.
      case "change-password":
        return (
          <AccountFormDialog
            title="Change Password Form"
            className="change-pass-dialog"
            form={changePasswordForm(view.email)}
            okLabel="Change Password"
            doneMessage="Password has been changed successfully."
            onClose={this.close}
          />
        );
      // Gets saveAllWork because asking for a deletion token ends the session too, like the
      // logout.
      case "delete-account":
        return <DeleteAccountDialog saveAllWork={saveAllWork} onClose={this.close} />;
      case "switch-course":
        return (
          <SwitchCourseDialog
            currentContextId={userDetail.ltiInfo?.contextId}
            onClose={this.close}
          />
        );
      case "logout":
        return (
          <ProcessingDialog
            title="Logout"
            processingMessage="Saving your documents and signing out..."
            errorMessage={view.errorMessage}
            onClose={this.close}
          />
        );
    }
  }
}
