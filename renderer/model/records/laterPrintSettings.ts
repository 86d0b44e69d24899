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

  /** The present settings with the headers and footers of a former state, which Replace All may have
   * changed since. */
  restore(former: PrintedPageSize, present: PrintedPageSize | undefined): PrintedPageSize {
    let found = former;
    for (let next = later.get(found); next; next = later.get(found)) found = next;
    if (found === present) return found;
    const { headerFooterModel, moreHdFtRegions } = found;
    const restored = { ...present, headerFooterModel, moreHdFtRegions };
    laterPrintSettings.remember(found, restored);
    return restored;
  },
};
