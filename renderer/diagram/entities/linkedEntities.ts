/*
 * Finds the labels that groups refer to, and the group that a label or a connection belongs to. A
 * link holds just the id of a label, which is looked up in the elements map of the diagram. The
 * searches by id and by group all go through the flat list of links that findAllLinkedEntities
 * collects.
 */
import type {
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  GroupEntity,
  LabelEditorModel,
  LinkEntity,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";

type Entities = readonly DiagramEntity[];
type Elements = DiagramBlock["elements"] | null | undefined;

/** The links by which groups hold labels. Members are searched depth-first, in their order. */
export const linkedEntities = {
  findAllLinkedEntities: (entities: Entities): readonly LinkEntity[] =>
    entities.flatMap((entity) => {
      if (entityClassifier.isLinkedEntity(entity)) return [entity];
      // Groups within groups are entered too; what is neither a link nor a group adds nothing.
      return entityClassifier.isGroupedEntity(entity)
        ? linkedEntities.findAllLinkedEntities(entity.entities)
        : [];
    }),

  findAllOriginalEditorIds: (entities: Entities): readonly string[] =>
    linkedEntities.findAllLinkedEntities(entities).map(({ linkedId }) => linkedId),

  // Links whose label isn't in the map are dropped, so the result can be shorter than the list of
  // ids.
  findAllOriginalEditors: (entities: Entities, elements: Elements): readonly LabelEditorModel[] =>
    linkedEntities
      .findAllLinkedEntities(entities)
      .flatMap((link) => linkedEntities.findOriginalEntityFromLink(link, elements) ?? []),

  findOriginalEntityFromLink: (
    { linkedId }: LinkEntity,
    elements: Elements,
  ): LabelEditorModel | undefined => elements?.[linkedId] as LabelEditorModel | undefined,

  findLinkWithLinkToEditor: (editorId: string, entities: Entities): LinkEntity | undefined =>
    linkedEntities.findAllLinkedEntities(entities).find(({ linkedId }) => linkedId === editorId),

  isEditorIdInGroup: (editorId: string, group: GroupEntity): boolean =>
    !!linkedEntities.findLinkWithLinkToEditor(editorId, group.entities),

  // Just the groups at the top of the diagram are tried, but links deeper inside count, so a label
  // in a nested group yields the outermost one.
  findGroupedEnityFromEditor: (
    editorId: string,
    shapes: DiagramBlock["shapes"],
  ): GroupEntity | undefined =>
    shapes
      ?.filter(entityClassifier.isGroupedEntity)
      .find((group) => linkedEntities.isEditorIdInGroup(editorId, group)),

  // Both ends must be in the same top group; a connection between two groups yields undefined.
  findGroupedEnityFromConnection: (
    { fromEditorId, toEditorId }: ConnectionEntity,
    shapes: DiagramBlock["shapes"],
  ): GroupEntity | undefined =>
    shapes
      ?.filter(entityClassifier.isGroupedEntity)
      .find((group) =>
        [fromEditorId, toEditorId].every((id) => linkedEntities.isEditorIdInGroup(id, group)),
      ),
};
