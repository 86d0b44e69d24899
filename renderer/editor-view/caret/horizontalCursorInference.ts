// Where a caret line stands among a line's visual lines, and what it takes its height from.
import { clamp } from "../../model/geometry/clamp.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, ZoomPos, ZoomRect } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { lineDirectionSides, type Side, type VLine } from "./lineDirectionSides.ts";
import type { RectBlock, VisualLine } from "./visualLineExtractor.ts";

const { almostMatch } = lineDirectionSides;

/** The vertical anchor of a caret inside a visual line. */
export type CursorHPosition =
  | { readonly type: "edit-area-block"; readonly block: HTMLElement; readonly rect: ZoomRect }
  | { readonly type: "empty-block"; readonly emptyBlockRect: ZoomRect }
  | {
      readonly type: "base-line-block";
      readonly baselineBlockRect: ZoomRect;
    }
  | { readonly type: "rect-block"; readonly rb: RectBlock }
  | {
      readonly type: "custom-baseline";
      readonly info: { readonly top: number; readonly positionType: string };
    }
  | {
      readonly type: "non-char-block-intersection";
      readonly top: number;
      readonly bottom: number;
    };

/** A caret line, with the empty room between two blocks that stands for the same place. */
export type VLineExtended =
  | { readonly type: "non-extended"; readonly vline: VLine }
  | { readonly type: "extended"; readonly vline: VLine; readonly extended: Gap };

/**
 * Runs from the right edge of the block before to the left edge of the block after, with the
 * height of the whole visual line.
 */
interface Gap extends VLine {
  readonly right: number;
}

export const horizontalCursorInference = {
  // A text line without its empty block falls back to the same anchor as a math line: the baseline
  // block, or else the line's own rectangle.
  inferCursorHPositionEmptyLine(line: HTMLElement, zc: DocZoomContainer): CursorHPosition {
    const emptyBlock = editAreaDom.getEmptyBlock(line);
    return editAreaDom.isTextEditLine(line) && emptyBlock
      ? { type: "empty-block", emptyBlockRect: zoomRectGeometry.getBCRect(emptyBlock, zc) }
      : anchorOfMathLine(line, zc);
  },

  /** `element` is the block that the caret stands at. */
  inferCursorHPosition(
    line: HTMLElement,
    visualLine: VisualLine,
    element: HTMLElement,
  ): CursorHPosition {
    // The order of the checks is the order of preference. A math line is anchored as a whole; in a
    // text line a real character comes first, then the block's own baseline, then the place of a
    // letter, and the blocks' common height is the last resort.
    if (!editAreaDom.isTextEditLine(line)) return anchorOfMathLine(line, visualLine.rect.zc);
    // Any character of the visual line will do, even one far from `element`, so the caret keeps
    // its height along the row.
    const rb = visualLine.rbs.find(({ isChar }) => isChar);
    if (rb) return { type: "rect-block", rb };
    const info = editAreaDom.viewOf(element)?.getDefaultBaseLine?.();
    if (info) return { type: "custom-baseline", info };
    const letterRect = findLetterPlace(line, visualLine, element);
    if (letterRect) return { type: "empty-block", emptyBlockRect: letterRect };
    // The height that all blocks share: 0 to 20 and 5 to 30 give 5 to 20. Blocks without common
    // height, such as 0 to 10 and 15 to 30, give a top of 15 and a bottom of 10, which is why the
    // two are put in order below.
    const top = Math.max(...visualLine.rbs.map(({ rect }) => rect.top));
    const bottom = Math.min(...visualLine.rbs.map(({ rect }) => rect.bottom));
    return {
      type: "non-char-block-intersection",
      top: Math.min(top, bottom),
      bottom: Math.max(top, bottom),
    };
  },

  findWLine(visualLines: readonly VisualLine[], vline: VLine): VisualLine | undefined {
    // The middle is used so that a caret reaching slightly above its row isn't taken for one in
    // the row before.
    return findRowAt(visualLines, (vline.top + vline.bottom) / 2);
  },
  findWLineFromGeo(visualLines: readonly VisualLine[], pos: ZoomPos): VisualLine | undefined {
    return findRowAt(visualLines, pos.top);
  },

  findRectBLock(rectBlocks: readonly RectBlock[], pos: ZoomPos): RectBlock | undefined {
    // Relies on blocks ordered from left to right. A point in a gap gets the block behind the gap,
    // however near the other is; `findSelectedRectByPos` weighs the distances instead.
    return rectBlocks.find(({ rect }) => rect.right > pos.left) ?? rectBlocks.at(-1);
  },

  /** The end of its visual line at which a caret line stands. */
  isAtEdge(visualLines: readonly VisualLine[], vline: VLine): [VisualLine, Side] | undefined {
    const row = horizontalCursorInference.findWLine(visualLines, vline);
    // An empty line has one visual line without blocks, and so no edge to report.
    if (!row || visualLines[0]?.rbs.length === 0) return undefined;
    if (almostMatch(vline.left, row.rect.left)) return [row, "left"];
    return almostMatch(vline.left, row.rect.right) ? [row, "right"] : undefined;
  },

  /** The block under the point or nearest to it. */
  findSelectedRectByPos(rectBlocks: readonly RectBlock[], pos: ZoomPos): RectBlock | undefined {
    const [first] = rectBlocks;
    const last = rectBlocks.at(-1);
    // Points before the first block or past the last are settled up front, which leaves the loop
    // only those in between.
    if (!first || pos.left <= first.rect.right) return first;
    if (last && pos.left >= last.rect.left) return last;
    for (const [index, left] of rectBlocks.entries()) {
      const right = rectBlocks[index + 1];
      if (spans(left.rect, pos)) return left;
      if (!right || spans(right.rect, pos)) return right ?? last;
      if (left.rect.right < pos.left && pos.left < right.rect.left) {
        // Between blocks that end at 10 and start at 20, a point at 14 goes to the left one; at 15
        // the tie goes to the right one.
        return pos.left - left.rect.right < right.rect.left - pos.left ? left : right;
      }
    }
    return last;
  },

  // Moves a point into the nearest block of the visual line, one unit inside its borders, so that
  // a later lookup doesn't land on a neighbour that shares the border.
  clampPosWithWLine(visualLine: VisualLine, pos: ZoomPos): ZoomPos {
    const margin = 1;
    const { rect } = visualLine;
    const block =
      horizontalCursorInference.findSelectedRectByPos(visualLine.rbs, pos)?.rect ?? rect;
    // Only the part of the block within the row counts: a block from 0 to 40 in a row from 10 to
    // 30 allows tops from 11 to 29.
    const top = Math.max(block.top, rect.top) + margin;
    const bottom = Math.min(block.bottom, rect.bottom) - margin;
    return {
      left: clamp(pos.left, block.left + margin, block.right - margin),
      top: clamp(pos.top, top, bottom),
      zc: pos.zc,
    };
  },

  // Looks for a block edge at the caret line. At a left edge the gap lies before that block, at a
  // right edge behind it, so both ends of one gap give the same extended range.
  inferVLineExtended(visualLines: readonly VisualLine[], vline: VLine): VLineExtended {
    const row = visualLines.find(({ rect }) => rect.bottom > vline.top) ?? visualLines[0];
    const rbs = row?.rbs ?? [];
    for (const [index, { rect }] of rbs.entries()) {
      const before = rbs[index - 1]?.rect;
      const after = rbs[index + 1]?.rect;
      if (almostMatch(rect.left, vline.left)) return withGap(vline, row, before, rect);
      if (almostMatch(rect.right, vline.left)) return withGap(vline, row, rect, after);
      // Strictly inside a block there is no gap to find, and the blocks further on needn't be
      // tried.
      if (rect.left < vline.left && vline.left < rect.right) break;
    }
    return { type: "non-extended", vline };
  },

  matchWithExtendedVLine(
    visualLines: readonly VisualLine[],
    vline: VLine,
    extendedVLine: VLineExtended,
  ): boolean {
    const { findWLine } = horizontalCursorInference;
    // Compared by identity, so both lines must be looked up in the same `visualLines`. Equal
    // horizontal places in different rows don't match.
    if (findWLine(visualLines, vline) !== findWLine(visualLines, extendedVLine.vline)) return false;
    if (extendedVLine.type === "non-extended") {
      return almostMatch(vline.left, extendedVLine.vline.left);
    }
    const { left, right } = extendedVLine.extended;
    // One unit of slack on each side: a gap from 40 to 46 accepts lines from 39 to 47.
    return left - 1 <= vline.left && vline.left <= right + 1;
  },

  /** The edge of the rectangle that stands at one of the lines, that line, and the side of the
   * line on which the rectangle lies. */
  matchWithExtendedVLinesWithRect(
    visualLines: readonly VisualLine[],
    rect: ZoomRect,
    extendedVLines: readonly VLineExtended[],
  ): [vlineSide: Side, matched: VLineExtended, rectSide: Side] | undefined {
    // The first line that matches wins, and for each the rectangle's left edge is tried before its
    // right.
    for (const extended of extendedVLines) {
      const side = (["left", "right"] as const).find((candidate) =>
        horizontalCursorInference.matchWithExtendedVLine(
          visualLines,
          lineDirectionSides.vlineFromRect(rect, candidate),
          extended,
        ),
      );
      if (side) {
        // Tells the side by where the rectangle starts, with a unit of slack: for a line at 50, a
        // rectangle from 49 to 80 lies on the right and one from 20 to 50 on the left.
        const isRight = Math.round(rect.left) >= Math.round(extended.vline.left - 1);
        return [side, extended, isRight ? "right" : "left"];
      }
    }
    return undefined;
  },
};

function anchorOfMathLine(line: HTMLElement, zc: DocZoomContainer): CursorHPosition {
  const baselineBlock = editAreaDom.findBaseLineBlock(line);
  if (!baselineBlock) {
    return { type: "edit-area-block", block: line, rect: zoomRectGeometry.getBCRect(line, zc) };
  }
  const baselineBlockRect = zoomRectGeometry.getBCRect(baselineBlock, zc);
  return { type: "base-line-block", baselineBlockRect };
}

/** Where a letter would stand beside a formula or another block that is part of the text. Only the
 * first visual line has the mark for it. */
function findLetterPlace(
  line: HTMLElement,
  { rect: row }: VisualLine,
  element: HTMLElement,
): ZoomRect | undefined {
  const block = editAreaDom.viewOf(element)?.getModel?.();
  const mark = editAreaDom.findBaseLineBlock(line);
  if (!mark || !block || !blockKinds.isPartOfText(block)) return undefined;
  const rect = zoomRectGeometry.getBCRect(mark, row.zc);
  // The mark's bottom has to fall within this row, give or take a unit. A mark from 2 to 18 serves
  // a row from 0 to 20, but not the next one from 20 to 40.
  return row.top < rect.bottom && rect.bottom <= row.bottom + 1 ? rect : undefined;
}

function findRowAt(visualLines: readonly VisualLine[], top: number): VisualLine | undefined {
  // Needs rows ordered from top to bottom. With rows from 0 to 20 and 24 to 44, a height of 22
  // gives the second, as do 20, since the bottom itself is excluded, and 50, which lies below
  // both.
  return visualLines.find(({ rect }) => rect.bottom > top) ?? visualLines.at(-1);
}

function spans(rect: ZoomRect, pos: ZoomPos): boolean {
  return rect.left <= pos.left && pos.left <= rect.right;
}

function withGap(
  vline: VLine,
  row: VisualLine | undefined,
  before: ZoomRect | undefined,
  after: ZoomRect | undefined,
): VLineExtended {
  // Room counts only between two blocks: at the ends of the row, or where the blocks touch, the
  // caret line stands for itself alone. Blocks from 0 to 40 and 46 to 90 give a gap from 40 to 46.
  if (!row || !before || !after || almostMatch(before.right, after.left)) {
    return { type: "non-extended", vline };
  }
  const { top, bottom } = row.rect;
  return {
    type: "extended",
    vline,
    extended: { left: before.right, right: after.left, top, bottom },
  };
}
