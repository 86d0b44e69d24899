/*
 * Shows one open document inside a guard for drawing failures, and keeps track of the work in it
 * that isn't saved. Changes come up from the editor to handleModelChanged, which records the last
 * edit, hands it to unsavedTexts and marks the tab unsaved in the store; savers and the quit check
 * then ask getDocumentInfo and hasEdits. The recorded edit is tied to requestRandomKey, so it no
 * longer counts once the document was loaded anew. Should the view fail, that edit stands in as
 * the model to save.
 */
import { Component, createRef } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import { stringifyForSave } from "../model/records/savedDocument.ts";
import type { DocumentInfo, GeneralSettings } from "../model/records/storeTypes.ts";
import type { EditorModel } from "../model/records/types.ts";
import { corruptedDocumentReporter } from "../services/corruptedDocumentReporter.ts";
import { DocumentSaver } from "../services/DocumentSaver.ts";
import { unsavedTexts } from "../services/unsavedTexts.ts";
import { ProgressBar } from "../ui/controls/ProgressBar.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import { appStore } from "../workspace/appStore.ts";
import { reloadDocument } from "../workspace/documentOpener.ts";
import { lastDocument } from "../workspace/lastDocument.ts";
import { requestSaveStatus } from "../workspace/stateChanges.ts";
import { keepCopy } from "../workspace/treeActions.ts";
import type { DocTab } from "../workspace/types.ts";
import { AppMessageRegion } from "./AppMessageRegion.tsx";
import { type AppInfoMessages, appInfoMessagesUtil } from "./appInfoMessages.ts";
import "./DocTabView.css";
import { UnsavedTextDialog } from "./dialogs/UnsavedTextDialog.tsx";
import { ColMathTypeDoc } from "./document-view/ColMathTypeDoc.tsx";
import { DocumentGuard } from "./document-view/DocumentGuard.tsx";
import type { MathTypeDoc } from "./document-view/MathTypeDoc.tsx";

interface DocTabViewProps {
  readonly tab: DocTab;
  /** Another tab is selected; this one stays mounted with its editor, or is closed and about to go. */
  readonly hidden: boolean | "leaving";
  readonly fullScreen: boolean;
  readonly onFullScreenToggle: () => void;
  readonly requestSave: () => void;
  readonly onRequestDicManager: () => void;
  readonly appInfoMessages: AppInfoMessages;
  readonly itemsBarHide: boolean;
  readonly onItemsBarHide?: (hidden: boolean) => void;
  readonly userGeneralSettings?: GeneralSettings | undefined;
  readonly mathTemplates?: string | undefined;
  readonly onTemplatesChanged: (text: string) => void;
}

/** One open tab: its document, what is wrong with it, and how it is saved. */
export class DocTabView extends Component<DocTabViewProps> {
  /**
   * Null until a view is mounted and again after it went, for instance when drawing failed.
   * Readers of the model need a fallback for that time.
   */
  private documentView: MathTypeDoc | null = null;
  private readonly host = createRef<ColMathTypeDoc>();
  private readonly saveHandler = new DocumentSaver();
  /** Nothing but measured sizes, which the next opening makes anew, waits for a save. */
  private onlySizesChanged = false;
  /** What the first drawing of a document changes in it is no edit. */
  private isSettling = false;
  /** The last edit that was drawn. It outlives the view, should the next one bring that down. */
  private written?: { readonly loadedKey: string; readonly model: EditorModel };

  getDocumentView = (): MathTypeDoc | undefined => this.documentView ?? undefined;

  /**
   * Means something only for a tab whose status isn't "saved": outside col mode an untouched
   * document gives true as well, since onlySizesChanged starts as false. getUnsavedNames checks
   * the status first.
   */
  hasEdits = (): boolean => {
    const host = this.host.current;
    return host?.isInColMode() ? host.hasUnsentChanges() : !this.onlySizesChanged;
  };

  /**
   * Gathers what a save needs at the moment of the call. The model is the live one of the view,
   * else the last drawn edit, else undefined, as for a document that never could be drawn. In col
   * mode externalSaveHandler is added, so that the save can go through the host.
   */
  getDocumentInfo(): DocumentInfo | undefined {
    const { loadedDoc } = this.props.tab;
    if (!loadedDoc) return undefined;
    const host = this.host.current;
    const { ltiContext, lastOpenParams } = loadedDoc;
    const ltiRequest = lastOpenParams?.ltiRequest;
    return {
      ...loadedDoc,
      model: this.documentView?.getModel() ?? this.getWrittenModel(),
      // What the service calls the document says where it is saved; the panel may call it otherwise.
      ltiRequest: ltiRequest && ltiContext ? { ...ltiRequest, type: ltiContext.type } : ltiRequest,
      saveHandler: this.saveHandler,
      externalSaveHandler: host?.isInColMode() ? { save: host.requestColModeSave } : undefined,
    };
  }

  /**
   * The recorded edit counts only for the loading it was made in. After a reload the keys differ
   * and the old edit is ignored, though the field still holds it. With neither an edit nor a
   * document both keys are undefined and equal, hence the second optional access.
   */
  private getWrittenModel(): EditorModel | undefined {
    const { written } = this;
    return written?.loadedKey === this.props.tab.loadedDoc?.requestRandomKey
      ? written?.model
      : undefined;
  }

  /**
   * Of the tab only three fields are compared, so a new saveStatus or isSaving alone draws
   * nothing; otherwise the first edit after each save would redraw the tab. Handlers still see the
   * new status, because React updates this.props even when this returns false. The remaining props
   * are compared by identity, so callbacks passed in should be stable.
   */
  override shouldComponentUpdate(next: DocTabViewProps) {
    const { tab, appInfoMessages, ...rest } = this.props;
    return (
      tab.loadedDoc !== next.tab.loadedDoc ||
      tab.docError !== next.tab.docError ||
      tab.isDocumentLoading !== next.tab.isDocumentLoading ||
      appInfoMessagesUtil.anyChange(appInfoMessages, next.appInfoMessages) ||
      Object.entries(rest).some(([name, value]) => next[name as keyof typeof rest] !== value)
    );
  }

  override componentDidMount() {
    this.rememberEditing();
    this.tellOfLoss();
  }

  /**
   * The parameters are the previous props. A tab that was hidden before, or that now holds another
   * document, may have come to the front; rememberEditing then checks the present props.
   */
  override componentDidUpdate({ hidden, tab }: DocTabViewProps) {
    if (tab.loadedDoc?.requestRandomKey !== this.props.tab.loadedDoc?.requestRandomKey) {
      this.tellOfLoss();
    }
    const isNew = tab.loadedDoc?.id !== this.props.tab.loadedDoc?.id;
    if (hidden || isNew) this.rememberEditing();
  }

  /**
   * Runs once for each loading, after mounting or when requestRandomKey changes, so that closing
   * the message doesn't bring it back at the next drawing.
   */
  private tellOfLoss() {
    const { id, loadedDoc } = this.props.tab;
    if (!loadedDoc?.data.___hasLost) return;
    const message =
      "Parts of this document are damaged and were left out. The stored text is safe: it stays until you save, and then in the history.";
    appStore.dispatch({ type: "documents_setActiveDocumentError", id, message });
  }

  /**
   * "leaving" is truthy too, so a tab that is being closed is not remembered as the one to open
   * next.
   */
  private rememberEditing() {
    const { hidden, tab } = this.props;
    if (!hidden && tab.loadedDoc) lastDocument.remember(appStore.getState(), tab.loadedDoc);
  }

  override componentWillUnmount() {
    this.saveHandler.cleanUpResources();
  }

  /**
   * React calls this with the view when it is mounted and with null when it goes. Changes reported
   * before the scheduled callback has run come from the first drawing; counted as edits, they
   * would mark a document unsaved that was merely opened.
   */
  private readonly setDocumentView = (view: MathTypeDoc | null) => {
    this.documentView = view;
    this.isSettling = true;
    scheduler.next(() => {
      this.isSettling = false;
    });
  };

  private readonly handleModelChanged = (
    model: EditorModel,
    _isOneLineChanged: boolean | undefined,
    reason: "size-cache" | undefined,
  ) => {
    if (!this.documentView || this.isSettling) return;
    // Read when the change arrives, because saveStatus decides below what a change of sizes means.
    const { id, loadedDoc, saveStatus } = this.props.tab;
    // Lines that were written are measured late, maybe after they were saved.
    if (reason === "size-cache" && this.getWrittenModel()) return;
    // A size change in a saved tab sets onlySizesChanged, and the status becomes "unsave". A
    // second one finds "unsave" and leaves the flag as it is. A real edit sets it to false, and
    // later size changes of the same loading have already returned above, so they can't hide that
    // edit.
    if (reason !== "size-cache") {
      this.onlySizesChanged = false;
      lastDocument.confirm();
      if (loadedDoc) {
        this.written = { loadedKey: loadedDoc.requestRandomKey, model };
        // Others who edit a document keep its text.
        if (!this.host.current?.isInColMode()) unsavedTexts.keep(id, model);
      }
    } else if (saveStatus === "saved") this.onlySizesChanged = true;
    appStore.dispatch(requestSaveStatus("unsave", false, id));
  };

  /**
   * Reports the text as it was fetched, not the model in memory. If an edit was drawn before the
   * failure, the status is left as it is, so that edit can still be saved through getDocumentInfo.
   */
  private readonly handleFailure = () => {
    const { id, loadedDoc } = this.props.tab;
    void corruptedDocumentReporter.report({
      documentId: id,
      userAgent: navigator.userAgent,
      documentData: loadedDoc?.originalFetchedDataJson ?? "",
    });
    // Nothing of the user's waits for a save, so the stored text is left alone.
    if (!this.getWrittenModel()) appStore.dispatch(requestSaveStatus("saved", false, id));
  };

  override render() {
    // The wrapper is taken out of the layout only when hidden is true; a "leaving" tab stays
    // visible with its own class, while the document view is told in both cases that it is hidden.
    // What remains in rest goes to the document view unchanged, so a new prop of this component
    // reaches it too.
    const { tab, hidden, appInfoMessages, ...rest } = this.props;
    const { id, loadedDoc, docError, isDocumentLoading } = tab;
    return (
      <div
        className={classNames("document-tab", hidden === "leaving" && "leaving")}
        style={{ display: hidden === true ? "none" : undefined }}
      >
        {loadedDoc && (
          <DocumentGuard
            // A reload brings another text: it is a new document to its view.
            key={loadedDoc.requestRandomKey}
            hasOwnWork={() => this.getWrittenModel() !== undefined}
            onFailure={this.handleFailure}
            onReload={() => appStore.dispatch(reloadDocument(id))}
          >
            <ColMathTypeDoc
              ref={this.host}
              onMathTypeRef={this.setDocumentView}
              requestReloadDoc={() => appStore.dispatch(reloadDocument(id))}
              requestRawModelJson={() =>
                stringifyForSave(this.getWrittenModel()) ?? loadedDoc.originalFetchedDataJson
              }
              onColRootModelChange={(model) =>
                appStore.dispatch({ type: "document_col_model_set", id, model })
              }
              onKeepCopy={(model) =>
                appStore.dispatch(keepCopy(`${loadedDoc.name} (my changes)`, model))
              }
              activeLoadedDocumentData={loadedDoc}
              hidden={hidden !== false}
              onModelChanged={this.handleModelChanged}
              {...rest}
            />
          </DocumentGuard>
        )}
        {loadedDoc?.unsavedText && (
          <UnsavedTextDialog
            key={`unsaved text of ${loadedDoc.requestRandomKey}`}
            document={loadedDoc}
            text={loadedDoc.unsavedText}
          />
        )}
        {isDocumentLoading && (
          <div className="document-tab-loading">
            <ProgressBar />
          </div>
        )}
        <AppMessageRegion
          // Below the toolbar, where there is one.
          top={loadedDoc && !rest.fullScreen ? 46 : 10}
          documentId={id}
          appInfoMessages={appInfoMessagesUtil.mergeWithLoadingError(
            appInfoMessages,
            docError ?? appInfoMessages.activeDocumentError,
            loadedDoc?.colInfo?.message,
          )}
        />
      </div>
    );
  }
}
