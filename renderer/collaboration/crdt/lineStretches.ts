import type { LineModel } from "../../model/records/types.ts";
import { createItemEqual } from "./entityItems.ts";
import { lcsDiff } from "./lcsDiff.ts";

/** Lines that follow each other, by their indexes before and after a change. */
export interface LineStretch {
  readonly old: number[];
  readonly now: number[];
}

/**
 * Each line that stayed, with those that went and came behind it: the text of lines that are split
 * or joined goes no further. A line that was moved is a stretch of its own.
 *
 * @param isUnseen lines that the change doesn't know don't part what it did
 */
export function findStretches(
  before: readonly LineModel[],
  after: readonly LineModel[],
  isUnseen: (oldIndex: number) => boolean,
): LineStretch[] {
  const isSame = createItemEqual(before, after);
  const matches = lcsDiff(before.length, after.length, (a, b) => isSame(before[a], after[b]));
  let last: LineStretch = { old: [], now: [] };
  const stretches = [last];
  const gone = new Map<string, { readonly index: number; readonly stretch: LineStretch }>();
  let next = 0;
  const passUntil = (end: number) => {
    for (; next < end; next += 1) {
      last.old.push(next);
      gone.set((before[next] as LineModel).id, { index: next, stretch: last });
    }
  };
  matches.forEach((match, now) => {
    if (match >= 0) {
      passUntil(match);
      if (!isUnseen(match)) {
        last = { old: [], now: [] };
        stretches.push(last);
      }
      last.old.push(match);
      next = match + 1;
    }
    last.now.push(now);
  });
  passUntil(before.length);
  if (gone.size === 0) return stretches;
  const moved = matches.flatMap((match, now) => {
    const from = match < 0 ? gone.get((after[now] as LineModel).id) : undefined;
    return from ? [{ ...from, now }] : [];
  });
  for (const { index, now, stretch } of moved) {
    remove(stretch.old, index);
    for (const each of stretches) remove(each.now, now);
  }
  return [...stretches, ...moved.map(({ index, now }) => ({ old: [index], now: [now] }))];
}

function remove(indexes: number[], index: number): void {
  const place = indexes.indexOf(index);
  if (place >= 0) indexes.splice(place, 1);
}
