/*
 * Takes LaTeX from a text field, parses it after a pause in typing and draws the result in a
 * read-only editor below. The preview is limited and serves only for looking: pressing Import
 * parses the current text again and hands all its lines to the owner, who inserts them and closes
 * the dialog. The last text of each kind, math or plain, is kept in the module and returns when
 * the dialog opens again. A text that can't be parsed or drawn gives a message, and a message
 * blocks the import.
 */
import { type ChangeEvent, Component, createRef, type ReactNode } from "react";
import { LatexParser, type ParsedLatex } from "../conversion/reading/LatexParser.ts";
import type { KeptLatex } from "../conversion/reading/LatexSource.ts";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../model/records/types.ts";
import { TextArea } from "../ui/controls/formParts.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./latexDialogs.css";
import { latexSamples } from "../conversion/latexSamples.ts";
import type { LatexSettings, Surroundings } from "../conversion/reading/latexGrammar.ts";
import { wrapInMathContainer } from "../conversion/writing/wrapInMathContainer.ts";
import { withCounting } from "./withCounting.ts";

interface ImportLatexDialogProps {
  /** The text is the content of a math area. */
  readonly forMathMode: boolean;
  /** Shown in place of the last import, and replaced by what it becomes. */
  readonly selectedLatex: string | undefined;
  readonly surroundings: Surroundings;
  readonly onSuccessfulParse: (
    lines: readonly LineModel[],
    settings: LatexSettings,
    latex: string,
  ) => void;
  readonly onClose: () => void;
}

interface ImportLatexDialogState {
  readonly latex: string;
  readonly preview: Preview;
  /**
   * Empty means that the text may be imported; anything else disables the button and hides the
   * list of kept commands.
   */
  readonly errorMessage: string;
  readonly isImporting: boolean;
}

interface Preview {
  readonly model: EditorModel;
  readonly kept: readonly KeptLatex[];
  /** The text has more. */
  readonly isCut: boolean;
}

/** A whole lecture takes half a minute to draw. */
const mostShownLines = 50;

const ModalDialog = modalService.getModalDialog();
const latexParser = new LatexParser();
/** Characters from which on an import takes a noticeable time. */
const longText = 20_000;

/** What was typed last, of either kind, as long as the page lives. */
const lastLatex = { math: "", text: "" };

/** Reads LaTeX that the user types, and shows what it becomes. */
export class ImportLatexDialog extends Component<ImportLatexDialogProps, ImportLatexDialogState> {
  /**
   * Fields are set right after the call of super, so the constructor can already use this one.
   */
  private readonly kind = this.props.forMathMode ? "math" : "text";
  private readonly field = createRef<HTMLTextAreaElement>();
  private readonly runLater = scheduler.createLaterRunObject("latest", 600);

  constructor(props: ImportLatexDialogProps) {
    super(props);
    // A selected text wins over the last one. The last one is empty at first, after a refusal and
    // when the user cleared the field, and then the sample stands in.
    const latex = props.selectedLatex ?? (lastLatex[this.kind] || getSample(props.forMathMode));
    // Parsed without delay, so the first drawing already has its preview.
    const preview = this.createPreview(this.parseLatex(latex));
    this.state = { latex, preview, errorMessage: "", isImporting: false };
  }

  override componentDidMount() {
    // The dialog may be closed before the wait is over, and then the field is null.
    scheduler.waitALitteWhile(() => {
      this.field.current?.focus();
      this.field.current?.select();
    });
  }

  override componentWillUnmount() {
    // A parse that still waits would otherwise set the state of a dialog that is gone.
    this.runLater.cancel();
  }

  private parseLatex(latex: string): ParsedLatex {
    const { forMathMode, surroundings } = this.props;
    // In a math area the text is read as a formula from its first character, without signs around
    // it; otherwise as running text that may contain formulas.
    const startRule = forMathMode ? "MathExpression" : "Expression";
    return latexParser.parseWithReport(latex, startRule, surroundings);
  }

  /**
   * Makes the model to draw. Running text gets the theorem kinds and the counting as an import
   * would; a formula is wrapped in a math container on a single line.
   */
  private createPreview({ kept, lines, ...settings }: ParsedLatex): Preview {
    // Text that defines no kinds of theorem uses those of the document into which it goes.
    const theoremInfo = settings.theoremInfo ?? this.props.surroundings.theoremInfo;
    const shown = modelFactory.createEditorWith(lines.slice(0, mostShownLines));
    const model = this.props.forMathMode
      ? modelFactory.createEditorWithSingleLineBlocks([wrapInMathContainer(shown)])
      : withCounting({ ...shown, theoremInfo }, settings);
    return { isCut: lines.length > mostShownLines, kept, model };
  }

  private readonly change = ({ target }: ChangeEvent<HTMLTextAreaElement>) => {
    const latex = target.value;
    // Stored at each key, not at the import, so a cancelled text comes back as well.
    lastLatex[this.kind] = latex;
    this.setState({ latex });
    // The field follows each key, but parsing waits for 600 ms without one.
    this.runLater.later(() => {
      const parsed = this.parseLatex(latex);
      // No lines means failure. The former preview stays in place under the message until a text
      // can be read again.
      if (parsed.lines.length === 0) this.setState({ errorMessage: describeError(parsed) });
      else this.setState({ preview: this.createPreview(parsed), errorMessage: "" });
    });
  };

  /** What can't be drawn here couldn't be drawn in the document, nor when the dialog opens again. */
  private readonly refuse = () => {
    // Without this the same text would be the first one drawn at the next opening, and fail again.
    lastLatex[this.kind] = "";
    this.setState({ errorMessage: "This content can't be shown" });
  };

  private readonly import = () => {
    if (this.state.latex.length < longText) this.importNow();
    // The window stands still meanwhile, and has to say why before.
    else this.setState({ isImporting: true }, () => scheduler.waitALitteWhile(this.importNow));
  };

  private readonly importNow = () => {
    const { latex } = this.state;
    // Parsed from the field, not taken from the preview, which may be cut or up to 600 ms behind
    // the typing.
    const { lines, ...settings } = this.parseLatex(latex);
    // With lines the dialog stays busy until the owner closes it. Without any it becomes usable
    // again and nothing is handed over.
    this.setState({ isImporting: lines.length > 0 });
    if (lines.length > 0) this.props.onSuccessfulParse(lines, settings, latex);
  };

  override render(): ReactNode {
    const { errorMessage, isImporting, latex, preview } = this.state;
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
            {errorMessage === "" && preview.kept.length > 0 && (
              <div className="latex-kept">Kept as LaTeX: {describeKept(preview.kept)}</div>
            )}
            <div className="latex-preview">
              <PreviewGuard key={preview.model.id} onError={this.refuse}>
                <MathEditor readOnly preventFocusOnCreated footnoteEnabled model={preview.model} />
              </PreviewGuard>
            </div>
            {preview.isCut && (
              <div className="latex-notes">
                The preview ends here. The whole text will be imported.
              </div>
            )}
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }
}

/**
 * Keeps an error in drawing the preview from taking the whole dialog down. It is keyed by the id
 * of the model, so another model gets a fresh guard that hasn't failed.
 */
class PreviewGuard extends Component<{
  readonly children: ReactNode;
  readonly onError: () => void;
}> {
  override state = { hasFailed: false };

  /**
   * Runs while React recovers from the error, so the next drawing already leaves the children out.
   */
  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch() {
    // Called after the failed tree is replaced, which is when the dialog may change its own state.
    this.props.onError();
  }

  override render() {
    return !this.state.hasFailed && this.props.children;
  }
}

const describeError = ({ errorLine }: ParsedLatex): string =>
  `Could not parse latex${errorLine === undefined ? "" : `: see line ${errorLine}`}`;

const describeKept = (kept: readonly KeptLatex[]): string =>
  kept.map(({ line, name }) => `${name || "a paragraph"} (line ${line})`).join(", ");

function getSample(forMathMode: boolean): string {
  if (forMathMode) return latexSamples.formula;
  return appEnvironment.isMobileOrTablet() ? latexSamples.short : latexSamples.document;
}
