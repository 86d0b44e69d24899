/*
 * Puts the panel of theorem kinds into a modal dialog with a footer for saving and cancelling. The
 * edited list stays in the panel's state; on saving, the dialog reads it through a ref, passes it
 * to `onSave` and waits for the promise. Meanwhile the frame is busy and its content disabled.
 * After a failure the footer shows an error and the edits are still there for another try.
 */
import { Component, createRef, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { TheoremDefinition, TheoremInfo } from "../../model/records/types.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import {
  SettingsDialogFooter,
  type SettingsSaveAction,
} from "../../ui/dialogs/SettingsDialogFooter.tsx";
import { TheoremManagementPanel } from "./TheoremManagementPanel.tsx";

interface TheoremOptionsDialogProps {
  readonly theoremInfo: TheoremInfo | undefined;
  /** How many theorems of each kind the document has. */
  readonly theoremUsages: ReadonlyMap<string, number>;
  /** The key of the theorem's kind from which the dialog was opened. */
  readonly ownKind?: string | undefined;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  /**
   * A rejected promise is how a failure reaches the dialog. On success the owner has to close the
   * dialog, since `save` doesn't call `onClose`.
   */
  readonly onSave: (
    theorems: readonly TheoremDefinition[],
    isItalic: boolean,
    setAsDefault: boolean,
    ownKind: string | undefined,
  ) => Promise<void>;
  readonly onClose: () => void;
}

interface TheoremOptionsDialogState {
  readonly isSaving: boolean;
  readonly isError: boolean;
}

/**
 * Taken once for the module and not in `render`. If the component type changed between renders,
 * React would mount the content anew and the panel would lose its edits.
 */
const DialogLayer = modalService.getModalDialog();

/** The kinds of theorem of a document. Nothing reaches it before the user saves. */
export class TheoremOptionsDialog extends Component<
  TheoremOptionsDialogProps,
  TheoremOptionsDialogState
> {
  override state: TheoremOptionsDialogState = { isSaving: false, isError: false };
  private readonly panel = createRef<TheoremManagementPanel>();
  /**
   * Changes at once, whereas `state.isSaving` may change only with the next render. A second click
   * in between is stopped by this field.
   */
  private isSaving = false;

  private readonly save = async (action: SettingsSaveAction): Promise<void> => {
    const panel = this.panel.current;
    // Also returns when the panel isn't mounted, because `undefined` counts as not valid. An
    // invalid list needs no message here, as the panel shows its own.
    if (this.isSaving || !panel?.isValid()) return;
    this.isSaving = true;
    this.setState({ isSaving: true, isError: false });
    let isError = false;
    try {
      const setAsDefault = action === "save-set-as-default";
      // Takes the kind from the panel's state and not from the props, which still hold the one
      // from before the edit.
      const { italic, ownKind, theorems } = panel.state;
      await this.props.onSave(theorems, italic, setAsDefault, ownKind);
    } catch (error) {
      console.error(error);
      // The error ends here as a flag, so the promise of `save` doesn't reject for it; the footer
      // drops that promise with `void`.
      isError = true;
    }
    this.isSaving = false;
    // Reached after success and failure alike, so the content is enabled again in both cases.
    this.setState({ isSaving: false, isError });
  };

  override render(): ReactNode {
    const { onClose, ownKind, requestPickerSettings, theoremInfo, theoremUsages } = this.props;
    const { isError, isSaving } = this.state;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Theorem Options"
          size="large"
          scroll="body"
          style={{
            ...modalService.getCenterStyle(),
            width: "auto",
            height: 400,
            maxWidth: "95vw",
          }}
          busy={isSaving}
          contentDisabled={isSaving}
          renderFooterContent={() => (
            <SettingsDialogFooter
              loading={isSaving}
              isError={isError}
              errorMessage="Error on Saving, please try again"
              onSave={(action) => void this.save(action)}
              onCancel={onClose}
            />
          )}
          onClose={onClose}
        >
          <TheoremManagementPanel
            ref={this.panel}
            theoremInfo={theoremInfo}
            theoremUsages={theoremUsages}
            ownKind={ownKind}
            requestPickerSettings={requestPickerSettings}
          />
        </DialogFrame>
      </DialogLayer>
    );
  }
}
