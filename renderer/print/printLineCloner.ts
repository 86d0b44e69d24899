// A printed line is a copy of the line as it was laid out, inside copies of the blocks around it that
// hold nothing else. So a block keeps its look when it is broken between pages.
import { linePositionResolver } from "./linePositionResolver.ts";
import { printDomUtils } from "./printDomUtils.ts";
import { hasRowAbove } from "./printLineBuilder.ts";
import { clonePiece } from "./textPieces.ts";
import type { BlockLevel, BlockLine, ContentLine, PrintSubLine, SlottedLine } from "./types.ts";

const { cloneDeep, cloneShallow, getElementsOf, getOwnWidth, getPixels, isInline } = printDomUtils;

/** The element that stands in the page for the line. */
export function cloneLine({ line, atStartOfPage }: SlottedLine): HTMLElement {
  const isText = line.type === "text-mode-line";
  let [source] = getElementsOf(line);
  let copies = isText ? [cloneVisualLine(line.subLine)] : cloneElements(line);
  const [copy] = copies;
  // Styles set lines of a formula apart, but the copy has no other line beside it.
  if (copy && line.type === "math-line" && !atStartOfPage) {
    copy.style.marginTop = `${getPixels(line.htmlLine, "margin-top")}px`;
  }
  if (isText) fitParagraphSpacing(copy, line, 0, atStartOfPage && line.lineIndex > 0);
  for (const [level, { block, line: outer }] of line.levels.entries()) {
    const begins = linePositionResolver.beginsBlock(line, level);
    const blockCopy = cloneBlock(line, level, source as HTMLElement, copies);
    const frame = cloneFrame(outer, !begins || outer.subLineIndex > 0, [blockCopy]);
    fitParagraphSpacing(frame, line, level + 1, atStartOfPage);
    // The line around a theorem has the theorem's spacing.
    if (block.type === "theorem-block") {
      fitEdges(frame, line, level);
      // Behind the heading only the theorem itself can justify it.
      const isJustified = blockCopy.querySelector(".justify-single-line") !== null;
      blockCopy.classList.toggle("justify-single-line", isJustified);
    }
    // The formula's own lines keep their height among those of text.
    if (block.type === "inline-math-block") frame.style.lineHeight = "0";
    source = outer.lineHtml;
    copies = [frame];
  }
  const [root] = copies as [HTMLElement];
  if (!atStartOfPage && hasRowAbove(line)) root.style.marginTop = "-1px";
  return root;
}

// Lines of text

function cloneVisualLine(subLine: PrintSubLine): HTMLElement {
  if (!subLine.isBreakable) return cloneDeep(subLine.lineHtml);
  const blocks = subLine.blocks.map((block) =>
    block.type === "text-block" ? clonePiece(block) : cloneDeep(block.blockHtml),
  );
  const isLast = subLine.subLineIndex === subLine.subLineCount - 1;
  const lastBlock = blocks.at(-1);
  // The blank at which the line wrapped has no width there, but would have here.
  if (!isLast && subLine.blocks.at(-1)?.type === "text-block" && lastBlock) {
    lastBlock.textContent = (lastBlock.textContent ?? "").trimEnd();
  }
  const frame = cloneFrame(subLine, subLine.subLineIndex > 0, blocks);
  // On paper each of its lines is a block.
  if (isInline(subLine.lineHtml)) {
    frame.style.margin = "0";
    if (subLine.subLineIndex > 0) frame.style.padding = "0";
  }
  if (!isLast && frame.classList.contains("align-justify")) {
    frame.lastElementChild?.classList.add("justify-single-line");
  }
  return frame;
}

/** The line with other blocks. Behind the first of an item's lines its number leaves a gap. */
function cloneFrame(
  { lineHtml }: PrintSubLine,
  isContinuation: boolean,
  blocks: readonly HTMLElement[],
): HTMLElement {
  const frame = cloneShallow(lineHtml);
  for (const part of lineHtml.children) {
    if (part.localName === "blocks") {
      const container = cloneShallow(part);
      container.append(...blocks);
      frame.append(container);
      break;
    }
    if (!isContinuation) {
      frame.append(cloneDeep(part));
    } else if (part.localName === "prefix" && part.textContent) {
      const gap = cloneShallow(part);
      const width = `${getOwnWidth(part)}px`;
      Object.assign(gap.style, { display: "inline-block", minWidth: 0, width });
      frame.append(gap);
    }
  }
  return frame;
}

/** @param dropsTop the page begins here, and has counted no room above the paragraph */
function fitParagraphSpacing(
  textLine: HTMLElement | undefined,
  line: ContentLine,
  level: number,
  dropsTop: boolean,
): void {
  if (!textLine || !printDomUtils.hasParagraphSpacing(textLine)) return;
  if (dropsTop || !linePositionResolver.beginsTextLine(line, level)) textLine.style.marginTop = "0";
  if (!linePositionResolver.endsTextLine(line, level)) textLine.style.marginBottom = "0";
}

// Blocks

type LineOfBlock = Exclude<ContentLine, { readonly type: "text-mode-line" }>;

function cloneElements(line: LineOfBlock): HTMLElement[] {
  const copies = getElementsOf(line).map(cloneDeep);
  const [copy] = copies;
  if (copy && line.type === "simple-tabular-line") keepCellWidths(line, copy);
  if (line.type === "table-line") closeTable(line.trs.at(-1), copies.at(-1));
  if (copy && line.levels[0]?.block.type === "multiline-block") {
    const isLast = line.lineIndex === line.nOfLines - 1;
    copy.style.textAlign = line.lineIndex === 0 ? "left" : isLast ? "right" : "center";
  }
  return copies;
}

/** Rows of LaTeX tables leave the rule below them to the next one, which stands on another page. */
function closeTable(row: Element | undefined, copy: Element | undefined): void {
  const getCells = (of: Element | null | undefined) => [
    ...((of as HTMLTableRowElement)?.cells ?? []),
  ];
  const rules = getCells(row?.nextElementSibling).flatMap(({ colSpan, style }) =>
    Array<string>(colSpan).fill(style.borderTop),
  );
  let column = 0;
  for (const { colSpan, style } of getCells(copy)) {
    style.borderBottom ||= rules[column] ?? "";
    column += colSpan;
  }
}

/** Alone, a row would make its columns as wide as its own cells. */
function keepCellWidths({ htmlLine }: BlockLine, copy: HTMLElement): void {
  for (const [index, cell] of [...htmlLine.children].entries()) {
    if (cell.classList.contains("align-spacer")) continue;
    const { style } = copy.children[index] as HTMLElement;
    Object.assign(style, { boxSizing: "border-box", width: `${getOwnWidth(cell)}px` });
  }
}

/** A copy of the block at the level that holds only the copies of what was `source` in it. */
function cloneBlock(
  line: ContentLine,
  level: number,
  source: HTMLElement,
  copies: readonly HTMLElement[],
): HTMLElement {
  const { blockHtml, type } = (line.levels[level] as BlockLevel).block;
  let copy = cloneShallow(source.parentElement as HTMLElement);
  copy.append(...copies);
  for (let element = source.parentElement; element && element !== blockHtml; ) {
    const parent = element.parentElement as HTMLElement;
    const outer = cloneShallow(parent);
    outer.append(...findCompanions(element, line, level), copy);
    copy = outer;
    element = parent;
  }
  // The first part of a formula is read for all of it.
  if (copy.role === "img" && !linePositionResolver.beginsBlock(line, level))
    copy.ariaHidden = "true";
  fitEdges(copy, line, level);
  if (type === "code-section-block") fitEdges(copy.firstElementChild as HTMLElement, line, level);
  if (type === "multiline-block") addEquationTag(copy, blockHtml, line);
  if (type === "inline-math-block" && line.type === "math-line") {
    const { leading = 0, trailing = 0 } = line.sideSpaces ?? {};
    Object.assign(copy.style, {
      minWidth: `${getOwnWidth(blockHtml)}px`,
      paddingLeft: `${leading}px`,
      paddingRight: `${trailing}px`,
    });
  }
  return copy;
}

/** What stands in a block before its lines and goes with them. */
function findCompanions(element: Element, line: ContentLine, level: number): readonly Element[] {
  const type = line.levels[level]?.block.type;
  const siblings = [...(element.parentElement?.children ?? [])];
  const before = siblings.slice(0, siblings.indexOf(element));
  if (element.localName === "tbody") return before.map(cloneDeep);
  // The lines are drawn anew once the page is laid out.
  if (type === "underline-section") return before.map(cloneShallow);
  const isHeading = type === "theorem-block" && linePositionResolver.beginsBlock(line, level);
  return isHeading ? before.map(cloneDeep) : [];
}

/** The number of the equation shows beside its last line and keeps its room beside the others. */
function addEquationTag(copy: HTMLElement, block: HTMLElement, line: ContentLine): void {
  const tag = block.querySelector(":scope > ref-tag.line-tag");
  if (!tag) return;
  const tagCopy = cloneDeep(tag);
  if (line.lineIndex < line.nOfLines - 1) tagCopy.style.visibility = "hidden";
  copy.append(tagCopy);
}

/** Only the first and the last line of a block have its edges. */
function fitEdges(element: HTMLElement, line: ContentLine, level: number): void {
  const { style } = element;
  if (!linePositionResolver.beginsBlock(line, level)) {
    Object.assign(style, { marginTop: 0, paddingTop: 0, borderTopWidth: 0 });
  }
  if (!linePositionResolver.endsBlock(line, level)) {
    Object.assign(style, { marginBottom: 0, paddingBottom: 0, borderBottomWidth: 0 });
  }
}
