/*
 * Fills an empty diagram with the shape that a request asks for. A matrix goes its own way through
 * xyMatrixService, while plots and charts are made by createShape and put in here. When the
 * request isn't one, or no shape results, the diagram comes back as the same object.
 */
import type { CompositeShapeEntity, DiagramBlock } from "../../diagram/types.ts";
import { XyMatrixManagement } from "../../diagram-shapes/xyMatrixShape.tsx";
import { xyMatrixService } from "../../diagram-shapes/xymatrix/xyMatrixService.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Box } from "../../model/records/types.ts";
import { plotTraceFactory } from "../../plot/charts/plotTraceFactory.ts";
import type { DiagramRequest } from "./types.ts";

/** The empty diagram with the plot or chart that it was inserted for. */
export function addRequestedContent(diagram: DiagramBlock, request: unknown): DiagramBlock {
  // This asks only for an object with a diagramWidth. An unknown type gets as far as the default
  // case of createShape and leaves the diagram as it was.
  if (!isRequest(request)) return diagram;
  if (request.type === "xymatrix-request") return addXyMatrix(diagram, request.diagramWidth);
  const shape = createShape(request);
  // Shapes and settings are replaced, not merged. The boxes end at y 280, so a height of 310
  // leaves 30 below them.
  return shape
    ? { ...diagram, shapes: [shape], settings: { grid: false, diagramHeight: 310 } }
    : diagram;
}

/** A commutative diagram comes with the texts of its cells. */
function addXyMatrix(diagram: DiagramBlock, width: number): DiagramBlock {
  const rect = { left: 0, top: 0, right: width, bottom: 240, width, height: 240 };
  // Nothing is measured on the page: a rectangle at the origin with zoom 1 serves as the canvas.
  const shape = new XyMatrixManagement().createShape({ dzc: { zoomRatio: 1 }, diagramRect: rect });
  const settings = { grid: false, diagramHeight: 240 };
  return xyMatrixService.addShapeToDiagram({ ...diagram, settings }, shape, width, 30);
}

const isRequest = (value: unknown): value is DiagramRequest =>
  typeof value === "object" && value !== null && "diagramWidth" in value;

function createShape(request: DiagramRequest): CompositeShapeEntity | undefined {
  const { diagramWidth: width } = request;
  const id = idGenerator.nextDiagramCompositeShapeId();
  switch (request.type) {
    case "function-plot": {
      const box = createBox(20, width);
      const plot = { id, type: "plot", data: box, variables: [] };
      // For a width of 640 the box runs from 20 to 620, and x is 300, half of its width.
      return plotTraceFactory.createFunctionPlot(plot, box, { x: (width - 40) / 2, y: -140 });
    }
    case "plotly-request": {
      const plotlyData = plotTraceFactory.create(request.plotType);
      // A pie stays round in the middle.
      const margin = request.plotType === "pie" ? Math.max(0, width - 400) : 40;
      // The margin is for both sides together. At width 640 a pie gets 240, so its box runs from
      // 120 to 520; other charts run from 20 to 620. Below 400 a pie takes the full width.
      const chart = { id, type: "plotly", data: createBox(margin / 2, width), plotlyData };
      // Without data for the plot type the result is empty, and the caller keeps its diagram.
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
