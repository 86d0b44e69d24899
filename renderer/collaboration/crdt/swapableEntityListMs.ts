/*
 * Applies the changes of one operation to a list of items, each paired with an entry that holds
 * its position, its identity once it has been moved, and its inner state. The changes run type by
 * type against one working array of pairs, which is sorted by position again only at the end. A
 * change whose item cannot be found goes into the buffer instead of being dropped.
 */
import { inScope } from "./crdtErrors.ts";
import {
  compareSiteOperation,
  positionComparator,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { type ItemPair, identityOf, pairItems, positionOfPair } from "./entityItems.ts";
import type { Entities } from "./entityListDs.ts";
import { itemOperations } from "./entityListMs.ts";
import { findIndexBy } from "./positionSearch.ts";
import { type MsContext, structureMs } from "./StructureMs.ts";
import type {
  ItemPosition,
  MapNode,
  MovableItemUpdate,
  SiteOperation,
  SwapableEntityListOperation,
} from "./types.ts";

type Operation = SwapableEntityListOperation["ops"][number];

// What needs an item comes after what brings it.
const order: readonly Operation["type"][] = ["iti", "itsw", "itu", "itd"];

/** Merges changes of a list whose order users change. The latest move of an item wins. */
export const swapableEntityListMs = structureMs<"swel", Entities>(
  "swel",
  itemOperations<SwapableEntityListOperation>(),
  ({ data, content, parent, op }, context) => {
    let pairs = pairItems(data, content, parent);
    const waiting: Operation[] = [];
    // Changes of one type keep their order among themselves. For example, a deletion of a, an
    // insert of b and a move of a run as insert b, move a, delete a.
    for (const operation of order.flatMap((type) => op.ops.filter((each) => each.type === type))) {
      if (operation.type === "iti") {
        const { pos, vl } = operation;
        const index = findItem(pairs, pos, vl.id, siteOperationOfItem(pos));
        const known = pairs[index]?.entry;
        // A moved entry has si and no longer stands at its first position, so a repeated insert
        // must not compare positions for it.
        const isThere = known && (known.si || positionComparator(known.pos, pos) === 0);
        if (!isThere) pairs.push({ item: vl, entry: { pos } });
        continue;
      }
      const hint = operation.type === "itsw" ? operation.oPos : operation.hPos;
      const index = findItem(pairs, hint, operation.id, operation.si);
      const pair = pairs[index];
      if (!pair) waiting.push(operation);
      else if (operation.type === "itd") pairs = pairs.filter((each) => each !== pair);
      else if (operation.type === "itu") pairs[index] = updateItem(pair, index, operation, context);
      else if (isLater(operation.nPos, pair.entry.pos)) {
        const { nPos, si } = operation;
        // The new position bears the site operation of the move, so the identity of the item is
        // kept in si. Later changes still name the item by that identity.
        pairs[index] = { item: pair.item, entry: { pos: nPos, vl: pair.entry.vl, si } };
      }
    }
    // Inserts were pushed to the end and moved pairs kept their old index, so the order is
    // restored here, before data and content are split into parallel lists.
    pairs.sort((a, b) => positionComparator(a.entry.pos, b.entry.pos));
    return {
      data: pairs.map(({ item }) => item),
      content: pairs.map(({ entry }) => entry),
      buffer: { type: "selu", ops: waiting },
    };
  },
);

/** Mostly the item stands where it stood for the sender; otherwise it was moved since. */
function findItem(
  pairs: readonly ItemPair[],
  hint: ItemPosition,
  id: string,
  identity: SiteOperation,
): number {
  // Both the id and the identity must agree; an item with the same id from another insert is not
  // the one meant.
  const isMeant = (pair: ItemPair | undefined) =>
    pair?.item.id === id && compareSiteOperation(identityOf(pair.entry), identity) === 0;
  const index = findIndexBy(pairs, hint, positionOfPair);
  // The lookup by position is only a first try. The scan finds items that were moved, and gives -1
  // if there is none.
  return isMeant(pairs[index]) ? index : pairs.findIndex(isMeant);
}

function updateItem(
  { item, entry }: ItemPair,
  index: number,
  { vl: op }: MovableItemUpdate,
  { merge }: MsContext,
): ItemPair {
  const merged = inScope({ kind: "item", index }, () =>
    merge<MapNode>({ data: item, crdt: entry.vl, parent: identityOf(entry), op }),
  );
  return { item: merged.data as typeof item, entry: { ...entry, vl: merged.crdt } };
}

/**
 * Compares the site operations of the moves, not the places they lead to. A move that arrives
 * twice is not later than itself and changes nothing.
 */
function isLater(a: ItemPosition, b: ItemPosition): boolean {
  return compareSiteOperation(siteOperationOfItem(a), siteOperationOfItem(b)) > 0;
}
