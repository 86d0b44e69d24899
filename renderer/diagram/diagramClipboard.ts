/*
 * Cuts a selection out of a diagram as a smaller diagram, and puts such a diagram into another
 * one. Pasting unwraps the block, looks for a shift that keeps the entities in view and off an
 * earlier copy, moves them, appends them to the target and then lets the canvas grow. The inputs
 * are left as they are and new blocks are returned. Ids pass through unchanged, so the caller has
 * to provide ids that the target doesn't use yet.
 */
import { logService } from "../model/environment/logService.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import type { DiagramMergeOptions } from "../model/records/modelNeighbours.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  LineModel,
  Point,
} from "../model/records/types.ts";
import { diagramEditorKeys } from "./diagramEditorKeys.ts";
import { diagramNeighbours, isXyMatrix } from "./diagramNeighbours.ts";
import { getAllSelectableEntityIds, getGroupedIds } from "./diagramSelection.ts";
import { entityAlignment } from "./entities/entityAlignment.ts";
import { entityBounds } from "./entities/entityBounds.ts";
import { entityClassifier } from "./entities/entityClassifier.ts";
import { entityIdRegenerator } from "./entities/entityIdRegenerator.ts";
import { moveEntitiesIgnoreSnap } from "./entities/entityMoving.ts";
import { entitySettings } from "./entities/entitySettings.ts";
import { shapeInteriors } from "./entities/shapeInteriors.ts";
import { growCanvas } from "./growCanvas.ts";
import { shapePlacement } from "./shapePlacement.ts";
import type { DiagramBlock, GroupMember, ScreenRect, ShapeCreationInfo } from "./types.ts";

/** How a diagram is merged into another. */
export interface MergeOptions extends Partial<DiagramMergeOptions> {
  /** Copies stand exactly on what was copied. */
  readonly keepPosition?: boolean | undefined;
}

/**
 * Serves both as the first shift of a paste and as the step from one copy to the next.
 */
const pasteShift: Point = { x: 20, y: 20 };
const defaultDocWidth = 700;
/**
 * Labels are not measured here, so each counts as a square reaching this far from its point on all
 * four sides.
 */
const labelReach = 30;
const margin = 10;
/** Figures have labels above their box. */
const roomAbove = 80;

/** Copies entities as a diagram of their own, and pastes such a diagram into another. */
export const diagramClipboard = {
  /** The diagram with these entities only, and what belongs to them. */
  extractSelectedEntities(diagram: DiagramBlock, ids: ReadonlySet<string>): DiagramBlock {
    const shapes = (diagram.shapes ?? []).filter(({ id }) => ids.has(id));
    const groups = shapes.filter(entityClassifier.isGroupedEntity);
    // Groups are opened at all levels, so that a commutative diagram inside one brings its labels
    // along too.
    const allShapes = [
      ...shapes,
      ...groups.flatMap((group) => entityIdRegenerator.destructAllLevelToShapes(group).shapes),
    ];
    // Ids of shapes, labels and connections share this one set; each list below picks its own out
    // of it.
    const wanted = new Set([
      ...ids,
      ...shapeInteriors.findTexts(diagram, ids).map(({ id }) => id),
      ...allShapes.filter(isXyMatrix).flatMap(diagramNeighbours.getOwnedEditorIds),
      ...getGroupedIds(groups, diagram),
    ]);
    // The caption is not among these keys, so a copy never carries it.
    const labels = diagramEditorKeys
      .getDiagramEditorKeys(diagram.elements)
      .filter((key) => wanted.has(key));
    const { intersections } = diagram;
    // A connection needs both of its labels in the copy, or it would point to nothing.
    // Intersections are kept when all their entities are among the copied top-level shapes;
    // members of a group don't count for this.
    return {
      ...diagram,
      shapes,
      elements: Object.fromEntries(labels.map((key) => [key, diagram.elements[key]])),
      connections: diagram.connections?.filter(
        ({ id, fromEditorId, toEditorId }) =>
          wanted.has(id) && labels.includes(fromEditorId) && labels.includes(toEditorId),
      ),
      intersections: intersections && {
        ...intersections,
        items: intersections.items.filter(({ entities }) =>
          entities.every((entityId) => shapes.some(({ id }) => id === entityId)),
        ),
      },
    };
  },

  /** The diagram and the selection as they were when there is nothing to paste. */
  mergeLines(
    lines: readonly LineModel[],
    target: DiagramBlock,
    route: CursorRoute,
    options: MergeOptions = {},
  ): { readonly block: DiagramBlock; readonly selected: CursorRoute } {
    // The original lines are consulted only when the given ones have no first block.
    const pasted = lines[0]?.blocks[0] ?? options.originalPastedLines?.[0]?.blocks[0];
    const diagram = pasted && unwrapDiagram(pasted);
    if (!diagram) {
      logService.warn(pasted ? "not supported merge arbitrary items" : "missing pasted data");
      return { block: target, selected: route };
    }
    const selectedIds = getAllSelectableEntityIds(diagram);
    return {
      block: diagramClipboard.mergeBlock(diagram, target, options),
      selected: { ...route, controlSelectedInfo: { selectedIds } },
    };
  },

  /** The pasted entities come on top of the others, and the canvas grows for them. */
  mergeBlock(pasted: DiagramBlock, target: DiagramBlock, options: MergeOptions = {}): DiagramBlock {
    // Here the canvas doesn't grow either: the entities are added just as they are.
    if (options.keepPosition) return addEntities(pasted, target);
    const placed = moveIntoView(pasted, target, options);
    const merged = addEntities(placed, target);
    // Measured after the move, since the canvas has to reach the final place of the entities.
    const bounds = getBoundary(placed);
    return bounds ? growCanvas(merged, { x: bounds.right, y: bounds.bottom }) : merged;
  },
};

function addEntities(pasted: DiagramBlock, target: DiagramBlock): DiagramBlock {
  const { shapes, connections, elements, intersections } = pasted;
  // The target keeps its own caption. Labels are merged by key, so a pasted one would replace a
  // label of the target with the same key.
  const { caption: _caption, ...labels } = elements;
  // Where both sides have intersections, the target's other fields win and the items of both are
  // joined, the target's first.
  const marks = target.intersections ?? intersections;
  return {
    ...target,
    shapes: [...(target.shapes ?? []), ...(shapes ?? [])],
    connections: [...(target.connections ?? []), ...(connections ?? [])],
    elements: { ...target.elements, ...labels },
    intersections: marks && {
      ...marks,
      items: [...(target.intersections?.items ?? []), ...(intersections?.items ?? [])],
    },
  };
}

/**
 * Accepts a diagram itself or a math container with a diagram as its single block on its single
 * line. Anything beside the diagram makes it undefined, since it would be lost in the merge.
 */
function unwrapDiagram(block: Block): DiagramBlock | undefined {
  if (blockKinds.isDiagramBlock(block)) return block as DiagramBlock;
  if (!blockKinds.isMathContainer(block)) return undefined;
  const [line, ...moreLines] = (block as CompositeBlock).elements.mathValue?.lines ?? [];
  const [inner, ...moreBlocks] = line?.blocks ?? [];
  return inner && moreLines.length + moreBlocks.length === 0 && blockKinds.isDiagramBlock(inner)
    ? (inner as DiagramBlock)
    : undefined;
}

/** A little aside, so that a copy doesn't hide its original, but not out of sight. What is higher than
 * the canvas comes to its upper edge. */
function moveIntoView(
  pasted: DiagramBlock,
  target: DiagramBlock,
  { docWidth = defaultDocWidth, retainShapesInHeight, dgInstance }: MergeOptions,
): DiagramBlock {
  const bounds = getBoundary(pasted);
  const right = target.isInline ? entitySettings.getSettings(target, "diagramWidth") : docWidth;
  const bottom = entitySettings.getSettings(target, "diagramHeight");
  // Compares heights only; without bounds everything fits.
  const fitsInto = (area: Pick<ScreenRect, "top" | "bottom">) =>
    !bounds || bounds.bottom - bounds.top <= area.bottom - area.top;
  const isTall = !fitsInto({ top: 0, bottom });
  // The canvas has a lower edge only when shapes are to be retained in the height and can fit.
  // Otherwise they may end below it, and the canvas grows afterwards.
  const canvas = { left: 0, top: 0, right, ...(retainShapesInHeight && !isTall && { bottom }) };
  const visible = retainShapesInHeight ? getVisiblePart(dgInstance) : undefined;
  const view = visible && fitsInto(visible) ? visible : undefined;
  // A tall figure whose bounds begin at 590 gets 80 - 590 = -510, which lifts it to 80. One that
  // begins above 80 is not pushed down.
  const toEdge = { x: 0, y: bounds && isTall ? Math.min(0, roomAbove - bounds.top) : 0 };

  const labels = diagramEditorKeys.getDiagramEditors(pasted.elements);
  const entities = [...(pasted.shapes ?? []), ...labels];
  // Turns a wanted shift into an allowed one. The canvas is applied after the visible part, so it
  // has the last word when the two disagree.
  const keepInView = (delta: Point): Point => {
    if (!bounds) return delta;
    const moved = geometry.moveRectBounding(bounds, delta);
    const inView = view ? geometry.tryToFixInsideRectBounding(moved, view) : moved;
    const { left, top } = geometry.tryToFixInsideRectBounding(inView, canvas);
    return { x: left - bounds.left, y: top - bounds.top };
  };
  const start = geometry.addPoint(pasteShift, toEdge);
  const delta = findFreeShift(listPlaces(pasted), listPlaces(target), start, keepInView);
  return moveEntitiesIgnoreSnap(pasted, entities, delta);
}

/** Pasted once more, it comes beside the copy that is there already: below it when there is no room. */
function findFreeShift(
  places: readonly Point[],
  taken: readonly Point[],
  start: Point,
  keepInView: (delta: Point) => Point,
): Point {
  // A copy is hidden when each of its points lies less than one unit from a point of the target.
  // Without the length check, a paste with no places would count as covered for ever, because
  // `every` is true for an empty list.
  const covers = (delta: Point) =>
    places.length > 0 &&
    places.every((place) =>
      taken.some((other) => geometry.distance2Points(geometry.addPoint(place, delta), other) < 1),
    );
  let delta = keepInView(start);
  // With an earlier copy at shift (20, 20) the next try is (40, 40). When the edges hold the shift
  // where it is, stepping on would never end, hence the break.
  while (covers(delta)) {
    const next = keepInView(geometry.addPoint(delta, pasteShift));
    if (geometry.pointEquals(delta, next)) break;
    delta = next;
  }
  // These steps skip `keepInView`, so they can leave the canvas below. They come to an end because
  // the target has a finite number of points.
  while (covers(delta)) delta = geometry.addPoint(delta, { x: 0, y: pasteShift.y });
  return delta;
}

/** One point of each entity. */
const listPlaces = ({ elements, shapes = [] }: DiagramBlock): readonly Point[] => [
  ...shapes.flatMap((shape) => findPlace(shape) ?? []),
  ...diagramEditorKeys.getDiagramEditors(elements).map(({ shape }) => shape.data.p),
];

/**
 * A linked entity has no place of its own, as its label is listed among the elements. A group is
 * represented by the first member that has a place.
 */
function findPlace(entity: GroupMember): Point | undefined {
  if (entityClassifier.isLinkedEntity(entity)) return undefined;
  return entityClassifier.isGroupedEntity(entity)
    ? entity.entities.map(findPlace).find(Boolean)
    : entityBounds.get(entity, {})?.p1;
}

function getVisiblePart(view: unknown): ScreenRect | undefined {
  const info = (
    view as { getShapeCreationInfo?(): ShapeCreationInfo } | undefined
  )?.getShapeCreationInfo?.();
  return info && shapePlacement.extractBoundary(info);
}

/** Groups don't count. */
function getBoundary({ elements, shapes = [] }: DiagramBlock): ScreenRect | undefined {
  const around = entityAlignment.getMinMaxBoundaryEntities(shapes);
  // A label at (50, 50) covers 20 to 80 both ways, and 10 to 90 once the margin is added.
  const rects = diagramEditorKeys
    .getDiagramEditors(elements)
    .map(({ shape: { data } }) =>
      geometry.extendRectBounding(
        { left: data.p.x, top: data.p.y, right: data.p.x, bottom: data.p.y },
        labelReach,
      ),
    );
  const [first, ...rest] = around ? [around, ...rects] : rects;
  if (!first) return undefined;
  return geometry.extendRectBounding(rest.reduce(geometry.uniteRectBoundings, first), margin);
}
