import type { FieldPosition, Identifiers, ItemPosition, SiteOperation } from "./types.ts";

// Items of a list are ordered by identifiers, which are dense: between any two there is room for
// more, one level deeper if need be. No item has to be renumbered, and none has to stay behind
// after its deletion for others to stand beside.

/** Where the item at an index stands that nobody has touched since its parent was made. */
export function itemPositionFromIndex(
  index: number,
  [lamport, siteId]: SiteOperation,
): ItemPosition {
  return [lamport, [index, siteId]];
}

export function siteOperationOfItem([lamport, identifiers]: ItemPosition): SiteOperation {
  return [lamport, identifiers.at(-1) as number];
}

export function siteOperationOfField([lamport, , siteId]: FieldPosition): SiteOperation {
  return [lamport, siteId];
}

/** Later operations win; of two at the same time that of the greater site. */
export function compareSiteOperation(a: SiteOperation, b: SiteOperation): number {
  return a[0] - b[0] || a[1] - b[1];
}

export function maxSiteOperation(a: SiteOperation, b: SiteOperation): SiteOperation {
  return compareSiteOperation(a, b) >= 0 ? a : b;
}

export function identifiersComparator(a: Identifiers, b: Identifiers): number {
  const shared = Math.min(a.length, b.length);
  for (let index = 0; index < shared; index += 1) {
    const difference = (a[index] as number) - (b[index] as number);
    if (difference !== 0) return difference;
  }
  return a.length - b.length;
}

export function positionComparator(a: ItemPosition, b: ItemPosition): number {
  return identifiersComparator(a[1], b[1]) || a[0] - b[0];
}

export function isSamePosition(
  a: ItemPosition | null | undefined,
  b: ItemPosition | null | undefined,
): boolean {
  return a === b || (!!a && !!b && positionComparator(a, b) === 0);
}

/** So many letters of a word can be on their way. */
const roomForOthers = 1000;

/**
 * Identifiers for something new between two neighbours; either is absent at an end of the list.
 * What a site adds behind something of its own goes below that, where nobody else begins: or two
 * words that are written at once at the same place would come out letter by letter. Behind a letter
 * of somebody else there is room left for the rest of their word.
 */
export function allocate(
  left: Identifiers | undefined,
  right: Identifiers | undefined,
  siteId: number,
): Identifiers {
  const writer = left?.at(-1);
  if (left && (right || writer === siteId)) {
    const room = writer === siteId ? 0 : roomForOthers;
    const digit = (left.at(-2) as number) + 1;
    // Somebody may have left as much room here already.
    const end = right?.[left.length - 2] ?? Number.POSITIVE_INFINITY;
    const next = Math.min(digit + room, Math.max(digit, end - 1));
    const behind = [...left.slice(0, -2), next, siteId];
    const below = [...left, room, siteId];
    const hasRoom = (next: Identifiers) =>
      !right || identifiersComparator(next, right.slice(0, next.length)) < 0;
    if (left.at(-3) === writer && hasRoom(behind)) return behind;
    if (hasRoom(below)) return below;
  }
  return generate(left, right, siteId);
}

/** New identifiers strictly between two neighbours; either is absent at an end of the list. */
export function generate(
  left: Identifiers | undefined,
  right: Identifiers | undefined,
  siteId: number,
): Identifiers {
  if (!left) return [right ? (right[0] as number) - 1 : 0, siteId];
  if (!right) return [(left[0] as number) + 1, siteId];
  const result: number[] = [];
  for (let level = 0; level < Math.max(left.length, right.length); level += 2) {
    const [leftDigit, leftSite] = left.slice(level) as [number?, number?];
    const [rightDigit, rightSite] = right.slice(level) as [number?, number?];
    if (leftDigit === undefined) return [...result, (rightDigit as number) - 1, siteId];
    if (rightDigit === undefined || rightDigit > leftDigit + 1) {
      return [...result, leftDigit + 1, siteId];
    }
    result.push(leftDigit, leftSite as number);
    if (leftDigit !== rightDigit || leftSite !== rightSite) {
      const below = left[level + 2];
      return [...result, below === undefined ? 0 : below + 1, siteId];
    }
  }
  throw new Error("should not be like this");
}
