import { insertRowLike } from "../../editor-input/keys/insertRowLike.ts";
import type { CursorRoute, TabularBlock } from "../../model/records/types.ts";
import { spanFields, type TableAxis } from "../../model/tables/tableCells.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

/** A grid and the caret in it: `selected` is the route that enters one of its cells. */
export interface TabularState {
  readonly model: TabularBlock;
  readonly selected: CursorRoute;
}

type Keys = readonly string[] | undefined;
type EditAtCell = (table: TabularBlock, key: string) => TabularBlock;
type RemoveCells = (table: TabularBlock, keys: readonly string[]) => TabularBlock;

/**
 * The row and column commands of grids, for the cell of the caret or the selected ones: beside these
 * come as many rows or columns as they fill. Where no caret move is asked for, `selected` comes back
 * as it was. After a removal the grid may have no row or column left.
 */
export const tabularRowColumnOps = {
  insertRowAbove: (state: TabularState, keys?: Keys) =>
    insertBefore(state, "row", (table, key) => insertRowLike(table, key, "above"), keys),
  insertColumnOnLeft: (state: TabularState, keys?: Keys) =>
    insertBefore(state, "column", tableOps.insertColumnOnLeft, keys),
  insertRowBelow: (state: TabularState, movesCaret = false, keys?: Keys) =>
    insertBehind(state, "row", insertRowLike, movesCaret, keys),
  insertColumnOnRight: (state: TabularState, movesCaret = false, keys?: Keys) =>
    insertBehind(state, "column", tableOps.insertColumnOnRight, movesCaret, keys),

  removeCurrentRow: (state: TabularState, keys?: Keys) => remove(state, tableOps.removeRows, keys),
  removeCurrentColumn: (state: TabularState, keys?: Keys) =>
    remove(state, tableOps.removeColumns, keys),
};

/** The key of the first cell names the new one, since the old one has moved on. */
function insertBefore(state: TabularState, axis: TableAxis, edit: EditAtCell, keys: Keys) {
  const { count, first } = findExtent(state, axis, keys);
  return { model: repeat(edit, state.model, first, count), selected: enterCell(state, first) };
}

/** The new row or column lies behind all that a merged cell covers. */
function insertBehind(
  state: TabularState,
  axis: TableAxis,
  edit: EditAtCell,
  movesCaret: boolean,
  keys: Keys,
): TabularState {
  const { count, end, last } = findExtent(state, axis, keys);
  const place = { ...tabularKeys.getTabularCellIndexFromKey(last), [axis]: end };
  return {
    model: repeat(edit, state.model, last, count),
    selected: movesCaret
      ? enterCell(state, tabularKeys.getKeyFromRowCol(place.row, place.column))
      : state.selected,
  };
}

/** The outer cells, where they end, and how many rows or columns are asked for. */
function findExtent({ model, selected }: TabularState, axis: TableAxis, keys: Keys) {
  // What a merged cell covers is no place for the caret.
  const cells = (keys ?? [selected.key ?? "0_0"]).filter((key) => !model.elements[key]?.hidden);
  const startOf = (key: string) => tabularKeys.getTabularCellIndexFromKey(key)[axis];
  const endOf = (key: string) => startOf(key) + (model.elements[key]?.[spanFields[axis]] ?? 1);
  const [start, end] = [Math.min(...cells.map(startOf)), Math.max(...cells.map(endOf))];
  return {
    first: cells.find((key) => startOf(key) === start) ?? "0_0",
    last: cells.find((key) => endOf(key) === end) ?? "0_0",
    end,
    count: keys ? end - start : 1,
  };
}

const repeat = (edit: EditAtCell, table: TabularBlock, key: string, count: number): TabularBlock =>
  Array.from({ length: count }).reduce<TabularBlock>((grown) => edit(grown, key), table);

const enterCell = ({ selected }: TabularState, key: string): CursorRoute => ({
  ...selected,
  key,
  selected: { lineIndex: 0, charIndex: 0 },
});

function remove(
  { model, selected }: TabularState,
  edit: RemoveCells,
  keys: Keys = [selected.key ?? "0_0"],
): TabularState {
  const rest = edit(model, keys);
  if (rest.row < 1 || rest.column < 1) return { model: rest, selected };
  return {
    model: rest,
    selected: tableOps.findSafeCursorBackward(rest, selected, keys[0] ?? "0_0"),
  };
}
