// The spreadsheet of a chart as columns of values. The page and the chart editor read formulas each in
// their own way; all else is the same for both.

import type { CellText, CellValue, ColumnValues, SpreadsheetSource } from "./types.ts";

type Rows = SpreadsheetSource["data"];

export const spreadsheetColumns = {
  /** "A" for 0, "AA" for 26: there is no digit for zero. */
  getColumnName(columnIndex: number): string {
    const rest = Math.floor(columnIndex / 26);
    const letter = String.fromCharCode(65 + (columnIndex % 26));
    return rest === 0 ? letter : spreadsheetColumns.getColumnName(rest - 1) + letter;
  },

  getCellName: (rowIndex: number, columnIndex: number): string =>
    `${spreadsheetColumns.getColumnName(columnIndex)}${rowIndex + 1}`,

  isFormula: (cell: CellText): boolean => toText(cell).trim().startsWith("="),

  /** The chart engine also draws "1,204" and "49.8%". */
  isNumber(text: string): boolean {
    const value = spreadsheetColumns.readValue(text);
    return Number.isFinite(Number(value)) || /^\s*[-+]?[\d.,]+\s*%?\s*$/.test(value);
  },

  /** That of "11.29±0.02" is measured, and what follows is its error. */
  readValue: (text: string): string =>
    text.replace(/^(\s*[-+]?[\d.,]+(?:e[-+]?\d+)?)\s*±\s*[\d.,]+(?:e[-+]?\d+)?\s*$/i, "$1"),

  /** How many rows a column fills, and whether it has nothing but numbers. */
  getRowInfo(rows: Rows, rowCount: number, columnIndex: number) {
    let count = 0;
    let isAllNumber = true;
    for (let index = 0; index < rowCount; index++) {
      const text = toText(rows[index]?.[columnIndex]);
      if (text === "") continue;
      count = index + 1;
      isAllNumber &&= !Number.isNaN(Number(text));
    }
    return { count, isAllNumber };
  },

  /** What is empty below a column's last cell isn't part of it. */
  read(
    { data }: SpreadsheetSource,
    readCell: (
      cell: CellText,
      isAllNumber: boolean,
      position: { readonly row: number; readonly column: number },
    ) => CellValue,
  ): ColumnValues {
    const columns = (data[0] ?? []).map((_, column) => {
      const { count, isAllNumber } = spreadsheetColumns.getRowInfo(data, data.length, column);
      const values = data
        .slice(0, count)
        .map((cells, row) => readCell(cells[column], isAllNumber, { row, column }));
      return [spreadsheetColumns.getColumnName(column), values] as const;
    });
    return Object.fromEntries(columns);
  },

  /** An empty cell is a gap, also among numbers: a value that wasn't measured isn't 0. */
  readPlainCell(cell: CellText, isAllNumber: boolean): CellValue {
    const text = toText(cell);
    if (text.trim() === "") return undefined;
    return isAllNumber ? Number.parseFloat(text.trim()) : text;
  },
};

const toText = (cell: CellText): string => String(cell ?? "");
