/*
 * Shows the possible targets of a reference as rows in a read-only editor inside a listbox. The
 * model for that editor is built once, when the dialog is created; if there is none, a message
 * takes the place of the list. Once the editor reports that it is mounted, the cursor collects the
 * rows, highlights the proposed one, and the list takes the focus. A target is chosen either by
 * Enter, through the cursor, or by a click, through an event from the row, and both ways end in
 * onOk.
 */
import { Component, type KeyboardEvent, type ReactNode } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./equationTags.css";
import { tagSelectEvent } from "./TagSelectBox.tsx";
import { TagSelectCursor } from "./TagSelectCursor.ts";
import { type ReferenceTarget, tagSelectModelBuilder } from "./tagSelectModelBuilder.ts";

interface TagSelectDialogProps {
  /** Where the reference will stand. */
  readonly target: MathEditor;
  /** Everything that has a number is offered, and not only equations. */
  readonly hasAllParts: boolean;
  readonly onOk: (chosen: ReferenceTarget) => void;
  readonly onClose: () => void;
}

/**
 * Taken once when the module loads, so that each render uses the same component type. React would
 * remount everything inside if the type changed.
 */
const DialogLayer = modalService.getModalDialog();

/** Lets the user choose what a new reference is to. The last one before it is proposed. */
export class TagSelectDialog extends Component<TagSelectDialogProps> {
  private readonly cursor = new TagSelectCursor();
  /**
   * A Set drops the duplicate when the target is itself the document's editor, so the same editor
   * isn't passed twice.
   */
  private readonly selection = tagSelectModelBuilder.buildSelectModel(
    new Set([this.props.target.getDocumentEditor(), this.props.target]),
    this.props.target.getModel().pageSettings,
    this.props.target.getContainerModel().cursorPos?.line,
    this.props.hasAllParts,
  );
  private list: HTMLElement | null = null;

  /**
   * A row's click arrives as a custom DOM event, for which there is no React prop, so the listener
   * is attached by hand. React calls this with null on unmounting, which removes it again. As a
   * field it keeps its identity, and React doesn't detach and attach it on each render.
   */
  private readonly setList = (list: HTMLElement | null): void => {
    this.list?.removeEventListener(tagSelectEvent, this.onTagSelect);
    this.list = list;
    list?.addEventListener(tagSelectEvent, this.onTagSelect);
  };

  private readonly onTagSelect = (event: Event): void =>
    this.props.onOk((event as CustomEvent<ReferenceTarget>).detail);

  private readonly onListMounted = (): void => {
    // The cursor needs both the list element and drawn rows, which is why this waits for the
    // editor's callback instead of running when the dialog itself mounts.
    if (!this.list || !this.selection) return;
    this.cursor.init(this.list, this.selection.proposedTag);
    this.list.focus();
  };

  private readonly onKeyDown = (event: KeyboardEvent): void => {
    const act = {
      ArrowDown: this.cursor.moveDown,
      ArrowUp: this.cursor.moveUp,
      // With no row highlighted, Enter chooses nothing, but the key is still consumed below.
      Enter: () => {
        const chosen = this.cursor.getChosen();
        if (chosen) this.props.onOk(chosen);
      },
    }[event.key];
    if (!act) {
      // Other keys are offered to the search by typing. That one consumes an event only if it
      // takes the key as text, so keys it turns down keep their usual effect.
      this.cursor.moveToTyped(event);
      return;
    }
    // Without this the arrow keys would also scroll the list, and handlers further out would see
    // keys that have been dealt with here.
    event.preventDefault();
    event.stopPropagation();
    act();
  };

  override render(): ReactNode {
    const { hasAllParts } = this.props;
    const title = hasAllParts ? "Select What to Refer To" : "Select Math Tag";
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title={title}
          size="medium"
          scroll="body"
          showOk={false}
          cancelLabel="Close"
          style={{ ...modalService.getCenterStyle(), width: "auto" }}
          onCancel={this.props.onClose}
        >
          {this.selection ? (
            <div
              ref={this.setList}
              role="listbox"
              aria-label={title}
              className="tag-select"
              tabIndex={0}
              onKeyDown={this.onKeyDown}
            >
              <MathEditor
                readOnly
                deplayRenderEnabled
                preventFocusOnCreated
                darkMode={this.props.target.props.darkMode}
                settings={this.props.target.props.settings}
                model={this.selection.model}
                style={{ width: "auto", minHeight: 0, padding: 0 }}
                onMountedProcessed={this.onListMounted}
              />
            </div>
          ) : (
            <div className="no-items">
              {hasAllParts ? "Nothing here has a number yet" : "There is no Tag to select"}
            </div>
          )}
        </DialogFrame>
      </DialogLayer>
    );
  }
}
