import { asyncUtils, CancellationToken } from "../model/environment/asyncUtils.ts";
import { logService } from "../model/environment/logService.ts";
import type { LoadedDocument, OpenParams, UnsavedText } from "../model/records/storeTypes.ts";
import { DocumentSaver, ownDocument } from "../services/DocumentSaver.ts";
import { documentFetcher, StatusError } from "../services/documentFetcher.ts";
import { documentPreparer } from "../services/documentPreparer.ts";
import { createRequestKey } from "../services/fetchedDocumentParser.ts";
import { documentSaveAction } from "./documentSaveAction.ts";
import { findTab } from "./documentStateSelectors.ts";
import { clearDocumentError, requestSaveStatus, requestSelectTab } from "./stateChanges.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { DeferredOperation, Dispatch, GetState } from "./types.ts";

/** What each tab is waiting for. A newer request for the same tab takes the older one's place. */
const runningFetches = new Map<string, CancellationToken>();

/** Opens a document in the selected tab or in a new one; resolves when it is there or failed. */
export const requestEditingDocument =
  (params: OpenParams): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    const { docId, newTab } = params;
    const { selectedId } = getState().documents.docTabs;
    const holder = findTab(getState(), docId);
    if (holder) {
      if (selectedId !== docId) dispatch(requestSelectTab(docId));
      // A tab whose document never came asks for it again.
      if (holder.loadedDoc || holder.isDocumentLoading) return;
    }
    const isReplacing = !newTab && !holder;
    const tabId = isReplacing ? (findTab(getState(), selectedId)?.id ?? docId) : docId;
    // The tab keeps what it holds until that is saved and the new document is there.
    const saveTab = () => documentSaveAction.saveBeforeLeaving(dispatch, getState, tabId);
    const firstSave = isReplacing ? saveTab() : true;
    dispatch({ type: newTab && !holder ? "documents_newtab" : "documents_loading", id: tabId });

    await runFetch(dispatch, tabId, params, async (operation) => {
      const document = await documentFetcher.fetch(params, findNode(getState, params), operation);
      const isSaved = await operation.wait(firstSave);
      // Something may have been written while the document was on its way.
      if (!isSaved || (isReplacing && !(await operation.wait(saveTab())))) {
        dispatch({ type: "documents_stopLoading", id: tabId });
        return;
      }
      dispatch({ type: "setActiveDocument", document, newTab, loadingTabId: tabId });
    });
  };

/**
 * Fetches the document of a tab anew, with the request that opened it. Unsaved work is stored
 * first; after a conflict it can't be, and the user gives it up by asking for the newer text.
 */
export const reloadDocument =
  (id: string): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    const tab = findTab(getState(), id);
    const loaded = tab?.loadedDoc;
    if (!loaded) return;
    const hasConflict =
      getState().documents.activeDocumentError?.saveConflict || tab.docError?.saveConflict;
    if (!hasConflict && !(await documentSaveAction.saveBeforeLeaving(dispatch, getState, id))) {
      return;
    }
    const params = loaded.lastOpenParams ?? { docId: id, byShared: loaded.notOwner };
    dispatch({ type: "documents_loading", id });
    dispatch(clearDocumentError(id));
    await runFetch(dispatch, id, params, async (operation) => {
      const document = await documentFetcher.fetch(params, findNode(getState, params), operation);
      dispatch({ type: "reloadDocument", document });
    });
  };

/**
 * Puts what an earlier run left unsaved in the place of the stored text. It waits for a save like
 * any other edit; the text that it replaces then goes into the history.
 */
export const showUnsavedText =
  (
    { unsavedText: _, ...document }: LoadedDocument,
    { model }: UnsavedText,
  ): DeferredOperation<Promise<void>> =>
  async (dispatch) => {
    const fontFamilies = await documentPreparer.run(model);
    dispatch({
      type: "reloadDocument",
      document: { ...document, data: model, fontFamilies, requestRandomKey: createRequestKey() },
    });
    dispatch(requestSaveStatus("unsave", false, document.id));
  };

/** Keeps the stored text. The unsaved one goes into the history, as every text that a save replaces. */
export const keepStoredText =
  (
    { id, originalFetchedDataJson, rowVersion }: LoadedDocument,
    { model }: UnsavedText,
  ): DeferredOperation<Promise<void>> =>
  async (dispatch) => {
    const saver = new DocumentSaver();
    const { nextRowVersion } = await saver.save({ id, model, rowVersion }, ownDocument);
    const stored = { id, model: originalFetchedDataJson, rowVersion: nextRowVersion };
    await saver.save(stored, ownDocument);
    await dispatch(reloadDocument(id));
  };

/**
 * Closes a tab after everything written in it is stored. False when that failed: the tab stays and
 * shows why. The change "documents_closetab" closes one without saving.
 */
export const requestCloseTab =
  (id: string): DeferredOperation<Promise<boolean>> =>
  async (dispatch, getState) => {
    if (!(await documentSaveAction.saveBeforeLeaving(dispatch, getState, id))) {
      if (getState().documents.docTabs.selectedId !== id) dispatch(requestSelectTab(id));
      return false;
    }
    runningFetches.get(id)?.cancel();
    dispatch({ type: "documents_closetab", id });
    return true;
  };

async function runFetch(
  dispatch: Dispatch,
  tabId: string,
  params: OpenParams,
  fetchAndShow: (operation: CancellationToken) => Promise<void>,
): Promise<void> {
  runningFetches.get(tabId)?.cancel();
  const operation = new CancellationToken();
  runningFetches.set(tabId, operation);
  try {
    await fetchAndShow(operation);
  } catch (error) {
    if (asyncUtils.isAbortError(error)) return;
    logService.error(error);
    const message = describeFailure(error, params);
    dispatch({ type: "documents_setActiveDocumentError", id: tabId, message });
  } finally {
    if (runningFetches.get(tabId) === operation) runningFetches.delete(tabId);
  }
}

function findNode(getState: GetState, { byShared, docId }: OpenParams) {
  const { tree, sharedTree } = getState().documents;
  return treeNodeOps.findDocument(byShared ? sharedTree : tree, docId);
}

function describeFailure(error: unknown, { byShared }: OpenParams): string {
  // The stored text is no JSON, or isn't built like a document.
  if (error instanceof SyntaxError || error instanceof TypeError) {
    return "This document has been corrupted and can't be opened. What is stored of it stays as it is.";
  }
  const isRefused = error instanceof StatusError && [401, 403].includes(error.statusCode);
  return byShared && isRefused
    ? "Document is unavailable or disabled by owner"
    : (error as { readonly message: string }).message;
}
