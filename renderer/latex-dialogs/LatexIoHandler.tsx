/*
 * Carries content of an editor out as LaTeX, MathML or readable text, and brings LaTeX or
 * recognized equations in. Every way out as LaTeX passes through one conversion method, which adds
 * the settings of the document and collects files, definitions and omissions; the result is then
 * copied, returned or put into the state, from which the export dialog is drawn. On the way in,
 * parsed lines get their citations, wait for a caret and are inserted together with the settings
 * of the text. An image offered as an equation remembers the document and caret it was meant for,
 * and is refused if either has changed.
 */
import type { ComponentType, ReactNode } from "react";
import { bibDocumentHelper } from "../citations/bibDocumentHelper.ts";
import { importedCitations } from "../citations/importedCitations.ts";
import { findSurroundings } from "../conversion/reading/documentSurroundings.ts";
import type { LatexSettings } from "../conversion/reading/latexGrammar.ts";
import type {
  ConverterType,
  EquationImageDialogProps,
  ExportDialogRequest,
} from "../conversion/types.ts";
import { bbcodeConverter } from "../conversion/writing/BbcodeConverter.ts";
import { fullLatexConverter } from "../conversion/writing/FullLatexConverter.ts";
import { MathmlTreeBuilder } from "../conversion/writing/MathmlTreeBuilder.ts";
import { mathmlElementGenerator } from "../conversion/writing/mathmlElementGenerator.ts";
import { plainTextLatexConverter } from "../conversion/writing/PlainTextLatexConverter.ts";
import type { TableOfContent } from "../doc-composites/contents/TableOfContent.tsx";
import { readOwnFormat } from "../editor-input/clipboard/copyPasteHandler.ts";
import { systemClipboard } from "../editor-input/clipboard/systemClipboard.ts";
import { getController } from "../editor-input/editorContainerController.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import type { KeyHandledResult, MathTypeFuncs, ViewElement } from "../editor-view/types.ts";
import { documentNotes } from "../format/notes/documentNotes.ts";
import { insertRemoveOps } from "../model/edit/insertRemoveOps.ts";
import { pasteAdapter } from "../model/edit/pasteAdapter.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { documentLabels } from "../model/numbering/documentLabels.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelSerializer } from "../model/records/modelSerializer.ts";
import { textOnlyConverter } from "../model/records/textOnlyConverter.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  LineModel,
  PageSettings,
} from "../model/records/types.ts";
import type { ConvertOptions } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { ExportLatexDialog } from "./ExportLatexDialog.tsx";
import { ImportLatexDialog } from "./ImportLatexDialog.tsx";
import { onOwnLines } from "./onOwnLines.ts";
import { withCounting } from "./withCounting.ts";

/** A pasted or dropped image that may show an equation, and where it was to go. */
interface EquationImageOffer {
  readonly file: File;
  /**
   * Inserts the file as an ordinary image, for when the user wants no equation.
   */
  readonly asImage: () => void;
  /**
   * Together with the two selections this fixes the place, to be compared before anything is
   * inserted.
   */
  readonly modelId: string;
  readonly selection: CursorRoute | undefined;
  readonly extendedSelection: CursorRoute | undefined;
}

declare module "../editor-view/types.ts" {
  interface MathTypeFuncs {
    requestExportDialog?(request: ExportDialogRequest): void;
  }
}
declare module "../editor-view/editor/editorProps.ts" {
  interface MathEditorState {
    /** The export dialog shows it. */
    readonly exportInfo?: ExportDialogRequest | undefined;
    /**
     * Tells a change of the output type whether to convert the whole document or the selection
     * again.
     */
    readonly isExportAll?: boolean | undefined;
    readonly hideExportOutputOptions?: boolean | undefined;
    readonly importLatexBoxShow?: boolean | undefined;
    /** LaTeX that stands in the document as text, and was selected when the import opened. */
    readonly selectedLatex?: string | undefined;
    /**
     * Set when the import opens, so the dialog keeps its kind while it is shown.
     */
    readonly forMathMode?: boolean | undefined;
    readonly equationImage?: EquationImageOffer | undefined;
  }
}

type Lines = readonly LineModel[];
type ConvertedText = Pick<ExportDialogRequest, "latex" | "assets" | "definitions" | "omissions">;

export interface EquationImageSupport {
  readonly Dialog: ComponentType<EquationImageDialogProps>;
  /** While it isn't, all images go in as they are. */
  isOffered(): boolean;
}

/**
 * One writer for each type, all behind the same method. The record type makes the compiler ask for
 * an entry when a type is added.
 */
const converters: Readonly<
  Record<ConverterType, { toLatex(lines: Lines, options: ConvertOptions): string }>
> = {
  bbcode: bbcodeConverter,
  latex: plainTextLatexConverter,
  "latex-latex": fullLatexConverter,
  "text-only": {
    // Words are written as they are, while formulas inside them go through the plain LaTeX writer
    // with the same options.
    toLatex: (lines, options) =>
      textOnlyConverter.toLatex(lines, (formula) =>
        plainTextLatexConverter.toLatex(formula, options),
      ),
  },
};
const documentStart = { lineIndex: 0, charIndex: 0 };
const mostTries = 50;
const copiedMessageDuration = 2000;

/** Content of an editor that leaves as LaTeX, and comes in from LaTeX or the image of an equation. */
export class LatexIoHandler extends EditorHandler {
  override readonly isForReaders = false;
  /**
   * Set by the ref of the dialog and null while none is mounted; it is asked which output is
   * chosen.
   */
  private exportDialog: ExportLatexDialog | null = null;
  private readonly equationImages: EquationImageSupport | undefined;

  constructor(target: MathEditor, equationImages?: EquationImageSupport) {
    super(target);
    this.equationImages = equationImages;
  }

  /**
   * Guards the ways in. Exports check only whether the handler is deactivated, so a document that
   * can't be edited may still be exported.
   */
  private isEditable(): boolean {
    return !this.deactivated && !this.target.isNotEditable() && !this.target.isRestrictedView();
  }

  // Export

  override readonly forBlocks: Partial<MathTypeFuncs> = {
    requestExportDialog: (request) => this.requestExportDialog(request),
  };

  /** Nothing without a selection. */
  getSelectedLatex(type: ConverterType, ignoreSpace: boolean): string | undefined {
    // Without a selection the conversion is undefined, so both the text and the list of omissions
    // fall back and no warning appears.
    const { latex, omissions = [] } = this.convertSelection(type, ignoreSpace) ?? {};
    if (omissions.length > 0) this.target.showMessage(omissions.join(" "), "warning");
    return latex;
  }

  private convertSelection(type: ConverterType, ignoreSpace: boolean): ConvertedText | undefined {
    const cm = this.target.getContainerModel();
    // Uses what a copy would take, so the export and the clipboard cover the same content.
    const lines = getController(this.target).copyAction(cm);
    if (lines.length === 0) return undefined;
    return this.convert(type, lines, { inMathExpression: !cm.isTextModeSelected(), ignoreSpace });
  }

  /** Plain text with the formulas as LaTeX, or as it can be had. */
  readonly toReadableText = (lines: Lines): string => {
    try {
      const inMathExpression = !this.target.getContainerModel().isTextModeSelected();
      return this.convert("latex", lines, { inMathExpression }).latex;
    } catch (error) {
      console.warn("The content could not be converted", error);
      // The fallback has no writer for formulas, so a formula that breaks the conversion doesn't
      // stop the text as a whole.
      return textOnlyConverter.toLatex(lines);
    }
  };

  /** What was copied here, for a field in which people write LaTeX. Nothing for mere words and the texts
   * of other programs: those are pasted as they are. */
  readonly writeCopied = (data: DataTransfer, inMathExpression: boolean): string | undefined => {
    const own = readOwnFormat(data);
    if (!own) return undefined;
    try {
      const copied = modelSerializer.fromPasteText(own, !inMathExpression, false);
      const isText = copied.lines.every(({ blocks }) => blocks.every(blockKinds.isTextBlockModel));
      // Mere words need no LaTeX: either the copy says so itself, or it comes from text mode and
      // all its blocks are text.
      if (copied.isPureText || (copied.isTextMode && isText)) return undefined;
      // Fits the lines to a formula or to inline content as if pasting there, which may leave
      // something out; the message then says so.
      const { lines, message } = pasteAdapter.processLinesTo(
        { ...copied, isInsideInlineMath: true, inlineMathDisplayStyle: false },
        { kind: inMathExpression ? "math" : "inline-only", isTheorem: false, isTable: false },
      );
      if (message) this.target.showMessage(message, "info", true);
      // Done before the conversion, because afterwards a reference is only a command with a label
      // in it.
      const written = blockContents.mapBlocks({ lines }, this.keepNamed).lines;
      const { latex } = this.convert("latex-latex", written, { inMathExpression });
      // Line breaks at the ends go and runs of them inside become one space, so "\na\n\nb\n" turns
      // into "a b".
      return latex.replace(/^\n+|\n+$/g, "").replace(/\n+/g, " ");
    } catch (error) {
      console.warn("The copied content could not be written as LaTeX", error);
      return undefined;
    }
  };

  /** A copied reference, or what it shows where its target has no label that typed LaTeX would find. */
  private readonly keepNamed = (block: Block): Block => {
    // A block that isn't composite gives undefined here and is returned unchanged by the next
    // line.
    const { copiedText } = blockKinds.isComposite(block) ? block : {};
    if (typeof copiedText !== "string") return block;
    const line = modelFactory.createLineFromBlock(block);
    // The label is read from the written LaTeX, so the test sees just what would be pasted.
    const { latex } = this.convert("latex-latex", [line], {});
    // Finds the label in "\ref{a}" as well as in "\eqref{a}", since only the end of the command is
    // matched. Without a match the label is undefined, and the reference becomes text.
    const [, label] = /ref\{([^{}]*)\}/.exec(latex) ?? [];
    const isNamed = label && documentLabels.find(this.target.getModel(), label);
    return isNamed ? block : modelFactory.createTextBlock(copiedText, { style: block.style });
  };

  /**
   * The one place where a writer is called for this editor. The options of the caller come first
   * in the object, so they can't replace the collectors or the settings of the document.
   */
  private convert(type: ConverterType, lines: Lines, options: ConvertOptions): ConvertedText {
    const { target } = this;
    const { complexObject } = target.getMathTypeSettings();
    // The writer fills this map and the two sets as it goes, so they are read only after it has
    // returned. A file name occurs once, and a repeated definition or omission is kept once.
    const files = new Map<string, string | undefined>();
    const [definitions, omissions] = [new Set<string>(), new Set<string>()];
    const latex = converters[type].toLatex(lines, {
      ...options,
      files,
      definitions,
      omissions,
      theoremInfo: target.getTheoremInfo(),
      documents: target.getDocuments(),
      mathTypeHtml: target.getMathTypeHtmlElement() ?? undefined,
      pageSettings: target.getPageSettings(),
      usingStandardMathWrapper: Boolean(complexObject?.usingStandardMathWrapper),
    });
    const assets = Array.from(files, ([filename, url]) => ({ filename, url }));
    return { latex, assets, definitions: [...definitions], omissions: [...omissions] };
  }

  requestExportSelection(type?: ConverterType): void {
    this.showExport(
      type,
      false,
      (chosen) => this.convertSelection(chosen, false) ?? { latex: "" },
      "no selection",
    );
  }

  requestExportAll(type?: ConverterType): void {
    // Drawings are exported with their sizes on the page.
    drawWholePage(this.target.getMathTypeHtmlElement());
    const { annotations, lines, pageSettings } = this.target.getModel();
    // Adds to the omissions of the writer what it never gets to see: only the lines are passed on,
    // not the page settings or the notes.
    const write = (chosen: ConverterType) => {
      const { omissions = [], ...converted } = this.convert(chosen, lines, {
        inMathExpression: false,
      });
      const hasNotes = documentNotes.getLiveNotes(annotations).length > 0;
      const around = [
        ...(hasHeadersOrFooters(pageSettings) ? ["Headers and footers are left out."] : []),
        ...(hasNotes ? ["Document notes are left out."] : []),
      ];
      // The remarks on headers and notes go only with the full conversion; plain LaTeX shows the
      // omissions of its writer alone.
      const isDocument = chosen === "latex-latex";
      return { ...converted, omissions: [...omissions, ...(isDocument ? around : [])] };
    };
    // The dialog shows as long as there is a text.
    this.showExport(type, true, write, " ");
  }

  /** The dialog opens before the work, which may take a while. */
  private showExport(
    type: ConverterType | undefined,
    isExportAll: boolean,
    write: (type: ConverterType) => ConvertedText,
    emptyText: string,
  ): void {
    if (this.deactivated) return;
    // Kept for the case of a failure. If a text was shown before, it comes back; if the dialog
    // opened just for this, undefined closes it again.
    const { exportInfo } = this.getState();
    // A dialog that is already open keeps its former text until the new one is ready, without a
    // flash of "loading".
    if (!exportInfo) this.setState({ exportInfo: { latex: "loading" } });
    // Leaves the current task, so that the state above can be drawn before the conversion blocks
    // the page.
    scheduler.next(() => {
      try {
        // A given type wins, then the choice in the open dialog. With neither, the full conversion
        // is used.
        const converted = write(type ?? this.exportDialog?.getConverterType() ?? "latex-latex");
        const latex = converted.latex || emptyText;
        this.setState({ exportInfo: { ...converted, latex }, isExportAll });
      } catch (error) {
        console.error("The content could not be converted", error);
        this.setState({ exportInfo });
        this.target.showMessage("This content could not be converted.", "error");
      }
    });
  }

  private requestExportDialog(request: ExportDialogRequest): void {
    if (this.deactivated) return;
    // The text was prepared elsewhere, so the outputs that would convert the document are hidden.
    // Closing the dialog resets this, or the next export would lack them.
    this.setState({ exportInfo: request, isExportAll: false, hideExportOutputOptions: true });
  }

  /** A formula can leave as MathML too; a table only as LaTeX. The label of a drawing has no signs of
   * a formula around it. */
  exportBlock(block: CompositeBlock, isCopy: boolean, isLabel = false): void {
    // Of a label only the formula inside is written. A label without such an element, and any
    // other block, goes out as a line of its own.
    const lines = (isLabel && block.elements.mathValue?.lines) || [
      modelFactory.createLineFromBlock(block),
    ];
    const write = (ignoreSpace: boolean) =>
      this.convert("latex-latex", lines, { inMathExpression: isLabel, ignoreSpace });
    try {
      if (isCopy) {
        // Copying needs no dialog and uses the spaces as they are. Both outcomes are told to the
        // user, as nothing else would show them.
        const isCopied = systemClipboard.writeTextNow(write(false).latex);
        if (isCopied) this.target.showMessage("Latex copied!", "info", copiedMessageDuration);
        else this.target.showMessage("The clipboard can't be written to.", "error");
        return;
      }
      // Made once, since the option for spaces changes only the LaTeX. Its presence also makes the
      // dialog offer LaTeX and MathML, so a table, which has none, shows no such choice.
      const mathml = blockKinds.isLatexTable(block)
        ? undefined
        : mathmlElementGenerator.generate(new MathmlTreeBuilder().generateMath(block)).mathml;
      // Hands itself over as the reload handler: ticking the box in the dialog calls it with true,
      // and it replaces the shown text with a new one.
      const show = (ignoreSpace: boolean) =>
        this.requestExportDialog({
          ...write(ignoreSpace),
          mathml,
          handler: { onReloadLatex: show },
        });
      show(false);
    } catch (error) {
      console.error("The content could not be converted", error);
      this.target.showMessage("This content could not be converted.", "error");
    }
  }

  /**
   * A stable function, so React sets the ref at mounting and clears it at unmounting, but not at
   * each drawing.
   */
  private readonly setExportDialog = (dialog: ExportLatexDialog | null) => {
    this.exportDialog = dialog;
  };
  /**
   * Repeats the export that opened the dialog, with the newly chosen type.
   */
  private readonly changeConverter = (type: ConverterType) =>
    this.getState().isExportAll ? this.requestExportAll(type) : this.requestExportSelection(type);
  private readonly closeExport = () =>
    this.setState({ exportInfo: undefined, hideExportOutputOptions: false });

  renderExportSettings(): ReactNode {
    const { exportInfo, hideExportOutputOptions } = this.getState();
    if (!exportInfo || this.deactivated) return null;
    return (
      <ExportLatexDialog
        ref={this.setExportDialog}
        content={exportInfo}
        hideExportOutputOptions={Boolean(hideExportOutputOptions)}
        isMathModeSelected={this.target.getContainerModel().isMathModeSelected()}
        onSelectedChange={this.changeConverter}
        onClose={this.closeExport}
      />
    );
  }

  // Import

  readonly showImportFromLatex = (): void => {
    const cm = this.target.getContainerModel();
    // Checked before any state changes, so in a document that can't be edited, or inside a text
    // symbol, the command does nothing.
    if (!this.isEditable() || cm.isInsideTextSymbol()) return;
    // Without a caret the text goes to the start of the document.
    const forMathMode = cm.isSelected() && !cm.isTextModeSelected();
    // Only a selection that looks like LaTeX source is passed on; for any other the dialog starts
    // with the last text or a sample.
    const selectedLatex = readAsLatex(insertRemoveOps.getSelectionData(cm));
    this.setState({ importLatexBoxShow: true, forMathMode, selectedLatex });
  };

  private readonly closeImport = () => {
    this.setState({ importLatexBoxShow: false });
    this.target.requestFocusWithoutScroll();
  };

  /**
   * Inserts once there is a caret. If the document has none, it is set to the start, and as that
   * may take effect later, the method tries again after a short wait. The first try and up to 50
   * more are made before it gives up and closes the dialog.
   */
  private readonly insertParsed = (
    lines: Lines,
    settings: LatexSettings,
    latex: string,
    tries = 0,
  ): void => {
    const { target } = this;
    if (!target.getContainerModel().isSelected()) {
      target.handlers.selectionHandler?.setSelected(documentStart);
    }
    scheduler.next(() => {
      // Fetched anew in this later step, because the selection may just have been set.
      const cm = target.getContainerModel();
      if (cm.isSelected()) {
        const result = getController(target).insertLines(onOwnLines(lines, cm), cm);
        // The settings are put into the result before it is handled, so the lines and their
        // counting reach the document in the same change.
        batchedUpdates.in(() => target.handleResult(withSettings(result, lines, settings)));
        target.handlers.autoCompleteHandler?.joinReferencesTo(latex);
        // Not awaited: the dialog closes while the lists are still being filled.
        void this.fillListsOfContents();
      } else if (tries < mostTries) {
        scheduler.waitABit(() => this.insertParsed(lines, settings, latex, tries + 1));
        // Leaves the dialog open, still showing its progress, until a later try ends the import.
        return;
      }
      this.closeImport();
    });
  };

  private async fillListsOfContents(): Promise<void> {
    // The inserted lines have to be drawn first. After that the whole page is drawn, because a
    // list in a part that isn't drawn yet has no element to be found.
    await this.target.rootBatchUpdater.waitFree();
    const page = this.target.getMathTypeHtmlElement();
    drawWholePage(page);
    const lists = page?.querySelectorAll<ViewElement<TableOfContent>>(
      "compositeblock.table-of-content",
    );
    for (const { componentInstance } of lists ?? []) {
      // A list that has no component yet is passed over.
      batchedUpdates.in(() => componentInstance?.fillWhenEmpty());
    }
  }

  /**
   * Given to the parser as part of the surroundings, so that citations in the text can point to
   * entries the page already has. Undefined stands for no match and for an editor without an
   * element.
   */
  private readonly findCitation = (keys: readonly string[]): Block | undefined => {
    const root = this.target.getMathTypeHtmlElement();
    return root ? importedCitations.find(root, keys) : undefined;
  };

  private getBibliographies(): readonly string[] {
    const root = this.target.getMathTypeHtmlElement();
    const databases = root ? bibDocumentHelper.findAllBibliography(root, true) : [];
    return databases.map(({ name }) => name);
  }

  /**
   * Citations are rendered before the insertion, as that needs waiting and the insertion should
   * happen in one go. Without an element of the editor the lines go in as they were parsed.
   */
  private readonly importParsed = async (
    lines: Lines,
    settings: LatexSettings,
    latex: string,
  ): Promise<void> => {
    const root = this.target.getMathTypeHtmlElement();
    const rendered = root ? await importedCitations.render(root, lines) : lines;
    this.insertParsed(rendered, settings, latex);
  };

  /**
   * Draws at most one dialog. An offered image goes before the LaTeX import, and neither appears
   * in an editor that can't be changed.
   */
  renderImportLatexBox(): ReactNode {
    if (!this.isEditable()) return null;
    const EquationImageDialog = this.equationImages?.Dialog;
    const { equationImage, forMathMode, importLatexBoxShow, selectedLatex } = this.getState();
    // Both are needed: the image is in the state, while the dialog comes from the support given to
    // the constructor.
    if (equationImage && EquationImageDialog) {
      return (
        <EquationImageDialog
          image={equationImage.file}
          forMathMode={!this.target.getContainerModel().isTextModeSelected()}
          onInsert={this.insertRecognizedEquation}
          onImage={this.insertEquationImage}
          onClose={this.closeEquationImage}
        />
      );
    }
    if (!importLatexBoxShow) return null;
    return (
      <ImportLatexDialog
        forMathMode={Boolean(forMathMode)}
        selectedLatex={selectedLatex}
        surroundings={{
          ...findSurroundings(this.target.getModel(), false),
          findCitation: this.findCitation,
          bibliographies: this.getBibliographies(),
          keepsDirection: this.target.getContainerModel().disableAutoAlignRTL,
        }}
        onSuccessfulParse={this.importParsed}
        onClose={this.closeImport}
      />
    );
  }

  // Images of equations

  /** True when it takes the image, which may show an equation. */
  offerEquationImage(file: File, asImage: () => void): boolean {
    const cm = this.target.getContainerModel();
    // An equation needs a caret in ordinary content; inside diagrams and text symbols the image
    // goes its usual way.
    const isPlace =
      cm.isSelected() && !cm.isDiagramSelected && !cm.isInsideDiagram() && !cm.isInsideTextSymbol();
    // With false nothing was stored, and the caller keeps the image and has to insert it itself.
    if (!this.equationImages?.isOffered() || !this.isEditable() || !isPlace) return false;
    // The caret is noted now, because the dialog stays open for a while and the document may
    // change under it.
    const { mainModel, mainSelected, extendedMainSelected } = this.getState();
    this.setState({
      equationImage: {
        file,
        asImage,
        modelId: mainModel.id,
        selection: mainSelected,
        extendedSelection: extendedMainSelected,
      },
    });
    return true;
  }

  /**
   * Gives the reason why nothing may be inserted any more, or undefined if the place is still the
   * same. Also covers an editor that has become read-only since the offer.
   */
  private getTargetError(): string | undefined {
    const { equationImage, extendedMainSelected, mainModel, mainSelected } = this.getState();
    const isSame =
      equationImage?.modelId === mainModel.id &&
      isEqual(equationImage.selection, mainSelected) &&
      isEqual(equationImage.extendedSelection, extendedMainSelected);
    return isSame && this.isEditable()
      ? undefined
      : "The document or insertion point changed. Close this dialog and paste or drop the image again.";
  }

  /**
   * A returned text is the error for the dialog, which then stays open; undefined means that the
   * image went in and the dialog was closed.
   */
  private readonly insertEquationImage = (): string | undefined => {
    const error = this.getTargetError();
    if (error) return error;
    // Has to come before the closing, which removes the offer and this function with it.
    this.getState().equationImage?.asImage();
    this.closeEquationImage();
    return undefined;
  };

  private readonly insertRecognizedEquation = (lines: Lines): string | undefined => {
    const error = this.getTargetError();
    if (error) return error;
    const { target } = this;
    const result = getController(target).insertLines(lines, target.getContainerModel());
    // The dialog stays open in this case, so the user can still choose to insert the image.
    if (!result) return "This equation cannot be inserted at the current selection.";
    target.handleResult(result);
    this.closeEquationImage();
    return undefined;
  };

  private readonly closeEquationImage = () => {
    this.setState({ equationImage: undefined });
    // The focus was in the dialog; it returns to the editor without moving the page.
    this.target.requestFocusWithoutScroll();
  };
}

/** Pasted or typed LaTeX that nothing has read. Whatever else is selected is no source. */
function readAsLatex(lines: Lines): string | undefined {
  // One composite block is enough to refuse: a drawn formula has been read already and isn't
  // source.
  const isText = lines.every(({ blocks }) => blocks.every(({ type }) => type !== "composite"));
  const text = lines.map(({ blocks }) => blocks.map((block) => block.text).join("")).join("\n");
  // A backslash or a dollar sign is taken as the mark of LaTeX: "$a$" is passed on, "a + b" isn't.
  // An empty selection fails this test too.
  return isText && /[\\$]/.test(text) ? text : undefined;
}

/** The document gets the kinds of theorem that come in. As long as it has no other headings, these and
 * the equations are counted as the text says. */
function withSettings(
  result: KeyHandledResult | undefined,
  lines: Lines,
  settings: LatexSettings,
): KeyHandledResult | undefined {
  const { editorChangeInfo } = result ?? {};
  // Without a change of the document there is no model to adapt, so the result goes back as it
  // came.
  if (!result || !editorChangeInfo) return result;
  const { model } = editorChangeInfo;
  const { theoremInfo } = settings;
  // The model already contains the new lines. With 3 headings in the text and 3 in the model the
  // document had none of its own; with 5 in the model, 2 were there before and its counting stays.
  const isFirst = countHeadings(model.lines) === countHeadings(lines);
  const counted = isFirst ? withCounting(model, settings) : model;
  // Kinds of theorem are taken over even if the counting isn't. A text that brings none leaves
  // those of the document alone.
  const changed = theoremInfo ? { ...counted, theoremInfo } : counted;
  // Copies are made at each level, so the result that came in isn't altered.
  return { ...result, editorChangeInfo: { ...editorChangeInfo, model: changed } };
}

/**
 * Only lines styled as sections count; titles made in another way don't influence the numbering.
 */
const countHeadings = (lines: Lines): number =>
  lines.filter(({ style }) => style?.listType === "section").length;

/**
 * Compares by content, because the state may hold a new object for the same caret. Two undefined
 * selections are equal by the first test.
 */
function isEqual(a: unknown, b: unknown): boolean {
  return a === b || JSON.stringify(a) === JSON.stringify(b);
}

/**
 * Looks at the main region and all further ones. A region of empty lines doesn't count, so the
 * export gives no warning about headers that show nothing, and missing settings give false.
 */
function hasHeadersOrFooters(settings: PageSettings | undefined): boolean {
  const { headerFooterModel, moreHdFtRegions = [] } = settings?.printedPageSize ?? {};
  return [headerFooterModel, ...moreHdFtRegions].some((region) =>
    [...(region?.header ?? []), ...(region?.footer ?? [])].some(({ blocks }) => blocks.length > 0),
  );
}
