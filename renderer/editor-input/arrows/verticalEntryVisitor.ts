/*
 * Turns a point into a caret position inside whatever is entered vertically. An area hands over to
 * its first or last line, depending on the side the caret comes from; a line tries its non-text
 * blocks before it settles for the nearest place to write; a composite picks one of its areas and
 * starts again there.
 */
import { CursorPositionBuilder } from "../../editor-view/caret/CursorPositionBuilder.ts";
import { cursorPositionResolver } from "../../editor-view/caret/cursorPositionResolver.ts";
import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { nearestRectSearch } from "../../editor-view/caret/nearestRectSearch.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ZoomPos } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { PointVisitor } from "./pointVisitor.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";

/** Finds the place nearest to its point in an area, line or composite that the caret enters from
 * above or from below. */
export class VerticalEntryVisitor extends PointVisitor {
  /**
   * Where the caret comes from, not where it goes: "above" belongs to a downward move and enters
   * at the top.
   */
  private readonly side: "above" | "below";
  /** Enters the first element of a composite when none lies on the way. */
  private readonly forceFound: boolean;

  constructor(pos: ZoomPos, side: "above" | "below", forceFound = false) {
    super(pos);
    this.side = side;
    this.forceFound = forceFound;
  }

  override visitEditArea(area: HTMLElement): MoveTarget {
    const isFromAbove = this.side === "above";
    if (editAreaDom.isEditAreaBlock(area)) {
      const { bottom, top } = zoomRectGeometry.getBCRect(area, this.dzc);
      // The column is kept and only the height changes, to 2 inside the edge that is crossed. For
      // an area from 100 to 140 that is 102 from above and 138 from below.
      const pos = { ...this.pos, top: isFromAbove ? top + 2 : bottom - 2 };
      return cursorPositionResolver.buildCursorPositionForEditAreaBlock(area, pos) ?? undefined;
    }
    const line = isFromAbove
      ? editAreaDom.getFirstEditLine(area)
      : editAreaDom.getLastEditLine(area);
    return line && this.visitEditLine(line);
  }

  override visitEditLine(line: HTMLElement): MoveTarget {
    // Lazy and empty lines get their fixed answers first, before anything is looked up by the
    // point.
    if (editAreaDom.isLazyLine(line)) return CursorPositionBuilder.lazyLine;
    if (editAreaDom.isEmptyLine(line)) return CursorPositionBuilder.emptyLine(line);
    return (
      this.tryVisitNonCharBlockFromHtmlLine(line) ??
      linePointResolver.buildForWriting(line, this.pos)
    );
  }

  override visitComposite(composite: HTMLElement): MoveTarget {
    const editors = zoomRectGeometry.getWrappedRects(editAreaDom.findEditors(composite), this.dzc);
    // Coming from above, the areas of interest lie below the point, hence the search towards the
    // bottom.
    const nearest =
      this.side === "above"
        ? nearestRectSearch.findNearestBottomRects(editors, this.pos)
        : nearestRectSearch.findNearestTopRects(editors, this.pos);
    // Without forceFound, a composite with no area on the way yields undefined, and visitEditLine
    // can go on to the text of the line.
    const chosen = nearest ?? (this.forceFound ? editors[0] : undefined);
    return chosen && this.visitEditArea(chosen.element);
  }
}
