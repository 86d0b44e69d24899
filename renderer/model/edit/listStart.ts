import { getShownLine } from "../numbering/getShownLine.ts";
import { LineNumberingTracker } from "../numbering/LineNumberingTracker.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import type { LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";

type Lines = readonly LineModel[];

/**
 * The number at which a list starts is stored in its first item, but belongs to the list: another item
 * that comes first takes it over, and one that comes in further down has none.
 */
export const listStart = {
  /** For lines of which some at the index have become one. */
  keep(lines: Lines, former: Lines, index: number): Lines {
    const others = former.slice(index + 1, index + 1 + former.length - lines.length);
    const isLower = others.some(({ id }) => id === lines[index]?.id);
    const isOneList = others.every(
      (line) => blockStyles.isItem(line) && getStart(line) === undefined,
    );
    return (isOneList || !isLower) && isAlike(lines, former, index)
      ? setStart(lines, index, getStart(former[index]))
      : lines;
  },

  /** For lines that came to the one at the index, or in its place: `count` with that, from `came` on. */
  join(lines: Lines, former: Lines, index: number, count: number, came: LineModel): Lines {
    const inserted = lines.slice(index, index + count);
    const [first, moved] = [came, former[index]].map((line) =>
      inserted.findIndex(({ id }) => id === line?.id),
    ) as [number, number];
    if (first < 0 || first === moved) return lines;
    const start = getStart(former[index]);
    if (first === 0 && isAlike(lines, former, index)) {
      if (moved > 0 && inserted.slice(0, moved).every(blockStyles.isItem)) {
        return setStart(setStart(lines, index, start), index + moved, undefined);
      }
      if (moved < 0 && start !== undefined) return setStart(lines, index, start);
    }
    return goesOn(lines, index + first) ? setStart(lines, index + first, undefined) : lines;
  },

  /** For lines that have become items above those of a list, or have ended being such. */
  handOn(lines: Lines, former: Lines, from: number, to: number): Lines {
    const below = to + 1;
    const [was, is] = [former, lines].map((all) => !!all[to] && blockStyles.isItem(all[to]));
    if (was === is || !isAlike(lines, is ? lines : former, below, from)) return lines;
    const start = getStart(lines[below]);
    if (was) return start === undefined ? setStart(lines, below, getStart(former[from])) : lines;
    if (start === undefined || goesOn(lines, from)) return lines;
    return setStart(setStart(lines, from, start), below, undefined);
  },
};

const getStart = (line: LineModel | undefined) => line?.style?.listItemResetIndex;

function setStart(lines: Lines, index: number, start: number | undefined): Lines {
  const line = lines[index] as LineModel;
  return getStart(line) === start
    ? lines
    : immutableUpdate.setIndex(
        lines,
        index,
        blockStyles.setLineStyle(line, "listItemResetIndex", start),
      );
}

/** Whether items of one level stand there. */
function isAlike(lines: Lines, others: Lines, index: number, otherIndex = index): boolean {
  if (!lines[index] || !others[otherIndex]) return false;
  const [line, before] = [getShownLine(lines, index), getShownLine(others, otherIndex)];
  const isItem = blockStyles.isItem(line) && blockStyles.isItem(before);
  return isItem && (line.style?.indentIndex ?? 0) === (before.style?.indentIndex ?? 0);
}

/** Whether the item would have the next number after those above it, if none started there. */
function goesOn(lines: Lines, index: number): boolean {
  const first = lines.slice(0, index).findLastIndex((line) => !blockStyles.isItem(line)) + 1;
  const tracker = new LineNumberingTracker();
  for (const line of lines.slice(first, index)) tracker.next(line);
  const [item] = setStart(lines.slice(index, index + 1), 0, undefined) as [LineModel];
  const { indentIndex = 0, indentCounters } = tracker.next(blockStyles.beginItem(item));
  return !!indentCounters?.[indentIndex];
}
