import { controlPointOptions } from "../../diagram/arrows/controlPointOptions.ts";
import { guideDetector } from "../../diagram/snapping/guideDetector.ts";
import { snapPointDetector } from "../../diagram/snapping/snapPointDetector.ts";
import type {
  ArrowEntity,
  DiagramBlock,
  PolygonEntity,
  ShapeEntity,
  ZoomInfo,
} from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";

/** The drag of one vertex. */
export interface VertexDrag {
  /** As it was at the press. */
  readonly entity: ArrowEntity | PolygonEntity;
  readonly index: number;
  /** Found at the first move that snaps to them. */
  otherShapes?: readonly ShapeEntity[];
  extraPoints?: readonly Point[];
}

interface SnappedVertex {
  readonly point: Point;
  /** The point to show that the vertex snapped to. */
  readonly snapPoint?: Point | undefined;
}

const reach = 5;

/**
 * Where a dragged vertex goes: to the points of shapes, else to guides, then to 45 degrees with
 * Shift, else to the grid. Alt keeps the direction of its side and Ctrl switches snapping off.
 */
export function snapVertex(
  pointer: Point,
  drag: VertexDrag,
  diagram: DiagramBlock,
  keys: Pick<MouseEvent, "altKey" | "ctrlKey" | "shiftKey">,
  zoom: ZoomInfo,
): SnappedVertex {
  if (keys.altKey) return slideAlongSide(pointer, drag, diagram, keys.ctrlKey);
  let point = pointer;
  let snapPoint = controlPointOptions.isSnapToOtherShapes(diagram, keys)
    ? findPointOfShapes(pointer, drag, diagram, zoom)
    : undefined;
  if (snapPoint) point = snapPoint;
  else if (!keys.ctrlKey) {
    snapPoint = findPlaceOnGuides(pointer, diagram);
    point = snapPoint ?? pointer;
  }
  const neighbour = keys.shiftKey && findNeighbour(drag);
  if (neighbour) point = geometry.snapLinePoint45(neighbour, point);
  if (!snapPoint && controlPointOptions.isSnapToGrid(diagram, keys)) {
    point = geometry.snapToGridSize(point, controlPointOptions.snapToGridSize(diagram));
  }
  return { point, snapPoint };
}

function findPointOfShapes(
  pointer: Point,
  drag: VertexDrag,
  { shapes = [] }: DiagramBlock,
  { zoomRatio }: ZoomInfo,
): Point | undefined {
  drag.otherShapes ??= shapes.filter(({ id }) => id !== drag.entity.id);
  drag.extraPoints ??= [
    ...snapPointDetector.getSnapablePointsEntity(drag.entity, drag.index),
    ...findRightAngles(drag),
  ];
  return snapPointDetector.detectPoint(
    pointer,
    drag.otherShapes,
    drag.extraPoints,
    reach / zoomRatio,
  )?.snapPoint;
}

function findPlaceOnGuides({ x, y }: Point, diagram: DiagramBlock): Point | undefined {
  const { horizontalGuides, verticalGuides } = diagram;
  const found = guideDetector.detectWithPoints(verticalGuides, horizontalGuides, [{ x, y }]);
  switch (found?.type) {
    case "both":
      return { x: found.vGuide.x, y: found.hGuide.y };
    case "vertical":
      return { x: found.guide.x, y };
    case "horizontal":
      return { x, y: found.guide.y };
    default:
      return undefined;
  }
}

/** The vertex at the other end of the side that keeps its direction. Curves have none. */
function findNeighbour({ entity, index }: VertexDrag): Point | undefined {
  if (entity.type === "polygon") return entity.data.at(index - 1);
  return entity.type ? undefined : entity.data[index === 0 ? 1 : index - 1];
}

/** Where one side at the vertex is level and the other upright, as wires have their corners. */
function findRightAngles(drag: VertexDrag): readonly Point[] {
  const { entity, index } = drag;
  const before = findNeighbour(drag);
  const after = entity.data[index + 1] as Point | undefined;
  if (!before || !after || index === 0) return [];
  return [
    { x: before.x, y: after.y },
    { x: after.x, y: before.y },
  ];
}

function slideAlongSide(
  pointer: Point,
  drag: VertexDrag,
  { horizontalGuides = [], verticalGuides = [] }: DiagramBlock,
  ignoresGuides: boolean,
): SnappedVertex {
  const neighbour = findNeighbour(drag);
  const vertex = drag.entity.data[drag.index] as Point | undefined;
  if (!neighbour || !vertex || geometry.pointEquals(neighbour, vertex)) return { point: pointer };
  const { x, y } = geometry.substractPoint(vertex, neighbour);
  const distance = geometry.distance2Points(pointer, neighbour) / Math.hypot(x, y);
  const ahead = { x: neighbour.x + x * distance, y: neighbour.y + y * distance };
  const behind = geometry.reflectPoint(ahead, neighbour);
  const point = nearest(pointer, [ahead, behind]) as Point;
  if (ignoresGuides) return { point };

  const crossings = [
    ...(x ? verticalGuides : []).map((guide) => ({
      x: guide.x,
      y: neighbour.y + ((guide.x - neighbour.x) * y) / x,
    })),
    ...(y ? horizontalGuides : []).map((guide) => ({
      x: neighbour.x + ((guide.y - neighbour.y) * x) / y,
      y: guide.y,
    })),
  ];
  const crossing = nearest(point, crossings);
  return crossing && geometry.distance2Points(crossing, point) <= reach
    ? { point: crossing, snapPoint: crossing }
    : { point };
}

const nearest = (from: Point, [first, ...others]: readonly Point[]): Point | undefined =>
  first &&
  others.reduce(
    (best, point) =>
      geometry.distance2Points(from, point) < geometry.distance2Points(from, best) ? point : best,
    first,
  );
