import type { LengthUnit } from "../records/types.ts";

const pixelsPerUnit: Readonly<Record<LengthUnit, number>> = {
  px: 1,
  inch: 96,
  cm: 37.795276,
  mm: 3.7795276,
};

/** Converts lengths and rounds them as the dialogs show them. A missing unit is pixels. */
export const lengthUnits = {
  toPixel(value: number, unit: LengthUnit = "px", round = false): number {
    // A damaged document may name another unit.
    const pixels = value * (pixelsPerUnit[unit] ?? 1);
    return round ? Math.round(pixels) : pixels;
  },

  /** Pixels are never rounded. */
  pixelToUnit(pixels: number, unit: LengthUnit, decimals: 0 | 2 | 4 = 4): number {
    const size = pixelsPerUnit[unit] ?? 1;
    return size === 1 ? pixels : Number((pixels / size).toFixed(decimals));
  },

  convert(value: number, from: LengthUnit = "px", to: LengthUnit = "px"): number {
    if (from === to) return value;
    const decimals = to === "px" || to === "mm" ? 0 : 2;
    return lengthUnits.pixelToUnit(lengthUnits.toPixel(value, from, true), to, decimals);
  },
};
