import type { CrdtCommon } from "./CrdtCommon.ts";
import { identifiersComparator, positionComparator } from "./crdtIdentifiers.ts";
import type { Identifiers, ItemPosition } from "./types.ts";

// Places in lists that are sorted by position.

/** The index of the first element that doesn't stand before the position. */
export function findPlace<T>(
  list: readonly T[],
  position: ItemPosition,
  getPosition: (element: T) => ItemPosition,
): number {
  let low = 0;
  let high = list.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (positionComparator(getPosition(list[middle] as T), position) < 0) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** The index of the element with exactly this position, or -1. */
export function findIndexBy<T>(
  list: readonly T[],
  position: ItemPosition,
  getPosition: (element: T) => ItemPosition,
): number {
  const place = findPlace(list, position, getPosition);
  const found = list[place];
  return found !== undefined && positionComparator(getPosition(found), position) === 0 ? place : -1;
}

export const findIndexOf = (list: readonly ItemPosition[], position: ItemPosition): number =>
  findIndexBy(list, position, (each) => each);

/**
 * The positions of a list after an edit. `matches` has the old index of every item, or -1; what is
 * new comes before what was deleted at the same place.
 */
export function placeItems(
  matches: readonly number[],
  oldPosition: (index: number) => ItemPosition | undefined,
  common: CrdtCommon,
): ItemPosition[] {
  let left: Identifiers | undefined;
  let behind = 0;
  return matches.map((match) => {
    let position = match < 0 ? undefined : oldPosition(match);
    if (position) behind = match + 1;
    else position = common.newItemPosition(left, findRight(left, behind, oldPosition));
    left = position[1];
    return position;
  });
}

// Where an item was moved away and another came to its place, both have the same identifiers until
// the move arrives. Nothing can stand between them.
function findRight(
  left: Identifiers | undefined,
  from: number,
  oldPosition: (index: number) => ItemPosition | undefined,
): Identifiers | undefined {
  for (let index = from; ; index += 1) {
    const right = oldPosition(index)?.[1];
    if (!left || !right || identifiersComparator(left, right) !== 0) return right;
  }
}
