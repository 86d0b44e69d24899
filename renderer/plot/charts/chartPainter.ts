import type { PlotElement } from "plotly.js/lib/core";
import { pictureFonts } from "../../services/fonts/pictureFonts.ts";
import type { ChartFigure } from "./chartFigure.ts";
import { chartFigure } from "./chartFigure.ts";
import { loadChartEngine } from "./loadChartEngine.ts";
import { wrapNames, wrapTitles } from "./wrapTitles.ts";

// The engine draws all pictures of 3D scenes on one surface, so they are made in turn.
let lastPicture: Promise<unknown> = Promise.resolve();

/** Makes the pictures that documents show of their charts. */
export const chartPainter = {
  /** The address of an SVG. */
  paint(figure: ChartFigure, width: number, height: number, isDark: boolean): Promise<string> {
    const draw = async () => {
      const engine = await loadChartEngine();
      const size = { width: Math.round(width), height: Math.round(height) };
      const { data, layout } = chartFigure.forEngine(figure, isDark);
      const looks = { data, layout: wrapNames(wrapTitles(layout, width, height), data, width) };
      const picture = engine.toImage(looks, { format: "svg", ...size });
      silenceScene(document.querySelector<PlotElement>("body > .js-plotly-plot"));
      const address = await picture;
      const svg = decodeURIComponent(address.slice(address.indexOf(",") + 1));
      return `data:image/svg+xml,${encodeURIComponent(await pictureFonts.embed(svg))}`;
    };
    const picture = lastPicture.then(draw, draw);
    lastPicture = picture;
    return picture;
  },
};

/**
 * The engine listens for the mouse on its surface anew for every scene, which would keep each of them
 * for good. Nobody can press that surface, so from the first picture on it takes no listeners.
 */
function silenceScene(drawn: PlotElement | null): void {
  drawn?.on("plotly_afterplot", () => {
    const parts = Object.values(drawn._fullLayout) as ({ readonly _scene?: Scene } | undefined)[];
    const surface = parts.find((part) => part?._scene)?._scene?.glplot?.canvas;
    if (surface) surface.addEventListener = () => {};
  });
}

interface Scene {
  readonly glplot?: { readonly canvas?: HTMLCanvasElement };
}
