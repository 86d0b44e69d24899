import type { PrintedPageSize } from "./types.ts";

const later = new WeakMap<PrintedPageSize, PrintedPageSize>();

/**
 * The print settings, with the headers and footers, have a dialog of their own, and what is done there
 * is no step of undo. A former state of the document keeps it.
 */
export const laterPrintSettings = {
  remember(former: PrintedPageSize | undefined, settings: PrintedPageSize): void {
    if (former) later.set(former, settings);
    // Nothing follows the last ones.
    later.delete(settings);
  },

  find(former: PrintedPageSize): PrintedPageSize {
    let found = former;
    for (let next = later.get(found); next; next = later.get(found)) found = next;
    return found;
  },
};
