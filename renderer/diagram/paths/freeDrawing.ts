import type { GenericLine } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { ColorValue, Point, ShapeRect } from "../../model/records/types.ts";
import type { CompositeShapeEntity } from "../types.ts";
import { loadPathEngine } from "./pathEngine.ts";

export interface FreeDrawingInfo {
  readonly thickness: number;
  readonly strokeColor: ColorValue;
  /** A stroke in this colour stores none, and follows the page when that turns dark. */
  readonly defaultStrokeColor: ColorValue;
}

interface FreeDrawingData extends ShapeRect {
  /** In fractions of the box. */
  readonly paths: readonly GenericLine[];
}

// How far the shape may leave the hand's way, in pixels of the screen
const pointTolerance = 0.3;
const curveTolerance = 2.5;
const margin = 5;

/** Without the points that lie almost on the way between others; the ends stay. */
function simplifyStroke(points: readonly Point[], tolerance: number): readonly Point[] {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || points.length < 3) return points;
  const distances = points.map((point) => geometry.distanceToLine(point, first, last));
  const farthest = Math.max(...distances);
  if (farthest <= tolerance) return [first, last];
  const corner = distances.indexOf(farthest);
  return [
    ...simplifyStroke(points.slice(0, corner + 1), tolerance),
    ...simplifyStroke(points.slice(corner), tolerance).slice(1),
  ];
}

/** A stroke of the hand as a smooth shape. */
export async function createFreeDrawing(
  stroke: readonly Point[],
  { defaultStrokeColor, strokeColor, thickness }: FreeDrawingInfo,
  zoomRatio: number,
): Promise<CompositeShapeEntity<FreeDrawingData>> {
  const { paper } = await loadPathEngine();
  // Whoever zooms out doesn't want it rougher.
  const pixel = 1 / Math.max(1, zoomRatio);
  const points = simplifyStroke(stroke, pointTolerance * pixel);
  const path = new paper.Path({ segments: points.map(({ x, y }) => [x, y]), insert: false });
  path.simplify(curveTolerance * pixel);
  const box = geometry.expandByMaxRectangleAround(
    geometry.getBoundingRectFromPoints(stroke),
    margin,
  );
  const { height, width } = geometry.rectWidthHeight(box);
  const toBox = ({ x, y }: Point): Point => ({
    x: (x - box.p1.x) / width,
    y: (y - box.p1.y) / height,
  });
  return {
    id: idGenerator.nextDiagramCompositeShapeId(),
    type: "free-drawing",
    data: {
      ...box,
      paths: path.curves.map(({ point1, point2, handle1, handle2 }) => ({
        p1: toBox(point1),
        cp: toBox(point1.add(handle1)),
        cp2: toBox(point2.add(handle2)),
        p2: toBox(point2),
      })),
    },
    style: {
      thickness,
      ...(strokeColor !== defaultStrokeColor && { strokeColor }),
    },
  };
}
