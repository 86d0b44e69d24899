/*
 * Keeps the record of marked crossings up to date without changing the one it is given. Additions
 * append an item with a new id, and removals go through withoutIds.
 */
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { IntersectionItem, IntersectionsRecord } from "../types.ts";

type Identified = { readonly id: string };

/**
 * Which entities have their crossings marked. An item with one entity marks where it meets any
 * other; an item with several, where these meet each other.
 */
export const intersectionGroups = {
  // The entity first leaves the items it is in, so it ends up in one item of its own and adding it
  // twice doesn't double it.
  addEntity: (record: IntersectionsRecord, entity: Identified): IntersectionsRecord =>
    intersectionGroups.addEntities(intersectionGroups.removeEntity(record, entity), [entity]),

  addEntities: (
    record: IntersectionsRecord,
    entities: readonly Identified[],
  ): IntersectionsRecord => ({
    ...record,
    items: [
      ...record.items,
      { id: idGenerator.nextDiagramIntersectionId(), entities: entities.map(({ id }) => id) },
    ],
  }),

  removeEntity: (record: IntersectionsRecord, entity: Identified): IntersectionsRecord =>
    withoutIds(record, [entity.id]),

  isEntityIn: ({ items }: IntersectionsRecord, { id }: Identified): boolean =>
    items.some(({ entities }) => entities.includes(id)),
};

const namesAll = ({ entities }: IntersectionItem, ids: readonly string[]): boolean =>
  ids.every((id) => entities.includes(id));

function withoutIds(record: IntersectionsRecord, ids: readonly string[]): IntersectionsRecord {
  if (!record.items.some((item) => namesAll(item, ids))) return record;
  const items = record.items.flatMap((item) => {
    if (!namesAll(item, ids)) return [item];
    const entities = item.entities.filter((id) => !ids.includes(id));
    // A group that shrinks to one entity must go, since a single name would mean crossings with
    // any other. Without b, [a, b, c] becomes [a, c], while [a, b] and [b] disappear.
    return entities.length > 1 ? [{ ...item, entities }] : [];
  });
  return { ...record, items };
}
