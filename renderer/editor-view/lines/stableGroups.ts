export interface StableGroup {
  readonly key: string;
  readonly items: readonly string[];
}

let nextKey = 0;

/**
 * Parts a list in groups of neighbours. React can't move a view to another group, only build it anew,
 * so an item stays in its group and a new one joins the group before it. In a group that has become
 * too large a new item is the last: what is behind it moves once, and the next ones find room.
 */
export function regroup(
  items: readonly string[],
  before: readonly StableGroup[],
  size: number,
  largest = 2 * size,
): readonly StableGroup[] {
  const oldGroups = new Map(before.flatMap((group) => group.items.map((item) => [item, group])));
  const room = before.length > 0 ? largest : size;
  const used = new Set<StableGroup>();
  const groups: { key: string; items: string[]; isTooLarge: boolean; isEnded: boolean }[] = [];
  for (const item of items) {
    const old = oldGroups.get(item);
    const opened = old && !used.has(old) ? old : undefined;
    let group = groups.at(-1);
    if (!group || opened || group.isEnded || (!old && group.items.length >= room)) {
      const isTooLarge = opened !== undefined && opened.items.length >= largest;
      group = { key: opened?.key ?? `group-${nextKey++}`, items: [], isTooLarge, isEnded: false };
      groups.push(group);
    }
    group.items.push(item);
    if (old) used.add(old);
    else group.isEnded = group.isTooLarge;
  }
  return groups;
}
