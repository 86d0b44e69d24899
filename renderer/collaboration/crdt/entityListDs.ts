/*
 * Compares an old and a new list of items and yields both the operations that describe the
 * difference and the position entries of the new list. Items are first aligned by a longest common
 * subsequence, so one that changed its order is deleted at its old position and inserted at a new
 * one. Matched items are then compared by the map detector passed in.
 */
import type { CrdtCommon } from "./CrdtCommon.ts";
import { siteOperationOfItem } from "./crdtIdentifiers.ts";
import { createItemEqual, initialItems } from "./entityItems.ts";
import { lcsDiff } from "./lcsDiff.ts";
import { placeItems } from "./positionSearch.ts";
import { type StructureDs, structureDs } from "./StructureDs.ts";
import type {
  CrdtItem,
  Entity,
  ItemDeletion,
  ItemInsertion,
  ItemPosition,
  ItemUpdate,
} from "./types.ts";

export type Entities = readonly Entity[];

/** Detects changes of a list whose items have ids: lines, connections, guides. */
export function entityListDs(itemDs: StructureDs<"map">): StructureDs<"enl"> {
  return structureDs<"enl", Entities>("enl", ({ data, next, parent, ...change }, context) => {
    const { common, undoRedo } = context;
    const ca = common.currentSiteOperationInfo;
    const before = change.content ?? initialItems(data, parent);
    const { matches, positions, deleted } = alignEntities(data, next, before, common);
    const ops: (ItemInsertion | ItemUpdate | ItemDeletion)[] = [];
    const content = next.map((item, index): CrdtItem => {
      const match = matches[index] as number;
      const pos = positions[index] as ItemPosition;
      if (match < 0) {
        ops.push({ type: "iti", pos, vl: item, ...(undoRedo && { rec: true }) });
        return { pos };
      }
      const entry = before[match] as CrdtItem;
      if (data[match] === item) return entry;
      // The parent is taken from the item's own position, just as the merging side does, so that
      // both start from the same one when the item has no nested data yet.
      const detected = itemDs(
        { data: data[match], next: item, crdt: entry.vl, parent: siteOperationOfItem(pos) },
        context,
      );
      // Another object with equal content yields no operation, and the old entry stays.
      if (!detected.op) return entry;
      ops.push({ type: "itu", pos, vl: detected.op, ca });
      return { pos, vl: detected.crdt };
    });
    for (const index of deleted) {
      ops.push({ type: "itd", pos: (before[index] as CrdtItem).pos, ca });
    }
    return { content, op: ops.length > 0 ? { type: "elu", ops } : undefined };
  });
}

interface Alignment {
  /** The old index of each item, or -1. */
  readonly matches: readonly number[];
  readonly positions: readonly ItemPosition[];
  readonly deleted: readonly number[];
}

/** Which items stayed, and where the new ones stand. */
export function alignEntities(
  data: Entities,
  next: Entities,
  content: readonly CrdtItem[],
  common: CrdtCommon,
): Alignment {
  const isSame = createItemEqual(data, next);
  const matches = lcsDiff(data.length, next.length, (a, b) => isSame(data[a], next[b]));
  return {
    matches,
    positions: placeItems(matches, (index) => content[index]?.pos, common),
    deleted: findDeleted(data.length, matches),
  };
}

/** The old indexes that no match names; those of the matches grow. */
export function findDeleted(oldLength: number, matches: readonly number[]): number[] {
  const deleted: number[] = [];
  let next = 0;
  // The old length is appended as a last match to flush the tail. With length 5 and matches [0,
  // -1, 3], the 3 yields 1 and 2, and the added 5 yields 4.
  for (const match of [...matches, oldLength]) {
    if (match < 0) continue;
    for (; next < match; next += 1) deleted.push(next);
    next = match + 1;
  }
  return deleted;
}
