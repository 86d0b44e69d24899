import type { ColorValue } from "../../../model/records/types.ts";
import { colorUtils } from "../../../model/styles/colorUtils.ts";
import type { Plot3dColorScale } from "../types.ts";

const green: ColorValue = [0, 255, 0];

/** Colours of 3D items in the terms of the chart. */
export const traceColors = {
  getColor: (color: ColorValue | undefined): string => colorUtils.getHtmlColor(color ?? green),

  /** A single colour is the scale from it to itself. */
  resolveColorScale(scale: Plot3dColorScale | undefined) {
    if (!traceColors.isSingleColor(scale)) return scale ?? "RdBu";
    const color = colorUtils.getHtmlColor(scale.value);
    return [
      [0, color],
      [1, color],
    ];
  },

  isSingleColor: (
    scale: Plot3dColorScale | undefined,
  ): scale is Exclude<Plot3dColorScale, string> => typeof scale === "object",
};
