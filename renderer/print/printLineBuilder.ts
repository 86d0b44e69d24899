import { editAreaDom } from "../editor-view/editAreaDom.ts";
import { linePositionResolver } from "./linePositionResolver.ts";
import { printDomUtils } from "./printDomUtils.ts";
import type {
  BlockLevel,
  BlockLine,
  ContentLine,
  InlineMathBlock,
  LinesBlock,
  LinesBlockType,
  PrintBlock,
  PrintLine,
  PrintSubLine,
  SideSpaces,
} from "./types.ts";

/**
 * The second measuring pass: the visual lines become the flat list of lines that pages are broken
 * between. Blocks with lines, rows or entries dissolve into these, and each remembers the blocks
 * around it, which the page builder puts around it again.
 */
export const PrintLineBuilder = {
  construct: (lines: readonly PrintSubLine[]): readonly PrintLine[] => constructLines(lines, []),
};

type Levels = readonly BlockLevel[];

function constructLines(lines: readonly PrintSubLine[], levels: Levels): readonly PrintLine[] {
  return lines.flatMap((line) => processLine(line, levels));
}

function processLine(line: PrintSubLine, outer: Levels): readonly PrintLine[] {
  const [block, ...others] = line.blocks;
  if (block && others.length === 0) {
    if (block.type === "page-break") return [{ type: "page-break-line", rect: line.rect }];
    // It only says how LaTeX numbers what follows.
    if (block.type === "non-text-block" && block.blockHtml.textContent === "\\appendix") return [];
    if ("lines" in block) return constructLines(block.lines, [{ block, line }, ...outer]);
    const found = findLinesOf(block, [{ block: block as LinesBlock, line }, ...outer]);
    // A block that is drawn in another way prints in one piece.
    if (found.length > 0) return found;
  }
  const formula = findInlineMathWithBlankLeadingTrailing(line);
  const mathLines = formula ? findAreaLines(formula.block.blockHtml) : [];
  if (formula && mathLines.length > 1) {
    return buildLines("math-line", mathLines, [{ block: formula.block, line }, ...outer], formula);
  }
  const { lineIndex, nOfLines, subLineIndex, subLineCount, rect } = line;
  const position = { lineIndex, nOfLines, subLineIndex, subLineCount };
  return [
    assignSpacing({ type: "text-mode-line", subLine: line, ...position, rect, levels: outer }),
  ];
}

// Blocks that hold lines, rows or entries

type RowsBlockType = Exclude<LinesBlockType, "table-block">;

interface LinesKind {
  readonly type: BlockLine["type"];
  find(block: HTMLElement): readonly HTMLElement[];
}

const mathLines: LinesKind = { type: "math-line", find: findAreaLines };

const linesKinds: Readonly<Record<RowsBlockType, LinesKind>> = {
  "math-container-block": mathLines,
  "multiline-block": mathLines,
  "code-section-block": { type: "code-section", find: findAreaLines },
  "align-block": {
    type: "simple-tabular-line",
    find: (block) => query(block, "matrix > .align-grid > .align-row", tableRows),
  },
  "gather-block": { type: "simple-tabular-line", find: (block) => query(block, tableRows) },
  "toc-block": {
    type: "toc-line",
    find: (block) => query(block, "toc-wrapper > editarea > line", "toc-wrapper > div"),
  },
  "bibliography-block": {
    type: "bibliography-line",
    find: (block) => query(block, "div > div.csl-context > div", "div"),
  },
};

const tableRows = "matrix > table > tbody > tr";

function findLinesOf(block: PrintBlock, levels: Levels): readonly PrintLine[] {
  if (block.type === "table-block") return findTableLines(block.blockHtml, levels);
  if (!(block.type in linesKinds)) return [];
  const { type, find } = linesKinds[block.type as RowsBlockType];
  return buildLines(type, find((block as LinesBlock).blockHtml), levels);
}

function findAreaLines(block: HTMLElement): readonly HTMLElement[] {
  const [area] = editAreaDom.findEditors(block);
  return area ? editAreaDom.findEditLines(area) : [];
}

/** What the first of the paths that leads anywhere finds. */
function query(block: Element, ...paths: readonly string[]): readonly HTMLElement[] {
  const found = paths.map((path) => [...block.querySelectorAll<HTMLElement>(`:scope > ${path}`)]);
  return found.find((elements) => elements.length > 0) ?? [];
}

function buildLines(
  type: BlockLine["type"],
  elements: readonly HTMLElement[],
  levels: Levels,
  sideSpaces?: SideSpaces,
): readonly PrintLine[] {
  return elements.map((htmlLine, lineIndex) =>
    assignSpacing({
      type,
      htmlLine,
      sideSpaces,
      rect: printDomUtils.getRectBounding(htmlLine),
      levels,
      lineIndex,
      nOfLines: elements.length,
      ...wholeLine,
    }),
  );
}

const wholeLine = { subLineIndex: 0, subLineCount: 1 };

/** The caption counts as a line of the table, which it begins or ends. */
function findTableLines(block: HTMLElement, levels: Levels): readonly PrintLine[] {
  const caption = getTableFrame(block).querySelector<HTMLElement>(
    ":scope > .role-table-caption-container",
  );
  const isAbove = caption?.nextElementSibling?.localName === "table";
  const groups = groupRows(block).map((trs) => ({ type: "table-line", trs }) as const);
  const lines = caption
    ? [{ type: "table-caption-line", htmlLine: caption } as const, ...groups]
    : groups;
  if (caption && !isAbove) lines.push(...lines.splice(0, 1));
  return lines.map((line, lineIndex) =>
    assignSpacing({
      ...line,
      rect:
        line.type === "table-line"
          ? printDomUtils.unionAll(line.trs)
          : printDomUtils.getRectWithMargin(line.htmlLine),
      levels,
      lineIndex,
      nOfLines: lines.length,
      ...wholeLine,
    }),
  );
}

/** LaTeX tables have none of their own. */
const getTableFrame = (block: HTMLElement): Element =>
  block.querySelector(":scope > matrix") ?? block;

/** Rows below a cell that reaches down to them lack its columns, and stay with the row above. */
function groupRows(block: HTMLElement): readonly (readonly HTMLElement[])[] {
  const frame = getTableFrame(block);
  const columns = frame.querySelectorAll(":scope > table > colgroup > col").length;
  const groups: HTMLElement[][] = [];
  for (const row of query(frame, "table > tbody > tr")) {
    const { cells } = row as HTMLTableRowElement;
    const width = [...cells].reduce((sum, cell) => sum + cell.colSpan, 0);
    if (width < columns && groups.length > 0) groups.at(-1)?.push(row);
    else groups.push([row]);
  }
  return groups;
}

/** A formula with nothing but blanks beside it can be broken between its lines. */
function findInlineMathWithBlankLeadingTrailing({ blocks, hasPrefix }: PrintSubLine) {
  const isFormula = (block: PrintBlock) => block.type === "inline-math-block";
  const index = blocks.findIndex(isFormula);
  const isAlone = blocks.every(
    (block, place) =>
      place === index || (block.type === "text-block" && !block.textBlockHtml.textContent?.trim()),
  );
  if (hasPrefix || index < 0 || !isAlone) return undefined;
  const sumWidths = (beside: readonly PrintBlock[]) =>
    beside.reduce((sum, { rect }) => sum + rect.right - rect.left, 0);
  return {
    block: blocks[index] as InlineMathBlock,
    leading: sumWidths(blocks.slice(0, index)),
    trailing: sumWidths(blocks.slice(index + 1)),
  };
}

// Room around a line

type UnspacedLine<Line = ContentLine> = Line extends unknown
  ? Omit<Line, "leadingSpacing" | "trailingSpacing">
  : never;

/** A line that begins or ends blocks takes their margins and headings to its page. */
function assignSpacing(found: UnspacedLine): ContentLine {
  const line = { ...found, leadingSpacing: 0, trailingSpacing: 0 } as ContentLine;
  let { top, bottom } = line.rect;
  const textLine = line.type === "text-mode-line" ? line.subLine.lineHtml : undefined;
  if (textLine && printDomUtils.hasParagraphSpacing(textLine)) {
    if (line.lineIndex === 0) top -= printDomUtils.getPixels(textLine, "margin-top");
    // Below the last line of the document it may reach into the margin, as below any other line.
    if (line.levels.length > 0 && linePositionResolver.endsBlock(line, 0)) {
      bottom += printDomUtils.getPixels(textLine, "margin-bottom");
    }
  }
  // Alone on a new page, a row draws the border that it shares with the one above.
  if (hasRowAbove(line)) top -= 1;
  for (const [level, { block, line: outer }] of line.levels.entries()) {
    const begins = linePositionResolver.beginsBlock(line, level);
    const ends = linePositionResolver.endsBlock(line, level);
    if (!begins && !ends) break;
    // The line around a theorem has the theorem's spacing.
    const box = printDomUtils.getRectWithMargin(
      block.type === "theorem-block" ? outer.lineHtml : block.blockHtml,
    );
    if (begins) top = Math.min(top, box.top);
    if (ends) bottom = Math.max(bottom, box.bottom);
  }
  return {
    ...line,
    leadingSpacing: line.rect.top - top,
    trailingSpacing: bottom - line.rect.bottom,
  };
}

export function hasRowAbove(line: ContentLine): boolean {
  return line.type === "table-line" && !!line.trs[0]?.previousElementSibling;
}
