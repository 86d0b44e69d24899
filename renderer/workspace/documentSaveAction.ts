import { asyncUtils } from "../model/environment/asyncUtils.ts";
import { logService } from "../model/environment/logService.ts";
import type { DocumentInfo, SaveContext, SaveResult } from "../model/records/storeTypes.ts";
import type { SaveError } from "../services/DocumentSaver.ts";
import { documentAccess } from "./documentAccess.ts";
import { findTab } from "./documentStateSelectors.ts";
import { requestSaveStatus, requestSelectTab } from "./stateChanges.ts";
import type { AppState, DeferredOperation, Dispatch, GetState } from "./types.ts";

/** Registered by the shell, which knows the view of every tab. */
export interface DocumentInfoProvider {
  /** The document as its view holds it now; that of the selected tab without an id. */
  getDocumentInfo(id?: string): DocumentInfo | undefined;
}

let provider: DocumentInfoProvider | undefined;

export const documentInfoProvider = {
  setDocumentProvider(next: DocumentInfoProvider | undefined) {
    provider = next;
  },
  getCurrentDocumentInfo: (): DocumentInfo | undefined => provider?.getDocumentInfo(),
};

/**
 * Saves a document, by default that of the selected tab. Resolves when the save ended or none was
 * due; fails with the message that the tab then shows.
 */
export const requestSaveDocument =
  (info?: DocumentInfo): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    await documentSaveAction.save(dispatch, getState, info);
  };

/** The newest save of each document that is on its way. */
const runningSaves = new Map<string, { ended: Promise<void> }>();

export const documentSaveAction = {
  /** Tells whether there was something to save and it could be tried. */
  async save(
    dispatch: Dispatch,
    getState: GetState,
    info = documentInfoProvider.getCurrentDocumentInfo(),
  ): Promise<boolean> {
    const refusal = info ? findRefusal(getState(), info) : "There is no document to save";
    if (!info || refusal) {
      logService.warn(refusal);
      return false;
    }
    const run = { ended: Promise.resolve() };
    runningSaves.set(info.id, run);
    try {
      run.ended = runSave(dispatch, getState, info, () => runningSaves.get(info.id) === run);
      await run.ended;
    } finally {
      if (runningSaves.get(info.id) === run) runningSaves.delete(info.id);
    }
    return true;
  },

  /**
   * Brings everything written in a tab into the store before the tab goes, also what is written
   * meanwhile. False when that failed: the tab shows why, and must stay.
   */
  async saveBeforeLeaving(dispatch: Dispatch, getState: GetState, id: string): Promise<boolean> {
    for (;;) {
      const tab = findTab(getState(), id);
      if (!tab?.loadedDoc || (tab.saveStatus === "saved" && !tab.isSaving)) return true;
      const info = provider?.getDocumentInfo(id);
      if (info && documentAccess.isDocumentReadonly(info)) return true;
      try {
        if (tab.saveStatus === "unsave") {
          if (!info || !(await documentSaveAction.save(dispatch, getState, info))) return false;
        } else {
          const running = runningSaves.get(id);
          if (!running) return false;
          await running.ended;
        }
      } catch {
        return false;
      }
    }
  },

  /** False when tabs can't be saved; the first of them comes to the front and says why. */
  async saveAll(dispatch: Dispatch, getState: GetState): Promise<boolean> {
    let failed: string | undefined;
    for (const { id } of getState().documents.docTabs.tabs) {
      if (!(await documentSaveAction.saveBeforeLeaving(dispatch, getState, id))) failed ??= id;
    }
    if (failed !== undefined) dispatch(requestSelectTab(failed));
    return failed === undefined;
  },
};

function findRefusal(state: AppState, info: DocumentInfo): string | undefined {
  if (!info.model) return "The document is not loaded yet";
  if (documentAccess.isDocumentReadonly(info)) return "this is readonly document";
  const tab = findTab(state, info.id);
  if (!tab) return "The document has no tab any more";
  if (tab.saveStatus !== "unsave") return `Document is ${tab.saveStatus}`;
  return state.documents.activeDocumentError?.saveConflict || tab.docError?.saveConflict
    ? "Save conflicted"
    : undefined;
}

async function runSave(
  dispatch: Dispatch,
  getState: GetState,
  info: DocumentInfo,
  isNewest: () => boolean,
): Promise<void> {
  const { id, model, ltiRequest, saveHandler, externalSaveHandler } = info;
  const saved = findTab(getState(), id)?.loadedDoc;
  // A reload may put another text into the tab, which this save then says nothing about.
  const findSavedTab = () => {
    const tab = findTab(getState(), id);
    return tab?.loadedDoc?.requestRandomKey === saved?.requestRandomKey ? tab : undefined;
  };
  dispatch(requestSaveStatus("saving", false, id));
  try {
    const request = { id, model, ltiRequest, rowVersion: saved?.rowVersion };
    const result = externalSaveHandler
      ? await externalSaveHandler.save()
      : await saveHandler.save(request, createContext(getState(), info));
    if (!isNewest()) return;
    if (typeof result === "object" && result) {
      setRowVersion(dispatch, id, (result as SaveResult).nextRowVersion);
    }
    // What was written during the save is not in the store yet.
    const status = findSavedTab()?.saveStatus;
    if (status) dispatch(requestSaveStatus(status === "saving" ? "saved" : status, true, id));
  } catch (error) {
    if (!isNewest()) return;
    if (findSavedTab()) dispatch(requestSaveStatus("unsave", true, id));
    if (asyncUtils.isAbortError(error)) return;
    reportFailure(dispatch, id, error as Partial<SaveError>);
  }
}

function createContext(state: AppState, info: DocumentInfo): SaveContext {
  const { notOwner, shareType, ownSharedLink } = info;
  return {
    isAnonymous: state.user.isAnonymous,
    byShared: !!notOwner,
    sharedLink: notOwner && shareType ? ownSharedLink : undefined,
  };
}

const stateOfUnsaved =
  "What was saved before is safe. What you wrote since then is not saved yet: please leave the window open and save again.";

function reportFailure(dispatch: Dispatch, id: string, error: Partial<SaveError>): never {
  const { customErrorType, notLoggedIn, saveConflict } = error;
  const cause = error.message || "Error on saving";
  // A conflict says itself what to do.
  const message = saveConflict ? cause : `${cause}.\n${stateOfUnsaved}`;
  if (!saveConflict) setRowVersion(dispatch, id, undefined);
  dispatch({
    type: "documents_setActiveDocumentError",
    id,
    message,
    errorType: customErrorType === "server-save-error" ? "saveError" : "loadError",
    notLoggedIn,
    saveConflict,
  });
  throw new Error(message);
}

function setRowVersion(dispatch: Dispatch, id: string, rowVersion: string | undefined) {
  dispatch({
    type: "documents_updateDocTab",
    id,
    func: (tab) =>
      !tab.loadedDoc || tab.loadedDoc.rowVersion === rowVersion
        ? tab
        : { ...tab, loadedDoc: { ...tab.loadedDoc, rowVersion } },
  });
}
