/*
 * Shows one open document as an editor in a scrolling page, with a toolbar, an items bar, an info
 * bar, a find bar, messages and dialogs around it. The editor holds the live model: this component
 * supplies the starting one and later asks for the newest through the editor's ref. Edits come
 * back through a callback that tells the info bar and then the parent, without setting state here.
 * The contents of the toolbar and items bar travel from the editor into slots that redraw on their
 * own. Outside callers use the public methods, many of which pass straight on to the editor's
 * handlers.
 */
import { Component, createRef, type ReactNode } from "react";
import type { ColEvent } from "../../collaboration/sessionTypes.ts";
import { readCustomLanguages } from "../../conversion/codeLanguages.ts";
import type { DocPersistableDataProvider } from "../../editor-view/editor/EditorContextHandler.ts";
import type { ModelChangeReason } from "../../editor-view/editor/editorProps.ts";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { drawWholePage } from "../../editor-view/lazy/drawWholePage.ts";
import type { MessageType, UserSettingsChange } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { logService } from "../../model/environment/logService.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { CustomLanguageProvider } from "../../model/records/codeLanguageRecords.ts";
import { exerciseModel } from "../../model/records/exerciseModel.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { GeneralSettings, LoadedDocument } from "../../model/records/storeTypes.ts";
import type { EditorModel, SpellCheckLanguage } from "../../model/records/types.ts";
import { pageSizePresets } from "../../model/styles/pageSizePresets.ts";
import { SaveAsHtmlDialog } from "../../print/html/SaveAsHtmlDialog.tsx";
import { PrintSettingsDialog } from "../../print/PrintSettingsDialog.tsx";
import { WorksheetPrintDialog } from "../../print/WorksheetPrintDialog.tsx";
import { httpClient } from "../../services/httpClient.ts";
import { localAppSettings } from "../../services/localAppSettings.ts";
import { MathTemplateProvider } from "../../services/MathTemplateProvider.ts";
import { appStore } from "../../workspace/appStore.ts";
import { documentAccess } from "../../workspace/documentAccess.ts";
import { userSettingsChanges } from "../../workspace/userSettingsChanges.ts";
import { userSettingsService } from "../../workspace/userSettingsService.ts";
import "../elements.ts";
import { DocumentInfoBar } from "./DocumentInfoBar.tsx";
import { createDocumentInfo } from "./documentInfo.tsx";
import { DocItemsBarContainer, DocToolbarContainer } from "./editorBarSlots.tsx";
import { FindReplaceBar } from "./FindReplaceBar.tsx";
import { findMissingFontFamilies } from "./findMissingFontFamilies.ts";
import { MessageBox } from "./MessageBox.tsx";
import "./MathTypeDoc.css";
import { MsgBoxHandler, type MsgBoxInfo } from "./MsgBoxHandler.ts";
import { PageWidthResizeBar } from "./PageWidthResizeBar.tsx";

export interface MathTypeDocProps {
  /**
   * Its data is read once, when the component is built, while its settings and name are read again
   * later. Showing another document therefore takes a new instance, for example through a React
   * key; changing this prop alone leaves the old model in the editor.
   */
  readonly activeLoadedDocumentData: LoadedDocument;
  readonly hidden: boolean;
  /** Only the document shows. */
  readonly fullScreen: boolean;
  readonly onFullScreenToggle: () => void;
  readonly userGeneralSettings?: GeneralSettings | undefined;
  readonly mathTemplates?: string | undefined;
  /** Gets the text of the user's templates after each change. */
  readonly onTemplatesChanged: (text: string) => void;
  readonly itemsBarHide: boolean;
  readonly onItemsBarHide?: (hidden: boolean) => void;
  readonly requestSave: () => void;
  readonly onRequestDicManager: () => void;
  readonly onModelChanged: (
    model: EditorModel,
    isOneLineChanged: boolean | undefined,
    reason: ModelChangeReason,
  ) => void;

  /** Several people write the document; it can't be edited until their session says so. */
  readonly inColMode?: boolean | undefined;
  readonly onColEvent?: ((event: ColEvent) => void) | undefined;
  readonly requestColInfoCompClss?: (() => unknown) | undefined;
}

interface MathTypeDocState {
  /** Percent. */
  readonly docZoomPercentage: number;
  /**
   * Holds the wish to show the bar. Render also needs the editor's find handler, and leaves the
   * bar out while there is none.
   */
  readonly findBar?: { readonly showReplace: boolean } | undefined;
  readonly msgBoxInfo?: MsgBoxInfo | undefined;
  readonly openDialog?: "print" | "save-as-html" | "worksheet" | undefined;
  /** The exercise from which a worksheet was asked for. */
  readonly printedExercise?: string | undefined;
}

/**
 * Pixels, the last resort when neither the page settings nor the document's own settings give a
 * usable width.
 */
const defaultWidth = 700;
/**
 * A change of one of these props redraws the page. Callbacks aren't among them, so a parent that
 * passes fresh functions on every render doesn't redraw the document for that. A callback looked
 * up in this.props when it is called is still the newest, but one handed directly to a child stays
 * the old one until the next redraw. A new prop that affects what is drawn has to be added here.
 */
const redrawProps = [
  "activeLoadedDocumentData",
  "fullScreen",
  "userGeneralSettings",
  "mathTemplates",
  "itemsBarHide",
  "hidden",
  "inColMode",
] as const;

/**
 * The page of one open document, with the bars around it. It hands its model to the editor once:
 * from then on the editor's is the newest.
 */
export class MathTypeDoc extends Component<MathTypeDocProps, MathTypeDocState> {
  /** A document begins with the zoom that was chosen last. */
  override state: MathTypeDocState = { docZoomPercentage: localAppSettings.getZoom() };
  /**
   * The model as it was at the start; it is never replaced. It serves until the editor is mounted,
   * and each redraw hands the editor this same record, so edits don't show up here. Use getModel
   * for the current content.
   */
  private readonly currentModel = this.props.activeLoadedDocumentData.data;
  private readonly editor = createRef<MathEditor>();
  private readonly scrollContainer = createRef<HTMLDivElement>();
  private readonly toolbar = createRef<DocToolbarContainer>();
  private readonly itemsBar = createRef<DocItemsBarContainer>();
  private readonly infoBar = createRef<DocumentInfoBar>();
  private readonly findBar = createRef<FindReplaceBar>();
  /**
   * Field initializers run right after super(props), so this.props is already set. The provider
   * keeps the callback of the first props.
   */
  private readonly mathTemplateProvider = new MathTemplateProvider(this.props.onTemplatesChanged);
  /** What earlier versions kept beside the document. Nothing writes there any more. */
  private readonly documentData: DocPersistableDataProvider = {
    create: <T,>(key: string, initial: T) => ({
      // A stored false, 0 or empty text counts as a value; null and undefined give way to the
      // initial one.
      get: () => (this.props.activeLoadedDocumentData.settings[key] as T | undefined) ?? initial,
      set: (value: T) => value,
    }),
  };
  private readonly documentInfo = createDocumentInfo(
    this.props.activeLoadedDocumentData.id,
    this.props.activeLoadedDocumentData.name,
  );
  /**
   * Returns the same component on each call. A component created afresh each time would be a new
   * type to React, which would then unmount and rebuild what it shows.
   */
  private readonly getDocumentInfo = () => this.documentInfo;
  /**
   * Set while a selection is put aside for printing; closeDialog calls it once and forgets it.
   */
  private bringBackCaret: (() => void) | undefined;
  /**
   * Tells work that is still waiting for an answer that the component is gone.
   */
  private disposed = false;
  private readonly msgBoxHandler = new MsgBoxHandler((msgBoxInfo) => this.setState({ msgBoxInfo }));

  constructor(props: MathTypeDocProps) {
    super(props);
    logService.logWithColor(`Document mounted: ${props.activeLoadedDocumentData.id}`, "violet");
    // Done before the first render, because that render already passes the provider to the editor.
    this.mathTemplateProvider.setTemplatesFromString(props.mathTemplates);
  }

  /**
   * React fills the refs of children before it calls this, so the editor and the container can be
   * used here. The container is part of both layouts, which is what the cast relies on. The info
   * bar is missing when embedded and on mobile devices, hence the optional call.
   */
  override componentDidMount() {
    const scroll = this.scrollContainer.current as HTMLElement;
    this.editor.current?.setScrollElement(scroll);
    scheduler.waitALitteWhile(() => this.verifyFontFamilies());
    this.infoBar.current?.setDocumentModel(this.getModel());
  }

  /**
   * Each setState makes a new state record, so it redraws even if the values are equal. A
   * forceUpdate goes past this check, and changed page settings depend on that, since they live in
   * the editor and in neither props nor state.
   */
  override shouldComponentUpdate(next: MathTypeDocProps, nextState: MathTypeDocState) {
    return nextState !== this.state || redrawProps.some((name) => next[name] !== this.props[name]);
  }

  override componentDidUpdate(previous: MathTypeDocProps, previousState: MathTypeDocState) {
    this.mathTemplateProvider.setTemplatesFromString(this.props.mathTemplates);
    // Going from 100 to 125 counts as a zoom. Choosing 100 again redraws too, but doesn't move the
    // focus.
    const isZoomed = previousState.docZoomPercentage !== this.state.docZoomPercentage;
    // Neither another tab nor a zoom keeps the user from writing on.
    if (isZoomed || (previous.hidden && !this.props.hidden)) this.focusEditor();
  }

  override componentWillUnmount() {
    // Both lines keep late work from setting state after the unmount: the flag stops the pending
    // font check from showing its message, and dispose stops the timer that would close a message.
    this.disposed = true;
    this.msgBoxHandler.dispose();
    const { id } = this.props.activeLoadedDocumentData;
    logService.logWithColor(`Document unmounted: ${id}`, "violet");
  }

  // What menus, keys and saving ask for

  /** The document with the newest edit. */
  getModel = (): EditorModel => this.editor.current?.getModel() ?? this.currentModel;

  getEditor = (): MathEditor | null => this.editor.current;
  enableDoc = (enabled: boolean): void => this.editor.current?.enableDoc(enabled);

  /**
   * The focus has to wait for setState's callback, because the bar and its ref don't exist until
   * the new state is drawn. Calling this while the bar is open switches showReplace and focuses it
   * again.
   */
  showFindAndReplace = (showReplace: boolean) => {
    this.setState({ findBar: { showReplace } }, () => this.findBar.current?.focus());
  };

  /** False when there was nothing to close. */
  closeFindAndReplace = (): boolean => {
    // The result lets a caller, such as a key handler, find out whether the call had an effect.
    if (!this.state.findBar) return false;
    this.setState({ findBar: undefined });
    return true;
  };

  /**
   * The whole page is drawn first, because the dialog receives the page's own element and not a
   * copy made from the model. The selection is then put aside until closeDialog brings it back.
   */
  showPrintSettings = () => {
    this.drawWholePage();
    // What is selected looks different, and would be printed so.
    this.bringBackCaret = this.editor.current?.handlers.selectionHandler?.setAside();
    this.setState({ openDialog: "print" });
  };

  showSaveAsHtml = () => {
    this.drawWholePage();
    this.setState({ openDialog: "save-as-html" });
  };

  /**
   * Draws the whole page and then returns the edit area, which is a different element from the one
   * that was drawn. The info bar uses it to get an area that is complete.
   */
  private drawWholePage(): HTMLElement | null | undefined {
    drawWholePage(this.editor.current?.getMathTypeHtmlElement());
    return this.editor.current?.getEditorHtmlElement();
  }

  /**
   * Shared by the three dialogs. Moving from the print settings to the worksheet doesn't pass
   * through here, so the selection stays aside until the worksheet closes. The exercise is cleared
   * as well, or the next worksheet opened from the print settings would start with it.
   */
  private readonly closeDialog = () => {
    this.bringBackCaret?.();
    this.bringBackCaret = undefined;
    this.setState({ openDialog: undefined, printedExercise: undefined });
  };

  showPageSetting = () => this.editor.current?.handlers.pageSettingsHandler?.showPageSetting();

  showShortcutManager = () =>
    this.editor.current?.handlers.shortcutManagerHandler?.showShortcutManager();

  /** Appends an exercise, with the caret in its question. */
  addExercise = () => {
    const editor = this.editor.current;
    // Needs a mounted editor and a document that may be written; otherwise nothing happens.
    if (!editor || !this.isWriteable()) return;
    const model = editor.getModel();
    const isLastEmpty = model.lines.at(-1)?.blocks.length === 0;
    const kept = isLastEmpty ? model.lines.slice(0, -1) : model.lines;
    const exercise = modelFactory.createLineFromBlock(exerciseModel.createExerciseModel());
    // The empty line at the end gives the user a place to write on after the exercise.
    const lines = [...kept, exercise, modelFactory.createEmptyLine()];
    const start = { lineIndex: 0, charIndex: 0 };
    // Model and selection go in together, since the selection points to a line that exists only in
    // the new model. Its lineIndex is kept.length, the place of the exercise; the inner position
    // is the start of the text under "question".
    editor.change({
      model: { ...model, lines },
      selected: { lineIndex: kept.length, charIndex: 0, key: "question", selected: start },
    });
    this.focusEditor();
  };

  focusEditor = () => this.editor.current?.requestFocusWithoutScroll();

  private getLatexIoHandler() {
    return this.editor.current?.handlers.latexIoHandler;
  }
  requestExportSelection = () => this.getLatexIoHandler()?.requestExportSelection();
  requestExportAll = () => this.getLatexIoHandler()?.requestExportAll();
  showImportFromLatex = () => this.getLatexIoHandler()?.showImportFromLatex();

  /**
   * Stores the zoom for documents opened later as well as setting it here. The focus returns to
   * the editor in componentDidUpdate.
   */
  private readonly setZoomPercentage = (docZoomPercentage: number) => {
    localAppSettings.setZoom(docZoomPercentage);
    this.setState({ docZoomPercentage });
  };

  private isWriteable(): boolean {
    return documentAccess.isDocumentWriteable(this.props.activeLoadedDocumentData);
  }

  // Layout

  /** Pixels. */
  private getCurrentDocWidth(): number {
    // A mounted editor knows the newest width. The first render comes before its ref is set, so
    // the width is then worked out from the starting model. A preset or a width other than 0 is
    // converted to pixels; with neither, the unset width applies.
    if (this.editor.current) return this.editor.current.getDocumentWidthPixel();
    const { presetSize, sizeUnit, width } = this.currentModel.pageSettings?.pageSize ?? {};
    return presetSize || width
      ? pageSizePresets.widthFromKey(presetSize, width ?? 0, sizeUnit, "px")
      : this.getUnsetDocWidth();
  }

  /** Of a document whose page settings name no width. */
  private getUnsetDocWidth(): number {
    // The stored value can be of any type, so it is checked: 640 is used as it is, while 0, a
    // negative number or the text "640" gives 700.
    const { width } = this.props.activeLoadedDocumentData.settings;
    return typeof width === "number" && width > 0 ? width : defaultWidth;
  }

  /**
   * Runs on every edit. The info bar is told through its ref, which spares the document a redraw,
   * and the remaining arguments go on to the parent unchanged.
   */
  private readonly handleModelChanged: MathTypeDocProps["onModelChanged"] = (model, ...how) => {
    this.infoBar.current?.setDocumentModel(model);
    this.props.onModelChanged(model, ...how);
  };

  private readonly setPageWidth = (width: number) => {
    const editor = this.editor.current;
    if (!editor) return;
    // The size comes from getPageSettings and the other settings from the model. The preset is
    // cleared because a dragged width no longer matches a named size: dragging to 820 stores the
    // width 820 with the unit "px" and no preset.
    const { pageSize } = editor.getPageSettings();
    editor.setPageSettings({
      ...editor.getModel().pageSettings,
      pageSize: { ...pageSize, presetSize: undefined, width, sizeUnit: "px" },
    });
  };

  private getSpellCheckLanguage(): SpellCheckLanguage {
    // Before the editor is mounted the starting model answers. A document that names no language
    // gets "none".
    const { pageSettings } = this.editor.current?.getModel() ?? this.currentModel;
    return pageSettings?.spellCheck?.language ?? "none";
  }

  // Messages

  /** Fonts that neither come with the program nor are installed: others stand in for them. */
  private async verifyFontFamilies() {
    const { activeLoadedDocumentData, userGeneralSettings } = this.props;
    // Checked before the search, so a user who turned the warning off causes no request either.
    if (userGeneralSettings?.complexObject.ignoreShowingUnknownFontsWarning) return;
    const missing = await findMissingFontFamilies(activeLoadedDocumentData.fontFamilies);
    // The component may have been unmounted during the wait. A failed lookup gives an empty list
    // and so ends here without a message. When the message does appear it has no closing time, and
    // stays until it is closed or replaced.
    if (missing.length === 0 || this.disposed) return;
    this.msgBoxHandler.show(
      <>
        These Font Families: <b>[{missing.join(", ")}]</b> may not exist on your machine, and
        document will fall back to use Arial font.
        <br />
        <br />
        <small>*This message can be disabled in User Settings</small>
      </>,
      "warning",
    );
  }

  /**
   * With show false the other arguments are ignored. The option becomes the closing time: true
   * means five seconds, 2000 means two, and without it the message stays.
   */
  private readonly requestMsgBox = (
    show: boolean,
    text?: string,
    type: MessageType = "info",
    option?: number | true,
  ) => {
    if (show) this.msgBoxHandler.show(text, type, option);
    else this.msgBoxHandler.close();
  };

  override render() {
    const { hidden, fullScreen, onFullScreenToggle } = this.props;
    const { docZoomPercentage, findBar, msgBoxInfo } = this.state;
    const isEmbedded = appEnvironment.isEmbedded();
    const isMobile = appEnvironment.isMobileOrTablet();
    // The resize bar adds the pointer's movement to this width pixel for pixel, which fits the
    // page at a zoom of 100 percent; at other zooms the bar is hidden.
    const width = this.getCurrentDocWidth();
    const page = (
      <div ref={this.scrollContainer} className="doc-scroll-container">
        <content-area>
          <editor-container>
            {this.renderEditor()}
            <PageWidthResizeBar
              show={this.isWriteable() && docZoomPercentage === 100}
              pageWidthPixel={width}
              onPageWidthChanged={this.setPageWidth}
            />
          </editor-container>
          {isMobile && <padding-element />}
        </content-area>
      </div>
    );
    // Embedded pages have no bars, messages or dialogs. The refs to the bars stay null there, so
    // calls to them must remain optional.
    if (isEmbedded) return page;
    // Undefined in the first render, when the editor's ref isn't set yet. Opening the find bar
    // sets state, and that redraw looks the handler up again.
    const finder = this.editor.current?.handlers.findReplaceHandler;
    return (
      <div className="math-type-doc">
        <DocToolbarContainer ref={this.toolbar} hidden={fullScreen} />
        {page}
        <DocItemsBarContainer ref={this.itemsBar} fullScreen={fullScreen} />
        {msgBoxInfo && <MessageBox {...msgBoxInfo} onClose={this.msgBoxHandler.close} />}
        {findBar && finder && (
          <FindReplaceBar
            ref={this.findBar}
            showReplace={findBar.showReplace}
            selectOnly={!this.isWriteable()}
            finder={finder}
            onClose={this.closeFindAndReplace}
          />
        )}
        {!isMobile && (
          <DocumentInfoBar
            ref={this.infoBar}
            spellCheckLanguage={this.getSpellCheckLanguage()}
            onRetryLoadingSpellCheck={() =>
              this.editor.current?.handlers.spellCheckHandler?.retryLoadingSpellCheck()
            }
            docZoom={docZoomPercentage}
            onDocZoomChange={this.setZoomPercentage}
            fullScreen={fullScreen}
            onFullScreenToggle={onFullScreenToggle}
            hidden={hidden}
            requestScrollContainer={() => this.scrollContainer.current}
            isReadonly={!this.isWriteable()}
            requestRootEditArea={() => this.drawWholePage()}
            requestOpenPageSettings={this.showPageSetting}
          />
        )}
        {this.renderDialog()}
      </div>
    );
  }

  private renderDialog(): ReactNode {
    const { openDialog } = this.state;
    const editor = this.editor.current;
    const element = editor?.getMathTypeHtmlElement();
    // The dialogs work on the mounted editor and its element, so without them a requested dialog
    // isn't drawn.
    if (!openDialog || !editor || !element) return null;
    if (openDialog === "save-as-html") {
      const { name } = this.props.activeLoadedDocumentData;
      return <SaveAsHtmlDialog editor={editor} documentName={name} onClose={this.closeDialog} />;
    }
    // Reached from the print settings without an exercise, or from the editor with the id of the
    // one to print.
    if (openDialog === "worksheet") {
      return (
        <WorksheetPrintDialog
          model={editor.getModel()}
          contextHandler={editor.getFixedContextHandler()}
          exerciseId={this.state.printedExercise}
          settings={this.props.userGeneralSettings}
          onClose={this.closeDialog}
        />
      );
    }
    // What remains is "print". Its dialog gets the live page element, which showPrintSettings has
    // prepared.
    return (
      <PrintSettingsDialog
        updater={editor.rootBatchUpdater}
        fixedContextHandler={editor.getFixedContextHandler()}
        mathTypeHtml={element}
        onWorksheet={() => this.setState({ openDialog: "worksheet" })}
        onClose={this.closeDialog}
      />
    );
  }

  private renderEditor(): ReactNode {
    // The inline callbacks below use the props of the latest redraw. With inColMode set, the
    // editor starts disabled until enableDoc is called. Undo and redo requests leave as events for
    // the parent and do nothing if it gave no onColEvent.
    const { props } = this;
    return (
      <MathEditor
        ref={this.editor}
        primary
        casEnable
        spellCheck
        footnoteEnabled
        mobileSelectionMark
        deplayRenderEnabled
        deprecatedPageWidth={this.getUnsetDocWidth()}
        docZoomPercentage={this.state.docZoomPercentage}
        readOnly={appEnvironment.isEmbedded()}
        selectOnly={!this.isWriteable()}
        hidden={props.hidden}
        itemsBarHide={props.itemsBarHide}
        onItemsBarHide={props.onItemsBarHide}
        settings={props.userGeneralSettings}
        model={this.currentModel}
        autoCompleteAsModal={appEnvironment.isMobileOrTablet()}
        mathTemplateProvider={this.mathTemplateProvider}
        docPersistableDataProvider={this.documentData}
        requestSave={props.requestSave}
        requestDocumentInfoCompClss={this.getDocumentInfo}
        onUserSettingsChange={saveUserSettings}
        requestLocalFonts={requestLocalFonts}
        onRequestPrintExercise={(printedExercise) =>
          this.setState({ openDialog: "worksheet", printedExercise })
        }
        customLanguageProvider={customLanguageProvider}
        requestRenderToolbar={(toolbar) => this.toolbar.current?.requestRender(toolbar)}
        requestRenderItemsBar={(itemsBar) => this.itemsBar.current?.requestRender(itemsBar)}
        onRequestMsgBox={this.requestMsgBox}
        onModelChanged={this.handleModelChanged}
        onRequestDicManager={props.onRequestDicManager}
        inColMode={props.inColMode}
        disabledOnInit={props.inColMode}
        onColEvent={(event) => props.onColEvent?.(event as ColEvent)}
        onUndoRequest={() => props.onColEvent?.({ type: "undo" })}
        onRedoRequest={() => props.onColEvent?.({ type: "redo" })}
        requestColInfoCompClss={props.requestColInfoCompClss}
        onSpellCheckLoadingEvent={(language, event) =>
          this.infoBar.current?.handleSpellCheckLoadingEvent(language, event)
        }
        onPageSettingChange={() => this.forceUpdate()}
        onIncrementalFindInfoChanged={(found) => this.findBar.current?.showFound(found)}
        getFindAndReplaceElement={() => this.findBar.current?.element.current ?? null}
      />
    );
  }
}

/**
 * The change is applied to the settings that the service passes in, not to the props of a
 * document, which may be older. The promise is that of the dispatch, so callers can wait for it.
 */
function saveUserSettings(change: UserSettingsChange): Promise<void> {
  return appStore.dispatch(
    userSettingsService.updateGeneralSettings((settings) => ({
      ...settings,
      complexObject: userSettingsChanges.apply(settings.complexObject, change),
    })),
  );
}

/** Reads the newest settings: another document's editor may have changed them. */
const customLanguageProvider: CustomLanguageProvider = {
  get: () => {
    const { generalSettings } = appStore.getState().user.settings;
    return readCustomLanguages(generalSettings?.complexObject.customLanguageSettings);
  },
  set: (languages) => saveUserSettings({ type: "custom-languages", languages }),
};

/**
 * Nothing is caught here: a failed request or an unreadable answer rejects the promise, and the
 * caller has to deal with it.
 */
async function requestLocalFonts(): Promise<readonly string[]> {
  const answer = await httpClient.httpGet("/api/local-fonts");
  return (await answer.json()).fonts;
}
