// A math area as a drawing that opens alone. It is read from the page, not laid out again.
import { getMathFontFamily } from "../model/fonts/mathFontFamilies.ts";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import { getComputedFontSize } from "../ui/dom/elementGeometry.ts";
import { RenderInfoGenerator, TooManyLinesError } from "./RenderInfoGenerator.ts";
import { type SvgElement, svgElement, writeSvg } from "./svgElement.ts";
import type { CommonExportOptions, ExportResult } from "./types.ts";

/** Each operation reads the page anew. */
export interface ExportOutput {
  drawToCanvas(canvas: HTMLCanvasElement, scale?: number): Promise<ExportResult<HTMLCanvasElement>>;
  getImageBlob(scale: number): Promise<ExportResult>;
  getSvgBlob(): Promise<ExportResult>;
  getSvgText(): Promise<ExportResult<string>>;
}

export const svgExporter = {
  exportSvg(element: HTMLElement, options: CommonExportOptions): ExportOutput {
    // Nothing is read until an operation calls this, so a failure arrives as a rejected promise
    // and not from exportSvg itself.
    const generate = () => svgExporter.generateToStr(element, options);
    const drawToCanvas = async (canvas: HTMLCanvasElement, scale = 2) => {
      const { data, height, width } = await generate();
      // Only the canvas is scaled; the result keeps the size of the drawing. At scale 2, a drawing
      // of 300 by 200 fills 600 by 400 pixels and still reports 300 and 200.
      canvas.width = width * scale;
      canvas.height = height * scale;
      const image = new Image();
      // Encoded because a bare # in the markup, as in a colour, would end the data address early.
      image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(data)}`;
      // Until the image is decoded, drawImage would leave the canvas empty; markup that can't be
      // parsed rejects here.
      await image.decode();
      canvas.getContext("2d")?.drawImage(image, 0, 0, width * scale, height * scale);
      return { width, height, data: canvas };
    };
    return {
      drawToCanvas,
      getSvgText: generate,
      async getImageBlob(scale) {
        const { data, ...size } = await drawToCanvas(document.createElement("canvas"), scale);
        return { ...size, data: await toPng(data) };
      },
      async getSvgBlob() {
        const { data, ...size } = await generate();
        return { ...size, data: new Blob([data], { type: "image/svg+xml;charset=utf-8" }) };
      },
    };
  },

  async generateToStr(
    element: HTMLElement,
    options: CommonExportOptions,
  ): Promise<ExportResult<string>> {
    try {
      const padding = getPadding(element, options);
      const { baseRect, elements } = await RenderInfoGenerator.generate(element, padding, options);
      const [width, height] = [baseRect.right - baseRect.left, baseRect.bottom - baseRect.top];
      return { width, height, data: writeSvg(drawRoot(width, height, elements, options)) };
    } catch (error) {
      // The placeholder counts as an ordinary result, so files get it as well as previews. Any
      // other error reaches the caller.
      if (error instanceof TooManyLinesError) return previewUnavailable;
      throw error;
    }
  },
};

/** Letters of some families reach beyond the box that their line gives them. */
function getPadding(element: HTMLElement, { baseFamily, padding }: CommonExportOptions): number {
  // A family without a value adds nothing. With 0.1 em, a font size of 20 and a padding of 4, the
  // result is 4 + 0.1 * 20 = 6.
  const em = getMathFontFamily(baseFamily).svg?.exportPaddingEm ?? 0;
  return padding + em * getComputedFontSize(element);
}

/**
 * Later elements paint over earlier ones, so the background has to come first; a transparent
 * drawing goes without it.
 */
function drawRoot(
  width: number,
  height: number,
  elements: readonly SvgElement[],
  { baseFamily, bgColor, subMathFont, transparent }: CommonExportOptions,
): SvgElement {
  // An empty colour also falls back to white, which ?? would not do.
  const background = svgElement("rect", { width, height, fill: bgColor || "white" });
  return svgElement(
    "svg",
    {
      xmlns: "http://www.w3.org/2000/svg",
      "xmlns:xlink": "http://www.w3.org/1999/xlink",
      width,
      height,
      viewBox: `0 0 ${width} ${height}`,
      "font-family": mathFontTables.mathFontFamilyFromKey(subMathFont, baseFamily),
    },
    transparent ? elements : [background, ...elements],
  );
}

/**
 * Written once, when the module loads, and shared by all exports that fail this way.
 */
const previewUnavailable: ExportResult<string> = {
  width: 300,
  height: 200,
  data: writeSvg(
    svgElement(
      "svg",
      { xmlns: "http://www.w3.org/2000/svg", width: 300, height: 200, viewBox: "0 0 300 200" },
      [
        svgElement("rect", { width: 300, height: 200, fill: "white" }),
        svgElement("text", { x: 10, y: 45, "font-size": 8 }, ["Data is big, preview unavailable"]),
      ],
    ),
  ),
};

/**
 * toBlob reports failure by passing null instead of throwing; here that becomes a rejection, so
 * callers never receive an empty result.
 */
function toPng(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve, reject) =>
    canvas.toBlob(
      (blob) => (blob ? resolve(blob) : reject(new Error("The picture is too large for a PNG"))),
      "image/png",
    ),
  );
}
