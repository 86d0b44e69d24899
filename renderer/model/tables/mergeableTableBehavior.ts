/*
 * Adjusts spans and size lists after the cells of a table have been moved, added or cut out. For
 * an insert or a removal, the spans that cross the index change first and the size list of the
 * same axis follows. An extract cuts both lists to the rectangle and leaves the spans alone.
 */
import { immutableUpdate } from "../records/immutableUpdate.ts";
import type { TabularBlock } from "../records/types.ts";
import { hiddenColumnWidths } from "./hiddenColumnWidths.ts";
import type { TableBehavior } from "./tableBehaviors.ts";
import { spanFields, type TableAxis, tableCells } from "./tableCells.ts";

const sizeFields = { row: "rowHeights", column: "columnWidths" } as const;

/** Merged cells grow and shrink with the grid, and sizes stay with their rows and columns. */
export const mergeableTableBehavior: TableBehavior = {
  // Where all others have a width, a column without one gets hardly any room.
  handleInsert(table, axis, index, neighbour) {
    const { column, columnWidths = [] } = table;
    // The column count includes the new column already, the widths do not: [10, 20, 30] is full at
    // a count of 4, and a column inserted beside index 1 gets 20. One null or 0 in the list makes
    // the new width null.
    const isFull = columnWidths.length === column - 1 && columnWidths.every(Boolean);
    const width = axis === "column" && isFull ? columnWidths[neighbour] : null;
    return insertWithSize(table, axis, index, width);
  },
  handleRemove: (table, axis, index) =>
    changeSizes(resizeCrossingSpans(table, axis, index, -1), axis, (sizes) =>
      immutableUpdate.remove(sizes, index),
    ),
  handleExtractTabular: (table, { minRow, maxRow, minCol, maxCol }) =>
    changeSizes(
      changeSizes(table, "row", (sizes) => sizes.slice(minRow, maxRow + 1)),
      "column",
      (sizes) => sizes.slice(minCol, maxCol + 1),
    ),
  normalizeTabular: hiddenColumnWidths.normalizeCells,
};

export function insertWithSize(
  table: TabularBlock,
  axis: TableAxis,
  index: number,
  size: Sizes[number],
): TabularBlock {
  return changeSizes(resizeCrossingSpans(table, axis, index, 1), axis, (sizes) =>
    immutableUpdate.insert(sizes, index, size),
  );
}

/** Changes the merged cells that begin before the index and reach beyond it. */
function resizeCrossingSpans(table: TabularBlock, axis: TableAxis, index: number, change: 1 | -1) {
  const field = spanFields[axis];
  return tableCells.mapCells(table, (cell, position) => {
    const span = cell[field] ?? 1;
    // A span of 2 from column 0 crosses index 1 and grows to 3, but it ends before index 2 and
    // stays.
    const isCrossing = position[axis] < index && position[axis] + span > index;
    return isCrossing && !cell.hidden
      ? tableCells.changeCell(cell, { [field]: span + change })
      : cell;
  });
}

type Sizes = NonNullable<TabularBlock["columnWidths"]>;

function changeSizes(table: TabularBlock, axis: TableAxis, change: (sizes: Sizes) => Sizes) {
  const sizes = table[sizeFields[axis]];
  return sizes ? { ...table, [sizeFields[axis]]: change(sizes) } : table;
}
