/*
 * Translates between a selection in the diagram and the numbers shown for it. getSelectionPlace
 * reads position and size by the kind of entity, and placeSelection turns the difference between
 * two such places into a move or a resize. Both use the same corner or line point as the
 * reference, so a typed value means what the field has shown. The diagram comes back as the result
 * and is not stored here.
 */
import { diagramOperations } from "../../diagram/diagramOperations.ts";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../../diagram/entities/entityClassifier.ts";
import { entityUpdater } from "../../diagram/entities/entityUpdater.ts";
import { labelEditorOps, withPlacement } from "../../diagram/entities/labelEditorOps.ts";
import type { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import { frameSelection, getGroupBoxRect } from "../../diagram/entities/selectionTransforms.ts";
import { linePointEditing } from "../../diagram/paths/linePointEditing.ts";
import { getLinePoints } from "../../diagram/paths/linePoints.ts";
import type { DiagramBlock, DiagramEntity, LabelRefMap } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";

/** Where the selection stands in its diagram, and how large it is where it has a size. */
export interface SelectionPlace extends Point {
  /**
   * Undefined for a selection that has only a position, such as a point of a line.
   */
  readonly w?: number | undefined;
  readonly h?: number | undefined;
  readonly canResize: boolean;
}

export function getSelectionPlace(
  diagram: DiagramBlock,
  carrier: SelectionCarrier,
  labels: LabelRefMap,
): SelectionPlace | undefined {
  const entities = carrier.getSelectedEntities();
  const entity = carrier.singleEntity();
  if (entities.length === 0) return undefined;
  // Several entities, or a grouped one, are described by their common frame. A frame from (10, 20)
  // to (110, 80) gives x 10, y 20, w 100, h 60, and its size can be read but not changed.
  if (!entity || entityClassifier.isGroupedEntity(entity)) {
    const { p1, p2 } = getGroupBoxRect(frameSelection(diagram, carrier, labels));
    return { ...p1, w: p2.x - p1.x, h: p2.y - p1.y, canResize: false };
  }
  if (entityClassifier.isCompositeShape(entity)) {
    const management = compositeShapeRegistry.getShapeManagement(entity);
    const details = management.getPositionDetails?.(entity);
    // A shape without position details has no place, so the result is undefined. Its size can be
    // edited only if its management offers handleResize.
    return details && { ...details, canResize: Boolean(management.handleResize) };
  }
  if (entityClassifier.isDiagramEditor(entity)) {
    const { data } = entity.shape;
    // Without a size there is no rectangle to take a corner from, so the stored point itself is
    // given.
    if (!data.size) return { ...data.p, canResize: false };
    const { p1 } = labelEditorOps.convertToRectangleLikeData(data);
    return { ...p1, w: data.size.width, h: data.size.height, canResize: true };
  }
  // Shows the selected point of a line, or its first one if no point is selected.
  const point = entityClassifier.isLineOrPolygon(entity)
    ? getLinePoints(entity)[getPointIndex(carrier) ?? 0]
    : undefined;
  return point && { ...point, canResize: false };
}

const getPointIndex = (carrier: SelectionCarrier): number | undefined => {
  const subSelection = carrier.getSubSelection();
  return subSelection?.type === "line-point" ? Number(subSelection.index) : undefined;
};

/** Takes the selection to another place, or gives it another size; nothing snaps. */
export function placeSelection(
  diagram: DiagramBlock,
  carrier: SelectionCarrier,
  from: SelectionPlace,
  to: SelectionPlace,
): DiagramBlock {
  // Moving x from 10 to 15 gives a delta of 5 and 0. Since one field changes at a time, no delta
  // means that width or height was edited; if both differed, only the move would be done.
  const delta = { x: to.x - from.x, y: to.y - from.y };
  const entity = carrier.singleEntity();
  if (!delta.x && !delta.y) {
    const resized = entity && resize(entity, to.w ?? 0, to.h ?? 0);
    // An entity that can't be resized leaves the very same diagram object.
    return resized ? entityUpdater.changeEntityInData(diagram, resized) : diagram;
  }
  // With a line point selected only that point moves; otherwise the whole selection does.
  const index = getPointIndex(carrier);
  if (entity && index !== undefined) {
    const moved = linePointEditing.moveMainControlPoint(entity, index, undefined, delta);
    return entityUpdater.changeEntityInData(diagram, moved);
  }
  return diagramOperations.moveEntitiesIgnoreSnap(diagram, carrier.getSelectedEntities(), delta);
}

function resize(entity: DiagramEntity, width: number, height: number): DiagramEntity | undefined {
  if (entityClassifier.isCompositeShape(entity)) {
    return compositeShapeRegistry.getShapeManagement(entity).handleResize?.(entity, width, height);
  }
  if (!entityClassifier.isDiagramEditor(entity)) return undefined;
  const { data } = entity.shape;
  // The corner stays, as the field beside it says where it is.
  const { p1 } = labelEditorOps.convertToRectangleLikeData(data);
  // The stored point is the center, so it has to shift with the size. With the corner at (10, 20),
  // a size of 100 by 60 puts it at (60, 50); a width of 140 moves it to (80, 50).
  const p = geometry.addPoint(p1, { x: width / 2, y: height / 2 });
  return withPlacement(entity, { ...data, p, size: { width, height } });
}
