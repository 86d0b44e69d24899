import { LineNumberingTracker } from "../numbering/LineNumberingTracker.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import type { LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { listBullets } from "../styles/listBullets.ts";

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
    const isLeft = lines[index]?.blocks.length !== 0 || isNumbered(lines[index + 1]);
    return isLeft && (isOneList || !isLower) && isAlike(lines, former, index)
      ? setStart(lines, index, getStart(former[index]))
      : lines;
  },

  /** For lines that came to the one at the index, or in its place: `count` with that, from `came` on. */
  join(lines: Lines, former: Lines, index: number, count: number, came: LineModel): Lines {
    const inserted = lines.slice(index, index + count);
    const [first, moved] = [came, former[index]].map((line) =>
      inserted.findIndex(({ id }) => id === line?.id),
    ) as [number, number];
    if (first < 0 && count > 1) return goOnBelow(lines, former, index, came);
    if (first < 0 || first === moved) return lines;
    const start = getStart(former[index]);
    if (first === 0 && isAlike(lines, former, index)) {
      if (moved > 0 && inserted.slice(0, moved).every(isNumbered)) {
        return setStart(setStart(lines, index, start), index + moved, undefined);
      }
      if (moved < 0 && start !== undefined && getStart(came) === undefined) {
        return setStart(lines, index, start);
      }
    }
    return goesOn(lines, index + first) ? setStart(lines, index + first, undefined) : lines;
  },
};

/** The first item has gone into words, and those below it keep their numbers. */
function goOnBelow(lines: Lines, former: Lines, index: number, came: LineModel): Lines {
  const [start, next] = [getStart(came), lines[index + 1]];
  const isNext =
    isNumbered(next) &&
    getStart(next) === undefined &&
    next?.style?.indentIndex === came.style?.indentIndex;
  return start !== undefined && isNext && !isNumbered(former[index])
    ? setStart(lines, index + 1, start + 1)
    : lines;
}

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

const isNumbered = (line: LineModel | undefined): boolean =>
  !!line &&
  blockStyles.isItem(line) &&
  listBullets.isOrderListType(line.style?.listType, line.style?.indentIndex ?? 0);

/** Whether numbered items of one level stand there. */
function isAlike(lines: Lines, others: Lines, index: number): boolean {
  const [line, before] = [lines[index], others[index]];
  const isOneLevel = (line?.style?.indentIndex ?? 0) === (before?.style?.indentIndex ?? 0);
  return isNumbered(line) && isNumbered(before) && isOneLevel;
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
