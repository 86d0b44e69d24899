import type { IncrementalEditArea } from "../lines/IncrementalEditArea.tsx";
import type { ViewElement } from "../types.ts";

/**
 * Has the editors in a part of the page draw all of their lines, which otherwise come bit by bit after a
 * long document was opened. Whoever looks for something on the page that may stand anywhere calls this
 * first, but not while React is drawing.
 */
export function drawWholePage(place: ParentNode | null | undefined): void {
  const areas = place?.querySelectorAll<ViewElement<IncrementalEditArea>>("editarea.root-editor");
  for (const area of areas ?? []) {
    if (area.checkVisibility()) area.componentInstance?.drawAll();
  }
}

/** The first element that fits, on whichever line of the document it is. */
export function findOnWholePage(
  page: HTMLElement | null,
  selector: string,
): HTMLElement | null | undefined {
  const find = () => page?.querySelector<HTMLElement>(selector);
  const found = find();
  if (found) return found;
  drawWholePage(page);
  return find();
}
