/*
 * Turns a drawn line into the `w`, `h` and `bl` from which `LazyLinePlaceholder` makes its box.
 * `store` passes over lines that are drawn anyway, measures the others with the zoom container,
 * and hands rounded values to `setLineCacheSize`. The width is that of the line's box, except in
 * mathematics, where the span of its blocks can take its place.
 */
import type { LineModel } from "../../model/records/types.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, MathTypeFuncs } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { lazyLineRules } from "./lazyLineRules.ts";

/** Measures rendered lines for the placeholders that stand for them while they are out of sight. */
export const lineSizeStore = {
  store(element: HTMLElement, line: LineModel, areaId: string, funcs: MathTypeFuncs): void {
    const known = funcs.fetchCacheSize(areaId, line.id);
    if (lazyLineRules.shouldAlwaysShownOn1Line(line)) {
      // The line may have been longer when it was last measured, so a size from then has to go.
      if (known) funcs.unsetLineCacheSize(areaId, line.id);
      return;
    }
    const zc = funcs.getDocZoomContainer();
    const rect = zoomRectGeometry.getBCRect(element, zc);
    const baseline = editAreaDom.findBaseLineBlock(element);
    const { height, width } = fetchLineWithHeight(element, zc);
    // A line of a tab that is not displayed has no size; a stored zero would shift the page.
    if (!baseline || !(height > 0) || !Number.isFinite(width)) return;
    // The share of the height above the baseline: top 100, height 20 and a baseline ending at 116
    // give 0.8. The placeholder then sets a margin of 15 and a box of 1, which ends at 16 again.
    const bl = (zoomRectGeometry.getBCRect(baseline, zc).bottom - rect.top) / height;
    funcs.setLineCacheSize(areaId, line.id, {
      w: round4(width),
      h: round4(height),
      bl: round4(bl),
    });
  },
};

function round4(value: number): number {
  // 17.12341 and 17.12343 both become 17.1234, so such tiny differences don't pass for a new size
  // in `setLineCacheSize`.
  return Math.round(10000 * value) / 10000;
}

/** Lines of a math area are as wide as their blocks, not as wide as the area makes them. */
function fetchLineWithHeight(element: HTMLElement, zc: DocZoomContainer) {
  const { rHeight: height, rWidth } = zoomRectGeometry.getBCWidthHeight(element, zc);
  const grandparent = element.parentElement?.parentElement;
  const hasNeighbour =
    editAreaDom.findPrevLine(element) !== undefined ||
    editAreaDom.getNextLine(element) !== undefined;
  const isInline = editAreaDom.isInlineMathContainer(grandparent?.parentElement) && hasNeighbour;
  const isDisplay = editAreaDom.isDisplayMathContainer(grandparent);
  const width = isInline || isDisplay ? getBlocksWidth(element, zc, isDisplay) : undefined;
  return { height, width: width ?? rWidth };
}

function getBlocksWidth(
  line: HTMLElement,
  zc: DocZoomContainer,
  withSpace: boolean,
): number | undefined {
  const first = editAreaDom.findFirstMathLineBlock(line);
  const last = editAreaDom.findLastMathLineBlock(line);
  if (!first || !last) return undefined;
  const firstRect = zoomRectGeometry.getBCRect(first, zc);
  const lastRect = zoomRectGeometry.getBCRect(last, zc);
  const space = (element: Element, side: "left" | "right") => ({
    padding: withSpace ? editAreaDom.getComputedStyleAsNumber(element, `padding-${side}`) : 0,
    margin: withSpace ? editAreaDom.getComputedStyleAsNumber(element, `margin-${side}`) : 0,
  });
  // A single block is its own first and last and has to be let in by the second condition. Without
  // space, blocks from 10 to 30 and from 50 to 80 span 70.
  if (firstRect.left < lastRect.left || first === last) {
    const start = space(first, "left");
    const end = space(last, "right");
    return (
      lastRect.right + end.padding + end.margin - (firstRect.left - (start.padding - start.margin))
    );
  }
  // Here the first block doesn't start left of the last, so the span runs from its right edge back
  // to the left edge of the last.
  const start = space(first, "right");
  const end = space(last, "left");
  return (
    firstRect.right + start.padding + start.margin - (lastRect.left - (end.padding - end.margin))
  );
}
