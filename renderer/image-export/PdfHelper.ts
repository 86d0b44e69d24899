// Loaded with the first PDF: the writer and its fonts are large.
import PDFDocument, { registerStdFonts } from "pdfkit";
import { toBlob } from "pdfkit/output";
import Courier from "pdfkit/standard-fonts/Courier";
import Helvetica from "pdfkit/standard-fonts/Helvetica";
import HelveticaBold from "pdfkit/standard-fonts/HelveticaBold";
import HelveticaBoldOblique from "pdfkit/standard-fonts/HelveticaBoldOblique";
import HelveticaOblique from "pdfkit/standard-fonts/HelveticaOblique";
import TimesBold from "pdfkit/standard-fonts/TimesBold";
import TimesBoldItalic from "pdfkit/standard-fonts/TimesBoldItalic";
import TimesItalic from "pdfkit/standard-fonts/TimesItalic";
import TimesRoman from "pdfkit/standard-fonts/TimesRoman";
import drawSvg from "svg-to-pdfkit";

registerStdFonts(
  Courier,
  Helvetica,
  HelveticaBold,
  HelveticaBoldOblique,
  HelveticaOblique,
  TimesBold,
  TimesBoldItalic,
  TimesItalic,
  TimesRoman,
);

const pointsPerPixel = 0.75;

export const PdfHelper = {
  /** One page of the drawing's size, which is in pixels. */
  async fromSvg(svgText: string, width: number, height: number): Promise<Blob> {
    const size = [width * pointsPerPixel, height * pointsPerPixel] as const;
    const document = new PDFDocument({ size, margin: 0 });
    const written = toBlob(document);
    drawSvg(document, svgText, 0, 0);
    document.end();
    return written;
  },
};
