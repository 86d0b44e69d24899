interface VerticalExtent {
  readonly top: number;
  readonly bottom: number;
}

/** How far the middle of a rectangle is from a height on the page. */
export function distanceToMiddle({ top, bottom }: VerticalExtent, middle: number): number {
  return Math.abs((top + bottom) / 2 - middle);
}

/** Items in document order, from the one nearest to `middle` outwards in both directions. */
export function nearestFirstOrder<T>(
  items: readonly T[],
  middle: number,
  getRect: (item: T) => VerticalExtent,
): T[] {
  const distances = items.map((item) => distanceToMiddle(getRect(item), middle));
  const nearest = distances.indexOf(Math.min(...distances));
  const ordered = items.slice(nearest, nearest + 1);
  let before = nearest - 1;
  let after = nearest + 1;
  while (ordered.length < items.length) {
    const takesAfter = (distances[after] ?? Infinity) <= (distances[before] ?? Infinity);
    ordered.push(items[takesAfter ? after++ : before--] as T);
  }
  return ordered;
}
