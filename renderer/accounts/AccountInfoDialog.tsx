/*
 * Asks the service for the account once after mounting and lists what it answers, with buttons for
 * the possible changes. The dialog changes nothing itself: each button calls back to the parent,
 * which puts another dialog in this one's place. The body goes from loading to either the rows or
 * an error text, while the frame around it stays.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../model/environment/logService.ts";
import { httpClient } from "../services/httpClient.ts";
import { Button } from "../ui/controls/Button.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./accounts.css";
import { answerReader, type Fields } from "./answerReader.ts";
import { SocialNetworkIcon } from "./SocialNetworkIcon.tsx";
import { findNetwork } from "./socialLogin.ts";

interface AccountInfo {
  readonly name?: string | undefined;
  readonly network?: string | undefined;
  /** Absent for an account that only a social network opens. */
  readonly emailLogin?: string | undefined;
}

interface AccountInfoDialogProps {
  readonly onClose: () => void;
  readonly onCreateEmailLogin: () => void;
  /**
   * Gets the address along, because the form for the new password is built from it.
   */
  readonly onChangePassword: (emailLogin: string) => void;
  readonly onInitiateAccountDeletion: () => void;
}

interface AccountInfoDialogState {
  readonly info?: AccountInfo;
  readonly hasFailed?: boolean;
}

const fields: Fields<AccountInfo> = { name: "text?", network: "text?", emailLogin: "text?" };
const Modal = modalService.getModalDialog();

/** What the service knows of the account, and the ways to change it. */
export class AccountInfoDialog extends Component<AccountInfoDialogProps, AccountInfoDialogState> {
  override state: AccountInfoDialogState = {};

  override async componentDidMount() {
    try {
      // Handed on without an await, so the reader receives the pending answer. Whatever it fails
      // with comes out at the await of the next line and ends in the catch.
      const answer = httpClient.httpGet("/api/up/account-info");
      this.setState({ info: await answerReader.record(answer, fields) });
    } catch (error) {
      // The reason goes to the log only; the user reads a fixed text.
      logService.warn(error);
      this.setState({ hasFailed: true });
    }
  }

  override render() {
    return (
      <Modal show>
        <DialogFrame
          show
          title="Account Info"
          className="login-dialog"
          size="small"
          style={{ ...modalService.getCenterStyle(), width: 300 }}
          showOk={false}
          cancelLabel="Close"
          onCancel={this.props.onClose}
        >
          <div className="account-info">{this.renderInfo()}</div>
        </DialogFrame>
      </Modal>
    );
  }

  private renderInfo(): ReactNode {
    const { info, hasFailed } = this.state;
    // Has to come before the check for info, which is missing after a failure too: the other way
    // round the dialog would say "Loading..." forever.
    if (hasFailed) {
      return (
        <span role="alert" className="account-danger">
          Error on loading Account info, please close and try again
        </span>
      );
    }
    if (!info) return "Loading...";
    const { name, network, emailLogin } = info;
    const { onCreateEmailLogin, onChangePassword, onInitiateAccountDeletion } = this.props;
    // The login address decides between two sets of rows. For { name: "Ada", network: "github" }
    // the email row holds the button that creates a login, and there is no password row. With an
    // emailLogin the address itself is shown, and the password can be changed. The network row
    // needs a name that findNetwork knows; "github" is then written as "Github".
    return (
      <>
        <Row label="Display Name:">{name}</Row>
        {network && findNetwork(network) && (
          <Row label="Login Network:">
            {network.charAt(0).toUpperCase() + network.slice(1)}
            <SocialNetworkIcon networkFullName={network} isSmall />
          </Row>
        )}
        <Row label="Login Email:">
          {emailLogin ?? <Button onClick={onCreateEmailLogin}>Create Email Login</Button>}
        </Row>
        {emailLogin && (
          <Row label="Password:">
            <Button onClick={() => onChangePassword(emailLogin)}>Change Password</Button>
          </Row>
        )}
        <Row label="Delete:">
          <Button variant="danger" onClick={onInitiateAccountDeletion}>
            Initiate Account Deletion
          </Button>
        </Row>
      </>
    );
  }
}

function Row({ label, children }: { readonly label: string; readonly children: ReactNode }) {
  return (
    <div className="account-info-row">
      <span>{label}</span>
      <div>{children}</div>
    </div>
  );
}
