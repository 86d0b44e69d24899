/*
 * Asks for a shared link and adds it through the store. The text stays in the input element and is
 * read when OK is triggered, by the button or by Enter. From there the link is cut out of the
 * address and dispatched, and the outcome goes back to the dialog through its success or error
 * callback.
 */
import { Component, createRef } from "react";
import { FormField, TextInput } from "../../../ui/controls/formParts.tsx";
import { ConfirmDialog, type ConfirmDialogProps } from "../../../ui/dialogs/ConfirmDialog.tsx";
import { appStore } from "../../../workspace/appStore.ts";
import { addSharedLink } from "../../../workspace/treeActions.ts";

/** Asks for the link to something that somebody else shares. */
export class AddSharedLinkDialog extends Component<{ readonly onClose: () => void }> {
  /**
   * Lets Enter in the text field trigger the dialog's own OK, so both ways run through add.
   */
  private readonly dialog = createRef<ConfirmDialog>();
  private readonly field = createRef<HTMLInputElement>();

  private readonly add: ConfirmDialogProps["onOk"] = (onSuccess, onError) => {
    // " host/share/abc?x=1 " is trimmed, cut to "abc?x=1" and then to "abc". Blank text gives an
    // empty link, which is reported without a request.
    const link = extractLink(this.field.current?.value ?? "");
    if (!link) onError("Link is empty");
    else {
      appStore
        .dispatch(addSharedLink(link))
        .then(onSuccess, (error: Error) => onError(error.message));
    }
  };

  override render() {
    return (
      <ConfirmDialog
        ref={this.dialog}
        show
        title="Add shared link"
        okLabel="Add"
        noIcon
        placeHolder={
          <FormField label="Adding Shared Link:" layout="column">
            <TextInput
              inputRef={this.field}
              autoFocus
              autoComplete="off"
              spellCheck={false}
              onKeyDown={(event) => {
                if (event.key === "Enter") this.dialog.current?.triggerOk();
              }}
            />
          </FormField>
        }
        onOk={this.add}
        onClose={this.props.onClose}
      />
    );
  }
}

/** The service knows a link by the last part of its address. */
const extractLink = (address: string): string =>
  address.trim().split("/").at(-1)?.split("?")[0] ?? "";
