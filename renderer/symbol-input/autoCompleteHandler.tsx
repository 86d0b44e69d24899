import { createRef, type ReactNode } from "react";
import { bibDocumentHelper } from "../citations/bibDocumentHelper.ts";
import { importedCitations } from "../citations/importedCitations.ts";
import { findSurroundings } from "../conversion/reading/documentSurroundings.ts";
import { getController } from "../editor-input/editorContainerController.ts";
import type { KeyPress } from "../editor-input/keys/keyCommandMapper.ts";
import { typedRules } from "../editor-input/keys/typedRules.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { MathTypeFuncs } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { citedSources } from "../model/records/citedSources.ts";
import { placeRules } from "../model/records/placeRules.ts";
import type { Block, LineModel } from "../model/records/types.ts";
import { blockStyles } from "../model/styles/blockStyles.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { AutoCompleteContent } from "./AutoCompleteContent.tsx";
import "./autoComplete.css";
import { buildCursorInsertionState, insertionModeDetector } from "./insertionModeDetector.ts";
import { displayEnd, rowEnd, type TypedSurroundings } from "./latexEntries.ts";
import { getTextBefore, hasTextAround } from "./textBeforeCaret.ts";
import type { AutoCompleteInfo } from "./types.ts";
import { waitingReferences } from "./waitingReferences.ts";

declare module "../editor-view/types.ts" {
  interface MathTypeFuncs {
    /** The document has got something with these names. */
    joinWaitingReferences?(names: readonly string[]): void;
  }
}
declare module "../editor-view/editor/editorProps.ts" {
  interface MathEditorState {
    readonly autoCompleteInfo?: AutoCompleteInfo | null | undefined;
  }
}

/** From the caret to the corner of the box, in pixels of the screen. */
const offset = { left: 5, top: 20 };

const FakeModalDialog = modalService.getModalDialog();

/**
 * The suggestion box of an editor: it opens at the caret, where it takes the keyboard, and inserts
 * what is chosen as long as the caret is still in the same kind of place.
 */
export class AutoCompleteHandler extends EditorHandler {
  override readonly isForReaders = false;
  override readonly forBlocks: Partial<MathTypeFuncs> = {
    joinWaitingReferences: (names) => void this.joinReferences(new Set(names), true),
  };
  private readonly content = createRef<AutoCompleteContent>();
  /** The headings that "\chapter" has made: sections below them are a level deeper. */
  private readonly chapters = new Set<string>();
  /** The box that is about to go. */
  private closing: AutoCompleteInfo | undefined;

  /** False when nothing can be inserted where the caret is. When it returns true, the box has the
   * focus: the next key is its own.
   * @param sign of the key that opened it */
  requestAutoComplete = (sign = ""): boolean => {
    const { target } = this;
    if (this.deactivated || target.isNotEditable()) return false;
    const cm = target.getContainerModel();
    const isPlace = cm.isSelected() && !cm.isCursorControlled;
    if (!isPlace || placeRules.placeKind(cm) === "plain") return false;
    target.forceStopCompositionOrReserve();
    const caret = target.handlers.editorCursorHandler?.getCursorGeoPosition();
    if (!caret) return false;
    const { left, top, zc } = caret;
    const autoCompleteInfo: AutoCompleteInfo = {
      cursorInsertionState: this.readInsertionState(),
      autoCompleteLeftTop: {
        left: left + offset.left / zc.zoomRatio,
        top: top + offset.top / zc.zoomRatio,
        zc,
      },
      isBehindBackslash: sign === "\\",
      ends: sign === "\\" ? this.findEnds(cm) : [],
    };
    batchedUpdates.in(() => this.setState({ autoCompleteInfo }));
    target.handlers.editorScrollHandler?.scrollToPositionIfNotInView();
    return true;
  };

  /** The editor has the keys again, and the box wasn't asked. */
  closeAutoComplete = (): void => {
    const info = this.getInfo();
    if (!info || info === this.closing) return;
    if (this.content.current) this.content.current.leave();
    else this.setState({ autoCompleteInfo: null });
  };

  private getInfo = (): AutoCompleteInfo | null | undefined =>
    this.deactivated ? undefined : this.getState().autoCompleteInfo;

  private readInsertionState = () =>
    buildCursorInsertionState(
      this.target.getContainerModel(),
      Boolean(this.target.props.insidePlotFunction),
    );

  /**
   * Keys that came while the box was waiting for the caret have reached the editor, though they were
   * meant for the box. Types them there; false when no box is open.
   */
  takeHeldInput(input: string | KeyPress): boolean {
    const field = this.getInfo() && this.content.current?.getSearchField();
    if (!field) return false;
    const end = field.selectionEnd ?? field.value.length;
    const isRemoval = typeof input !== "string" && input.key === "Backspace" && end > 0;
    if (isRemoval) field.setRangeText("", end - 1, end, "end");
    // The second sign of "\\" ends a row as a key, and isn't searched for.
    const ends = (end === 0 && this.getInfo()?.ends) || [];
    const press =
      typeof input === "string" && ends.some(({ names }) => names[0] === `\\${input}`)
        ? { ...noKey, key: input }
        : input;
    if (typeof press === "string") {
      field.setRangeText(press, field.selectionStart ?? end, end, "end");
    }
    const { key, keyCode, shiftKey } = typeof press === "string" || isRemoval ? noKey : press;
    const event = key
      ? new KeyboardEvent("keydown", { key, keyCode, shiftKey, bubbles: true, cancelable: true })
      : new InputEvent("input", { bubbles: true });
    // The next held key may come before React would have drawn what this one changes.
    batchedUpdates.in(() => field.dispatchEvent(event));
    return true;
  }

  private close = (leaveFocus = false): void => {
    const info = this.getInfo();
    if (!info) return;
    this.closing = info;
    // Before the box goes, or the focus would fall to the page for a moment.
    if (!leaveFocus) this.target.hidenInputFocus(appEnvironment.isIos());
    this.setState({ autoCompleteInfo: null });
  };

  private findEnds(cm: ContainerModel): readonly SymbolInfo[] {
    const isInDisplay =
      cm.isMathModeSelected() &&
      !cm.findInlineMathScope() &&
      cm.getStyleCascadeContext().some(blockKinds.isSingleBlock);
    return [
      ...(getController(this.target).endsRow(cm) ? [rowEnd] : []),
      ...(isInDisplay ? [displayEnd] : []),
    ];
  }

  /** Closes first: a dialog that the choice opens takes the focus from the editor, and gives it back
   * there. */
  private onSelect = (info: SymbolInfo): void => {
    const opened = this.getInfo();
    if (!opened) return;
    const { target } = this;
    const hasRootSymbols = Boolean(target.props.rootSymbolSupports);
    const [before, now] = [opened.cursorInsertionState, this.readInsertionState()].map((state) =>
      insertionModeDetector.detectInsertionMode(state, hasRootSymbols),
    );
    this.close(info.noFocusOnCloseAutoComplete);
    if (before === now) {
      target.insertBySymbolInfo(info);
      if (/^\\chapter(?![a-zA-Z])/.test(info.names[0] ?? "")) this.keepChapter();
      const [latex = ""] = info.names;
      this.joinReferencesTo(latex);
    } else {
      this.warn("Cursor has been changed to different Context, could not insert current symbol");
    }
  };

  /** The document has got what the LaTeX names. */
  joinReferencesTo(latex: string): void {
    const names = waitingReferences.findNames(latex);
    void this.joinReferences(names, latex.includes("\\bibitem"));
  }

  private keepChapter(): void {
    const { cursorSelected, model } = this.target.getContainerModel();
    const lines = model.lines.slice(0, (cursorSelected?.lineIndex ?? 0) + 1);
    const heading = lines.findLast(({ style }) => style?.listType === "section");
    if (heading) this.chapters.add(heading.id);
  }

  /** People refer to what they have yet to write. */
  private async joinReferences(names: ReadonlySet<string>, areSources: boolean): Promise<void> {
    const { target } = this;
    if (names.size === 0) return;
    // Citations find their sources on the page.
    if (areSources) await target.rootBatchUpdater.waitFree();
    const cm = target.getContainerModel();
    const model = waitingReferences.join(cm, names, this.getSurroundings());
    if (model === cm.model) return;
    target.change({ model, undo: "own-step", focusAcquired: true, preventScroll: true });
  }

  private warn = (text: string): void => this.target.showMessage(text, "warning", true);

  // Drawing

  renderAutoComplete(): ReactNode {
    const info = this.getInfo();
    if (!info) return null;
    const content = this.renderContent(info);
    if (!this.target.props.autoCompleteAsModal) return content;
    return (
      <FakeModalDialog show>
        <DialogFrame
          show
          title="Symbol suggestions"
          size="medium"
          scroll="body"
          className="auto-complete-external-area"
          headerHidden
          renderFooterContent={() => null}
          backDrop
          style={appEnvironment.isAndroid() ? centredFrame : frame}
          onCancel={this.close}
        >
          {content}
        </DialogFrame>
      </FakeModalDialog>
    );
  }

  private readonly getSurroundings = (): TypedSurroundings => {
    const root = this.target.getMathTypeHtmlElement();
    const { mainModel } = this.getState();
    const cm = this.target.getContainerModel();
    return {
      ...findSurroundings(mainModel, true),
      hasChapters: mainModel.lines.some(({ id }) => this.chapters.has(id)),
      keepsDirection: cm.disableAutoAlignRTL,
      isItalic: blockStyles.mergeWithAncestorBlockStyles(
        {},
        cm.getStyleCascadeContext(),
        mainModel.theoremInfo,
      ).isItalic,
      isNumbered: isNumberedItem(cm.getSelectedLine()),
      findBibliographies: () =>
        root ? bibDocumentHelper.findAllBibliography(root, true).map(({ name }) => name) : [],
      findCitation: (keys) => (root ? importedCitations.findUnrendered(root, keys) : undefined),
      isWritten: (latex) => hasTextAround(cm, latex),
      before: getTextBefore(cm),
      above: findBlockAbove(cm),
      isBehindEquation:
        blockKinds.isSingleBlock(cm.getStyleCascadeContext().at(-1)) && getTextBefore(cm) !== "",
      hasRules: typedRules.areIn(
        cm.getStyleCascadeContext().findLast(blockKinds.isTabularCompositeBlock),
      ),
    };
  };

  private renderContent(info: AutoCompleteInfo): ReactNode {
    const { target } = this;
    const { handlers, props } = target;
    const { mainModel, mainSelected } = this.getState();
    const { suggestionBoxPreferPosition } = target.getMathTypeSettings().complexObject ?? {};
    return (
      <AutoCompleteContent
        ref={this.content}
        cursorInsertionState={info.cursorInsertionState}
        requestedLefTop={info.autoCompleteLeftTop}
        isBehindBackslash={info.isBehindBackslash}
        ends={info.ends}
        getSurroundings={this.getSurroundings}
        mathTypeElement={target.getMathTypeHtmlElement()}
        preferPosition={suggestionBoxPreferPosition === "avoid" ? "avoid" : "default"}
        isInFrame={Boolean(props.autoCompleteAsModal)}
        baseMathModeFontFamily={target.getPageSettings().mathFontName}
        rootSymbolSupports={props.rootSymbolSupports}
        textModeAdditionalSymbolSupports={props.textModeAdditionalSymbolSupports}
        mathModeAdditionalSymbolSupports={props.mathModeAdditionalSymbolSupports}
        mathTemplates={props.mathTemplateProvider?.getTemplates().items ?? []}
        disableMathTemplateManagement={Boolean(props.mathTemplatesDisable)}
        theoremInfo={mainModel.theoremInfo}
        isInsideComposite={mainSelected?.selected !== undefined}
        isOffered={(entry) => handlers.symbolInsertionHandler?.canInsert(entry) ?? true}
        onSelect={this.onSelect}
        onClose={this.close}
        onShowQuickWarnMessage={this.warn}
        writeCopied={handlers.latexIoHandler?.writeCopied}
      />
    );
  }
}

const isNumberedItem = (line: LineModel | undefined): boolean =>
  listBullets.isOrderListType(line?.style?.listType, line?.style?.indentIndex ?? 0);

function findBlockAbove({ cursorSelected, model }: ContainerModel): Block | undefined {
  if (!cursorSelected || cursorSelected.selected) return undefined;
  const lines = model.lines.slice(0, cursorSelected.lineIndex);
  const last = lines.findLast(({ blocks }) => blocks.length > 0)?.blocks.at(-1);
  return last && citedSources.isBibliography(last) ? last : lines.at(-1)?.blocks.at(-1);
}

const noKey = { key: "", keyCode: 0, shiftKey: false };

/** Only the box shows, at the top of the window, where no on-screen keyboard covers it. */
const frame = {
  width: "auto",
  margin: "40px auto auto",
  padding: 0,
  border: "none",
  background: "transparent",
  boxShadow: "none",
};
const centredFrame = { ...frame, margin: "auto" };
