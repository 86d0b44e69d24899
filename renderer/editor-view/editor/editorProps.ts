import type { CSSProperties, ReactElement, ReactNode } from "react";
import type {
  CodeSectionConnector,
  CustomLanguageProvider,
} from "../../model/records/codeLanguageRecords.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type {
  BlockStyle,
  CursorRoute,
  EditorModel,
  PageSettings,
  SpellCheckLanguage,
} from "../../model/records/types.ts";
import type { MathTemplateProvider } from "../../services/MathTemplateProvider.ts";
import type { DialogHandler } from "../lazy/handlerRenderSelect.ts";
import type {
  AbsZoomPos,
  ChangeInfo,
  FoundInfo,
  MathTypeFuncs,
  MessageType,
  SpellCheckLoadingEvent,
} from "../types.ts";
import type { DocPersistableDataProvider } from "./EditorContextHandler.ts";
import type { MathEditor } from "./MathEditor.tsx";

/** Why the host is told of a model: an edit (none), or saved line sizes alone. */
export type ModelChangeReason = "size-cache" | undefined;

/** Restricts an editor to one kind of content. */
export type OneMode = "math-mode" | "diagram" | "code-section" | undefined;

export interface MathEditorProps {
  // The document
  /** A record of another identity is loaded as a new document, unless the editor reported it. */
  readonly model?: EditorModel | undefined;
  readonly selected?: CursorRoute | undefined;
  readonly onModelChanged?:
    | ((
        model: EditorModel,
        isOneLineChanged: boolean | undefined,
        reason: ModelChangeReason,
      ) => void)
    | undefined;
  readonly settings?: Partial<GeneralSettings> | undefined;
  /** Of a footnote: the editor of its document, to whose parts it can refer. */
  readonly noteOf?: MathEditor | undefined;

  // What may be done
  readonly oneMode?: OneMode;
  readonly readOnly?: boolean | undefined;
  readonly selectOnly?: boolean | undefined;
  readonly restrictedView?: boolean | undefined;
  /** Without it only an editor of one kind of content keeps to one line. */
  readonly multiline?: boolean | undefined;
  readonly plainTextOnly?: boolean | undefined;
  readonly disabledOnInit?: boolean | undefined;
  readonly inColMode?: boolean | undefined;
  readonly spellCheck?: boolean | undefined;
  readonly casEnable?: boolean | undefined;
  readonly footnoteEnabled?: boolean | undefined;
  readonly enableContextMenu?: boolean | undefined;
  readonly rootSymbolSupports?: readonly string[] | undefined;
  readonly mathModeAdditionalSymbolSupports?: readonly string[] | undefined;
  readonly textModeAdditionalSymbolSupports?: readonly string[] | undefined;
  readonly mathTemplatesDisable?: boolean | undefined;

  // Looks
  /** Of a field among others, for assistive technology. */
  readonly label?: string | undefined;
  readonly primary?: boolean | undefined;
  readonly className?: string | undefined;
  readonly style?: CSSProperties | undefined;
  readonly rootEditorStyle?: CSSProperties | undefined;
  readonly mathEditContainerStyle?: CSSProperties | undefined;
  readonly firstLinePrefix?: ReactNode;
  /** Gives the root the page's margins and width. */
  readonly deprecatedPageWidth?: number | undefined;
  readonly docZoomPercentage?: number | undefined;
  readonly mathFontSizeBase?: number | undefined;
  readonly hidden?: boolean | undefined;
  readonly deplayRenderEnabled?: boolean | undefined;
  readonly darkMode?: boolean | undefined;

  // Focus and caret
  readonly preventFocusOnCreated?: boolean | undefined;
  readonly shouldFocusOnCreated?: boolean | undefined;
  readonly preserveFocusOnModelChange?: boolean | undefined;
  readonly cursorHiddenOnLostFocus?: boolean | undefined;
  readonly mobileSelectionMark?: boolean | undefined;
  readonly onFocusStateChanged?: ((state: string) => void) | undefined;

  // Toolbar, items bar, suggestion box, messages
  readonly toolbarEnabled?: boolean | undefined;
  readonly toolbarBasic?: boolean | undefined;
  readonly toolbarMathOptionOnly?: boolean | undefined;
  readonly toolbarExportOptionsHide?: boolean | undefined;
  readonly hideUndoRedo?: boolean | undefined;
  readonly requestRenderToolbar?: ((toolbar: ReactElement) => void) | undefined;
  readonly itemsBarEnabled?: boolean | "component-specific" | undefined;
  readonly itemsBarHide?: boolean | undefined;
  readonly onItemsBarHide?: ((hidden: boolean) => void) | undefined;
  readonly requestRenderItemsBar?: ((itemsBar: ReactElement | null) => void) | undefined;
  readonly autoCompleteAsModal?: boolean | undefined;
  readonly insidePlotFunction?: boolean | undefined;
  readonly onRequestMsgBox?:
    | ((show: boolean, text?: string, type?: MessageType, option?: number | true) => void)
    | undefined;
  /** The editor has searched anew after an edit. */
  readonly onIncrementalFindInfoChanged?: ((found: FoundInfo) => void) | undefined;
  /** What stands over the page while the user searches it. */
  readonly getFindAndReplaceElement?: (() => Element | null) | undefined;

  // Services of the host
  readonly onUserSettingsChange?: MathTypeFuncs["onUserSettingsChange"];
  readonly requestSave?: (() => void) | undefined;
  readonly requestLocalFonts?: MathTypeFuncs["requestLocalFonts"];
  readonly onRequestPrintExercise?: MathTypeFuncs["requestPrintExercise"];
  readonly requestRenderDiagramExtraControls?: MathTypeFuncs["requestRenderDiagramExtraControls"];
  readonly requestDgExternalConnector?: MathTypeFuncs["requestDgExternalConnector"];
  readonly requestDocumentInfoCompClss?: MathTypeFuncs["requestDocumentInfoCompClss"];
  readonly requestColInfoCompClss?: MathTypeFuncs["requestColInfoCompClss"];
  readonly customLanguageProvider?: CustomLanguageProvider | undefined;
  /** For an editor of one code section: what language the code is in. */
  readonly codeSectionConnector?: CodeSectionConnector | undefined;
  readonly docPersistableDataProvider?: DocPersistableDataProvider | undefined;
  readonly mathTemplateProvider?:
    | Pick<MathTemplateProvider, "getTemplates" | "saveTemplates">
    | undefined;
  readonly onPageSettingChange?: ((settings: PageSettings) => void) | undefined;
  readonly onSpellCheckLoadingEvent?:
    | ((language: SpellCheckLanguage, event: SpellCheckLoadingEvent) => void)
    | undefined;
  readonly onRequestDicManager?: (() => void) | undefined;
  readonly onColEvent?:
    | ((event: { readonly type: string; readonly [key: string]: unknown }) => void)
    | undefined;
  readonly onUndoRequest?: (() => void) | undefined;
  readonly onRedoRequest?: (() => void) | undefined;
  readonly onMountedProcessed?: (() => void) | undefined;
}

export interface ContextMenuShowInfo {
  readonly pos: AbsZoomPos;
  /** Of a menu opened by touch: false until the finger is lifted. */
  readonly touchRelease?: boolean | undefined;
}

/** A handler adds what it shows, in its own file. */
export interface MathEditorState {
  readonly mainModel: EditorModel;
  readonly mainSelected?: CursorRoute | undefined;
  readonly extendedMainSelected?: CursorRoute | undefined;
  readonly docEnabled: boolean;
  readonly contextMenuShowInfo?: ContextMenuShowInfo | null | undefined;
  /** The composite or element that the next Backspace or Delete removes. */
  readonly confirmDeleted?: CursorRoute | null | undefined;
  /** The style that the next typed text takes. */
  readonly temporarySelectedBlockStyle?: BlockStyle | undefined;
  readonly requestRenderer?: DialogHandler | null | undefined;
  /** Of the changes that have led from the state before to this one. */
  readonly changeInfo: ChangeInfo;
}
