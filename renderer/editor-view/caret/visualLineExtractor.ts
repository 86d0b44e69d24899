// A line of the document may wrap: these are the lines that a reader sees.
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, ZoomRect } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { rangeRects } from "./rangeRects.ts";

/** One rectangle of a block; a text that wraps has one for each visual line. */
export interface RectBlock {
  readonly block: HTMLElement;
  readonly isChar: boolean;
  readonly rect: ZoomRect;
}

/** The bands of a line's visual lines fill the line's box without a gap. */
export interface VisualLine {
  readonly rect: ZoomRect;
  /** From left to right. */
  readonly rbs: readonly RectBlock[];
}

export const visualLineExtractor = {
  extract(line: HTMLElement, blocks: readonly HTMLElement[], zc: DocZoomContainer): VisualLine[] {
    const pieces = blocks
      .flatMap((block) => extractRectBlocks(block, zc))
      .sort((a, b) => a.rect.top - b.rect.top);
    // Math never wraps, and a script may stand clear of the letters beside it.
    const rows = editAreaDom.isTextEditLine(line) ? splitIntoRows(pieces) : [pieces];
    if (pieces.length === 0) return [];
    const boxes = rows.map(boundingBox);
    const lineRect = zoomRectGeometry.getBCRect(line, zc);
    return rows.map((rbs, index) => {
      const box = boxes[index] as ZoomRect;
      const above = boxes[index - 1];
      const below = boxes[index + 1];
      const top = above ? middleBetween(above, box) + 1 : Math.min(box.top, lineRect.top);
      const bottom = below ? middleBetween(box, below) : Math.max(box.bottom, lineRect.bottom);
      return {
        rect: { ...box, top, bottom },
        rbs: rbs.sort((a, b) => a.rect.left - b.rect.left),
      };
    });
  },
};

function extractRectBlocks(block: HTMLElement, zc: DocZoomContainer): RectBlock[] {
  if (!editAreaDom.isChar(block)) {
    const rects = editAreaDom.isInlineDiagram(block)
      ? [reachTextRow(block, zoomRectGeometry.getBCRect(block, zc))]
      : rangeRects.getCompositeBlockRects(block, zc);
    return rects.map((rect) => ({ block, isChar: false, rect }));
  }
  const text = editAreaDom.rangeFrom2Indexes(block, 0, block.textContent?.length ?? 0);
  return zoomRectGeometry.getBCRects(text, zc).map((rect) => ({ block, isChar: true, rect }));
}

/** A diagram drawn above or below the baseline still belongs to the text beside it. */
function reachTextRow(diagram: HTMLElement, rect: ZoomRect): ZoomRect {
  const raised = editAreaDom.getComputedStyleAsNumber(diagram, "vertical-align");
  if (raised > 0) return { ...rect, bottom: rect.bottom + raised };
  const isBelowBaseline = raised < 0 && raised + zoomRectGeometry.heightOf(rect) <= 0;
  return isBelowBaseline ? { ...rect, top: rect.bottom + raised - 5 } : rect;
}

function splitIntoRows(pieces: readonly RectBlock[]): RectBlock[][] {
  const rows: RectBlock[][] = [];
  let bottom = Number.NEGATIVE_INFINITY;
  for (const piece of pieces) {
    if (piece.rect.top < bottom - 2) {
      rows.at(-1)?.push(piece);
      // The lowest so far: a small block high up beside a tall one must not end the row.
      bottom = Math.max(bottom, piece.rect.bottom);
    } else {
      rows.push([piece]);
      bottom = piece.rect.bottom;
    }
  }
  return rows;
}

function boundingBox(row: readonly RectBlock[]): ZoomRect {
  const rects = row.map(({ rect }) => rect);
  return {
    left: Math.min(...rects.map(({ left }) => left)),
    top: Math.min(...rects.map(({ top }) => top)),
    right: Math.max(...rects.map(({ right }) => right)),
    bottom: Math.max(...rects.map(({ bottom }) => bottom)),
    zc: (rects[0] as ZoomRect).zc,
  };
}

function middleBetween(upper: ZoomRect, lower: ZoomRect): number {
  return Math.round((upper.bottom + lower.top) / 2);
}
