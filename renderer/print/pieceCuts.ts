import type { EdgeRect } from "./printDomUtils.ts";

/** What is taller than its room is cut: here is where that shows least. */
export const pieceCuts = { findWholes, findFirstEnd, findCut };

export type Extent = Pick<EdgeRect, "top" | "bottom">;

/** What no cut should go through, from `start` on. */
function findWholes(elements: readonly HTMLElement[], start: number): readonly Extent[] {
  return elements
    .flatMap((element) => [...element.querySelectorAll(keptWhole)])
    .flatMap((element) => [...element.getClientRects()])
    .map(({ bottom, top }) => ({ top: top - start, bottom: bottom - start }));
}

/** Of the first row from `start` on. */
function findFirstEnd(wholes: readonly Extent[], start = 0): number {
  return Math.min(...wholes.map(({ bottom }) => bottom).filter((end) => end > start + overlap));
}

/** The last place up to `end` that goes through as little as possible, above the row of a table there. */
function findCut(
  wholes: readonly Extent[],
  start: number,
  end: number,
  rows: readonly Extent[] = [],
): number {
  const countCut = (cut: number, slack = 0) =>
    wholes.filter(({ bottom, top }) => top < cut && cut < bottom - slack).length;
  let best = end;
  let fewest = countCut(end);
  // Beside each other, cells may have no gap in common.
  for (const { top } of wholes.filter((whole) => start < whole.top && whole.top < end)) {
    const difference = countCut(top, overlap) - fewest;
    if (difference < 0 || (difference === 0 && top > best)) {
      best = top;
      fewest += difference;
    }
  }
  const row = rows.find(({ bottom, top }) => top < best && best < bottom);
  // One that is taller than the page is cut anyway.
  const isKept = row && start < row.top && row.bottom - row.top < end - start;
  return isKept && countCut(row.top, overlap) <= fewest ? row.top : best;
}

/** Rows of letters, formulas and pictures. */
const keptWhole = "block, .math-container-symbol, img";
/** Where rows are close, the boxes of letters reach a little into the row below. */
const overlap = 3;
