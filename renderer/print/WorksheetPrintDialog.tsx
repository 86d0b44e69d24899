/*
 * Builds a worksheet model from the document for a chosen audience and scope, draws it in a
 * read-only editor, and hands that editor's element to the print settings. Another choice brings a
 * new model and a new editor, and closes the print settings. Printing stays disabled until the new
 * editor reports that it is mounted. The print settings work on the preview, but the owner of the
 * settings is the source document's handler.
 */
import { Component, createRef, type ReactNode } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { keepNumbers } from "../model/numbering/documentNumbers.ts";
import type { EditorModel } from "../model/records/types.ts";
import { buildWorksheet, type WorksheetAudience } from "../model/records/worksheetBuilder.ts";
import { Button } from "../ui/controls/Button.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { PrintSettingsDialog } from "./PrintSettingsDialog.tsx";
import "./worksheetPrint.css";

interface WorksheetPrintDialogProps {
  /** The document that holds the exercises. */
  readonly model: EditorModel;
  /** Of that document, which keeps the print settings. */
  readonly contextHandler: FixedContextHandler;
  /** Where printing was asked for; that exercise can be printed alone. */
  readonly exerciseId?: string | undefined;
  readonly settings: MathEditorProps["settings"];
  readonly onClose: () => void;
}

type Scope = "exercise" | "document";

/**
 * The projected model is derived from audience and scope, so the three have to change together.
 */
interface WorksheetPrintDialogState {
  readonly audience: WorksheetAudience;
  readonly scope: Scope;
  readonly projected: EditorModel;
  readonly printOpen: boolean;
  /** Pages are made of the drawn preview, so they wait for it. */
  readonly ready: boolean;
}

/**
 * Taken once at module level, so that React meets the same component type on each render and keeps
 * the dialog's content mounted.
 */
const WorksheetLayer = modalService.getModalDialog();

const worksheetAudiences: readonly {
  readonly key: WorksheetAudience;
  readonly value: string;
  /**
   * Shown below the select box for the version that is chosen.
   */
  readonly description: string;
}[] = [
  {
    key: "student",
    value: "Student worksheet",
    description: "Questions and writing space. Hints and solutions are omitted.",
  },
  {
    key: "hints",
    value: "Worksheet with hints",
    description: "Questions, hints and writing space. Solutions are omitted.",
  },
  {
    key: "teacher",
    value: "Teacher answer key",
    description: "Questions, hints and worked solutions. No student writing space.",
  },
];

const printScopes: readonly { readonly key: Scope; readonly value: string }[] = [
  { key: "exercise", value: "This exercise" },
  { key: "document", value: "Whole document" },
];

/** Shows the exercises of a document as a worksheet, and prints what it shows. */
export class WorksheetPrintDialog extends Component<
  WorksheetPrintDialogProps,
  WorksheetPrintDialogState
> {
  /**
   * The initializer may call project because React's constructor has already set the props and
   * project is a prototype method; an arrow function field declared further down would not exist
   * yet. The scope starts as the whole document even when an exercise is given.
   */
  override state: WorksheetPrintDialogState = {
    audience: "student",
    scope: "document",
    projected: this.project("student", "document"),
    printOpen: false,
    ready: false,
  };
  /**
   * Null until the preview mounts. When the key changes, React points it at the new editor.
   */
  private readonly preview = createRef<MathEditor>();

  /**
   * An undefined exercise id stands for the whole document, so the id is passed on only in the
   * "exercise" scope. The source model goes to keepNumbers too, since the worksheet may hold a
   * single exercise out of it.
   */
  private project(audience: WorksheetAudience, scope: Scope): EditorModel {
    const { exerciseId, model } = this.props;
    const chosen = scope === "exercise" ? exerciseId : undefined;
    return keepNumbers(buildWorksheet(model, audience, chosen), model);
  }

  private choose(audience: WorksheetAudience, scope: Scope): void {
    // Choosing the same again must not reach setState: ready would turn false while the editor's
    // key stayed the same, so no new editor would mount to set it back, and the print button would
    // stay disabled.
    if (audience === this.state.audience && scope === this.state.scope) return;
    const projected = this.project(audience, scope);
    // One update for all fields, so the new key and the new model reach the preview together.
    // Clearing ready blocks printing until that editor has mounted, and clearing printOpen drops
    // settings that were opened for the old element.
    this.setState({ audience, scope, projected, printOpen: false, ready: false });
  }

  /**
   * The drawing comes before the state change because the print settings receive the preview's own
   * element, and parts not drawn yet would be missing from it.
   */
  private readonly openPrint = (): void => {
    drawWholePage(this.preview.current?.getMathTypeHtmlElement());
    this.setState({ printOpen: true });
  };

  /**
   * Without an exercise id the scope choice is left out, and the scope then stays "document".
   */
  override render(): ReactNode {
    const { exerciseId, onClose } = this.props;
    const { audience, printOpen, ready, scope } = this.state;
    return (
      <WorksheetLayer show>
        <DialogFrame
          show
          title="Worksheet Preview"
          className="worksheet-print"
          style={modalService.getCenterStyle()}
          onClose={onClose}
          renderFooterContent={() => (
            <div className="ui-dialog-buttons">
              <Button dialogAction className="cancel" onClick={onClose}>
                Back to document
              </Button>
              <Button dialogAction variant="primary" disabled={!ready} onClick={this.openPrint}>
                Print / Save PDF
              </Button>
            </div>
          )}
        >
          <div className="worksheet-print-content">
            {exerciseId && (
              <fieldset aria-label="Print scope">
                <span>Include</span>
                <SelectBox
                  title="Print scope"
                  width={180}
                  data={printScopes}
                  value={scope}
                  onChange={(key) => this.choose(audience, key)}
                />
              </fieldset>
            )}
            <fieldset aria-label="Worksheet version">
              <span>Version</span>
              <SelectBox
                title="Worksheet version"
                width={180}
                data={worksheetAudiences}
                value={audience}
                onChange={(key) => this.choose(key, scope)}
              />
              <small>{worksheetAudiences.find(({ key }) => key === audience)?.description}</small>
            </fieldset>
            <div className="worksheet-print-preview">{this.renderPreview()}</div>
          </div>
          {printOpen && this.renderPrintSettings()}
        </DialogFrame>
      </WorksheetLayer>
    );
  }

  /**
   * The key makes each pair of choices a separate editor: going from "student document" to
   * "teacher document" unmounts the old one and mounts another with the new model, which then sets
   * ready through its mount callback.
   */
  private renderPreview(): ReactNode {
    const { audience, projected, scope } = this.state;
    return (
      <MathEditor
        key={`${audience} ${scope}`}
        ref={this.preview}
        readOnly
        preventFocusOnCreated
        footnoteEnabled
        deprecatedPageWidth={700}
        model={projected}
        settings={this.props.settings}
        onMountedProcessed={() => this.setState({ ready: true })}
      />
    );
  }

  /**
   * Reads the ref while rendering, which works because the button that sets printOpen is enabled
   * only after the preview has mounted; without an editor or element nothing is shown. Closing
   * resets printOpen alone, so the preview stays ready for another print.
   */
  private renderPrintSettings(): ReactNode {
    const editor = this.preview.current;
    const element = editor?.getMathTypeHtmlElement();
    if (!editor || !element) return null;
    return (
      <PrintSettingsDialog
        updater={editor.rootBatchUpdater}
        fixedContextHandler={editor.getFixedContextHandler()}
        mathTypeHtml={element}
        settingsOwner={this.props.contextHandler}
        onClose={() => this.setState({ printOpen: false })}
      />
    );
  }
}
