import type { Plot3dScaleName } from "../plot3d/types.ts";

let loaded: typeof import("./chartEngine.ts") | undefined;

/** The first chart loads the engine; all others find it loaded. */
export async function loadChartEngine() {
  loaded ??= await import("./chartEngine.ts");
  return loaded.chartEngine;
}

export type ColorStops = readonly (readonly [position: number, color: string])[];

/** Nothing before the engine is loaded. */
export const getNamedColorScale = (name: Plot3dScaleName): ColorStops | undefined =>
  loaded?.colorScales[name];
