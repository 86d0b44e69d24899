/*
 * Reads values for the views out of the application state without changing it. Most are plain
 * look-ups; the two for sharing join the pending request with the matching node of the user's own
 * tree. Tabs are found through `docTabsState`, so that views and actions share one way of
 * searching.
 */
import { docTabsState } from "./docTabsState.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { AppState, DocTab } from "./types.ts";

/** What the views read of the state, under the names they speak of it. */
export const documentStateSelectors = {
  docTabs: (state: AppState) => state.documents.docTabs,
  selectedId: (state: AppState) => state.documents.docTabs.selectedId,
  activeTab: (state: AppState): DocTab | undefined => docTabsState.findActiveTab(state.documents),
  activeDocumentError: (state: AppState) => state.documents.activeDocumentError,
  /** Also while a save is on its way: its answer may be a refusal. */
  anyUnsavedDoc: (state: AppState): boolean =>
    state.documents.docTabs.tabs.some((tab) => tab.isSaving || tab.saveStatus !== "saved"),

  itemsBarHidden: (state: AppState) => !!state.user.settings.hideQuickToolBar,

  isAnonymous: (state: AppState) => state.user.isAnonymous,
  hasClassroomInfo: (state: AppState) => !!state.user.ltiInfo,
  classroomRole(state: AppState): "none" | "instructor" | "student" {
    const { ltiInfo } = state.user;
    if (!ltiInfo) return "none";
    // Without `ltiInfo` the role is "none"; with it, whoever isn't marked as instructor counts as
    // a student.
    return ltiInfo.isInstructor ? "instructor" : "student";
  },

  isInitialized: (state: AppState) => !!state.common.isInitialized,

  /** The directory whose sharing dialog is asked for, with what the dialog shows of it. */
  selectShareRequestDirectory(state: AppState) {
    const request = state.documents.shareRequestInfo;
    // No request, or one for a document, gives null here; the counterpart for documents gives
    // undefined.
    if (request?.type !== "directory") return null;
    const node = treeNodeOps.findDirectory(state.documents.tree, request.id);
    // A new object on each call, so two results are never the same by reference. When the tree has
    // no such node, the request's own fields remain and those read from the node are undefined.
    return {
      ...request,
      generatedLink: node?.generatedLink,
      isShared: node?.isShared,
      name: node?.name,
    };
  },

  selectShareRequestDocument(state: AppState) {
    const request = state.documents.shareRequestInfo;
    if (request?.type !== "document") return undefined;
    const node = treeNodeOps.findDocument(state.documents.tree, request.id);
    return {
      ...request,
      generatedLink: node?.generatedLink,
      isShared: node?.isShared,
      fullAccessRealtimeLink: node?.fullAccessRealtimeLink,
      isFullAccessRealtimeShared: node?.isFullAccessRealtimeShared,
      readonlyRealtimeLink: node?.readonlyRealtimeLink,
      isReadonlyRealtimeShared: node?.isReadonlyRealtimeShared,
      isLTISharedToIns: node?.isLTISharedToIns,
      name: node?.name,
      isLTIStudent: documentStateSelectors.classroomRole(state) === "student",
    };
  },
};

/**
 * Undefined when no tab has this id, so callers must expect a tab that was closed meanwhile.
 */
export const findTab = (state: AppState, id: string): DocTab | undefined =>
  docTabsState.findTabById(state.documents, id);
