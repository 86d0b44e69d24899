// The records that documents consist of. Every floor reads them; only operations of this folder
// make new ones. They stay plain data: views may attach run-time caches under keys that begin
// with "___", nothing else is ever written in place.

import type { SelectionRange } from "../edit/SelectionRange.ts";
import type { CiteSettings } from "./citationRecords.ts";
import type { CitedSources } from "./citedSources.ts";

/** A record under construction, before anybody else has seen it. */
export type Mutable<T> = { -readonly [K in keyof T]: T[K] };

/** An editable area: the document, a table cell, an element of a composite, a diagram label. */
export interface EditorModel {
  readonly id: string;
  /** Never empty; an empty editor has one line without blocks. */
  readonly lines: readonly LineModel[];
  readonly tagInfo?: TagInfo | undefined;

  // Table cells
  readonly style?: CellStyle | undefined;
  readonly hidden?: boolean | undefined;
  readonly colSpan?: number | undefined;
  readonly rowSpan?: number | undefined;

  // Diagram labels
  /** Where the label stands; `LabelShape` of the diagrams knows the rest. */
  readonly shape?: { readonly data: { readonly p: Point } } | undefined;
  readonly isTextMode?: boolean | undefined;
  readonly isMathDisplayMode?: boolean | undefined;
  readonly isInGroup?: boolean | undefined;
  readonly xyMatrixOwnerId?: string | undefined;
  readonly xyMatrixRole?: "cell" | "label" | undefined;
  readonly xyMatrixHidden?: boolean | undefined;

  // The document root only
  readonly version?: number | undefined;
  readonly prevVersion?: number | undefined;
  readonly ___version?: number | undefined;
  /** Damaged parts were left out when it was read. */
  readonly ___hasLost?: boolean | undefined;
  readonly theoremInfo?: TheoremInfo | undefined;
  readonly pageSettings?: PageSettings | undefined;
  readonly automaticNumbering?: boolean | undefined;
  readonly av?: number | undefined;
  readonly delayRenderCache?: DelayRenderCache | undefined;
  /** By id. Deleted notes stay, so that undo and other versions find them. */
  readonly annotations?: { readonly [id: string]: DocumentNote } | undefined;
}

/** A reader's comment in the margin. The flag "annotation:" and its id mark what it belongs to. */
export interface DocumentNote {
  readonly id: string;
  /** Empty until it is first written. */
  readonly text: string;
  readonly backgroundColor: string;
  readonly textColor: string;
  /** Milliseconds since 1970, as is `updatedAt`. */
  readonly createdAt: number;
  readonly updatedAt: number;
  readonly deleted?: boolean | undefined;
}

export interface LineModel {
  readonly id: string;
  readonly blocks: readonly Block[];
  readonly style?: LineStyle | undefined;
  readonly tagInfo?: TagInfo | undefined;
  /** Of a heading, for references in LaTeX, as are those of blocks and tags. */
  readonly label?: string | undefined;
  /** The line was switched to right-to-left automatically. */
  readonly rtla?: boolean | undefined;
  /** Classes and style of lines that are built for display only. */
  readonly customCn?: string | undefined;
  readonly customViewStyle?: object | undefined;
}

export type Block = TextBlock | SingleBlock | CompositeBlock | UnknownCommandBlock;

export interface TextBlock {
  readonly type?: undefined;
  readonly id: string;
  readonly text: string;
  readonly style?: BlockStyle | undefined;
}

/** One symbol such as a stretchy delimiter. */
export interface SingleBlock {
  readonly type: "single";
  readonly id: string;
  readonly text: string;
  readonly style?: BlockStyle | undefined;
  /** The delimiter stands at its natural size; it is written without "\left" or "\right". */
  ___normal?: boolean | undefined;
}

export interface CompositeBlock {
  readonly type: "composite";
  readonly id: string;
  /** The command, such as `\frac`. */
  readonly text: string;
  readonly elements: ElementMap;
  readonly style?: BlockStyle | undefined;
  readonly displayMode?: boolean | undefined;
  readonly isInline?: boolean | undefined;
  readonly row?: number | undefined;
  readonly column?: number | undefined;
  readonly tagInfo?: TagInfo | undefined;
  readonly refTagId?: string | undefined;
  /** The reference is to all equations that share a number, so it shows no letter behind it. */
  readonly isGroupRef?: boolean | undefined;
  /** What a reference showed in the document that it was copied from. */
  readonly copiedText?: string | undefined;
  readonly theoremKey?: string | undefined;
  readonly label?: string | undefined;
  readonly fnLines?: readonly LineModel[] | undefined;
  /** What a folded group keeps out of sight. */
  readonly hiddenData?: EditorModel | undefined;
}

interface UnknownCommandBlock {
  readonly type: "unknown-command";
  readonly id: string;
  readonly text: string;
  readonly style?: BlockStyle | undefined;
}

/** In the order of insertion, which is the order in the saved text. A switched-off optional
 * element may keep its key without a value. */
export type ElementMap = { readonly [key: string]: EditorModel | undefined };

/** An equation tag; it shows when `type` is set and is not "none". */
export interface TagInfo {
  readonly type?: string | undefined;
  /** References name the tag by it. */
  readonly tagId?: string | undefined;
  readonly label?: string | undefined;
  /** What a tag of the user's own shows; "${count}" in it stands for the number. */
  readonly tagName?: string | undefined;
  /** Automatic tags of one group share a number and are told apart by letters. */
  readonly group?: string | undefined;
  /** The number that the counting goes on from. */
  readonly resetNumber?: number | undefined;
  /** Lies over the style of all tags. */
  readonly style?: BlockStyle | undefined;
  readonly [field: string]: unknown;
}

// Styles

export type ColorValue =
  | string
  | readonly [red: number, green: number, blue: number]
  | readonly [red: number, green: number, blue: number, alpha: number];

/** A LaTeX size command, a factor of the base size, or pixels. */
export type FontSizeValue =
  | string
  | { readonly fType?: "" | undefined; readonly value: number }
  | { readonly fType: "absolute"; readonly value: number };

export type AnnotationKey = `annotation:${string}`;

export interface BlockStyle {
  readonly isBold?: boolean | undefined;
  readonly isItalic?: boolean | undefined;
  /** false and null mean "explicitly none" and override an inherited decoration. */
  readonly textDecoration?: "underline" | "line-through" | "none" | false | null | undefined;
  readonly fontName?: TextFontKey | undefined;
  readonly fontSize?: FontSizeValue | undefined;
  readonly color?: ColorValue | undefined;
  readonly bgColor?: ColorValue | undefined;
  readonly hyperLink?: string | undefined;
  readonly mathType?: string | undefined;
  readonly mathModeType?: "\\displaystyle" | "\\textstyle" | undefined;
  readonly [annotation: AnnotationKey]: boolean | undefined;
}

/** A key of the text font table, or a font installed on the machine. */
export type TextFontKey = string | { readonly name: string };

export type ListType = "order" | "unorder" | "section" | "none" | readonly string[];
export type LineAlign = "left" | "center" | "right" | "justify";
export type TextDirection = "ltr" | "rtl";

export interface LineStyle {
  readonly listType?: ListType | undefined;
  readonly indentIndex?: number | undefined;
  readonly listTypeSkip?: boolean | undefined;
  readonly listItemResetIndex?: number | undefined;
  readonly listBulletStyle?: BlockStyle | undefined;
  readonly align?: LineAlign | undefined;
  readonly textDirection?: TextDirection | undefined;
  readonly lineHeightEm?: number | undefined;
  readonly pSpacing?: ParagraphSpacing | undefined;
  readonly [annotation: AnnotationKey]: boolean | undefined;
}

// Tables

export interface CellStyle {
  readonly [key: string]: unknown;
}

/** A table-like composite: one cell per grid position under the key "row_column". */
export interface TabularBlock extends CompositeBlock {
  readonly row: number;
  readonly column: number;
  /** Pixels in `\table`, centimetres in `\latex-table`; an entry without value is automatic. */
  readonly columnWidths?: readonly (number | null | undefined)[] | undefined;
  readonly rowHeights?: readonly (number | null | undefined)[] | undefined;
  /** Rules of `\latex-table`; `\array` lists the indexes at which a rule stands. */
  readonly hLines?: readonly (TableRuleLine | number | null | undefined)[] | undefined;
  readonly vLines?: readonly (TableRuleLine | number | null | undefined)[] | undefined;
  readonly tableWidth?: "full-width" | undefined;
}

export interface TableRuleLine {
  readonly nOfLines?: number | undefined;
  readonly borders?: readonly boolean[] | undefined;
  readonly booktabRule?: boolean | undefined;
}

// Places in a document

/** A path from the document root to a position; one level per editor on the way down. */
export interface CursorRoute {
  readonly lineIndex: number;
  /** Counts grapheme clusters of text blocks, and one for every other block. */
  readonly charIndex: number;
  readonly key?: string | undefined;
  readonly selected?: CursorRoute | undefined;
  /** Several cells of the table at this position, in place of `key`. */
  readonly keys?: readonly string[] | undefined;
  /** The block itself is selected as an object. */
  readonly controlled?: boolean | undefined;
  readonly listTypeSelect?: "all" | "level" | "single" | undefined;
  readonly controlSelectedInfo?: ControlSelectedInfo | undefined;
  readonly columnDeleteSelected?: boolean | undefined;
}

export interface ControlSelectedInfo {
  readonly selectedIds?: readonly string[] | undefined;
  readonly subSelection?: unknown;
}

// Geometry, in unzoomed CSS pixels with y growing downwards; angles in degrees

export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Box {
  readonly p1: Point;
  readonly p2: Point;
}

export interface ShapeRect extends Box {
  readonly rotation?: number | undefined;
  readonly skewX?: number | undefined;
  readonly flipX?: boolean | undefined;
}

// Document-wide settings on the root

/** The saved sizes of rendered lines: edit area id, then line id. */
export interface DelayRenderCache {
  av?: number | undefined;
  /** Earlier versions marked lines that were always to be drawn with "d". */
  map: { [editAreaId: string]: { [lineId: string]: LineSizeInfo | "d" } };
}

export interface LineSizeInfo {
  readonly w: number;
  readonly h: number;
  readonly bl?: number | undefined;
}

export interface TheoremInfo {
  readonly theorems?: readonly TheoremDefinition[] | undefined;
  readonly theoremContentStyle?: { readonly isItalic?: boolean | undefined } | undefined;
}

export interface TheoremDefinition {
  readonly key: string;
  readonly name: string;
  readonly env: string;
  readonly ignoreNumbering?: boolean | undefined;
  readonly numeringType?: "default" | "share" | "section" | "with" | undefined;
  readonly shareWith?: string | undefined;
  readonly nestedWith?: string | undefined;
  readonly section?: "section" | "subsection" | "subsubsection" | undefined;
  readonly style?: BlockStyle | undefined;
  readonly countTemplate?: string | undefined;
  readonly countPaddings?: { readonly left: number; readonly right: number } | undefined;
  readonly italicContent?: "true" | "false" | undefined;
}

export type MathFontFamilyId =
  "Asana" | "LatinModern" | "ThickerLm" | "Sans" | "Fira" | "StixTwo" | "Libertinus";

/** As stored: only what was ever set. Readers take the merged record of `pageSettingsDefaults`. */
export interface PageSettings {
  readonly worksheetLabels?: Readonly<Record<string, unknown>> | undefined;
  readonly fontName?: TextFontKey | undefined;
  readonly fontSize?: number | undefined;
  readonly mathFontSize?: number | undefined;
  readonly spellCheck?: PageSpellCheck | undefined;
  readonly imageCaptions?: readonly CaptionKindSettings[] | undefined;
  readonly tableCaptions?: readonly CaptionKindSettings[] | undefined;
  readonly diagramCaptions?: readonly CaptionKindSettings[] | undefined;
  readonly mathFontName?: MathFontFamilyId | undefined;
  readonly subMathFontName?: string | undefined;
  readonly codeSectionFontSize?: number | undefined;
  readonly isDarkMode?: boolean | undefined;
  readonly bracketSettings?: BracketSettings | undefined;
  readonly compatibility?: { readonly useOldAlignBehavior?: boolean | undefined } | undefined;
  readonly pageSection?: PageSection | undefined;
  readonly textLineHeight?: number | undefined;
  readonly mathLineHeight?: number | undefined;
  readonly disableDelayRendering?: boolean | undefined;
  readonly disableDelayInDiagram?: boolean | undefined;
  readonly pageSize?: PageSize | undefined;
  readonly printedPageSize?: PrintedPageSize | undefined;
  readonly paragraph?: ParagraphSettings | undefined;
  readonly cites?: CiteSettings | undefined;
  readonly mathTagRefs?: { readonly blockStyle?: BlockStyle | undefined } | undefined;
  readonly mathTags?: MathTagsSettings | undefined;
}

export interface PageSpellCheck {
  /** Absent for "none". */
  readonly language?: SpellCheckLanguage | undefined;
  readonly ignoreWords?: string | undefined;
}

/** The code of a built-in language, "none", or a dictionary that the user added. */
export type SpellCheckLanguage = string | AddedDictionary;

export interface AddedDictionary {
  readonly id: string;
  /** A preset language has its name from the table of them, a defined one its own. */
  readonly type: "preset-lang" | "defined-lang";
  readonly lang: string;
  readonly name?: string | undefined;
  /** Grows with each change of the dictionary. */
  readonly ver?: number | undefined;
  readonly dic?: DictionarySource | undefined;
  /** Which characters make up the words of a defined language. */
  readonly unicodeRangesType?: "all" | "custom" | undefined;
  readonly unicodeRanges?: readonly CodePointRange[] | undefined;
}

/** Where the two files of a dictionary come from: the dictionary host, web addresses, or paths on
 * this machine. */
export interface DictionarySource {
  readonly sourceType: "tv-url" | "url" | "fs";
  readonly dicUrl: string;
  readonly affUrl: string;
}

/** Both ends are included. */
export interface CodePointRange {
  readonly from: number;
  readonly to: number;
}

export interface CaptionKindSettings {
  readonly id: string;
  readonly name: string;
  readonly numeringType?: string | undefined;
  readonly textStyle?: BlockStyle | undefined;
}

export interface BracketSettings {
  readonly disabledBracketsExtending?: boolean | undefined;
  readonly extendOnLevels?: boolean | undefined;
  readonly extendBracketsForOversymbol?: boolean | undefined;
}

export interface PageSection {
  readonly includingUpperSection?: boolean | undefined;
  readonly level1?: SectionLevelStyle | undefined;
  readonly level2?: SectionLevelStyle | undefined;
  readonly level3?: SectionLevelStyle | undefined;
}

export interface SectionLevelStyle {
  readonly numbering?: "1" | "I" | "i" | "A" | "a" | "None" | undefined;
  readonly prefix?: string | undefined;
  readonly suffix?: string | undefined;
  readonly fontSizeEm?: number | undefined;
  readonly paddingTopBottom?: number | undefined;
  readonly paddingLeft?: number | undefined;
  readonly isBold?: boolean | undefined;
  readonly color?: ColorValue | undefined;
}

export type LengthUnit = "px" | "inch" | "mm" | "cm";

export interface PageSize {
  readonly width?: number | undefined;
  readonly height?: number | undefined;
  readonly presetSize?: string | undefined;
  readonly sizeUnit?: LengthUnit | undefined;
  readonly margin?: PageMargin | undefined;
}

/** How a document is printed. The preset may also be "same-as-doc" or "whole-doc". */
export interface PrintedPageSize extends PageSize {
  readonly orientation?: PageOrientation | undefined;
  readonly headerFooterModel: HeaderFooterRegion;
  readonly moreHdFtRegions?: readonly HeaderFooterRegion[] | undefined;
  /** The first pages that have no number and don't count. */
  readonly pageCountingShift?: number | undefined;
}

export type PageOrientation = "portrait" | "landscape";

/** Headers and footers for a range of pages, which count from 1; without an end up to the last. */
export interface HeaderFooterRegion {
  readonly header: readonly LineModel[];
  readonly footer: readonly LineModel[];
  readonly pageStart?: number | undefined;
  readonly pageEnd?: number | undefined;
}

export interface PageMargin {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly unit?: LengthUnit | undefined;
}

/** Space before and after a paragraph, in em of the line's font size. */
export interface ParagraphSpacing {
  readonly before: number;
  readonly after: number;
}

export interface ParagraphSettings {
  readonly rootLevel?: ParagraphSpacing | undefined;
  readonly nestedLevel?: ParagraphSpacing | undefined;
  readonly listItem?: ParagraphSpacing | undefined;
}

export interface MathTagsSettings {
  readonly autoNumberingType?: "normal" | "section1" | "section2" | "section3" | undefined;
  readonly blockStyle?: BlockStyle | undefined;
}

// Edits

/** Where a block stands in its line; both indexes count characters and belong to the block. */
export interface BlockRange {
  readonly block: Block;
  readonly blockIndex: number;
  readonly startIndex: number;
  readonly endIndex: number;
}

export interface BlockInfo {
  readonly block: Block;
  readonly blockIndex: number;
  readonly start: number;
  readonly end: number;
}

/** What an operation gets to work on: the innermost editor around the caret. */
export interface VisitContext {
  /** Without the selection, when that was removed first. */
  readonly editorModel: EditorModel;
  /** The caret at this level, or where the selection begins. */
  readonly editorSelected: CursorRoute;
  /** The other end of a selection that stays. */
  readonly editorExtendedSelected?: CursorRoute | undefined;
  readonly selection?: SelectionRange | undefined;
  /** The document had a selection when the edit began. */
  readonly usedToHasSelection: boolean;
  /** The composite that holds the editor, and the key of its element; none at the root. */
  readonly compositeParent?: CompositeBlock | undefined;
  readonly compositeKey?: string | undefined;
  readonly removedLines?: readonly LineModel[] | undefined;
  /** What is typed in place of a selection looks like that. */
  readonly firstRemoved?: Block | undefined;
  readonly removedSelectionWithOneLineChanged: boolean;
}

/** An editor after an edit. The root's is what the operations return. */
export interface EditResult {
  readonly editorModel: EditorModel;
  readonly editorSelected: CursorRoute;
  readonly editorExtendedSelected?: CursorRoute | undefined;
  readonly customData?: EditNotes | undefined;
}

/** What the editor view wants to know of an edit. */
export interface EditNotes {
  /** What the user has to know of it. */
  readonly message?: string | undefined;
  /** The change stays inside one line of the root. */
  readonly isOneLineChanged?: boolean | undefined;
  /** How many characters behind the new caret come out selected. */
  readonly extendedCharCount?: number | undefined;
  /** The input method must end its composition. */
  readonly stopComposition?: boolean | undefined;
  /** The program has made something else of the typed signs. */
  readonly isReplaced?: boolean | undefined;
  /** The edit that leaves them as they are: undo leads there first. */
  readonly asTyped?: EditResult | undefined;
}

/** Asks to finish the edit in the editor that holds the composite around this one. */
export interface UplevelRequest {
  uplevelHandler(context: UplevelContext): VisitResult;
}

interface UplevelContext {
  /** Its `key` and `selected` lead into the editor that asked. */
  readonly editorSelected: CursorRoute;
  readonly editorModel: EditorModel;
  readonly childSelectedBlock: CompositeBlock;
  readonly childSelectedBlockIndex: number;
}

/** Nothing means that the edit changes nothing. */
export type VisitResult = EditResult | UplevelRequest | undefined;

/** Content on its way through the clipboard. */
export interface ClipboardEnvelope {
  readonly isRoot?: boolean | undefined;
  readonly isTextMode: boolean;
  readonly isTabularCellsSelected: boolean;
  /** The cells come from another program and look like those that they go over. */
  readonly keepsCellFormat?: boolean | undefined;
  /** Made from plain text. */
  readonly isPureText: boolean;
  /** The words behind have stood in the last line, and get its format back. */
  readonly ownsRest?: boolean | undefined;
  /** The first line is there from its start on. */
  readonly isFromLineStart?: boolean | undefined;
  readonly insideInlineMath?: boolean | undefined;
  readonly lines: readonly LineModel[];
  /** What references know parts of the lines by, where nothing else in the document has it. */
  readonly ownIds?: ReadonlySet<unknown> | undefined;
  readonly rootEditorId?: string | undefined;
  readonly inlineMathDisplayStyle?: boolean | undefined;
  readonly theoremInfo?: { readonly theorems: readonly TheoremDefinition[] } | undefined;
  readonly citedSources?: readonly CitedSources[] | undefined;
  /** The selected diagram that the lines are pasted into. */
  readonly dgInstance?: unknown;
}

// Shortcuts

export interface ShortcutMatcher {
  matchSequenceByInsertedOneChar(
    sequence: GraphemeSequence,
    typed: string,
    offset: number,
  ): ShortcutMatch | undefined;
  matchSequence(
    sequence: GraphemeSequence,
    composed: GraphemeSequence,
    lastOffset: number,
  ): ShortcutMatch | undefined;
  /** @param first what the key before it answered, when that was the first of two steps */
  matchHotkey?(event: HotkeyEvent, first: HotkeyMatch | undefined): HotkeyMatch | undefined;
}

export type HotkeyMatch =
  | { readonly type: "first-matched"; readonly keyCode: number }
  | { readonly type: "matched"; readonly data: HotkeyShortcut };

/** A text by grapheme cluster. */
interface GraphemeSequence {
  readonly length: number;
  charAt(index: number): string;
  substring(from: number, to?: number): string;
}

export interface ShortcutMatch {
  readonly data: InputShortcut;
  readonly replacementInfo: {
    readonly deletedCount: number;
    readonly textModeInsertedCount: number;
    readonly mathModeInsertedCount: number;
    readonly singleTextModeTextOnly: boolean;
    readonly singleMathModeTextOnly: boolean;
  };
}

export interface InputShortcut<Trigger = CharSequenceTrigger> {
  readonly id: string;
  readonly shortcut: Trigger;
  /** Without a line the shortcut does nothing in that mode. */
  readonly textModeLine?: LineModel | undefined;
  readonly mathModeLine?: LineModel | undefined;
}

interface CharSequenceTrigger {
  readonly type: "char-sequence";
  readonly sequence: string;
  readonly startAtLineOrWhiteSpace?: boolean | undefined;
  /** In text it does nothing right behind a word with a letter. */
  readonly staysInWords?: boolean | undefined;
}

export type HotkeyShortcut = InputShortcut<HotkeyTrigger>;
export type UserShortcut = InputShortcut | HotkeyShortcut;

interface HotkeyTrigger extends HotkeyInfo {
  readonly type: "hot-key";
  /** A second key, pressed after the first with the same modifiers. */
  readonly secondKeyCode?: number | undefined;
}

/** A shortcut that the user has chosen; settings keep it as JSON text with its fields in this order. */
export interface HotkeyInfo {
  readonly shift?: boolean | undefined;
  readonly optionOrAlt?: boolean | undefined;
  readonly control?: boolean | undefined;
  readonly meta?: boolean | undefined;
  readonly keyCode?: number | undefined;
  /** The key is a modifier itself, so the record names no real key. */
  readonly modifierOnly?: boolean | undefined;
  /** What the key writes, where each language has other signs. */
  readonly sign?: string | undefined;
}

/** The parts of a key press that shortcuts ask about. */
export interface HotkeyEvent {
  readonly shiftKey: boolean;
  readonly altKey: boolean;
  readonly ctrlKey: boolean;
  readonly metaKey: boolean;
  readonly keyCode: number;
  readonly key?: string | undefined;
}

// What editing knows of the editor

export interface ListDefaultsProvider {
  getUnOrderDefaults(): "unorder" | readonly string[];
  getOrderDefaults(): "order" | readonly string[];
}

/** The editor's state for one change: model, routes, and what they mean. Read-only. */
export interface EditingContext {
  readonly model: EditorModel;
  readonly cursorSelected?: CursorRoute | undefined;
  readonly extendedCursorSelected?: CursorRoute | undefined;
  readonly leafCursorSelected?: CursorRoute | undefined;
  readonly selectedBlockModel?: Block | undefined;
  readonly isDiagramSelected?: boolean | undefined;
  readonly shortcutMatcher?: ShortcutMatcher | undefined;
  readonly liDefaultsProvider?: ListDefaultsProvider | undefined;
  readonly disableAutoAlignRTL?: boolean | undefined;
  readonly docWidth?: number | undefined;
  readonly keepsTyped?: boolean | undefined;
  /** What waits at the caret for new content, whatever stands beside it. */
  readonly chosenStyle?: BlockStyle | undefined;

  /** The same place, where typed signs don't become others. */
  withoutShortcuts(): EditingContext;

  isPlainTextOnly(): boolean;
  isInSelection(): boolean;
  isTextModeSelected(): boolean;
  isMathModeSelected(): boolean;
  isRootLineSelected(): boolean;
  insideCodeSection(): boolean;
  isInsideTextSymbol(): boolean;
  insideZSpec(): boolean;
  isInsideTheorem(): boolean;
  isAtSubSuperScript(): boolean;
  isAtTabularCell(): boolean;
  isTabularCellsSelected(): boolean;
  isTableSelected(): boolean;
  findBinomSelected(): CompositeBlock | undefined;
  isPlotCasesSelected(): boolean;
  findInlineMathScope(): CompositeBlock | undefined;
  getTabularCellKeysSelected(): readonly string[];
  getJointSelected(): CursorRoute | undefined;
}

/** What removal and line replacement need of a snapshot. */
export type SelectionContext = Pick<
  EditingContext,
  "model" | "cursorSelected" | "extendedCursorSelected" | "isInSelection"
>;

/** How the elements of a command take part in editing. */
export interface ModelMeta {
  readonly text: string;
  /** The element that receives the selection when the composite is put around it. */
  readonly keyInsertOnSelection?: string;
  readonly keyInsertCursor?: string;
  readonly elements: { readonly [key: string]: ElementRule };
  readonly noInnerRemove?: boolean;
  readonly noInnerInsert?: boolean;
}

interface ElementRule {
  /** What a deletion that reaches the element's start acts on. */
  readonly onRemove: "all" | "only" | "not";
  readonly defaultHide?: boolean;
}

/** The vertical space that a stacked area trims from its lines. */
export interface StripInfo {
  readonly stripUp?: boolean | undefined;
  readonly stripUpEm?: number | undefined;
  readonly stripDown?: boolean | undefined;
}
