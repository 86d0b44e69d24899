/*
 * Answers what the settings need to know about a selection: which entities it really covers, which
 * one supplies the shown values, and whether a style applies to all of them. It also writes new
 * values into the diagram. Groups are opened recursively, and linked entities are followed to what
 * they link to. No state is kept; the diagram is passed in, and changes come back as a diagram.
 */
import { diagramOperations } from "../diagram/diagramOperations.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entityIdRegenerator } from "../diagram/entities/entityIdRegenerator.ts";
import { entityPartition } from "../diagram/entities/entityPartition.ts";
import { entityUpdater } from "../diagram/entities/entityUpdater.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  DiagramEntityKind,
  LabelRefMap,
  PropertyGroup,
} from "../diagram/types.ts";

type Entities = readonly DiagramEntity[];
type StyleKey = "thickness" | "strokeColor" | "fillColor" | "strokeType" | "boxShadow";

const stroked: readonly DiagramEntityKind[] = [
  "shape-object",
  "shape-arrow",
  "connection",
  "intersection",
];

/** Labels have these styles with their frame; library shapes are asked. */
const kindsByStyle: Readonly<Record<StyleKey, readonly DiagramEntityKind[]>> = {
  thickness: stroked,
  strokeColor: stroked,
  fillColor: ["shape-object", "shape-arrow", "intersection"],
  // The dashes of arrows are part of their shaft.
  strokeType: ["shape-object"],
  boxShadow: ["shape-object"],
};

/** What the settings of a selection go by. */
export const selectedEntities = {
  /** What groups hold in their place, with everything that is tied to their labels. */
  listMembers: (diagram: DiagramBlock, entities: Entities): Entities =>
    entities.flatMap((entity) => {
      // Groups may hold groups, so this goes down until only ungrouped entities are left; the
      // group itself is not in the result.
      if (entityClassifier.isGroupedEntity(entity)) {
        return selectedEntities.listMembers(diagram, entity.entities);
      }
      if (!entityClassifier.isLinkedEntity(entity)) return [entity];
      // A linked entity stands for more than itself, so the ids of all that is connected with its
      // target are collected first and then looked up in the diagram.
      const ids = entityIdRegenerator.findConnectedEditorAndConnections([entity.linkedId], diagram);
      return entityPartition.getEntitiesByIds(ids, diagram);
    }),

  /** The one whose values are shown. */
  findShown(diagram: DiagramBlock, entities: Entities): DiagramEntity | undefined {
    const [first] = entities;
    // An ungrouped entity wins over a group, even when the group was selected first. Only without
    // one is the first group searched, and an empty group gives undefined.
    const single = entities.find((entity) => !entityClassifier.isGroupedEntity(entity));
    if (single && entityClassifier.isLinkedEntity(single)) {
      return entityClassifier.getEntityById(diagram, single.linkedId);
    }
    return single || !first || !entityClassifier.isGroupedEntity(first)
      ? single
      : selectedEntities.findShown(diagram, first.entities);
  },

  /** Labels without a frame have nothing to paint, but take part when other things are selected. */
  haveStyle(key: StyleKey, members: Entities): boolean {
    // The frame matters only when labels are all there is: one frameless label among them then
    // rules the style out. In a mixed selection labels pass, and the other members decide. With no
    // members at all the result is true.
    const labels = members.filter(entityClassifier.isDiagramEditor);
    if (labels.length === members.length && labels.some(({ shape }) => !shape.frameType)) {
      return false;
    }
    return members.every((entity) => {
      if (entityClassifier.isDiagramEditor(entity)) return true;
      return entityClassifier.isCompositeShape(entity)
        ? compositeShapeRegistry.getShapeManagement(entity).isSupportStyle(key, entity)
        : kindsByStyle[key].includes(entityClassifier.getEntityType(entity));
    });
  },

  changeProperties(
    diagram: DiagramBlock,
    ids: ReadonlySet<string>,
    group: PropertyGroup | undefined,
    values: { readonly [key: string]: unknown },
    labels: LabelRefMap,
  ): DiagramBlock {
    // Values are applied one after another, each to the diagram that the previous one left. With
    // no values the diagram comes back as it was.
    return Object.entries(values).reduce((changed, [key, value]) => {
      // The entities are fetched again for each value. Reusing those from before the first change
      // would lose it when the second is written.
      const entities = diagramOperations.getEntities(changed, ids);
      return entityUpdater.changeEntitiesInData(
        changed,
        diagramOperations.changePropertyEntities(changed, entities, group, key, value, labels),
      );
    }, diagram);
  },
};
