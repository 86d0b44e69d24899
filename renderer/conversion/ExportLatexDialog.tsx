/*
 * Shows text that is already converted in a read-only field, from which it can be copied or
 * downloaded. Nothing is converted here: a choice between the document outputs, or a change in the
 * handling of spaces, is reported through the callbacks, and other text arrives as new `content`.
 * A formula brings its LaTeX and its MathML together, so switching between those two just changes
 * which string is shown. Copying, downloading and the field all read the same `getText`, so they
 * agree on the current choice.
 */
import { Component, type ReactNode } from "react";
import { systemClipboard } from "../editor-input/systemClipboard.ts";
import { appEnvironment } from "../model/appEnvironment.ts";
import { Button } from "../ui/Button.tsx";
import { CheckBox } from "../ui/CheckBox.tsx";
import { DialogActions } from "../ui/DialogActions.tsx";
import { DialogFrame } from "../ui/DialogFrame.tsx";
import { TextArea } from "../ui/formParts.tsx";
import { modalService } from "../ui/modalService.tsx";
import { RadioButton } from "../ui/RadioButton.tsx";
import { UiNote } from "../ui/UiNote.tsx";
import "./latexDialogs.css";
import { downloadFile } from "./downloadFile.ts";
import { buildPackageIncludes } from "./latexPackages.ts";
import type { ConverterType, ExportDialogRequest } from "./types.ts";

interface ExportLatexDialogProps {
  readonly content: ExportDialogRequest;
  /** The text is one that a part of the editor prepared; there is nothing to convert again. */
  readonly hideExportOutputOptions: boolean;
  readonly isMathModeSelected: boolean;
  readonly onSelectedChange: (type: ConverterType) => void;
  readonly onClose: () => void;
}

/**
 * The first two are conversions that the owner of the dialog has to carry out; the internal ones
 * pick one of the texts that `content` already holds.
 */
type Output = "latex-latex" | "latex" | "internal-latex" | "internal-mathml";

interface ExportLatexDialogState {
  readonly selectedOption: Output;
  /**
   * True while the text on display is the one that was copied last; a new choice or new content
   * takes it back.
   */
  readonly copied: boolean;
  readonly showImportScript: boolean;
  readonly ignoreSpace: boolean;
}

/**
 * Fetched once for the module: a component type that changed between renders would make React
 * mount the whole dialog anew.
 */
const ModalDialog = modalService.getModalDialog();

const documentOutputs: readonly [Output, string][] = [
  ["latex-latex", "Convert to Math Mode Latex + Latex (Diagram - Tikz, Section, List Item, Style)"],
  ["latex", "Convert to Math Mode Latex + Plain Text"],
];
const formulaOutputs: readonly [Output, string][] = [
  ["internal-latex", "LaTex"],
  ["internal-mathml", "MathML"],
];
/**
 * Shared by both source fields. Browser help with spelling would only mark source code as wrong,
 * and `readOnly` also tells React that a `value` without a change handler is intended.
 */
const plainField = {
  autoComplete: "off",
  autoCorrect: "off",
  autoCapitalize: "off",
  spellCheck: false,
  readOnly: true,
};

/** Shows converted text, to copy or to keep as a file. */
export class ExportLatexDialog extends Component<ExportLatexDialogProps, ExportLatexDialogState> {
  /**
   * Props can be read here because the base constructor has run before field initialisers do. The
   * presence of MathML decides which of the two groups the first choice comes from.
   */
  override state: ExportLatexDialogState = {
    selectedOption: this.props.content.mathml ? "internal-latex" : "latex-latex",
    copied: false,
    showImportScript: false,
    ignoreSpace: false,
  };

  /**
   * The formula outputs are no conversions of their own and count as "latex-latex" here.
   */
  getConverterType(): ConverterType {
    return this.state.selectedOption === "latex" ? "latex" : "latex-latex";
  }

  private isMathml(): boolean {
    return this.state.selectedOption === "internal-mathml";
  }

  /**
   * Without MathML the LaTeX is given, even if MathML is the chosen output.
   */
  private getText(): string {
    const { latex, mathml } = this.props.content;
    return this.isMathml() && mathml ? mathml : latex;
  }

  override componentDidUpdate(previous: ExportLatexDialogProps) {
    // Content is compared by identity, so a new object counts as new text even if its strings are
    // equal. Testing `copied` as well saves a render when there is no notice to take back.
    if (previous.content !== this.props.content && this.state.copied) {
      this.setState({ copied: false });
    }
  }

  private readonly select = (selectedOption: Output) => {
    this.setState({ selectedOption, copied: false });
    // Switching between LaTeX and MathML of a formula needs no new text, so the owner hears
    // nothing of it.
    if (selectedOption === "latex" || selectedOption === "latex-latex") {
      this.props.onSelectedChange(selectedOption);
    }
  };

  /**
   * The box changes at once, while the text stays as it is until new `content` comes in;
   * `componentDidUpdate` then removes the copied notice.
   */
  private readonly setIgnoreSpace = (ignoreSpace: boolean) => {
    this.setState({ ignoreSpace });
    this.props.content.handler?.onReloadLatex?.(ignoreSpace);
  };

  /**
   * The result of the write becomes the state, so a copy that reports failure shows no notice and
   * also removes an earlier one.
   */
  private readonly copy = () =>
    this.setState({ copied: systemClipboard.writeTextNow(this.getText()) });

  /**
   * `document` is the browser's page here. A page with the title "Notes" gives "Notes.txt", one
   * without a title "document.txt"; MathML is saved as plain text too.
   */
  private readonly download = () =>
    downloadFile(
      new Blob([this.getText()], { type: "text/plain" }),
      `${document.title || "document"}.txt`,
    );

  override render(): ReactNode {
    const isMathml = this.isMathml();
    return (
      <ModalDialog show>
        <DialogFrame
          show
          backDrop
          title="Export Latex Dialog"
          size="large"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), maxWidth: "95%" }}
          onClose={this.props.onClose}
          renderFooterContent={() => this.renderActions()}
        >
          <div className="latex-dialog">
            {this.renderOutputs()}
            {!isMathml && this.renderReferenceNote()}
            <TextArea
              {...plainField}
              className="latex-source"
              aria-label={isMathml ? "MathML source" : "LaTeX source"}
              value={this.getText()}
            />
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderOutputs(): ReactNode {
    const { content, hideExportOutputOptions, isMathModeSelected } = this.props;
    // `hideExportOutputOptions` concerns the document outputs alone: the choice between LaTeX and
    // MathML of a formula is shown regardless of it.
    const outputs = content.mathml ? formulaOutputs : documentOutputs;
    // The box needs somebody who can deliver the text again, LaTeX on display and a selection in
    // math mode. If one is missing, the value is false or undefined, and React renders nothing.
    const canIgnoreSpace = content.handler?.onReloadLatex && !this.isMathml() && isMathModeSelected;
    return (
      <div className="latex-outputs">
        {(content.mathml || !hideExportOutputOptions) &&
          outputs.map(([output, label]) => (
            <RadioButton
              key={output}
              name="latex-output"
              value={output}
              label={label}
              checked={this.state.selectedOption === output}
              onSelect={() => this.select(output)}
            />
          ))}
        {canIgnoreSpace && (
          <CheckBox
            name="Do not convert space character"
            checked={this.state.ignoreSpace}
            onValueChanged={this.setIgnoreSpace}
          />
        )}
      </div>
    );
  }

  /**
   * Left out for MathML, which needs no LaTeX packages. The includes are built only while they are
   * unfolded.
   */
  private renderReferenceNote(): ReactNode {
    const { showImportScript } = this.state;
    return (
      <>
        <UiNote
          tone="warning"
          action={
            <Button
              variant="toolbar"
              compact
              onClick={() => this.setState({ showImportScript: !showImportScript })}
            >
              {showImportScript ? "Hide Include Script" : "Show Include Script"}
            </Button>
          }
        >
          The LaTeX below is for reference and may need adjustments to compile in your LaTeX
          document. You may also need to include the required LaTeX packages.
        </UiNote>
        {showImportScript && (
          <TextArea
            {...plainField}
            className="latex-packages"
            aria-label="LaTeX package includes"
            value={buildPackageIncludes()}
          />
        )}
      </>
    );
  }

  /**
   * Phones and tablets get nothing but the Close button. Elsewhere the status element is there
   * from the start and only its content changes, because screen readers announce changes inside a
   * live region more reliably than a region that is newly added.
   */
  private renderActions(): ReactNode {
    return (
      <DialogActions>
        <Button dialogAction onClick={this.props.onClose}>
          Close
        </Button>
        {!appEnvironment.isMobileOrTablet() && (
          <>
            <Button dialogAction onClick={this.copy}>
              Copy To Clipboard
            </Button>
            <Button dialogAction variant="primary" onClick={this.download}>
              Download
            </Button>
            <span role="status" className="latex-copied">
              {this.state.copied && "Copied!"}
            </span>
          </>
        )}
      </DialogActions>
    );
  }
}
