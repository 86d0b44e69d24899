/*
 * Loads the figure catalogue into the registry on import, then computes single figures from a key
 * and parameters. Importers wait for the top-level await, so drawFigure can look templates up
 * synchronously.
 */
import { computeFigureGeometry } from "../figures/computeFigureGeometry.ts";
import { drawingTemplateRegistry } from "../figures/templates/drawingTemplateRegistry.ts";
import type { FigureShape } from "../figures/types.ts";
import { figureCatalogue } from "./figureTemplates.ts";

// The source has to be set before load is called, as load has nothing else here to read from.
drawingTemplateRegistry.setSource(async () => figureCatalogue);
await drawingTemplateRegistry.load();

/** A figure in its own coordinates, for tests of what a template computes. */
export function drawFigure(figure: string, parameters: { readonly [key: string]: number }) {
  const { viewport } = drawingTemplateRegistry.get(figure) ?? fail(figure);
  // The shape spans exactly the template's viewport, so the results come out unscaled.
  const p2 = { x: viewport.width, y: viewport.height };
  const data = { figure, parameters, p1: { x: 0, y: 0 }, p2 };
  const shape = { id: "dp-1", type: "scientific-figure", data } as FigureShape;
  const { labels, paths } = computeFigureGeometry(shape);
  return {
    paths,
    texts: labels.map(({ text }) => text),
    /** Where a label belongs, if it is drawn. */
    find: (label: string) => labels.find(({ key }) => key === label)?.attachment,
  };
}

function fail(figure: string): never {
  throw new Error(`No such figure: ${figure}`);
}
