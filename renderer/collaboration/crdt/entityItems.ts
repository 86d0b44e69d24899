import { CrdtStructureError } from "./crdtErrors.ts";
import {
  compareSiteOperation,
  itemPositionFromIndex,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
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

/**
 * Two sites may undo the same deletion. Of the items that came back twice the latest copy stays;
 * the order of the list is kept.
 */
export function removeRecreatedTwice(
  pairs: readonly ItemPair[],
  recreated: ReadonlySet<string>,
): readonly ItemPair[] {
  if (recreated.size === 0) return pairs;
  const latest = new Map<string, ItemPair>();
  for (const pair of pairs) {
    const other = latest.get(pair.item.id);
    if (!other || compareAge(pair, other) > 0) latest.set(pair.item.id, pair);
  }
  return pairs.filter((pair) => {
    const stays = !recreated.has(pair.item.id) || latest.get(pair.item.id) === pair;
    if (!stays) console.warn("found id duplication to remove, id: ", pair.item.id);
    return stays;
  });
}

const compareAge = (a: ItemPair, b: ItemPair): number =>
  compareSiteOperation(identityOf(a.entry), identityOf(b.entry));

/** When and by whom the item was made, wherever it was moved since. */
export function identityOf({ si, pos }: CrdtItem): SiteOperation {
  return si ?? siteOperationOfItem(pos);
}
