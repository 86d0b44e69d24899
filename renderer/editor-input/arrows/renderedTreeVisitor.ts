// Moves of the caret over the rendered editor. Each is a walk from element to element, and every
// walk sorts the elements it meets by kind in the same way.
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type {
  CursorPosition,
  DocZoomContainer,
  LazyPosition,
  ZoomPos,
} from "../../editor-view/types.ts";

/** Where a move ends: a position, a line that is not drawn yet, or nowhere. */
export type MoveTarget = CursorPosition | LazyPosition | undefined;

/** Made for one move. `from` is the element that the walk comes from: a line of the visited area,
 * or an area of the visited composite. */
export abstract class RenderedTreeVisitor {
  protected readonly pos: ZoomPos;

  constructor(pos: ZoomPos) {
    this.pos = pos;
  }

  protected get dzc(): DocZoomContainer {
    return this.pos.zc;
  }

  visit(element: HTMLElement, from?: HTMLElement): MoveTarget {
    if (editAreaDom.isEditArea(element)) return this.visitEditArea(element, from);
    if (editAreaDom.isEditLine(element) || editAreaDom.isLazyLine(element)) {
      return this.visitEditLine(element, from);
    }
    if (editAreaDom.isComposite(element)) return this.visitComposite(element, from);
    return editAreaDom.isMathTypeElement(element) ? this.visitRoot(element, from) : undefined;
  }

  protected abstract visitEditArea(area: HTMLElement, from?: HTMLElement): MoveTarget;
  protected abstract visitEditLine(line: HTMLElement, from?: HTMLElement): MoveTarget;
  protected abstract visitComposite(composite: HTMLElement, from?: HTMLElement): MoveTarget;

  /** The way out of the document. */
  protected visitRoot(_root: HTMLElement, _from?: HTMLElement): MoveTarget {
    return undefined;
  }
}
