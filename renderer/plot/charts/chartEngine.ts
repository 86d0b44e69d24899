// The charting engine with the kinds of traces that our charts use. It is large: always load this file
// with `loadChartEngine`, when there is a chart to draw.
import bar from "plotly.js/lib/bar";
import cone from "plotly.js/lib/cone";
import contour from "plotly.js/lib/contour";
import engine from "plotly.js/lib/core";
import heatmap from "plotly.js/lib/heatmap";
import mesh3d from "plotly.js/lib/mesh3d";
import pie from "plotly.js/lib/pie";
import scatter3d from "plotly.js/lib/scatter3d";
import surface from "plotly.js/lib/surface";
import { scales } from "plotly.js/src/components/colorscale/scales";

engine.register([bar, contour, heatmap, pie, surface, mesh3d, scatter3d, cone]);

export const chartEngine = engine;
export const colorScales = scales;
