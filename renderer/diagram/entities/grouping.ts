/*
 * Turns selected entities into a group and a group back into separate entities. Shapes move
 * between the diagram's list and the group, while labels and connections remain in the diagram and
 * the group holds links to the labels. Ids are renewed in both directions, so callers have to go
 * on with the returned ones. Either way the old shapes are removed first, then labels and
 * connections get their new ids, and the result is inserted at the old position last.
 */
import { idGenerator } from "../../model/records/idGenerator.ts";
import type {
  DiagramBlock,
  GroupEntity,
  LabelEditorModel,
  LinkEntity,
  ShapeEntity,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { entityIdRegenerator } from "./entityIdRegenerator.ts";
import { removeEntities } from "./entityRemoval.ts";
import { linkedEntities } from "./linkedEntities.ts";
import { shapeInteriors } from "./shapeInteriors.ts";

/** Makes one entity of several. Labels stay in the diagram, with everything connected to them. */
export function group(
  diagram: DiagramBlock,
  selectedIds: readonly string[],
): { readonly dg: DiagramBlock; readonly groupId: string } {
  const { connectionIds, editorIds, ...selected } =
    entityIdRegenerator.partitionConnectedEntityByConnections(selectedIds, diagram);
  // Connections may lead to the texts of further shapes.
  const shapeIds = [...selected.shapeIds, ...shapeInteriors.findShapeIds(diagram, editorIds)];
  const shapes = (diagram.shapes ?? []).filter(({ id }) => shapeIds.includes(id));
  // The group takes the place of its first member in the list: with b and d chosen from a, b, c,
  // d, the result is a, group, c. If no shape is chosen the index is -1, which insertShapes raises
  // to 0.
  const position = diagram.shapes?.findIndex(({ id }) => shapeIds.includes(id)) ?? 0;
  const rest = removeEntities(diagram, new Set(shapeIds));
  const { ids, ...tied } = renewTied(rest, editorIds, connectionIds, true);
  // The ids include those of connections, which get no link.
  const links = ids
    .filter(idGenerator.isDiagramEditorId)
    .map((linkedId) => ({ id: idGenerator.nextDiagramLinkedEntityId(), linkedId }));
  const entity: GroupEntity = {
    id: idGenerator.nextDiagramGroupEntityId(),
    entities: [...entityIdRegenerator.regenerateShapeIds(shapes), ...links],
  };
  return { dg: insertShapes({ ...rest, ...tied }, [entity], position), groupId: entity.id };
}

/** The ids of what the group held. */
export function ungroup(
  diagram: DiagramBlock,
  entity: GroupEntity,
): { readonly dg: DiagramBlock; readonly ids: readonly string[] } {
  const position = diagram.shapes?.findIndex(({ id }) => id === entity.id) ?? 0;
  const members = entity.entities.filter(
    (member): member is ShapeEntity => !entityClassifier.isLinkedEntity(member),
  );
  const shapes = entityIdRegenerator.regenerateShapeIds(members);
  const rest = removeEntities(diagram, new Set([entity.id]));
  // The links come from the group passed in, since it has already left the diagram.
  const { dg, ids } = freeLabels(rest, entity.entities.filter(entityClassifier.isLinkedEntity));
  return {
    dg: insertShapes(dg, shapes, position),
    ids: [...shapes.map(({ id }) => id), ...ids],
  };
}

/** The labels of groups that are no longer there, with the connections among them. */
export function freeLabels(
  diagram: DiagramBlock,
  links: readonly LinkEntity[],
): { readonly dg: DiagramBlock; readonly ids: readonly string[] } {
  // A link whose label can't be found adds nothing.
  const labelIds = links.flatMap(
    (link) => linkedEntities.findOriginalEntityFromLink(link, diagram.elements)?.id ?? [],
  );
  // Connections of these labels, and labels tied to them, are renewed together, then told apart by
  // the kind of their id.
  const tiedIds = entityIdRegenerator.findConnectedEditorAndConnections(labelIds, diagram);
  const { ids, ...tied } = renewTied(
    diagram,
    tiedIds.filter(idGenerator.isDiagramEditorId),
    tiedIds.filter(idGenerator.isDiagramConnectionId),
    false,
  );
  return { dg: { ...diagram, ...tied }, ids };
}

/** Labels and connections with new ids, inside a group or out of it. */
function renewTied(
  diagram: DiagramBlock,
  labelIds: readonly string[],
  connectionIds: readonly string[],
  isInGroup: boolean,
) {
  // The labels come first, because renewing the connections takes the new label ids as input.
  const [elements, newIds] = entityIdRegenerator.regenerateEditorIds(
    diagram.elements,
    labelIds.map((id) => diagram.elements[id] as LabelEditorModel),
    isInGroup,
  );
  const [connections, newConnectionIds] = entityIdRegenerator.regenerateConnectionIds(
    diagram.connections,
    connectionIds,
    labelIds,
    newIds,
    isInGroup,
  );
  return { elements, connections, ids: [...newIds.values(), ...newConnectionIds] };
}

const insertShapes = (
  diagram: DiagramBlock,
  shapes: readonly ShapeEntity[],
  position: number,
): DiagramBlock => ({
  ...diagram,
  shapes: (diagram.shapes ?? []).toSpliced(Math.max(0, position), 0, ...shapes),
});
