// The PDF writer brings no types: what we use of it.
declare module "pdfkit" {
  export default class PDFDocument {
    constructor(options: { size: readonly [width: number, height: number]; margin: number });
    end(): void;
  }
  export function registerStdFonts(...fonts: readonly unknown[]): void;
}

declare module "pdfkit/output" {
  import type PDFDocument from "pdfkit";

  export function toBlob(document: PDFDocument): Promise<Blob>;
}

declare module "pdfkit/standard-fonts/*" {
  // Left unknown, which registerStdFonts accepts as it is; other uses need a check first.
  const font: unknown;
  export default font;
}

declare module "svg-to-pdfkit" {
  import type PDFDocument from "pdfkit";

  // Takes the drawing as SVG text and returns nothing: what it draws goes into the document passed
  // in.
  export default function drawSvg(document: PDFDocument, svg: string, x: number, y: number): void;
}
