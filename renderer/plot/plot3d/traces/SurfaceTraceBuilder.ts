/*
 * Turns a grid of sampled heights into surface traces. A solid surface is one trace that carries
 * its own grid lines, while a wireframe needs two: a plain white surface and, over it, a trace
 * that has lines only. Both take their grid lines from the item's ranges, and their floor lines
 * from the heights actually sampled.
 */
import { colorUtils } from "../../../model/styles/colorUtils.ts";
import type { ChartTrace } from "../../charts/types.ts";
import type { SurfaceSamples } from "../../worker/types.ts";
import type { Plot3dRange, SurfaceItem } from "../types.ts";
import { traceColors } from "./traceColors.ts";

const white = "rgb(255,255,255)";

/** The graph of a function over the plane: shaded, or white with coloured lines. */
export const SurfaceTraceBuilder = {
  build(item: SurfaceItem, { x, y, z }: SurfaceSamples): readonly ChartTrace[] {
    const common = { type: "surface", x, y, z, opacity: item.opacity ?? 1 };
    const colorscale = traceColors.resolveColorScale(item.colorScale);
    const showscale = item.showscale ?? false;
    // False, undefined or an object; spreading either of the first two adds no z entry to
    // contours.
    const floorLines = item.contours === "z" && buildFloorLines(item, z);
    if (item.subType === "wireframe") {
      // Grid lines of a wireframe take their colours from the scale and ignore showFrame, as
      // without them nothing but white would remain.
      const lines = { usecolormap: true };
      return [
        {
          ...common,
          colorscale: [
            [0, white],
            [1, white],
          ],
          lighting: { ambient: 1 },
          showscale: false,
          hoverinfo: "x+y+z",
        },
        {
          ...common,
          hidesurface: true,
          contours: { ...buildFrame(item, lines), ...(floorLines && { z: floorLines }) },
          colorscale,
          showscale,
          hoverinfo: "none",
        },
      ];
    }
    const { frameColor = "use-colorscale", showFrame = true } = item.solidTypeProps ?? {};
    const lines =
      frameColor === "use-colorscale"
        ? { usecolormap: true }
        : { usecolormap: false, color: colorUtils.getHtmlColor(frameColor) };
    return [
      {
        ...common,
        contours: {
          ...(showFrame && buildFrame(item, lines)),
          ...(floorLines && { z: floorLines }),
        },
        colorscale,
        showscale,
        hoverinfo: "x+y+z",
        lighting: item.lighting,
      },
    ];
  },
};

const buildFrame = ({ xRange, yRange }: SurfaceItem, lines: object) => ({
  x: { ...lines, ...spread(xRange) },
  y: { ...lines, ...spread(yRange) },
});

/**
 * Since step counts samples, the distance has to be derived: -10 to 10 in 40 steps puts a line
 * every 0.5.
 */
const spread = ({ from, step, to }: Plot3dRange) => ({
  show: true,
  start: from,
  end: to,
  size: (to - from) / step,
});

/** Lines of equal height on the floor of the scene; none while there are no heights. */
function buildFloorLines({ contoursSteps = 40 }: SurfaceItem, rows: SurfaceSamples["z"]) {
  // Starts inside out, so that the first real height replaces both. NaN fails both comparisons and
  // is passed over.
  let [lowest, highest] = [Number.MAX_SAFE_INTEGER, -Number.MAX_SAFE_INTEGER];
  for (const row of rows) {
    for (const height of row) {
      if (height < lowest) lowest = height;
      if (height > highest) highest = height;
    }
  }
  // Still inside out: no row held a usable height.
  if (lowest > highest) return undefined;
  return {
    show: true,
    usecolormap: true,
    project: { z: true },
    size: (highest - lowest) / contoursSteps,
    start: lowest,
    end: highest,
  };
}
