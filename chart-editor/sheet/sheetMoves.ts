/*
 * Turns a key and a cell into the cell that the selection goes to. A table gives the step for the
 * key, and the sum of cell and step is clamped to the sheet, so the infinite steps of Home and End
 * land on its first or last column.
 */
import { clamp } from "../../renderer/model/geometry/clamp.ts";
import type { CellPosition, Cells } from "./cells.ts";

const page = 12;

const steps: Readonly<Record<string, readonly [rows: number, columns: number]>> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
  PageUp: [-page, 0],
  PageDown: [page, 0],
  Home: [0, -Infinity],
  End: [0, Infinity],
};

export const sheetMoves = {
  isMove: (key: string): boolean => key in steps,

  /** Ctrl goes on to the end of the filled cells, or of the empty ones before the next filled one. */
  move(sheet: Cells, { column, row }: CellPosition, key: string, isFar = false): CellPosition {
    const [rows, columns] = steps[key] ?? [0, 0];
    const target = sheetMoves.limit(sheet, { row: row + rows, column: column + columns });
    // Page steps, Home and End go no further with Ctrl than without it.
    if (!isFar || Math.abs(rows + columns) !== 1) return target;
    const isFilled = (at: CellPosition) => Boolean(sheet[at.row]?.[at.column]);
    const next = (at: CellPosition) =>
      sheetMoves.limit(sheet, { row: at.row + rows, column: at.column + columns });
    const isEnd = (at: CellPosition) => next(at).row === at.row && next(at).column === at.column;
    let at = target;
    // In a column of 1, 2, empty, 4, Ctrl+Down stops at 2, and from there at 4.
    if (isFilled({ row, column }) && isFilled(at)) {
      while (!isEnd(at) && isFilled(next(at))) at = next(at);
    } else {
      while (!isEnd(at) && !isFilled(at)) at = next(at);
    }
    return at;
  },

  limit: (sheet: Cells, { column, row }: CellPosition): CellPosition => ({
    row: clamp(row, 0, sheet.length - 1),
    column: clamp(column, 0, (sheet[0]?.length ?? 1) - 1),
  }),
};
