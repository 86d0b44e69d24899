import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";

/** The mark at the end of a proof stands at the right end of its line, or of its theorem. In a formula
 * within the text it is a sign among others. */
export const qedPosition = {
  /** Moves the drawn mark in a `\qed` block there. */
  calculateTransform(block: HTMLElement, zoom: DocZoomContainer): void {
    const line = block.closest("line");
    const mark = block.querySelector<HTMLElement>(":scope > .qed-real");
    if (!line || !mark) return;
    const area = line.parentElement;
    const content = area?.classList.contains("edit-theorem-content") ? area.parentElement : line;
    const end = zoomRectGeometry.getBCRect(content ?? line, zoom).right;
    const isSign = editAreaDom.isInlineFormula(editAreaDom.closestSymbolContainerOrRoot(block));
    const way = isSign ? 0 : end - zoomRectGeometry.getBCRect(block, zoom).right;
    mark.style.transform = `translateX(${way}px)`;
  },
};
