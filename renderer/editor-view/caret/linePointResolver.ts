// From a point to the caret position of a line. Every click and every move of the caret to
// another line ends here. The browser's own query is no help: it knows nothing outside the window,
// nor of blocks that count as one character.
import { isRTL } from "../../model/edit/rtlDetector.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { CursorPosition, PreviousCaret, ZoomPos, ZoomRect } from "../types.ts";
import { CursorPositionBuilder } from "./CursorPositionBuilder.ts";
import { LineChars } from "./charPositionSearch.ts";
import { closestVLineResolver } from "./closestVLineResolver.ts";
import { horizontalCursorInference } from "./horizontalCursorInference.ts";
import { lineDirectionSides } from "./lineDirectionSides.ts";
import { visualCursorBuilder } from "./visualCursorBuilder.ts";
import { type VisualLine, visualLineExtractor } from "./visualLineExtractor.ts";

export const linePointResolver = {
  /** The position whose caret is drawn nearest to the point in the visual line at its height. */
  build: (line: HTMLElement, pos: ZoomPos, prevPos?: PreviousCaret): CursorPosition =>
    buildPosition(line, pos, findNearestIndex(line, pos), prevPos),

  /** The position where somebody who points there wants to write: beside mixed text its visual line
   * begins or ends, wherever that is drawn. */
  buildForWriting(line: HTMLElement, pos: ZoomPos): CursorPosition {
    const { chars, row } = measure(line, pos);
    const isLeft = row !== undefined && pos.left < row.rect.left;
    const isBeside = isLeft || (row !== undefined && pos.left > row.rect.right);
    if (!isBeside || !mayRunBothWays(line)) return linePointResolver.build(line, pos);
    const isStart = isLeft === (chars.lineDir === "ltr");
    return linePointResolver.buildEdge(line, pos, isStart ? "start" : "end");
  },

  /** The position where the text of the visual line at that height begins or ends. In mixed text it
   * may be drawn anywhere in it. */
  buildEdge(line: HTMLElement, pos: ZoomPos, edge: "start" | "end"): CursorPosition {
    const measured = measure(line, pos);
    const { chars, row, visualLines } = measured;
    if (!row) return buildPosition(line, pos, 0);
    const { start, end } = findRange(chars, visualLines, row);
    if (edge === "start") return buildPosition(line, pos, start);
    // The caret behind a line break stands in the next visual line only.
    return buildPosition(line, pos, isDrawnInRow(measured, end, pos) ? end : end - 1);
  },

  /** Whether the caret shows in the visual line at that height. Beside a block that fills one it
   * can stand at the text above or below. */
  isDrawnInRow: ({ charIndex, line }: CursorPosition, pos: ZoomPos): boolean =>
    isDrawnInRow(measure(line, pos), charIndex, pos),
};

function isDrawnInRow(
  { chars, row, visualLines }: ReturnType<typeof measure>,
  index: number,
  pos: ZoomPos,
): boolean {
  const place = findDrawn(chars, index, visualLines, pos);
  return horizontalCursorInference.findWLine(visualLines, place) === row;
}

function buildPosition(line: HTMLElement, pos: ZoomPos, index: number, prevPos?: PreviousCaret) {
  return new CursorPositionBuilder()
    .withLine(line)
    .withCharIndex(index)
    .withRequestGeoPos(pos)
    .withPrevCursorPos(prevPos)
    .build();
}

function measure(line: HTMLElement, pos: ZoomPos) {
  const blocks = editAreaDom.findBlocks(line);
  const visualLines = visualLineExtractor.extract(line, blocks, pos.zc);
  return {
    chars: new LineChars(line, blocks, pos.zc),
    visualLines,
    row: horizontalCursorInference.findWLineFromGeo(visualLines, pos),
  };
}

function findNearestIndex(line: HTMLElement, pos: ZoomPos): number {
  const { chars, row, visualLines } = measure(line, pos);
  if (!row) return 0;
  return mayRunBothWays(line)
    ? findNearestDrawn(chars, visualLines, row, pos)
    : findFirst(chars, (index) => isBehind(chars.rectsAt(index), visualLines, row, pos));
}

const mayRunBothWays = (line: HTMLElement): boolean =>
  lineDirectionSides.getLineDir(line) === "rtl" || isRTL(line.textContent ?? "");

/** Whether the caret before the character is the one nearer to the point, not the one after it. */
function isBehind(
  rects: readonly [ZoomRect, ...ZoomRect[]],
  visualLines: readonly VisualLine[],
  row: VisualLine,
  pos: ZoomPos,
): boolean {
  const { findWLine } = horizontalCursorInference;
  const last = rects.at(-1) as ZoomRect;
  if (visualLines.indexOf(findWLine(visualLines, last) as VisualLine) < visualLines.indexOf(row)) {
    return false;
  }
  const before = lineDirectionSides.vlineFromRect(rects[0], "left");
  if (isBelow(rects[0], visualLines, row)) return true;
  const after = lineDirectionSides.vlineFromRect(last, "right");
  const { resolveClosestVLineFrom2VLines } = closestVLineResolver;
  return resolveClosestVLineFrom2VLines(before, after, pos, visualLines) === before;
}

function isBelow(rect: ZoomRect, visualLines: readonly VisualLine[], row: VisualLine): boolean {
  const found = horizontalCursorInference.findWLine(visualLines, rect) as VisualLine;
  return visualLines.indexOf(found) > visualLines.indexOf(row);
}

/** In mixed text neighbours in the text needn't be neighbours on the screen, so that every caret
 * of the visual line is compared. */
function findNearestDrawn(
  chars: LineChars,
  visualLines: readonly VisualLine[],
  row: VisualLine,
  pos: ZoomPos,
): number {
  const { start, end } = findRange(chars, visualLines, row);
  let nearest = start;
  let nearestPlace: { left: number; top: number; bottom: number } | undefined;
  for (let index = start; index <= end; index++) {
    const vline = findDrawn(chars, index, visualLines, pos);
    const { resolveClosestVLineFrom2VLines } = closestVLineResolver;
    if (
      !nearestPlace ||
      resolveClosestVLineFrom2VLines(nearestPlace, vline, pos, visualLines) === vline
    ) {
      nearest = index;
      nearestPlace = vline;
    }
  }
  return nearest;
}

/** Where the caret of the index is drawn; of two places the one nearer to the point. */
function findDrawn(
  chars: LineChars,
  index: number,
  visualLines: readonly VisualLine[],
  pos: ZoomPos,
) {
  const ivline = visualCursorBuilder.extractVLine(chars.tupleAt(index), visualLines, pos.zc);
  return closestVLineResolver.resolveMainPlace(ivline, pos, visualLines).vline;
}

/** The characters of a visual line. */
function findRange(chars: LineChars, visualLines: readonly VisualLine[], row: VisualLine) {
  const above = visualLines[visualLines.indexOf(row) - 1];
  const findEnd = (of: VisualLine) =>
    findFirst(chars, (index) => isBelow(chars.rectsAt(index)[0], visualLines, of));
  return { start: above ? findEnd(above) : 0, end: findEnd(row) };
}

/** The first character that passes a test which all behind it pass too; the line's end if none. */
function findFirst(chars: LineChars, test: (index: number) => boolean): number {
  let low = 0;
  let high = chars.total;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (test(middle)) high = middle;
    else low = middle + 1;
  }
  return low;
}
