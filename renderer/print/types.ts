// The records that the print passes hand to each other. Geometry is in CSS pixels of the laid-out
// copy of the document: 96 to an inch.
import type { EdgeRect } from "./printDomUtils.ts";

// What the copy holds, line by line as the browser wrapped it

/** One visual line of an edit line. */
export interface PrintSubLine extends LinePos {
  readonly blocks: readonly PrintBlock[];
  readonly lineHtml: HTMLElement;
  readonly rect: EdgeRect;
  /** False for a line that is kept whole. */
  readonly isBreakable: boolean;
  /** The number of a list item or a section. */
  readonly hasPrefix: boolean;
}

/** The part of a text element that stands on one visual line; both indexes belong to it. */
export interface TextPiece {
  readonly type: "text-block";
  readonly textBlockHtml: HTMLElement;
  readonly start: number;
  readonly end: number;
  readonly rect: EdgeRect;
}

/** A composite that pages may break between its lines, rows or entries. */
export interface LinesBlock {
  readonly type: LinesBlockType;
  readonly blockHtml: HTMLElement;
  readonly rect: EdgeRect;
}

export type LinesBlockType =
  | "math-container-block"
  | "multiline-block"
  | "code-section-block"
  | "align-block"
  | "gather-block"
  | "toc-block"
  | "bibliography-block"
  | "table-block";

/** A composite whose content is lines of text. */
interface TextLinesBlock {
  readonly type: "theorem-block" | "text-mode-group" | "underline-section" | "exercise-block";
  readonly blockHtml: HTMLElement;
  readonly rect: EdgeRect;
  readonly lines: readonly PrintSubLine[];
}

export interface InlineMathBlock {
  readonly type: "inline-math-block";
  readonly blockHtml: HTMLElement;
  readonly rect: EdgeRect;
}

/** Anything that is never cut. */
interface WholeBlock {
  readonly type: "non-text-block" | "page-break";
  readonly blockHtml: HTMLElement;
  readonly rect: EdgeRect;
}

export type PrintBlock = TextPiece | LinesBlock | TextLinesBlock | InlineMathBlock | WholeBlock;

/** The blocks that a print line can stand in. */
type EnclosingBlock = LinesBlock | TextLinesBlock | InlineMathBlock;

// What pages are made of

/** Where a line stands among the lines of its block, and among the visual lines of its edit line. */
export interface LinePos {
  readonly lineIndex: number;
  readonly nOfLines: number;
  readonly subLineIndex: number;
  readonly subLineCount: number;
  /** Of the last line, where one copy shows several rows of a table. */
  readonly toLineIndex?: number | undefined;
}

/** A block around a print line. `line` is the visual line that the block itself stands on. */
export interface BlockLevel {
  readonly block: EnclosingBlock;
  readonly line: PrintSubLine;
}

interface CommonLine extends LinePos {
  readonly rect: EdgeRect;
  /** The blocks around the line, from the innermost outwards; none in the document's own text. */
  readonly levels: readonly BlockLevel[];
  /** The room above and below that belongs to the line, since it begins or ends its block. */
  readonly leadingSpacing: number;
  readonly trailingSpacing: number;
}

/** A visual line of text. */
export interface TextLine extends CommonLine {
  readonly type: "text-mode-line";
  readonly subLine: PrintSubLine;
}

/** A line of mathematics or code, or a row or entry of a block. */
export interface BlockLine extends CommonLine {
  readonly type:
    | "math-line"
    | "code-section"
    | "simple-tabular-line"
    | "toc-line"
    | "bibliography-line"
    | "table-caption-line";
  readonly htmlLine: HTMLElement;
  /** Blanks beside a formula that stands alone in its line of text. */
  readonly sideSpaces?: SideSpaces | undefined;
}

export interface SideSpaces {
  readonly leading: number;
  readonly trailing: number;
}

/** Rows of a table that a cell reaching over several of them holds together. */
interface TableLine extends CommonLine {
  readonly type: "table-line";
  readonly trs: readonly HTMLElement[];
}

interface PageBreakLine {
  readonly type: "page-break-line";
  readonly rect: EdgeRect;
}

/** The smallest piece that stays together; pages are broken between them. */
export type ContentLine = TextLine | BlockLine | TableLine;
export type PrintLine = ContentLine | PageBreakLine;

export interface FootnotePrintItem {
  readonly id: string;
  readonly contentHtml: HTMLElement;
  readonly fnHeight: number;
  /** Where it goes on overleaf, from its own top. */
  readonly fnTop: number;
  /** Of the mark that refers to it. */
  readonly markTop: number;
}

/** The part of a line that a page shows: all of it, unless it is taller than a page. */
export interface SlottedLine {
  readonly line: ContentLine;
  readonly atStartOfPage: boolean;
  readonly piece?: LinePiece | undefined;
}

export interface LinePiece {
  readonly height: number;
  /** From the top of the line. */
  readonly linePosition: number;
  readonly splitIndex: number;
  readonly splitCount: number;
}

export interface SlottedPage {
  readonly lines: readonly SlottedLine[];
  readonly contentHeight: number;
  readonly footnoteItems: readonly FootnotePrintItem[];
}

/** Of the printed page, in pixels. */
export interface PrintDomInfo {
  readonly pageWidth: number;
  readonly pageHeight: number;
  readonly paddingLeft: number;
  readonly paddingRight: number;
  readonly paddingTop: number;
  readonly paddingBottom: number;
  readonly pageCountingShift: number;
}

export interface PagedPrintDom {
  readonly mathType: HTMLElement;
  readonly areaContainers: readonly HTMLElement[];
}

export interface HeaderFooterElements {
  readonly main: PageMargins;
  readonly others: readonly PageMargins[];
}

/** What stands above and below the text of a page. */
export type PageMargins = Readonly<Record<PageSide, HTMLElement>>;
export type PageSide = "header" | "footer";
