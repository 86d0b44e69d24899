import { CrdtStructureError } from "./crdtErrors.ts";
import { itemPositionFromIndex, siteOperationOfItem } from "./crdtIdentifiers.ts";
import type { CrdtItem, Entity, SiteOperation } from "./types.ts";

/** An item of a list beside what is known of it. */
export interface ItemPair {
  readonly item: Entity;
  readonly entry: CrdtItem;
}

export const positionOfPair = ({ entry }: ItemPair) => entry.pos;

export function initialItems(data: readonly unknown[], parent: SiteOperation): CrdtItem[] {
  return data.map((_, index) => ({ pos: itemPositionFromIndex(index, parent) }));
}

export function pairItems(
  data: readonly Entity[],
  content: readonly CrdtItem[] | undefined,
  parent: SiteOperation,
): ItemPair[] {
  const entries = content ?? initialItems(data, parent);
  if (data.length !== entries.length) {
    throw new CrdtStructureError("entities", data.length, entries.length);
  }
  return data.map((item, index) => ({ item, entry: entries[index] as CrdtItem }));
}

/** When and by whom the item was made, wherever it was moved since. */
export function identityOf({ si, pos }: CrdtItem): SiteOperation {
  return si ?? siteOperationOfItem(pos);
}

const origins = new WeakMap<Entity, Entity>();

/** Tells which item was changed, for a list that has its id twice. */
export function markOrigin<T extends Entity>(item: T, origin: Entity): T {
  origins.set(item, origin);
  return item;
}

/**
 * Whether an item of the old list is the same as one of the new list. Normally its id tells; where
 * an id came twice, what is still the same object is meant, or what it was changed from.
 */
export function createItemEqual(
  old: Iterable<Entity | undefined>,
  next: Iterable<Entity | undefined>,
): (a: Entity | undefined, b: Entity | undefined) => boolean {
  const [before, after] = [new Set(old), new Set(next)];
  return (a, b) => {
    const origin = b && origins.get(b);
    if (origin && before.has(origin)) return a === origin;
    return a === b || (!!a && a.id === b?.id && !after.has(a) && !before.has(b));
  };
}
