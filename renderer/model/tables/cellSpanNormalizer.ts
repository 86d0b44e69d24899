/*
 * Repairs the spans and hidden flags of a table in two passes. The first shortens spans that reach
 * too far, the second derives from the shortened spans which cells are covered. A table without
 * spans or hidden cells comes back as the same object.
 */
import type { EditorModel, TabularBlock } from "../records/types.ts";
import { spanFields, type TableAxis, tableCells } from "./tableCells.ts";
import type { CellIndex } from "./tabularKeys.ts";

/** Brings merged cells back into the grid. It expects a cell at every position. */
export const cellSpanNormalizer = {
  /** Spans end at the grid's edge and before the next merged cell; what they cover is hidden. */
  normalizeCells<T extends TabularBlock>(table: T): T {
    const isPlain = (cell: EditorModel | undefined) =>
      !cell?.colSpan && !cell?.rowSpan && !cell?.hidden;
    if (Object.values(table.elements).every(isPlain)) return table;

    const clamped = tableCells.mapCells(table, (cell, index) =>
      clampSpan(table, clampSpan(table, cell, index, "column"), index, "row"),
    );
    // This must read the clamped table, so that cells released by a shortened span become visible
    // again.
    const covered = tableCells.findCoveringAnchors(clamped);
    return tableCells.mapCells(clamped, (cell, _index, key) =>
      covered.has(key) === (cell.hidden === true)
        ? cell
        : tableCells.changeCell(cell, { hidden: covered.has(key) }),
    );
  },
};

function clampSpan(table: TabularBlock, cell: EditorModel, index: CellIndex, axis: TableAxis) {
  const span = cell[spanFields[axis]] ?? 1;
  if (span <= 1) return cell;
  const possible = countPossibleSpan(table, index, axis);
  return span <= possible ? cell : tableCells.changeCell(cell, { [spanFields[axis]]: possible });
}

/**
 * With 5 columns, a cell in column 1 and another merged cell in column 3, the loop stops at 3 and
 * leaves a span of 2.
 */
function countPossibleSpan(table: TabularBlock, index: CellIndex, axis: TableAxis): number {
  let end = index[axis] + 1;
  for (; end < table[axis]; end += 1) {
    const next =
      axis === "row"
        ? tableCells.getCellInfo(table, end, index.column).editor
        : tableCells.getCellInfo(table, index.row, end).editor;
    if (next?.colSpan || next?.rowSpan) break;
  }
  return end - index[axis];
}
