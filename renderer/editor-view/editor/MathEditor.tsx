import {
  Component,
  type ComponentClass,
  type CSSProperties,
  createRef,
  type ReactNode,
} from "react";
import { makeLawful } from "../../model/edit/lawfulLines.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { mostLevels, nestsTooDeep } from "../../model/records/nesting.ts";
import type {
  Block,
  BlockStyle,
  CursorRoute,
  EditorModel,
  PageSettings,
  TheoremInfo,
} from "../../model/records/types.ts";
import { mergePageSettings } from "../../model/styles/mergePageSettings.ts";
import { pageSizePresets } from "../../model/styles/pageSizePresets.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { leaveFormulas } from "../caret/leaveFormulas.ts";
import { editAreaDom } from "../editAreaDom.ts";
import { DelayRenderHandler } from "../lazy/delayRenderHandler.tsx";
import { drawWholePage } from "../lazy/drawWholePage.ts";
import { type DialogHandler, HandlerRenderSelect } from "../lazy/handlerRenderSelect.ts";
import type {
  Change,
  ChangeInfo,
  EditorContextValue,
  MessageType,
  Party,
  RemoteCursor,
  SelectionInfo,
  ViewElement,
  ZoomPos,
} from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { BatchUpdater } from "./BatchUpdater.ts";
import { buildMathTypeFuncs } from "./buildMathTypeFuncs.ts";
import type { ContainerModel } from "./ContainerModel.ts";
import { DocumentBusyError } from "./DocumentBusyError.ts";
import { DocZoomContainer } from "./DocZoomContainer.ts";
import { EditorContextHandler } from "./EditorContextHandler.ts";
import { EditorHandlerCoordinator, type RenderedChange } from "./EditorHandlerCoordinator.ts";
import { EditorSurface } from "./EditorSurface.tsx";
import type { MathEditorProps, MathEditorState, OneMode } from "./editorProps.ts";
import { FocusHandler } from "./focusHandler.ts";
import {
  createEditorHandlers,
  type EditorHandlers,
  type HandledResults,
  type HistoryEntry,
  listFeatures,
} from "./handlers.ts";
import { LayoutWatcher } from "./LayoutWatcher.ts";
import { MouseInputHandler } from "./mouseInputHandler.ts";
import { routeCorrector } from "./routeCorrector.ts";

export interface ExternalUpdate {
  readonly model?: EditorModel | undefined;
  readonly selection?:
    | { readonly selected: CursorRoute; readonly extendedSelected?: CursorRoute | undefined }
    | undefined;
  readonly pageSettings?: PageSettings | undefined;
  readonly theoremInfo?: TheoremInfo | undefined;
  readonly remoteCursors?:
    | { readonly otherParties: readonly Party[]; readonly cursors: readonly RemoteCursor[] }
    | undefined;
}

/**
 * One editor on one document model: the page of a tab, a field of a dialog, the label of a diagram.
 * It holds the current model and routes, hands its services to the blocks through one context
 * record, and has a handler for each feature. What happens after a render is told in
 * `EditorHandlerCoordinator`.
 */
export class MathEditor extends Component<MathEditorProps, MathEditorState> {
  override state: MathEditorState;
  /** The newest state asked for; React may still be on its way there. */
  private editState: MathEditorState;

  readonly docZoomContainer = new DocZoomContainer();
  readonly coordinator = new EditorHandlerCoordinator(this);
  readonly rootBatchUpdater = new BatchUpdater<RenderedChange>(this.coordinator);
  readonly focusHandler = new FocusHandler(this);
  readonly mouseInputHandler = new MouseInputHandler(this);
  readonly layoutWatcher = new LayoutWatcher(this);
  readonly handlerRenderSelect = new HandlerRenderSelect(this);
  readonly handlers: EditorHandlers;
  private readonly fixedContextHandler: EditorContextHandler;
  private appliedSettings: MathEditorProps["settings"];
  private contextValue: EditorContextValue | undefined;
  private rootEditStyle: CSSProperties | undefined;

  /** The host hands a reported model back as its new prop; that is no new document. */
  lastReportedModel: EditorModel | undefined;
  readonly diagrams = new Set<unknown>();
  /** A new key makes React build the whole page anew. */
  mathTypeKey = 0;
  private isForPaper = false;
  unMounted = false;
  private selectedDiagram: SelectedDiagram | undefined;
  private readonly rootElement = createRef<HTMLElement>();

  constructor(props: MathEditorProps) {
    super(props);
    this.state = {
      mainModel: props.model ?? this.getEmptyModel(),
      mainSelected: props.selected,
      docEnabled: !props.disabledOnInit,
      contextMenuShowInfo: null,
      changeInfo: {},
    };
    this.editState = this.state;
    this.fixedContextHandler = new EditorContextHandler(
      this.rootBatchUpdater,
      props.docPersistableDataProvider,
    );
    this.handlers = {
      ...createEditorHandlers(this),
      delayRenderHandler: new DelayRenderHandler(this),
    };
    this.fixedContextHandler.setMtFuncs(buildMathTypeFuncs(this));
    if (!props.readOnly && !this.state.mainSelected) {
      this.state = { ...this.state, mainSelected: this.getInitSelect() };
      this.editState = this.state;
    }
    if (props.readOnly) this.deactivateOnReadonly();
    this.applySettings(props);
  }

  // Mounting and props

  override componentDidMount(): void {
    this.unMounted = false;
    this.docZoomContainer.zoomRatio = this.getZoomPercentage() / 100;
    this.docZoomContainer.mtElement = this.rootElement.current;
    // At once: what is typed from now on belongs to this editor.
    if (!this.isReadOnly()) {
      this.focusHandler.handleOnTargetMounted();
      this.layoutWatcher.start();
    }
    this.rootBatchUpdater.processMount();
    if (this.props.casEnable) this.handlers.casHandler?.loadPersistedCasDialogState();
  }

  override shouldComponentUpdate(next: MathEditorProps, nextState: MathEditorState): boolean {
    const { changeInfo } = this.state;
    if (nextState !== this.state && !areEqualShallow({ ...nextState, changeInfo }, this.state))
      return true;
    if (redrawProps.some((name) => next[name] !== this.props[name])) return true;
    return next.settings !== this.props.settings && !this.rootBatchUpdater.isBusy();
  }

  override componentDidUpdate(
    previousProps: MathEditorProps,
    previousState: MathEditorState,
  ): void {
    this.docZoomContainer.mtElement = this.rootElement.current;
    // Before the props are read: a model among them is a change of its own.
    const change = this.coordinator.takeChange(previousProps, previousState);
    change.info.keepText?.();
    this.receiveProps(previousProps);
    // Also after undo, and for a document that another person has changed.
    if (previousState.mainModel.pageSettings !== this.state.mainModel.pageSettings) {
      this.props.onPageSettingChange?.(this.getPageSettings());
    }
    this.rootBatchUpdater.processChange(change);
  }

  private receiveProps(previous: MathEditorProps): void {
    const { props } = this;
    if (props.docZoomPercentage !== previous.docZoomPercentage) {
      this.docZoomContainer.zoomRatio = this.getZoomPercentage() / 100;
      for (const follow of this.docZoomContainer.followers) follow();
      // Its handles keep their size on the screen.
      this.selectedDiagram?.refreshSelectedOnZoomChange?.();
    }
    if (props.model && props.model !== previous.model && props.model !== this.lastReportedModel) {
      this.setModel(props.model, props.selected);
    }
    // Those that came while the editor was busy have caused no update of their own.
    if (props.settings !== this.appliedSettings) this.applySettings(props);
  }

  private applySettings(props: MathEditorProps): void {
    const { handlers } = this;
    const { settings = {} } = props;
    this.appliedSettings = props.settings;
    handlers.editorContainerController?.changeSettings(settings);
    handlers.keyboardInputHandler?.changeSettings(settings);
    handlers.shortcutManagerHandler?.updateSingleShortcutService(settings);
    handlers.lineTableSettingsHandler?.updateSettings(settings);
  }

  override componentWillUnmount(): void {
    this.unMounted = true;
    this.layoutWatcher.stop();
    for (const feature of listFeatures(this.handlers)) feature.cleanUp();
  }

  private deactivateOnReadonly(): void {
    this.handlerRenderSelect.deactivateHandler();
    for (const feature of listFeatures(this.handlers)) {
      if (!feature.isForReaders) feature.deactivateHandler();
    }
  }

  // State

  getEditState = (): Readonly<MathEditorState> => this.editState;

  applyState = (change: Partial<MathEditorState>, info?: ChangeInfo): void => {
    const { changeInfo, mainModel } = this.editState;
    const { pageSettings } = mainModel;
    // Of several changes in one render the last that says something decides.
    const waiting = changeInfo === this.state.changeInfo ? undefined : changeInfo;
    const state = {
      ...change,
      ...(this.dropsConfirmation(change) && { confirmDeleted: null }),
      changeInfo: { ...waiting, ...info },
    };
    this.editState = { ...this.editState, ...state };
    if (changesEveryLine(pageSettings, this.editState.mainModel.pageSettings)) this.renewPageKey();
    if (!this.unMounted) this.setState(state as MathEditorState);
  };

  /** A removal that waits for its second key belongs to the place where it was asked for. */
  private dropsConfirmation(change: Partial<MathEditorState>): boolean {
    const { confirmDeleted, mainModel, mainSelected } = this.editState;
    if (!confirmDeleted || "confirmDeleted" in change) return false;
    const next = { mainModel, mainSelected, ...change };
    return next.mainModel !== mainModel || next.mainSelected !== mainSelected;
  }

  getModel = (): EditorModel => this.editState.mainModel;

  /** Sets the model and further parts of the state in one update. */
  setMainModel(model: EditorModel, extra?: Partial<MathEditorState>, info?: ChangeInfo): void {
    this.handlers.delayRenderHandler?.setCacheIfChanged(model);
    this.applyState({ ...extra, mainModel: model }, info);
  }

  /** The way into the document for every edit; false when this editor does not take the model. */
  change = ({ model, selected, extendedSelected, force, ...info }: Change): boolean => {
    if (this.isSelectOnly() && !force) return false;
    if (this.isOneLineOnly() && model.lines.length > 1) return false;
    if (this.props.oneMode === "diagram" && !keepsOnlyBlock(model, this.getModel())) return false;
    if (nestsTooDeep(model, this.getModel())) {
      this.showMessage(`More than ${mostLevels} levels can't stand in one another.`, "info");
      return false;
    }
    const { mainSelected, extendedMainSelected } = this.editState;
    const routes = selected ? [selected, extendedSelected] : [mainSelected, extendedMainSelected];
    const isKept = info.undo === "restored" || this.isOneLineOnly();
    const lawful = isKept ? { model, routes } : makeLawful(model, this.getModel(), routes);
    const isSplit = lawful.model.lines.length !== model.lines.length;
    const isOneLineChanged = info.isOneLineChanged && !isSplit;
    // An edit that says nothing of undo is a step, also in one render with one that is none.
    const { undo } = info;
    this.setMainModel(
      lawful.model,
      {
        contextMenuShowInfo: null,
        confirmDeleted: null,
        mainSelected: lawful.routes[0],
        extendedMainSelected: lawful.routes[1],
      },
      { ...info, isOneLineChanged, undo },
    );
    return true;
  };

  canAddDocumentNote = (): boolean =>
    this.handlers.documentNotesHandler !== undefined && !this.isNotEditable();

  /** Changes notes as one undo step, and leaves scroll position and focus where they are. */
  commitAnnotationModel = (model: EditorModel): void => {
    if (!this.canAddDocumentNote()) return;
    this.change({ model, undo: "own-step", preventScroll: true, focusAcquired: true });
  };

  /** Loads a document: it is not reported back, and undo cannot go behind it. */
  setModel = (model: EditorModel, selected: CursorRoute = this.getInitSelect(model)): void => {
    if (!this.editState.docEnabled) return;
    if (!this.props.readOnly) {
      this.handlers.editorContainerController?.resetHistoryToCurrent({
        mainModel: model,
        mainSelected: selected,
      });
    }
    const selection = { mainSelected: selected, extendedMainSelected: undefined };
    this.setMainModel(model, selection, { from: "host", undo: "none" });
  };

  /** Takes what another person changed, without moving caret, scroll position or focus. */
  colIncrementUpdate(update: ExternalUpdate): void {
    if (this.unMounted) return;
    if (this.rootBatchUpdater.isBusy()) throw new DocumentBusyError();
    const { mainModel, mainSelected, extendedMainSelected } = this.editState;
    const base = update.model ?? mainModel;
    const model = immutableUpdate.merge(base, {
      pageSettings: update.pageSettings ?? base.pageSettings,
      theoremInfo: update.theoremInfo ?? base.theoremInfo,
    });
    let selection: Pick<HistoryEntry, "mainSelected" | "extendedMainSelected"> | undefined;
    if (update.selection) {
      const main = routeCorrector.correctIfChange(model, update.selection.selected, mainSelected);
      let extended = routeCorrector.correctIfChange(
        model,
        update.selection.extendedSelected,
        extendedMainSelected,
      );
      if (routeCorrector.isTheSameLineAndChar(main, extended)) extended = undefined;
      const isUnchanged =
        routeCorrector.isTheSameLineAndChar(main, mainSelected) &&
        routeCorrector.isTheSameLineAndChar(extended, extendedMainSelected);
      if (!isUnchanged) selection = { mainSelected: main, extendedMainSelected: extended };
    }
    if (model !== mainModel || selection) {
      const keepText = this.handlers.editorScrollHandler?.keepText();
      const info = { from: "other person", focusAcquired: true, preventScroll: true } as const;
      // At once: a block that changes itself, as a picture does once it has loaded, builds on the
      // document that was drawn last, and would take this update back.
      batchedUpdates.in(() => this.setMainModel(model, selection, { ...info, keepText }));
    }
    if (update.remoteCursors) {
      const { otherParties, cursors } = update.remoteCursors;
      this.handlers.remoteCursorHandler?.setRemoteCursors(otherParties, cursors);
    }
  }

  /** An input method shows its text in the line that an update would draw anew. */
  isColBusy = (): boolean =>
    this.rootBatchUpdater.isBusy() ||
    Boolean(this.handlers.editorContainerController?.isInInputComposition());
  isHidden = (): boolean => Boolean(this.props.hidden);

  /** A disabled document takes neither input nor another model. */
  enableDoc = (docEnabled: boolean): void => this.applyState({ docEnabled });
  isDocEnabled = (): boolean => this.editState.docEnabled;

  getEmptyModel(oneMode: OneMode = this.props.oneMode): EditorModel {
    const content = emptyContent(oneMode);
    return content
      ? modelFactory.createEditorWithSingleLineBlocks([content])
      : modelFactory.createEmptyEditor();
  }

  /** Where the caret stands in a document that was just loaded. */
  getInitSelect = (model: EditorModel = this.editState.mainModel): CursorRoute => {
    const start = { lineIndex: 0, charIndex: 0 };
    const first = model.lines[0]?.blocks[0];
    const key = { "math-mode": "mathValue", "code-section": "rawCode", diagram: "" }[
      this.props.oneMode ?? "diagram"
    ];
    const isEntered = key && first?.type === "composite" && first.elements[key];
    return isEntered ? { ...start, key, selected: start } : start;
  };

  // The snapshot of the current state

  /** Describes the state as it is now, also while an earlier change still waits for its caret. */
  getContainerModel = (): ContainerModel => {
    const known = this.coordinator.containerModel;
    const { mainModel, mainSelected, extendedMainSelected } = this.editState;
    const isCurrent =
      known?.model === mainModel &&
      known.cursorSelected === mainSelected &&
      known.extendedCursorSelected === extendedMainSelected;
    return isCurrent ? known : this.coordinator.newContainerModel();
  };

  // Results and selection

  handleResult = (
    result: HandledResults,
    event?: Pick<Event, "preventDefault" | "stopPropagation">,
    info?: ChangeInfo,
  ): Promise<void> | undefined =>
    this.isDocEnabled()
      ? this.handlers.keyHandledResultDispatcher?.handleResult(result, event, info)
      : undefined;

  insertBySymbolInfo = (info: SymbolInfo): void =>
    this.handlers.symbolInsertionHandler?.insertBySymbolInfo(info);

  insertText = (text: string): void => {
    const { editorContainerController: controller } = this.handlers;
    this.handleResult(controller?.insertText(text, this.getContainerModel()));
  };

  setStyle = <K extends keyof BlockStyle>(
    name: K,
    value: BlockStyle[K],
    info?: ChangeInfo,
  ): void => {
    const { editorContainerController: controller } = this.handlers;
    const result = controller?.setStyle(this.getContainerModel(), name, value);
    this.handleResult(result, undefined, info);
  };

  /** A block changed its own data, outside the keyboard's road. */
  onDataChanged = (model: EditorModel, info?: ChangeInfo): void => {
    this.change({ undo: "by-block", ...info, model });
  };

  /** A block or a click asks for the caret. */
  onSelectedChanged = (
    route: CursorRoute,
    { gatheredSelectedArr, isExtendingSelection, ...info }: SelectionInfo = {},
  ): void => {
    const { selectionHandler } = this.handlers;
    if (gatheredSelectedArr) gatheredSelectedArr.push(route);
    else if (isExtendingSelection) this.extendSelection(route, info);
    else this.setSelected(selectionHandler?.handleListItemSelected(route) ?? route, info);
  };

  /** Puts the caret, or the moving end of the selection, where the pointer is. */
  handleSelectFromPosition = (
    element: HTMLElement,
    event: MouseEvent | TouchEvent,
    extend: boolean,
    info?: SelectionInfo,
  ): void => {
    const otherEnd = extend ? this.handlers.selectionHandler?.findOtherEnd() : undefined;
    const pressed = editAreaDom.findPressedText(element, otherEnd);
    const pointer = pointerEvents.getLeftTopFromEvent(event);
    const point = zoomRectGeometry.getFromAbsLt(pointer, this.docZoomContainer);
    const place = otherEnd ? leaveFormulas(pressed, otherEnd, point) : pressed;
    const area = editAreaDom.closestEditor(place) ?? this.getEditorHtmlElement();
    const view = (area as ViewElement<PointSelectable> | null)?.componentInstance;
    view?.selectCursorFromPosition(place, point, { ...info, isExtendingSelection: extend });
  };

  handleDelete = (): void => {
    const { editorContainerController: controller } = this.handlers;
    this.handleResult(controller?.handleDelete(this.getContainerModel()));
  };

  handleUndo = (): void => {
    const { editorContainerController: controller } = this.handlers;
    this.handleResult(controller?.handleUndo(this.getContainerModel()));
  };

  setSelected = (route: CursorRoute, info?: ChangeInfo): void =>
    this.handlers.selectionHandler?.setSelected(route, info);
  setSelection = (extended: CursorRoute | undefined, main: CursorRoute, info?: ChangeInfo): void =>
    this.handlers.selectionHandler?.setSelection(extended, main, info);
  extendSelection = (route: CursorRoute, info?: ChangeInfo): void =>
    this.handlers.selectionHandler?.extendSelection(route, info);
  clearSelection = (): void => this.handlers.selectionHandler?.clearExtendedSelected();
  getSafeSelected = (): CursorRoute | undefined => this.editState.mainSelected;
  getSafeExtendedSelected = (): CursorRoute | undefined => this.editState.extendedMainSelected;

  // What kind of editor this is

  isReadOnly = () => Boolean(this.props.readOnly);
  isSelectOnly = () => Boolean(this.props.selectOnly);
  isNotEditable = () => this.isReadOnly() || this.isSelectOnly();
  isRestrictedView = () => Boolean(this.props.restrictedView);
  isPlainTextOnly = () => Boolean(this.props.plainTextOnly);
  isOneLineOnly = () => !(this.props.multiline ?? this.props.oneMode === undefined);
  isMathOnly = (oneMode: OneMode = this.props.oneMode) => oneMode === "math-mode";
  isCodeSectionOnly = (oneMode: OneMode = this.props.oneMode) => oneMode === "code-section";
  getOneMode = () => this.props.oneMode;
  /** For blocks that show an editor of their own. */
  getEditorClass = () => this.constructor as ComponentClass<MathEditorProps>;
  inColMode = () => Boolean(this.props.inColMode);
  deplayRenderEnabled = () =>
    Boolean(this.props.deplayRenderEnabled) &&
    !this.getPageSettings().disableDelayRendering &&
    !appEnvironment.disableLazyRendering() &&
    Boolean(this.handlers.delayRenderHandler?.isUsable());

  // Elements and geometry

  getRootElementRef = () => this.rootElement;
  getMathTypeHtmlElement = () => this.rootElement.current;
  getEditorHtmlElement = (): HTMLElement | null =>
    this.rootElement.current?.querySelector<HTMLElement>(
      ":scope > math-edit-container > editarea",
    ) ?? null;
  getHiddenInput = () => this.focusHandler.getHiddenInput();
  getDocZoomContainer = () => this.docZoomContainer;
  getScrollSelector = () => this.handlers.editorScrollHandler?.getScrollSelector() ?? "html, body";
  setScrollElement = (element: HTMLElement | null) =>
    this.handlers.editorScrollHandler?.setScrollElement(element);
  getSelectedDiagramInstance = () => this.selectedDiagram;
  registerSelectDiagramInstance = (selected: boolean, diagram: SelectedDiagram): void => {
    if (selected) this.selectedDiagram = diagram;
    else if (this.selectedDiagram === diagram) this.selectedDiagram = undefined;
  };

  /** False for events of another editor that stands inside this one, in a dialog for example. */
  ownsEventTarget(target: EventTarget | null): boolean {
    return target instanceof Element && target.closest("math-type") === this.rootElement.current;
  }

  hidenInputFocus = (isIos: boolean): void => {
    if (this.isReadOnly()) return;
    if (isIos) this.focusHandler.focusAfterModelChange(true);
    else this.focusHandler.focusInputElement();
  };

  requestFocusWithoutScroll = () => this.focusHandler.focusInputElement();
  temporaryHideCursor = () => this.handlers.editorCursorHandler?.temporaryHideCursor();

  /** Drops what an input method has composed so far. */
  forceStopCompositionOrReserve = (): void => {
    const { editorContainerController: controller, keyboardInputHandler: keyboard } = this.handlers;
    const isComposing = controller?.isInInputComposition();
    if (isComposing) {
      keyboard?.hideCompositionIndicator();
      controller?.cleanInputComposition();
      if (appEnvironment.isIos()) keyboard?.temporaryPreventInputUntilCompositionEnd();
    }
    const hasReserve = appEnvironment.isIos() && keyboard?.hasAnyReserveInput();
    if (hasReserve) keyboard?.cleanReserveAndInput();
    if (isComposing || hasReserve) this.focusHandler.forceRefreshFocus();
  };

  // Settings

  getPageSettings = () => mergePageSettings(this.editState.mainModel.pageSettings);
  getMathTypeSettings = () => this.props.settings ?? {};
  getFixedContextHandler = () => this.fixedContextHandler;
  /** A footnote refers to the parts of its document. */
  getDocumentEditor = (): MathEditor => this.props.noteOf ?? this;
  /** Whose parts its text can refer to: for a footnote its document counts. */
  getDocuments = (): readonly EditorModel[] =>
    this.props.noteOf ? [this.props.noteOf.getModel(), this.getModel()] : [this.getModel()];
  /** A document without a page width is as wide as its host says, or 700 pixels. */
  getDocumentWidthPixel = (): number => {
    const { presetSize, sizeUnit, width } = this.getPageSettings().pageSize;
    if (!width && !presetSize) return this.props.deprecatedPageWidth ?? 700;
    return pageSizePresets.widthFromKey(presetSize, width ?? 0, sizeUnit, "px");
  };
  private getZoomPercentage = () => this.props.docZoomPercentage || 100;

  getTheoremInfo = () => this.editState.mainModel.theoremInfo;

  setPageSettings = (pageSettings: PageSettings, info?: ChangeInfo): void =>
    this.setMainModel({ ...this.getModel(), pageSettings }, undefined, info);

  // Dialogs and messages

  requestRender = (handler: DialogHandler) => {
    // From a footnote, it is the page of its document.
    if (handler.readsPage) drawWholePage(this.getDocumentEditor().getMathTypeHtmlElement());
    this.handlerRenderSelect.requestRender(handler);
  };
  closeRender = (handler: DialogHandler) => this.handlerRenderSelect.closeRender(handler);
  requestMsgBox = (show: boolean, text?: string, type?: MessageType, option?: number | true) =>
    this.props.onRequestMsgBox?.(show, text, type, option);
  showMessage = (text: string, type: MessageType, option?: number | true) =>
    this.handlers.messageBoxHandler?.showMessage(text, type, option);

  // Rendering

  /** Builds the whole page anew and measures it; the fields that take the typing stay. */
  requestRecreateWholePage = (): void => {
    this.renewPageKey();
    this.forceUpdate();
  };

  /** Paper is white: a dark document is drawn in light colours while it is copied for print. */
  drawForPaper = (isForPaper: boolean): void => {
    if (!isForPaper && !this.isForPaper) return;
    if (isForPaper && !this.fixedContextHandler.isDarkMode()) return;
    this.isForPaper = isForPaper;
    batchedUpdates.in(this.requestRecreateWholePage);
  };

  private renewPageKey(): void {
    this.mathTypeKey += 1;
    this.handlers.delayRenderHandler?.registerWholePageRecreated();
  }

  /** The document's own type, from which every block takes its size. */
  getRootEditStyle(): CSSProperties {
    const { fontName, fontSize } = this.getPageSettings();
    const style = {
      fontFamily: mathFontTables.textFontFamilyFromKey(fontName),
      fontSize,
      ...this.props.rootEditorStyle,
    };
    // The same record as long as nothing in it changed, or the whole page would redraw.
    if (!this.rootEditStyle || !areEqualShallow(this.rootEditStyle, style))
      this.rootEditStyle = style;
    return this.rootEditStyle;
  }

  getMathTypeStyle(): CSSProperties {
    const { deprecatedPageWidth, style } = this.props;
    const { margin } = this.getPageSettings().pageSize;
    const padding = pageSizePresets.getMaringOrDefaultInPixel(margin, "clamp");
    const page: CSSProperties =
      deprecatedPageWidth === undefined
        ? { ...style }
        : {
            paddingLeft: padding.left,
            paddingTop: padding.top,
            paddingRight: padding.right,
            paddingBottom: padding.bottom,
            width: pageSizePresets.calculatePageWidthCoutingPadding(
              this.getDocumentWidthPixel(),
              margin,
              "clamp",
            ),
            ...style,
          };
    const zoomRatio = this.getZoomPercentage() / 100;
    return zoomRatio === 1 ? page : { ...page, zoom: zoomRatio };
  }

  private getContextValue(): EditorContextValue {
    const settings = this.getPageSettings();
    const isDark = this.props.darkMode ?? settings.isDarkMode;
    this.fixedContextHandler.darkMode = isDark && !this.isForPaper;
    this.fixedContextHandler.codeSectionFontSize = settings.codeSectionFontSize;
    const value = {
      fixedContextHandler: this.fixedContextHandler,
      mathFontSizeBase: this.props.mathFontSizeBase ?? settings.mathFontSize,
      fontSizeBase: settings.fontSize,
      baseMathModeFontFamily: settings.mathFontName,
    };
    // The same record as long as nothing in it changed, or every block would redraw.
    if (!this.contextValue || !areEqualShallow(this.contextValue, value)) this.contextValue = value;
    return this.contextValue;
  }

  override render(): ReactNode {
    return (
      <EditorContext value={this.getContextValue()}>
        <EditorSurface editor={this} props={this.props} state={this.state} />
      </EditorContext>
    );
  }
}

/** An edit area, of whatever kind, under the pointer. */
interface PointSelectable {
  selectCursorFromPosition(target: HTMLElement, point: ZoomPos, info?: SelectionInfo): void;
}

/** A selected diagram as the editor's keys and menus know it. */
export interface SelectedDiagram {
  refreshSelectedOnZoomChange?(): void;
  showHotkey?(): void;
  hideHotkey?(): void;
  selectHotKey?(keyCode: number): "handled" | undefined;
  /** Whether the caret went into the selected shape. */
  writeInside?(): boolean;
  allowRequestAction?(kind: "rotate-flip" | "arrange"): boolean;
  rotateAroundPointReady?(): boolean;
  /** Carries out an entry of the context menu, such as ("align", "top"). */
  handleMenuRequest?(group: DiagramMenuGroup, value: string): void;
  uploadImages?(files: readonly File[], at?: { readonly left: number; readonly top: number }): void;
}

export type DiagramMenuGroup = "group" | "align" | "combine" | "rotate" | "arrange";

const redrawProps = [
  "model",
  "oneMode",
  "selectOnly",
  "itemsBarHide",
  "firstLinePrefix",
  "inColMode",
  "docZoomPercentage",
  "deprecatedPageWidth",
  "darkMode",
  "style",
  "className",
] as const;

function areEqualShallow<T extends object>(a: T, b: T): boolean {
  const keys = new Set([...Object.keys(a), ...Object.keys(b)]) as Set<keyof T>;
  return [...keys].every((key) => a[key] === b[key]);
}

/** Settings that lines and blocks read while they draw, without being told of a change. */
const settingsOfEveryLine = [
  "fontName",
  "fontSize",
  "mathFontName",
  "mathFontSize",
  "subMathFontName",
  "codeSectionFontSize",
  "textLineHeight",
  "mathLineHeight",
  "paragraph",
  "bracketSettings",
  "compatibility",
  "isDarkMode",
  "disableDelayRendering",
  "disableDelayInDiagram",
] as const;

function changesEveryLine(previous?: PageSettings, next?: PageSettings): boolean {
  if (previous === next) return false;
  const [before, now] = [previous, next].map(mergePageSettings);
  return settingsOfEveryLine.some((name) => before?.[name] !== now?.[name]);
}

/** A diagram on its own can't be removed or replaced, and nothing stands beside it. */
function keepsOnlyBlock({ lines }: EditorModel, before: EditorModel): boolean {
  const [block, ...others] = lines.flatMap(({ blocks }) => blocks);
  return lines.length === 1 && !others.length && block?.id === before.lines[0]?.blocks[0]?.id;
}

function emptyContent(oneMode: OneMode): Block | undefined {
  if (oneMode === "math-mode") return emptyComposite("\\inline-math", "mathValue");
  if (oneMode === "code-section") return emptyComposite("\\code-section", "rawCode");
  return undefined;
}

function emptyComposite(command: string, key: string): Block {
  return {
    ...modelFactory.createComposite(command),
    elements: { [key]: modelFactory.createEmptyEditor() },
  };
}
