/*
 * Lets the user type LaTeX, previews it in a read-only editor and hands the parsed lines to the
 * owner. A keystroke reaches the state and the page-wide `lastLatex` at once, but parsing is put
 * off, so the preview and the error message can lag behind the field. The import therefore parses
 * the current text again and doesn't rely on the preview. An empty list of lines counts as failure
 * throughout. The dialog never closes itself; that is left to the owner's callbacks.
 */
import { type ChangeEvent, Component, createRef, type ReactNode } from "react";
import { MathEditor } from "../editor-view/MathEditor.tsx";
import { appEnvironment } from "../model/appEnvironment.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { scheduler } from "../model/scheduler.ts";
import type { EditorModel, LineModel, TheoremInfo } from "../model/types.ts";
import { DialogFrame } from "../ui/DialogFrame.tsx";
import { TextArea } from "../ui/formParts.tsx";
import { modalService } from "../ui/modalService.tsx";
import { LatexParser } from "./LatexParser.ts";
import "./latexDialogs.css";
import { latexSamples } from "./latexSamples.ts";
import { wrapInMathContainer } from "./wrapInMathContainer.ts";

interface ImportLatexDialogProps {
  /** The text is the content of a math area. */
  readonly forMathMode: boolean;
  /** The document's kinds of theorem. */
  readonly theoremInfo: TheoremInfo | undefined;
  /**
   * Gets the lines as parsed, without the math container that the preview puts around them in math
   * mode.
   */
  readonly onSuccessfulParse: (lines: readonly LineModel[]) => void;
  readonly onClose: () => void;
}

interface ImportLatexDialogState {
  readonly latex: string;
  /**
   * The preview. After a failed parse it keeps what the last readable text gave.
   */
  readonly model: EditorModel;
  /**
   * Any message here also disables the Import button.
   */
  readonly errorMessage: string;
  readonly isImporting: boolean;
}

const ModalDialog = modalService.getModalDialog();
const latexParser = new LatexParser();
/** Characters from which on an import takes a noticeable time. */
const longText = 20_000;

/** What was typed last, of either kind, as long as the page lives. */
const lastLatex = { math: "", text: "" };

/** Reads LaTeX that the user types, and shows what it becomes. */
export class ImportLatexDialog extends Component<ImportLatexDialogProps, ImportLatexDialogState> {
  /**
   * Initialisers run directly after `super(props)`, so `kind` is set before the constructor goes
   * on to read `lastLatex` with it.
   */
  private readonly kind = this.props.forMathMode ? "math" : "text";
  private readonly field = createRef<HTMLTextAreaElement>();
  private readonly runLater = scheduler.createLaterRunObject("latest", 600);

  constructor(props: ImportLatexDialogProps) {
    super(props);
    // Text typed earlier in the same mode goes before the sample, so a reopened dialog continues
    // where the user was.
    const latex = lastLatex[this.kind] || getSample(props.forMathMode);
    // The first parse is not put off, so the preview is there with the first render.
    this.state = {
      latex,
      model: this.createPreview(this.parseLatex(latex)),
      errorMessage: "",
      isImporting: false,
    };
  }

  /**
   * The text is selected so that typing or pasting replaces it. The field may be gone by the time
   * this runs, hence the optional calls.
   */
  override componentDidMount() {
    scheduler.waitALitteWhile(() => {
      this.field.current?.focus();
      this.field.current?.select();
    });
  }

  /**
   * A parse that still waits would otherwise set the state of a dialog that is gone.
   */
  override componentWillUnmount() {
    this.runLater.cancel();
  }

  private parseLatex(latex: string): readonly LineModel[] {
    const { forMathMode, theoremInfo } = this.props;
    return latexParser.parse(latex, forMathMode ? "MathExpression" : "Expression", theoremInfo);
  }

  private createPreview(lines: readonly LineModel[]): EditorModel {
    const { theoremInfo } = this.props;
    // The preview needs the document's kinds of theorem as well. For a formula they go into the
    // inner model, which is then wrapped as the one block of a new editor, so that the lines are
    // shown as mathematics and not as text.
    const model = { ...modelFactory.createEditorWith(lines), theoremInfo };
    return this.props.forMathMode
      ? modelFactory.createEditorWithSingleLineBlocks([wrapInMathContainer(model)])
      : model;
  }

  private readonly change = ({ target }: ChangeEvent<HTMLTextAreaElement>) => {
    const latex = target.value;
    // Kept before parsing, so that text which can't be read yet is not lost when the dialog
    // closes.
    lastLatex[this.kind] = latex;
    this.setState({ latex });
    // Uses the text of this event, since `this.state` may not have it yet.
    this.runLater.later(() => {
      const lines = this.parseLatex(latex);
      if (lines.length === 0) this.setState({ errorMessage: "Could not parse latex" });
      else this.setState({ model: this.createPreview(lines), errorMessage: "" });
    });
  };

  /**
   * 19,999 characters are imported within the click. From 20,000 on, the state callback makes sure
   * that the message is rendered, and the further wait lets the browser paint it before parsing
   * blocks the page.
   */
  private readonly import = () => {
    if (this.state.latex.length < longText) this.importNow();
    // The window stands still meanwhile, and has to say why before.
    else this.setState({ isImporting: true }, () => scheduler.waitALitteWhile(this.importNow));
  };

  /**
   * Checks the result itself, because the button may be pressed before the delayed parse has found
   * an error. After success `isImporting` stays as it is, so a long import shows its progress
   * until the owner removes the dialog; after a failure the dialog becomes usable again.
   */
  private readonly importNow = () => {
    const lines = this.parseLatex(this.state.latex);
    if (lines.length > 0) this.props.onSuccessfulParse(lines);
    else this.setState({ isImporting: false });
  };

  override render(): ReactNode {
    const { errorMessage, isImporting, latex, model } = this.state;
    const { forMathMode, onClose } = this.props;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          className="import-latex"
          title="Import Latex Dialog"
          size="large"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), maxWidth: "95%" }}
          okLabel="Import"
          isOkDisabled={errorMessage !== ""}
          isProgressing={isImporting}
          message={isImporting && "Importing…"}
          isMessageOk
          onOk={this.import}
          onCancel={onClose}
        >
          <div className="latex-dialog">
            <div className="latex-notes">
              * Only support basic Math Mode with commands/symbols existed in this app
              <br />* Do not support macro or commands like: \hphantom, \rlap, \hskip
            </div>
            <div className="latex-box">
              {forMathMode && (
                <div className="latex-frame">
                  {"\\begin{equation*}"}
                  <small>(You are inserting latex inside Math Mode area)</small>
                </div>
              )}
              <TextArea
                inputRef={this.field}
                className="latex"
                aria-label="LaTeX source"
                autoComplete="off"
                autoCorrect="off"
                autoCapitalize="off"
                spellCheck={false}
                value={latex}
                onChange={this.change}
              />
              {forMathMode && <div className="latex-frame">{"\\end{equation*}"}</div>}
            </div>
            <div role="status" className="latex-error">
              {errorMessage}
            </div>
            <div className="latex-preview">
              <MathEditor readOnly preventFocusOnCreated model={model} />
            </div>
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }
}

/**
 * A sample for the first opening: a formula in math mode, otherwise a document, which is shorter
 * on phones and tablets.
 */
function getSample(forMathMode: boolean): string {
  if (forMathMode) return latexSamples.formula;
  return appEnvironment.isMobileOrTablet() ? latexSamples.short : latexSamples.document;
}
