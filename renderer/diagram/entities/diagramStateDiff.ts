/*
 * Describes what changed between two states of a diagram as a tree of updates that can be applied
 * to a third. Lists of entities are compared pairwise by position and id, records key by key, and
 * what has no finer structure is carried as a raw value. Groups lead back into the list
 * comparison, so the tree gets as deep as the groups are nested. Entities that don't pair up throw
 * an error, which the caller has to catch.
 */
import { diagramEditorKeys } from "../diagramEditorKeys.ts";
import type { DiagramBlock, DiagramEntity, GroupEntity, LabelEditorModel } from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";

/** How one record became another. Only entities that both have can differ. */
export type StateDiff = MapDiff | EntityListDiff | RawData;

/**
 * A key that isn't listed is unchanged, so whoever applies the diff must leave it as it is.
 */
export interface MapDiff {
  readonly type: "map-diff";
  readonly updates: readonly { readonly key: string; readonly value: StateDiff }[];
}

export interface EntityListDiff {
  readonly type: "entity-list-diff";
  readonly updates: readonly { readonly id: string; readonly value: StateDiff }[];
}

interface RawData {
  readonly type: "raw-data";
  readonly value: unknown;
}

type Fields = { readonly [key: string]: unknown };
type Identified = { readonly id: string };

// What a drag never changes, and what is compared key by key
const leftOut = ["id", "realId", "type", "style", "settings"];
const noFields: Fields = {};

export const diagramStateDiff = {
  /** What a drag did to places and looks; fails when one diagram has entities that the other lacks. */
  diffModelWithState(base: DiagramBlock, state: DiagramBlock): MapDiff {
    // The names here are the diagram's own fields, as they become the keys under which the diff is
    // applied.
    const parts = {
      shapes: diffEntities(base.shapes, state.shapes, diffEntity),
      elements: diffLabels(base.elements, state.elements),
      verticalGuides: diffEntities(base.verticalGuides, state.verticalGuides, diffFields),
      horizontalGuides: diffEntities(base.horizontalGuides, state.horizontalGuides, diffFields),
    };
    return {
      type: "map-diff",
      updates: Object.entries(parts)
        .filter(([, value]) => value.updates.length > 0)
        .map(([key, value]) => ({ key, value })),
    };
  },
};

const fail = (): never => {
  throw new Error("Unsupported diff from state");
};

function diffEntities<Entity extends Identified>(
  base: readonly Entity[] = [],
  state: readonly Entity[] = [],
  diff: (base: Entity, state: Entity) => StateDiff,
): EntityListDiff {
  // Entities are paired by index below, so lists of different lengths can't be compared. A changed
  // order fails as well, at the comparison of ids.
  if (base.length !== state.length) fail();
  const updates = base.flatMap((entity, index) => {
    const changed = state[index] as Entity;
    // An entity that is the same object in both needs no closer look.
    if (entity === changed) return [];
    if (!entity || !changed || entity.id !== changed.id) return fail();
    return [{ id: entity.id, value: diff(entity, changed) }];
  });
  return { type: "entity-list-diff", updates };
}

/** Of labels, only how they are placed and framed: their text may change meanwhile. */
function diffLabels(base: DiagramBlock["elements"], state: DiagramBlock["elements"]): MapDiff {
  const updates = diagramEditorKeys.getDiagramEditorKeys(base).flatMap((key) => {
    const [label, changed] = [base[key], state?.[key]] as [LabelEditorModel, LabelEditorModel];
    if (label === changed) return [];
    // Also fails when the state has no label under this key.
    if (label.id !== changed?.id) return fail();
    const value = diffFields(label.shape ?? noFields, changed.shape ?? noFields);
    if (value.updates.length === 0) return [];
    // Wrapped under "shape", so that applying it leaves the label's other fields alone.
    return [{ key, value: { type: "map-diff" as const, updates: [{ key: "shape", value }] } }];
  });
  return { type: "map-diff", updates };
}

function diffEntity(base: DiagramEntity, state: DiagramEntity): StateDiff {
  if (!entityClassifier.isGroupedEntity(base)) return diffFields(base, state);
  const members = diffEntities(base.entities, (state as GroupEntity).entities, diffEntity);
  // Members have their own diff; without the exclusion the whole list would also come as one raw
  // value and overwrite what others changed in it.
  const fields = diffFields(base, state, ["entities"]);
  return { ...fields, updates: [...fields.updates, { key: "entities", value: members }] };
}

function diffFields(base: object, state: object, excluded: readonly string[] = []): MapDiff {
  // Compared one level deeper than other fields, so a new color and a thickness that someone else
  // changed can both stay.
  const nested = ["style", "settings"].flatMap((key) => {
    const [before, after] = [(base as Fields)[key], (state as Fields)[key]];
    const updates = diffKeys((before ?? noFields) as Fields, (after ?? noFields) as Fields);
    return updates.length > 0 ? [{ key, value: { type: "map-diff" as const, updates } }] : [];
  });
  const updates = diffKeys(base as Fields, state as Fields, [...leftOut, ...excluded]);
  return { type: "map-diff", updates: [...updates, ...nested] };
}

function diffKeys(base: Fields, state: Fields, excluded: readonly string[] = []) {
  // Keys of both sides count, so a removed one is found too: from { a: 1 } to {} gives an update
  // of "a" to undefined. Null and undefined are equal here. Objects are compared by identity, so a
  // new object with the same content is a change.
  return [...new Set([...Object.keys(base), ...Object.keys(state)])]
    .filter((key) => !excluded.includes(key) && (base[key] ?? null) !== (state[key] ?? null))
    .map((key) => ({ key, value: { type: "raw-data" as const, value: state[key] } }));
}
