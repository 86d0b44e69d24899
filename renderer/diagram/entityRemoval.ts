/*
 * Takes entities out of a diagram, along with the connections, crossing marks and labels that
 * depend on them, and returns the changed diagram. Both exported functions look the entities up
 * once, in the starting diagram, and fold them through removeEntity, so each step works on the
 * result of the one before. By its turn an entity may already be gone or replaced by a changed
 * copy, which is why the steps compare ids and not objects.
 */
import { immutableUpdate } from "../model/immutableUpdate.ts";
import { connectionMatcher } from "./connectionMatcher.ts";
import { diagramNeighbours, isXyMatrix } from "./diagramNeighbours.ts";
import { getEntities } from "./diagramSelection.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { entitySettings } from "./entitySettings.ts";
import { intersectionGroups } from "./intersectionGroups.ts";
import type {
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  LabelEditorModel,
  ShapeEntity,
} from "./types.ts";

type Ids = ReadonlySet<string>;

export const removeEntities = (diagram: DiagramBlock, ids: Ids): DiagramBlock =>
  getEntities(diagram, ids).reduce(removeEntity, diagram);

/** Also the labels that belong to removed groups. */
export const removeEntitiesAndRelating = (diagram: DiagramBlock, ids: Ids): DiagramBlock =>
  getEntities(diagram, ids, true).reduce(removeEntity, diagram);

function removeEntity(diagram: DiagramBlock, entity: DiagramEntity): DiagramBlock {
  if (entityClassifier.isConnection(entity)) return removeConnection(diagram, entity);
  if (entityClassifier.isDiagramEditor(entity)) return removeLabel(diagram, entity);
  return entityClassifier.isGeneralShape(entity) || entityClassifier.isGroupedEntity(entity)
    ? removeShape(diagram, entity)
    : diagram;
}

function removeConnection(diagram: DiagramBlock, removed: ConnectionEntity): DiagramBlock {
  const connections = immutableUpdate.removeEntity(diagram.connections ?? [], removed.id);
  // Nothing went, for instance because the connection left with its label a step earlier. The same
  // diagram comes back and no twin is moved.
  if (connections.length === diagram.connections?.length) return diagram;
  // A second connection between the same labels stood aside; now it has the way for itself.
  const twin = connections.find((other) =>
    connectionMatcher.isConnectTheSame2Editor(other, removed),
  );
  return {
    ...diagram,
    connections: twin
      ? immutableUpdate.replaceArrayByEntity(
          connections,
          entitySettings.setSetting(twin, "perpendicularDistance", 0),
        )
      : connections,
  };
}

function removeLabel(diagram: DiagramBlock, { id }: LabelEditorModel): DiagramBlock {
  const { [id]: _removed, ...elements } = diagram.elements;
  // A connection needs both its labels, so one that starts or ends at this label goes with it.
  const connections = diagram.connections?.filter(
    ({ fromEditorId, toEditorId }) => fromEditorId !== id && toEditorId !== id,
  );
  return { ...diagram, elements, connections };
}

function removeShape(diagram: DiagramBlock, removed: ShapeEntity): DiagramBlock {
  const { shapes = [], intersections } = diagram;
  const result: DiagramBlock = {
    ...diagram,
    shapes: immutableUpdate.removeEntity(shapes, removed.id),
    intersections: intersections && intersectionGroups.removeEntity(intersections, removed),
  };
  // The labels of an XY matrix are kept in the diagram's elements, not in the shape, so they would
  // stay behind when only the shape goes.
  if (!isXyMatrix(removed)) return result;
  const owned = diagramNeighbours.getOwnedEditorIds(removed);
  const kept = Object.entries(diagram.elements).filter(([id]) => !owned.includes(id));
  return { ...result, elements: Object.fromEntries(kept) };
}
