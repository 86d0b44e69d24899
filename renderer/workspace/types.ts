// The workspace as records, and every change that it accepts.
import type {
  ColInfo,
  DocumentTreeNodes,
  GeneralSettings,
  InitUser,
  LoadedDocument,
  TreeNodeRef,
  TreeNodeType,
} from "../model/records/storeTypes.ts";
import type { EditorModel } from "../model/records/types.ts";
import type { DockingLayout } from "./dockingLayouts.ts";

export interface AppState {
  readonly documents: DocumentsState;
  readonly sidebar: SidebarState;
  /** Where the panel beside the documents is. */
  readonly docking: DockingLayout;
  readonly user: UserState;
  readonly common: CommonState;
}

export interface DocumentsState {
  readonly tree: DocumentTreeNodes;
  /** What others shared with the user. */
  readonly sharedTree: DocumentTreeNodes;
  readonly docTabs: DocTabs;
  /** The node whose sharing dialog is asked for. */
  readonly shareRequestInfo?: TreeNodeRef | null | undefined;
  /** The node whose rename dialog is asked for. */
  readonly renameRequestInfo: TreeNodeRef | null;
  /** An error of the whole workspace: nothing could be opened, the session ended, a conflict. */
  readonly activeDocumentError?: DocumentError | undefined;
}

export interface DocTabs {
  /** "none" while no tab is selected. */
  readonly selectedId: string;
  /** From left to right; no two have the same id. */
  readonly tabs: readonly DocTab[];
  /** The first request for a document has finished. */
  readonly isLoaded: boolean;
}

export interface DocTab {
  /** The id of the document, or of the one that is being loaded into a new tab. */
  readonly id: string;
  readonly loadedDoc?: LoadedDocument | undefined;
  readonly docError?: DocumentError | undefined;
  readonly saveStatus: SaveStatus;
  readonly isDocumentLoading: boolean;
  /** A request to save is on its way, whatever was edited since. */
  readonly isSaving: boolean;
}

export type SaveStatus = "saved" | "saving" | "unsave";

export interface DocumentError {
  readonly message: string;
  readonly errorType: "loadError" | "saveError";
  /** The session expired. */
  readonly notLoggedIn?: boolean | undefined;
  /** Another session changed the document. */
  readonly saveConflict?: boolean | undefined;
}

export interface SidebarState {
  readonly show: boolean;
  /** Pixels. */
  readonly width: number;
}

export interface UserState extends Partial<Omit<InitUser<GeneralSettings>, "isAnonymous">> {
  readonly isAnonymous: boolean;
  readonly settings: InitUser<GeneralSettings>["settings"];
  /** Until the start-up data is there. */
  readonly loading: boolean;
}

export interface CommonState {
  readonly networkStatus: "up" | "down";
  readonly isInitialized?: boolean | undefined;
}

// Changes. What is aimed at a tab or node that is gone does nothing.

export type AppChange = DocumentsChange | SidebarChange | DockingChange | UserChange | CommonChange;

export type DocumentsChange =
  | {
      readonly type: "documents_settree";
      /** Stays as it is when absent. */
      readonly tree?: DocumentTreeNodes | undefined;
      readonly sharedTree?: DocumentTreeNodes | undefined;
    }
  | {
      readonly type: "documents_updateDocTab";
      readonly id: string;
      readonly func: (tab: DocTab) => DocTab;
    }
  | {
      readonly type: "showDocumentRename";
      readonly nodeId: string;
      /** A document when absent. */
      readonly nodeType?: TreeNodeType | undefined;
    }
  | { readonly type: "hideDocumentRename" }
  | {
      readonly type: "setActiveDocument";
      readonly document: LoadedDocument;
      readonly newTab?: boolean | undefined;
      /** The tab that asked for the document, and the only one that it may replace. */
      readonly loadingTabId?: string | undefined;
    }
  | { readonly type: "reloadDocument"; readonly document: LoadedDocument }
  | {
      readonly type: "documents_setDocumentName";
      readonly id: string;
      readonly name: string;
      readonly nodeType?: TreeNodeType | undefined;
    }
  | {
      readonly type:
        | "documents_stopLoading"
        | "documents_loading"
        | "documents_newtab"
        | "documents_selecttab"
        /** At once and without saving; `requestCloseTab` saves first. */
        | "documents_closetab"
        | "documents_clearDocError"
        | "document_clear_col";
      readonly id: string;
    }
  | { readonly type: "document_enable_col"; readonly id: string; readonly colInfo: ColInfo }
  | { readonly type: "document_col_model_set"; readonly id: string; readonly model: EditorModel }
  | {
      readonly type: "documents_setActiveDocumentError";
      /** "none" for the workspace. */
      readonly id: string;
      readonly message: string;
      /** "loadError" when absent. */
      readonly errorType?: DocumentError["errorType"] | undefined;
      readonly notLoggedIn?: boolean | undefined;
      readonly saveConflict?: boolean | undefined;
    }
  | {
      readonly type: "requestSaveStatus";
      readonly id: string;
      readonly status: SaveStatus;
      /** The request to save has ended. */
      readonly stopSaving?: boolean | undefined;
    }
  | {
      readonly type: "documents_updateGeneratedLink";
      readonly id: string;
      readonly link: string | undefined;
      readonly nodeType?: TreeNodeType | undefined;
    }
  | {
      readonly type:
        | "documents_updateFullAccessRealtimeLink"
        | "documents_updateReadonlyRealtimeLink";
      readonly id: string;
      readonly link: string | undefined;
    }
  | {
      readonly type: "documents_updateShared";
      readonly id: string;
      readonly isShared: boolean;
      readonly nodeType?: TreeNodeType | undefined;
    }
  | {
      readonly type:
        | "documents_updateSharedToIns"
        | "documents_updateFullAccessRealtimeShare"
        | "documents_updateReadonlyRealtimeShare";
      readonly id: string;
      readonly isShared: boolean;
    }
  | {
      readonly type: "documents_custom";
      readonly func: (state: DocumentsState) => DocumentsState;
    };

type SidebarChange =
  | { readonly type: "sidebar_show"; readonly show: boolean }
  | { readonly type: "sidebar_setWidth"; readonly width: number };

interface DockingChange {
  readonly type: "docking_change";
  readonly change: (layout: DockingLayout) => DockingLayout;
}

interface UserChange {
  readonly type: "user_custom";
  readonly func: (user: UserState) => UserState;
}

type CommonChange =
  | { readonly type: "setInitialized" }
  | { readonly type: "common_setNetworkStatus"; readonly status: CommonState["networkStatus"] };

// The store

export type GetState = () => AppState;

/** Runs at once and may dispatch more while its work goes on. */
export type DeferredOperation<Result> = (dispatch: Dispatch, getState: GetState) => Result;

/** Makes a change, or runs a deferred operation and gives back its result. */
export interface Dispatch {
  (change: AppChange): void;
  <Result>(operation: DeferredOperation<Result>): Result;
}
