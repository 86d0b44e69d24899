import type { Block, CursorRoute, TabularBlock } from "../records/types.ts";
import { tableCells } from "./tableCells.ts";
import { type CellIndex, tabularKeys } from "./tabularKeys.ts";

const { getKeyFromRowCol, getTabularCellIndexFromKey } = tabularKeys;

/** Finds cells from other cells, so that a merged cell counts as one. */
export const tableNavigation = {
  getRangedKeys: (a: string, b: string): readonly string[] =>
    tabularKeys.getKeysOfRange(tabularKeys.getMinMaxTabularKeyIndex([a, b])),

  /** A caret for the time after a removal: the nearest visible cell at or before the key. */
  findSafeCursorBackward(table: TabularBlock, route: CursorRoute, key: string): CursorRoute {
    const start = getTabularCellIndexFromKey(key);
    let row = Math.min(start.row, table.row - 1);
    let column = Math.min(start.column, table.column - 1);
    while (row >= 0 && table.elements[getKeyFromRowCol(row, column)]?.hidden) {
      column -= 1;
      if (column < 0) {
        row -= 1;
        column = table.column - 1;
      }
    }
    return {
      ...route,
      key: row < 0 ? "0_0" : getKeyFromRowCol(row, Math.max(0, column)),
      selected: { lineIndex: 0, charIndex: 0 },
    };
  },

  /** The cell that shows a position: the one at the key, or the merged cell that covers it. */
  checkAndFindValidKeyPosition(key: string, table: TabularBlock): string {
    if (!isMergeableTabularModel(table) || !table.elements[key]?.hidden) return key;
    return tableCells.findCoveringAnchors(table).get(key) ?? key;
  },

  // The next visible cell in a direction, or null where the table ends
  getRightAvailableCellKey: (key: string, table: TabularBlock) =>
    findVisible(table, nextPosition(table, key, "right")),
  getLeftAvailableCellKey: (key: string, table: TabularBlock) =>
    findVisible(table, nextPosition(table, key, "left")),
  getAboveAvailableCellKey: (key: string, table: TabularBlock) =>
    findVisible(table, nextPosition(table, key, "above")),
  getBelowAvailableCellKey: (key: string, table: TabularBlock) =>
    findVisible(table, nextPosition(table, key, "below")),
};

export type TableSide = "left" | "right" | "above" | "below";

/** The position beside a cell's first row or column, past its span. */
export function nextPosition(table: TabularBlock, key: string, side: TableSide): CellIndex {
  const { row, column } = getTabularCellIndexFromKey(key);
  const cell = table.elements[key];
  switch (side) {
    case "left":
      return { row, column: column - 1 };
    case "right":
      return { row, column: column + tableCells.getColSpan(cell) };
    case "above":
      return { row: row - 1, column };
    case "below":
      return { row: row + tableCells.getRowSpan(cell), column };
  }
}

function findVisible(table: TabularBlock, { row, column }: CellIndex): string | null {
  if (row < 0 || column < 0 || row >= table.row || column >= table.column) return null;
  return tableNavigation.checkAndFindValidKeyPosition(getKeyFromRowCol(row, column), table);
}

function isMergeableTabularModel(block: Block): boolean {
  return block.text === "\\table" || block.text === "\\latex-table";
}
