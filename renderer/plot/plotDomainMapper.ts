import { clamp } from "../model/geometry/clamp.ts";
import type { Point } from "../model/records/types.ts";
import type { MathPlotSettings, PlotRegion } from "./worker/types.ts";

/**
 * Brings points of the plane to the drawing. Steep curves reach far out of it: they are cut off one
 * box beyond the edge, since browsers draw paths with huge numbers badly.
 */
export const plotDomainMapper = {
  drawPoint(point: Point, settings: MathPlotSettings): Point {
    const { p1, p2, viewHeight } = settings.view;
    const { x, y } = plotDomainMapper.drawVertex(point, settings);
    return { x, y: clamp(y, p1.y - viewHeight, p2.y + viewHeight) };
  },

  /** Not cut off: a long line to a far point would take another direction. */
  drawVertex: (
    point: Point,
    { view, domain, domainToViewScale: scale }: MathPlotSettings,
  ): Point => ({
    x: view.p1.x + (point.x - domain.xDomain.from) * scale.x,
    y: view.p1.y + view.viewHeight - (point.y - domain.yDomain.from) * scale.y,
  }),

  /** The data of an SVG path. */
  regionToSvg(
    regions: readonly PlotRegion[],
    settings: MathPlotSettings,
    closed?: boolean,
  ): string {
    const draw = (point: Point) => plotDomainMapper.drawPoint(point, settings);
    return pathOf(regions, draw, ",", closed);
  },

  /** Lines between points that the user has given. */
  polylineToSvg(regions: readonly PlotRegion[], settings: MathPlotSettings): string {
    return pathOf(regions, (point) => plotDomainMapper.drawVertex(point, settings), ",");
  },

  /** Of curves where x is a function of y: the `x` of a point holds y, and its `y` holds x. */
  regionToSvgByY(
    regions: readonly PlotRegion[],
    { view, domain, domainToViewScale: scale }: MathPlotSettings,
    closed?: boolean,
  ): string {
    const draw = (point: Point) => ({
      x: clamp(
        view.p1.x + (point.y - domain.xDomain.from) * scale.x,
        view.p1.x - view.viewWidth,
        view.p2.x + view.viewWidth,
      ),
      y: view.p1.y + view.viewHeight - (point.x - domain.yDomain.from) * scale.y,
    });
    return pathOf(regions, draw, ", ", closed);
  },
};

function pathOf(
  regions: readonly PlotRegion[],
  draw: (point: Point) => Point,
  separator: string,
  closed = false,
): string {
  let path = "";
  for (const region of regions) {
    for (const [index, point] of region.entries()) {
      const { x, y } = draw(point);
      path += ` ${index === 0 ? "M" : "L"}${x.toFixed(2)}${separator}${y.toFixed(2)}`;
    }
    if (closed && region.length > 0) path += " Z";
  }
  return path;
}
