import { Component, type CSSProperties, type ReactNode } from "react";
import "./ConfirmDialog.css";
import { DialogFrame } from "./DialogFrame.tsx";
import "../dom/elements.ts";
import { Icon } from "../icons/icons.tsx";
import { modalService } from "./modalService.tsx";

export interface ConfirmDialogProps {
  show: boolean;
  title?: string;
  label?: ReactNode;
  /** Content below the question, such as an input. */
  placeHolder?: ReactNode;
  icon?: ReactNode;
  noIcon?: boolean;
  okLabel?: string;
  okVariant?: "primary" | "danger";
  cancelLabel?: string;
  /** "Close" only informs. */
  buttonType?: "Close" | "OkCancel";
  /** A question that comes by itself: no key of somebody who is writing answers it. */
  mustBeRead?: boolean;
  /** What the answer has begun isn't done yet. */
  isProgressing?: boolean;
  style?: CSSProperties;
  /** Runs the confirmed action, which calls back once it is done or has failed. */
  onOk?: (onSuccess: () => void, onError: (message: string) => void) => void;
  onClose: (confirmed: boolean) => void;
}

interface ConfirmDialogState {
  errorMessage: string;
  isProgressing: boolean;
}

let lastId = 0;
const asking: ConfirmDialogState = { errorMessage: "", isProgressing: false };

/** Asks, runs the confirmed action itself, and stays open with the error when that fails. */
export class ConfirmDialog extends Component<ConfirmDialogProps, ConfirmDialogState> {
  override state = asking;
  private readonly labelId = `confirm-label-${++lastId}`;
  // The action under way. Answers of an earlier one, which the user has cancelled, are dropped:
  // they would confirm the next question.
  private run: object | undefined;

  override componentDidUpdate(previous: ConfirmDialogProps) {
    if (this.props.show && !previous.show) {
      this.run = undefined;
      this.setState(asking);
    }
  }

  override componentWillUnmount() {
    this.run = undefined;
  }

  /** As if the OK button had been pressed; for Enter in an input of `placeHolder`. */
  triggerOk = () => {
    if (this.run) return;
    if (!this.props.onOk) {
      this.close(true);
      return;
    }
    const run = {};
    const end = (then: () => void) => () => {
      if (this.run !== run) return;
      this.run = undefined;
      then();
    };
    this.run = run;
    this.setState({ isProgressing: true });
    this.props.onOk(
      end(() => this.close(true)),
      (errorMessage) => end(() => this.setState({ errorMessage, isProgressing: false }))(),
    );
  };

  private close(confirmed: boolean) {
    this.run = undefined;
    this.setState({ isProgressing: false });
    this.props.onClose(confirmed);
  }

  private renderIcon() {
    const { icon, noIcon, okVariant } = this.props;
    if (icon || noIcon) return icon;
    return (
      <Icon
        name="warning"
        size="2em"
        className={okVariant === "danger" ? "confirm-icon danger" : "confirm-icon"}
      />
    );
  }

  override render() {
    const { buttonType, label, mustBeRead, placeHolder, okLabel = "Confirm" } = this.props;
    const isNotice = buttonType === "Close";
    return (
      <DialogFrame
        className="confirm-dialog"
        title={this.props.title ?? "Confirm action"}
        size="medium"
        describedBy={label ? this.labelId : undefined}
        initialFocus={mustBeRead ? undefined : "cancel"}
        disableEscapeToClose={mustBeRead}
        hideCloseButton={mustBeRead}
        style={{ ...modalService.getCenterStyle(), ...this.props.style }}
        show={this.props.show}
        showOk={!isNotice}
        okLabel={okLabel}
        okVariant={this.props.okVariant}
        cancelLabel={this.props.cancelLabel ?? (isNotice ? "Close" : "Cancel")}
        message={this.state.errorMessage}
        isProgressing={this.state.isProgressing || this.props.isProgressing}
        onOk={this.triggerOk}
        onCancel={() => this.close(false)}
      >
        <confirm-dialog>
          {this.renderIcon()}
          {label && (
            <div id={this.labelId} className="confirm-label">
              {label}
            </div>
          )}
          {placeHolder}
        </confirm-dialog>
      </DialogFrame>
    );
  }
}
