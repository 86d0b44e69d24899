/*
 * Turns the documents state and one change into the next state: the two trees, the open tabs, the
 * rename request and the error of the workspace. Changes to a tab go through docTabsState, and
 * changes to a node of the tree go through updateNode. What both of them hold, such as a name or a
 * mark of sharing, is written to both within one change, so that they stay in step. The case for
 * an unknown type returns the state object itself, since changes for other parts of the app arrive
 * here too.
 */
import type {
  DirectoryNode,
  DocumentNode,
  DocumentSharing,
  LoadedDocument,
  TreeNodeType,
} from "../model/records/storeTypes.ts";
import { createLoadingTab, docTabsState, mergeFields, noTab } from "./docTabsState.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { AppChange, DocTab, DocumentError, DocumentsChange, DocumentsState } from "./types.ts";

type ErrorChange = Extract<DocumentsChange, { type: "documents_setActiveDocumentError" }>;
type SaveStatusChange = Extract<DocumentsChange, { type: "requestSaveStatus" }>;

/**
 * With isLoaded false the first document is still awaited; documents_stopLoading sets it to true.
 */
export const emptyDocumentsState: DocumentsState = {
  tree: { id: null, documents: [], directories: [] },
  sharedTree: { id: null, documents: [], directories: [] },
  docTabs: { selectedId: noTab, tabs: [], isLoaded: false },
  renameRequestInfo: null,
};

export function documentsReducer(state: DocumentsState, change: AppChange): DocumentsState {
  switch (change.type) {
    case "documents_settree":
      return docTabsState.setTree(state, change.tree, change.sharedTree);
    // The function gets the whole documents state, and its result takes the place of that state as
    // it is.
    case "documents_custom":
      return change.func(state);

    case "showDocumentRename": {
      const { nodeId: id, nodeType: type = "document" } = change;
      return { ...state, renameRequestInfo: { id, type } };
    }
    case "hideDocumentRename":
      return mergeFields(state, { renameRequestInfo: null });
    case "documents_setDocumentName":
      // An open document has its own copy of the name, so the tab and the node are both renamed.
      // Without a nodeType, updateNode takes the node for a document.
      return updateNode(
        updateLoadedDoc(state, change.id, { name: change.name }),
        change.id,
        change.nodeType,
        { name: change.name },
      );

    case "setActiveDocument":
      return docTabsState.setActiveDoc(state, change.document, change.newTab, change.loadingTabId);
    case "reloadDocument":
      return docTabsState.setReloadDoc(state, change.document);
    case "documents_loading":
      // With no tab open there is none to mark as loading, so one is made for the id.
      return state.docTabs.tabs.length === 0
        ? appendLoadingTab(state, change.id)
        : updateTab(state, change.id, { isDocumentLoading: true });
    case "documents_newtab":
      return appendLoadingTab(state, change.id);
    case "documents_stopLoading":
      // The first load ends with the id noTab, whether it succeeded or failed. isLoaded is
      // therefore set on docTabs itself and doesn't depend on a tab.
      return updateTab(
        mergeFields(state, { docTabs: mergeFields(state.docTabs, { isLoaded: true }) }),
        change.id,
        { isDocumentLoading: false },
      );

    case "documents_updateDocTab":
      return docTabsState.setByDocId(state, change.id, change.func);
    case "documents_selecttab":
      // The tab passes through unchanged; the selection belongs to docTabs, which the last
      // argument changes.
      return docTabsState.setByDocId(
        state,
        change.id,
        (tab) => tab,
        (docTabs) => mergeFields(docTabs, { selectedId: change.id }),
      );
    case "documents_closetab":
      return docTabsState.closeTab(state, change.id);

    case "requestSaveStatus":
      return setSaveStatus(state, change);
    case "documents_setActiveDocumentError":
      return setError(state, change);
    case "documents_clearDocError": {
      // These two stay until the user has reacted to them.
      const { notLoggedIn, saveConflict } = state.activeDocumentError ?? {};
      // The error looked at belongs to the workspace, so a conflict in one tab also holds back the
      // clearing asked for another.
      return notLoggedIn || saveConflict ? state : docTabsState.clearDocError(state, change.id);
    }

    case "document_enable_col":
      // colModelLoaded comes after the spread and so wins over a value in the change.
      return updateLoadedDoc(state, change.id, {
        colInfo: { ...change.colInfo, colModelLoaded: true },
      });
    case "document_clear_col":
      // The status is set directly and not by setSaveStatus, so isSaving and an error of the tab
      // stay as they are.
      return updateTab(updateLoadedDoc(state, change.id, { colInfo: undefined }), change.id, {
        saveStatus: "unsave",
      });
    case "document_col_model_set": {
      const { id, model } = change;
      // The present colInfo is read first because the new object takes its place as a whole. If
      // there is none, the spread adds nothing and only colModelLoaded is set.
      const colInfo = docTabsState.findTabById(state, id)?.loadedDoc?.colInfo;
      return updateLoadedDoc(state, id, {
        data: model,
        colInfo: { ...colInfo, colModelLoaded: true },
      });
    }

    case "documents_updateGeneratedLink":
      return updateNode(state, change.id, change.nodeType, { generatedLink: change.link });
    case "documents_updateFullAccessRealtimeLink":
      return updateNode(state, change.id, "document", { fullAccessRealtimeLink: change.link });
    case "documents_updateReadonlyRealtimeLink":
      return updateNode(state, change.id, "document", { readonlyRealtimeLink: change.link });
    case "documents_updateShared":
      return change.nodeType === "directory"
        ? updateNode(state, change.id, "directory", { isShared: change.isShared })
        : updateSharing(state, change.id, { isShared: change.isShared });
    case "documents_updateSharedToIns":
      return updateSharing(state, change.id, { isLTISharedToIns: change.isShared });
    case "documents_updateFullAccessRealtimeShare":
      return updateSharing(state, change.id, { isFullAccessRealtimeShared: change.isShared });
    case "documents_updateReadonlyRealtimeShare":
      return updateSharing(state, change.id, { isReadonlyRealtimeShared: change.isShared });
    default:
      return state;
  }
}

/**
 * Selects the tab of this id and adds it only when it isn't there. With tabs a and b, the id b
 * keeps both and selects b, while c gives a, b, c and selects c.
 */
function appendLoadingTab(state: DocumentsState, id: string): DocumentsState {
  const { docTabs } = state;
  const tabs = docTabsState.findTabById(state, id)
    ? docTabs.tabs
    : [...docTabs.tabs, createLoadingTab(id)];
  return { ...state, docTabs: { ...docTabs, tabs, selectedId: id } };
}

function setSaveStatus(state: DocumentsState, change: SaveStatusChange): DocumentsState {
  const { id, status, stopSaving } = change;
  // An edit leaves the message of a failed save standing; the other statuses clear it.
  const cleared = status === "unsave" ? state : docTabsState.clearDocError(state, id);
  return docTabsState.setByDocId(cleared, id, (tab) =>
    mergeFields(tab, {
      saveStatus: status,
      isSaving: (tab.isSaving || status === "saving") && !stopSaving,
    }),
  );
}

function setError(state: DocumentsState, change: ErrorChange): DocumentsState {
  const { id, message, errorType = "loadError", notLoggedIn, saveConflict } = change;
  const error: DocumentError = { message, errorType, notLoggedIn, saveConflict };
  // An error also goes to the workspace when no tab can show it, or when it concerns the login or
  // a conflict.
  const concernsWorkspace =
    id === noTab || state.docTabs.tabs.length === 0 || notLoggedIn || saveConflict;
  return updateTab(concernsWorkspace ? { ...state, activeDocumentError: error } : state, id, {
    isDocumentLoading: false,
    docError: error,
  });
}

function updateTab(state: DocumentsState, id: string, fields: Partial<DocTab>): DocumentsState {
  return docTabsState.setByDocId(state, id, (tab) => mergeFields(tab, fields));
}

function updateLoadedDoc(
  state: DocumentsState,
  id: string,
  fields: Partial<LoadedDocument>,
): DocumentsState {
  // A tab that is still loading has no document yet and is returned as it is.
  return docTabsState.setByDocId(state, id, (tab) =>
    tab.loadedDoc ? mergeFields(tab, { loadedDoc: mergeFields(tab.loadedDoc, fields) }) : tab,
  );
}

/** The marks of sharing stand on the node of the tree and on the open document. */
function updateSharing(state: DocumentsState, id: string, fields: DocumentSharing): DocumentsState {
  return updateLoadedDoc(updateNode(state, id, "document", fields), id, fields);
}

/**
 * Changes only the user's own tree; sharedTree stays as it is. The default type also applies when
 * a caller passes undefined.
 */
function updateNode(
  state: DocumentsState,
  id: string,
  type: TreeNodeType = "document",
  fields: Partial<DocumentNode> & Partial<DirectoryNode>,
): DocumentsState {
  const update = <Node extends DocumentNode | DirectoryNode>(node: Node): Node =>
    node.id === id ? mergeFields<Node>(node, fields as Partial<Node>) : node;
  // updateTree takes the function for documents before the one for directories, so only nodes of
  // the given type are touched.
  const tree =
    type === "document"
      ? treeNodeOps.updateTree(state.tree, update)
      : treeNodeOps.updateTree(state.tree, undefined, update);
  return mergeFields(state, { tree });
}
