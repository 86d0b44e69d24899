import type { LineModel } from "../../model/types.ts";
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
 */
export function findStretches(
  before: readonly LineModel[],
  after: readonly LineModel[],
): LineStretch[] {
  const isSame = createItemEqual(before, after);
  const matches = lcsDiff(before.length, after.length, (a, b) => isSame(before[a], after[b]));
  const stretches: LineStretch[] = [{ old: [], now: [] }];
  const gone = new Map<string, LineStretch>();
  let old = 0;
  const passUntil = (end: number) => {
    for (; old < end; old += 1) {
      stretches.at(-1)?.old.push(old);
      gone.set((before[old] as LineModel).id, stretches.at(-1) as LineStretch);
    }
  };
  matches.forEach((match, now) => {
    if (match < 0) {
      stretches.at(-1)?.now.push(now);
      return;
    }
    passUntil(match);
    stretches.push({ old: [match], now: [now] });
    old = match + 1;
  });
  passUntil(before.length);
  return gone.size === 0
    ? stretches
    : [...stretches, ...takeMovedLines(stretches, gone, before, after)];
}

function takeMovedLines(
  stretches: readonly LineStretch[],
  gone: ReadonlyMap<string, LineStretch>,
  before: readonly LineModel[],
  after: readonly LineModel[],
): LineStretch[] {
  return stretches.flatMap(({ now }) =>
    [...now].flatMap((index) => {
      const id = (after[index] as LineModel).id;
      const from = gone.get(id);
      if (!from) return [];
      const [old] = from.old.splice(
        from.old.findIndex((each) => before[each]?.id === id),
        1,
      );
      now.splice(now.indexOf(index), 1);
      return { old: [old as number], now: [index] };
    }),
  );
}
