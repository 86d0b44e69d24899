/*
 * Writes lengths, option lists and colours in TikZ notation.
 */
import { rounding } from "../model/geometry/rounding.ts";
import type { ColorValue } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";

/** Pixels as a length of TeX. */
export const toPoints = (pixels: number): string => `${rounding.round2(0.75 * pixels)}pt`;

/**
 * Empty and false entries drop out; without any left, the result is "[]".
 */
export const toOptions = (...options: readonly (string | false | undefined)[]): string =>
  `[${options.filter(Boolean).join(",")}]`;

/**
 * Alpha isn't written, so callers have to add the opacity themselves.
 */
export function toTikzColor(color: ColorValue): string {
  const [red, green, blue] = colorUtils.colorToArr(color, colorUtils.blackArr).map(Math.round);
  return `{rgb, 255:red, ${red}; green, ${green}; blue, ${blue}}`;
}
