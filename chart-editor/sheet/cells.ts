// The texts of a spreadsheet, row by row. Every change gives new rows where something changed and keeps
// the others, by which the grid and the formulas know what to do.

export type Cells = readonly (readonly string[])[];

export interface CellPosition {
  readonly row: number;
  readonly column: number;
}

/** Both corners belong to it. */
export interface CellRange {
  readonly top: number;
  readonly left: number;
  readonly bottom: number;
  readonly right: number;
}

/** There is always room to write in. */
const leastRows = 200;
const leastColumns = 15;

export const cells = {
  /** Also makes all rows equally long. */
  fill(rows: readonly (readonly unknown[])[]): Cells {
    const width = Math.max(leastColumns, ...rows.map((row) => row.length));
    const height = Math.max(leastRows, rows.length);
    return Array.from({ length: height }, (_, row) =>
      Array.from({ length: width }, (_, column) => String(rows[row]?.[column] ?? "")),
    );
  },

  /** Below the last text there is a row for the next one, or it would be typed over the last. */
  leaveRoom(sheet: Cells): Cells {
    const last = sheet.at(-1) ?? [];
    return last.some(Boolean) ? [...sheet, last.map(() => "")] : sheet;
  },

  /** Writes a block of texts; the spreadsheet grows where it reaches over the edge. */
  write(sheet: Cells, { column: left, row: top }: CellPosition, block: Cells): Cells {
    const width = Math.max(0, ...block.map((row) => row.length));
    const isInside = top + block.length <= sheet.length && left + width <= (sheet[0]?.length ?? 0);
    const grown = isInside
      ? sheet
      : cells.fill(
          Array.from({ length: Math.max(sheet.length, top + block.length) }, (_, row) => [
            ...(sheet[row] ?? []),
            ...Array(Math.max(0, left + width - (sheet[0]?.length ?? 0))).fill(""),
          ]),
        );
    return replaceRows(grown, top, block.length, (row, rowIndex) => {
      const texts = block[rowIndex - top] as readonly string[];
      return row.toSpliced(left, texts.length, ...texts);
    });
  },

  clear: (sheet: Cells, { bottom, left, right, top }: CellRange): Cells =>
    replaceRows(sheet, top, bottom - top + 1, (row) =>
      row.map((text, column) => (column >= left && column <= right ? "" : text)),
    ),

  read: (sheet: Cells, { bottom, left, right, top }: CellRange): Cells =>
    sheet.slice(top, bottom + 1).map((row) => row.slice(left, right + 1)),

  rangeOf: (a: CellPosition, b: CellPosition): CellRange => ({
    top: Math.min(a.row, b.row),
    left: Math.min(a.column, b.column),
    bottom: Math.max(a.row, b.row),
    right: Math.max(a.column, b.column),
  }),

  /** The used part. */
  cut(sheet: Cells): Cells {
    const { nOfCol, nOfRow } = cells.findExistinDataSize(sheet);
    return sheet.slice(0, nOfRow).map((row) => row.slice(0, nOfCol));
  },

  /** Up to the last row and the last column with a text. Some programs leave a zero character in
   * emptied cells. */
  findExistinDataSize(sheet: Cells): { readonly nOfRow: number; readonly nOfCol: number } {
    let [nOfRow, nOfCol] = [0, 0];
    for (const [index, row] of sheet.entries()) {
      const last = row.findLastIndex((text) => text !== "" && text !== "\0");
      if (last < 0) continue;
      nOfRow = index + 1;
      nOfCol = Math.max(nOfCol, last + 1);
    }
    return { nOfRow, nOfCol };
  },
};

function replaceRows(
  sheet: Cells,
  top: number,
  count: number,
  change: (row: readonly string[], index: number) => readonly string[],
): Cells {
  return sheet.map((row, index) => {
    if (index < top || index >= top + count) return row;
    const next = change(row, index);
    return next.every((text, column) => text === row[column]) ? row : next;
  });
}
