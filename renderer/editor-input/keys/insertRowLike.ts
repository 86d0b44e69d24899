import { idGenerator } from "../../model/records/idGenerator.ts";
import type { TabularBlock } from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

/** The ids that equations without a number took over with their tags. */
export const typedTags = new Set<string | undefined>();

/** Beside a numbered equation, or one that only has no number itself, the new one has its own. */
export function insertRowLike(
  grid: TabularBlock,
  key: string,
  side: "above" | "below" = "below",
): TabularBlock {
  const { row } = tabularKeys.getTabularCellIndexFromKey(key);
  const isAbove = side === "above";
  const grown = isAbove
    ? tableOps.insertNewRowAbove(grid, key)
    : tableOps.insertNewRowBelow(grid, key);
  const [added, other] = isAbove ? [row, row + 1] : [row + 1, row];
  return tableOps.modifyEditors(
    grown,
    tabularKeys.getAllKeysFromRow(grown, added),
    (cell, name) => {
      const { column } = tabularKeys.getTabularCellIndexFromKey(name);
      const tag = grown.elements[tabularKeys.getKeyFromRowCol(other, column)]?.tagInfo;
      const isCounted = tag && !typedTags.has(tag.tagId);
      const group = tag?.group && { group: tag.group };
      const tagInfo = { type: "auto", tagId: idGenerator.nextTagId(), ...group };
      return isCounted ? { ...cell, tagInfo } : cell;
    },
  );
}
