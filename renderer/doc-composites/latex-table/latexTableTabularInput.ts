/*
 * Turns a stored table into the input of the LaTeX writer by collecting its cells row by row,
 * passing on its rules and table width and filling in a width for every column.
 */
import type {
  ColumnAlign,
  TabularInput,
  TabularInputCell,
} from "../../conversion/writing/tabularLatexStructure.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import type { LatexTableBlock } from "./latexTableBlock.ts";

/** Hands a `\latex-table` to the writer of LaTeX tables. */
export const latexTableTabularInput = {
  toInputTabular(table: LatexTableBlock): TabularInput {
    const { column, columnWidths, hLines = [], row, tableWidth, vLines = [] } = table;
    const cells: TabularInputCell[][] = Array.from({ length: row }, () => []);
    tableCells.cellLoop(table, ({ colSpan, editor, hidden, rIndex, rowSpan }) => {
      // A cell without an alignment is centred, and a justified one is handed over as
      // left-aligned. Covered cells are pushed as well, marked by `hidden`.
      const align = (editor?.style?.align ?? "center") as ColumnAlign | "justify";
      cells[rIndex]?.push({
        rowSpan: rowSpan || 1,
        colSpan: colSpan || 1,
        hidden,
        data: editor ?? { id: "", lines: [] },
        align: align === "justify" ? "left" : align,
      });
    });
    return {
      row,
      column,
      cells,
      hLines,
      vLines,
      tableWidth,
      columnWidths: Array.from({ length: column }, (_, index) => columnWidths?.[index] ?? "auto"),
    };
  },
};
