// The rectangle that a picture of a math area shows. A displayed formula is as wide as the page, and
// signs can reach out of their boxes; the picture fits what is drawn.
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { DocZoomContainer, ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";

/** Half the width of an area without any content. */
const emptyHalfWidth = 10;

/** On whole pixels, so that straight lines are as sharp as on the page. */
export function findMathAreaBounds(
  element: HTMLElement,
  padding: number,
  zc: DocZoomContainer,
): ZoomRect {
  const rects = [findTightRect(element, zc), ...findOverhangs(element, zc)];
  const inner = element.querySelectorAll<HTMLElement>(
    ".role-text-mode-group .math-container-symbol",
  );
  const { bottom, left, right, top } = uniteRects([
    ...rects,
    ...Array.from(inner, (container) => findTightRect(container, zc)),
  ]);
  return zoomRectGeometry.buildBcRect(
    Math.floor(left - padding),
    Math.floor(top - padding),
    Math.ceil(right + padding),
    Math.ceil(bottom + padding),
    zc,
  );
}

function findTightRect(element: HTMLElement, zc: DocZoomContainer): ZoomRect {
  const rect = zoomRectGeometry.getBCRect(element, zc);
  const columns = findColumns(element);
  if (!columns) return rect;
  if (columns.length === 0) {
    const center = (rect.left + rect.right) / 2;
    return { ...rect, left: center - emptyHalfWidth, right: center + emptyHalfWidth };
  }
  const { left, right } = uniteRects(columns.map((part) => zoomRectGeometry.getBCRect(part, zc)));
  return { ...rect, left, right };
}

/** What the width of an element that fills its line really comes from; nothing for the others. */
function findColumns(element: HTMLElement): readonly HTMLElement[] | undefined {
  if (editAreaDom.isDisplayMathContainer(element) || element.matches(".cas-item-formula")) {
    const lines = editAreaDom
      .findEditors(element)
      .flatMap((area) => editAreaDom.findEditLines(area, true));
    if (lines.some(editAreaDom.isLazyLine)) return undefined;
    return lines.flatMap((line) => {
      const blocks = editAreaDom.findBlocks(line);
      // A grid that fills its line is as wide as its cells
      return blocks.flatMap((block) => findColumns(block) ?? [block]);
    });
  }
  if (!element.matches(".align-symbol, .align-symbol-v2, .gather-symbol")) return undefined;
  return Array.from(
    element.querySelectorAll<HTMLElement>("matrix td:not(.non-select), matrix .align-cell"),
  );
}

/** Signs, accents and limits that may reach beyond the boxes that the layout knows. */
function findOverhangs(element: HTMLElement, zc: DocZoomContainer): ZoomRect[] {
  const parts = element.querySelectorAll(
    "svg path, svg polygon, svg polyline, svg rect, .limit-type > .from, .limit-type > .to",
  );
  return Array.from(parts)
    .filter((part) => !part.closest(".no-print, .non-select") && part.checkVisibility())
    .map((part) => {
      const svg = part instanceof SVGElement ? part.ownerSVGElement : null;
      const isClipped = svg && getComputedStyle(svg).overflowX !== "visible";
      return zoomRectGeometry.getBCRect(isClipped ? svg : part, zc);
    });
}

function uniteRects(rects: readonly ZoomRect[]): Omit<ZoomRect, "zc"> {
  return {
    left: Math.min(...rects.map(({ left }) => left)),
    top: Math.min(...rects.map(({ top }) => top)),
    right: Math.max(...rects.map(({ right }) => right)),
    bottom: Math.max(...rects.map(({ bottom }) => bottom)),
  };
}
