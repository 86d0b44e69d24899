// What the workspace begins with: the user's documents, their settings, and the document that was
// open last. Both come at the same time, in any order.
import { logService } from "../model/environment/logService.ts";
import { type DocumentNode, type InitResponse, storePaths } from "../model/records/storeTypes.ts";
import { backupDocStore } from "../services/backupDocStore.ts";
import { documentTreeService } from "../services/documentTreeService.ts";
import { fetchedDocumentParser } from "../services/fetchedDocumentParser.ts";
import { httpClient } from "../services/httpClient.ts";
import { unsavedTexts } from "../services/unsavedTexts.ts";
import { activeDocumentFetcher } from "./activeDocumentFetcher.ts";
import { noTab } from "./docTabsState.ts";
import { findTab } from "./documentStateSelectors.ts";
import { lostDocuments } from "./lostDocuments.ts";
import { customUser, setActiveDocument, setTree } from "./stateChanges.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { AppChange, DeferredOperation } from "./types.ts";

/** Where there is no document, its place shows the message. */
export const showWorkspaceError = (message: string): AppChange => ({
  type: "documents_setActiveDocumentError",
  id: noTab,
  message,
});

/** Fails with what the tree is to show in place of the documents. */
export const loadStartUpData = (): DeferredOperation<Promise<InitResponse>> => async (dispatch) => {
  try {
    const answer = await documentTreeService.fetchInit();
    const { tree, sharedTree, user } = answer;
    const width = user.settings.sidebarWidth;
    dispatch(setTree(tree, sharedTree));
    dispatch(lostDocuments.setStore(answer.store));
    if (width) dispatch({ type: "sidebar_setWidth", width });
    dispatch(customUser((old) => ({ ...old, ...user, loading: false })));
    dispatch({ type: "setInitialized" });
    return answer;
  } catch (error) {
    logService.error(error);
    // The host knows better when it is there and has no store.
    const isTold = httpClient.isManagedError(error) && !error.isConnectionError;
    const told = isTold ? error.message : undefined;
    dispatch(showWorkspaceError(told ?? "Connection error, could not load document"));
    throw new Error(told ?? "Connection error, could not load documents");
  }
};

/** Tells whether a document is there now. Who has chosen one meanwhile wants that. */
export const loadFirstDocument =
  (): DeferredOperation<Promise<boolean>> => async (dispatch, getState) => {
    try {
      const { status, documentResponse } = await activeDocumentFetcher.fetch();
      dispatch({ type: "documents_stopLoading", id: noTab });
      if (getState().documents.docTabs.tabs.length > 0) return true;
      if (documentResponse) dispatch(setActiveDocument(documentResponse));
      else if (status !== "not-found") {
        dispatch(showWorkspaceError(failuresToOpen[status] ?? "Could not load document"));
      }
      return documentResponse !== undefined;
    } catch (error) {
      logService.info(error);
      dispatch({ type: "documents_stopLoading", id: noTab });
      const isManaged = httpClient.isManagedError(error);
      dispatch(
        showWorkspaceError(isManaged ? error.message : "Error while loading First Document"),
      );
      return false;
    }
  };

const failuresToOpen: Readonly<Record<string, string>> = {
  "shared-not-available": "Shared link is not available",
  "not-found-in-shared-dir": "There is no document in this shared Directory",
};

/**
 * The other documents in which an earlier run left text that the store never got; each offers it when
 * it is opened. None is opened for that: one of them may be why the program ended.
 */
export const findUnsavedDocuments =
  (): DeferredOperation<Promise<readonly DocumentNode[]>> => async (_dispatch, getState) => {
    const found: DocumentNode[] = [];
    for (const id of await backupDocStore.listUnsaved()) {
      const node = treeNodeOps.findDocument(getState().documents.tree, id);
      if (!node || findTab(getState(), id)) continue;
      try {
        const answer = await httpClient.httpGet(`${storePaths.document(id)}?`);
        const stored = fetchedDocumentParser.parseFullFetchedDocumentData(await answer.text());
        if (await unsavedTexts.find(stored)) found.push(node);
      } catch (error) {
        // Opening it says why it can't be read.
        logService.warn(error);
      }
    }
    return found;
  };
