import { Component, createRef, type KeyboardEvent, type ReactNode } from "react";
import { FormField, TextArea } from "../controls/formParts.tsx";
import { DialogFrame } from "./DialogFrame.tsx";
import { typingPlace } from "./typingPlace.ts";

interface DocumentNameDialogProps {
  title: string;
  okLabel?: string;
  label: string;
  /** Keeps the label for assistive technology only. */
  hideLabel?: boolean;
  documentName?: string;
  /** Content below the name, such as a second field. */
  placeHolder?: ReactNode;
  /** The dialog closes when it resolves, and shows the message when it fails. */
  onOk: (name: string) => Promise<void>;
  onClose: () => void;
}

interface DocumentNameDialogState {
  nodeName: string;
  isProgressing: boolean;
  errorMessage: string;
}

const maxLength = 300;
const toName = (text: string) => text.replace(/[\r\n]/g, "");

/** Asks for one name. Its owner mounts it to show it. */
export class DocumentNameDialog extends Component<
  DocumentNameDialogProps,
  DocumentNameDialogState
> {
  override state: DocumentNameDialogState = {
    nodeName: this.props.documentName ?? "",
    isProgressing: false,
    errorMessage: "",
  };
  private readonly input = createRef<HTMLTextAreaElement>();
  private isClosed = false;
  private sentName: string | undefined;
  /** With which the owner's work has succeeded. */
  private acceptedName: string | undefined;

  override componentDidMount() {
    // At once: letters typed meanwhile would go elsewhere.
    this.input.current?.focus();
    this.input.current?.select();
  }

  override componentWillUnmount() {
    this.isClosed = true;
    const { acceptedName, state } = this;
    // Whoever types on behind Enter means the text that comes next, such as that of a new document.
    if (acceptedName !== undefined && state.nodeName.startsWith(acceptedName)) {
      void typingPlace.write(state.nodeName.slice(acceptedName.length));
    }
  }

  private isNameTooLong(): boolean {
    return this.state.nodeName.trim().length > maxLength;
  }

  private isOkDisabled(): boolean {
    return !this.state.nodeName.trim() || this.isNameTooLong();
  }

  private readonly ok = async () => {
    const { nodeName } = this.state;
    this.sentName = nodeName;
    this.setState({ isProgressing: true, errorMessage: "" });
    try {
      await this.props.onOk(nodeName);
      this.acceptedName = nodeName;
      // The user may have closed it, and be in another dialog by now.
      if (!this.isClosed) this.props.onClose();
    } catch (error) {
      const errorMessage = (error as Error).message;
      this.setState(({ nodeName: typed }) => ({
        nodeName: toName(typed),
        isProgressing: false,
        errorMessage,
      }));
    }
  };

  private readonly handleKey = (event: KeyboardEvent) => {
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    event.preventDefault();
    event.stopPropagation();
    const { isProgressing, nodeName } = this.state;
    if (!isProgressing && !this.isOkDisabled()) void this.ok();
    // Behind letters for the text that comes next. Right behind the name it is only impatience.
    if (isProgressing && nodeName !== this.sentName) this.setState({ nodeName: `${nodeName}\n` });
  };

  override render() {
    const { title, okLabel = "Save", label, hideLabel, placeHolder, onClose } = this.props;
    const { nodeName, isProgressing, errorMessage } = this.state;
    return (
      <DialogFrame
        show
        title={title}
        className="document-name"
        size="medium"
        scroll="body"
        btnLarge
        okLabel={okLabel}
        isOkDisabled={this.isOkDisabled()}
        isProgressing={isProgressing}
        message={this.isNameTooLong() ? `Maximum character is ${maxLength}` : errorMessage}
        onOk={this.ok}
        onCancel={onClose}
      >
        <div style={{ flex: 1, minWidth: 0, padding: 2 }}>
          <FormField label={label} labelHidden={hideLabel} layout="column">
            <TextArea
              inputRef={this.input}
              rows={1}
              value={nodeName}
              style={{ resize: "none" }}
              onChange={({ target: { value } }) =>
                this.setState({ nodeName: isProgressing ? value : toName(value) })
              }
              onKeyDown={this.handleKey}
            />
          </FormField>
          {placeHolder}
        </div>
      </DialogFrame>
    );
  }
}
