import type { PrintPreviewContainer } from "./PrintPreviewContainer.tsx";

type PrintPlace = Pick<PrintPreviewContainer, "requestPrint" | "requestPrintClose">;

let place: PrintPlace | undefined;

/** Leads from any document to the one place of the page that is printed. */
export const printPlaceholderRegistry = {
  registerPlaceHolderComponent(container: PrintPlace): void {
    place = container;
  },

  requestPrintElement: (...request: Parameters<PrintPlace["requestPrint"]>): Promise<void> =>
    place?.requestPrint(...request) ?? Promise.reject(new Error("The page has no place to print")),

  requestPrintClose: (): void => place?.requestPrintClose(),
};
