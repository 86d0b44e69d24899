import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Block, LineModel, ListType } from "../../model/records/types.ts";
import { listBullets } from "../../model/styles/listBullets.ts";

interface Numbering {
  readonly listType: ListType;
  /** The first number, from 0. */
  readonly start: number;
}

/** A list that begins further on has its marks as text. */
const lastStart = 100;

/**
 * The items of a list that has ended. Those that bring their own marks, such as "a)" and "b)", are
 * numbered where these count up.
 * @param start its first number, from 0
 * @param before the lines above it, whose numbers would go on
 */
export function numberItems(
  lines: readonly LineModel[],
  level: number,
  start: number,
  before: readonly LineModel[],
): readonly LineModel[] {
  const numbering = findNumbering(lines, level);
  const items = numbering ? takeMarks(lines, level, numbering) : lines;
  let count = numbering?.start ?? start;
  /** The next number doesn't follow by itself. */
  let isApart = count > 0 || goesOn(before, level);
  return items.map((line) => {
    const { listType, listTypeSkip } = line.style ?? {};
    // Such as a centred line between two items
    if (!listBullets.isBulletListType(listType)) isApart = count > 0;
    else if (getLevel(line) === level && !listTypeSkip) {
      const listItemResetIndex = count;
      count += 1;
      if (!isApart) return line;
      isApart = false;
      return { ...line, style: { ...line.style, listItemResetIndex } };
    }
    return line;
  });
}

/** By the first mark, and the next one: "(i)" may be a number or a letter. */
function findNumbering(lines: readonly LineModel[], level: number): Numbering | undefined {
  const mark = lines[0]?.style?.listTypeSkip && /^\S{1,8}(?= )/.exec(getText(lines[0]))?.[0];
  if (!mark) return undefined;
  const found = listBullets
    .readMark(mark)
    .map(({ count, marker }) => ({ listType: listBullets.numberWith(marker, level), start: count }))
    .filter(({ start }) => start < lastStart);
  const isFollowed = ({ listType, start }: Numbering) => {
    const next = write(listType, level, start + 1);
    return lines.some((line) => getText(line).startsWith(next));
  };
  // Alone, "A" may be the first word
  return found.find(isFollowed) ?? found.find(({ start }) => start === 0 && mark.length > 1);
}

function takeMarks(
  lines: readonly LineModel[],
  level: number,
  { listType, start }: Numbering,
): readonly LineModel[] {
  const isOfList = (line: LineModel) =>
    line.style?.listType === "order" && getLevel(line) === level;
  let count = start;
  /** The mark stood alone before a block that fills its line. */
  let isBehindMark = false;
  return lines.flatMap((line, index) => {
    if (!isOfList(line)) return line;
    const { listTypeSkip, ...style } = { ...line.style, listType };
    const mark = write(listType, level, count);
    const text = getText(line);
    if (isBehindMark || !listTypeSkip || !text.startsWith(mark)) {
      const isItem = isBehindMark || !listTypeSkip;
      isBehindMark = false;
      return { ...line, style: isItem ? style : { ...style, listTypeSkip } };
    }
    count += 1;
    const [block, ...others] = line.blocks;
    const rest = text.slice(mark.length, others.length > 0 ? undefined : -1);
    const blocks = block && rest ? [{ ...block, text: rest } as Block, ...others] : others;
    const next = lines[index + 1];
    isBehindMark =
      blocks.length === 0 &&
      next?.style?.listTypeSkip === true &&
      isOfList(next) &&
      modelQueries.isSingeLineBlockInLine(next);
    return isBehindMark ? [] : { ...line, blocks, style };
  });
}

/** What is no item ends the count, and a number further out begins a new one. */
function goesOn(before: readonly LineModel[], level: number): boolean {
  const isNumber = (line: LineModel) =>
    getLevel(line) <= level && listBullets.isOrderListType(line.style?.listType, getLevel(line));
  const last = before.findLast(
    (line) => isNumber(line) || !listBullets.isBulletListType(line.style?.listType),
  );
  return last !== undefined && isNumber(last) && getLevel(last) === level;
}

const getLevel = ({ style }: LineModel): number => style?.indentIndex ?? 0;

/** With the blank behind it. */
const write = (listType: ListType, level: number, count: number): string =>
  `${listBullets.getItemText(listType, level, Array(level + 1).fill(count))} `;

/** At its beginning, with the blank that a line loses at its end. */
function getText(line: LineModel | undefined): string {
  const [block, ...others] = line?.blocks ?? [];
  if (!block || block.type) return "";
  return others.length > 0 ? block.text : `${block.text} `;
}
