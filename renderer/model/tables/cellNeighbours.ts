/*
 * Finds the cells that touch one side of a given cell, merged or not. The four lookups differ only
 * in the side they hand to one shared walk, which steps along the cell's span and resolves each
 * position to the cell that is shown there.
 */
import type { TabularBlock } from "../records/types.ts";
import { tableCells } from "./tableCells.ts";
import { nextPosition, type TableSide } from "./tableNavigation.ts";
import { tabularKeys } from "./tabularKeys.ts";

/** All visible cells along one side of a cell, for settings that belong to the shared edge. */
export const cellNeighbours = {
  getRightAvailableCellKeys: (key: string, table: TabularBlock) => findAlong(table, key, "right"),
  getLeftAvailableCellKeys: (key: string, table: TabularBlock) => findAlong(table, key, "left"),
  getAboveAvailableCellKeys: (key: string, table: TabularBlock) => findAlong(table, key, "above"),
  getBelowAvailableCellKeys: (key: string, table: TabularBlock) => findAlong(table, key, "below"),
};

function findAlong(table: TabularBlock, key: string, side: TableSide): readonly string[] {
  const { row, column } = nextPosition(table, key, side);
  const isBeside = side === "left" || side === "right";
  const cell = table.elements[key];
  // A cell with a row span of 3 can have three neighbours on its right.
  const length = isBeside ? tableCells.getRowSpan(cell) : tableCells.getColSpan(cell);
  const anchors = tableCells.findCoveringAnchors(table);
  const found = new Set<string>();
  for (let step = 0; step < length; step += 1) {
    const position = isBeside
      ? tabularKeys.getKeyFromRowCol(row + step, column)
      : tabularKeys.getKeyFromRowCol(row, column + step);
    if (tabularKeys.isKeyInRange(position, table.row, table.column)) {
      // A covered position yields its anchor, and the set lists that anchor once however many
      // steps meet it.
      found.add(anchors.get(position) ?? position);
    }
  }
  return [...found];
}
