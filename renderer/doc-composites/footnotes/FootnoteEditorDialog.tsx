/*
 * Shows a modal dialog with an editor for the lines of a single footnote. The editor starts from a
 * model that is made once from the draft, and on OK its current lines go to the owner through
 * `onOk`. Until then `getDraft` reads lines and caret from the live editor, both for an owner that
 * is about to unmount and for the frame's question about changes. The toolbar is drawn outside the
 * editor, by a small component that receives the element through its state.
 */
import { Component, createRef, type ReactElement, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import { pageSettingsDefaults } from "../../model/styles/pageSettingsDefaults.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { FootnotePrefix } from "./FootnotePrefix.tsx";
import { footnoteItemWrapper } from "./footnoteItemWrapper.ts";
import "./footnotes.css";

/** What is being written, and where the caret stands in it. */
export interface FootnoteDraft {
  /**
   * Missing or empty lines make the dialog begin with those of an empty editor.
   */
  readonly lines: readonly LineModel[] | undefined;
  readonly selected?: CursorRoute | undefined;
  /** The document has other lines. */
  readonly isChanged?: boolean | undefined;
}

interface FootnoteEditorDialogProps {
  readonly footnoteId: string;
  readonly draft: FootnoteDraft;
  readonly numberText: string;
  /** Of the document, whose settings hold for the note too. */
  readonly editor: MathTypeFuncs;
  readonly onOk: (lines: readonly LineModel[]) => void;
  readonly onCancel: () => void;
}

/**
 * Fetched once for the module, so that its type stays the same from draw to draw. With a new type
 * in each `render`, React would mount the content anew and lose what was typed.
 */
const DialogLayer = modalService.getModalDialog();

/** Edits the content of a footnote in an editor of its own. */
export class FootnoteEditorDialog extends Component<FootnoteEditorDialogProps> {
  private readonly editor = createRef<MathEditor>();
  private readonly toolbar = createRef<FootnoteDialogToolbar>();
  /**
   * Made once for the life of the dialog, so later props don't reset the text. It is also what
   * `getDraft` compares with. The page settings are filled up with defaults and then made smaller:
   * a document with font size 20 gives 18 here.
   */
  private readonly model = footnoteItemWrapper.createModel(
    this.props.draft.lines,
    footnoteItemWrapper.getPageSettings(
      pageSettingsDefaults.getOrDefault(this.props.editor.getPageSettings()),
    ),
  );

  /**
   * Works at any time: while the editor isn't mounted, the draft that came in is handed back as it
   * is.
   */
  getDraft(): FootnoteDraft {
    const { draft } = this.props;
    const editor = this.editor.current;
    if (!editor) return draft;
    const { lines } = editor.getModel();
    // Lines are compared by identity with those the dialog began with. The flag of an earlier
    // draft must be kept: a dialog that goes on from changed lines has these very lines in its
    // model, and would otherwise count as unchanged until the next key.
    const isChanged = draft.isChanged || lines !== this.model.lines;
    return { lines, selected: editor.getSafeSelected(), isChanged };
  }

  /**
   * Gives a copy of the document with the unsaved lines in this footnote, and passes the other
   * blocks on as they are. The lines come from `getDraft`, so the document that is passed in needs
   * no earlier save.
   */
  private readonly addTo = (document: EditorModel): EditorModel => {
    const { lines: fnLines } = this.getDraft();
    return blockContents.mapBlocks(document, (block) =>
      block.id === this.props.footnoteId ? { ...block, fnLines } : block,
    );
  };

  /**
   * If the editor isn't there, the lines that the dialog began with are given back.
   */
  private readonly save = (): void =>
    this.props.onOk(this.editor.current?.getModel().lines ?? this.model.lines);

  /** The editor asks for its toolbar while it is drawn itself. */
  private readonly requestRenderToolbar = (element: ReactElement): void => {
    // The toolbar can be unmounted before this runs; its ref is then empty and the call does
    // nothing.
    scheduler.next(() => this.toolbar.current?.setState({ element }));
  };

  override render(): ReactNode {
    const { editor, numberText, onCancel } = this.props;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Footnote"
          size="medium"
          scroll="body"
          style={{
            ...modalService.getCenterStyle(),
            width: "min(100vw - 100px, 800px)",
            height: "min(100vh - 100px, 300px)",
          }}
          okLabel="OK"
          hasChanges={() => this.getDraft().isChanged ?? false}
          addTo={this.addTo}
          onOk={this.save}
          onCancel={onCancel}
        >
          <div className="footnote-dialog">
            <FootnoteDialogToolbar ref={this.toolbar} />
            <div className="footnote-settings-mt-container">
              <MathEditor
                ref={this.editor}
                model={this.model}
                noteOf={editor.getDocumentEditor()}
                selected={this.props.draft.selected}
                settings={editor.getMtSettings() as MathEditorProps["settings"]}
                requestLocalFonts={editor.requestLocalFonts}
                onUserSettingsChange={editor.onUserSettingsChange}
                onRequestMsgBox={(show, text, type, option) =>
                  show && editor.showMessage(text ?? "", type ?? "info", option)
                }
                toolbarEnabled
                toolbarExportOptionsHide
                requestRenderToolbar={this.requestRenderToolbar}
                restrictedView
                mathTemplatesDisable
                shouldFocusOnCreated
                className="blocks-inline mt-doc-fn"
                style={{ minWidth: 400, minHeight: 100 }}
                firstLinePrefix={
                  <FootnotePrefix
                    text={numberText}
                    settings={this.model.pageSettings ?? pageSettingsDefaults.default}
                  />
                }
              />
            </div>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}

/** Redraws without the editor when a button lights up. */
class FootnoteDialogToolbar extends Component<object, { readonly element?: ReactElement }> {
  /**
   * There is no element until the editor first asks for its toolbar, so the wrapper is drawn empty
   * at first.
   */
  override state: { readonly element?: ReactElement } = {};

  override render(): ReactNode {
    return <div className="role-toolbar-wrapper footnote-toolbar">{this.state.element}</div>;
  }
}
