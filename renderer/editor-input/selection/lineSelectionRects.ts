// The highlight of characters in one rendered line.
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";

const { expand, getBCRectToRect, getBCRectsToRect } = zoomRectGeometry;

/** From one character up to another, relative to the origin. */
export function buildRectsFromLine(
  line: HTMLElement,
  from: number,
  to: number,
  origin: ZoomRect,
): ZoomRect[] {
  if (editAreaDom.isLazyLine(line)) return [getBCRectToRect(line, origin)];
  const blocks = editAreaDom.findBlocks(line);
  const last = blocks.at(-1);
  if (!last) return [getBCRectToRect(editAreaDom.getEmptyBlock(line) ?? line, origin)];

  const rects: ZoomRect[] = [];
  let start = 0;
  for (const block of blocks) {
    const count = domCharIndex.getNumberOfCharsInBlock(block);
    if (start + count > from) {
      rects.push(...getBlockRects(block, Math.max(0, from - start), to - start, count, origin));
      if (start + count >= to) break;
    }
    start += count;
  }
  return rects.length > 0 ? joinRects(rects) : [getLineEndMark(line, last, origin)];
}

function getBlockRects(
  block: HTMLElement,
  from: number,
  to: number,
  count: number,
  origin: ZoomRect,
): ZoomRect[] {
  if (editAreaDom.isNonChar(block)) {
    const rects = getRectsWithMargin(block, origin);
    // The selection ends in front of the block.
    return to > 0 ? rects : rects.slice(0, 1).map((rect) => ({ ...rect, right: rect.left }));
  }
  if (from === 0 && to >= count) return getBCRectsToRect(block, origin);
  return getTextRects(block, from, Math.min(to, count), origin);
}

export function getTextRects(
  block: HTMLElement,
  from: number,
  to: number,
  origin: ZoomRect,
): ZoomRect[] {
  const text = graphemeText.getGraphemeString(block);
  const node = block.firstChild ?? block;
  measuredRange ??= document.createRange();
  measuredRange.setStart(node, text.rawIndexAt(from));
  measuredRange.setEnd(node, text.rawIndexAt(to));
  return getBCRectsToRect(measuredRange, origin);
}

/** One for all: the browser corrects every living range whenever an element goes, and those of a
 * thousand matches made each later change of the page slow. */
let measuredRange: Range | undefined;

function getRectsWithMargin(block: HTMLElement, origin: ZoomRect): ZoomRect[] {
  const mayWrap =
    editAreaDom.isSubSuperScript(block) ||
    editAreaDom.isBibCiteBlock(block) ||
    editAreaDom.isSectionRef(block);
  if (mayWrap) return getBCRectsToRect(block, origin);
  const style = getComputedStyle(block);
  const margin = (side: "Left" | "Top" | "Right" | "Bottom") => toPixels(style[`margin${side}`]);
  // A sign that ends the phrase stands in the room at the formula's right
  const next = block.nextElementSibling;
  const taken = next?.classList.contains("ends-phrase") && getComputedStyle(next).marginLeft;
  return [
    expand(getBCRectToRect(block, origin), {
      left: margin("Left"),
      top: margin("Top"),
      right: margin("Right") + Math.min(0, toPixels(taken || "0")),
      bottom: margin("Bottom"),
    }),
  ];
}

const toPixels = (length: string): number => Number.parseFloat(length) || 0;

/** Stands for the selected end of a line. */
function getLineEndMark(line: HTMLElement, last: HTMLElement, origin: ZoomRect): ZoomRect {
  const rect = getBCRectsToRect(last, origin).at(-1) ?? getBCRectToRect(last, origin);
  return editAreaDom.getTextDirectionFromLine(line) === "ltr"
    ? { ...rect, left: rect.right, right: rect.right + 2 }
    : { ...rect, left: rect.left - 2, right: rect.left };
}

/** Neighbours that touch become one; where their heights differ they only close up. */
function joinRects(rects: readonly ZoomRect[]): ZoomRect[] {
  const joined: ZoomRect[] = [];
  for (const next of rects) {
    const last = joined.at(-1);
    if (!last || !isNear(next.left, last.right)) {
      joined.push(next);
    } else if (isNear(next.top, last.top) && isNear(next.bottom, last.bottom)) {
      joined[joined.length - 1] = { ...last, right: next.right };
    } else {
      joined[joined.length - 1] = { ...last, right: next.left + 0.5 };
      joined.push(next);
    }
  }
  return joined;
}

function isNear(a: number, b: number): boolean {
  return Math.abs(a - b) <= 2;
}
