import { immutableUpdate } from "../records/immutableUpdate.ts";
import type { TabularBlock } from "../records/types.ts";
import { hiddenColumnWidths } from "./hiddenColumnWidths.ts";
import type { TableBehavior } from "./tableBehaviors.ts";
import { spanFields, type TableAxis, tableCells } from "./tableCells.ts";

const sizeFields = { row: "rowHeights", column: "columnWidths" } as const;

/** Merged cells grow and shrink with the grid, and sizes stay with their rows and columns. */
export const mergeableTableBehavior: TableBehavior = {
  handleInsert: (table, axis, index) =>
    changeSizes(resizeCrossingSpans(table, axis, index, 1), axis, (sizes) =>
      immutableUpdate.insert(sizes, index, null),
    ),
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

/** Changes the merged cells that begin before the index and reach beyond it. */
function resizeCrossingSpans(table: TabularBlock, axis: TableAxis, index: number, change: 1 | -1) {
  const field = spanFields[axis];
  return tableCells.mapCells(table, (cell, position) => {
    const span = cell[field] ?? 1;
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
