// Text leaves as the outlines of its letters, so that a picture looks the same where our fonts are
// missing. Characters that only a system font has stay text.

import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { mathFontsDataHolder } from "../model/fonts/mathFontsDataHolder.ts";
import { graphemeText } from "../model/records/graphemeText.ts";
import { getAppliedFonts, type ParsedFontEntry } from "./appliedFonts.ts";
import { type SvgElement, svgElement } from "./svgElement.ts";
import { paintAttributes } from "./svgShapes.ts";

export interface TextOptions {
  readonly base: ZoomRect;
  /** Leaves out the stroke that makes letters as dark as the screen shows them. */
  readonly noExtraBorder: boolean;
}

/** Characters of one font in one visual line. */
interface TextRun {
  readonly text: string;
  readonly font: ParsedFontEntry | undefined;
  readonly rect: ZoomRect;
}

export const svgGlyphTextBuilder = {
  async buildText(node: Text, options: TextOptions): Promise<SvgElement[]> {
    const element = node.parentElement;
    if (!element || !node.data) return [];
    const style = getComputedStyle(element);
    const fonts = await getAppliedFonts(style.fontFamily, isBold(style), isItalic(style));
    return splitRuns(node, fonts, options.base).flatMap((run) => {
      const baseline = run.rect.top + measureAscent(style, options.base.zc.zoomRatio);
      const letters = run.font
        ? drawOutlines(run, run.font, baseline, style, options)
        : [writeText(run, baseline, style)];
      return [...letters, ...drawDecorations(run.rect, baseline, style)];
    });
  },
};

const isBold = (style: CSSStyleDeclaration): boolean => Number(style.fontWeight) >= 600;
const isItalic = (style: CSSStyleDeclaration): boolean => style.fontStyle !== "normal";

function splitRuns(
  node: Text,
  fonts: readonly ParsedFontEntry[],
  base: ZoomRect,
): readonly TextRun[] {
  const text = graphemeText.getGraphemeStringUncached(node.data);
  const range = document.createRange();
  const measure = (from: number, to: number) => {
    range.setStart(node, text.rawIndexAt(from));
    range.setEnd(node, text.rawIndexAt(to));
    return zoomRectGeometry.getBCRectToRect(range, base);
  };
  range.selectNodeContents(node);
  const isWrapped = range.getClientRects().length > 1;

  const runs: TextRun[] = [];
  let start = 0;
  let lineBottom = Number.POSITIVE_INFINITY;
  let font = findFont(fonts, text.codePointsAt(0));
  for (let index = 0; index <= text.length; index++) {
    const next = index < text.length ? findFont(fonts, text.codePointsAt(index)) : undefined;
    let isNewLine = false;
    if (isWrapped && index < text.length) {
      const { bottom, top } = measure(index, index + 1);
      isNewLine = top > lineBottom - 1;
      lineBottom = bottom;
    }
    if (index < text.length && next === font && !isNewLine) continue;
    const rect = measure(start, index);
    // Blanks at the end of a wrapped line have no room
    if (rect.right > rect.left) runs.push({ text: text.substring(start, index), font, rect });
    start = index;
    font = next;
  }
  return runs;
}

/** A letter and its accents come from the same font. */
function findFont(
  fonts: readonly ParsedFontEntry[],
  cluster: readonly number[],
): ParsedFontEntry | undefined {
  return fonts.find(({ font }) => cluster.every((code) => font.hasGlyphForCodePoint(code)));
}

let canvas: CanvasRenderingContext2D | null | undefined;

/** From the top of the text's box to its baseline; the box is as high as the first font says. The
 * browser rounds that to pixels of the screen, and by another rule where letters keep their exact
 * widths. */
function measureAscent(style: CSSStyleDeclaration, zoom: number): number {
  const { fontFamily, fontSize, fontStyle, fontWeight, textRendering } = style;
  canvas ??= document.createElement("canvas").getContext("2d");
  const [size, scale] = [Number.parseFloat(fontSize), zoom * devicePixelRatio];
  if (!canvas) return size;
  canvas.font = `${fontStyle} ${fontWeight} ${size * scale}px ${fontFamily}`;
  const isExact = textRendering.toLowerCase() === "geometricprecision";
  canvas.textRendering = isExact ? "geometricPrecision" : "auto";
  return canvas.measureText("x").fontBoundingBoxAscent / scale;
}

// Outlines

/** In em: what makes outlines as dark as letters on the screen, and regular letters bold. */
const extraBorder = 0.008;
const boldBorder = 0.024;
/** How far the browser slants a font that has no italic letters. */
const slant = 0.25;

function drawOutlines(
  { rect, text }: TextRun,
  { font, name }: ParsedFontEntry,
  baseline: number,
  style: CSSStyleDeclaration,
  { noExtraBorder }: TextOptions,
): SvgElement[] {
  const scale = Number.parseFloat(style.fontSize) / font.unitsPerEm;
  const path = layOutGlyphs(font, text, zoomRectGeometry.widthOf(rect) / scale);
  if (!path) return [];
  const catalogue = mathFontsDataHolder.getFontsInfo();
  const isSlanted = isItalic(style) && !catalogue?.isTextModeFontItalic(name);
  const isThickened = isBold(style) && !catalogue?.isFontBold(name);
  const border = isThickened ? boldBorder : noExtraBorder ? 0 : extraBorder;
  const matrix = [scale, 0, isSlanted ? scale * slant : 0, -scale, rect.left, baseline];
  return [
    svgElement("path", {
      transform: `matrix(${matrix.map((value) => Number(value.toFixed(6))).join(" ")})`,
      d: path,
      ...paintAttributes("fill", style.color),
      ...(border && {
        ...paintAttributes("stroke", style.color),
        "stroke-width": border * font.unitsPerEm,
      }),
    }),
  ];
}

/** The path data in font units, y up. The browser may have set the letters wider than their font
 * does (letter spacing, whole pixels), which is shared out among them. */
function layOutGlyphs(font: ParsedFontEntry["font"], text: string, width: number): string {
  const { glyphs, positions } = font.layout(text);
  const advance = positions.reduce((sum, { xAdvance }) => sum + xAdvance, 0);
  const spacing = (width - advance) / glyphs.length;
  let x = 0;
  return glyphs
    .map((glyph, index) => {
      const { xAdvance = 0, xOffset = 0, yOffset = 0 } = positions[index] ?? {};
      const drawn = glyph.path.translate(x + xOffset, yOffset).toSVG();
      x += xAdvance + spacing;
      return drawn;
    })
    .join("");
}

function writeText({ rect, text }: TextRun, baseline: number, style: CSSStyleDeclaration) {
  const isRtl = style.direction === "rtl";
  return svgElement(
    "text",
    {
      x: rect.left,
      y: baseline,
      ...paintAttributes("fill", style.color),
      "font-family": style.fontFamily,
      "font-size": Number.parseFloat(style.fontSize),
      "font-weight": style.fontWeight === "400" ? undefined : style.fontWeight,
      "font-style": isItalic(style) ? style.fontStyle : undefined,
      "xml:space": "preserve",
      direction: isRtl ? "rtl" : undefined,
      // The end of such a text is its left edge
      "text-anchor": isRtl ? "end" : undefined,
    },
    [text],
  );
}

function drawDecorations(
  rect: ZoomRect,
  baseline: number,
  style: CSSStyleDeclaration,
): SvgElement[] {
  const fontSize = Number.parseFloat(style.fontSize);
  const thickness = Number.parseFloat(style.textDecorationThickness) || fontSize / 16;
  const offset = Number.parseFloat(style.textUnderlineOffset) || 1;
  const heights: Readonly<Record<string, number>> = {
    underline: baseline + offset + thickness / 2,
    overline: rect.top + thickness / 2,
    "line-through": baseline - fontSize / 4,
  };
  return style.textDecorationLine.split(" ").flatMap((kind) => {
    const y = heights[kind];
    if (y === undefined) return [];
    const stroke = paintAttributes("stroke", style.textDecorationColor);
    const line = { x1: rect.left, y1: y, x2: rect.right, y2: y, "stroke-width": thickness };
    return [svgElement("line", { ...line, ...stroke })];
  });
}
