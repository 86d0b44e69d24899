/*
 * Compares the old and new list by way of `alignEntities`, then walks the new one and turns each
 * item into an insertion, a move, an inner update or nothing. Old items that no new one claims
 * become deletions at the end. The resulting content follows the new order, while moved items keep
 * their old identity and nested state.
 */
import { identityOf, initialItems } from "./entityItems.ts";
import { alignEntities, type Entities } from "./entityListDs.ts";
import { type StructureDs, structureDs } from "./StructureDs.ts";
import type { CrdtItem, Entity, ItemPosition, SwapableEntityListOperation } from "./types.ts";

/**
 * Detects changes of a list whose order users change: the shapes of a diagram, which lie one above
 * the other. An item that moves stays the same item, so that what others do to it meanwhile counts.
 */
export function swapableEntityListDs(
  itemDs: (item: Entity) => StructureDs<"map">,
): StructureDs<"swel"> {
  return structureDs<"swel", Entities>("swel", ({ data, next, parent, ...change }, context) => {
    const { common, undoRedo } = context;
    const ca = common.currentSiteOperationInfo;
    const before = change.content ?? initialItems(data, parent);
    const { matches, positions, deleted } = alignEntities(data, next, before, common);
    // Deleted indexes that no new item has claimed yet. Each can be claimed once, so a second new
    // item with the same id becomes an insertion.
    const left = new Set(deleted);
    const ops: SwapableEntityListOperation["ops"][number][] = [];
    const content = next.map((item, index): CrdtItem => {
      const { id } = item;
      const pos = positions[index] as ItemPosition;
      const isInPlace = (matches[index] as number) >= 0;
      const oldIndex = isInPlace
        ? (matches[index] as number)
        : deleted.find((each) => left.has(each) && data[each]?.id === id);
      // Index 0 is a valid match, hence the comparison with `undefined`.
      if (oldIndex === undefined) {
        ops.push({ type: "iti", pos, vl: item, ...(undoRedo && { rec: true }) });
        return { pos };
      }
      let entry = before[oldIndex] as CrdtItem;
      const si = identityOf(entry);
      // Say A, B, C becomes C, A, B with matches -1, 0, 1 and index 2 deleted: C claims index 2,
      // yields one `itsw` and leaves nothing to delete.
      if (!isInPlace) {
        left.delete(oldIndex);
        ops.push({ type: "itsw", id, si, nPos: pos, oPos: entry.pos, ca });
        entry = { pos, vl: entry.vl, si };
      }
      const old = data[oldIndex] as Entity;
      // Runs for moved items too, so one that was moved and edited yields an `itsw` followed by an
      // `itu` at its new position.
      const detected = itemDs(old)({ data: old, next: item, crdt: entry.vl, parent: si }, context);
      if (!detected.op) return entry;
      ops.push({ type: "itu", id, si, vl: detected.op, hPos: pos, ca });
      return { ...entry, vl: detected.crdt };
    });
    for (const index of left) {
      const { id } = data[index] as Entity;
      const entry = before[index] as CrdtItem;
      ops.push({ type: "itd", id, si: identityOf(entry), hPos: entry.pos, ca });
    }
    return { content, op: ops.length > 0 ? { type: "selu", ops } : undefined };
  });
}
