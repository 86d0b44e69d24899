/*
 * Shows converted text in a read-only field and lets the user copy it or save it as a text file, a
 * TeX file or a ZIP with its images. The text comes from the owner through the content prop; a
 * choice that needs another conversion is reported back, and the answer arrives as new content.
 * Choices that need none, such as MathML or the file format of a diagram, are applied here when
 * the text is read. The field, the clipboard and the download all take their text from the same
 * method, so they agree. Delayed reloads and running downloads are cancelled when the dialog goes
 * away.
 */
import { Component, type ReactNode } from "react";
import { systemClipboard } from "../editor-input/clipboard/systemClipboard.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { asyncUtils, CancellationToken } from "../model/environment/asyncUtils.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { tikzExportSummary } from "../tikz/tikzExportSummary.ts";
import type { TikzArchiveAsset, TikzNodeSettings } from "../tikz/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { CheckBox } from "../ui/controls/CheckBox.tsx";
import { TextArea } from "../ui/controls/formParts.tsx";
import { RadioButton } from "../ui/controls/RadioButton.tsx";
import { UiNote } from "../ui/controls/UiNote.tsx";
import { DialogActions } from "../ui/dialogs/DialogActions.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./latexDialogs.css";
import type { ConverterType, ExportDialogRequest } from "../conversion/types.ts";
import { downloadFile } from "../ui/dom/downloadFile.ts";
import { buildPackageIncludes } from "./latexPackages.ts";
import { TikzExportSettings, type TikzFileFormat } from "./TikzExportSettings.tsx";
import { buildTexFileName, wrapDocument, wrapStandaloneDocument } from "./tikzDocument.ts";

interface ExportLatexDialogProps {
  readonly content: ExportDialogRequest;
  /** The text is one that a part of the editor prepared; there is nothing to convert again. */
  readonly hideExportOutputOptions: boolean;
  readonly isMathModeSelected: boolean;
  /**
   * Told only of the two document outputs, which need the owner to convert again.
   */
  readonly onSelectedChange: (type: ConverterType) => void;
  readonly onClose: () => void;
}

/**
 * The two internal outputs belong to a single formula, whose LaTeX and MathML both come with the
 * content.
 */
type Output = "latex-latex" | "latex" | "internal-latex" | "internal-mathml";

interface ExportLatexDialogState {
  readonly selectedOption: Output;
  /** What came of the last press. */
  readonly done: "Copied!" | "Saved in your downloads folder" | undefined;
  readonly showImportScript: boolean;
  readonly ignoreSpace: boolean;
  /** Of a diagram. */
  readonly tizkNodeSettings: TikzNodeSettings;
  /**
   * A snippet is the bare picture; a document is wrapped so that it compiles alone.
   */
  readonly tikzFileFormat: TikzFileFormat;
  readonly downloading: boolean;
  readonly downloadError?: string | undefined;
}

const ModalDialog = modalService.getModalDialog();

const documentOutputs: readonly [Output, string][] = [
  ["latex-latex", "Convert to Math Mode Latex + Latex (Diagram - Tikz, Section, List Item, Style)"],
  ["latex", "Convert to Math Mode Latex + Plain Text"],
];
/**
 * Offered in place of the document outputs as soon as the content has MathML.
 */
const formulaOutputs: readonly [Output, string][] = [
  ["internal-latex", "LaTex"],
  ["internal-mathml", "MathML"],
];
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
   * The first choice is made once, from the content at mounting. Content that comes later changes
   * the text but not the chosen option.
   */
  override state: ExportLatexDialogState = {
    selectedOption: this.props.content.mathml ? "internal-latex" : "latex-latex",
    done: undefined,
    showImportScript: false,
    ignoreSpace: false,
    tizkNodeSettings: this.props.content.tizkNodeSettings ?? {},
    tikzFileFormat: "snippet",
    downloading: false,
  };
  private readonly reloading = scheduler.createLaterRunObject("latest", 500);
  /**
   * Token of the latest archive, kept so that unmounting can stop it.
   */
  private packing: CancellationToken | undefined;

  /**
   * The owner asks this through a ref when it converts without a given type. Anything but "latex"
   * counts as "latex-latex", the internal outputs too, since they aren't types of a converter.
   */
  getConverterType(): ConverterType {
    return this.state.selectedOption === "latex" ? "latex" : "latex-latex";
  }

  private isMathml(): boolean {
    return this.state.selectedOption === "internal-mathml";
  }

  /** A diagram that compiles by itself. */
  private isDocument(): boolean {
    return Boolean(this.props.content.isDiagram) && this.state.tikzFileFormat === "document";
  }

  private isEditable(): boolean {
    return this.state.tizkNodeSettings.outputMode === "editable";
  }

  /**
   * The wrapped document goes first, as only a diagram can have it. If MathML is chosen but the
   * content has none, the LaTeX is shown.
   */
  private getText(): string {
    const { latex, mathml } = this.props.content;
    if (this.isDocument()) return wrapStandaloneDocument(latex, this.isEditable());
    return this.isMathml() && mathml ? mathml : latex;
  }

  /**
   * Decides between a plain file and a ZIP. A diagram has assets only in the document format,
   * where they come from its summary; as a snippet it gives an empty list and is saved as mere
   * text. Other content brings its own list.
   */
  private getAssets(): readonly TikzArchiveAsset[] {
    const { assets = [], isDiagram, tikzExportSummary: summary } = this.props.content;
    if (!isDiagram) return assets;
    return (this.isDocument() && summary?.assets) || [];
  }

  override componentDidUpdate(previous: ExportLatexDialogProps) {
    // A message about the former text would be wrong for the new one. The check of the message
    // spares an update when there is nothing to clear.
    if (previous.content !== this.props.content && this.state.done) {
      this.setState({ done: undefined });
    }
  }

  override componentWillUnmount() {
    // A reload that still waits would otherwise call the handler for a dialog that is gone.
    this.reloading.cancel();
    // The archive then ends in an abort error, which its catch block drops without touching the
    // state.
    this.packing?.cancel();
  }

  private readonly select = (selectedOption: Output) => {
    this.setState({ selectedOption, done: undefined });
    // The internal outputs only switch between texts that are already here, so the owner isn't
    // asked.
    if (selectedOption === "latex" || selectedOption === "latex-latex") {
      this.props.onSelectedChange(selectedOption);
    }
  };

  private readonly setIgnoreSpace = (ignoreSpace: boolean) => {
    this.setState({ ignoreSpace });
    // The handler answers with new content; the check box itself changes nothing in the text.
    this.props.content.handler?.onReloadLatex?.(ignoreSpace);
  };

  private readonly copy = () =>
    this.setState({ done: systemClipboard.writeTextNow(this.getText()) ? "Copied!" : undefined });

  /** Numbers are typed digit by digit; the picture waits for the last one. */
  private readonly changeTikz = (tizkNodeSettings: TikzNodeSettings) => {
    // Read before the update below, so these are the former settings to compare with.
    const { nodeNames, outputMode } = this.state.tizkNodeSettings;
    // Names of nodes and the output mode are picked, not typed, so their change is final and
    // reloads at once. All other settings wait 500 ms: typing 1 and then 2 within that time gives
    // one reload, with 12.
    const isChoice =
      tizkNodeSettings.outputMode !== outputMode || tizkNodeSettings.nodeNames !== nodeNames;
    this.setState({ tizkNodeSettings, done: undefined });
    // The content is looked up when the reload runs, so a delayed one uses the handler of the
    // content shown by then.
    const reload = () => this.props.content.handler?.onReloadDiagramLatex?.(tizkNodeSettings);
    // Needed for a choice as well: a waiting reload with older settings would run after it and
    // replace the newer picture.
    this.reloading.cancel();
    if (isChoice) reload();
    else this.reloading.later(reload);
  };

  private readonly download = () => {
    const { isDiagram } = this.props.content;
    // With images the work is asynchronous and reports its own end, so the rest of the method is
    // for single files.
    if (this.getAssets().length > 0) {
      this.downloadArchive();
      return;
    }
    // Only a diagram gets a TeX file name. Other text is saved as .txt, under "document" if the
    // page has no title.
    const name = isDiagram
      ? buildTexFileName(document.title, this.isDocument())
      : `${document.title || "document"}.txt`;
    downloadFile(new Blob([this.getText()], { type: "text/plain" }), name);
    this.setState({ done: "Saved in your downloads folder" });
  };

  /**
   * Builds the ZIP in steps that can be cancelled: load the packer, write the text, pack, save.
   * The state is touched again only at success or at a real failure.
   */
  private async downloadArchive() {
    // A second press during the work is ignored, so there is one archive at a time and the stored
    // token belongs to it.
    if (this.state.downloading) return;
    const token = new CancellationToken();
    this.packing = token;
    this.setState({ downloading: true, downloadError: undefined });
    // Taken before the first wait, so that the archive and its file name use the same title even
    // if the page gets another one meanwhile.
    const { title } = document;
    try {
      // The packer is loaded at the first use; its import goes through the token, so closing the
      // dialog ends this wait too.
      const { createTikzArchive } = await token.wait(import("./tikzArchive.ts"));
      // Beside its pictures a text is one to compile
      const { definitions, isDiagram } = this.props.content;
      // The text of a diagram is already a whole document here, since it has no assets in any
      // other format. Other content is still a fragment and gets its frame with the collected
      // definitions.
      const text = isDiagram ? this.getText() : wrapDocument(this.getText(), definitions);
      const archive = await createTikzArchive(text, this.getAssets(), title, token);
      // Checked once more after the packing, so that no file is saved for a dialog that was closed
      // in the meantime.
      token.check();
      // The name is built as for a document and only its ending changes: "notes.tex" becomes
      // "notes.zip".
      downloadFile(archive, buildTexFileName(title, true).replace(/tex$/, "zip"));
      this.setState({ downloading: false, done: "Saved in your downloads folder" });
    } catch (error) {
      // An abort comes from unmounting, so there is no state left to update and nothing to tell.
      if (asyncUtils.isAbortError(error)) return;
      // Stops whatever else still runs under this token, as one failure spoils the whole archive.
      token.cancel();
      // Ends in a space when there is a message and is empty otherwise, so the sentences around it
      // join cleanly in both cases.
      const reason = error instanceof Error && error.message ? `${error.message} ` : "";
      this.setState({
        downloading: false,
        downloadError: `Could not include all images. ${reason}Check that the image files are accessible and try Download ZIP again.`,
      });
    }
  }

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
            {this.renderTikzSettings()}
            <TextArea
              {...plainField}
              className="latex-source"
              aria-label={this.getSourceName()}
              value={this.getText()}
            />
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }

  /**
   * The names follow the same order of cases as the text itself, so that a screen reader announces
   * what the field really holds.
   */
  private getSourceName(): string {
    if (this.isDocument()) return "LaTeX document source";
    if (this.props.content.isDiagram) return "TikZ source";
    return this.isMathml() ? "MathML source" : "LaTeX source";
  }

  /**
   * Nothing for content other than a diagram. A new file format also clears the messages, which
   * spoke of the former format.
   */
  private renderTikzSettings(): ReactNode {
    const { isDiagram, tikzExportSummary: summary } = this.props.content;
    const { downloadError, tikzFileFormat, tizkNodeSettings } = this.state;
    if (!isDiagram) return null;
    return (
      <>
        <TikzExportSettings
          settings={tizkNodeSettings}
          summary={summary}
          fileFormat={tikzFileFormat}
          onFileFormatChange={(format) =>
            this.setState({ tikzFileFormat: format, done: undefined, downloadError: undefined })
          }
          onChange={this.changeTikz}
        />
        {downloadError && <UiNote tone="error">{downloadError}</UiNote>}
      </>
    );
  }

  private renderOutputs(): ReactNode {
    const { content, hideExportOutputOptions, isMathModeSelected } = this.props;
    const outputs = content.mathml ? formulaOutputs : documentOutputs;
    // Needs an owner that can convert again, a selection in math mode, and LaTeX as the output,
    // since the option has no effect on the MathML.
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
   * The list of packages is worked out from the current text only while it is unfolded, and so
   * follows each change of the text.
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
          {this.describeText()}
        </UiNote>
        {showImportScript && (
          <TextArea
            {...plainField}
            className="latex-packages"
            aria-label="LaTeX package includes"
            value={buildPackageIncludes(
              this.getText(),
              this.isEditable(),
              this.props.content.definitions,
            )}
          />
        )}
      </>
    );
  }

  /**
   * Joins the sentences that apply. Parts that are false, undefined or empty are filtered out
   * first, so they leave no double spaces.
   */
  private describeText(): string {
    const { omissions = [], tikzExportSummary: summary } = this.props.content;
    const isDocument = this.isDocument();
    return [
      "The LaTeX below is for reference and may need adjustments to compile in your LaTeX document.",
      tikzExportSummary.describeSummary(summary),
      ...omissions,
      isDocument
        ? "The required LaTeX packages are included below."
        : "You may also need to include the required LaTeX packages.",
      this.getAssets().length > 0 &&
        "Download ZIP includes the document and images; Copy includes only LaTeX source.",
    ]
      .filter(Boolean)
      .join(" ");
  }

  /**
   * On phones and tablets only Close remains. Elsewhere the label of the main button uses the same
   * test as the download, so it names the kind of file that will come.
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
            <Button
              dialogAction
              variant="primary"
              loading={this.state.downloading}
              onClick={this.download}
            >
              {this.getAssets().length > 0 ? "Download ZIP" : "Download"}
            </Button>
            <span role="status" className="latex-copied">
              {this.state.done}
            </span>
          </>
        )}
      </DialogActions>
    );
  }
}
