/*
 * Finds the caret position for a caret that enters a rendered element sideways. The way leads
 * downwards: a composite picks one of its editors, an area picks one of its lines, and the line
 * turns the point into a position. The point and the side stay fixed for the life of the visitor;
 * undefined means that there is no place to enter.
 */
import { CursorPositionBuilder } from "../editor-view/CursorPositionBuilder.ts";
import { cursorPositionResolver } from "../editor-view/cursorPositionResolver.ts";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { Side } from "../editor-view/lineDirectionSides.ts";
import { linePointResolver } from "../editor-view/linePointResolver.ts";
import { nearestRectSearch } from "../editor-view/nearestRectSearch.ts";
import type { ZoomPos } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { type MoveTarget, RenderedTreeVisitor } from "./renderedTreeVisitor.ts";

/** Enters a composite or an area from the side where its point lies. */
export class SideEntryVisitor extends RenderedTreeVisitor {
  private readonly from: Side;

  constructor(pos: ZoomPos, from: Side) {
    super(pos);
    this.from = from;
  }

  override visitComposite(composite: HTMLElement): MoveTarget {
    const editors = zoomRectGeometry.getWrappedRects(editAreaDom.findEditors(composite), this.dzc);
    const [first] = editors;
    if (!first) return undefined;
    // A single editor needs no search from the left; from the right it still goes through the
    // search below, with the same outcome.
    if (this.from === "left" && editors.length === 1) return this.visitEditArea(first.element);
    // The raised point only chooses the editor. The line inside it is sought with the unchanged
    // point.
    const pos = this.raiseForFraction(composite);
    const nearest =
      this.from === "left"
        ? nearestRectSearch.findNearestRightRects(editors, pos, "loose-as-outside-in")
        : nearestRectSearch.findNearestLeftRects(editors, pos, "loose-as-outside-in");
    return this.visitEditArea((nearest ?? first).element);
  }

  /** The caret beside a fraction is nearer to the denominator; the way in leads to the numerator. */
  private raiseForFraction(composite: HTMLElement): ZoomPos {
    if (!editAreaDom.isFrac(composite)) return this.pos;
    // With a font size of 20 the point moves up by 10.
    const half = editAreaDom.getComputedFontSize(composite) / 2;
    return { ...this.pos, top: this.pos.top - half };
  }

  override visitEditArea(area: HTMLElement): MoveTarget {
    if (editAreaDom.isEditAreaBlock(area)) {
      return this.from === "left"
        ? cursorPositionResolver.getFirstCursorPositionFormEditAreaBlock(area)
        : cursorPositionResolver.getLastCursorPositionFormEditAreaBlock(area);
    }
    // Without lines the search has no nearest one, and the area gives undefined.
    const lines = zoomRectGeometry.getWrappedRects(editAreaDom.findEditLines(area, true), this.dzc);
    const line = nearestRectSearch.findNearestVerticalStackOfRect(lines, this.pos)?.element;
    return line && this.visitEditLine(line);
  }

  /**
   * A lazy line gets a fixed marker in place of a position computed from the point.
   */
  override visitEditLine(line: HTMLElement): MoveTarget {
    return editAreaDom.isLazyLine(line)
      ? CursorPositionBuilder.lazyLine
      : linePointResolver.build(line, line, this.pos);
  }
}
