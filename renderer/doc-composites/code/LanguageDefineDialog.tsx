/*
 * Shows the language editor in a modal and stores its result through the provider. The edits live
 * in CustomLanguageEditor, which is reached by a ref: "Save" takes its data, and cancelling first
 * asks whether it has changes. If there are some, a second modal lies over the first until the
 * user has decided.
 */
import { Component, type ComponentClass, createRef, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { logService } from "../../model/environment/logService.ts";
import type { CustomLanguageProvider } from "../../model/records/codeLanguageRecords.ts";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { CustomLanguageEditor } from "./CustomLanguageEditor.tsx";

interface LanguageDefineDialogProps {
  readonly customLanguageProvider: CustomLanguageProvider;
  /** For the sample. */
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  /** The languages are saved. */
  readonly onOk: () => void;
  readonly onClose: () => void;
}

interface LanguageDefineDialogState {
  readonly confirming: boolean;
  readonly saving: boolean;
  readonly error: string;
}

/**
 * A component for each of the two modals, as they can be open at the same time.
 */
const Modal = modalService.getModalDialog();
const ConfirmModal = modalService.getModalDialog();

/** The code languages that the user has described. Nothing is stored before "Save" succeeds. */
export class LanguageDefineDialog extends Component<
  LanguageDefineDialogProps,
  LanguageDefineDialogState
> {
  override state = { confirming: false, saving: false, error: "" };
  private readonly editor = createRef<CustomLanguageEditor>();
  /**
   * Read once and then kept, since the editor finds out whether it is dirty by comparing with the
   * `items` of this very object.
   */
  private readonly settings = this.props.customLanguageProvider.get() ?? { items: [] };

  private readonly save = async (): Promise<void> => {
    const { customLanguageProvider, onClose, onOk } = this.props;
    const settings = this.editor.current?.getData();
    // Without an editor there is nothing to take, and while a save is running another one does not
    // begin.
    if (!settings || this.state.saving) return;
    this.setState({ saving: true, error: "" });
    try {
      await customLanguageProvider.set(settings);
    } catch (error) {
      logService.error(error);
      // The dialog stays open with the edits still in the editor, and "Save" can be pressed again.
      this.setState({
        saving: false,
        error: "Could not save, please check Internet Connection, or Login to save",
      });
      return;
    }
    // Reached only after `set` has succeeded. `saving` stays true, so the button remains disabled
    // until the dialog goes away.
    onOk();
    onClose();
  };

  /**
   * Closes at once if nothing has changed. Otherwise the dialog stays, and the answer to the
   * confirmation decides.
   */
  private readonly cancel = (): void => {
    if (this.editor.current?.isDirty) this.setState({ confirming: true });
    else this.props.onClose();
  };

  override render(): ReactNode {
    const { confirming, error, saving } = this.state;
    return (
      <>
        <Modal show>
          <DialogFrame
            show
            title="Code languages"
            size="medium"
            scroll="body"
            style={{
              ...modalService.getCenterStyle(),
              width: "calc(100% - 100px)",
              maxWidth: 900,
              height: "calc(100% - 100px)",
              maxHeight: 700,
            }}
            footerStyle={{ flexShrink: 0 }}
            okLabel="Save"
            isOkDisabled={saving}
            isProgressing={saving}
            message={error}
            disableEscapeToClose
            hasChanges={() => this.editor.current?.isDirty ?? false}
            onOk={this.save}
            onCancel={this.cancel}
          >
            <CustomLanguageEditor
              ref={this.editor}
              customLanguageSettings={this.settings}
              MathTypeClss={this.props.MathTypeClss}
            />
          </DialogFrame>
        </Modal>
        <ConfirmModal show={confirming}>
          <ConfirmDialog
            show
            title="Discard language changes"
            label="There are unsaved changes. Are you sure to close?"
            okLabel="Discard"
            okVariant="danger"
            style={{ margin: "190px auto auto" }}
            onClose={(confirmed) => {
              // The question goes away with either answer. If it was declined, the editor behind
              // it has kept its state and the user can go on.
              this.setState({ confirming: false });
              if (confirmed) this.props.onClose();
            }}
          />
        </ConfirmModal>
      </>
    );
  }
}
