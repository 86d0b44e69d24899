/*
 * Turns a point beside a composite or an area into a caret position inside it. The walk goes
 * inwards: from the composite to the editor nearest to the side of entry, then to the line nearest
 * in height, and then to the place in that line closest to the point. It ends early at a block
 * area, which gives its first or last position, and at a line that isn't drawn yet.
 */
import { CursorPositionBuilder } from "../../editor-view/caret/CursorPositionBuilder.ts";
import { cursorPositionResolver } from "../../editor-view/caret/cursorPositionResolver.ts";
import type { Side } from "../../editor-view/caret/lineDirectionSides.ts";
import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { nearestRectSearch } from "../../editor-view/caret/nearestRectSearch.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ZoomPos } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { type MoveTarget, RenderedTreeVisitor } from "./renderedTreeVisitor.ts";

/** Enters a composite or an area from the side where its point lies. */
export class SideEntryVisitor extends RenderedTreeVisitor {
  /**
   * The side that the caret comes from, not the one it moves to: Right enters with "left".
   */
  private readonly from: Side;

  constructor(pos: ZoomPos, from: Side) {
    super(pos);
    this.from = from;
  }

  override visitComposite(composite: HTMLElement): MoveTarget {
    const editors = zoomRectGeometry.getWrappedRects(editAreaDom.findEditors(composite), this.dzc);
    const pos = this.moveBeside(composite);
    const chosen =
      this.from === "left"
        ? nearestRectSearch.findNearestRightRects(editors, pos, "loose-as-outside-in")
        : nearestRectSearch.findNearestLeftRects(editors, pos, "loose-as-outside-in");
    // If no editor lies on the searched side the first one is taken; a composite without editors
    // gives no target.
    const editor = (chosen ?? editors[0])?.element;
    // The point of a visitor is fixed, so the moved one needs a new visitor to choose the line and
    // the place in it.
    return editor && new SideEntryVisitor(pos, this.from).visitEditArea(editor);
  }

  /** At a wrap the caret may stand on another visual line than the composite that it enters. */
  private moveBeside(composite: HTMLElement): ZoomPos {
    const { bottom, left, right, top } = zoomRectGeometry.getBCRect(composite, this.dzc);
    // The caret beside a fraction or two rows stands between them; the way in leads to the upper one.
    const hasRows = editAreaDom.isFrac(composite) || editAreaDom.isTabularComposite(composite);
    // Half the font size is enough to lift the point off the middle, where both rows would be
    // equally near.
    const raised = hasRows ? editAreaDom.getComputedFontSize(composite) / 2 : 0;
    // Coming from the left, the point is never right of the composite's left edge. Its height is
    // first held within the composite and then raised: with top 100, bottom 140, a point at 120
    // and a font size of 20, a fraction gets 110.
    return {
      ...this.pos,
      left: this.from === "left" ? Math.min(this.pos.left, left) : Math.max(this.pos.left, right),
      top: Math.min(Math.max(this.pos.top, top + 1), bottom - 1) - raised,
    };
  }

  override visitEditArea(area: HTMLElement): MoveTarget {
    // Such an area gives its own first or last position, so its lines aren't searched by height.
    if (editAreaDom.isEditAreaBlock(area)) {
      return this.from === "left"
        ? cursorPositionResolver.getFirstCursorPositionFormEditAreaBlock(area)
        : cursorPositionResolver.getLastCursorPositionFormEditAreaBlock(area);
    }
    const lines = zoomRectGeometry.getWrappedRects(editAreaDom.findEditLines(area, true), this.dzc);
    const line = nearestRectSearch.findNearestVerticalStackOfRect(lines, this.pos)?.element;
    return line && this.visitEditLine(line);
  }

  override visitEditLine(line: HTMLElement): MoveTarget {
    return editAreaDom.isLazyLine(line)
      ? CursorPositionBuilder.lazyLine
      : linePointResolver.build(line, this.pos);
  }
}
