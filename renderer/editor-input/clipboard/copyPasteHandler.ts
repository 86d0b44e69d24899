import type { ClipboardEvent } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { references } from "../../model/numbering/references.ts";
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import { exerciseModel } from "../../model/records/exerciseModel.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import { textOnlyConverter } from "../../model/records/textOnlyConverter.ts";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import { uploadService } from "../../services/uploadService.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { getController } from "../editorContainerController.ts";
import { keyHandledResults } from "../keys/keyHandledResults.ts";
import { clipboardHtml } from "./clipboardHtml.ts";
import { htmlTablePaste } from "./htmlTablePaste.ts";
import { pastedImageFiles } from "./pastedImageFiles.ts";
import { pasteRows } from "./pasteRows.ts";
import type { ClipboardPayload } from "./systemClipboard.ts";
import { systemClipboard } from "./systemClipboard.ts";

const ownFormat = "tolvane/json";

interface Change {
  readonly model: EditorModel;
  readonly selected: CursorRoute;
}

/** Copy, cut and paste of one editor, by clipboard events and by the buttons of menus. */
export class CopyPasteHandler extends EditorHandler {
  /** What was cut last, as it is on the clipboard and with the notes that hang on it. */
  private cut: { readonly json: string; readonly withNotes: string | undefined } | undefined;

  // Events of the hidden inputs

  onCopy(event: ClipboardEvent): void {
    this.answer(event, () => {
      const payload = this.executeCopy();
      if (payload) this.copySelectedImage(payload);
      return payload;
    });
  }

  onCut(event: ClipboardEvent): void {
    this.answer(event, () => this.executeCut());
  }

  /** Behind keys that still wait, such as the one that selects, the event is over already. */
  private answer(event: ClipboardEvent, take: () => ClipboardPayload | undefined): void {
    event.preventDefault();
    let isOver = false;
    this.runInTurn(false, () => {
      const payload = take();
      if (!payload) return;
      const write = (data: DataTransfer) => handleSetClipboardData(data, payload);
      if (!isOver) write(event.clipboardData);
      else if (!systemClipboard.writeNow(write)) {
        this.target.showMessage("The clipboard can't be written to.", "error");
      }
    });
    isOver = true;
  }

  private runInTurn(needsCaret: boolean, step: () => void): void {
    const { keyboardInputHandler: keyboard } = this.target.handlers;
    if (keyboard) keyboard.runInTurn(needsCaret, step);
    else step();
  }

  onPaste(event: ClipboardEvent): void {
    event.preventDefault();
    this.paste(event.clipboardData);
  }

  private paste(data: DataTransfer): void {
    if (!this.isEditable()) return;
    // The event's data is gone when a paste has to wait for the keys before it.
    const html = data.getData("text/html");
    const plain = data.getData("text/plain");
    const own = readOwnFormat(data);
    // Spreadsheets put a picture of the copied cells beside their text.
    const isText = own || (plain && clipboardHtml.hasText(html));
    const images = isText ? [] : pastedImageFiles.getImageFiles(data);
    this.runInTurn(images.length > 0, () => {
      if (own) this.pasteFrom(own);
      else if (htmlTablePaste.tryHandle(this.target, html, plain, images.length > 0)) return;
      else if (!this.pasteImages(images) && !this.pasteRows(plain)) {
        this.pasteFrom(this.readFormula(plain) ?? plain);
      }
    });
  }

  private pasteRows(text: string): boolean {
    const edit = pasteRows(text, this.target.getContainerModel());
    if (!edit || !this.change({ model: edit.editorModel, selected: edit.editorSelected })) {
      return false;
    }
    this.target.handlers.autoCompleteHandler?.joinReferencesTo(text);
    return true;
  }

  /** LaTeX that comes into a formula becomes one. */
  private readFormula(text: string): string | undefined {
    const cm = this.target.getContainerModel();
    if (placeRules.placeKind(cm) !== "math") return undefined;
    const lines = modelNeighbours.readTypedFormula(text);
    return lines.length > 0 ? modelSerializer.toCopyText(lines, cm) : undefined;
  }

  private pasteImages(files: readonly File[]): boolean {
    const { target } = this;
    const [file] = files;
    const cm = target.getContainerModel();
    const copied = file && systemClipboard.findPicture(file);
    if (copied && !cm.isDiagramSelected && !cm.isInsideDiagram()) {
      this.pasteFrom(copied);
      return true;
    }
    const insert = () => pastedImageFiles.handleFiles(target, files);
    const isOffered =
      file &&
      files.length === 1 &&
      target.handlers.latexIoHandler?.offerEquationImage(file, () => void insert());
    return isOffered || insert();
  }

  /** The host puts the image itself on the clipboard, in place of what the event writes. */
  private copySelectedImage({ json }: ClipboardPayload): void {
    const cm = this.target.getContainerModel();
    if (!cm.isImageContainerSelected && !cm.isInlineImageSelected) return;
    const { url } = cm.selectedBlockModel as { readonly url?: string };
    if (url && appEnvironment.isDesktopEnv()) {
      uploadService
        .copyImageToClipboardRequest(url)
        .then((isCopied) => (isCopied ? systemClipboard.keepPicture(json) : undefined))
        .catch((error) => console.warn("The image could not be copied", error));
    }
  }

  // The operations

  executeCopy(): ClipboardPayload | undefined {
    return this.toPayload(getController(this.target).copyAction(this.target.getContainerModel()));
  }

  executeCut(): ClipboardPayload | undefined {
    const { target } = this;
    if (!this.isEditable()) return undefined;
    const outcome = getController(target).cutAction(target.getContainerModel());
    // The content leaves the document only when its text is there.
    const payload = outcome && this.toPayload(outcome.cutLines);
    const hasNotes = payload && target.getModel().annotations !== undefined;
    const withNotes = hasNotes
      ? this.toCopyText(this.keepTexts(outcome.cutLines), false)
      : undefined;
    const isCut = payload && this.change(outcome);
    this.cut = isCut ? { json: payload.json, withNotes } : undefined;
    return isCut ? payload : undefined;
  }

  private toPayload(lines: readonly LineModel[]): ClipboardPayload | undefined {
    if (lines.length === 0) return undefined;
    const copied = this.keepTexts(lines);
    const json = this.toCopyText(copied);
    // Mails, word processors and spreadsheets get formulas as LaTeX
    const { latexIoHandler } = this.target.handlers;
    const toText = latexIoHandler?.toReadableText ?? textOnlyConverter.toLatex;
    const text = textOnlyConverter.toLatex(copied, toText);
    const isFormula = placeRules.placeKind(this.target.getContainerModel()) === "math";
    return { json, text, html: clipboardHtml.write(json, copied, toText, isFormula) };
  }

  private keepTexts = (lines: readonly LineModel[]): readonly LineModel[] =>
    references.keepTexts(lines, getWrittenNumbers(this.target.getDocuments()).find);

  private toCopyText = (lines: readonly LineModel[], stripAnnotations?: boolean): string =>
    modelSerializer.toCopyText(lines, this.target.getContainerModel(), stripAnnotations);

  /** Pastes a text of our own format, or any other as plain text. */
  pasteFrom(text: string): void {
    if (text && this.isEditable()) batchedUpdates.in(() => this.applyPaste(text));
  }

  private applyPaste(text: string): void {
    const { target } = this;
    const cut = this.takeCut(text);
    const content = cut?.withNotes ?? text;
    const outcome = getController(target).pasteAction(content, target.getContainerModel(), {
      isCut: cut !== undefined,
      rootSymbolSupports: target.props.rootSymbolSupports,
      selectedDg: target.getSelectedDiagramInstance(),
      documents: target.getDocuments(),
    });
    if (outcome?.status === "error") {
      target.showMessage(outcome.message, "error", true);
      return;
    }
    const { countNestedExercises } = exerciseModel;
    if (outcome && countNestedExercises(outcome.model) > countNestedExercises(target.getModel())) {
      const message =
        "Paste exercises at document level, outside questions, tables and other containers.";
      target.showMessage(message, "error", true);
      return;
    }
    if (!outcome || !this.change(outcome, outcome.message)) {
      target.showMessage("This can't be pasted here.", "info", true);
    } else if (outcome.citedSources) {
      void target.handlers.citationHandler?.takeIn(outcome.citedSources);
    }
  }

  /** False when the editor doesn't take it. */
  private change({ model, selected }: Change, message?: string): boolean {
    const { target } = this;
    const before = target.getModel();
    const result = keyHandledResults.fromDataOrCursorSelectedInfoChanged({ model, selected });
    target.handleResult({ ...result, message, changeInfo: { undo: "own-step" } });
    return target.getModel() !== before;
  }

  /** The first paste of a cut text moves it, with its notes. Every other one makes a copy. */
  private takeCut(text: string): typeof this.cut {
    const { cut } = this;
    if (cut?.json !== text) return undefined;
    this.cut = undefined;
    // After undo the text stands where it was.
    return getController(this.target).canRedo() ? undefined : cut;
  }

  private isEditable(): boolean {
    const { target } = this;
    return !target.isNotEditable() && target.isDocEnabled();
  }

  // Buttons and keys without a clipboard event

  copyToSystemClipboard = (): void => writeToSystem(this.executeCopy());
  cutToSystemClipboard = (): void => writeToSystem(this.executeCut());
  pasteFromSystemClipboard = async (): Promise<void> => {
    if (this.isEditable()) this.paste(await systemClipboard.read());
  };
}

/** Nothing of what other programs have copied. */
export const readOwnFormat = (data: DataTransfer): string | undefined =>
  data.getData(ownFormat) || clipboardHtml.read(data.getData("text/html"));

function writeToSystem(payload: ClipboardPayload | undefined): void {
  if (payload) systemClipboard.write(payload);
}

function handleSetClipboardData(data: DataTransfer, payload: ClipboardPayload): void {
  const { html, json, text } = payload;
  systemClipboard.keep(json, text);
  data.setData("text/plain", text);
  try {
    if (!losesOwnFormats()) data.setData(ownFormat, json);
    // Code is plain text in both forms, and HTML would lose its indents.
    if (json !== text) data.setData("text/html", html);
  } catch (error) {
    console.warn("Could not write Tolvane clipboard format", error);
  }
}

/** There a format of our own doesn't reach the next window, so HTML carries it. */
function losesOwnFormats(): boolean {
  return (
    appEnvironment.isPossibleLinux() &&
    appEnvironment.isChrome() &&
    appEnvironment.getBrowserMajorVersion() >= 90
  );
}
