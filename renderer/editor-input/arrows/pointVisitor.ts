/*
 * Finds the composite drawn under the visitor's point and walks into it. A line is cut into its
 * visual rows, the row for the point is chosen, and the block there goes to the subclass's
 * visitComposite. Undefined means that nothing there could be entered.
 */
import { horizontalCursorInference } from "../../editor-view/caret/horizontalCursorInference.ts";
import {
  type VisualLine,
  visualLineExtractor,
} from "../../editor-view/caret/visualLineExtractor.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { type MoveTarget, RenderedTreeVisitor } from "./renderedTreeVisitor.ts";

/** Also enters the composite that it finds under its point. */
export abstract class PointVisitor extends RenderedTreeVisitor {
  protected extractRows(line: HTMLElement): VisualLine[] {
    return visualLineExtractor.extract(line, editAreaDom.findBlocks(line), this.dzc);
  }

  protected tryVisitNonCharBlockFromHtmlLine(line: HTMLElement): MoveTarget {
    const row = horizontalCursorInference.findWLineFromGeo(this.extractRows(line), this.pos);
    return row && this.tryVisitNonCharFromWLine(row);
  }

  protected tryVisitNonCharFromWLine(row: VisualLine): MoveTarget {
    const { left } = this.pos;
    // Beside the row's text nothing is hit: for a row from 10 to 90, a point at 95 ends here,
    // while 90 still counts.
    if (left < row.rect.left || row.rect.right < left) return undefined;
    const block = horizontalCursorInference.findRectBLock(row.rbs, this.pos)?.block;
    return block && editAreaDom.hasChildEditorAndAllowMoveInside(block)
      ? this.visitComposite(block)
      : undefined;
  }
}
