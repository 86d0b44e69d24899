import { editAreaDom } from "../editAreaDom.ts";

/**
 * A selection takes a formula as a whole unless both of its ends lie inside. For an end outside it is
 * a letter, and the pointer means the place before or behind it.
 *
 * @param element what the pointer is at
 * @param otherEnd what the selection's other end is in
 * @returns the line around the outermost such formula, or else the element
 */
export function leaveFormulas(element: HTMLElement, otherEnd: Element): HTMLElement {
  let outermost = element;
  let block = editAreaDom.closestSymbolContainerOrRoot(element);
  while (block && !block.contains(otherEnd)) {
    const line = editAreaDom.isInlineFormula(block) && editAreaDom.closetEditLine(block);
    if (line) outermost = line;
    block = editAreaDom.closestSymbolContainerOrRoot(block);
  }
  return outermost;
}
