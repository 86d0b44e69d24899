import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import type { ChangeInfo, CursorContext } from "../types.ts";
import type { BatchProcess, UpdateSteps } from "./BatchUpdater.ts";
import { ContainerModel } from "./ContainerModel.ts";
import type { MathEditorProps, MathEditorState, ModelChangeReason } from "./editorProps.ts";
import type { HistoryEntry } from "./handlers.ts";
import type { MathEditor } from "./MathEditor.tsx";

/** One rendered change of an editor, with the state before it and what is wanted of these steps. */
export interface RenderedChange {
  readonly previousProps: MathEditorProps;
  readonly previousState: MathEditorState;
  readonly state: MathEditorState;
  readonly info: ChangeInfo;
}

/**
 * What follows each render of an editor. The order of one change is
 *
 * 1. the host hears of the new model,
 * 2. the numbering passes,
 * 3. the commands that blocks queued while rendering,
 * 4. the measuring of lines without a size,
 * 5. the caret, the undo entry, the search, the toolbar, scrolling and the focus,
 * 6. the host hears that only saved line sizes changed.
 *
 * `BatchUpdater` keeps that order and may have to wait after step 2. A change that comes meanwhile
 * renders at once and takes its own place in the queue; only the newest one moves the caret, but
 * each has its undo entry.
 */
export class EditorHandlerCoordinator implements UpdateSteps<RenderedChange> {
  private readonly editor: MathEditor;
  private newest: RenderedChange | null = null;
  /** What toolbar and page last followed; changes since then may have been passed over for newer ones. */
  private followed: MathEditorState | undefined;
  /** Of the state that the caret last followed. */
  containerModel: ContainerModel | undefined;
  /** The first undo entry: an edit may come before the mount is finished. */
  private mountEntry: HistoryEntry | undefined;

  constructor(editor: MathEditor) {
    this.editor = editor;
  }

  /** The record of the update that React has just committed. */
  takeChange(previousProps: MathEditorProps, previousState: MathEditorState): RenderedChange {
    const { state } = this.editor;
    // A render for new props alone still has the record of the last change.
    const info = state.changeInfo === previousState.changeInfo ? {} : state.changeInfo;
    this.newest = { previousProps, previousState, state, info };
    return this.newest;
  }

  async processAfterUpdate(process: BatchProcess): Promise<boolean> {
    const measured = await this.editor.handlers.delayRenderHandler?.processAfterUpdate(process);
    return Boolean(measured);
  }

  // After mount

  batchUpdateAfterMount(): void {
    this.mountEntry = historyEntryOf(this.editor.state);
    this.processNotifiedHandlers();
    if (this.isDocOpenedInPrevVersion()) {
      this.editor.handlers.delayRenderHandler?.registerWholePageRecreated();
    }
  }

  delayRenderAfterMount(sizeCacheChanged: boolean): void {
    const { editor } = this;
    const { handlers } = editor;
    if (editor.unMounted) return;
    if (sizeCacheChanged && !appEnvironment.preventNotifyModelChangedToSaveSizeCached()) {
      scheduler.next(() => {
        if (this.isReadOnly() || this.isSelectOnly()) return;
        editor.props.onModelChanged?.(editor.getModel(), false, "size-cache");
      });
    }
    this.initContainerModelAndCursorPosition();
    if (!this.isReadOnly()) {
      handlers.editorCursorHandler?.startBlink();
      handlers.mobileSupportHandler?.registerEvents();
      handlers.mobileSupportHandler?.updateArrowsKeySupportStatus();
      if (!editor.props.inColMode && this.mountEntry) {
        handlers.editorContainerController?.addToHistory(this.mountEntry);
      }
      handlers.editorScrollHandler?.scrollToPositionIfNotInView();
      this.refreshToolbarItemBar();
      editor.focusHandler.handleOnTargetOnBatchMounted();
    }
    this.processNotifiedHandlers();
    editor.props.onMountedProcessed?.();
  }

  // After a change

  batchUpdateAfterChange(change: RenderedChange): void {
    const { editor } = this;
    const { handlers, props } = editor;
    const { mainModel } = change.state;
    if (change.previousProps.inColMode && !props.inColMode) {
      handlers.remoteCursorHandler?.clear();
      handlers.editorContainerController?.resetHistoryToCurrent(historyEntryOf(change.state));
    }
    const isReported = !change.info.from && mainModel !== change.previousState.mainModel;
    if (isReported) this.raiseModelChange(mainModel, change.info.isOneLineChanged);
    if (props.oneMode !== change.previousProps.oneMode) {
      scheduler.next(() =>
        editor.change({
          model: props.model ?? editor.getEmptyModel(),
          selected: props.selected ?? editor.getInitSelect(),
        }),
      );
    }
    this.processNotifiedHandlers();
  }

  /** The numbers of the new record. It costs next to nothing where an edit has changed none. */
  processNotifiedHandlers(): void {
    const { handlers } = this.editor;
    handlers.numberingHandler?.process();
    handlers.footnoteHandler?.processFootnote();
  }

  private raiseModelChange(
    model: EditorModel,
    isOneLineChanged?: boolean,
    reason?: ModelChangeReason,
  ): void {
    const { editor } = this;
    if (!editor.props.onModelChanged || editor.isNotEditable()) return;
    editor.lastReportedModel = model;
    editor.props.onModelChanged(model, isOneLineChanged, reason);
  }

  delayRenderAfterChange(change: RenderedChange, sizeCacheChanged: boolean): void {
    if (this.editor.unMounted) return;
    this.finishChange(change);
    // A loaded model, too.
    if (sizeCacheChanged) this.reportSizes();
  }

  reportSizes(): void {
    this.raiseModelChange(this.editor.getModel(), undefined, "size-cache");
  }

  private finishChange(change: RenderedChange): void {
    const { editor } = this;
    const { handlers } = editor;
    const { info, previousProps, previousState, state } = change;
    const modelChanged = state.mainModel !== previousState.mainModel;
    info.keepText?.();
    // An older change still waiting behind this page's state: the caret belongs to the newest.
    if (this.newest !== change) {
      this.recordHistory(change, modelChanged);
      return;
    }
    const containerModel = this.initContainerModelAndCursorPosition(info.cursorContext);
    const followed = this.followed ?? previousState;
    this.followed = state;
    batchedUpdates.in(() => {
      this.afterChanged(change, followed, modelChanged, containerModel);
      const zoomChanged = previousProps.docZoomPercentage !== editor.props.docZoomPercentage;
      if (zoomChanged) handlers.editorScrollHandler?.scrollOnZoomChange();
      // A dialog that opens or closes leaves the page where somebody has scrolled it to.
      else if (isAtWork(followed, state) && !info.preventScroll) {
        handlers.editorScrollHandler?.scrollToPositionIfNotInView(info.cursorContext);
      }
      const caretMoved = modelChanged || state.mainSelected !== previousState.mainSelected;
      if (caretMoved && !zoomChanged && !info.focusAcquired) {
        if (info.from === "host") editor.focusHandler.focusAfterModelChange(appEnvironment.isIos());
        else editor.hidenInputFocus(appEnvironment.isIos());
      }
    });
    handlers.mobileSupportHandler?.updateArrowsKeySupportStatus();
  }

  private afterChanged(
    change: RenderedChange,
    followed: MathEditorState,
    modelChanged: boolean,
    containerModel: ContainerModel,
  ): void {
    const { handlers } = this.editor;
    const { info, previousState, state } = change;
    if (modelChanged) handlers.remoteCursorHandler?.processUpdateRemoteCursorPositions();
    if (this.isReadOnly()) return;
    handlers.selectionHandler?.handleSelectionChanged(previousState, state);
    if (isAtWork(followed, state)) handlers.caretSpeechHandler?.follow(followed, state, info);
    const routeChanged = previousState.mainSelected !== state.mainSelected;
    if (routeChanged) {
      handlers.editorContainerController?.clearTemporarySelectedBlockStyle(state.mainSelected);
      if (!info.surpressClearCursorHistory) {
        handlers.editorContainerController?.clearCursorHistory();
      }
      if (state.temporarySelectedBlockStyle) {
        this.editor.applyState({ temporarySelectedBlockStyle: undefined });
      }
      handlers.hyperlinkInputBoxHandler?.handleShowingInputOnMatched(containerModel, info);
    }
    this.recordHistory(change, modelChanged);
    if (modelChanged) handlers.findReplaceHandler?.delayIncrementalFind();
    if (isTypedInLine(followed, state)) {
      handlers.selectionSettingsHandler?.triggerRenderSelectionSetting();
    } else this.refreshToolbarItemBar();
    handlers.toolbarHandler?.updateUndoRedoState();
    if (routeChanged) {
      handlers.remoteCursorHandler?.notifyMainSelectedPosition(
        handlers.editorCursorHandler?.getCursorGeoPosition(),
        Boolean(containerModel.isCursorControlled),
      );
    }
  }

  private recordHistory(
    { info: { asTyped, undo }, previousState, state }: RenderedChange,
    modelChanged: boolean,
  ): void {
    const { editor } = this;
    const { editorContainerController: controller } = editor.handlers;
    // Where nothing can be written there is nothing to undo.
    if (!modelChanged || editor.props.inColMode || editor.isNotEditable()) return;
    if (undo === "none" || undo === "restored") return;
    const entry = historyEntryOf(state);
    const typed = asTyped ?? entry;
    if (undo === "taken-back") controller?.historyHandler.takeBack(typed);
    else controller?.addToHistory(typed, historyEntryOf(previousState), undo);
    if (asTyped) controller?.historyHandler.pushReplacement(entry);
  }

  refreshToolbarItemBar(): void {
    const { handlers } = this.editor;
    handlers.itemsBarHandler?.updateItemsBar();
    handlers.selectionSettingsHandler?.triggerRenderSelectionSetting();
    handlers.lineTableSettingsHandler?.handleLineSetting();
  }

  /** Lazy rendering drew lines that were placeholders before. */
  notifyForDelayRender(): void {
    if (this.editor.unMounted) return;
    this.processNotifiedHandlers();
    this.placeOverlays();
  }

  /** The layout changed without an edit: what is drawn over the page goes along. */
  placeOverlays(): void {
    const { handlers } = this.editor;
    if (!this.editor.getMathTypeHtmlElement()?.getClientRects().length) return;
    const caret = handlers.editorCursorHandler?.getCursorPosition();
    // A run of Up and Down goes on in its column.
    const { direction, maxRelativeXAxisPosition } = caret ?? {};
    if (caret) this.initContainerModelAndCursorPosition({ direction, maxRelativeXAxisPosition });
    handlers.selectionHandler?.refreshSelection();
    handlers.findReplaceHandler?.refreshRectsOnFind();
    handlers.spellCheckHandler?.refreshSpellCheckPosition();
    handlers.remoteCursorHandler?.processUpdateRemoteCursorPositions();
  }

  // The snapshot and the caret

  initContainerModelAndCursorPosition(cursorContext: CursorContext = {}): ContainerModel {
    const { handlers } = this.editor;
    const snapshot = this.newContainerModel();
    handlers.editorCursorHandler?.calculateCursorPosition({
      insideDiagram: snapshot.isInsideDiagram(),
      isTextModeSelected: snapshot.isTextModeSelected(),
      isCursorControlled: Boolean(snapshot.isCursorControlled),
      insideCodeSection: snapshot.insideCodeSection(),
      insideCodeSectionDarkTheme: snapshot.insideCodeSectionDarkTheme(),
      cursorContext,
    });
    snapshot.cursorPos = handlers.editorCursorHandler?.getCursorPosition();
    this.containerModel = snapshot;
    return snapshot;
  }

  /** A snapshot of the state as it is now; its caret is the one last drawn. */
  newContainerModel(): ContainerModel {
    const { editor } = this;
    const { handlers, props } = editor;
    const state = editor.getEditState();
    return new ContainerModel({
      mainModel: state.mainModel,
      mainSelected: state.mainSelected,
      extendedMainSelected: state.extendedMainSelected,
      cursorPos: handlers.editorCursorHandler?.getCursorPosition(),
      confirmDeleted: state.confirmDeleted,
      selectOnly: editor.isSelectOnly(),
      isRestrictedView: editor.isRestrictedView(),
      isPlainTextOnly: editor.isPlainTextOnly(),
      isOneLineOnly: editor.isOneLineOnly(),
      shortcutMatcher: handlers.shortcutManagerHandler?.getShortcutMatcher(),
      editorHtmlElement: editor.getEditorHtmlElement(),
      inColMode: Boolean(props.inColMode),
      disableAutoAlignRTL: Boolean(props.settings?.complexObject?.disableAutoAlignRTL),
      oneMode: props.oneMode,
      docWidth: editor.getDocumentWidthPixel(),
      liDefaultsProvider: handlers.lineTableSettingsHandler?.getLiDefaultsProvider(),
      docZoomContainer: editor.getDocZoomContainer(),
      fixedContextHandler: editor.getFixedContextHandler(),
      targetProps: props,
    });
  }

  /** Once per document: its line sizes come from an older version and are measured again. */
  private isDocOpenedInPrevVersion(): boolean {
    const model = this.editor.getModel() as { ___version?: number; version?: number };
    if (model.___version || !model.version) return false;
    model.___version = model.version;
    return true;
  }

  private isReadOnly = () => this.editor.isReadOnly();
  private isSelectOnly = () => this.editor.isSelectOnly();
}

/** Somebody writes, selects or is about to delete. */
function isAtWork(previous: MathEditorState, next: MathEditorState): boolean {
  return (
    next.mainModel.lines !== previous.mainModel.lines ||
    next.mainSelected !== previous.mainSelected ||
    next.extendedMainSelected !== previous.extendedMainSelected ||
    next.confirmDeleted !== previous.confirmDeleted
  );
}

/** The caret is still in the same line of the document, and that has the same settings: the items bar
 * and the line's settings needn't wake up after each letter to find nothing new. */
function isTypedInLine(previous: MathEditorState, next: MathEditorState): boolean {
  const [before, after] = [findPlainLine(previous), findPlainLine(next)];
  return (
    after !== undefined &&
    before?.id === after.id &&
    before.style === after.style &&
    previous.mainModel !== next.mainModel &&
    previous.mainModel.pageSettings === next.mainModel.pageSettings
  );
}

/** The root line of a caret that stands in no block and selects nothing. */
function findPlainLine(state: MathEditorState): LineModel | undefined {
  const { extendedMainSelected, mainModel, mainSelected: route } = state;
  const isPlain =
    route && !extendedMainSelected && !route.selected && !route.controlled && !route.keys;
  return isPlain ? mainModel.lines[route.lineIndex] : undefined;
}

function historyEntryOf(state: MathEditorState): HistoryEntry {
  const { mainModel, mainSelected, extendedMainSelected } = state;
  return { mainModel, mainSelected, extendedMainSelected };
}
