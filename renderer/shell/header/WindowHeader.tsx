/*
 * Draws the bar at the top of the window and connects it to the application state. One view
 * selects what the menu and the save button need of the active document, the other selects the
 * tabs, and their callbacks turn clicks into dispatched requests. Menu choices go to the parent
 * through the props instead. A double click on a free part of the bar asks the host over HTTP to
 * toggle the window's size.
 */
import { Component } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { logService } from "../../model/environment/logService.ts";
import { httpClient } from "../../services/httpClient.ts";
import { localAppSettings } from "../../services/localAppSettings.ts";
import { documentAccess } from "../../workspace/documentAccess.ts";
import { requestCloseTab } from "../../workspace/documentOpener.ts";
import { requestSaveDocument } from "../../workspace/documentSaveAction.ts";
import { documentStateSelectors } from "../../workspace/documentStateSelectors.ts";
import { StateView } from "../../workspace/StateView.tsx";
import { requestSelectTab } from "../../workspace/stateChanges.ts";
import type { AppState, Dispatch } from "../../workspace/types.ts";
import { AccountArea } from "../online/AccountArea.tsx";
import { ShareButton } from "../online/ShareButton.tsx";
import { DocumentTabs } from "./DocumentTabs.tsx";
import { HeaderMenu } from "./HeaderMenu.tsx";
import { SaveButton } from "./SaveButton.tsx";
import "./WindowHeader.css";

interface WindowHeaderProps {
  readonly hidden: boolean;
  /** Entries of the menu whose action the page doesn't have don't show. */
  readonly hasMenuAction: (key: string) => boolean;
  readonly onMenuAction: (key: string) => void;
}

/** The bar above everything: the menu, saving, and which documents are open. */
export class WindowHeader extends Component<WindowHeaderProps> {
  /**
   * State changes reach the bar through the StateViews inside, so only hidden is compared. New
   * menu callbacks alone don't cause a redraw.
   */
  override shouldComponentUpdate(next: WindowHeaderProps) {
    return next.hidden !== this.props.hidden;
  }

  override render() {
    return (
      <header
        id="page-header"
        className={appEnvironment.shouldUseSmallLayout() ? "mobile-small-layout" : undefined}
        hidden={this.props.hidden}
        onDoubleClick={maximizeWindow}
      >
        <StateView select={selectDocument}>{this.renderBar}</StateView>
        <StateView select={selectTabs}>
          {({ docTabs, isAnonymous }, dispatch) => (
            <DocumentTabs
              docTabs={docTabs}
              isAnonymous={isAnonymous}
              onSelectTab={(id) => dispatch(requestSelectTab(id))}
              onCloseTab={(id) => dispatch(requestCloseTab(id))}
              onRename={(nodeId) => dispatch({ type: "showDocumentRename", nodeId })}
            />
          )}
        </StateView>
        <ShareButton />
        <AccountArea />
      </header>
    );
  }

  /**
   * As an arrow field it stays the same function across renders and keeps its this when StateView
   * calls it. It reads the menu callbacks from the props when it runs.
   */
  private readonly renderBar = (shown: ReturnType<typeof selectDocument>, dispatch: Dispatch) => {
    const { isUsable, isReadonly, isAnonymous, isCollaborating, isItemsBarHidden } = shown;
    return (
      <div className="export-bar-container" data-key-station="1">
        <HeaderMenu
          disabled={!shown.isInitialized}
          hasDocument={isUsable}
          isReadonly={isReadonly}
          isAnonymous={isAnonymous}
          isItemsBarHidden={isItemsBarHidden}
          hasAction={this.props.hasMenuAction}
          onSelect={this.props.onMenuAction}
        />
        {!localAppSettings.isDisabled() &&
          (isUsable ? (
            <SaveButton
              isReadonly={isReadonly}
              isCollaborating={isCollaborating}
              isSaving={shown.isSaving}
              saveStatus={shown.saveStatus}
              onClick={() => dispatch(requestSaveDocument()).catch(logService.info)}
            />
          ) : (
            // Its room, so that the tabs don't move while a document loads.
            <span className="save-button" />
          ))}
      </div>
    );
  };
}

/**
 * Gathers what the menu and the save button show. It must cope with no active tab and with a tab
 * whose document isn't loaded yet, hence the fallbacks: without a tab nothing is being saved and
 * the status counts as "saved". A document is usable only when it is loaded, its tab isn't loading
 * and the start-up is done. Either an anonymous user or an anonymous document makes isAnonymous
 * true, and a collaboration that is a snapshot doesn't count as collaborating.
 */
function selectDocument(state: AppState) {
  const tab = documentStateSelectors.activeTab(state);
  const { loadedDoc } = tab ?? {};
  const isInitialized = documentStateSelectors.isInitialized(state);
  return {
    isInitialized,
    isUsable: !!loadedDoc && !tab?.isDocumentLoading && isInitialized,
    isReadonly: documentAccess.isDocumentReadonly(loadedDoc),
    isAnonymous: documentStateSelectors.isAnonymous(state) || !!loadedDoc?.isAnonymous,
    isCollaborating: !!loadedDoc?.colInfo && !loadedDoc.colInfo.snapshot,
    isItemsBarHidden: documentStateSelectors.itemsBarHidden(state),
    isSaving: !!tab?.isSaving,
    saveStatus: tab?.saveStatus ?? "saved",
  };
}

/**
 * Here isAnonymous concerns the user alone, unlike in selectDocument, where the document counts as
 * well.
 */
const selectTabs = (state: AppState) => ({
  docTabs: documentStateSelectors.docTabs(state),
  isAnonymous: documentStateSelectors.isAnonymous(state),
});

function maximizeWindow({ target }: React.MouseEvent) {
  // Double clicks bubble up from the controls too. Without this check, two quick clicks on a tab
  // or a menu entry would also resize the window.
  if ((target as Element).closest("button, [role=tab], [role=menu]")) return;
  // The answer isn't used, and a failed request is only logged.
  httpClient.httpGet("/api/commands/header-toggle-maximize").catch(logService.info);
}
