import { spreadsheetColumns } from "./spreadsheetColumns.ts";
import type { CalculatedMap, CellValue, ChartDataSources, SpreadsheetSource } from "./types.ts";

/** Reads the spreadsheet of a stored chart, whose formulas were computed by the chart editor. */
export const spreadsheetSourceConverter = {
  spreadsheetToDataSources(
    source: SpreadsheetSource,
    calculatedMap: CalculatedMap = {},
  ): ChartDataSources {
    const dataSources = spreadsheetColumns.read(source, (cell, isAllNumber, position) => {
      const name = spreadsheetColumns.getCellName(position.row, position.column);
      const calculated = Object.hasOwn(calculatedMap, name) ? calculatedMap[name] : undefined;
      if (isValue(calculated)) return calculated;
      if (spreadsheetColumns.isFormula(cell)) return undefined;
      return spreadsheetColumns.readPlainCell(cell, isAllNumber);
    });
    const names = Object.keys(dataSources);
    return { dataSources, dataSourceOptions: names.map((value) => ({ value, label: value })) };
  },
};

/** A computed zero is one, and not a gap. */
const isValue = (calculated: CellValue | null): boolean => (calculated ?? "") !== "";
