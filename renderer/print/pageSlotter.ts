import { brokenTable, mostWhite } from "./fitToColumn.ts";
import { footnotePrinter } from "./footnotePrinter.ts";
import { type Extent, pieceCuts } from "./pieceCuts.ts";
import { printDomUtils } from "./printDomUtils.ts";
import { hasRowAbove } from "./printLineBuilder.ts";
import type {
  ContentLine,
  FootnotePrintItem,
  LinePiece,
  PrintBlock,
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
      else if (!isBlankAtEnd(lines, index) || slots.hasRoomFor(line)) {
        const isRoomy = slots.isRoomy();
        const begun = findUnits(lines[index - 1]);
        const mayBreak = (unit: PrintBlock) =>
          // One that has begun goes on.
          isRoomy || begun.includes(unit) || unit.rect.bottom - unit.rect.top > pageHeight;
        slots.add(line, findKeptWith(lines, index, mayBreak));
      }
    }
    slots.placeRest();
    return slots.pages;
  },
};

/** The lines that have to follow this one on its page. */
function findKeptWith(
  lines: readonly PrintLine[],
  index: number,
  mayBreak: (unit: PrintBlock) => boolean,
): readonly ContentLine[] {
  const kept: ContentLine[] = [];
  const isKept = (line: PrintLine | undefined, next: PrintLine | undefined) =>
    isKeptWithNext(line, next) ||
    isCaptionBelow(next) ||
    findUnits(line).some((unit) => findUnits(next).includes(unit) && !mayBreak(unit));
  for (let last = index; isKept(lines[last], lines[last + 1]) || isTitle(lines, last); last++) {
    const next = lines[last + 1];
    if (!next || next.type === "page-break-line") break;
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

const isCaptionBelow = (line: PrintLine | undefined): boolean =>
  line?.type === "table-caption-line" && line.lineIndex > 0;

/** The exercises and LaTeX tables around a line. Each stands on one page where that costs little. */
function findUnits(line: PrintLine | undefined): readonly PrintBlock[] {
  const levels = line && "levels" in line ? line.levels : [];
  return levels
    .map(({ block }) => block)
    .filter(
      ({ blockHtml, type }) =>
        type === "exercise-block" || blockHtml.classList.contains(brokenTable),
    );
}

/** Empty lines that end the document, or a page which the user has ended. */
function isBlankAtEnd(lines: readonly PrintLine[], index: number): boolean {
  let next = index;
  while (isBlank(lines[next])) next++;
  return next > index && (next === lines.length || lines[next]?.type === "page-break-line");
}

/** A box shows how many it holds. */
const isBlank = (line: PrintLine | undefined): boolean =>
  line?.type === "text-mode-line" &&
  line.levels.length === 0 &&
  line.subLine.blocks.length === 0 &&
  !getText(line).trim();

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
  line.type === "text-mode-line" && line.subLine.lineHtml.matches(headings);

const headings = ".section, .worksheet-keep-next, .exercise-heading, .exercise-label";

/** Bold words stand over their text like a heading. Of several such lines the first goes along with the
 * second and the last with the text, but no page of them with each other. */
function isTitle(lines: readonly PrintLine[], index: number): boolean {
  const next = lines[index + 1];
  let first = index;
  while (isBold(lines[first]) && !isApart(lines[first], lines[first - 1])) {
    if (isBold(next)) return false;
    first--;
  }
  return isBold(lines[first]) && !isBlank(next);
}

/** One line of such words, and formulas among them. */
function isBold(line: PrintLine | undefined): boolean {
  if (line?.type !== "text-mode-line" || line.subLineCount > 1) return false;
  const { blocks } = line.subLine;
  const words = blocks.filter((block) => block.type === "text-block");
  return (
    words.length > 0 &&
    words.every(({ textBlockHtml }) => textBlockHtml.style.fontWeight === "bold") &&
    blocks.every(({ type }) => type === "text-block" || type === "inline-math-block")
  );
}

/** Bold words begin something there. Close below other words they may be their total. */
const isApart = (line: PrintLine | undefined, above: PrintLine | undefined): boolean =>
  isBlank(above) ||
  isFigure(above) ||
  (above?.type === "text-mode-line" && isHeading(above)) ||
  getRoomAbove(line) > getRoomAbove(above);

function getRoomAbove(line: PrintLine | undefined): number {
  const element = line?.type === "text-mode-line" ? line.subLine.lineHtml : undefined;
  return element && printDomUtils.hasParagraphSpacing(element)
    ? printDomUtils.getPixels(element, "margin-top")
    : 0;
}

/** The rule above it and two lines. */
const leastNoteHeight = 50;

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
  /** Footnotes that go on, or begin, on the next page. */
  private waiting: readonly FootnotePrintItem[] = [];
  private readonly footnotes: readonly HTMLElement[];
  private readonly pageHeight: number;

  constructor(footnotes: readonly HTMLElement[], pageHeight: number) {
    this.footnotes = footnotes;
    this.pageHeight = pageHeight;
  }

  private get page(): OpenPage {
    return this.pages.at(-1) as OpenPage;
  }

  /** More of the page is left than may stay white. */
  isRoomy({ contentHeight, footnoteItems }: OpenPage = this.page): boolean {
    const notesHeight = footnotePrinter.calculateFootnoteHeights(footnoteItems);
    return this.pageHeight - contentHeight - notesHeight > this.pageHeight * mostWhite;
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
    const mayJoin = !this.isBreakAsked && !this.isLeftAlone(line, kept, notes);
    // Notes stand in the order of their marks, so behind one that goes on overleaf none can begin.
    const mayHaveNotes = notes.length === 0 || this.waiting.length === 0;
    let below = notes;
    if (mayJoin && mayHaveNotes && bottom + 1 + this.getNeededHeight(notes) < pageHeight) {
      this.push(line, bottom);
    } else if (this.isTall(line)) below = this.addInPieces(line, notes);
    else if (mayJoin && isEmpty(page)) this.push(line, bottom);
    else this.startPageWith(line);
    this.isBreakAsked = false;
    this.waiting = [...this.waiting, ...below];
    // What has notes itself may come on the next page for them.
    const isKeptHere = this.waiting.length > 0 && !kept.some((next) => this.findNotes(next)[0]);
    this.placeFootnotes(isKeptHere ? getEndY(kept.at(-1) ?? line) - getEndY(line) : 0);
  }

  /** The footnotes that are left at the end of the document. */
  placeRest(): void {
    if (this.waiting.length > 0) this.startPage();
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

  /** Of the notes of a page with further ones. Of these the beginning is enough where a large part of
   * the page would stay white otherwise. */
  private getNeededHeight(notes: readonly FootnotePrintItem[], page = this.page): number {
    const { calculateFootnoteHeights } = footnotePrinter;
    const all = calculateFootnoteHeights([...page.footnoteItems, ...notes]);
    const least = calculateFootnoteHeights(page.footnoteItems) + leastNoteHeight;
    return this.isRoomy(page) ? Math.min(all, least) : all;
  }

  private push(line: ContentLine, contentHeight: number, piece?: LinePiece): void {
    const { page } = this;
    page.lines.push({ line, atStartOfPage: page.lines.length === 0, piece });
    page.contentHeight = contentHeight;
  }

  /** Footnotes of the page before go on first, and may fill whole pages. */
  private startPage(): void {
    do {
      this.pages.push(createPage());
      this.placeFootnotes();
    } while (this.waiting.length > 0);
  }

  private startPageWith(line: ContentLine): void {
    const startY = getStartY(line);
    const height = getEndY(line) - startY;
    this.startPage();
    const hasRoom = height + 1 + this.getNotesHeight() < this.pageHeight;
    if (!hasRoom && !isEmpty(this.page)) this.startPage();
    this.page.startY = startY;
    this.push(line, height);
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
    const end = isTall ? getStartY(text) + pieceCuts.findFirstEnd(findWholes(text)) : getEndY(text);
    const noted = isTall ? kept.slice(0, -1) : kept;
    const notes = [...ownNotes, ...noted.flatMap((other) => this.findNotes(other))];
    const fits = (startY: number, page: OpenPage) =>
      end - startY + this.getNeededHeight(notes, page) + 1 < this.pageHeight;
    return fits(getStartY(line), createPage()) && !fits(this.page.startY, this.page);
  }

  /** A line that is taller than a page begins in the room that is left and goes on over the next.
   * Gives the footnotes that aren't placed yet, those of its end among them. */
  private addInPieces(
    line: ContentLine,
    notes: readonly FootnotePrintItem[],
  ): readonly FootnotePrintItem[] {
    const { pageHeight } = this;
    if (this.waiting.length > 0) this.startPage();
    const room = pageHeight - this.page.contentHeight - this.getNotesHeight();
    const wholes = findWholes(line);
    // Of a formula whose first row doesn't fit only the tips of its brackets would show.
    const isFirstRowHeld =
      wholes.length === 0 || pieceCuts.findFirstEnd(wholes) < room || isEmpty(this.page);
    const isRoomUsed = room > 0 && isFirstRowHeld && !this.isBreakAsked;
    // The border below the last row shows as well.
    const border = line.type === "table-line" ? 1 : 0;
    const height = getEndY(line) - getStartY(line) + border;
    const firstRoom = isRoomUsed ? room : pageHeight;
    const marks = notes.map((note) => ({ note, top: note.markTop - getStartY(line) }));
    const cuts = findCuts(wholes, findRows(line), marks, height, firstRoom, pageHeight);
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

  /** @param below the height of what has to follow on the page */
  private placeFootnotes(below = 0): void {
    const { page, waiting } = this;
    if (waiting.length === 0) return;
    const room = this.pageHeight - page.contentHeight;
    const isRoomBelow = room - below - this.getNotesHeight() > leastNoteHeight;
    const { consumed, remained } = footnotePrinter.consumeFootnotePrintItems(
      waiting,
      isRoomBelow ? room - below : room,
      page.footnoteItems,
      isEmpty(page),
    );
    page.footnoteItems = [...page.footnoteItems, ...consumed];
    this.waiting = remained;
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

const findWholes = (line: ContentLine): readonly Extent[] =>
  pieceCuts.findWholes(printDomUtils.getElementsOf(line), getStartY(line));

/** Those beside a merged cell are one line. */
function findRows(line: ContentLine): readonly Extent[] {
  if (line.type !== "table-line") return [];
  const start = getStartY(line);
  return line.trs.map((row) => {
    const { bottom, top } = printDomUtils.getRectBounding(row);
    return { top: top - start, bottom: bottom - start };
  });
}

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
  rows: readonly Extent[],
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
    let end = pieceCuts.findCut(wholes, last, last + room, rows);
    let notes = findNotes(end);
    const notesHeight = footnotePrinter.calculateFootnoteHeights(notes);
    if (notesHeight < room / 2) {
      end = pieceCuts.findCut(wholes, last, last + room - notesHeight, rows);
      notes = findNotes(end);
    } else notes = [];
    cuts.push({ linePosition: last, notes });
    last = end;
  }
  return [...cuts, { linePosition: last, notes: [] }];
}
