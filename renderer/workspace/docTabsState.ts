import type { DocumentTreeNodes, LoadedDocument } from "../model/records/storeTypes.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { DocTab, DocTabs, DocumentsState } from "./types.ts";

export const noTab = "none";

/** The open tabs. Each operation returns its input when it changes nothing. */
export const docTabsState = {
  findTabById: (state: DocumentsState, id: string): DocTab | undefined =>
    state.docTabs.tabs.find((tab) => tab.id === id),

  findActiveTab: (state: DocumentsState): DocTab | undefined =>
    docTabsState.findTabById(state, state.docTabs.selectedId),

  setByDocId(
    state: DocumentsState,
    id: string,
    updateTab: (tab: DocTab) => DocTab,
    updateTabs: (docTabs: DocTabs) => DocTabs = (docTabs) => docTabs,
  ): DocumentsState {
    const tab = docTabsState.findTabById(state, id);
    if (!tab) return state;
    const next = updateTab(tab);
    const docTabs =
      next === tab
        ? state.docTabs
        : {
            ...state.docTabs,
            tabs: state.docTabs.tabs.map((other) => (other === tab ? next : other)),
          };
    return mergeFields(state, { docTabs: updateTabs(docTabs) });
  },

  clearDocError(state: DocumentsState, id: string): DocumentsState {
    return docTabsState.setByDocId(
      mergeFields(state, { activeDocumentError: undefined }),
      id,
      (tab) => mergeFields(tab, { docError: undefined }),
    );
  },

  setTree(
    state: DocumentsState,
    tree: DocumentTreeNodes = state.tree,
    sharedTree: DocumentTreeNodes = state.sharedTree,
  ): DocumentsState {
    return docTabsState.updateTabsByTree(mergeFields(state, { tree, sharedTree }));
  },

  /** Closes the tabs of documents that are in no tree; versions and course work never are. */
  updateTabsByTree(state: DocumentsState): DocumentsState {
    const { docTabs } = state;
    const tabs = docTabs.tabs.filter(
      ({ id, loadedDoc }) =>
        loadedDoc?.historyInfo ||
        loadedDoc?.ltiContext ||
        treeNodeOps.findDocument(state.tree, id) ||
        treeNodeOps.findDocument(state.sharedTree, id),
    );
    if (tabs.length === docTabs.tabs.length) return state;
    const selectedId = docTabsState.selectedIdByTabs(docTabs.selectedId, tabs);
    return { ...state, docTabs: { ...docTabs, tabs, selectedId } };
  },

  selectedIdByTabs(selectedId: string, tabs: readonly DocTab[]): string {
    return tabs.some(({ id }) => id === selectedId) ? selectedId : (tabs[0]?.id ?? noTab);
  },

  setReloadDoc(state: DocumentsState, document: LoadedDocument): DocumentsState {
    if (!docTabsState.findTabById(state, document.id)) return state;
    return docTabsState.setByDocId(clearConflict(state), document.id, () =>
      createFreshTab(document),
    );
  },

  /**
   * Shows a fetched document and selects its tab. It takes the place of the tab that asked for it,
   * wherever the user went meanwhile. Without such a tab (the first document of a start) it takes
   * the active one, unless that holds unsaved work.
   */
  setActiveDoc(
    state: DocumentsState,
    document: LoadedDocument,
    newTab = false,
    loadingTabId?: string,
  ): DocumentsState {
    const loaded = clearConflict(state);
    const select = (tabs: readonly DocTab[]): DocumentsState => ({
      ...loaded,
      docTabs: { selectedId: document.id, tabs, isLoaded: true },
    });
    const { tabs } = state.docTabs;
    const fresh = createFreshTab(document);

    const shown = docTabsState.findTabById(state, document.id);
    if (shown) {
      const hasWork = shown.loadedDoc && shown.saveStatus !== "saved" && shown.id !== loadingTabId;
      return select(
        tabs.map((tab) => {
          if (tab === shown) return hasWork ? tab : fresh;
          return tab.id === loadingTabId ? mergeFields(tab, { isDocumentLoading: false }) : tab;
        }),
      );
    }

    const active = docTabsState.findActiveTab(state);
    const replaced = loadingTabId
      ? docTabsState.findTabById(state, loadingTabId)
      : active?.saveStatus === "saved" && active;
    if (newTab || !replaced) return select([...tabs, fresh]);
    return select(tabs.map((tab) => (tab === replaced ? fresh : tab)));
  },

  closeTab(state: DocumentsState, id: string): DocumentsState {
    const { docTabs } = state;
    const index = docTabs.tabs.findIndex((tab) => tab.id === id);
    if (index < 0) return state;
    const tabs = docTabs.tabs.filter((tab) => tab.id !== id);
    const neighbour = tabs[Math.max(0, index - 1)]?.id ?? noTab;
    const selectedId = docTabs.selectedId === id ? neighbour : docTabs.selectedId;
    return { ...state, docTabs: { ...docTabs, tabs, selectedId } };
  },
};

export function createLoadingTab(id: string): DocTab {
  return { id, saveStatus: "saved", isDocumentLoading: true, isSaving: false };
}

function createFreshTab(document: LoadedDocument): DocTab {
  return {
    id: document.id,
    loadedDoc: document,
    saveStatus: "saved",
    isDocumentLoading: false,
    isSaving: false,
  };
}

/** A conflict belongs to the document that was open: another one, or its new text, ends it. */
function clearConflict(state: DocumentsState): DocumentsState {
  return state.activeDocumentError?.saveConflict
    ? { ...state, activeDocumentError: undefined }
    : state;
}

/** The record with these fields; the same record when it has them already. */
export function mergeFields<T extends object>(record: T, fields: Partial<T>): T {
  const changed = (Object.keys(fields) as (keyof T)[]).some((key) => record[key] !== fields[key]);
  return changed ? { ...record, ...fields } : record;
}
