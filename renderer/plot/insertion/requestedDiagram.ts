/*
 * Fills a newly inserted diagram with the one shape that was asked for. The request arrives
 * untyped, so it is checked first, and whatever yields no shape leaves the diagram as it was.
 */
import type { CompositeShapeEntity, DiagramBlock } from "../../diagram/types.ts";
import { idGenerator } from "../../model/idGenerator.ts";
import type { Box } from "../../model/types.ts";
import { plotTraceFactory } from "../charts/plotTraceFactory.ts";
import type { DiagramRequest } from "./types.ts";

/** The empty diagram with the plot or chart that it was inserted for. */
export function addRequestedContent(diagram: DiagramBlock, request: unknown): DiagramBlock {
  const shape = isRequest(request) ? createShape(request) : undefined;
  return shape
    ? { ...diagram, shapes: [shape], settings: { grid: false, diagramHeight: 310 } }
    : diagram;
}

/**
 * Only the presence of `diagramWidth` is tested here; an unknown type falls through to the default
 * case of `createShape`.
 */
const isRequest = (value: unknown): value is DiagramRequest =>
  typeof value === "object" && value !== null && "diagramWidth" in value;

function createShape(request: DiagramRequest): CompositeShapeEntity | undefined {
  const { diagramWidth: width } = request;
  const id = idGenerator.nextDiagramCompositeShapeId();
  switch (request.type) {
    case "function-plot": {
      const box = createBox(20, width);
      const plot = { id, type: "plot", data: box, variables: [] };
      return plotTraceFactory.createFunctionPlot(plot, box, { x: (width - 40) / 2, y: -140 });
    }
    case "plotly-request": {
      const plotlyData = plotTraceFactory.create(request.plotType);
      // A pie stays round in the middle.
      const margin = request.plotType === "pie" ? Math.max(0, width - 400) : 40;
      const chart = { id, type: "plotly", data: createBox(margin / 2, width), plotlyData };
      // Without data for this kind of chart the result is undefined, and no shape is added.
      return plotlyData && chart;
    }
    default:
      return undefined;
  }
}

const createBox = (margin: number, width: number): Box => ({
  p1: { x: margin, y: 10 },
  p2: { x: width - margin, y: 280 },
});
