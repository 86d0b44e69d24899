import { editAreaDom } from "../editor-view/editAreaDom.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { brokenTable } from "./fitToColumn.ts";
import { type EdgeRect, printDomUtils } from "./printDomUtils.ts";
import { cutIntoVisualLines } from "./textPieces.ts";
import type { PrintBlock, PrintSubLine } from "./types.ts";

/**
 * The first measuring pass: describes the laid-out copy as visual lines, each with what stands on
 * it. Composites with lines of text bring these along, so that pages can break between them.
 */
export const PrintBlockFinder = {
  parse(mathType: HTMLElement): readonly PrintSubLine[] {
    const area = mathType.querySelector<HTMLElement>(":scope > math-edit-container > editarea");
    return area ? processLines(area, true) : [];
  },
};

function processLines(area: HTMLElement, isTopLevel = false): readonly PrintSubLine[] {
  return countLines(findLines(area, isTopLevel));
}

const findLines = (area: HTMLElement, isTopLevel = false): readonly FoundLine[] =>
  editAreaDom
    .findEditLines(area)
    .flatMap((line) => splitLine(line, isTopLevel).map(growToLineHeight));

const countLines = (lines: readonly FoundLine[]): readonly PrintSubLine[] =>
  lines.map((line, lineIndex) => ({ ...line, lineIndex, nOfLines: lines.length }));

/** Its headings, and the lines of its question, hint and solution. */
function findExerciseLines(exercise: HTMLElement): readonly FoundLine[] {
  const parts = exercise.querySelectorAll<HTMLElement>(
    ":scope > .exercise-heading, :scope > .exercise-section > *",
  );
  return [...parts].flatMap((part) =>
    part.localName === "editarea" ? findLines(part) : keepWhole(part),
  );
}

/** Its place among the lines of the area comes once all of them are known. */
type FoundLine = Omit<PrintSubLine, "lineIndex" | "nOfLines">;

function splitLine(line: HTMLElement, isTopLevel: boolean): readonly FoundLine[] {
  const elements = editAreaDom.findBlocks(line);
  const prefix = line.querySelector(":scope > prefix");
  const common = {
    lineHtml: line,
    hasPrefix: !!prefix?.textContent,
  };
  const found = editAreaDom.isSectionLine(line)
    ? []
    : combineToPrintLine(elements.flatMap((element) => findPrintBlocks(element, isTopLevel)));
  // Headings and lines without content aren't cut.
  if (found.length === 0) return [{ ...keepWhole(line), ...common }];
  return found.map(({ blocks, rect }, subLineIndex) => ({
    ...common,
    blocks,
    rect,
    subLineIndex,
    subLineCount: found.length,
    isBreakable: true,
  }));
}

const keepWhole = (lineHtml: HTMLElement): FoundLine => ({
  lineHtml,
  hasPrefix: false,
  blocks: [],
  rect: printDomUtils.getRectBounding(lineHtml),
  subLineIndex: 0,
  subLineCount: 1,
  isBreakable: false,
});

interface BlocksInLine {
  readonly blocks: PrintBlock[];
  rect: EdgeRect;
}

/** Puts blocks that stand side by side on one visual line. */
function combineToPrintLine(blocks: readonly PrintBlock[]): readonly BlocksInLine[] {
  const lines: BlocksInLine[] = [];
  for (const block of blocks) {
    const open = lines.at(-1);
    // A table that is broken over pages has words beside it no longer.
    if (open && block.type !== "table-block" && isLineRectIntersect(open.rect, block.rect)) {
      open.blocks.push(block);
      open.rect = printDomUtils.union(open.rect, block.rect);
    } else {
      lines.push({ blocks: [block], rect: block.rect });
    }
  }
  return lines;
}

function isLineRectIntersect(line: EdgeRect, block: EdgeRect): boolean {
  const bottom = Math.round(line.bottom);
  const top = Math.round(block.top);
  if (bottom <= top || block.bottom <= line.top) return false;
  // A wrapped block may reach a little into the line above, but it starts further left.
  const middle = (line.right - line.left) / 2;
  return !(bottom <= top + 2 && line.right >= block.left + middle);
}

/** The letters alone are lower than their line. */
function growToLineHeight(line: FoundLine): FoundLine {
  const { rect } = line;
  const missing = printDomUtils.getPixels(line.lineHtml, "line-height") - (rect.bottom - rect.top);
  if (missing <= 0) return line;
  const half = missing / 2;
  return { ...line, rect: { ...rect, top: rect.top - half, bottom: rect.bottom + half } };
}

const linesKinds = {
  "\\multiline": "multiline-block",
  "\\code-section": "code-section-block",
  "\\align": "align-block",
  "\\gather": "gather-block",
  "\\table-of-content": "toc-block",
  "\\bibliography": "bibliography-block",
  "\\table": "table-block",
} as const;

const textLinesKinds = {
  "\\theorem": "theorem-block",
  "\\text-mode-group": "text-mode-group",
  "\\underline-section": "underline-section",
} as const;

/** One stands on each of the two lines. As a whole the break would print an empty line between them. */
const findBreakEdges = (element: HTMLElement): readonly PrintBlock[] =>
  Array.from(element.querySelectorAll<HTMLElement>(":scope > .line-break-edge"), (edge) => ({
    type: "non-text-block",
    blockHtml: edge,
    rect: printDomUtils.getRectBounding(edge),
  }));

function findPrintBlocks(element: HTMLElement, isTopLevel: boolean): readonly PrintBlock[] {
  if (element.localName === "block") return cutIntoVisualLines(element);
  const block = editAreaDom.viewOf(element)?.getModel?.();
  const command = block?.text ?? "";
  const found = { blockHtml: element, rect: printDomUtils.getRectBounding(element) };
  if (command in linesKinds) {
    return [{ ...found, type: linesKinds[command as keyof typeof linesKinds] }];
  }
  if (element.classList.contains(brokenTable)) return [{ ...found, type: "table-block" }];
  if (blockKinds.isInlineMathArea(block)) return [{ ...found, type: "inline-math-block" }];
  if (blockKinds.isMathContainer(block)) return [{ ...found, type: "math-container-block" }];
  if (command === "\\page-break") return [{ ...found, type: "page-break" }];
  if (command === "\\line-break") return findBreakEdges(element);
  if (command === "\\exercise") {
    return [{ ...found, type: "exercise-block", lines: countLines(findExerciseLines(element)) }];
  }
  const area = editAreaDom.findEditors(element)[0];
  const isGroupKeptWhole =
    command === "\\text-mode-group" &&
    (!isTopLevel || element.classList.contains("group-symbol-collapsed"));
  if (command in textLinesKinds && area && !isGroupKeptWhole) {
    const type = textLinesKinds[command as keyof typeof textLinesKinds];
    return [{ ...found, type, lines: processLines(area) }];
  }
  return [
    {
      type: "non-text-block",
      blockHtml: element,
      rect: printDomUtils.getRectWithMargin(element),
    },
  ];
}
