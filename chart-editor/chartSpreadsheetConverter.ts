/*
 * Turns the sheet into one list of values for each column, with options for the column pickers.
 * Plain cells are read directly, while formula cells take the value the grid has computed.
 */
import { spreadsheetColumns } from "../renderer/plot/charts/spreadsheetColumns.ts";
import type {
  CalculatedMap,
  CellValue,
  ChartDataSources,
  SpreadsheetSource,
} from "../renderer/plot/charts/types.ts";
import type { CellPosition } from "./sheet/cells.ts";

interface FormulaValues {
  getProcessedValue(position: CellPosition): CellValue;
}

/** Reads the spreadsheet as it is edited. The values of its formulas are kept, for the notebook draws
 * the chart without computing them. */
export const chartSpreadsheetConverter = {
  spreadsheetToDataSources(
    source: SpreadsheetSource,
    grid: FormulaValues,
  ): ChartDataSources & { readonly calculatedMap: CalculatedMap } {
    const calculatedMap: Record<string, CellValue> = {};
    const dataSources = spreadsheetColumns.read(source, (cell, isAllNumber, position) => {
      if (!spreadsheetColumns.isFormula(cell)) {
        return spreadsheetColumns.readPlainCell(cell, isAllNumber);
      }
      const value = grid.getProcessedValue(position);
      // Zero and false are kept; an empty result leaves the cell without data and without an entry
      // in calculatedMap.
      if (value === undefined || value === "") return undefined;
      calculatedMap[spreadsheetColumns.getCellName(position.row, position.column)] = value;
      return value;
    });
    // By now read has visited the cells, so calculatedMap, which the callback fills on the side,
    // is complete.
    const names = Object.keys(dataSources);
    return {
      dataSources,
      dataSourceOptions: names.map((value) => ({ value, label: `Column: ${value}` })),
      calculatedMap,
    };
  },
};
