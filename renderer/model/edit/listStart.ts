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
    const isOneList = others.every(
      (line) => blockStyles.isItem(line) && getStart(line) === undefined,
    );
    return isOneList && isAlike(lines, former, index)
      ? setStart(lines, index, getStart(former[index]))
      : lines;
  },

  /** For lines of which `count` came to the one that stood at the index, or in its place. */
  join(lines: Lines, former: Lines, index: number, count: number): Lines {
    const isNew = lines.slice(index, index + count).map(({ id }) => id !== former[index]?.id);
    const [came, moved] = [isNew.indexOf(true), isNew.indexOf(false)];
    if (came < 0) return lines;
    const start = getStart(former[index]);
    if (came === 0 && isAlike(lines, former, index)) {
      if (moved > 0 && goesOn(lines, index + moved)) {
        return setStart(setStart(lines, index, start), index + moved, undefined);
      }
      if (moved < 0 && start !== undefined) return setStart(lines, index, start);
    }
    return goesOn(lines, index + came) ? setStart(lines, index + came, undefined) : lines;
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
function isAlike(lines: Lines, former: Lines, index: number): boolean {
  if (!lines[index] || !former[index]) return false;
  const [line, before] = [getShownLine(lines, index), getShownLine(former, index)];
  const isItem = blockStyles.isItem(line) && blockStyles.isItem(before);
  return isItem && (line.style?.indentIndex ?? 0) === (before.style?.indentIndex ?? 0);
}

/** Whether the item would have the next number after those above it, if none started there. */
function goesOn(lines: Lines, index: number): boolean {
  const first = lines.slice(0, index).findLastIndex((line) => !blockStyles.isItem(line)) + 1;
  const tracker = new LineNumberingTracker();
  for (const line of lines.slice(first, index)) tracker.next(line);
  const [line] = setStart(lines.slice(index, index + 1), 0, undefined);
  const { indentIndex = 0, indentCounters } = (line && tracker.next(line)) ?? {};
  return !!indentCounters?.[indentIndex];
}
