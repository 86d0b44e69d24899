import { editAreaDom } from "../editAreaDom.ts";
import type { ZoomPos } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";

/**
 * A selection takes a formula as a whole unless both of its ends lie inside. For an end outside it is
 * a letter, so that who points at half a letter from its edge means the place beside it.
 *
 * @param element what the pointer is at
 * @param otherEnd what the selection's other end is in
 * @returns the line around the outermost formula that the pointer is at the edge of, or else the element
 */
export function leaveFormulas(
  element: HTMLElement,
  otherEnd: Element,
  point: ZoomPos,
): HTMLElement {
  let outermost = element;
  let block = editAreaDom.closestSymbolContainerOrRoot(element);
  while (block && !block.contains(otherEnd)) {
    const line =
      editAreaDom.isInlineFormula(block) &&
      isAtEdge(block, point) &&
      editAreaDom.closetEditLine(block);
    if (line) outermost = line;
    block = editAreaDom.closestSymbolContainerOrRoot(block);
  }
  return outermost;
}

function isAtEdge(formula: HTMLElement, { left: x, zc }: ZoomPos): boolean {
  const { left, right } = zoomRectGeometry.getBCRect(formula, zc);
  const halfLetter = editAreaDom.getComputedFontSize(formula) / 4;
  return x < left + halfLetter || x > right - halfLetter;
}
