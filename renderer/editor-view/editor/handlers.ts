// The handlers of an editor: one object per feature, made with the editor. Their classes stand on
// higher floors, which register them at start (`registerEditorHandlers`); this file holds what the
// editor itself calls. A feature that is not there yet simply has no handler.
import type {
  ClipboardEvent,
  CompositionEvent,
  DragEvent,
  FormEvent,
  KeyboardEvent,
  MouseEvent,
  ReactNode,
  TouchEvent,
} from "react";
import type { ConverterType } from "../../conversion/types.ts";
import type { PlotKind } from "../../diagram-view/insertion/types.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type {
  BlockStyle,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  EditResult,
  LineModel,
  ListDefaultsProvider,
  PageSettings,
  ShortcutMatcher,
  TheoremInfo,
} from "../../model/records/types.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import type { FullCursorInformation } from "../caret/caretTypes.ts";
import type {
  AbsZoomPos,
  CursorContext,
  ElementRectCache,
  FindInput,
  FindMode,
  FoundInfo,
  KeyHandledResult,
  KeyInfo,
  MathTypeFuncs,
  MessageType,
  Party,
  RemoteCursor,
  ZoomPos,
} from "../types.ts";
import type { BatchProcess } from "./BatchUpdater.ts";
import type { ContainerModel } from "./ContainerModel.ts";
import type { ContextMenuShowInfo, MathEditorState } from "./editorProps.ts";
import type { MathEditor } from "./MathEditor.tsx";

/** One state of a document, as the undo history keeps it. */
export interface HistoryEntry {
  readonly mainModel: EditorModel;
  readonly mainSelected?: CursorRoute | undefined;
  readonly extendedMainSelected?: CursorRoute | undefined;
}

export interface CaretFlags {
  readonly insideDiagram: boolean;
  readonly isTextModeSelected: boolean;
  readonly isCursorControlled: boolean;
  readonly insideCodeSection: boolean;
  readonly insideCodeSectionDarkTheme: boolean;
  readonly cursorContext: CursorContext;
  readonly domElementRectCache?: ElementRectCache | undefined;
}

/** The caret's box in the editor's own pixels. */
export interface DrawnCaret {
  readonly left: number;
  readonly top: number;
  readonly cursorHeight: number;
}

/** Copied content: for other programs, and as the editor pastes it back. */
export interface ClipboardPayload {
  readonly text: string;
  readonly json: string;
}

/** A misspelt word with its place in the document. */
export interface SpellingSuggestions {
  readonly word: string;
  readonly suggestions?: readonly string[] | undefined;
  readonly selected: CursorRoute;
  readonly extendedSelected: CursorRoute;
}

/** A key as it was pressed, for who acts on it later. */
export type KeyPress = Pick<KeyboardEvent, "key" | "keyCode" | "shiftKey">;

interface Deactivatable {
  deactivateHandler(): void;
}

type EditorSettings = Partial<GeneralSettings>;

type TransactionPart<T> = T | "unchanged";

export interface AllEditorHandlers {
  // Input
  /** Callers on its own floor and above use `getController`, which knows all its operations. */
  editorContainerController: {
    changeSettings(settings: EditorSettings): void;
    addToHistory(entry: HistoryEntry, previous?: HistoryEntry, forceNew?: boolean): void;
    resetHistoryToCurrent(entry: HistoryEntry): void;
    clearCursorHistory(): void;
    clearTemporarySelectedBlockStyle(): void;
    isInInputComposition(): boolean;
    cleanInputComposition(): void;
    getSelectionData(containerModel: ContainerModel, flag?: boolean): readonly LineModel[];
    handleBySymbolInfo(info: SymbolInfo, containerModel: ContainerModel): HandledResults;
    insertText(text: string, containerModel: ContainerModel): HandledResults;
    handleTextInput(text: string, containerModel: ContainerModel): HandledResults;
    handleDelete(containerModel: ContainerModel): HandledResults;
    toKeyHandledResult(edit: EditResult | undefined, keyInfo?: KeyInfo): KeyHandledResult;
    setStyle<K extends keyof BlockStyle>(
      containerModel: ContainerModel,
      name: K,
      value: BlockStyle[K],
    ): HandledResults;
  };
  keyHandledResultDispatcher: {
    handleResult(
      result: HandledResults,
      event?: Pick<Event, "preventDefault" | "stopPropagation">,
    ): Promise<void> | undefined;
  };
  keyboardInputHandler: Deactivatable & {
    changeSettings(settings: EditorSettings): void;
    onBeforeInput(event: InputEvent): void;
    onEditorInput(event: FormEvent<HTMLTextAreaElement>): void;
    onEditorKeyDown(event: KeyboardEvent): void;
    onEditorKeyUp(event: KeyboardEvent): void;
    onEditorCompositionStart(event: CompositionEvent<HTMLTextAreaElement>): void;
    onEditorCompositionEnd(event: CompositionEvent<HTMLTextAreaElement>): void;
    hideAllHotkeys(): void;
    runInTurn(needsCaret: boolean, step: () => void): void;
    hasAnyReserveInput(): boolean;
    cleanReserveAndInput(): void;
    temporaryPreventInputUntilCompositionEnd(): void;
    hideCompositionIndicator(): void;
    calculateCompositionLineDrawing(drawnCaret: DrawnCaret, caret: FullCursorInformation): void;
    renderCompositionIndicator(): ReactNode;
  };
  copyPasteHandler: {
    onCopy(event: ClipboardEvent): void;
    onCut(event: ClipboardEvent): void;
    onPaste(event: ClipboardEvent): void;
    executeCopy(): ClipboardPayload | undefined;
    executeCut(): ClipboardPayload | undefined;
    copyToSystemClipboard(): void;
    cutToSystemClipboard(): void;
    pasteFromSystemClipboard(): void;
  };
  messageBoxHandler: Deactivatable & {
    showMessage(text: string, type: MessageType, option?: number | true): void;
  };

  // Caret and selection
  editorCursorHandler: Deactivatable & {
    renderCursor(): ReactNode;
    calculateCursorPosition(flags: CaretFlags, tolerant: boolean): void;
    getCursorPosition(): FullCursorInformation | undefined;
    getCursorGeoPosition(): ZoomPos | undefined;
    getCursorHTMLElement(): HTMLElement | null;
    startBlink(): void;
    cleanUp(): void;
    setCursorInputFocus(focused: boolean): void;
    setCursorMathTypeFocus(focused: boolean): void;
    temporaryHideCursor(): void;
    isDocFocus(): boolean;
  };
  editorScrollHandler: {
    setScrollElement(element: HTMLElement | null): void;
    getScrollSelector(): HTMLElement | string;
    scrollToPositionIfNotInView(): void;
    scrollOnZoomChange(): void;
    keepPosition(): () => void;
    keepText(): () => void;
    movePage(direction: 1 | -1, extend: boolean): void;
    cleanUp(): void;
  };
  selectionHandler: Deactivatable & {
    setSelected(route: CursorRoute): void;
    setSelection(extended: CursorRoute | undefined, main: CursorRoute): void;
    extendSelection(route: CursorRoute): void;
    clearExtendedSelected(): void;
    goBehind(): void;
    setAside(): () => void;
    handleSelectionChanged(previous: MathEditorState, current: MathEditorState): void;
    isListItemSelected(leaf: CursorRoute | undefined): boolean;
    renderSelection(): ReactNode;
    getSelection(): { setActive(active: boolean): void } | null;
    refreshSelection(): void;
  };
  findReplaceHandler: {
    find(search: FindInput, mode: FindMode): FoundInfo;
    findNext(): number | undefined;
    findPrevious(): number | undefined;
    /** The mode has to be that of the last search. */
    requestReplace(replacement: FindInput, mode: FindMode): void;
    requestReplaceAll(replacement: FindInput, mode: FindMode): void;
    closeFindSession(): void;
    delayIncrementalFind(): void;
    refreshRectsOnFind(): void;
  };
  regionHighlightHandler: Deactivatable & { render(model: EditorModel): ReactNode };
  rowColumnInsertionHandler: { show(): void };
  confirmDeleteHandler: Deactivatable & {
    isConfirmDeleteWithTabular(): boolean;
    requestConfirmDeleteTabularToggleRowColumn(): void;
    render(): ReactNode;
  };
  imageLibraryHandler: {
    handleDragEnter(event: DragEvent): void;
    handleDragOver(event: DragEvent): void;
    handleDragLeave(event: DragEvent): void;
    handleDrop(event: DragEvent): void;
    requestImageSelection: MathTypeFuncs["requestImageSelection"];
  };
  contextMenuHandler: Deactivatable & {
    onMathTypeContextMenu(event: MouseEvent): void;
    showContextMenu(
      position: AbsZoomPos,
      target: EventTarget | null,
      more?: Omit<ContextMenuShowInfo, "pos">,
    ): void;
    renderContextMenu(): ReactNode;
  };
  mobileSupportHandler: Deactivatable & {
    onMathTypeTouchStart(event: TouchEvent): void;
    onMathTypeTouchEnd(event: TouchEvent): void;
    isArrowKeyPressOrHold(): boolean;
    registerEvents(): void;
    unregisterEvents(): void;
    updateArrowsKeySupportStatus(): void;
    calculateSelectionMarkPosition(isControlled: boolean, drawnCaret: DrawnCaret): void;
    render(): ReactNode;
  };
  remoteCursorHandler: {
    clear(): void;
    setRemoteCursors(parties: readonly Party[], cursors: readonly RemoteCursor[]): void;
    processUpdateRemoteCursorPositions(): void;
    notifyMainSelectedPosition(position: ZoomPos | undefined, isControlled: boolean): void;
    render(): ReactNode;
  };

  // Lazy rendering
  delayRenderHandler: Deactivatable & {
    /** Measures what has no size yet; true when the saved sizes changed. */
    processAfterUpdate(process: BatchProcess): Promise<boolean>;
    registerWholePageRecreated(): void;
    renderProcessingDialog(): ReactNode;
    /** False once lazy rendering had to be given up for the editor. */
    isUsable(): boolean;
  } & Pick<
      MathTypeFuncs,
      | "registerRecalculateSize"
      | "registerDelayEditArea"
      | "unregisterDelayEditArea"
      | "registerRefreshVisible"
      | "setLineCacheSize"
      | "unsetLineCacheSize"
      | "fetchCacheSize"
      | "delayRegisterLineRemoved"
      | "delayRegisterLazyLineAdded"
      | "refreshDelayRenderView"
      | "disableLazy"
      | "resumeLazy"
    > & {
      /** Carries the saved sizes over to a new root. */
      setCacheIfChanged(model: EditorModel): void;
    };

  // Numbering passes, each only doing work that one of its blocks has marked
  mathTagHandler: {
    processLineTagNumbering(): void;
    notifyLineTagRender: MathTypeFuncs["notifyLineTagRender"];
    renderLineTag: MathTypeFuncs["renderLineTag"];
    /** Equations can be numbered within sections. */
    notifyTagsAndRefsNumberingIfSections(): void;
    buildTagSelection(): void;
  };
  sectionRefHandler: {
    process(): void;
    notifySectionPrefixChange(): void;
    handleSectionRefAction: MathTypeFuncs["handleSectionRefAction"];
    showSectionRefDialog(): void;
  };

  // Toolbar and settings
  toolbarHandler: {
    renderToolBar(): ReactNode;
    requestRenderToolBarComponent: MathTypeFuncs["requestRenderToolBarComponent"];
    updateUndoRedoState(): void;
  };
  latexTableTemplateHandler: { showLatexTemplateDialog(): void };
  /** For diagrams that hold a plot or a chart. */
  plotSelectionHandler: { showPlotSelection(kind?: PlotKind, direct?: boolean): void };
  /** Only in editors with a margin for notes. */
  documentNotesHandler: { addDocumentNote(): void; render(): ReactNode };
  lineTableSettingsHandler: {
    updateSettings(settings: EditorSettings): void;
    handleLineSetting(): void;
    getLiDefaultsProvider(): ListDefaultsProvider;
  };
  hyperlinkInputBoxHandler: {
    handleShowingInputOnMatched(containerModel: ContainerModel): void;
    showLinkInput(): Promise<void>;
  };
  colorPresetHandler: { showColorPresetManager(): void };
  pageSettingsHandler: {
    showPageSetting(): void;
    showWorksheetLabels(): void;
  };
  selectionSettingsHandler: {
    triggerRenderSelectionSetting(): void;
    showHotkeys(): void;
    hideHotkeys(): void;
    selectHotKey(keyCode: number): "handled" | undefined;
  };

  // Symbols
  autoCompleteHandler: Deactivatable & {
    /** False when nothing can be inserted where the caret is. */
    requestAutoComplete(): boolean;
    closeAutoComplete(): void;
    /** Keys that reached the editor while the box was waiting for the caret; false when it is
     * closed. */
    takeHeldInput(input: string | KeyPress): boolean;
    renderAutoComplete(): ReactNode;
  };
  symbolInsertionHandler: {
    /** False for a command whose feature the editor doesn't have. */
    canInsert(info: SymbolInfo): boolean;
    insertBySymbolInfo(info: SymbolInfo | undefined): void;
  };
  itemsBarHandler: Deactivatable & {
    updateItemsBar(): void;
    requestRenderItemsBarComponent: MathTypeFuncs["requestRenderItemsBarComponent"];
    renderItemsBar(): ReactNode;
  };
  shortcutManagerHandler: {
    updateSingleShortcutService(settings: EditorSettings): void;
    getShortcutMatcher(): ShortcutMatcher;
    showShortcutManager(): void;
  };
  mathTemplateHandler: { showMathTemplate(): void };
  specialSymbolDialogHandler: {
    /** The text goes to the caret, or to who asked for it. */
    showSpecialSymbolDialog(mode?: "multiple" | "single", callback?: (text: string) => void): void;
  };

  // Conversion, computer algebra, spelling
  latexIoHandler: Deactivatable & {
    requestExportDialog: MathTypeFuncs["requestExportDialog"];
    renderExportSettings(): ReactNode;
    renderImportLatexBox(): ReactNode;
    requestExportSelection(type?: ConverterType): void;
    requestExportAll(type?: ConverterType): void;
    /** The LaTeX of one formula or table, in the dialog or straight to the clipboard. */
    exportBlock(block: CompositeBlock, isCopy: boolean, isLabel?: boolean): void;
    showImportFromLatex(): void;
    /** The selection as "latex" (text stays plain) or "latex-latex"; nothing without one. */
    getSelectedLatex(type: ConverterType, ignoreSpace: boolean): string | undefined;
    /** True when it takes the image, which may show an equation. */
    offerEquationImage(file: File, insertAsImage: () => void): boolean;
  };
  casHandler: {
    renderCasDialog(): ReactNode;
    requestCasDialog(): void;
    loadPersistedCasDialogState(): void;
  };
  spellCheckHandler: Deactivatable & {
    /** Nothing when no misspelt word is at the caret. */
    handleRequestSpellCheckSuggestions(): Promise<SpellingSuggestions | null | undefined>;
    addIgnoreWord(word: string, inAllDocuments: boolean): void;
    /** Tries once more to load the dictionary of the document's language. */
    retryLoadingSpellCheck(): void;
    /** Lines were drawn or have moved without a change of the document. */
    refreshSpellCheckPosition(): void;
    render(): ReactNode;
  };
  mathVisibleViewHandler: { cleanUp(): void };

  /** Applies several parts of an editor's document in one state update. */
  modelTransaction: {
    set(
      model: TransactionPart<EditorModel>,
      pageSettings: TransactionPart<PageSettings>,
      theoremInfo: TransactionPart<TheoremInfo>,
      selection?: Pick<HistoryEntry, "mainSelected" | "extendedMainSelected">,
    ): void;
  };
}

export type HandledResults = KeyHandledResult | readonly KeyHandledResult[] | null | undefined;

export type EditorHandlers = Partial<AllEditorHandlers>;

export type HandlerFactories = {
  [K in keyof AllEditorHandlers]?: (editor: MathEditor) => AllEditorHandlers[K] | undefined;
};

const factories: HandlerFactories = {};

/** Called once by each higher floor when the page starts, before the first editor mounts. */
export function registerEditorHandlers(added: HandlerFactories): void {
  Object.assign(factories, added);
}

export function createEditorHandlers(editor: MathEditor): EditorHandlers {
  return Object.fromEntries(
    Object.entries(factories).map(([name, create]) => [name, create(editor)]),
  );
}
