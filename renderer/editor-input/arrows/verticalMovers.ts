// Up and Down lead to what is drawn above or below the caret, at the column where the run of moves
// began: another visual line of a wrapped text, another line, or another element of a composite.

import { CursorPositionBuilder } from "../../editor-view/caret/CursorPositionBuilder.ts";
import type { FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { horizontalCursorInference } from "../../editor-view/caret/horizontalCursorInference.ts";
import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { nearestRectSearch } from "../../editor-view/caret/nearestRectSearch.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CursorPosition, ZoomPos } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { rounding } from "../../model/geometry/rounding.ts";
import { PointVisitor } from "./pointVisitor.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";
import { downElementOrder, upElementOrder } from "./verticalElementOrder.ts";
import { VerticalEntryVisitor } from "./verticalEntryVisitor.ts";

export const upMover = { move: (caret: FullCursorInformation) => move(caret, "up") };
export const downMover = { move: (caret: FullCursorInformation) => move(caret, "down") };

function move(caret: FullCursorInformation, direction: "up" | "down"): MoveTarget {
  const found = startMove(caret, new VerticalExitVisitor(caret, direction));
  if (found?.type !== "cursor-position") return found;
  const beside = caret.isTextMode
    ? (findPlaceBeside(found, "start") ?? findPlaceBeside(found, "end"))
    : undefined;
  const { maxRelativeXAxisPosition } = caret;
  return { ...(beside ?? found), direction, maxRelativeXAxisPosition };
}

/** Beside a formula that begins or ends a line people write on in the sentence, not at the same edge
 * of the formula. */
function findPlaceBeside(
  { charIndex, line }: CursorPosition,
  edge: "start" | "end",
): CursorPosition | undefined {
  const { findStartCharIndexOfBlock, getNumberOfCharsFromLine } = domCharIndex;
  const isAtEdge = (index: number, of: HTMLElement) =>
    index === (edge === "start" ? 0 : getNumberOfCharsFromLine(of));
  const block = editAreaDom.closestSymbolContainerOrRoot(line);
  const around = block && editAreaDom.closetEditLine(block);
  if (!around || !isAtEdge(charIndex, line)) return undefined;
  const index = findStartCharIndexOfBlock(around, block) + (edge === "start" ? 0 : 1);
  const area = editAreaDom.closestEditor(around) as HTMLElement;
  const place = CursorPositionBuilder.fromCharIndex(index, around, area);
  if (!editAreaDom.isInlineFormula(block)) return findPlaceBeside(place, edge);
  return isAtEdge(index, around) ? place : undefined;
}

function startMove(caret: FullCursorInformation, visitor: VerticalExitVisitor): MoveTarget {
  const { editor, isTextMode, line } = caret;
  if (isTextMode) {
    // The text of a script flows with the lines around it.
    const isInScript = editAreaDom.isLineOfSubSuperScript(line);
    return visitor.leaveRow(isInScript ? editAreaDom.findOuterLineNotInline(line) : line);
  }
  return editAreaDom.isEditAreaBlock(editor)
    ? visitor.visitEditArea(editor)
    : visitor.visitEditLine(line);
}

/** Walks from the caret outwards until something lies above or below. */
class VerticalExitVisitor extends PointVisitor {
  private readonly isDown: boolean;

  constructor(caret: FullCursorInformation, direction: "up" | "down") {
    super(zoomRectGeometry.getMaxXAxisPos(caret, "middle"));
    this.isDown = direction === "down";
  }

  private enter(pos: ZoomPos, forceFound = false): VerticalEntryVisitor {
    return new VerticalEntryVisitor(pos, this.isDown ? "above" : "below", forceFound);
  }

  override visitEditLine(line: HTMLElement): MoveTarget {
    return this.leaveLine(line, true);
  }

  private leaveLine(line: HTMLElement, mayEnterComposite: boolean): MoveTarget {
    if (editAreaDom.isLazyLine(line)) return CursorPositionBuilder.lazyLine;
    const isWrapping = editAreaDom.isTextEditLine(line) && !editAreaDom.isEmptyLine(line);
    return isWrapping ? this.leaveRow(line, mayEnterComposite) : this.leaveArea(line);
  }

  /** To the next visual line of the same line, or out of it. */
  leaveRow(line: HTMLElement, mayEnterComposite = true): MoveTarget {
    if (editAreaDom.isLazyLine(line)) return CursorPositionBuilder.lazyLine;
    const rows = editAreaDom.isEmptyLine(line) ? [] : this.extractRows(line);
    const row = horizontalCursorInference.findWLineFromGeo(rows, this.pos);
    const index = row ? rows.indexOf(row) : 0;
    const ahead = this.isDown ? rows.slice(index + 1) : rows.slice(0, index).reverse();
    for (const next of ahead) {
      const inside = mayEnterComposite ? this.tryVisitNonCharFromWLine(next) : undefined;
      const pos = horizontalCursorInference.clampPosWithWLine(next, this.pos);
      const target = inside ?? this.enter(pos).visitEditLine(line);
      // A page break has no caret of its own between two texts, and the key would lead nowhere.
      const isElsewhere =
        target?.type === "cursor-position" &&
        target.line === line &&
        !linePointResolver.isDrawnInRow(target, pos);
      if (!isElsewhere) return target;
    }
    const last = ahead.at(-1);
    const beyond = this.leaveArea(line);
    if (beyond || !last) return beyond;
    // Where the document ends with a page break, behind it.
    const pos = horizontalCursorInference.clampPosWithWLine(last, this.pos);
    return linePointResolver.buildEdge(line, pos, this.isDown ? "end" : "start");
  }

  private leaveArea(line: HTMLElement): MoveTarget {
    const area = editAreaDom.closestEditor(line);
    return area && this.visitEditArea(area, line);
  }

  override visitEditArea(area: HTMLElement, from?: HTMLElement): MoveTarget {
    const isSingleLine = editAreaDom.isEditAreaBlock(area) || editAreaDom.isEditAreaLine(area);
    if (from && !isSingleLine) {
      const next = this.isDown ? editAreaDom.getNextLine(from) : editAreaDom.findPrevLine(from);
      if (next) return this.enter(this.pos).visitEditLine(next);
    }
    const container = editAreaDom.closestSymbolContainerOrRoot(area);
    return container && this.visit(container, area);
  }

  override visitComposite(composite: HTMLElement, from?: HTMLElement): MoveTarget {
    if (editAreaDom.shouldNotMoveOutsideEditor(composite)) {
      return editAreaDom.isCaption(from) ? this.leaveComposite(composite, false) : undefined;
    }
    const order = this.isDown ? downElementOrder : upElementOrder;
    const ordered = order.handle(composite, from);
    if (ordered === "outside") return this.leaveComposite(composite, false);
    if (ordered) return this.enter(this.pos, true).visitEditArea(ordered);

    const nearest = this.findNearestElement(composite, from);
    if (nearest) return this.enter(this.pos).visitEditArea(nearest);
    // Without an area that the caret leaves, the composite was only looked into from outside.
    return from && this.leaveComposite(composite, true);
  }

  private leaveComposite(composite: HTMLElement, mayEnterComposite: boolean): MoveTarget {
    const line = editAreaDom.closetEditLine(composite);
    return line && this.leaveLine(line, mayEnterComposite);
  }

  /** An element above or below, when it stands over or under the caret or the element it leaves. */
  private findNearestElement(
    composite: HTMLElement,
    from: HTMLElement | undefined,
  ): HTMLElement | undefined {
    const others = editAreaDom.findEditors(composite).filter((editor) => editor !== from);
    const rects = zoomRectGeometry.getWrappedRects(others, this.dzc);
    const found = this.isDown
      ? nearestRectSearch.findNearestBottomRects(rects, this.pos)
      : nearestRectSearch.findNearestTopRects(rects, this.pos);
    if (!found || !from) return found?.element;
    const { left, right } = found.rect;
    const fromRect = zoomRectGeometry.getBCRect(from, this.dzc);
    const isInColumn = left - 2 <= this.pos.left && this.pos.left < right + 3;
    const isStacked = rounding.rangeOverlap(
      left - 2,
      right + 2,
      fromRect.left - 2,
      fromRect.right + 2,
    );
    return isInColumn || isStacked ? found.element : undefined;
  }
}
