/*
 * One dialog shell shows three account forms in turn. The view held in state picks a record of
 * title, form and button label, which is spread into AccountFormDialog; the login view adds the
 * social buttons above and the links to the other two forms below. Those links and the way back
 * change nothing but the view, while closing is left to the owner through onClose.
 */
import { Component } from "react";
import { AccountFormDialog } from "./AccountFormDialog.tsx";
import { emailLoginForm, registerForm, resetPasswordForm } from "./accountForms.ts";
import { SocialLoginButtons } from "./SocialNetworkIcon.tsx";
import { socialLogin } from "./socialLogin.ts";

interface LoginDialogProps {
  readonly onClose: () => void;
}

type LoginView = "login" | "register" | "reset-password";

/**
 * Login leaves okLabel undefined; its form record carries a submitLabel, "Login", instead.
 */
const views = {
  login: { title: "Login", form: emailLoginForm, okLabel: undefined },
  register: { title: "Register Form", form: registerForm, okLabel: "Register And Login" },
  "reset-password": {
    title: "Reset Password Form",
    form: resetPasswordForm,
    okLabel: "Reset Password and Login",
  },
};

/** Signs in; also the way to a new account, and back to one whose password is lost. */
export class LoginDialog extends Component<LoginDialogProps, { readonly view: LoginView }> {
  override state: { readonly view: LoginView } = { view: "login" };

  override render() {
    const { view } = this.state;
    // In the login view the cancel label is "Close" and onBack is undefined; in "register" it is
    // "Back to login" and onBack sets the view to "login" again.
    const isLogin = view === "login";
    const show = (next: LoginView) => this.setState({ view: next });
    return (
      <AccountFormDialog
        {...views[view]}
        className="login-dialog"
        cancelLabel={isLogin ? "Close" : "Back to login"}
        onBack={isLogin ? undefined : () => show("login")}
        onClose={this.props.onClose}
        above={isLogin && <SocialLoginButtons onLoginWith={socialLogin.login} />}
        below={
          isLogin && (
            <div className="account-links">
              <button type="button" onClick={() => show("register")}>
                Register a new Account?
              </button>
              <button type="button" onClick={() => show("reset-password")}>
                Reset Password?
              </button>
            </div>
          )
        }
      />
    );
  }
}
