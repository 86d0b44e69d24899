import type { DiagramOperations } from "../editor-input/diagramController.ts";
import type { ModelNeighbours } from "../model/modelNeighbours.ts";
import { diagramClipboard } from "./diagramClipboard.ts";
import { getAllSelectableEntityIds, getEntities } from "./diagramSelection.ts";
import { alignEntities } from "./entityArranging.ts";
import { entityClassifier } from "./entityClassifier.ts";
import {
  emptyMovingInfo,
  moveEntities,
  moveEntitiesByIds,
  moveEntitiesIgnoreSnap,
} from "./entityMoving.ts";
import {
  changePropertyEntities,
  changePropertyForShape,
  getDataValue,
} from "./entityProperties.ts";
import { removeEntities, removeEntitiesAndRelating } from "./entityRemoval.ts";
import { entityUpdater } from "./entityUpdater.ts";
import { linePointEditing } from "./linePointEditing.ts";
import type { DiagramBlock, DiagramEntity } from "./types.ts";

/** Everything that changes a diagram. Each operation gives a new block and leaves the old one. */
export const diagramOperations = {
  ...diagramClipboard,
  getEntities,
  getAllSelectableEntityIds,
  removeEntities,
  removeEntitiesAndRelating,
  emptyMovingInfo,
  moveEntities,
  moveEntitiesByIds,
  moveEntitiesIgnoreSnap,
  moveMainControlPoint: linePointEditing.moveMainControlPoint,
  alignEntities,
  changePropertyEntities,
  changePropertyForShape,
  getDataValue,
};

/** For the keys that move and remove shapes: given to `setDiagramOperations` at start. */
export const diagramKeyOperations: DiagramOperations = {
  getAllSelectableEntityIds: (diagram) => getAllSelectableEntityIds(diagram as DiagramBlock),
  moveEntitiesByIds: (diagram, ids, delta) =>
    moveEntitiesByIds(diagram as DiagramBlock, ids, delta),
  removeEntitiesAndRelating: (diagram, ids) =>
    removeEntitiesAndRelating(diagram as DiagramBlock, ids),
  getEntityById: (diagram, id) => entityClassifier.getEntityById(diagram as DiagramBlock, id),
  changeEntityInData: (diagram, entity) =>
    entityUpdater.changeEntityInData(diagram as DiagramBlock, entity as DiagramEntity),
  moveMainControlPoint: (entity, index, point, delta) =>
    linePointEditing.moveMainControlPoint(entity as DiagramEntity, index, point, delta),
  removeControlPoint: (entity, point) =>
    linePointEditing.removeControlPoint(entity as DiagramEntity, point),
};

/** For copying and pasting: given to `setModelNeighbours` at start. */
export const diagramModelNeighbours: Pick<
  ModelNeighbours,
  "mergeLines" | "extractSelectedEntities"
> = diagramClipboard;
