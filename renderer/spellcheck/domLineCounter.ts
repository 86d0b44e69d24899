import { editAreaDom } from "../editor-view/editAreaDom.ts";

/** Counts the rows in which the lines of the page are drawn; what stands inside tables and theorems
 * has none of its own. */
export const domLineCounter = {
  countLinesOnDom(area: HTMLElement): number {
    let rows = 0;
    let previousTop = Number.NEGATIVE_INFINITY;
    for (const line of editAreaDom.findEditLines(area)) {
      const blocks = editAreaDom.getBlocksContainerElement(line) ?? line;
      for (const { top } of blocks.getClientRects()) {
        if (top > previousTop) rows += 1;
        previousTop = top;
      }
    }
    return rows;
  },
};
