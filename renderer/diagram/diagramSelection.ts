import { idGenerator } from "../model/records/idGenerator.ts";
import { diagramEditorKeys } from "./diagramEditorKeys.ts";
import { entityClassifier } from "./entities/entityClassifier.ts";
import { entityIdRegenerator } from "./entities/entityIdRegenerator.ts";
import { linkedEntities } from "./entities/linkedEntities.ts";
import type { DiagramBlock, DiagramEntity } from "./types.ts";

type Ids = ReadonlySet<string>;

/** In the order of the diagram. */
export function getEntities(
  diagram: DiagramBlock,
  ids: Ids,
  withRelated = false,
): readonly DiagramEntity[] {
  const all = entityClassifier.extractAllEntities(diagram);
  const selected = all.filter(({ id }) => ids.has(id));
  if (!withRelated) return selected;
  const related = selected.filter(entityClassifier.isGroupedEntity).flatMap((group) => {
    const relatedIds = getGroupedIds([group], diagram);
    return all.filter(({ id }) => relatedIds.includes(id));
  });
  return [...new Set([...selected, ...related])];
}

/** The labels that groups link to, with everything that connections tie to them. */
export function getGroupedIds(
  groups: readonly DiagramEntity[],
  diagram: DiagramBlock,
): readonly string[] {
  const labelIds = linkedEntities.findAllOriginalEditorIds(groups);
  // A connection that leads out of the group must not take along what is outside.
  const connections = diagram.connections?.filter(({ isInGroup }) => isInGroup);
  return entityIdRegenerator.findConnectedEditorAndConnections(labelIds, {
    ...diagram,
    connections,
  });
}

/**
 * What stands for an entity when it is selected: the group or the commutative diagram that it
 * belongs to, or else itself.
 */
export function findSelectableId(diagram: DiagramBlock, id: string): string {
  const { shapes } = diagram;
  const entity = entityClassifier.getEntityById(diagram, id);
  if (!entity) return id;
  if (entityClassifier.isConnection(entity)) {
    return linkedEntities.findGroupedEnityFromConnection(entity, shapes)?.id ?? id;
  }
  if (!entityClassifier.isDiagramEditor(entity)) return id;
  const owner = idGenerator.getDiagramControlledEditorOwnerId(id) ?? entity.xyMatrixOwnerId;
  if (owner && shapes?.some((shape) => shape.id === owner)) return owner;
  return linkedEntities.findGroupedEnityFromEditor(id, shapes)?.id ?? id;
}

/** What "select all" takes. */
export const getAllSelectableEntityIds = (diagram: DiagramBlock): readonly string[] =>
  [
    ...(diagram.connections ?? []).map(({ id }) => id),
    ...diagramEditorKeys
      .getDiagramEditorKeys(diagram.elements)
      .filter((key) => idGenerator.isDiagramEditorId(key)),
    ...(diagram.shapes ?? []).map(({ id }) => id),
  ].filter((id) => findSelectableId(diagram, id) === id);
