import { idGenerator } from "../model/idGenerator.ts";
import { diagramEditorKeys } from "./diagramEditorKeys.ts";
import { isOwnedEditorId } from "./diagramNeighbours.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { entityIdRegenerator } from "./entityIdRegenerator.ts";
import { linkedEntities } from "./linkedEntities.ts";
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
  return entityIdRegenerator.findConnectedEditorAndConnections(labelIds, diagram);
}

/** What "select all" takes: members of groups and owned labels are selected with their owner. */
export const getAllSelectableEntityIds = (diagram: DiagramBlock): readonly string[] => [
  ...(diagram.connections ?? []).filter(({ isInGroup }) => !isInGroup).map(({ id }) => id),
  ...diagramEditorKeys
    .getDiagramEditorKeys(diagram.elements)
    .filter(
      (key) =>
        idGenerator.isDiagramEditorId(key) &&
        !diagram.elements[key]?.isInGroup &&
        !isOwnedEditorId(diagram, key),
    ),
  ...(diagram.shapes ?? []).map(({ id }) => id),
];
