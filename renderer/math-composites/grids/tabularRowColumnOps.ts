import type { CursorRoute, TabularBlock } from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

/** A grid and the caret in it: `selected` is the route that enters one of its cells. */
export interface TabularState {
  readonly model: TabularBlock;
  readonly selected: CursorRoute;
}

type CaretStep = readonly [rows: number, columns: number];
type EditAtCell = (table: TabularBlock, key: string) => TabularBlock;
type RemoveCells = (table: TabularBlock, keys: readonly string[]) => TabularBlock;

/**
 * The row and column commands of grids, beside the cell of the caret. Where no caret move is asked
 * for, `selected` comes back as it was. After a removal the grid may have no row or column left.
 */
export const tabularRowColumnOps = {
  // The key of the caret's cell names the new cell, since the old one has moved on.
  insertRowAbove: (state: TabularState) => insert(state, tableOps.insertNewRowAbove, [0, 0]),
  insertColumnOnLeft: (state: TabularState) => insert(state, tableOps.insertColumnOnLeft, [0, 0]),
  insertRowBelow: (state: TabularState, movesCaret = false) =>
    insert(state, tableOps.insertNewRowBelow, movesCaret ? behindCell(state, "row") : undefined),
  insertColumnOnRight: (state: TabularState, movesCaret = false) =>
    insert(
      state,
      tableOps.insertColumnOnRight,
      movesCaret ? behindCell(state, "column") : undefined,
    ),

  removeCurrentRow: (state: TabularState, keys?: readonly string[]) =>
    remove(state, tableOps.removeRows, keys),
  removeCurrentColumn: (state: TabularState, keys?: readonly string[]) =>
    remove(state, tableOps.removeColumns, keys),
};

/** The new row or column lies behind all that a merged cell covers. */
function behindCell({ model, selected }: TabularState, axis: "row" | "column"): CaretStep {
  const cell = model.elements[selected.key ?? "0_0"];
  return axis === "row" ? [cell?.rowSpan ?? 1, 0] : [0, cell?.colSpan ?? 1];
}

function insert(
  { model, selected }: TabularState,
  edit: EditAtCell,
  caretStep: CaretStep | undefined,
): TabularState {
  const key = selected.key ?? "0_0";
  const grown = edit(model, key);
  if (!caretStep) return { model: grown, selected };
  const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
  const cell = tabularKeys.getKeyFromRowCol(row + caretStep[0], column + caretStep[1]);
  return {
    model: grown,
    selected: { ...selected, key: cell, selected: { lineIndex: 0, charIndex: 0 } },
  };
}

function remove(
  { model, selected }: TabularState,
  edit: RemoveCells,
  keys: readonly string[] = [selected.key ?? "0_0"],
): TabularState {
  const rest = edit(model, keys);
  if (rest.row < 1 || rest.column < 1) return { model: rest, selected };
  return {
    model: rest,
    selected: tableOps.findSafeCursorBackward(rest, selected, keys[0] ?? "0_0"),
  };
}
