/*
 * Shows a table in a modal dialog with an editor of its own, whose single block is a copy of that
 * table. The copy has the command of the designer's view, so clicks on rules change it and not the
 * document. On OK the block is read back from the editor, turned into an ordinary table again and
 * passed to onOk; cancelling just closes. The properties panel beside the editor has no props, as
 * it reaches the table through tablePropertiesBus.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import type { EditorModel, PageSettings } from "../../model/records/types.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { LatexTablePropertiesPanel } from "./LatexTablePropertiesPanel.tsx";
import "./latexTableDesign.css";
import type { LatexTableBlock } from "./latexTableBlock.ts";

interface LatexTableDesignDialogProps {
  readonly model: LatexTableBlock;
  /** What a table of full width has here, in pixels. */
  readonly designedWidth: number;
  readonly pageSettings: PageSettings;
  readonly mtSettings: MathEditorProps["settings"];
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly onOk: (edited: LatexTableBlock) => void;
  readonly onClose?: (() => void) | undefined;
}

const Modal = modalService.getModalDialog();

/** With room for the controls around the table. */
const rootStyle = { height: "auto", minHeight: "auto", padding: "0 0 20px 25px" } as const;

/** Edits the rules and widths of a table on a copy of it. */
export class LatexTableDesignDialog extends Component<LatexTableDesignDialogProps> {
  /**
   * Made once per dialog, so a table that changes in the props while the dialog is open doesn't
   * replace the one being edited.
   */
  private readonly initialModel = this.createModel();
  private editor: { getModel(): EditorModel } | null = null;

  private createModel(): EditorModel {
    const { designedWidth, model, pageSettings } = this.props;
    // The copy is shallow: cells and line arrays are still shared with the document's block, so
    // edits have to replace them, as the border selection does, and not write into them.
    const copy = { ...model, ___designedWidth: designedWidth, text: "\\latex-table-designed" };
    return { id: "tt1", lines: [{ id: "tt2", blocks: [copy] }], pageSettings };
  }

  private readonly accept = (): void => {
    const { onClose, onOk } = this.props;
    // If the editor or its block isn't there, onOk is skipped, but the dialog still closes.
    const edited = this.editor?.getModel().lines[0]?.blocks[0];
    if (edited) {
      // The pixel width and the designer's command must not get into the document: with
      // ___designedWidth left in, a full-width table would stay at that many pixels instead of
      // 100%.
      const { ___designedWidth: _width, ...table } = edited as LatexTableBlock;
      onOk({ ...table, text: "\\latex-table" });
    }
    onClose?.();
  };

  override render(): ReactNode {
    const { designedWidth, MathTypeClss, mtSettings, onClose, pageSettings } = this.props;
    // The document's colours, whatever those of the dialog are.
    const [background, color] = pageSettings.isDarkMode ? ["#1e1e1e", "#e0e0e0"] : ["#fff", "#000"];
    return (
      <Modal show>
        <DialogFrame
          show
          title="LaTeX table design"
          size="medium"
          scroll="body"
          style={{
            ...modalService.getCenterStyle(),
            width: designedWidth + 360,
            maxWidth: "95vw",
            maxHeight: "80vh",
          }}
          okLabel="OK"
          onOk={this.accept}
          onCancel={() => onClose?.()}
        >
          <div className="latex-table-design">
            <LatexTablePropertiesPanel />
            <div className="latex-table-design-page" style={{ background, color }}>
              <MathTypeClss
                ref={(editor) => {
                  // React passes null here when the editor unmounts, which accept allows for.
                  this.editor = editor as unknown as typeof this.editor;
                }}
                readOnly
                model={this.initialModel}
                settings={mtSettings}
                style={{ paddingTop: 48, border: 0, marginTop: 0, width: "100%" }}
                rootEditorStyle={rootStyle}
              />
            </div>
          </div>
        </DialogFrame>
      </Modal>
    );
  }
}
