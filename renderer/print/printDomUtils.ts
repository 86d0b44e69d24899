import { editAreaDom } from "../editor-view/editAreaDom.ts";
import { uniteRectBoundings } from "../model/geometry/boxGeometry.ts";
import type { ContentLine } from "./types.ts";

export interface EdgeRect {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** What all print passes ask of the laid-out copy. */
export const printDomUtils = {
  getRectBounding(target: Element | Range): EdgeRect {
    const { left, top, right, bottom } = editAreaDom.getElementRect(target);
    return { left, top, right, bottom };
  },

  /** With the room above and below that its margins keep free. */
  getRectWithMargin(element: Element): EdgeRect {
    const rect = printDomUtils.getRectBounding(element);
    return {
      ...rect,
      top: rect.top - getPixels(element, "margin-top"),
      bottom: rect.bottom + getPixels(element, "margin-bottom"),
    };
  },

  /** As a style of the element or of one beside it says it: a formula may be drawn smaller. */
  getOwnWidth(element: Element): number {
    const { left, right } = printDomUtils.getRectBounding(element);
    return (right - left) / element.currentCSSZoom;
  },

  union: (a: EdgeRect | undefined, b: EdgeRect): EdgeRect => (a ? uniteRectBoundings(a, b) : b),

  unionAll: (elements: readonly Element[]): EdgeRect =>
    elements.map(printDomUtils.getRectBounding).reduce(printDomUtils.union),

  /** The style's length, 0 for a keyword. */
  getPixels,

  /** The first line of a theorem goes on behind its name, where margins do nothing. Asking each line
   * for its style would take longer than making the pages. */
  isInline: (line: HTMLElement): boolean =>
    !!line.parentElement?.matches(".edit-theorem-content") &&
    getComputedStyle(line).display === "inline",
  hasParagraphSpacing: (line: HTMLElement): boolean =>
    !!line.dataset.psc && !printDomUtils.isInline(line),

  /** What the copy of the document has for the line. */
  getElementsOf(line: ContentLine): readonly HTMLElement[] {
    if (line.type === "table-line") return line.trs;
    return [line.type === "text-mode-line" ? line.subLine.lineHtml : line.htmlLine];
  },

  /** An element of the same name, attributes and look without its content. */
  cloneShallow: (element: Element): HTMLElement => element.cloneNode(false) as HTMLElement,
  cloneDeep: (element: Element): HTMLElement => element.cloneNode(true) as HTMLElement,
};

function getPixels(element: Element, property: string): number {
  return editAreaDom.getComputedStyleAsNumber(element, property) || 0;
}
