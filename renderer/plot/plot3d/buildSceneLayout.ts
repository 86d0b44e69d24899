/*
 * Turns the stored axes and layout of a 3D plot into the layout that the chart takes, and
 * remembers the result so that unchanged input gives the same object. `Function3dPlotView` relies
 * on that identity to keep its figure.
 */
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { ChartLayout, Function3dPlot } from "../charts/types.ts";
import type { Plot3dAxes, Plot3dAxis } from "./types.ts";

/**
 * Holds one entry for each layout, with the axes it was built for; other axes replace it. The keys
 * are weak, so an abandoned layout can be collected. Neither record may be changed in place, or an
 * outdated result is returned.
 */
const built = new WeakMap<object, { readonly axes: Plot3dAxes; readonly layout: ChartLayout }>();

/** The stored layout with the axes of its scene. The same layout and axes give the same record. */
export function buildSceneLayout({ axes, layout }: Function3dPlot): ChartLayout {
  const known = built.get(layout);
  if (known?.axes === axes) return known.layout;
  // The stored scene comes first, so its camera stays and the axes built here win.
  const scene = {
    ...(layout.scene as object | undefined),
    xaxis: buildSceneAxis(axes.x, axes, "x"),
    yaxis: buildSceneAxis(axes.y, axes, "y"),
    zaxis: buildSceneAxis(axes.z, axes, "z"),
  };
  const withAxes = { ...layout, scene };
  built.set(layout, { axes, layout: withAxes });
  return withAxes;
}

function buildSceneAxis(
  { backgroundcolor, labels = true, nticks = 0, range }: Plot3dAxis,
  { visible = true }: Plot3dAxes,
  name: string,
): object {
  // An automatic range leaves `range` out; one from -10 to 10 gives `[-10, 10]` with `autorange`
  // false. This holds for hidden axes too.
  const extent = {
    ...(range !== "auto" && { range: [range.from, range.to] }),
    autorange: range === "auto",
    nticks,
  };
  const hasLabels = visible && labels;
  // The loose comparison covers both null and undefined, which mean no background.
  const hasBackground = visible && backgroundcolor != null;
  return {
    ...extent,
    ...(hasBackground && { backgroundcolor: colorUtils.getHtmlColor(backgroundcolor) }),
    showbackground: hasBackground,
    showaxeslabels: hasLabels,
    title: { text: hasLabels ? name : "" },
    showticklabels: hasLabels,
    showgrid: visible,
    zeroline: visible,
  };
}
