// The one reader of font sizes that differ from the normal size at their place. The caller gives
// that size, in pixels at zoom 1. Ratios are rounded to two decimals where they are shown; pixel
// sizes come from the exact ratio.
import type { FontSizeValue } from "../records/types.ts";

type Size = FontSizeValue | null | undefined;

/** The LaTeX size commands, smallest first. */
export const fontSizeCommands: ReadonlyMap<string, number> = new Map([
  ["\\tiny", 0.5],
  ["\\scriptsize", 0.7],
  ["\\footnotesize", 0.8],
  ["\\small", 0.9],
  ["\\normalsize", 1],
  ["\\large", 1.2],
  ["\\Large", 1.44],
  ["\\LARGE", 1.728],
  ["\\huge", 2.074],
  ["\\Huge", 2.488],
]);

const pointsPerPixel = 0.75;
const baselineSkip = 1.2;

export const fontSizeResolver = {
  getFontRatioFromStr: (command: string | null | undefined): number =>
    fontSizeCommands.get(command ?? "") ?? 1,

  /** A number is in pixels. */
  getCssFontSizeStyle(size: Size): string | number | undefined {
    if (!size) return undefined;
    if (typeof size === "string") return `${r2(fontSizeResolver.getFontRatioFromStr(size))}em`;
    return size.fType === "absolute" ? size.value : `${size.value}em`;
  },

  getAbsoluteFontSize(size: Size, base: number): number {
    if (!size) return base;
    if (typeof size === "string") return r2(fontSizeResolver.getFontRatioFromStr(size) * base);
    return size.fType === "absolute" ? size.value : r2(size.value * base);
  },

  getFontSizeRatio(size: Size, base: number): number {
    if (!size) return 1;
    if (typeof size === "string") return r2(fontSizeResolver.getFontRatioFromStr(size));
    return size.fType === "absolute" ? r2(size.value / base) : size.value;
  },

  /** What a size comes to inside another one. */
  getNestedSize(size: Size, around: Size): FontSizeValue | undefined {
    if (!size || !around) return size || around || undefined;
    if (isAbsolute(size)) return size;
    const value = r2(
      fontSizeResolver.getAbsoluteFontSize(around, 1) * fontSizeResolver.getFontSizeRatio(size, 1),
    );
    return isAbsolute(around) ? { fType: "absolute", value } : { value };
  },

  /** The command that sets the size; relative sizes stay in em. */
  getFontSizeLatex(size: Size): string | undefined {
    if (!size) return undefined;
    if (typeof size === "string") return size;
    if (size.fType === "absolute") return selectFont(pointsPerPixel * size.value);
    return `\\fontsize{${r2(size.value)}em}{${r2(baselineSkip * size.value)}em}\\selectfont`;
  },

  /** For widgets whose base size is not scaled. */
  handleRequestFontSizeRatioOne: () => 1,
  r2,
};

const isAbsolute = (size: FontSizeValue): boolean =>
  typeof size === "object" && size.fType === "absolute";

function selectFont(points: number): string {
  return `\\fontsize{${points}}{${r2(baselineSkip * points)}}\\selectfont`;
}

function r2(value: number): number {
  return Math.round(value * 100) / 100;
}
