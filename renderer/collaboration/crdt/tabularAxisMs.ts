/*
 * Merges the rows or columns of a table, and then their sizes. The first step yields the positions
 * that remain and, for each, its old index; the second uses these matches to bring old sizes and
 * versions to their new places before it applies the puts. Deletions and puts whose position is
 * not found are handed back as waiting.
 */
import type { TabularBlock } from "../../model/records/types.ts";
import {
  compareSiteOperation,
  identifiersComparator,
  positionComparator,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { findIndexOf } from "./positionSearch.ts";
import { type AxisName, axes } from "./tabularContent.ts";
import type { AxisOperation, ItemDeletion, ItemPosition, SiteOperation, SizePut } from "./types.ts";

/** Rows or columns after a merge. */
export interface MergedAxis {
  readonly positions: readonly ItemPosition[];
  /** The old index of each row or column, or -1. */
  readonly matches: readonly number[];
  readonly waiting: readonly ItemDeletion[];
}

export function mergeAxis(
  before: readonly ItemPosition[],
  ops: readonly AxisOperation[],
): MergedAxis {
  // An insert whose position is already there is skipped, so receiving it twice adds no second
  // row.
  const inserted = ops.flatMap(({ type, pos }) =>
    type === "iti" && findIndexOf(before, pos) < 0 ? [pos] : [],
  );
  const all = [...before, ...inserted].sort(positionComparator);
  const deleted = new Set<number>();
  const waiting: ItemDeletion[] = [];
  for (const operation of ops) {
    if (operation.type === "iti") continue;
    // The search covers the new positions too, so a row can be inserted and deleted by the same
    // list of operations.
    const index = findIndexOf(all, operation.pos);
    if (index < 0) waiting.push(operation);
    else deleted.add(index);
  }
  // Deleted indexes refer to the full list, so both tests are made in one pass over it. Of
  // neighbours with equal identifiers, the last one stays.
  const positions = all.filter((position, index) => {
    const following = all[index + 1];
    const isReplaced = following && identifiersComparator(position[1], following[1]) === 0;
    return !isReplaced && !deleted.has(index);
  });
  // With A and B before, X inserted between them and A deleted, the positions are X and B and the
  // matches are -1 and 1.
  const matches = positions.map((position) => findIndexOf(before, position));
  return { positions, matches, waiting };
}

/** The latest size of each row or column stays. */
export function mergeSizes(
  axis: AxisName,
  data: TabularBlock,
  before: readonly SiteOperation[] | null | undefined,
  { positions, matches }: MergedAxis,
  puts: readonly SizePut[],
): { sizes: Partial<TabularBlock>; versions: SiteOperation[]; waiting: SizePut[] } {
  const field = axes[axis].sizes;
  const old = data[field];
  const sizes = matches.map((match) => old?.[match]);
  // A row without an old version counts as sized when it was inserted.
  const versions = positions.map(
    (position, index) => before?.[matches[index] as number] ?? siteOperationOfItem(position),
  );
  const waiting = puts.filter(({ pos, vl, ca }) => {
    const index = findIndexOf(positions, pos);
    if (index < 0) return true;
    // A put with an equal version is still taken, while an older one is dropped and does not wait.
    if (compareSiteOperation(versions[index] as SiteOperation, ca) <= 0) {
      versions[index] = ca;
      sizes[index] = vl ?? undefined;
    }
    return false;
  });
  // When no number is left, the whole field becomes undefined instead of a list of gaps.
  const isAnySet = sizes.some((size) => typeof size === "number");
  return { sizes: { [field]: isAnySet ? sizes : undefined }, versions, waiting };
}
