import type { PrintCssParams } from "./PrintContext.ts";

const styleId = "print-style";

const paperNames: Readonly<Record<string, string>> = {
  letter: "letter",
  tabloid: "ledger",
  legal: "legal",
  a3: "A3",
  a4: "A4",
  a5: "A5",
  b4: "B4",
  b5: "B5",
};

/** Tells the browser the size of the paper, which it takes from a style sheet. */
export const printCssWriter = {
  print(params: PrintCssParams): void {
    printCssWriter.setupCssPrint(params);
    window.print();
  },

  setupCssPrint(params: PrintCssParams): void {
    let style = document.getElementById(styleId);
    if (!style) {
      style = document.createElement("style");
      style.id = styleId;
      document.head.append(style);
    }
    style.textContent = `@page { size: ${printCssWriter.pageSizeToPageSizeCSS(params)}; }`;
  },

  pageSizeToPageSizeCSS(params: PrintCssParams): string {
    if (params.type === "preset") {
      return `${paperNames[params.presetSize] ?? "A4"} ${params.orientation}`;
    }
    // A page that fills its paper to the last pixel may spill over to a second sheet.
    return `${params.widthPixel + 2}px ${params.heightPixel + 2}px`;
  },
};
