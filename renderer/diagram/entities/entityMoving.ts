/*
 * Moves entities by a delta and corrects that delta so that they land on something they can snap
 * to. moveEntities tries guides and other shapes first, then the grid, and hands the final delta
 * to moveEntitiesIgnoreSnap, which builds the new diagram. There shapes and labels go separate
 * ways: moveEntity shifts shapes and the members of groups, while labelEditorOps shifts labels,
 * including those that a group only links to.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import { shapeTransforms } from "../../model/geometry/shapeTransforms.ts";
import type { Box, Point } from "../../model/records/types.ts";
import { diagramNeighbours, isXyMatrix } from "../diagramNeighbours.ts";
import { getEntities } from "../diagramSelection.ts";
import { moveLine } from "../paths/linePoints.ts";
import { editorFrameSnapShapes } from "../snapping/editorFrameSnapShapes.ts";
import { gridSnapper } from "../snapping/gridSnapper.ts";
import { guideDetector } from "../snapping/guideDetector.ts";
import { type SnapResult, snapPointDetector } from "../snapping/snapPointDetector.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  GridSnapOptions,
  GroupMember,
  LabelEditorModel,
  LabelRefMap,
  MoveOptions,
  ShapeEntity,
  ZoomInfo,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { labelEditorOps } from "./labelEditorOps.ts";
import { linkedEntities } from "./linkedEntities.ts";

type Entities = readonly DiagramEntity[];

/** What a move may snap to. */
export interface MovingSnapInfo {
  readonly shapesToSnap: readonly ShapeEntity[];
  /** Below 2 nothing snaps to the grid. */
  readonly snapToGridSize: number;
  /** Around everything that moves, where it was before. */
  readonly groupBox: Box;
  readonly vGuidesToSnap: readonly { readonly x: number }[];
  readonly hGuidesToSnap: readonly { readonly y: number }[];
  /** Needed to see the frame of a moved label. */
  readonly editorGuideSnapInfo?: { readonly refMap: LabelRefMap } | undefined;
}

export interface MoveResult {
  readonly diagram: DiagramBlock;
  /** Absent when nothing snapped. */
  readonly snapPoints?: readonly Point[] | undefined;
}

/**
 * With this, entities move without the grid, whereas without any info moveEntities returns the
 * diagram with nothing moved.
 */
export const emptyMovingInfo: MovingSnapInfo = {
  shapesToSnap: [],
  snapToGridSize: 0,
  groupBox: { p1: { x: 0, y: 0 }, p2: { x: 0, y: 0 } },
  vGuidesToSnap: [],
  hGuidesToSnap: [],
};

const snapDistance = 5;

/** A single entity snaps to guides and to other shapes; what then is still free, to the grid. */
export function moveEntities(
  diagram: DiagramBlock,
  entities: Entities,
  delta: Point,
  info: MovingSnapInfo | undefined,
  zoom: ZoomInfo,
): MoveResult {
  const [first, ...rest] = entities;
  if (!info || !first) return { diagram };
  const single = rest.length === 0 ? first : undefined;
  // The reach is converted to units of the diagram: 2.5 at a zoomRatio of 2, 10 at a zoomRatio of
  // 0.5. It so stays the same on the screen.
  const snap = single && findSnap(single, delta, info, snapDistance / zoom.zoomRatio);
  if (snap) {
    // The snap is measured from where delta already puts the entity, so the two add up: a delta of
    // (10, 0) and a snap of (2, -1) move it by (12, -1).
    const snapped = geometry.addPoint(delta, snap.delta);
    const moved = moveEntitiesIgnoreSnap(diagram, entities, snapped);
    return { diagram: moved, snapPoints: snap.points };
  }
  if (info.snapToGridSize < 2) {
    return { diagram: moveEntitiesIgnoreSnap(diagram, entities, delta) };
  }
  const { snapToGridSize: gridSize, groupBox } = info;
  const grid: GridSnapOptions = { gridSize, delta, diagram, groupBox };
  // Several entities share one way to the grid, so the distances between them don't change. A lone
  // label takes this path too.
  if (!single || entityClassifier.isDiagramEditor(single)) {
    const way = gridSnapper.snapEntities(entities, grid);
    return { diagram: moveEntitiesIgnoreSnap(diagram, entities, way) };
  }
  // If the snapper hasn't handled the shape, the grid is passed on, and a composite shape gets it
  // in its own move. If it has, the grid is left out so that the shape isn't snapped a second
  // time.
  const { delta: snapped, handled } = gridSnapper.snapSingle(single, grid);
  return {
    diagram: moveEntitiesIgnoreSnap(diagram, entities, snapped, handled ? undefined : grid),
  };
}

export const moveEntitiesByIds = (
  diagram: DiagramBlock,
  ids: ReadonlySet<string>,
  delta: Point,
): MoveResult => ({
  diagram: moveEntitiesIgnoreSnap(diagram, getEntities(diagram, ids), delta),
});

/** With the labels that groups among them link to; connections follow their labels by themselves. */
export function moveEntitiesIgnoreSnap(
  diagram: DiagramBlock,
  entities: Entities,
  delta: Point,
  grid?: GridSnapOptions,
): DiagramBlock {
  const shapes = moveShapes(entities, delta, grid);
  // The set compares objects, not ids. A label that is selected and also linked by a selected
  // group moves by delta once, as long as both ways yield the same object from this diagram.
  const labels = new Set([
    ...entities.filter(entityClassifier.isDiagramEditor),
    ...linkedEntities.findAllOriginalEditors(entities, diagram.elements),
  ]);
  const moved = labelEditorOps.setEditorsInData(
    setShapesInData(diagram, shapes),
    labelEditorOps.moveEditors([...labels], delta),
  );
  // This needs shapes and labels in their new places, so it comes after both have been set.
  return shapes.some(isXyMatrix) ? diagramNeighbours.normalizeDiagram(moved) : moved;
}

const moveShapes = (
  entities: Entities,
  delta: Point,
  snapGridOptions: GridSnapOptions | undefined,
): readonly ShapeEntity[] =>
  entities.flatMap(
    (entity) => (moveEntity(entity, delta, { snapGridOptions }) as ShapeEntity | undefined) ?? [],
  );

/** Nothing for what doesn't move by itself, such as a connection. */
function moveEntity(
  entity: DiagramEntity,
  delta: Point,
  options: MoveOptions = {},
): DiagramEntity | undefined {
  if (entityClassifier.isGroupedEntity(entity)) {
    const move = (member: GroupMember) => moveEntity(member, delta, options) as GroupMember;
    // A member for which moveEntity returns nothing is kept as it is, or the group would lose it.
    // The cast hides that undefined can come back here.
    return { ...entity, entities: entity.entities.map((member) => move(member) ?? member) };
  }
  // The link comes back unchanged because the place is stored in the label, which
  // moveEntitiesIgnoreSnap moves separately.
  if (entityClassifier.isLinkedEntity(entity)) return entity;
  if (!entityClassifier.isGeneralShape(entity)) return undefined;
  // Only a composite shape receives the options. A line takes delta as given, so any snapping of a
  // line must already be contained in it.
  return entityClassifier.isCompositeShape(entity)
    ? compositeShapeRegistry.getShapeManagement(entity).move(entity, delta, options)
    : moveLine(entity, delta);
}

function setShapesInData(diagram: DiagramBlock, moved: readonly ShapeEntity[]): DiagramBlock {
  if (moved.length === 0 || !diagram.shapes) return diagram;
  // Shapes are replaced at their old index, which keeps the order of the list. A moved shape whose
  // id isn't in the list is ignored, not added.
  const byId = new Map(moved.map((shape) => [shape.id, shape]));
  const shapes = diagram.shapes.map((shape) => byId.get(shape.id) ?? shape);
  return { ...diagram, shapes };
}

interface Snap {
  readonly delta: Point;
  readonly points: readonly Point[];
}

type GuideSnap = ReturnType<typeof guideDetector.detectWithPoints>;

function findSnap(
  entity: DiagramEntity,
  delta: Point,
  info: MovingSnapInfo,
  distance: number,
): Snap | undefined {
  const { vGuidesToSnap, hGuidesToSnap, shapesToSnap, editorGuideSnapInfo } = info;
  const isLabel = entityClassifier.isDiagramEditor(entity);
  if (isLabel && !editorGuideSnapInfo) return undefined;
  // This is a trial copy at the target without snapping. It only serves to measure the correction
  // and never gets into the diagram.
  const moved = isLabel ? labelEditorOps.moveEditor(entity, delta) : moveEntity(entity, delta);
  if (!moved) return undefined;

  const points = isLabel
    ? getLabelPoints(moved as LabelEditorModel)
    : snapPointDetector.getSnapablePointsEntity(moved);
  const shapeSnap = snapPointDetector.detectPoints(points, shapesToSnap, [], distance);
  // Without guides the frame of a label isn't needed, so the search can end here.
  if (vGuidesToSnap.length + hGuidesToSnap.length === 0) return choose(undefined, shapeSnap);
  // For guides a label counts with the snap points of its frame, for shapes with those from
  // getLabelPoints.
  const outline =
    isLabel && editorGuideSnapInfo
      ? editorFrameSnapShapes
          .getTemporaryShapes(editorGuideSnapInfo, [moved as LabelEditorModel])
          .flatMap(({ snapPoints }) => snapPoints ?? [])
      : points;
  const guideSnap = guideDetector.detectWithPoints(vGuidesToSnap, hGuidesToSnap, outline);
  return choose(guideSnap, shapeSnap);
}

/** The anchor point; of a box with a fixed size, its corners too. */
function getLabelPoints({ shape: { data } }: LabelEditorModel): readonly Point[] {
  if (!data.size) return [data.p];
  const box = labelEditorOps.convertToRectangleLikeData(data);
  return [...shapeTransforms.rectTo4Points(box), data.p];
}

/** The shorter way; of two equal ones, that to a shape. */
function choose(guide: GuideSnap, shape: SnapResult | undefined): Snap | undefined {
  const toGuide = guide && readGuideSnap(guide);
  // A guide 3 away wins against a shape 4 away; with 4 against 4 the comparison fails and the
  // shape is taken.
  if (toGuide && (!shape || geometry.distanceFromVector(toGuide.delta) < shape.distance)) {
    return toGuide;
  }
  return shape && { delta: shape.delta, points: [shape.snapPoint] };
}

function readGuideSnap(guide: NonNullable<GuideSnap>): Snap {
  switch (guide.type) {
    case "both":
      return { delta: guide.delta, points: [guide.hSnapPoint, guide.vSnapPoint] };
    // A horizontal guide only fixes y, so the move keeps its own x; a vertical one does the
    // reverse.
    case "horizontal":
      return { delta: { x: 0, y: guide.yDelta }, points: [guide.snapPoint] };
    case "vertical":
      return { delta: { x: guide.xDelta, y: 0 }, points: [guide.snapPoint] };
  }
}
