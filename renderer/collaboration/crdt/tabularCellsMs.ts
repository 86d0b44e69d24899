/*
 * Rebuilds the cells of a table for its merged rows and columns. Old cells are first laid out by
 * the matches of both axes, then whole cells are put, gaps are filled with empty cells, and only
 * then are changes inside cells merged. The finished grid is split into shared entries and into
 * elements under their new keys. Changes whose row, column or cell is not there yet are returned
 * as waiting.
 */
import type { EditorModel, ElementMap, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { compareSiteOperation, maxSiteOperation, siteOperationOfItem } from "./crdtIdentifiers.ts";
import { mergePart } from "./operationParts.ts";
import { findIndexOf } from "./positionSearch.ts";
import type { MsContext } from "./StructureMs.ts";
import type { MergedAxis } from "./tabularAxisMs.ts";
import type {
  CellEntry,
  CellPut,
  CellUpdate,
  ItemPosition,
  MapNode,
  TabularContent,
} from "./types.ts";

/** Moves the cells to where their rows and columns are now, and merges changes of them. */
export function mergeCells(
  data: TabularBlock,
  before: TabularContent["cEl"]["cells"],
  ops: readonly (CellPut | CellUpdate)[],
  rows: MergedAxis,
  cols: MergedAxis,
  context: MsContext,
): { entries: CellEntry[][]; elements: ElementMap; waiting: (CellPut | CellUpdate)[] } {
  // With row matches 0, -1 and 1, the old second row lands in third place and the new row between
  // them starts without entries.
  const grid = rows.matches.map((row) =>
    cols.matches.map(
      (column): Partial<Cell> => ({
        entry: before[row]?.[column],
        editor: data.elements[tabularKeys.getKeyFromRowCol(row, column)],
      }),
    ),
  );
  const waiting: (CellPut | CellUpdate)[] = [];
  const apply = <O extends CellPut | CellUpdate>(
    operations: readonly O[],
    change: (cell: Partial<Cell>, operation: O) => Partial<Cell> | "wait",
  ) => {
    for (const operation of operations) {
      const row = grid[findIndexOf(rows.positions, operation.row)];
      const column = findIndexOf(cols.positions, operation.col);
      const cell = row?.[column];
      // A change waits if its row or column is missing, or if the change itself asks for it.
      const changed = cell ? change(cell, operation) : "wait";
      if (changed === "wait") waiting.push(operation);
      else if (row) row[column] = changed;
    }
  };
  apply(
    ops.filter((each) => each.type === "cep"),
    putCell,
  );
  // Where somebody's new row meets somebody else's new column, nobody has put a cell. Everyone
  // makes the same one.
  grid.forEach((row, rowIndex) => {
    row.forEach(({ entry, editor }, column) => {
      const [rowPosition, columnPosition] = [rows.positions[rowIndex], cols.positions[column]];
      // Puts have run by now, so an empty cell never takes the place of one that was put. The
      // updates below rely on every cell having an entry and an editor.
      const empty = emptyCell(rowPosition as ItemPosition, columnPosition as ItemPosition);
      row[column] = { entry: entry ?? empty.entry, editor: editor ?? empty.editor };
    });
  });
  apply(
    ops.filter((each) => each.type === "ceu"),
    (cell, operation) => updateCell(cell as Cell, operation, context),
  );
  const elements: { [key: string]: EditorModel | undefined } = {};
  grid.forEach((row, rowIndex) => {
    row.forEach(({ editor }, column) => {
      elements[tabularKeys.getKeyFromRowCol(rowIndex, column)] = editor;
    });
  });
  return {
    entries: grid.map((row) => row.map(({ entry }) => entry as CellEntry)),
    elements,
    waiting,
  };
}

interface Cell {
  readonly entry: CellEntry;
  readonly editor: EditorModel;
}

/**
 * The latest put wins, and an older one leaves the cell as it is. The new entry carries no inner
 * state, because that belonged to the replaced editor.
 */
function putCell(cell: Partial<Cell>, { ca, vl, span }: CellPut): Partial<Cell> {
  // A place without an entry counts as older than any put.
  const age = cell.entry ? compareSiteOperation(cell.entry.si, ca) : -1;
  // The same put again would undo what was written since.
  if (age > 0 || (age === 0 && cell.editor?.id === vl.id)) return cell;
  return { entry: span ? { si: ca, span } : { si: ca }, editor: vl };
}

function updateCell(
  cell: Cell,
  { si, ca, vl: op, span }: CellUpdate,
  context: MsContext,
): Cell | "wait" {
  const { entry, editor } = cell;
  const age = compareSiteOperation(entry.si, si);
  // The update names the put it builds on. If the cell was put anew since, the update has lost its
  // target and is dropped; if that put has not arrived yet, the update waits.
  if (age !== 0) return age > 0 ? cell : "wait";
  const merged = mergePart<MapNode>(editor, entry.vl, entry.si, op, context);
  // The span has its own version, so it is decided apart from the content. With equal versions the
  // present span stays.
  const isSpanLater = span && (!entry.span || compareSiteOperation(entry.span.ca, ca) < 0);
  return {
    entry: { ...entry, vl: merged.crdt, span: isSpanLater ? span : entry.span },
    editor: merged.data as EditorModel,
  };
}

function emptyCell(row: ItemPosition, column: ItemPosition): Cell {
  // Ids come from the positions alone, so they agree wherever the cell is made. A row with lamport
  // 7 and identifiers 3 and 4, and a column with 9 and 2, give n7_3_4__9_2, and its line ends in
  // __0.
  const id = `n${nameOf(row)}__${nameOf(column)}`;
  // The later of the two inserts serves as the version, which again depends on nothing but the
  // positions.
  return {
    entry: { si: maxSiteOperation(siteOperationOfItem(row), siteOperationOfItem(column)) },
    editor: { id, lines: [{ id: `${id}__0`, blocks: [] }] },
  };
}

const nameOf = ([lamport, identifiers]: ItemPosition): string =>
  [lamport, ...identifiers].join("_");
