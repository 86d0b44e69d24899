import { getShownLine } from "../../model/numbering/getShownLine.ts";
import type { LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";

type Lines = readonly LineModel[];

/** Finds the lines that make one list: neighbouring items, whatever their levels and markers. */
export const relatedListLines = {
  /** Widens a range of lines to the whole lists that it begins and ends in. */
  expandRelatedListItemLines(lines: Lines, from: number, to: number) {
    const isItem = (index: number) => listBullets.isBulletListType(lines[index]?.style?.listType);
    const belongs = (index: number, neighbour: number) => isItem(index) && isItem(neighbour);
    let [first, last] = [from, to];
    while (belongs(first, first - 1)) first -= 1;
    while (belongs(last, last + 1)) last += 1;
    return { from: first, to: last };
  },

  /** Adds what stands directly below and belongs to an item of the range. */
  expandToPartsOfItems(lines: Lines, from: number, to: number) {
    const { isItem, isPart } = blockStyles;
    const getLevel = ({ style }: LineModel) => style?.indentIndex ?? 0;
    const items = lines.slice(from, to + 1).filter((line) => isItem(line) && !isPart(line));
    const levels = items.map(getLevel);
    const belongs = (line: LineModel | undefined) =>
      line && isPart(line) && levels.includes(getLevel(line));
    let last = to;
    while (belongs(lines[last + 1])) last += 1;
    return { from, to: last };
  },

  /** What a press on a bullet selects: the list, the items of its level, or the one item. */
  findRelatedListItemLinesByAction(
    lines: Lines,
    lineIndex: number,
    select: "all" | "level" | "single" = "single",
  ) {
    const { from, to } =
      select === "single"
        ? { from: lineIndex, to: lineIndex }
        : relatedListLines.expandRelatedListItemLines(lines, lineIndex, lineIndex);
    const getLevel = (index: number) => getShownLine(lines, index).style?.indentIndex ?? 0;
    const selectedLines = lines
      .slice(from, to + 1)
      .filter((_, index) => select !== "level" || getLevel(from + index) === getLevel(lineIndex));
    return { scopeLineFrom: from, scopeLineTo: to, selectedLines };
  },
};
