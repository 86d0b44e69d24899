/*
 * Holds the workspace together: it draws a view for each open tab, and the root, the menu, the
 * keys and the sidebar reach the open documents through it. Documents, tabs and settings live in
 * the store and come in through StateView; the state here holds only the open dialog, the notices
 * and what the user chose to ignore. Views register themselves in tabViews as they mount, and the
 * savers get the live models from there through documentInfoProvider. Importing and saving
 * archives goes through the host where there is one, else through a dialog in the page.
 */
import { Component, createRef, type ReactNode } from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { logService } from "../model/environment/logService.ts";
import {
  type DocumentInfo,
  type DocumentNode,
  type ImportArchiveAnswer,
  type MaintainInfo,
  storePaths,
  type TreeNodeRef,
  type UserSpellCheckInfo,
} from "../model/records/storeTypes.ts";
import { envSettings } from "../services/envSettings.ts";
import { httpClient, sessionExpiredMessage } from "../services/httpClient.ts";
import { localAppSettings } from "../services/localAppSettings.ts";
import { DictionaryManagerDialog } from "../spellcheck/dictionaries/DictionaryManagerDialog.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { waitingChanges } from "../ui/dialogs/waitingChanges.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { appStore } from "../workspace/appStore.ts";
import { noTab } from "../workspace/docTabsState.ts";
import { reloadDocument, requestCloseTab } from "../workspace/documentOpener.ts";
import {
  documentInfoProvider,
  documentSaveAction,
  requestSaveDocument,
} from "../workspace/documentSaveAction.ts";
import { documentStateSelectors } from "../workspace/documentStateSelectors.ts";
import { lostDocuments } from "../workspace/lostDocuments.ts";
import { StateView } from "../workspace/StateView.tsx";
import { findUnsavedDocuments } from "../workspace/startUp.ts";
import {
  clearDocumentError,
  customUser,
  requestSelectTab,
  setTree,
} from "../workspace/stateChanges.ts";
import type { AppState, DocumentError } from "../workspace/types.ts";
import { userSettingsService } from "../workspace/userSettingsService.ts";
import { AppMessageRegion } from "./AppMessageRegion.tsx";
import type { AppInfoMessages, NewVersion } from "./appInfoMessages.ts";
import { DocTabView } from "./DocTabView.tsx";
import { AboutDialog } from "./dialogs/AboutDialog.tsx";
import { backupWarning } from "./dialogs/backupWarning.tsx";
import { SaveUnavailableDialog } from "./dialogs/SaveUnavailableDialog.tsx";
import { UserSettingsDialog } from "./dialogs/UserSettingsDialog.tsx";
import type { MathTypeDoc } from "./document-view/MathTypeDoc.tsx";
import { InstructionPopup } from "./quick-start/InstructionPopup.tsx";
import { QuickStartGuide } from "./quick-start/QuickStartGuide.tsx";
import "./elements.ts";
import { DockingManager } from "./docking/DockingManager.tsx";
import { GlobalKeyHandler } from "./GlobalKeyHandler.ts";
import { LeavingViews } from "./LeavingViews.tsx";
import { ArchiveDialogs } from "./online/ArchiveDialogs.tsx";
import { ShareDialogs } from "./online/ShareDialogs.tsx";
import { DocumentSidebar } from "./sidebar/DocumentSidebar.tsx";

interface EditorContainerProps {
  /** Only the document shows. */
  readonly fullScreen: boolean;
  readonly onFullScreenToggle: () => void;
}

interface EditorContainerState {
  /**
   * A single value, so at most one of these dialogs is open, and opening another replaces it.
   */
  readonly openDialog?:
    | "about"
    | "user-settings"
    | "quick-start"
    | "instructions"
    | "dictionaries"
    | "archive"
    | undefined;
  /** What the archive dialog saves; without it that dialog imports. */
  readonly exportedNode?: TreeNodeRef | undefined;
  /**
   * Filled by the backup check as well as by tellOfKeptTexts; whichever comes later replaces the
   * other.
   */
  readonly dataBackupInfo?: ReactNode;
  readonly unsavedDocuments?: readonly DocumentNode[] | undefined;
  readonly tolvaneImportErrorMessage?: string | undefined;
  readonly archiveInfo?: string | undefined;
  readonly maintainInfo?: MaintainInfo | undefined;
  readonly newVersion?: NewVersion | undefined;
  /** The user goes on in spite of these, and isn't asked again. */
  readonly ignoresExpiredSession: boolean;
  readonly ignoresConflict: boolean;
}

/**
 * Taken out of the store once, so the functions outside the class can use them too. Both must work
 * without appStore as their receiver.
 */
const { dispatch, getState } = appStore;
const QuickStartLayer = modalService.getModalDialog();
/** A message with all names could cover the window. */
const mostNamed = 10;
/** Long enough to read a path. */
const infoDuration = 10_000;

/**
 * The workspace below the header: a view for each open document, of which one shows, the sidebar,
 * the keys of the page and its dialogs.
 */
export class EditorContainer extends Component<EditorContainerProps, EditorContainerState> {
  override state: EditorContainerState = {
    openDialog: envSettings.isForceQuickStart() ? "quick-start" : undefined,
    ignoresExpiredSession: false,
    ignoresConflict: false,
  };
  /**
   * The mounted views by tab id, hidden ones included. A tab has no entry before its view is
   * mounted, so lookups may give undefined.
   */
  private readonly tabViews = new Map<string, DocTabView>();
  private readonly sidebar = createRef<DocumentSidebar>();
  private endBackupCheck: (() => void) | undefined;
  /** Who asks again meanwhile would get all documents twice. */
  private isImporting = false;

  /**
   * Savers can't reach the models in the editors by themselves; from here on they ask the provider
   * set here. What is started here is ended in componentWillUnmount.
   */
  override componentDidMount() {
    documentInfoProvider.setDocumentProvider({ getDocumentInfo: this.getDocumentInfo });
    addEventListener("host-message", this.handleHostMessage);
    this.endBackupCheck = backupWarning.startCheck((dataBackupInfo) =>
      this.setState({ dataBackupInfo }),
    );
  }

  override componentWillUnmount() {
    documentInfoProvider.setDocumentProvider(undefined);
    this.endBackupCheck?.();
    removeEventListener("host-message", this.handleHostMessage);
  }

  /**
   * The "archive" message is progress only: it stays until the import or the save that caused it
   * has ended and clears or replaces it. Messages with other names are ignored.
   */
  private readonly handleHostMessage = (event: Event) => {
    const { name, data } = (event as CustomEvent<{ name: string; data: unknown }>).detail;
    if (name === "update") this.setState({ newVersion: data as NewVersion });
    if (name === "archive") {
      this.setState({ archiveInfo: data === "importing" ? "Importing …" : "Saving …" });
    }
  };

  /**
   * Without an id it is the selected tab, looked up at each call and not when the provider was
   * set.
   */
  private readonly getDocumentInfo = (
    id = documentStateSelectors.selectedId(getState()),
  ): DocumentInfo | undefined => this.tabViews.get(id)?.getDocumentInfo();

  /**
   * The sidebar calls this once it has started. The two steps run in order: documents missing from
   * the store are put back first, and only then is it asked which ones have unsaved texts. Each
   * notice shows only if its list isn't empty.
   */
  private readonly tellOfKeptTexts = async () => {
    const restored = await dispatch(lostDocuments.restore());
    if (restored.length > 0) {
      const names = restored.map((name) => `"${name}"`).join(", ");
      const dataBackupInfo = `An older copy of your documents was put back, in which some were missing. They are here again, with their last texts: ${names}`;
      this.setState({ dataBackupInfo });
    }
    const unsavedDocuments = await dispatch(findUnsavedDocuments());
    if (unsavedDocuments.length > 0) this.setState({ unsavedDocuments });
  };

  // What the root, the menu and the keys ask for

  getActiveDocTab = (): MathTypeDoc | undefined =>
    this.tabViews.get(documentStateSelectors.selectedId(getState()))?.getDocumentView();

  /**
   * An open dialog with changes that wait counts as unsaved work even if each tab is saved. A tab
   * whose save is still running counts as well, since that save may fail.
   */
  anyUnsavedDoc = (): boolean =>
    waitingChanges.getTitles().length > 0 || this.getUnsavedNames().length > 0;

  /** A document of which only the measured sizes changed loses nothing. */
  getUnsavedNames = (): readonly string[] =>
    documentStateSelectors
      .docTabs(getState())
      .tabs.filter(
        ({ id, isSaving, saveStatus }) =>
          (isSaving || saveStatus !== "saved") && this.tabViews.get(id)?.hasEdits(),
      )
      .map(({ loadedDoc }) => loadedDoc?.name ?? "");

  /** A failure shows in the tab. */
  save = () => {
    // The catch keeps a failed save from becoming an unhandled rejection.
    dispatch(requestSaveDocument()).catch(logService.info);
  };

  showAboutDialog = () => this.setState({ openDialog: "about" });
  showUserSettings = () => this.setState({ openDialog: "user-settings" });
  showQuickStart = () => this.setState({ openDialog: "quick-start" });
  private readonly showDictionaries = () => this.setState({ openDialog: "dictionaries" });
  private readonly closeDialog = () => this.setState({ openDialog: undefined });

  /**
   * Closing the guide or the instructions marks the quick start as read. Going from the guide on
   * to the instructions doesn't, as that only switches openDialog.
   */
  private readonly closeQuickStart = () => {
    localAppSettings.setIsReadQuickStart(true);
    this.closeDialog();
  };

  showToolbar = () => this.hideItemsBar(false);

  /**
   * The bar is not hidden here directly: the setting goes to the store and comes back to the tabs
   * as itemsBarHide.
   */
  private readonly hideItemsBar = (hidden: boolean) => {
    dispatch(userSettingsService.setHideQuickToolBar(hidden)).catch(logService.warn);
  };

  /** The host asks for the file. */
  async importFromZipFile(): Promise<void> {
    if (!hasArchiveHost()) {
      // exportedNode must be cleared, because closing a dialog leaves it set. After an earlier
      // save the dialog would otherwise open for saving instead of importing.
      this.setState({ openDialog: "archive", exportedNode: undefined });
      return;
    }
    if (this.isImporting) return;
    this.isImporting = true;
    // An error of the previous try would otherwise stand beside the progress of this one.
    this.closeImportError();
    try {
      const answer = await httpClient.httpPost(storePaths.importArchive);
      const { damaged, tree } = (await answer.json()) as ImportArchiveAnswer;
      // The old tree has to be read before setTree replaces it; the sidebar needs it to tell which
      // entries are new.
      const { tree: before } = getState().documents;
      dispatch(setTree(tree));
      this.sidebar.current?.showAdded(before);
      if (damaged.length > 0) {
        // With 12 damaged names more is 2, so ten are listed, followed by "and 2 more". With 10 or
        // fewer it is 0 or negative and nothing is added.
        const more = damaged.length - mostNamed;
        const named =
          damaged.slice(0, mostNamed).join(", ") + (more > 0 ? ` and ${more} more` : "");
        this.setState({
          tolvaneImportErrorMessage: `The file is damaged. It was imported without ${named}`,
        });
      }
    } catch (error) {
      // Closing the host's dialog is no failure, so no error shows. The finally block still runs
      // after this return.
      if (isCancelled(error)) return;
      this.setState({ tolvaneImportErrorMessage: (error as Error).message });
    } finally {
      // Reset on success, failure and cancelling alike; left at true, it would make each later
      // import return at once without a word.
      this.isImporting = false;
      this.closeArchiveInfo();
    }
  }

  /** The host asks where to; without a node it is the open document. */
  async saveAsTolvaneFile(node?: TreeNodeRef): Promise<void> {
    // Read before the first await, so that selecting another tab during the save doesn't change
    // which document is exported.
    const selectedId = documentStateSelectors.selectedId(getState());
    if (!node && selectedId === noTab) return;
    // The archive is made of what the store has.
    if (!(await this.saveAllDocuments())) return;
    const exportedNode: TreeNodeRef = node ?? { id: selectedId, type: "document" };
    // This comes after the saving, so the dialog in the page also works on what is stored by now.
    if (!hasArchiveHost()) {
      this.setState({ openDialog: "archive", exportedNode });
      return;
    }
    try {
      const answer = await httpClient.httpPost(storePaths.saveArchive, { nodes: [exportedNode] });
      // Takes the place of the "Saving …" text that the host's message may have set.
      this.showForAWhile(`Saved as ${(await answer.json()).path}`);
    } catch (error) {
      // Comes before the check for cancelling, because the "Saving …" text has to go in that case
      // too.
      this.closeArchiveInfo();
      if (isCancelled(error)) return;
      const { message } = error as Error;
      // Filed under noTab, because the archive failed and not the document in some tab.
      dispatch({ type: "documents_setActiveDocumentError", id: noTab, message });
    }
  }

  private showForAWhile(archiveInfo: string) {
    this.setState({ archiveInfo });
    setTimeout(() => {
      // The timer removes only its own text. If "Saved as A" shows at 0 seconds and "Saved as B"
      // at 4, the first timer finds B at 10 seconds and returns null, which changes nothing; B
      // goes at 14.
      this.setState((state) =>
        state.archiveInfo === archiveInfo ? { archiveInfo: undefined } : null,
      );
    }, infoDuration);
  }

  private readonly saveAllDocuments = () => documentSaveAction.saveAll(dispatch, getState);

  private readonly closeDataBackupInfo = () => this.setState({ dataBackupInfo: undefined });
  private readonly closeUnsavedDocuments = () => this.setState({ unsavedDocuments: undefined });
  private readonly closeMaintainInfo = () => this.setState({ maintainInfo: undefined });
  private readonly closeNewVersion = () => this.setState({ newVersion: undefined });
  private readonly closeArchiveInfo = () => this.setState({ archiveInfo: undefined });
  private readonly closeImportError = () => this.setState({ tolvaneImportErrorMessage: undefined });

  /**
   * The flag hides the conflict dialog while the document is loading, as the error may still be in
   * the store until then. Setting it back afterwards lets a later conflict ask again, unlike the
   * choice to ignore, which leaves the flag set.
   */
  private readonly reloadConflicting = async (id: string) => {
    this.setState({ ignoresConflict: true });
    await dispatch(reloadDocument(id));
    this.setState({ ignoresConflict: false });
  };

  /**
   * The ref in renderDocuments is a new function at each drawing, so React calls this with null
   * and then with the view again each time, not only on mounting. It must therefore do no harm
   * when repeated.
   */
  private readonly setTabView = (id: string, view: DocTabView | null) => {
    if (view) this.tabViews.set(id, view);
    else this.tabViews.delete(id);
    // An opened document offers what was left unsaved in it, and isn't named any more.
    const { unsavedDocuments } = this.state;
    const rest = unsavedDocuments?.filter((document) => document.id !== id);
    // Equal lengths mean that nothing was removed, also when both are undefined. Without this
    // check each drawing would set state and so cause the next one. An emptied list becomes
    // undefined, because an empty array is truthy and would leave a notice without names.
    if (rest?.length !== unsavedDocuments?.length) {
      this.setState({ unsavedDocuments: rest?.length ? rest : undefined });
    }
  };

  /**
   * In full screen the sidebar and the docking manager are told to hide but stay in the tree, so
   * sidebar.current remains usable. Callbacks that need the active document look it up when they
   * are called, since the selection can change without a new drawing here.
   */
  override render() {
    const { fullScreen, onFullScreenToggle } = this.props;
    return (
      <container-layer
        aria-label="Editor Container"
        className={classNames(
          appEnvironment.isMobileOrTablet() && "mobile-tablet",
          appEnvironment.isIos() && "mobile-tablet-ios",
          appEnvironment.isDarkMode() && "dark-mode",
        )}
      >
        <DocumentSidebar
          ref={this.sidebar}
          hidden={fullScreen}
          onMaintainInfo={(maintainInfo) => this.setState({ maintainInfo })}
          onStarted={this.tellOfKeptTexts}
          // Also one that was open already is opened to be written in.
          onDocumentOpened={() => this.getActiveDocTab()?.focusEditor()}
          onRequestSaveAsTolvane={(node) => this.saveAsTolvaneFile(node)}
        />
        <DockingManager hidden={fullScreen}>
          <StateView select={selectWorkspace}>{this.renderDocuments}</StateView>
        </DockingManager>
        <GlobalKeyHandler
          getDocTabs={() => documentStateSelectors.docTabs(getState())}
          onSelectTab={(id) => dispatch(requestSelectTab(id))}
          onCloseTab={(id) => dispatch(requestCloseTab(id))}
          onSave={this.save}
          onPrint={() => this.getActiveDocTab()?.showPrintSettings()}
          onShowFindAndReplace={(replace) => this.getActiveDocTab()?.showFindAndReplace(replace)}
          onCloseFindAndReplace={() => this.getActiveDocTab()?.closeFindAndReplace() ?? false}
          onFullScreenToggle={onFullScreenToggle}
        />
        <StateView select={documentStateSelectors.activeDocumentError}>
          {this.renderSaveUnavailable}
        </StateView>
        {this.renderDialog()}
        <ShareDialogs />
      </container-layer>
    );
  }

  /**
   * Draws the dialog named by openDialog. The quick start is a sequence of two: the guide leads to
   * "instructions", and both end in closeQuickStart.
   */
  private renderDialog(): ReactNode {
    switch (this.state.openDialog) {
      case "about":
        return <AboutDialog onClose={this.closeDialog} />;
      case "user-settings": {
        // Read from the store at the moment of drawing. While there are no general settings,
        // nothing shows, although openDialog is set.
        const { generalSettings } = getState().user.settings;
        return (
          generalSettings && (
            <UserSettingsDialog
              settings={generalSettings}
              saveAllDocuments={this.saveAllDocuments}
              requestShortcutConfigure={this.getActiveDocTab()?.showShortcutManager}
              onClose={this.closeDialog}
            />
          )
        );
      }
      case "quick-start":
        return (
          <QuickStartLayer show>
            <QuickStartGuide
              nextStep={() => this.setState({ openDialog: "instructions" })}
              onClose={this.closeQuickStart}
            />
          </QuickStartLayer>
        );
      case "dictionaries":
        // Subscribed through StateView, because the dialog changes this very value: what
        // saveSpellCheckInfo stores comes back to it while it is open.
        return (
          <StateView select={selectSpellCheckInfo}>
            {(spellCheckInfo) => (
              <DictionaryManagerDialog
                spellCheckInfo={spellCheckInfo}
                onSpellCheckInfoChange={saveSpellCheckInfo}
                onClose={this.closeDialog}
              />
            )}
          </StateView>
        );
      // The node decides what the dialog does: saveAsTolvaneFile sets it, and importFromZipFile
      // clears it.
      case "archive":
        return <ArchiveDialogs exported={this.state.exportedNode} onClose={this.closeDialog} />;
      case "instructions":
        return <InstructionPopup onClose={this.closeQuickStart} />;
      case undefined:
        return null;
    }
  }

  /**
   * Draws either one message region for the empty workspace or a view for each tab, which then
   * draws the messages itself.
   */
  private readonly renderDocuments = (workspace: ReturnType<typeof selectWorkspace>) => {
    const { docTabs, isInitialized, networkStatus, settings } = workspace;
    const { activeDocumentError: error } = workspace;
    const { tabs, selectedId, isLoaded } = docTabs;
    // This object is new at each drawing, so the tabs compare its contents instead of its
    // identity. The error is matched by identity with those of the tabs: if one of them has it, it
    // is left out here, or it would show in each tab. With no error at all the result is undefined
    // either way.
    const messages: AppInfoMessages = {
      // The error of a tab shows there.
      activeDocumentError: tabs.some(({ docError }) => docError === error) ? undefined : error,
      networkOffline: networkStatus === "down",
      maintainInfo: this.state.maintainInfo,
      tolvaneImportErrorMessage: this.state.tolvaneImportErrorMessage,
      onClearDocumentError: clearError,
      dataBackupInfo: this.state.dataBackupInfo,
      onDataBackupInfoClose: this.closeDataBackupInfo,
      unsavedDocuments: this.state.unsavedDocuments,
      onUnsavedDocumentsClose: this.closeUnsavedDocuments,
      onMaintainClose: this.closeMaintainInfo,
      onTolvaneImportErrorMessageClose: this.closeImportError,
      archiveInfo: this.state.archiveInfo,
      onArchiveInfoClose: this.closeArchiveInfo,
      newVersion: this.state.newVersion,
      onNewVersionClose: this.closeNewVersion,
      onColInfoClose: closeColInfo,
    };
    // Without tabs no view could show the messages, so the region is drawn here under noTab. The
    // hint waits for isLoaded; otherwise "No document is open" could show while the tabs are still
    // being loaded.
    if (tabs.length === 0) {
      return (
        <>
          <AppMessageRegion top={10} documentId={noTab} appInfoMessages={messages} />
          {isLoaded && (
            <div className="no-document">
              <p>
                <b>No document is open</b>
                <br />
                {isInitialized && "Double-click one in the sidebar, or make a new one there."}
              </p>
            </div>
          )}
        </>
      );
    }
    // All tabs are mounted, and all but the selected one are hidden, so switching keeps each
    // editor with its state. The handlers passed here are class fields or module constants;
    // functions made in this place would be new props each time and defeat the comparison in
    // shouldComponentUpdate.
    const views = tabs.map((tab) => (
      <DocTabView
        key={tab.id}
        ref={(view) => this.setTabView(tab.id, view)}
        tab={tab}
        hidden={tab.id !== selectedId}
        fullScreen={this.props.fullScreen}
        onFullScreenToggle={this.props.onFullScreenToggle}
        requestSave={this.save}
        onRequestDicManager={this.showDictionaries}
        appInfoMessages={messages}
        itemsBarHide={!!settings.hideQuickToolBar}
        onItemsBarHide={this.hideItemsBar}
        userGeneralSettings={settings.generalSettings}
        mathTemplates={settings.mathTemplates}
        onTemplatesChanged={keepTemplates}
      />
    ));
    return <LeavingViews>{views}</LeavingViews>;
  };

  /** An ended session comes first: without it no conflict can be solved. */
  private readonly renderSaveUnavailable = (error: DocumentError | undefined) => {
    // An ignored session error falls through to the conflict check, so an error that carries both
    // marks then shows the conflict dialog.
    const { ignoresExpiredSession, ignoresConflict } = this.state;
    if (error?.notLoggedIn && !ignoresExpiredSession) {
      return (
        <SaveUnavailableDialog
          message={sessionExpiredMessage}
          onReload={() => location.reload()}
          onIgnore={() => this.setState({ ignoresExpiredSession: true })}
        />
      );
    }
    if (!error?.saveConflict || ignoresConflict) return null;
    return (
      <SaveUnavailableDialog
        message={error.message}
        onReload={() => this.reloadConflicting(documentStateSelectors.selectedId(getState()))}
        onIgnore={() => this.setState({ ignoresConflict: true })}
      />
    );
  };
}

/** Reads and writes `.tolvane` files for the page. */
const hasArchiveHost = () =>
  envSettings.isDesktopEnv() || envSettings.forceRunImportForDesktopEnv();

/** The user closed the dialog of the host. */
const isCancelled = (error: unknown) => httpClient.isManagedError(error) && error.errorCode === 1;

const clearError = (id: string) => dispatch(clearDocumentError(id));

/**
 * Clears just the message in colInfo and keeps its other fields, because the notice in the tab is
 * drawn from that message alone.
 */
const closeColInfo = (id: string) =>
  dispatch({
    type: "documents_updateDocTab",
    id,
    // The new loadedDoc object makes the tab draw again, while requestRandomKey stays the same, so
    // the editor is kept and not mounted anew. A tab without a loaded document stays without one.
    func: ({ loadedDoc, ...tab }) => ({
      ...tab,
      loadedDoc: loadedDoc && {
        ...loadedDoc,
        colInfo: { ...loadedDoc.colInfo, message: undefined },
      },
    }),
  });

const keepTemplates = (mathTemplates: string) =>
  dispatch(customUser((user) => ({ ...user, settings: { ...user.settings, mathTemplates } })));

/**
 * Undefined as long as there are no general settings, so the dictionary dialog has to cope with
 * that.
 */
const selectSpellCheckInfo = (state: AppState) =>
  state.user.settings.generalSettings?.complexObject.spellCheckInfo;

/**
 * Replaces spellCheckInfo as a whole, so callers must pass the complete value. The change is a
 * function of the settings, which keeps the other general settings and the rest of complexObject.
 */
const saveSpellCheckInfo = (spellCheckInfo: UserSpellCheckInfo) =>
  dispatch(
    userSettingsService.updateGeneralSettings((settings) => ({
      ...settings,
      complexObject: { ...settings.complexObject, spellCheckInfo },
    })),
  );

/**
 * The result is a new object at each call, so only its members can tell whether something changed.
 * Whatever renderDocuments needs from the store belongs in here; a value read there by other means
 * would not cause a new drawing.
 */
const selectWorkspace = (state: AppState) => ({
  docTabs: state.documents.docTabs,
  isInitialized: documentStateSelectors.isInitialized(state),
  activeDocumentError: state.documents.activeDocumentError,
  networkStatus: state.common.networkStatus,
  settings: state.user.settings,
});
