/*
 * Sets one property on many entities at once, and reads single values from their data.
 * changePropertyEntities adds what lies inside groups to the entities given, then changeProperty
 * treats each by its kind: it goes into the shape of a label, down through the members of a group,
 * or straight to a shape. The group argument names the object within the entity that holds the
 * key; without it the key is set on the entity itself.
 */
import { getEntities, getGroupedIds } from "../diagramSelection.ts";
import { anchorGeometry } from "../snapping/anchorGeometry.ts";
import { anchorLayout } from "../snapping/anchorLayout.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  GroupMember,
  LabelAnchor,
  LabelEditorModel,
  LabelPlacement,
  LabelRefMap,
  PropertyGroup,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { withPlacement } from "./labelEditorOps.ts";

type Group = PropertyGroup | null | undefined;
type Fields = { readonly [key: string]: unknown };

/**
 * Gives several entities the same property; what changes of groups includes their labels. The
 * caller puts the changed entities back.
 */
export function changePropertyEntities(
  diagram: DiagramBlock,
  entities: readonly DiagramEntity[],
  group: Group,
  key: string,
  value: unknown,
  refMap: LabelRefMap,
): readonly DiagramEntity[] {
  const change = (entity: DiagramEntity) => changeProperty(entity, group, key, value, refMap);
  const groupedIds = getGroupedIds(entities.filter(entityClassifier.isGroupedEntity), diagram);
  const grouped = getEntities(diagram, new Set(groupedIds));
  // The set keeps a label that is selected along with its group from being listed twice. The
  // result can be longer than the entities given, so the caller can't match the two by index.
  return [...new Set([...entities, ...grouped])].map(change);
}

function changeProperty(
  entity: DiagramEntity,
  group: Group,
  key: string,
  value: unknown,
  refMap: LabelRefMap,
): DiagramEntity {
  if (entityClassifier.isDiagramEditor(entity)) {
    return changeLabel(entity, group, key, value, refMap);
  }
  if (entityClassifier.isGroupedEntity(entity)) {
    const entities = entity.entities.map(
      (member) => changeProperty(member, group, key, value, refMap) as GroupMember,
    );
    return { ...entity, entities };
  }
  // The link itself takes no properties; its label is changed as an entity of its own.
  return entityClassifier.isLinkedEntity(entity)
    ? entity
    : changePropertyForShape(entity, group, key, value);
}

/** A label stays where it is when its anchor or one of its angles changes. */
function changeLabel(
  label: LabelEditorModel,
  group: Group,
  key: string,
  value: unknown,
  refMap: LabelRefMap,
): LabelEditorModel {
  const shape = changePropertyForShape(label.shape, group, key, value);
  const element = refMap[label.id]?.editor?.parentElement;
  const changed = { ...label, shape };
  // Without an element there is nothing to measure, so the property changes while the stored
  // position stays.
  if (!element) return changed;
  const { anchor, data } = label.shape;
  if (!group && key === "anchor") {
    const p = anchorLayout.repositionForAnchorChange(label, value as LabelAnchor, element);
    return withPlacement(changed, { ...data, p });
  }
  // The shift comes from comparing the old data with the new, so the label from before the change
  // must go in as well.
  return group === "data" && (key === "rotation" || key === "skewX")
    ? withPlacement(
        changed,
        anchorGeometry.shiftToKeepCenter(data, shape.data as LabelPlacement, anchor, element),
      )
    : changed;
}

function changePropertyForShape<Entity extends object>(
  entity: Entity,
  group: Group,
  key: string,
  value: unknown,
): Entity {
  if (!group) return { ...entity, [key]: value };
  const fields = (entity as Fields)[group] as Fields | undefined;
  // With group "data", key "rotation" and value 30 only data.rotation changes. If the entity lacks
  // that object, it is created with this one key.
  return { ...entity, [group]: { ...fields, [key]: value } };
}

export function getDataValue(entity: DiagramEntity, key: string, fallback?: unknown): unknown {
  const { data } = (entityClassifier.isDiagramEditor(entity) ? entity.shape : entity) as {
    readonly data?: Fields;
  };
  // A stored 0 or false is returned as it is, while null gives the fallback just like undefined.
  return data?.[key] ?? fallback;
}
