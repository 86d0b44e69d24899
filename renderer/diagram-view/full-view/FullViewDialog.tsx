/*
 * Puts the diagram editor into a modal frame and carries its work to the document. In inColMode an
 * edit goes to onStore at once; otherwise it only marks the dialog as dirty, until a save stores
 * the diagram and then requests a save of the document. The save bar in the footer decides when
 * saving and closing may happen, and the frame's own close action is sent through it by a ref, so
 * that the question about unsaved changes is asked there as well.
 */
import { Component, createRef, type ReactNode } from "react";
import type { DiagramBlock } from "../../diagram/types.ts";
import type { DocumentInfoComponent, DocumentStatus } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { FullViewEditor, type FullViewEditorProps } from "./FullViewEditor.tsx";
import { FullViewSaveBar } from "./FullViewSaveBar.tsx";

interface FullViewDialogProps extends Omit<FullViewEditorProps, "onChange"> {
  /** Tells of the document; without it the document counts as saved. */
  readonly DocumentInfo: DocumentInfoComponent | undefined;
  readonly requestDocSave: () => void;
  readonly onStore: (block: DiagramBlock) => void;
  readonly onClose: () => void;
}

/**
 * isDirty stays false in inColMode, where no edit waits in the dialog.
 */
interface FullViewDialogState {
  readonly isDirty: boolean;
  readonly showDocName: boolean;
}

/**
 * Obtained once for the module, so the component type stays the same from render to render and
 * React keeps what is mounted inside it.
 */
const ModalDialog = modalService.getModalDialog();
const showDocNameKey = "dg-full-view-dialog-show-doc-name";

const frameStyle = {
  width: "calc(100vw - 50px)",
  height: "calc(100vh - 50px)",
  maxWidth: 1600,
  maxHeight: 1200,
};

/** Edits one diagram in a large window of its own. */
export class FullViewDialog extends Component<FullViewDialogProps, FullViewDialogState> {
  override state: FullViewDialogState = {
    isDirty: false,
    showDocName: Boolean(localStorage.getItem(showDocNameKey)),
  };
  private readonly editor = createRef<FullViewEditor>();
  private readonly saveBar = createRef<FullViewSaveBar>();

  /**
   * Reads the diagram from the mounted editor at the time of the call. Without a mounted editor
   * nothing is stored.
   */
  private store(): void {
    const { editor, props } = this;
    if (editor.current) props.onStore(editor.current.getCurrentDiagramModel());
  }

  /**
   * The order matters: the diagram has to be handed over before the document is asked to save, or
   * the saved document would lack the last edits. An edit after this sets isDirty again through
   * handleChange.
   */
  private readonly save = (): void => {
    this.store();
    this.setState({ isDirty: false });
    // The document has the diagram by then.
    scheduler.next(this.props.requestDocSave, 50);
  };

  /**
   * Runs at each change that the editor reports, so the flag is set only once; further edits cause
   * no more renders of the dialog until a save has cleared it.
   */
  private readonly handleChange = (): void => {
    if (this.props.inColMode) this.store();
    else if (!this.state.isDirty) this.setState({ isDirty: true });
  };

  /**
   * The choice outlives the dialog. Hiding the name removes the key and doesn't write a false
   * value, since the initial state takes any non-empty string as true.
   */
  private readonly toggleName = (): void => {
    const showDocName = !this.state.showDocName;
    if (showDocName) localStorage.setItem(showDocNameKey, "TRUE");
    else localStorage.removeItem(showDocNameKey);
    this.setState({ showDocName });
  };

  /**
   * DocumentInfo takes a function as its child and supplies the status and name. Without it the
   * status is fixed to "saved", so isDirty alone decides whether there is something to save.
   */
  override render(): ReactNode {
    const { DocumentInfo } = this.props;
    return DocumentInfo ? (
      <DocumentInfo>{(status, name) => this.renderDialog(status, name)}</DocumentInfo>
    ) : (
      this.renderDialog("saved", "")
    );
  }

  private renderDialog(saveStatus: DocumentStatus, name: string): ReactNode {
    const { inColMode, onClose } = this.props;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Diagram editor"
          size="wide"
          scroll="body"
          disableEscapeToClose
          hasChanges={() => this.state.isDirty}
          onOk={this.save}
          className="dg-full-view-dialog"
          style={{ ...modalService.getCenterStyle(), ...frameStyle }}
          renderHeaderActions={() => this.renderName(name)}
          onClose={() => this.saveBar.current?.close()}
          renderFooterContent={() => (
            <FullViewSaveBar
              ref={this.saveBar}
              inColMode={inColMode}
              isDirty={this.state.isDirty}
              saveStatus={saveStatus}
              onSave={this.save}
              onClose={onClose}
            />
          )}
        >
          <FullViewEditor ref={this.editor} {...this.props} onChange={this.handleChange} />
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderName(name: string): ReactNode {
    const { showDocName } = this.state;
    return (
      <Button
        variant="header"
        compact
        className="dg-document-name"
        title={showDocName ? "Hide the document's name" : "Show the document's name"}
        onClick={this.toggleName}
      >
        {showDocName ? `Drawing of "${name}"` : <Icon name="info" size={14} />}
      </Button>
    );
  }
}
