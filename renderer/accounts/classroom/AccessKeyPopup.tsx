/*
 * Asks for a key in a modal dialog and hands the typed text to openWithKey, whose promise decides
 * whether the key is right. The text lives in state, and the confirm dialog's onOk turns the
 * promise's outcome into onSuccess or onError. Pressing Enter in the field reaches onOk through
 * the dialog's ref.
 */
import { Component, createRef } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";

interface AccessKeyPopupProps {
  /** Fails when the key is wrong. */
  readonly openWithKey: (key: string) => Promise<void>;
  readonly onClose: () => void;
}

const Modal = modalService.getModalDialog();

/** Asks a student for the key that the instructor gave out. */
export class AccessKeyPopup extends Component<AccessKeyPopupProps, { readonly key: string }> {
  override state = { key: "" };
  private readonly dialog = createRef<ConfirmDialog>();
  private readonly input = createRef<HTMLInputElement>();

  override componentDidMount() {
    // The ref is read when the callback runs, not now, and the optional call covers a popup that
    // is gone by then.
    scheduler.waitALitteWhile(() => this.input.current?.focus());
  }

  override render() {
    const { openWithKey, onClose } = this.props;
    // onOk closes over this value, so it sends the key as of the latest render.
    const { key } = this.state;
    return (
      <Modal show>
        <ConfirmDialog
          ref={this.dialog}
          show
          title="Document access key"
          okLabel="Open document"
          noIcon
          onOk={(onSuccess, onError) =>
            openWithKey(key).then(onSuccess, () => onError("Wrong key, please try again"))
          }
          onClose={onClose}
          placeHolder={
            <FormField label="Access Key:" labelWidth={80}>
              <TextInput
                inputRef={this.input}
                style={{ width: 200 }}
                autoComplete="off"
                spellCheck={false}
                value={key}
                onChange={(event) => this.setState({ key: event.target.value })}
                onKeyDown={(event) => {
                  // Going through the dialog instead of calling openWithKey here lets the dialog
                  // receive the outcome and show the error.
                  if (event.key === "Enter") this.dialog.current?.triggerOk();
                }}
              />
            </FormField>
          }
        />
      </Modal>
    );
  }
}
