import { getShownLine } from "../../model/numbering/getShownLine.ts";
import type { LineModel } from "../../model/records/types.ts";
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
