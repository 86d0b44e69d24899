// The changes of the state that operations and views ask for most, by the names they speak of them.
import type { DocumentTreeNodes, LoadedDocument } from "../model/records/storeTypes.ts";
import type { AppChange, DocumentsState, SaveStatus, UserState } from "./types.ts";

export const requestSelectTab = (id: string): AppChange => ({ type: "documents_selecttab", id });

/**
 * Has no effect while the workspace shows an error about the login or a conflict.
 */
export const clearDocumentError = (id: string): AppChange => ({
  type: "documents_clearDocError",
  id,
});

export const setActiveDocument = (document: LoadedDocument, newTab?: boolean): AppChange => ({
  type: "setActiveDocument",
  document,
  newTab,
});

export const setTree = (tree?: DocumentTreeNodes, sharedTree?: DocumentTreeNodes): AppChange => ({
  type: "documents_settree",
  tree,
  sharedTree,
});

/**
 * The function must return the complete state, including the fields it doesn't change.
 */
export const customDocuments = (func: (state: DocumentsState) => DocumentsState): AppChange => ({
  type: "documents_custom",
  func,
});

/**
 * Here too the result should carry over the old fields, as the start does by spreading the old
 * user first.
 */
export const customUser = (func: (user: UserState) => UserState): AppChange => ({
  type: "user_custom",
  func,
});

/**
 * With stopSaving false, a save that runs still counts as running, whatever the status.
 */
export const requestSaveStatus = (
  status: SaveStatus,
  stopSaving: boolean,
  id: string,
): AppChange => ({ type: "requestSaveStatus", status, stopSaving, id });
