// What the page and the document store say to each other: the addresses of the store, the
// bodies and answers of its routes, and the records that the page makes of them.

import type { ListItemDefaults } from "../styles/liDefaultsService.ts";
import type { AddedDictionary, EditorModel, PageSettings, TheoremInfo } from "./types.ts";

/**
 * The addresses of the store's routes. The store registers the same texts with ":id" and the like
 * in place of the ids; ids hold no character that an address would have to escape.
 */
export const storePaths = {
  /** GET: `InitAnswer`. The page appends its "?sharedLink=", which this store doesn't read. */
  init: "/api/init2",
  /** GET: `ActiveDocumentAnswer`. */
  activeDocument: "/api/documents/active2",
  /** GET: `DocumentRecord`. */
  document: (id: string) => `/api/documents/${id}`,
  /** PUT with the whole saved text. */
  documentContent: (id: string) => `/api/documents/${id}/content`,
  /** PUT without a body: this document opens at the next start; DELETE: a start is about to show it,
   * which may end the program. */
  documentEditing: (id: string) => `/api/documents/${id}/editing`,
  /** PUT with the new `name`. */
  documentRename: (id: string) => `/api/documents/${id}/rename`,
  /** POST `NewNodeBody`: `DocumentNode`. */
  documentDuplicate: (id: string) => `/api/documents/${id}/duplicate`,
  /** POST `NewNodeBody`: `DocumentNode`. */
  newDocument: "/api/document",
  /** POST `NewNodeBody`: `DirectoryNode`. */
  newDirectory: "/api/directories",
  /** PUT with the new `name`. */
  directoryRename: (id: string) => `/api/directories/${id}/rename`,
  /** GET: `DirectoryNode` with everything below it. */
  directory: (id: string) => `/api/tree/dir/${id}`,
  /** PUT `MoveNodesBody`: `TreeStructure`. */
  moveNodes: "/api/tree/move",
  /** PUT `DeleteNodesBody`: `DeleteNodesAnswer`. */
  deleteNodes: "/api/tree/delete",
  /** PUT `TreeInfoBody`. */
  treeInfo: "/api/tree/info",
  /** PUT without a body. */
  sidebarWidth: (width: number | string) => `/api/user-settings/side-bar-width/${width}`,
  /** PUT with the JSON text of the templates record. */
  mathTemplates: "/api/user-settings/math-templates",
  /** PUT `StoredGeneralSettings`. */
  generalSettings: "/api/user-settings/general-settings",
  /** PUT `HideQuickToolBarBody`. */
  hideQuickToolBar: "/api/user-settings/hide-quick-tool-bar",
  /** GET: `DocumentHistoryAnswer`. */
  documentHistory: (id: string) => `/api/doc-history/${id}`,
  /** POST `HistoryContentBody`: `DocumentRecord`. */
  historyContent: (id: string, docKey: string) => `/api/doc-history/${id}/${docKey}/content`,
  /** POST the nodes to save; the host asks for the file and adds its path. */
  saveArchive: "/api/request-save-as-zip",
  /** POST; the host asks for the file and sends its path: `ImportArchiveAnswer`. */
  importArchive: "/api/request-import-from-zip",
} as const;

// The document tree

export type TreeNodeType = "document" | "directory";

/** A node of the tree named for an operation. */
export interface TreeNodeRef {
  readonly id: string;
  readonly type: TreeNodeType;
}

/** The stored shape of the tree: ids in display order. Every id occurs once in the whole tree. */
export interface TreeStructure {
  /** null at the root. */
  readonly id: string | null;
  readonly documentIds: readonly string[];
  readonly directories: readonly TreeStructure[];
}

/** The tree as the page shows it. */
export interface DocumentTreeNodes {
  readonly id: null;
  readonly documents: readonly DocumentNode[];
  readonly directories: readonly DirectoryNode[];
}

export interface DocumentNode extends DocumentSharing {
  readonly id: string;
  readonly name: string;
  /** The document lives in the page's own storage (online build). */
  readonly isAnonymous?: boolean | undefined;
  readonly generatedLink?: string | undefined;
  readonly fullAccessRealtimeLink?: string | undefined;
  readonly readonlyRealtimeLink?: string | undefined;
  /** Who shares it; only in the tree of what others share. */
  readonly user?: { readonly displayName: string } | undefined;
}

export interface DirectoryNode {
  readonly id: string;
  readonly name: string;
  readonly collapsed: boolean;
  readonly documents: readonly DocumentNode[];
  readonly directories: readonly DirectoryNode[];
  readonly isShared?: boolean | undefined;
  readonly generatedLink?: string | undefined;
  readonly ownSharedLink?: string | undefined;
}

/** What somebody else shares with the user. */
export type SharedItem =
  | { readonly type: "document"; readonly node: DocumentNode }
  | { readonly type: "directory"; readonly node: DirectoryNode };

/** Set by the online service only. */
export interface DocumentSharing {
  readonly isShared?: boolean | undefined;
  readonly isFullAccessRealtimeShared?: boolean | undefined;
  readonly isReadonlyRealtimeShared?: boolean | undefined;
  readonly isLTISharedToIns?: boolean | undefined;
  readonly notOwner?: boolean | undefined;
  readonly writeable?: boolean | undefined;
  readonly shareType?: string | undefined;
  readonly ownSharedLink?: string | undefined;
}

// Start-up

export interface InitAnswer {
  readonly user: InitUser<StoredGeneralSettings>;
  readonly tree: DocumentTreeNodes;
  readonly sharedTree: DocumentTreeNodes;
  /** A backup that was put back has the same id; the tree was last changed at `changedAt`, in
   * milliseconds since 1970. */
  readonly store?: { readonly id: string; readonly changedAt: number } | undefined;
  readonly maintainInfo?: MaintainInfo | undefined;
}

/** The start-up answer as the page reads it, with the general settings unpacked. */
export interface InitResponse extends Omit<InitAnswer, "user"> {
  readonly user: InitUser<GeneralSettings>;
  readonly isFirstLoginAndNoDocument: boolean;
}

export interface InitUser<Settings> {
  readonly isAnonymous: boolean;
  readonly isFirstLogin: boolean;
  readonly displayName?: string | undefined;
  readonly userNetworkType?: string | undefined;
  readonly type?: string | undefined;
  readonly ltiInfo?: LtiInfo | undefined;
  readonly distinctId?: string | undefined;
  readonly settings: UserSettings<Settings>;
}

/** Who came in through a course of a learning platform, and which. */
export interface LtiInfo {
  readonly isInstructor?: boolean | undefined;
  readonly contextId?: string | undefined;
  readonly contextLabel?: string | undefined;
  readonly contextTitle?: string | undefined;
  readonly platformName?: string | undefined;
  readonly platformDescription?: string | undefined;
}

export interface MaintainInfo {
  readonly startTime: number | string;
  readonly durationInHours: number;
  readonly reason?: string | undefined;
}

interface UserSettings<Settings = GeneralSettings> {
  /** Pixels; absent when never set. */
  readonly sidebarWidth?: number | undefined;
  readonly hideQuickToolBar?: boolean | undefined;
  readonly isQuickStartRead?: boolean | undefined;
  /** JSON text of the user's templates record. */
  readonly mathTemplates?: string | undefined;
  readonly generalSettings?: Settings | undefined;
}

export interface GeneralSettings extends CommonGeneralSettings {
  readonly complexObject: ComplexUserSettings;
}

/** General settings on the wire and in the store: `complexObject` is JSON text. */
export interface StoredGeneralSettings extends CommonGeneralSettings {
  readonly complexObject?: string | undefined;
}

interface CommonGeneralSettings {
  readonly isDisablePowerIndexOneChar?: boolean | undefined;
  readonly displayStyleForInlineMath?: boolean | undefined;
  /** JSON text of a hot key. */
  readonly suggestionBoxTriggerShortcut?: string | undefined;
}

/** Members whose records belong to one feature are checked where that feature reads them. */
export interface ComplexUserSettings {
  readonly inputShortcuts?: unknown;
  readonly defaultPageInformation?:
    | {
        readonly pageSettings?: PageSettings | undefined;
        readonly theoremInfo?: TheoremInfo | undefined;
      }
    | undefined;
  readonly customLanguageSettings?: unknown;
  /** The markers of new lists. */
  readonly liDefaults?: ListItemDefaults | undefined;
  readonly uiTheme?: "light" | "dark" | "system" | undefined;
  readonly suggestionBoxPreferPosition?: string | undefined;
  readonly displayStyleForDiagramMath?: boolean | undefined;
  readonly ignoreShowingUnknownFontsWarning?: boolean | undefined;
  readonly disableAutoAlignRTL?: boolean | undefined;
  readonly usingStandardMathWrapper?: boolean | undefined;
  readonly disableDefaultSuggesstionHotkey?: boolean | undefined;
  readonly presetColors?: readonly string[] | undefined;
  readonly spellCheckInfo?: UserSpellCheckInfo | undefined;
}

export interface UserSpellCheckInfo {
  readonly addedDics?: readonly AddedDictionary[] | undefined;
  /** One word on a line; ignored in all documents. */
  readonly ignoreWords?: string | undefined;
}

// Documents

/** A document as the store answers it. */
export interface DocumentRecord extends DocumentSharing {
  readonly id: string;
  readonly name: string;
  /** The saved document text. */
  readonly data: string;
  /** When it last changed in the store, in milliseconds since 1970. */
  readonly updatedDate?: number | undefined;
  /** The `store` of the start-up answer. */
  readonly storeId?: string | undefined;
  /** JSON text or a record; its member `print` is JSON text once more. */
  readonly settings?: string | DocumentSettings | null | undefined;
  /** Collaboration information as JSON text (online build). */
  readonly colInfo?: string | undefined;
  /** Never given by the desktop store. */
  readonly rowVersion?: string | undefined;
  /** Only on a history snapshot, which is never writeable. */
  readonly historyInfo?: HistoryInfo | undefined;
  readonly isAnonymous?: boolean | undefined;
  readonly ltiContext?: LtiContext | undefined;
}

interface HistoryInfo {
  readonly createDate: number | string;
}

export interface DocumentSettings {
  readonly [key: string]: unknown;
}

/** A document as a tab of the page holds it. */
export interface LoadedDocument extends Omit<DocumentRecord, "data" | "settings" | "colInfo"> {
  readonly data: EditorModel;
  readonly originalFetchedDataJson: string;
  readonly settings: DocumentSettings;
  readonly colInfo?: ColInfo | undefined;
  /** New for every fetch, so that a reload mounts a new view. */
  readonly requestRandomKey: string;
  readonly fontFamilies?: readonly string[] | undefined;
  readonly lastOpenParams?: OpenParams | undefined;
  /** What was written in an earlier run and never reached the store. */
  readonly unsavedText?: UnsavedText | undefined;
}

export interface UnsavedText {
  readonly model: EditorModel;
  /** As the page's locale writes it. */
  readonly updatedAt: string;
}

export interface ColInfo {
  readonly writeable?: boolean | undefined;
  readonly snapshot?: unknown;
  readonly colModelLoaded?: boolean | undefined;
  readonly emptyModelAttachedToColInfo?: boolean | undefined;
  /** Why the service gives less than the link allows. */
  readonly message?: string | undefined;
  readonly [field: string]: unknown;
}

export interface LtiContext {
  readonly type: string;
  readonly session?: LtiSession | undefined;
  readonly [field: string]: unknown;
}

/** What one open request asked for; a reload repeats it. */
export interface OpenParams {
  /** For a history snapshot its `docKey`. */
  readonly docId: string;
  readonly newTab?: boolean | undefined;
  readonly byShared?: boolean | undefined;
  readonly ltiRequest?: LtiRequest | undefined;
  readonly byHistory?:
    | {
        readonly originalDocId: string;
        readonly docName: string;
        readonly createdDate: number | string;
      }
    | undefined;
}

interface LtiSession {
  /** The student whose work it is. */
  readonly ownerFullname?: string | undefined;
}

export interface LtiRequest {
  readonly type: string;
  readonly stdId?: string | undefined;
  readonly accessKey?: string | undefined;
  readonly session?: LtiSession | undefined;
}

/** The document of the selected tab as its view hands it out for saving. */
export interface DocumentInfo
  extends DocumentSharing,
    Pick<DocumentRecord, "rowVersion" | "historyInfo" | "ltiContext"> {
  readonly id: string;
  readonly name?: string | undefined;
  /** Absent while nothing is loaded. */
  readonly model?: EditorModel | undefined;
  readonly colInfo?: ColInfo | undefined;
  readonly ltiRequest?: LtiRequest | undefined;
  readonly saveHandler: DocumentSaveHandler;
  /** Takes the place of `saveHandler` while several people edit the document. */
  readonly externalSaveHandler?: { save(): Promise<unknown> } | undefined;
}

export interface DocumentSaveHandler {
  save(request: SaveRequest, context: SaveContext): Promise<SaveResult>;
}

export interface SaveRequest {
  readonly id: string;
  /** A text is sent as it is. */
  readonly model?: EditorModel | string | undefined;
  readonly ltiRequest?: LtiRequest | undefined;
  readonly rowVersion?: string | undefined;
}

export interface SaveContext {
  readonly isAnonymous: boolean;
  readonly byShared: boolean;
  readonly sharedLink?: string | undefined;
}

export interface SaveResult {
  readonly nextRowVersion?: string | undefined;
}

// Bodies and answers of single routes

export type ActiveDocumentAnswer =
  | { readonly status: "found-document"; readonly documentResponse: DocumentRecord }
  | {
      readonly status: "not-found" | "shared-not-available" | "not-found-in-shared-dir";
      readonly documentResponse?: undefined;
    };

/** An absent or null directory is the root. The new node stands last in it. */
export interface NewNodeBody {
  readonly name: string;
  readonly directoryId?: string | null | undefined;
}

export interface MoveNodesBody {
  readonly nodes: readonly TreeNodeRef[];
  readonly directoryId?: string | null | undefined;
}

export interface DeleteNodesBody {
  readonly idInfo: readonly TreeNodeRef[];
}

/** "none" when only documents were removed: the page drops them from its own tree. */
export type DeleteNodesAnswer = { readonly info: "none" } | TreeStructure;

export interface TreeInfoBody {
  readonly collapsedToggles: readonly CollapsedToggle[];
}

export interface CollapsedToggle {
  readonly id: string;
  readonly collapsed: boolean;
}

export interface HideQuickToolBarBody {
  readonly hideQuickToolBar: boolean;
}

export interface DocumentHistoryAnswer {
  readonly docs: readonly DocumentHistoryEntry[];
}

export interface DocumentHistoryEntry {
  /** Milliseconds since 1970. */
  readonly lastUpdated: number;
  readonly docKey: string;
}

export interface HistoryContentBody {
  readonly docName: string;
  readonly createDate: number | string;
}

export interface ImportArchiveAnswer {
  readonly tree: DocumentTreeNodes;
  /** What couldn't be read and isn't in the tree, in words. */
  readonly damaged: readonly string[];
}
