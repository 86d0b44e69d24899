/*
 * Turns an element of the page into a PNG, SVG or PDF blob, or draws it on the caller's canvas.
 * Each way starts from the output of svgExporter, which reads the page only once one of its
 * operations is called.
 */
import { type ExportOutput, svgExporter } from "./svgExporter.ts";
import type { CommonExportOptions, ExportRequest, ExportResult } from "./types.ts";

/** Makes the file, or the preview, that was asked for. */
export const imageExportGenerator = {
  export({ element, options }: ExportRequest): Promise<ExportResult> {
    const output = svgExporter.exportSvg(element, options);
    switch (options.type) {
      case "png":
        return output.getImageBlob(options.scale);
      case "svg":
        return output.getSvgBlob();
      case "pdf":
        return exportPdf(output);
    }
  },

  exportToCanvas(
    element: HTMLElement,
    options: CommonExportOptions,
    canvas: HTMLCanvasElement,
  ): Promise<ExportResult<HTMLCanvasElement>> {
    return svgExporter.exportSvg(element, options).drawToCanvas(canvas);
  },
};

async function exportPdf(output: ExportOutput): Promise<ExportResult> {
  const { data, height, width } = await output.getSvgText();
  // Loaded on demand, so PNG and SVG exports run without the PDF code.
  const { PdfHelper } = await import("./PdfHelper.ts");
  return { width, height, data: await PdfHelper.fromSvg(data, width, height) };
}
