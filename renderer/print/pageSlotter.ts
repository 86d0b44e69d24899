import { footnotePrinter } from "./footnotePrinter.ts";
import { printDomUtils } from "./printDomUtils.ts";
import { hasRowAbove } from "./printLineBuilder.ts";
import type {
  ContentLine,
  FootnotePrintItem,
  LinePiece,
  PrintLine,
  SlottedLine,
  SlottedPage,
  TextLine,
} from "./types.ts";

/**
 * Decides the pages. Lines keep the distances that they have in the laid-out copy, so a page is full
 * when the way from the top of its first line to the bottom of the next one, with the footnotes of
 * both, is longer than its content box.
 */
export const pageSlotter = {
  slot(
    lines: readonly PrintLine[],
    footnotes: readonly HTMLElement[],
    pageHeight: number,
  ): readonly SlottedPage[] {
    const slots = new PageSlots(footnotes, pageHeight);
    for (const [index, line] of lines.entries()) {
      if (line.type === "page-break-line") slots.isBreakAsked = true;
      else if (!isBlankBeforeBreak(lines, index) || slots.hasRoomFor(line)) {
        slots.add(line, findKeptWith(lines, index));
      }
    }
    return slots.pages;
  },
};

/** The lines that have to follow this one on its page. */
function findKeptWith(lines: readonly PrintLine[], index: number): readonly ContentLine[] {
  const kept: ContentLine[] = [];
  for (let last = index; isKeptWithNext(lines[last], lines[last + 1]); last++) {
    const next = lines[last + 1];
    if (!next || next.type === "page-break-line") return [];
    kept.push(next);
  }
  return kept;
}

/** Headings stand above their text, a question above its picture, and no line of a paragraph is left
 * alone at its beginning or end. A table's first row mostly says what the others hold. */
function isKeptWithNext(line: PrintLine | undefined, next: PrintLine | undefined): boolean {
  if (line?.type === "table-caption-line") return line.lineIndex === 0;
  if (line?.type === "table-line") {
    const isInTable = next?.type === "table-line" && next.lineIndex > line.lineIndex;
    return isInTable && !hasRowAbove(line);
  }
  if (line?.type !== "text-mode-line") return false;
  const { subLineCount, subLineIndex } = line;
  return (
    isHeading(line) ||
    (subLineIndex === subLineCount - 1 && leadsOn(line) && isFigure(next)) ||
    (subLineCount > 1 && (subLineIndex === 0 || subLineIndex === subLineCount - 2))
  );
}

/** Empty lines that end a page which the user has ended. */
function isBlankBeforeBreak(lines: readonly PrintLine[], index: number): boolean {
  let next = index;
  while (isBlank(lines[next])) next++;
  return next > index && lines[next]?.type === "page-break-line";
}

const isBlank = (line: PrintLine | undefined): boolean =>
  line?.type === "text-mode-line" && line.subLine.blocks.length === 0 && !getText(line).trim();

const getText = ({ subLine }: TextLine): string => subLine.lineHtml.textContent ?? "";

/** Whether a text speaks of what stands below it, as far as its length and its end tell. */
function leadsOn(line: TextLine): boolean {
  const text = getText(line).trim();
  return text !== "" && !isFigure(line) && (line.subLineCount <= 2 || /[:?]$/.test(text));
}

/** A picture, a table or a formula that stands alone. */
function isFigure(line: PrintLine | undefined): boolean {
  if (line?.type !== "text-mode-line") return line !== undefined;
  const [block, ...others] = line.subLine.blocks;
  const element = block && "blockHtml" in block ? block.blockHtml : undefined;
  return others.length === 0 && Boolean(element?.matches(figures));
}

const figures = ".image-container, .diagram, .latex-table-symbol";

const isHeading = (line: PrintLine): boolean =>
  line.type === "text-mode-line" && line.subLine.lineHtml.matches(".section, .worksheet-keep-next");

interface OpenPage {
  readonly lines: SlottedLine[];
  /** Where its first line begins in the copy. */
  startY: number;
  contentHeight: number;
  footnoteItems: readonly FootnotePrintItem[];
}

class PageSlots {
  readonly pages: OpenPage[] = [createPage()];
  isBreakAsked = false;
  private readonly footnotes: readonly HTMLElement[];
  private readonly pageHeight: number;

  constructor(footnotes: readonly HTMLElement[], pageHeight: number) {
    this.footnotes = footnotes;
    this.pageHeight = pageHeight;
  }

  private get page(): OpenPage {
    return this.pages.at(-1) as OpenPage;
  }

  /** On the open page, or where the user asks for a new one. */
  hasRoomFor(line: ContentLine): boolean {
    const { lines, startY } = this.page;
    return (
      this.isBreakAsked ||
      lines.length === 0 ||
      getEndY(line) - startY + 1 + this.getNotesHeight() < this.pageHeight
    );
  }

  /** @param kept what has to stand on the same page below the line */
  add(line: ContentLine, kept: readonly ContentLine[]): void {
    const { page, pageHeight } = this;
    const notes = this.findNotes(line);
    if (page.lines.length === 0) page.startY = getStartY(line);
    const bottom = getEndY(line) - page.startY;
    const notesHeight = this.getNotesHeight(notes);
    const mayJoin = !this.isBreakAsked && !this.isLeftAlone(line, kept, notes);
    if (mayJoin && bottom + 1 + notesHeight < pageHeight) {
      this.push(line, bottom);
      page.footnoteItems = [...page.footnoteItems, ...notes];
      return;
    }
    let below = notes;
    if (this.isTall(line)) below = this.addInPieces(line, notes);
    else if (mayJoin && isEmpty(page)) this.push(line, bottom);
    else this.startPageWith(line);
    this.isBreakAsked = false;
    this.placeFootnotes(below);
  }

  private isTall(line: ContentLine): boolean {
    return getEndY(line) - getStartY(line) > this.pageHeight;
  }

  private findNotes(line: ContentLine): readonly FootnotePrintItem[] {
    return footnotePrinter.findAllFootnotes(line, this.footnotes);
  }

  private getNotesHeight(notes: readonly FootnotePrintItem[] = []): number {
    return footnotePrinter.calculateFootnoteHeights([...this.page.footnoteItems, ...notes]);
  }

  private push(line: ContentLine, contentHeight: number, piece?: LinePiece): void {
    const { page } = this;
    page.lines.push({ line, atStartOfPage: page.lines.length === 0, piece });
    page.contentHeight = contentHeight;
  }

  private startPageWith(line: ContentLine): void {
    const startY = getStartY(line);
    this.pages.push(createPage(startY));
    this.push(line, getEndY(line) - startY);
  }

  /** What has to follow it would come on the next page, where all of them fit. */
  private isLeftAlone(
    line: ContentLine,
    kept: readonly ContentLine[],
    ownNotes: readonly FootnotePrintItem[],
  ): boolean {
    const text = kept.at(-1);
    if (!text || this.page.lines.length === 0) return false;
    // What is taller than a page needs room for its first row there, and has its notes further on.
    const isTall = this.isTall(text);
    const end = isTall ? getStartY(text) + getFirstRowBottom(findWholes(text)) : getEndY(text);
    const noted = isTall ? kept.slice(0, -1) : kept;
    const notes = [...ownNotes, ...noted.flatMap((other) => this.findNotes(other))];
    const notesHeight = footnotePrinter.calculateFootnoteHeights(notes);
    return (
      end - getStartY(line) + notesHeight + 1 < this.pageHeight &&
      end - this.page.startY + this.getNotesHeight(notes) + 1 >= this.pageHeight
    );
  }

  /** A line that is taller than a page begins in the room that is left and goes on over the next.
   * Gives the footnotes that aren't placed yet, those of its end among them. */
  private addInPieces(
    line: ContentLine,
    notes: readonly FootnotePrintItem[],
  ): readonly FootnotePrintItem[] {
    const { pageHeight } = this;
    const room = pageHeight - this.page.contentHeight - this.getNotesHeight();
    const wholes = findWholes(line);
    // Of a formula whose first row doesn't fit only the tips of its brackets would show.
    const isFirstRowHeld =
      wholes.length === 0 || getFirstRowBottom(wholes) < room || isEmpty(this.page);
    const isRoomUsed = room > 0 && isFirstRowHeld && !this.isBreakAsked;
    // The border below the last row shows as well.
    const border = line.type === "table-line" ? 1 : 0;
    const height = getEndY(line) - getStartY(line) + border;
    const firstRoom = isRoomUsed ? room : pageHeight;
    const marks = notes.map((note) => ({ note, top: note.markTop - getStartY(line) }));
    const cuts = findCuts(wholes, marks, height, firstRoom, pageHeight);
    for (const [splitIndex, { linePosition, notes: held }] of cuts.entries()) {
      if (splitIndex > 0 || !isRoomUsed) {
        this.pages.push(createPage(getStartY(line) + linePosition));
      }
      const piece: LinePiece = {
        height: (cuts[splitIndex + 1]?.linePosition ?? height) - linePosition,
        linePosition,
        splitIndex,
        splitCount: cuts.length,
      };
      this.push(line, this.page.contentHeight + piece.height, piece);
      this.page.footnoteItems = [...this.page.footnoteItems, ...held];
    }
    const placed = new Set(cuts.flatMap((cut) => cut.notes));
    return notes.filter((note) => !placed.has(note));
  }

  /** They begin on the page of their line and go on over the following ones. */
  private placeFootnotes(notes: readonly FootnotePrintItem[]): void {
    let waiting = notes;
    while (waiting.length > 0) {
      const { page } = this;
      const room = this.pageHeight - page.contentHeight;
      let { consumed, remained } = footnotePrinter.consumeFootnotePrintItems(waiting, room);
      if (consumed.length === 0 && page.contentHeight <= 1) {
        consumed = waiting.slice(0, 1);
        remained = waiting.slice(1);
      }
      page.footnoteItems = consumed;
      waiting = remained;
      if (waiting.length > 0) this.pages.push(createPage());
    }
  }
}

function createPage(startY = 0): OpenPage {
  return { lines: [], startY, contentHeight: 0, footnoteItems: [] };
}

function isEmpty({ lines, footnoteItems }: OpenPage): boolean {
  return lines.length === 0 && footnoteItems.length === 0;
}

function getStartY({ rect, leadingSpacing }: ContentLine): number {
  return rect.top - leadingSpacing;
}

function getEndY({ rect, trailingSpacing }: ContentLine): number {
  return rect.bottom + trailingSpacing;
}

type Extent = Readonly<Record<"top" | "bottom", number>>;

/** What no cut should go through, from the top of the line. */
function findWholes(line: ContentLine): readonly Extent[] {
  const start = getStartY(line);
  return printDomUtils
    .getElementsOf(line)
    .flatMap((element) => [...element.querySelectorAll(keptWhole)])
    .flatMap((element) => [...element.getClientRects()])
    .map(({ bottom, top }) => ({ top: top - start, bottom: bottom - start }));
}

const getFirstRowBottom = (wholes: readonly Extent[]): number =>
  Math.min(...wholes.map(({ bottom }) => bottom));

interface Cut {
  readonly linePosition: number;
  /** The footnotes that its page holds. */
  readonly notes: readonly FootnotePrintItem[];
}

interface Mark {
  readonly note: FootnotePrintItem;
  readonly top: number;
}

/** Where the pieces of a line begin, the first at 0. */
function findCuts(
  wholes: readonly Extent[],
  marks: readonly Mark[],
  height: number,
  firstRoom: number,
  pageHeight: number,
): readonly Cut[] {
  const cuts: Cut[] = [];
  let last = 0;
  for (let room = firstRoom; last + room < height; room = pageHeight) {
    const findNotes = (end: number) =>
      marks.filter(({ top }) => last <= top && top < end).map(({ note }) => note);
    let end = findCut(wholes, last, last + room);
    let notes = findNotes(end);
    const notesHeight = footnotePrinter.calculateFootnoteHeights(notes);
    if (notesHeight < room / 2) {
      end = findCut(wholes, last, last + room - notesHeight);
      notes = findNotes(end);
    } else notes = [];
    cuts.push({ linePosition: last, notes });
    last = end;
  }
  return [...cuts, { linePosition: last, notes: [] }];
}

/** The last place up to `end` that goes through as little as possible. */
function findCut(wholes: readonly Extent[], start: number, end: number): number {
  const countCut = (cut: number, slack = 0) =>
    wholes.filter(({ bottom, top }) => top < cut && cut < bottom - slack).length;
  let best = end;
  let fewest = countCut(end);
  // Beside each other, cells may have no gap in common.
  for (const { top } of wholes.filter((whole) => start < whole.top && whole.top < end)) {
    const difference = countCut(top, overlap) - fewest;
    if (difference < 0 || (difference === 0 && top > best)) {
      best = top;
      fewest += difference;
    }
  }
  return best;
}

/** Rows of letters, formulas and pictures. */
const keptWhole = "block, .math-container-symbol, img";
/** Where rows are close, the boxes of letters reach a little into the row below. */
const overlap = 3;
