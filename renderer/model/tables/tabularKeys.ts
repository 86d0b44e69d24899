/*
 * Translates between cell keys and numeric positions, so that steps, filters and rectangles become
 * arithmetic on row and column numbers. No state is kept and no table is changed: keys or elements
 * go in, and new strings, arrays or index objects come out. Parsing doesn't validate, so keys that
 * may name other elements must pass the format test first.
 */
import type { ElementMap } from "../records/types.ts";

// Tables keep their cells among the elements of the composite, one per grid position, under the
// key "row_column". Other elements, such as a caption, may stand beside them.

export interface CellIndex {
  readonly row: number;
  readonly column: number;
}

/** The bounding rectangle of some cell keys. */
export interface CellKeyRange {
  readonly minRow: number;
  readonly minCol: number;
  readonly maxRow: number;
  readonly maxCol: number;
}

/**
 * While either size is undefined, `isOutsideGrid` reports no key as outside.
 */
interface Grid {
  readonly row: number | undefined;
  readonly column: number | undefined;
}

interface WithElements {
  readonly elements: ElementMap;
}

/** Reads cell keys and computes with them. */
export const tabularKeys = {
  isKeyInTabularFormat,
  getKeyFromRowCol,
  getTabularCellIndexFromKey,
  // The counts are exclusive bounds: in 2 rows and 3 columns, "1_2" gives its index, but "2_0"
  // gives undefined.
  isKeyInRange(key: string, rowCount: number, columnCount: number): CellIndex | undefined {
    if (!isKeyInTabularFormat(key)) return undefined;
    const index = getTabularCellIndexFromKey(key);
    return index.row < rowCount && index.column < columnCount ? index : undefined;
  },

  /** A table that has shrunk may keep cells outside its grid; they don't count. */
  isOutsideGrid: (key: string, { column, row }: Partial<Grid>): boolean =>
    row != null &&
    column != null &&
    isKeyInTabularFormat(key) &&
    !tabularKeys.isKeyInRange(key, row, column),

  getAllValidTabularKeys,
  getAllKeysFromRow: (table: WithElements, row: number): string[] =>
    getAllValidTabularKeys(table).filter((key) => getTabularCellIndexFromKey(key).row === row),

  getMinMaxTabularKeyIndex,
  /** Every key of the rectangle, row by row. */
  getKeysOfRange,
  // The corner may be neither of the two keys: "0_3" and "2_1" give "0_1".
  getTabularMinKey(a: string, b: string): string {
    const { minRow, minCol } = getMinMaxTabularKeyIndex([a, b]);
    return getKeyFromRowCol(minRow, minCol);
  },

  nextRowFormKey: (key: string): string => moveKey(key, 1, 0),
  // Wraps to the next row; the last cell returns its own key, so an unchanged result means the
  // end.
  nextCell(key: string, rowCount: number, columnCount: number): string {
    const { row, column } = getTabularCellIndexFromKey(key);
    if (column + 1 < columnCount) return getKeyFromRowCol(row, column + 1);
    return row + 1 < rowCount ? getKeyFromRowCol(row + 1, 0) : key;
  },
  // Wrapping back needs only the width: with 3 columns, "1_0" leads to "0_2".
  previousCell(key: string, _rowCount: number, columnCount: number): string {
    const { row, column } = getTabularCellIndexFromKey(key);
    if (column > 0) return getKeyFromRowCol(row, column - 1);
    return row > 0 ? getKeyFromRowCol(row - 1, columnCount - 1) : key;
  },
};

function isKeyInTabularFormat(key: string): boolean {
  return /^[0-9]+_[0-9]+$/.test(key);
}

function getKeyFromRowCol(row: number, column: number): string {
  return `${row}_${column}`;
}

/**
 * A key such as "caption" yields NaN, which makes every later comparison false.
 */
function getTabularCellIndexFromKey(key: string): CellIndex {
  const [row, column] = key.split("_");
  return { row: Number.parseInt(row ?? "", 10), column: Number.parseInt(column ?? "", 10) };
}

function getAllValidTabularKeys({ elements }: WithElements): string[] {
  return Object.keys(elements).filter(isKeyInTabularFormat);
}

function getMinMaxTabularKeyIndex(keys: readonly string[]): CellKeyRange {
  // Without keys the minimum stays above the maximum, so `getKeysOfRange` then returns an empty
  // list.
  const range = { minRow: 999, minCol: 999, maxRow: 0, maxCol: 0 };
  for (const key of keys) {
    const { row, column } = getTabularCellIndexFromKey(key);
    range.minRow = Math.min(range.minRow, row);
    range.minCol = Math.min(range.minCol, column);
    range.maxRow = Math.max(range.maxRow, row);
    range.maxCol = Math.max(range.maxCol, column);
  }
  return range;
}

/**
 * Both ends are inclusive. The top left key must come first, because `mergeCells` takes it as the
 * anchor.
 */
function getKeysOfRange({ minRow, minCol, maxRow, maxCol }: CellKeyRange): string[] {
  const keys: string[] = [];
  for (let row = minRow; row <= maxRow; row += 1) {
    for (let column = minCol; column <= maxCol; column += 1) {
      keys.push(getKeyFromRowCol(row, column));
    }
  }
  return keys;
}

function moveKey(key: string, rows: number, columns: number): string {
  const { row, column } = getTabularCellIndexFromKey(key);
  // A negative index would put a minus sign into the key, which the format test rejects.
  return getKeyFromRowCol(Math.max(0, row + rows), Math.max(0, column + columns));
}
