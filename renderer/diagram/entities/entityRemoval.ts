/*
 * Takes entities out of a diagram one after another, each step working on the diagram that the
 * step before returned. removeEntity picks the way by the kind of entity, and what depends on the
 * removed one goes too: the connections of a label, the marks where a shape crosses others, and
 * the labels that an isXyMatrix shape owns.
 */
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { spreadConnections } from "../arrows/connectionSpread.ts";
import { diagramNeighbours, isXyMatrix } from "../diagramNeighbours.ts";
import { getEntities } from "../diagramSelection.ts";
import { intersectionGroups } from "../paths/intersectionGroups.ts";
import type { ConnectionEntity, DiagramBlock, DiagramEntity, ShapeEntity } from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { shapeInteriors } from "./shapeInteriors.ts";

type Ids = ReadonlySet<string>;

export const removeEntities = (diagram: DiagramBlock, ids: Ids): DiagramBlock =>
  getEntities(diagram, ids).reduce(removeEntity, diagram);

/** Also the labels that belong to removed groups and shapes. */
export function removeEntitiesAndRelating(diagram: DiagramBlock, ids: Ids): DiagramBlock {
  // Looked up before the first removal, while the shapes that the texts belong to are still in the
  // diagram.
  const texts = shapeInteriors.findTexts(diagram, ids).map(({ id }) => id);
  return getEntities(diagram, new Set([...ids, ...texts]), true).reduce(removeEntity, diagram);
}

function removeEntity(diagram: DiagramBlock, entity: DiagramEntity): DiagramBlock {
  if (entityClassifier.isConnection(entity)) return removeConnection(diagram, entity);
  if (entityClassifier.isDiagramEditor(entity)) return removeLabels(diagram, [entity.id]);
  if (entity === diagram.intersections) {
    // The record keeps its id and settings; only its items go.
    return { ...diagram, intersections: { ...diagram.intersections, items: [] } };
  }
  return entityClassifier.isGeneralShape(entity) || entityClassifier.isGroupedEntity(entity)
    ? removeShape(diagram, entity)
    : diagram;
}

function removeConnection(diagram: DiagramBlock, removed: ConnectionEntity): DiagramBlock {
  const connections = immutableUpdate.removeEntity(diagram.connections ?? [], removed.id);
  // The connection may already have gone with one of its labels earlier in the same run. Then the
  // diagram is returned as it is and the others aren't spread again.
  if (connections.length === diagram.connections?.length) return diagram;
  return { ...diagram, connections: spreadConnections(connections, removed) };
}

/** With the connections to them. */
function removeLabels(diagram: DiagramBlock, ids: readonly string[]): DiagramBlock {
  const elements = Object.entries(diagram.elements).filter(([key]) => !ids.includes(key));
  // One removed end is enough: when de2 goes, a connection from de1 to de2 and one from de3 to de2
  // both go.
  const connections = diagram.connections?.filter(
    ({ fromEditorId, toEditorId }) => !ids.includes(fromEditorId) && !ids.includes(toEditorId),
  );
  return { ...diagram, elements: Object.fromEntries(elements), connections };
}

function removeShape(diagram: DiagramBlock, removed: ShapeEntity): DiagramBlock {
  const { shapes = [], intersections } = diagram;
  const result: DiagramBlock = {
    ...diagram,
    shapes: immutableUpdate.removeEntity(shapes, removed.id),
    intersections: intersections && intersectionGroups.removeEntity(intersections, removed),
  };
  // The owned ids are read from the removed shape itself, so this works although the shape has
  // already left the list.
  return isXyMatrix(removed)
    ? removeLabels(result, diagramNeighbours.getOwnedEditorIds(removed))
    : result;
}
