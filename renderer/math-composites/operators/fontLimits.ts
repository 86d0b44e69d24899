// Where the limits of an operator stand, in em of the formula: the margins between the boxes of the
// limits and the box of the sign, and for limits beside the sign how far to the right they begin.
import type { MathFontFamilyRecord, SourceGlyph } from "../../model/fonts/mathFontRecord.ts";
import { resolveDisplayOperatorGlyph } from "../../symbols/glyphs/displayOperator.tsx";
import { findLimitOffsets, type LimitMargins } from "./limitOffsetTables.ts";

export interface LimitPlace {
  readonly command: string;
  readonly symbol: string;
  readonly placement: "limits" | "side";
  readonly mode: "inline" | "display";
}

export function getBigOperatorLimits(
  family: MathFontFamilyRecord,
  place: LimitPlace,
  isUpperSimple: boolean,
): LimitMargins {
  const { command, mode, placement } = place;
  const record = family.largeOperator;
  const sign = record && measureSign(family, place, record.glyphScale[mode]);
  if (!record || !sign) return findLimitOffsets(family, command, placement, mode);
  if (placement === "limits") {
    return { ...record.above.native[mode], upperLeft: 0, lowerLeft: 0 };
  }
  const margins = (sign.isDisplayGlyph && record.nativeDisplaySide) || record.side[mode];
  const adjustment = record.sideUpperAdjustmentEm?.[isUpperSimple ? "simple" : "structured"] ?? 0;
  const left = sign.width + (record.sideOffsetEm ?? 0);
  return {
    upper: margins.upper + adjustment,
    lower: margins.lower,
    upperLeft: left,
    lowerLeft: left,
  };
}

/** Beside an integral the limits follow its slant: the lower one begins further left. */
export function getIntegralLimits(family: MathFontFamilyRecord, place: LimitPlace): LimitMargins {
  const { ink, box } = getIntegralSign(family, place);
  const above = ink.top - box.top;
  const below = ink.bottom - box.bottom;
  if (place.placement === "limits") {
    return {
      upper: above + 0.2 - limitBox.bottom,
      lower: below + 0.05,
      upperLeft: 0,
      lowerLeft: 0,
    };
  }
  return {
    upper: above - 0.25 - limitBox.bottom,
    lower: below + 0.1 - limitBox.top,
    upperLeft: ink.width + 0.05,
    lowerLeft: ink.foot + 0.05,
  };
}

/** Above and below the baseline, in em. */
interface Extent {
  readonly top: number;
  readonly bottom: number;
}

interface IntegralInk extends Extent {
  readonly width: number;
  /** Where the sign ends at its foot. */
  readonly foot: number;
}

// The line boxes of a sign that is set as text, and of limits at 0.7 em
const textBox: Extent = { top: 1.025, bottom: 0.375 };
const limitBox: Extent = { top: 0.65, bottom: 0.19 };

function getIntegralSign(
  family: MathFontFamilyRecord,
  { command, mode, symbol }: LimitPlace,
): { ink: IntegralInk; box: Extent } {
  const operator = resolveDisplayOperatorGlyph(family, command, mode);
  if (operator) {
    const { axisEm, heightEm, scale } = operator;
    // Drawn in a box as high as its ink, around the axis
    const box = { top: heightEm / 2 + axisEm, bottom: heightEm / 2 - axisEm };
    return { ink: { ...getInk(operator.glyph, scale), ...box }, box };
  }
  const scale = getTextSignScale(mode);
  const source = family.source?.();
  const glyph = source?.glyphs[source.symbols[symbol] ?? ""];
  const ink = glyph
    ? getInk(glyph, scale / (source?.unitsPerEm ?? 1))
    : getLegacyInk(family, command, scale);
  return { ink, box: { top: textBox.top * scale, bottom: textBox.bottom * scale } };
}

function getInk({ bounds, italicCorrection = 0, width }: SourceGlyph, scale: number): IntegralInk {
  return {
    top: bounds[3] * scale,
    bottom: -bounds[1] * scale,
    width: bounds[2] * scale,
    foot: (width - italicCorrection) * scale,
  };
}

/** From one of the signs of a multiple integral to the next, in em. */
const signStep = 0.365;
const legacyIntegrals: Readonly<Record<string, IntegralInk>> = {
  Asana: { top: 0.89, bottom: 0.44, width: 0.7, foot: 0.4 },
  LatinModern: { top: 0.81, bottom: 0.31, width: 0.62, foot: 0.36 },
  Sans: { top: 0.89, bottom: 0.24, width: 0.79, foot: 0.45 },
};
/** How many signs a command has more than one. */
const repeatedSigns: Readonly<Record<string, number>> = {
  "\\iint": 1,
  "\\oiint": 1,
  "\\iiint": 2,
  "\\oiiint": 2,
};

function getLegacyInk(family: MathFontFamilyRecord, command: string, scale: number): IntegralInk {
  const ink = legacyIntegrals[family.legacyPositionFamily] as IntegralInk;
  const extraWidth = signStep * (repeatedSigns[command] ?? 0);
  return {
    top: ink.top * scale,
    bottom: ink.bottom * scale,
    width: (ink.width + extraWidth) * scale,
    foot: (ink.foot + extraWidth) * scale,
  };
}

/** The size of a sign that is set as text, in em. */
function getTextSignScale(mode: "inline" | "display"): number {
  return mode === "display" ? 1.5 : 1;
}

/** The width of the sign as the font has it; nothing when it comes from another font. */
function measureSign(
  family: MathFontFamilyRecord,
  { command, mode, symbol }: LimitPlace,
  glyphScale: number,
): { readonly width: number; readonly isDisplayGlyph: boolean } | undefined {
  const operator = resolveDisplayOperatorGlyph(family, command, mode);
  if (operator) return { width: operator.widthEm, isDisplayGlyph: true };
  const source = family.source?.();
  const glyph = source?.glyphs[source.symbols[symbol] ?? ""];
  if (!source || !glyph) return undefined;
  return { width: (glyph.width * glyphScale) / source.unitsPerEm, isDisplayGlyph: false };
}
