import type { DiagramOperations } from "../editor-input/keys/diagramController.ts";
import type { ModelNeighbours } from "../model/records/modelNeighbours.ts";
import { diagramClipboard } from "./diagramClipboard.ts";
import { findSelectableId, getAllSelectableEntityIds, getEntities } from "./diagramSelection.ts";
import { entityClassifier } from "./entities/entityClassifier.ts";
import { moveEntitiesByIds, moveEntitiesIgnoreSnap } from "./entities/entityMoving.ts";
import { changePropertyEntities, getDataValue } from "./entities/entityProperties.ts";
import { removeEntitiesAndRelating } from "./entities/entityRemoval.ts";
import { entityUpdater } from "./entities/entityUpdater.ts";
import { shapeInteriors } from "./entities/shapeInteriors.ts";
import { linePointEditing } from "./paths/linePointEditing.ts";
import { clampPointIndex } from "./paths/linePoints.ts";
import type { ArrowEntity, DiagramBlock, DiagramEntity, PolygonEntity } from "./types.ts";

/** For the settings. Each change gives a new block or new entities and leaves the old ones. */
export const diagramOperations = {
  getEntities,
  removeEntitiesAndRelating,
  moveEntitiesIgnoreSnap,
  changePropertyEntities,
  getDataValue,
};

type Line = ArrowEntity | PolygonEntity;

/** For the keys that move and remove shapes: given to `setDiagramOperations` at start. */
export const diagramKeyOperations: DiagramOperations = {
  getAllSelectableEntityIds: (diagram) => getAllSelectableEntityIds(diagram as DiagramBlock),
  moveEntitiesByIds: (diagram, ids, delta) => ({
    diagram: shapeInteriors.takeTextsAlong(
      diagram as DiagramBlock,
      moveEntitiesByIds(diagram as DiagramBlock, ids, delta).diagram,
    ),
  }),
  removeEntitiesAndRelating: (diagram, ids) =>
    removeEntitiesAndRelating(diagram as DiagramBlock, ids),
  findSelectableId: (diagram, id) => findSelectableId(diagram as DiagramBlock, id),
  getEntityById: (diagram, id) => entityClassifier.getEntityById(diagram as DiagramBlock, id),
  changeEntityInData: (diagram, entity) =>
    entityUpdater.changeEntityInData(diagram as DiagramBlock, entity as DiagramEntity),
  // The selected point may have been removed, and the next one stands for it.
  moveMainControlPoint: (line, index, point, delta) =>
    linePointEditing.moveMainControlPoint(
      line as Line,
      clampPointIndex(line as Line, index),
      point,
      delta,
    ),
  removeControlPoint: (line, { index }) =>
    linePointEditing.removeControlPoint(line as Line, {
      index: clampPointIndex(line as Line, index),
    }),
};

/** For copying and pasting: given to `setModelNeighbours` at start. */
export const diagramModelNeighbours: Pick<
  ModelNeighbours,
  "mergeLines" | "extractSelectedEntities"
> = diagramClipboard;
