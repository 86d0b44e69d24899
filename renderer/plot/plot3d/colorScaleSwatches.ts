/*
 * Lists the colour scales on offer and turns a scale into a CSS gradient for the indicators of the
 * rows.
 */
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { type ColorStops, getNamedColorScale } from "../charts/loadChartEngine.ts";
import type { Plot3dColorScale, Plot3dScaleName } from "./types.ts";

/** In the order in which they are offered. */
export const colorScaleNames: readonly Plot3dScaleName[] = [
  "Greys",
  "YlGnBu",
  "Greens",
  "YlOrRd",
  "Bluered",
  "RdBu",
  "Reds",
  "Blues",
  "Picnic",
  "Rainbow",
  "Portland",
  "Jet",
  "Hot",
  "Blackbody",
  "Earth",
  "Electric",
  "Viridis",
  "Cividis",
];

/** Colour scales as CSS gradients. */
export const colorScaleSwatches = {
  toBackgroundImageGradient(scale: Plot3dColorScale): string {
    // A string names a scale that comes with the chart engine, so the engine must be loaded first.
    // A name without a scale gives an empty list of stops.
    if (typeof scale === "string") {
      return colorScaleSwatches.arrToGradient(getNamedColorScale(scale) ?? []);
    }
    // One colour is given as two equal stops, so it takes the same path as a scale and fills
    // evenly.
    const color = colorUtils.getHtmlColor(scale.value);
    return colorScaleSwatches.arrToGradient([
      [0, color],
      [1, color],
    ]);
  },

  // Positions run from 0 to 1 and become whole percents: `[[0, "red"], [0.35, "blue"], [1,
  // "white"]]` gives `linear-gradient(red 0%,blue 35%,white 100%)`.
  arrToGradient: (stops: ColorStops): string =>
    `linear-gradient(${stops.map(([position, color]) => `${color} ${Math.round(position * 100)}%`).join(",")})`,
};
