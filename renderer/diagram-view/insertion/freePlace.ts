import { diagramEditorKeys } from "../../diagram/diagramEditorKeys.ts";
import { entityBounds } from "../../diagram/entities/entityBounds.ts";
import { moveEntitiesByIds } from "../../diagram/entities/entityMoving.ts";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import { growCanvas } from "../../diagram/growCanvas.ts";
import { gridSnapper } from "../../diagram/snapping/gridSnapper.ts";
import type { DiagramBlock, LabelRefMap, PlacementBoundary } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, Point } from "../../model/records/types.ts";

const gap = 20;
const step = 10;
// Of what isn't put a little aside of others
const largeSide = 150;

type VisiblePart = Omit<PlacementBoundary, "dzc">;

export interface NewEntity {
  readonly id: string;
  /** A label isn't drawn yet, so its box is only a guess. */
  readonly box: Box;
}

/**
 * Moves an entity that was just added from its usual place to where it hides nothing. The canvas
 * grows for charts, plots and figures, which would hide everything or be drawn through it.
 */
export function moveToFreePlace(
  diagram: DiagramBlock,
  { box, id }: NewEntity,
  visible: VisiblePart,
  editorRef: LabelRefMap,
): DiagramBlock {
  const context = { editorRef, editors: diagram.elements };
  const others = [
    ...(diagram.shapes ?? []),
    ...diagramEditorKeys.getDiagramEditors(diagram.elements),
  ]
    .filter((other) => other.id !== id)
    .flatMap((other) => entityBounds.get(other, context) ?? []);
  const added = diagram.shapes?.filter((shape) => shape.id === id) ?? [];
  const toLine = getWayToGrid(diagram, gridSnapper.findTerminals(added)?.[0] ?? box.p1);
  const start = moveBox(box, toLine);
  const moveBy = (target: DiagramBlock, way: Point) =>
    moveEntitiesByIds(target, new Set([id]), geometry.addPoint(toLine, way)).diagram;
  const { height, width } = geometry.rectWidthHeight(box);
  const isSmall = Math.max(height, width) < largeSide;
  const findWay = () =>
    isSmall
      ? findWayAside(start, others, visible)
      : { x: 0, y: Math.max(...others.map(({ p2 }) => p2.y)) + gap - start.p1.y };
  const way = findWayToFreePlace(start, others, visible) ?? findWay();
  const moved = moveBy(diagram, way);
  return isSmall ? moved : growCanvas(moved, geometry.addPoint(start.p2, way));
}

function getWayToGrid(diagram: DiagramBlock, { x, y }: Point): Point {
  const size = entitySettings.getSettings(diagram, "gridSize");
  if (!entitySettings.getSettings(diagram, "grid") || size < 2) return { x: 0, y: 0 };
  return { x: Math.round(x / size) * size - x, y: Math.round(y / size) * size - y };
}

/** To the right of what stands there, then below it, then above; nothing on a full canvas. */
export function findWayToFreePlace(
  box: Box,
  others: readonly Box[],
  { bottom, right, top }: VisiblePart,
): Point | undefined {
  const isFree = (way: Point) => {
    const { p1, p2 } = moveBox(box, way);
    return !others.some(
      (other) =>
        p1.x < other.p2.x + gap &&
        p2.x > other.p1.x - gap &&
        p1.y < other.p2.y + gap &&
        p2.y > other.p1.y - gap,
    );
  };
  const below = toSteps(step, bottom - box.p2.y);
  const above = toSteps(Math.ceil((top - box.p1.y) / step + 1) * step, -step);
  for (const y of [0, ...below, ...above]) {
    for (const x of [0, ...toSteps(step, right - box.p2.x)]) {
      if (isFree({ x, y })) return { x, y };
    }
  }
  return undefined;
}

/**
 * A little aside of what it would cover, by the middles: a new label's box is larger than its text
 * will be. Where the canvas ends, it goes where most room is left.
 */
export function findWayAside(
  box: Box,
  others: readonly Box[],
  { bottom, left, right, top }: VisiblePart,
): Point {
  const { p1, p2 } = box;
  const middle = geometry.getCenterPoint(box);
  const middles = others.map(geometry.getCenterPoint);
  const getRoom = (way: Point) => {
    const moved = geometry.addPoint(middle, way);
    return Math.min(...middles.map((other) => geometry.distance2Points(other, moved)));
  };
  const aside = toSteps(0, Math.min(right - p2.x, bottom - p2.y))
    .filter((way) => way % gap === 0)
    .map((way) => ({ x: way, y: way }))
    .find((way) => getRoom(way) >= gap / 2);
  if (aside) return aside;
  const rows = toSteps(Math.ceil((top - p1.y) / step) * step, bottom - p2.y);
  const columns = toSteps(Math.ceil((left - p1.x) / step) * step, right - p2.x);
  const ways = rows.flatMap((y) => columns.map((x) => ({ x, y })));
  const rooms = ways.map(getRoom);
  return ways[rooms.indexOf(Math.max(...rooms))] ?? { x: 0, y: 0 };
}

const toSteps = (from: number, to: number): readonly number[] =>
  Array.from(
    { length: Math.max(0, Math.floor((to - from) / step) + 1) },
    (_, i) => from + i * step,
  );

const moveBox = ({ p1, p2 }: Box, { x, y }: Point): Box => ({
  p1: { x: p1.x + x, y: p1.y + y },
  p2: { x: p2.x + x, y: p2.y + y },
});
