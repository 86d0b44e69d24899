// The records and services that an editor shares with its blocks and its handlers.
import type { ComponentClass, ComponentType, CSSProperties, ReactElement, ReactNode } from "react";
import type { LineNumber } from "../model/numbering/LineNumberingTracker.ts";
import type { CslStyleRef } from "../model/records/citationRecords.ts";
import type {
  CodeSectionConnector,
  CustomLanguageProvider,
  CustomLanguageSettings,
} from "../model/records/codeLanguageRecords.ts";
import type {
  Block,
  BlockStyle,
  BracketSettings,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
  MathFontFamilyId,
  PageSection,
  PageSettings,
  PrintedPageSize,
  StripInfo,
  TagInfo,
  TextDirection,
  TextFontKey,
  TheoremInfo,
  UserShortcut,
} from "../model/records/types.ts";
import type { ListItemDefaults } from "../model/styles/liDefaultsService.ts";
import type { ColorPickerSettings } from "../ui/pickers/PresetColorPicker.tsx";
import type { MathEditorProps } from "./editor/editorProps.ts";
import type { HistoryEntry } from "./editor/handlers.ts";
import type { MathEditor, SelectedDiagram } from "./editor/MathEditor.tsx";
import type { MovableBlocks } from "./movableBlocks.tsx";

// Geometry. A Zoom record is in unzoomed document pixels from the editor's top left corner.

export interface DocZoomContainer {
  zoomRatio: number;
  /** Called when the ratio changes, by which no line is drawn again. */
  readonly followers?: Set<() => void>;
  mtElement: HTMLElement | null;
  getMtLefTop(): { left: number; top: number };
}

export interface ZoomPos {
  readonly left: number;
  readonly top: number;
  readonly zc: DocZoomContainer;
}

export interface ZoomRect extends ZoomPos {
  readonly right: number;
  readonly bottom: number;
}

export interface AbsZoomPos {
  readonly absLeft: number;
  readonly absTop: number;
  readonly zc: DocZoomContainer;
}

export type MoveDirection = "up" | "down" | "left" | "right";

/** The key that has brought the caret to its place: an arrow, or one that leads to a line's edge. */
export type CaretMove = MoveDirection | "start" | "end";

/** A caret position over the rendered elements. */
export interface CursorPosition {
  readonly type: "cursor-position";
  readonly line: HTMLElement;
  readonly lineIndex: number;
  readonly charIndex: number;
  readonly editor: HTMLElement;
  readonly direction?: CaretMove | undefined;
  readonly maxRelativeXAxisPosition?: ZoomPos | undefined;
  readonly requestGeoPos?: ZoomPos | undefined;
  readonly prevPos?: PreviousCaret | undefined;
}

export interface PreviousCaret {
  readonly pos: ZoomPos;
  readonly positionType: string;
}

/** A search landed on a line that is not rendered yet. */
export interface LazyPosition {
  readonly type: "lazy";
}

/** Caret hints that a change passes to the next computation of the caret. */
export interface CursorContext {
  readonly direction?: CaretMove | undefined;
  readonly maxRelativeXAxisPosition?: ZoomPos | undefined;
  readonly requestGeoPos?: ZoomPos | undefined;
  readonly prevPos?: PreviousCaret | undefined;
}

// The queue of work that needs the rendered elements

export type BatchCommand =
  (() => unknown) | { readonly promise: Promise<unknown> } | SteppedCommand;

/** Yields what it has changed and must see on the page before it goes on, or nothing. */
export type RedrawSteps = Generator<Promise<unknown> | undefined, void>;

/**
 * Measures and changes one line or block in turn. Those that follow each other in the queue go on
 * together, step by step: the page is laid out once for each step and not for each of them.
 */
export interface SteppedCommand {
  readonly steps: () => RedrawSteps;
  /** How many lines are around it: what is inside comes first. */
  readonly getDepth: () => number;
}

/** What the queue keeps on the components whose commands it holds. */
export interface BatchInstance {
  queueCount?: number;
  queuedCommand?: [command: BatchCommand, cancelled: boolean] | null;
  willComponentUnmount?: boolean;
}

export interface BatchUpdater {
  /** Runs after the current render, in order; a promise it returns is awaited. With `dedupe` only
   * the newest command of the instance runs. */
  push(command: BatchCommand, instance?: BatchInstance, dedupe?: boolean): void;
  /** Runs after all plain commands; always deduplicated per instance. */
  pushToEnd(command: BatchCommand, instance?: BatchInstance): void;
  processMount(): void;
  isBusy(): boolean;
  processOnly(tag?: string): Promise<void>;
  requestExtraCycle(run: () => void): void;
  withinDelayRenderNonBusy(
    run: (process: () => Promise<void>) => Promise<void> | void,
    options?: { cancel?: () => void },
  ): void;
  requestBusyOfDelayRender<T>(
    run: (process: (tag?: string) => Promise<void>) => Promise<T>,
  ): Promise<T>;
  waitFree(): Promise<void>;
  getPendingUpdate(): Promise<void> | undefined;
}

/** The per-editor service object that every block view finds in its context. */
export interface FixedContextHandler {
  getMtFuncs(): MathTypeFuncs;
  getBatchUpdater(): BatchUpdater;
  getCodeSectionFontSize(): number;
  isDarkMode(): boolean;
  getOutlineSelected(): string;
  getDefaultBorderColor(): string;
  getMainThemeColor(): string;
  getTextCursorColor(): string;
  getMathCursorColor(): string;
  getSelectedMathBg(): string;
  createPersistentData<T>(scope: string, key: string, initial: T): PersistentData<T>;
}

export interface PersistentData<T> {
  get(): T;
  set(value: T): T;
}

/** The one context value of an editor's component tree. */
export interface EditorContextValue {
  readonly fixedContextHandler: FixedContextHandler;
  /** The base math font size in pixels, which blocks multiply by their `fontSizeRatio`. */
  readonly mathFontSizeBase: number;
  readonly fontSizeBase: number;
  readonly baseMathModeFontFamily: MathFontFamilyId;
}

export type MessageType = "info" | "warning" | "error";

/** The places of the editor's toolbar. What is selected decides which of them show. */
export type ToolbarSlot =
  "LineSettings" | "TableSettings" | "SelectionSettings" | "DiagramSettings";

export type ToolbarRenderRequest =
  | { readonly type: "add"; readonly key: ToolbarSlot; readonly component: ReactElement }
  | { readonly type: "remove"; readonly key: ToolbarSlot };

/** How the dictionary of a language comes in. */
export type SpellCheckLoadingEvent =
  | {
      readonly type: "dic-loading-result";
      /** The numbers are bytes. */
      readonly data:
        | "started"
        | "hunspell-loading"
        | { readonly loaded: number; readonly total: number };
    }
  | {
      readonly type: "spell-check-loaded-result";
      readonly status: "ok" | "error";
      readonly errMsg?: string | undefined;
    };

/** What the user chose in an editor for all documents, or for new ones. */
export type UserSettingsChange =
  | { readonly type: "preset-colors"; readonly colors: readonly string[] }
  | { readonly type: "list-defaults"; readonly liDefaults: ListItemDefaults }
  | { readonly type: "default-page-section"; readonly pageSection: PageSection }
  | { readonly type: "custom-languages"; readonly languages: CustomLanguageSettings }
  | { readonly type: "default-theorems"; readonly theoremInfo: TheoremInfo }
  | {
      readonly type: "default-page";
      readonly pageSettings: PageSettings;
      readonly theoremInfo: TheoremInfo | undefined;
    }
  | { readonly type: "ignored-words"; readonly ignoreWords: string }
  | { readonly type: "input-shortcuts"; readonly inputShortcuts: readonly UserShortcut[] };

export type DocumentStatus = "saved" | "saving" | "unsave" | "error";

/** Draws its child with what the host knows of the document: whether it is saved, and its name. */
export type DocumentInfoComponent = ComponentType<{
  readonly children: (status: DocumentStatus, name: string) => ReactNode;
}>;

/**
 * The table of services that every block lives on (`getMtFuncs`). A feature declares its own calls
 * beside the handler that answers them, in `forBlocks`; those that lower floors make, too, are
 * optional, because not every editor has every feature.
 */
export interface MathTypeFuncs extends CoreFuncs {
  // What lines ask of features
  /** The tag of an equation; where the caret is, also the place to switch one on. */
  renderLineTag?(place: TaggablePlace): ReactNode;
  /** Brings a block into view that the caret doesn't stand in. */
  scrollToBlock?(block: HTMLElement): void;
}

/** What the editor itself answers. An entry that comes from the host may be absent. */
export interface CoreFuncs {
  // Toolbar, items bar, messages
  requestRenderToolBarComponent(request: ToolbarRenderRequest): void;
  requestRenderItemsBarComponent(element: ReactElement | null, options?: unknown): void;
  showMessage(text: string, type: MessageType, option?: number | true): void;
  requestPrintExercise?: ((exerciseId: string) => void) | undefined;
  requestLocalFonts?: (() => Promise<readonly string[]>) | undefined;
  requestColorPickerSettings(): ColorPickerSettings;

  // The editor
  getEditorInfo(): EditorInfo;
  getMathTypeClss(): ComponentClass<MathEditorProps>;
  getMathTypeHtmlElement(): HTMLElement | null;
  getDocumentEditor(): MathEditor;
  getOneMode(): string | undefined;
  getDocZoomContainer(): DocZoomContainer;
  getBatchUpdater(): BatchUpdater;
  isReadOnly(): boolean;
  allowEdit(): boolean;
  isMathTypeFocused(): boolean;
  requestMathTypeFocus(): void;
  inColMode(): boolean;
  getMtSettings(): MathEditorProps["settings"];
  onUserSettingsChange?: ((change: UserSettingsChange) => Promise<void>) | undefined;
  requestSave(): void;
  raiseMtColEvent(event: { readonly type: string; readonly [key: string]: unknown }): void;

  // Model and selection
  getCurrentRootModel(): EditorModel;
  setCurrentRootModel(model: EditorModel): void;
  getJointSelected(): CursorRoute | undefined;
  selectFromPos(element: HTMLElement, event: MouseEvent | TouchEvent, info?: ChangeInfo): void;
  requestDelete(): void;
  requestUndo(): void;
  canRedo(): boolean;

  // Settings of the document
  getPageSettings(): PageSettings;
  getTheoremInfo(): TheoremInfo | undefined;
  setPrintedPageSize(size: PrintedPageSize): void;
  addRecentCslStyle(style: CslStyleRef): void;
  getBracketSettings(): BracketSettings;
  getBaseTextModeFont(): TextFontKey;
  getBaseTextModeFontSize(): number;
  getSubMathFont(): string;
  getbaseMathModeFontFamily(): MathFontFamilyId;

  // Diagrams and code sections
  registerDiagram(diagram: unknown): void;
  unregisterDiagram(diagram: unknown): void;
  registerSelectDiagramInstance(selected: boolean, diagram: SelectedDiagram): void;
  requestDgExternalConnector?: (() => unknown) | undefined;
  requestRenderDiagramExtraControls?: ((element: ReactNode) => void) | undefined;
  getCodeSectionEventConnector(): CodeSectionConnector | undefined;
  getCustomLanguageProvider(): CustomLanguageProvider | undefined;
  refreshCodeSectionLanguages(): void;
  requestDocumentInfoCompClss?: (() => DocumentInfoComponent) | undefined;
  requestColInfoCompClss?: (() => unknown) | undefined;
  requestDocumentActualHeight(): number;
  drawForPaper(isForPaper: boolean): void;

  // Lazy rendering
  shouldUseOpmEditArea(): boolean;
  notifyLinesDrawn(): void;
}

/** A displayed line, a cell of aligned equations, or a whole equation of several lines. */
export interface TaggablePlace {
  readonly tagPosition: "line" | "editarea" | "block";
  readonly tagInfo: TagInfo | undefined;
  readonly isSelected: boolean;
  readonly fontSizeRatio: number | undefined;
  readonly onTagInfoChanged: (tagInfo: TagInfo | undefined) => void;
}

interface EditorInfo {
  readonly scrollSelector: HTMLElement | string;
  readonly isReadOnly: boolean;
  readonly selectOnly: boolean;
}

// What an editor tells and asks

/**
 * What whoever changes the text or moves the caret wants of the steps behind the render. It travels
 * with the change, from a block or a key through the editor's state to the render that shows it.
 */
export interface ChangeInfo {
  /** Without it quick changes are one step to undo. */
  readonly undo?: UndoRole | undefined;
  /** The state with the typed signs, of which the program has made something else. */
  readonly asTyped?: HistoryEntry | undefined;
  /** Whoever made the change keeps the focus. */
  readonly focusAcquired?: boolean | undefined;
  readonly preventScroll?: boolean | undefined;
  /** Who has made the change and knows of it already: it isn't reported. */
  readonly from?: "host" | "other person" | undefined;
  readonly isOneLineChanged?: boolean | undefined;
  readonly cursorContext?: CursorContext | undefined;
  /** Left and Right go on with their way back. */
  readonly surpressClearCursorHistory?: boolean | undefined;
  /** Undoes what the change has moved on the screen; once it is drawn, and once it is measured. */
  readonly keepText?: (() => void) | undefined;
  /** Also where the document can only be read: what shows changes, not what is written. */
  readonly force?: boolean | undefined;
}

type UndoRole =
  /** A step by itself, however quickly others come before and after it. */
  | "own-step"
  /** It takes letters away, as those before it have done: a step apart from what was typed before. */
  | "removal"
  /** A block's buttons or its dialog have made it: quick ones are one step, apart from typed text. */
  | "by-block"
  /** Undo doesn't take it back by itself. */
  | "none"
  /** It takes back what was only begun, or goes on with it: undo doesn't know of that state. */
  | "taken-back"
  /** Undo or redo brings back what was there. */
  | "restored";

/** A changed document with all that is wanted of it. Without a caret, caret and selection stay. */
export interface Change extends ChangeInfo, Partial<EditorChangeInfo> {
  readonly model: EditorModel;
}

export interface SelectionInfo extends ChangeInfo {
  readonly isExtendingSelection?: boolean | undefined;
  /** Collects the full route and moves no selection. */
  readonly gatheredSelectedArr?: CursorRoute[] | undefined;
}

/** What an operation of the input side wants done; the editor's `handleResult` applies it. */
export type KeyHandledResult = KeyResultDetails &
  ({ [A in KeyAction]: { action: A; data: KeyActionData[A] } }[KeyAction] | PlainKeyResult);

interface PlainKeyResult {
  action?: PlainKeyAction | null | undefined;
  data?: undefined;
}

interface KeyResultDetails {
  editorChangeInfo?: EditorChangeInfo | undefined;
  /** Of the change or the caret move that comes of it. */
  changeInfo?: ChangeInfo | undefined;
  /** Tells the user what didn't go in as it was. */
  message?: string | undefined;
  isOneLineChanged?: boolean | undefined;
  keyInfo?: KeyInfo | undefined;
  cursorPos?: CursorPosition | undefined;
  clearSelectedBullets?: boolean | undefined;
}

/** The actions that come with data of their own. */
interface KeyActionData {
  ModelCursorPosition: { readonly toSelected: CursorRoute; readonly selection: boolean };
  Selection: { readonly fromSelected: CursorRoute; readonly toSelected: CursorRoute };
  SetSelected: CursorRoute;
  SetStyle: EditorModel;
  SetLineStyle: EditorModel;
  SetTemporarySelectedBlockStyle: BlockStyle;
  ConfirmDelete: CursorRoute;
  RequestImageLibrary: { readonly isInlineImage: boolean };
}

type KeyAction = keyof KeyActionData;

type PlainKeyAction =
  | "DataOrCursorSelectedInfoChanged"
  | "UndoRedo"
  | "CursorChagnedFromCharId"
  | "StepOut"
  | "InsertRowColumnIndication"
  | "StopComposition"
  | "ExternalUndoRequest"
  | "ExternalRedoRequest";

export interface EditorChangeInfo {
  readonly model: EditorModel;
  readonly selected: CursorRoute | undefined;
  readonly extendedSelected?: CursorRoute | undefined;
}

export interface KeyInfo {
  readonly selection?: boolean | undefined;
  readonly clearHiddenIputText?: boolean | undefined;
  readonly ctrlKey?: boolean | undefined;
  /** The key is held down, and this is not its first stroke. */
  readonly isRepeated?: boolean | undefined;
  readonly noPreventDefault?: boolean | undefined;
  readonly event?: Event | undefined;
}

// Props that travel down the rendered tree

export interface DiagramTextInfo {
  readonly [key: string]: unknown;
}

/** Props that an area hands to its lines and a line to its blocks, unchanged. */
interface InheritedProps {
  readonly fontSizeRatio?: number | undefined;
  readonly fracLevel?: number | undefined;
  readonly stripInfo?: StripInfo | undefined;
  readonly dgTextInfo?: DiagramTextInfo | undefined;
  readonly renderContext?: string | undefined;
  readonly displayMode?: boolean | undefined;
  readonly isFirstMathModeLevel?: boolean | undefined;
  readonly noSpacingRule?: boolean | undefined;
  readonly textDecoration?: string | undefined;
  readonly textDirection?: TextDirection | undefined;
}

export interface EditAreaProps extends InheritedProps {
  readonly data: EditorModel;
  readonly selected?: CursorRoute | undefined;
  readonly extendedSelected?: CursorRoute | undefined;
  readonly onDataChanged?: ((editor: EditorModel, info?: ChangeInfo) => void) | undefined;
  readonly onSelectedChanged?: ((route: CursorRoute, info?: SelectionInfo) => void) | undefined;
  readonly id?: string | undefined;
  readonly keyName?: string | undefined;
  readonly className?: string | undefined;
  readonly style?: CSSProperties | undefined;
  readonly mgTopEm?: number | undefined;
  readonly mgBottomEm?: number | undefined;
  readonly showBorder?: boolean | undefined;
  readonly borderIfEmpty?: boolean | undefined;
  readonly showBorderOnSelected?: boolean | undefined;
  readonly readOnly?: boolean | undefined;
  readonly isTextMode?: boolean | undefined;
  readonly rootLevel?: boolean | undefined;
  readonly noAreaContainer?: boolean | undefined;
  readonly optimizeForOneLine?: boolean | undefined;
  readonly allowTag?: boolean | undefined;
  readonly allowEditorTag?: boolean | undefined;
  /** The caret is in another area of the equation that the tag belongs to. */
  readonly isEditorTagSelected?: boolean | undefined;
  readonly pageSection?: PageSection | undefined;
  readonly renderAsPlainText?: boolean | undefined;
  readonly inTableOfContent?: boolean | undefined;
  readonly lineStyle?: CSSProperties | undefined;
  readonly firstLinePrefix?: ReactNode;
}

/** The mounted edit area of an element. */
export interface ChildArea {
  readonly editor: HTMLElement | null;
}

/** What a composite view gives the edit area of one of its elements. */
export interface ChildEditAreaProps extends InheritedProps {
  readonly data: EditorModel;
  readonly id: string;
  readonly keyName: string;
  readonly selected?: CursorRoute | undefined;
  readonly showBorder?: boolean | undefined;
  readonly onDataChanged: (editor: EditorModel, info?: ChangeInfo) => void;
  readonly onSelectedChanged: (route: CursorRoute, info?: SelectionInfo) => void;
  readonly ref: (area: ChildArea | null) => void;
}

/** The place of a line among the items and headings of its area; nothing for other lines. */
export type LineInfo = Partial<LineNumber>;

/** What any line view reads, whoever gives it its line. */
export interface LineViewProps extends InheritedProps {
  readonly spaceResolved?: ResolvedSpacing | undefined;
  readonly selected?: CursorRoute | undefined;
  readonly extendedSelected?: CursorRoute | undefined;
  readonly isFirstLine?: boolean | undefined;
  readonly isLastLine?: boolean | undefined;
  readonly rootLevel?: boolean | undefined;
  readonly isTextMode?: boolean | undefined;
  readonly parentEditAreaId?: string | undefined;
  readonly storeCacheSize?: boolean | undefined;
  /** Draws the blocks that keep their view when they move to another line. */
  readonly movableBlocks?: MovableBlocks | undefined;
  readonly pageSection?: PageSection | undefined;
  readonly allowTag?: boolean | undefined;
  readonly renderAsPlainText?: boolean | undefined;
  readonly inTableOfContent?: boolean | undefined;
  readonly firstLinePrefix?: ReactNode;
  readonly style?: CSSProperties | undefined;
}

export interface EditLineProps extends LineViewProps {
  readonly line: LineModel;
  readonly lineInfo: LineInfo;
  /** In place of the index, which changes for all lines behind a new one. */
  readonly findLineIndex: (line: LineModel) => number;
  readonly onChildDataChanged?: (
    lineIndex: number,
    blockIndex: number,
    charIndex: number,
    block: Block,
    info?: ChangeInfo,
  ) => void;
  readonly onDataChanged?: (lineIndex: number, line: LineModel, info?: ChangeInfo) => void;
  readonly onChildSelectedChanged?: (
    lineIndex: number,
    blockIndex: number,
    charIndex: number,
    route: Partial<CursorRoute>,
    info?: SelectionInfo,
  ) => void;
}

export interface ResolvedSpacing {
  readonly beforeSpacingSet: number;
  readonly afterSpacingSet: number;
}

/** What a line gives the view of each composite and single block. */
export interface CompositeViewProps<B extends Block = CompositeBlock> extends InheritedProps {
  readonly data: B;
  readonly selected?: CursorRoute | undefined;
  readonly extendedSelected?: CursorRoute | undefined;
  readonly onDataChanged: (block: B, info?: ChangeInfo) => void;
  readonly onSelectedChanged: (route: Partial<CursorRoute>, info?: SelectionInfo) => void;
  readonly isRootLine?: boolean | undefined;
  readonly isLineParentTextMode?: boolean | undefined;
  readonly isLastBlock?: boolean | undefined;
  readonly lineSelected?: boolean | undefined;
  readonly allowTag?: boolean | undefined;
  /** Spacing classes that the line computed for the block. */
  readonly customDataStr?: string | undefined;
  /** The line draws one line along this block and others, from and to these anchors. */
  readonly ruleEnds?: string | undefined;
  readonly previousBlockInfo?: PreviousBlockInfo | undefined;
}

export interface PreviousBlockInfo {
  readonly block: Block;
  readonly category?: string | undefined;
  readonly isOperatorName?: boolean | undefined;
}

/** How outside code reaches the view behind a rendered element. */
export interface ViewElement<View = unknown> extends HTMLElement {
  componentInstance?: View;
}

// Find and replace

/** What a search looks through: the prose of a document, or its mathematics. */
export type FindMode = "plain-text" | "math-mode";

/** A search or a replacement; blocks are of mathematics. */
export type FindInput = string | readonly Block[];

export interface FoundInfo {
  readonly result: { readonly total: number };
  /** Of the match that the user is at, from 0. */
  readonly index?: number | undefined;
  /** How many matches the change before this search has replaced at once. */
  readonly replaced?: number | undefined;
  /** What doesn't show, and Replace All would replace all the same. */
  readonly unseen?:
    | {
        readonly total: number;
        readonly kind: "figures" | "footnotes" | "folded text" | "header/footer" | "hidden text";
      }
    | undefined;
}

// Writing together

/** Another person who has the document open. */
export interface Party {
  readonly siteId: number;
  readonly displayName: string;
}

/** Where that person's caret and the other end of their selection are. */
export interface RemoteCursor {
  readonly siteId: number;
  readonly selected: CursorRoute;
  readonly extendedSelected?: CursorRoute | undefined;
}
