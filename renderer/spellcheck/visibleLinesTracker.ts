import { editAreaDom } from "../editor-view/editAreaDom.ts";

/** Finds the lines near the window. Lines stand below each other, so few have to be measured. */
export const visibleLinesTracker = {
  requestVisibleLines(area: HTMLElement): readonly HTMLElement[] {
    if (area.getClientRects().length === 0) return [];
    const lines = editAreaDom.findEditLines(area);
    // Marks are there before a line scrolls into view.
    const margin = window.innerHeight / 2;
    const first = countWhile(lines, (line) => line.getBoundingClientRect().bottom < -margin);
    const end = countWhile(
      lines,
      (line) => line.getBoundingClientRect().top <= window.innerHeight + margin,
    );
    return lines.slice(first, end);
  },
};

/** How many lines at the start pass a test that fails for all behind them. */
function countWhile(lines: readonly HTMLElement[], test: (line: HTMLElement) => boolean): number {
  let low = 0;
  let high = lines.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (test(lines[middle] as HTMLElement)) low = middle + 1;
    else high = middle;
  }
  return low;
}
