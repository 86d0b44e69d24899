/*
 * Merges an operation on a table into its data and its shared content. Within the grid, rows and
 * columns come first, then the cells that depend on them, then spans and sizes. The other fields
 * and the elements beside the cells are merged as separate parts, and everything is put together
 * into one table. Only changes of the grid can be left waiting in the buffer.
 */
import type { ElementMap, TabularBlock } from "../../model/records/types.ts";
import { cellSpanNormalizer } from "../../model/tables/cellSpanNormalizer.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { mergePart } from "./operationParts.ts";
import { findIndexOf, findPlace } from "./positionSearch.ts";
import { type MsContext, structureMs } from "./StructureMs.ts";
import { mergeAxis, mergeSizes } from "./tabularAxisMs.ts";
import { mergeCells } from "./tabularCellsMs.ts";
import {
  initialTable,
  onlyCells,
  otherTableFields,
  TabKinds,
  withoutCells,
} from "./tabularContent.ts";
import { tabularOperations } from "./tabularOperations.ts";
import type { CellsOperation, ItemPosition, Maybe, TabKind, TabularContent } from "./types.ts";

/** Merges changes of a table. Rows, columns, cells and sizes are each found by their positions. */
export const tabularMs = structureMs<"tab", TabularBlock>(
  "tab",
  tabularOperations,
  ({ data, content, parent, op }, context) => {
    // A table that was never shared gets its content from the same method that the detector uses,
    // so positions made from indexes agree on both sides.
    const before = content ?? initialTable(data, parent, op.tk);
    // An operation without grid changes leaves the cells, their entries and the axes untouched.
    const cells = op.cEl && mergeGrid(data, before.cEl, op.cEl, op.tk, context);
    const others = mergePart(otherTableFields(data), before.oth, parent, op.oth, context);
    const beside = mergePart(withoutCells(data.elements), before.nEl, parent, op.nEl, context);
    const table = cells?.table ?? data;
    // A table is recognised by its first element, so the cells come first.
    const elements = op.nEl
      ? { ...onlyCells(table.elements), ...(beside.data as ElementMap) }
      : table.elements;
    return {
      data: { ...table, ...(others.data as object), elements },
      content: { cEl: cells?.content ?? before.cEl, oth: others.crdt, nEl: beside.crdt },
      buffer: { type: "tabu", cEl: cells?.waiting },
    };
  },
);

type Grid = TabularContent["cEl"];

function mergeGrid(
  data: TabularBlock,
  before: Grid,
  op: CellsOperation,
  kind: TabKind | undefined,
  context: MsContext,
): { table: TabularBlock; content: Grid; waiting: CellsOperation } {
  const rows = mergeAxis(before.rows, op.rows ?? []);
  const cols = mergeAxis(before.cols, op.cols ?? []);
  // Cells are found through the merged positions of both axes, so neither axis may be merged after
  // them.
  const cells = mergeCells(data, before.cells, op.cells ?? [], rows, cols, context);
  // The elements beside the cells are taken over unmerged here and follow the cells, to keep a
  // cell in first place.
  const table = {
    ...data,
    row: rows.positions.length,
    column: cols.positions.length,
    elements: { ...cells.elements, ...withoutCells(data.elements) },
  };
  const grid = { cells: cells.entries, rows: rows.positions, cols: cols.positions };
  const waiting = { rows: rows.waiting, cols: cols.waiting, cells: cells.waiting };
  // Entries store where a span ends, so its counts must be worked out anew whenever rows or
  // columns may have shifted.
  const spanned = TabKinds.support(kind, "cmerge") ? adjustSpans(table, grid) : table;
  // For kinds without sizes, rHs and cWs of the operation are not looked at.
  if (!TabKinds.support(kind, "csize")) return { table: spanned, content: grid, waiting };
  // Sizes are read from the old table, because the matches hold old indexes.
  const heights = mergeSizes("row", data, before.rHs, rows, op.rHs ?? []);
  const widths = mergeSizes("column", data, before.cWs, cols, op.cWs ?? []);
  return {
    table: { ...spanned, ...heights.sizes, ...widths.sizes },
    content: { ...grid, rHs: heights.versions, cWs: widths.versions },
    waiting: { ...waiting, rHs: heights.waiting, cWs: widths.waiting },
  };
}

/** A merged cell reaches to the row and column that it reached to before, wherever they are now. */
function adjustSpans(table: TabularBlock, { cells, rows, cols }: Grid): TabularBlock {
  const elements = { ...table.elements };
  cells.forEach((entries, row) => {
    entries.forEach(({ span }, column) => {
      const key = tabularKeys.getKeyFromRowCol(row, column);
      const editor = elements[key];
      if (!span || !editor) return;
      const rowSpan = countCovered(rows, span.rSpan, row);
      const colSpan = countCovered(cols, span.cSpan, column);
      // A cell whose counts already fit keeps its object.
      if (editor.rowSpan === rowSpan && editor.colSpan === colSpan) return;
      // The old counts are taken out first. Otherwise a cell that now covers only one row would
      // keep its former rowSpan, since an undefined count adds nothing.
      const { rowSpan: _rows, colSpan: _columns, ...cell } = editor;
      elements[key] = { ...cell, ...(rowSpan && { rowSpan }), ...(colSpan && { colSpan }) };
    });
  });
  return cellSpanNormalizer.normalizeCells({ ...table, elements });
}

/** Nothing for a cell that covers only its own row or column. */
function countCovered(
  positions: readonly ItemPosition[],
  last: Maybe<ItemPosition>,
  index: number,
): number | undefined {
  if (!last) return undefined;
  const place = findPlace(positions, last, (position) => position);
  const isThere = findIndexOf(positions, last) >= 0;
  // With rows A to D, a cell in row 1 that reaches D covers 3 - 1 + 1 = 3 rows. If D is deleted,
  // its place is still 3 but the last row covered is the one before, so the count is 2 - 1 + 1 =
  // 2.
  const count = (isThere ? place : place - 1) - index + 1;
  return count > 1 ? count : undefined;
}
