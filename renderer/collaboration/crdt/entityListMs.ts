import { inScope } from "./crdtErrors.ts";
import {
  identifiersComparator,
  positionComparator,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { type ItemPair, pairItems, positionOfPair } from "./entityItems.ts";
import type { Entities } from "./entityListDs.ts";
import { findIndexBy } from "./positionSearch.ts";
import { type OperationHandler, structureMs } from "./StructureMs.ts";
import type {
  EntityListOperation,
  ItemInsertion,
  MapNode,
  SwapableEntityListOperation,
} from "./types.ts";

/** Merges changes of a list whose items stay in their order. */
export const entityListMs = structureMs<"enl", Entities>(
  "enl",
  itemOperations<EntityListOperation>(),
  ({ data, content, parent, op }, { merge }) => {
    const insertions = op.ops.filter((each) => each.type === "iti");
    const pairs = insertItems(pairItems(data, content, parent), insertions);
    const waiting: EntityListOperation["ops"][number][] = [];
    const deleted = new Set<number>();
    for (const operation of op.ops) {
      if (operation.type === "iti") continue;
      const index = findIndexBy(pairs, operation.pos, positionOfPair);
      const pair = pairs[index];
      if (!pair) {
        waiting.push(operation);
      } else if (operation.type === "itd") {
        deleted.add(index);
      } else {
        const { pos, vl } = pair.entry;
        const merged = inScope({ kind: "item", index }, () =>
          merge<MapNode>({
            data: pair.item,
            crdt: vl,
            parent: siteOperationOfItem(pos),
            op: operation.vl,
          }),
        );
        const item = merged.data as typeof pair.item;
        pairs[index] = { item, entry: { pos, vl: merged.crdt } };
      }
    }
    const left = pairs.filter((_, index) => !deleted.has(index));
    return {
      data: left.map(({ item }) => item),
      content: left.map(({ entry }) => entry),
      buffer: { type: "elu", ops: waiting },
    };
  },
);

/** Puts new items in their places; one that is there already stays as it is. */
function insertItems(pairs: ItemPair[], insertions: readonly ItemInsertion[]): ItemPair[] {
  if (insertions.length === 0) return pairs;
  const added = insertions
    .filter(({ pos }) => findIndexBy(pairs, pos, positionOfPair) < 0)
    .map(({ pos, vl }) => ({ item: vl, entry: { pos } }));
  const all = [...pairs, ...added].sort((a, b) => positionComparator(a.entry.pos, b.entry.pos));
  // A site gives a place again only after it was left. What stood there before is deleted by an
  // operation that is still on its way.
  return all.filter((pair, index) => {
    const following = all[index + 1];
    return !following || identifiersComparator(pair.entry.pos[1], following.entry.pos[1]) !== 0;
  });
}

/** What both kinds of lists do with their operations. */
export function itemOperations<
  O extends EntityListOperation | SwapableEntityListOperation,
>(): OperationHandler<O> {
  return {
    join: (earlier, later) => ({ ...earlier, ops: [...earlier.ops, ...later.ops] }),
    prune(op, isExpired) {
      const ops = op.ops.filter(
        (each) => !isExpired(each.type === "iti" ? each.pos[0] : each.ca[0]),
      );
      return ops.length > 0 ? { ...op, ops } : undefined;
    },
  };
}
