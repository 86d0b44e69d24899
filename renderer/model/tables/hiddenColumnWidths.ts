/*
 * Clears the stored width of columns in which every cell is hidden. The full entry point
 * normalizes the spans first, because the check relies on the hidden flags being up to date; the
 * second step can also run alone.
 */
import type { TabularBlock } from "../records/types.ts";
import { cellSpanNormalizer } from "./cellSpanNormalizer.ts";
import { tabularKeys } from "./tabularKeys.ts";

/** A column that merged cells hide entirely must not keep a width of its own. */
export const hiddenColumnWidths = {
  normalizeCells: <T extends TabularBlock>(table: T): T =>
    makeSureNoWidthForHiddenColumn(cellSpanNormalizer.normalizeCells(table)),
  makeSureNoWidthForHiddenColumn,
};

function makeSureNoWidthForHiddenColumn<T extends TabularBlock>(table: T): T {
  const widths = table.columnWidths;
  // Without such a width the same table is returned, so callers can compare by identity.
  if (!widths?.some((width, column) => width && isColumHidden(table, column))) return table;
  return {
    ...table,
    columnWidths: widths.map((width, column) =>
      width && isColumHidden(table, column) ? null : width,
    ),
  };
}

function isColumHidden(table: TabularBlock, column: number): boolean {
  if (column >= table.column) return false;
  for (let row = 0; row < table.row; row += 1) {
    if (!table.elements[tabularKeys.getKeyFromRowCol(row, column)]?.hidden) return false;
  }
  return true;
}
