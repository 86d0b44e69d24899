/*
 * Turns a table of the document model into LaTeX by way of a plain grid. The grid records each
 * cell's spans and which sections of the lines around it are drawn; `tabularLatexStructure` lays
 * it out, and `tabularLatexWriter` writes the result. Between those two steps the columns get
 * their shares of the line width, which has to wait for the layout because the widths replace the
 * alignments chosen there.
 */
import type { TableRuleLine } from "../../model/records/types.ts";
import type { TableBlock, TableCellStyle } from "../../model/tables/tableBlock.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import type { ConvertOptions, LatexWriter } from "../../symbols/types.ts";
import { writeFloat } from "./latexFloats.ts";
import {
  type CellData,
  type CellEntry,
  type TabularInput,
  type TabularInputCell,
  type TabularLatexStructure,
  tabularLatexStructure,
} from "./tabularLatexStructure.ts";
import { tabularLatexWriter } from "./tabularLatexWriter.ts";

export interface TableLatexOptions {
  /** Of the columns against the table, which add up to 1. */
  readonly columnShares: readonly number[];
  /** Inside another table LaTeX takes the bare grid only. */
  readonly isNestedTable: boolean;
}

/** Writes a table as a `table` environment, with its columns in the proportions of the page. */
export const tableLatexWriter = {
  toLatex(
    table: TableBlock,
    options: ConvertOptions,
    converter: LatexWriter,
    { columnShares, isNestedTable }: TableLatexOptions,
  ): string {
    const structure = tabularLatexStructure.toLatexStructure(toInputTabular(table));
    const sized = assignColumnWidths(structure, columnShares);
    const body = tabularLatexWriter.toLatex(sized, converter, options);
    // A caption needs the float writer, so a nested table that has one is not written bare.
    const isBare = isNestedTable && !table.elements.caption;
    const outer = { ...options, inTable: isNestedTable };
    return isBare ? body : writeFloat("table", table, body, outer, converter);
  },

  toInputTabular,
};

function toInputTabular(table: TableBlock): TabularInput {
  const cells: TabularInputCell[][] = Array.from({ length: table.row }, () => []);
  const hLines = createFlags(table.row + 1, table.column);
  const vLines = createFlags(table.column + 1, table.row);
  tableCells.cellLoop(table, ({ cIndex, colSpan, editor, hidden, rIndex, rowSpan }) => {
    const data = editor ?? { id: "", lines: [] };
    // The layout takes a cell's place in its row for its column. So the loop has to pass through a
    // row from left to right, and hidden cells are pushed too.
    cells[rIndex]?.push({ rowSpan, colSpan, hidden, data, align: "left" });
    if (hidden) return;
    const border = (editor?.style as TableCellStyle | undefined)?.border ?? 15;
    const [bottom, right] = [rIndex + rowSpan, cIndex + colSpan];
    if (border & 1) vLines[cIndex]?.fill(true, rIndex, bottom);
    if (border & 4) vLines[right]?.fill(true, rIndex, bottom);
    if (border & 2) hLines[rIndex]?.fill(true, cIndex, right);
    if (border & 8) hLines[bottom]?.fill(true, cIndex, right);
  });
  return {
    cells,
    row: table.row,
    column: table.column,
    hLines: hLines.map(toRule),
    vLines: vLines.map((flags, line) => toRule(ignoreMergedRows(flags, line, cells))),
    columnWidths: new Array<"auto">(table.column).fill("auto"),
    tableWidth: "grow",
  };
}

function createFlags(lines: number, sections: number): boolean[][] {
  return Array.from({ length: lines }, () => new Array<boolean>(sections).fill(false));
}

function toRule(flags: readonly boolean[]): TableRuleLine | null {
  if (flags.every(Boolean)) return { nOfLines: 1 };
  return flags.some(Boolean) ? { borders: flags } : null;
}

/** A line that only merged cells interrupt is drawn by the column preamble, as a whole one:
 * `\multicolumn` leaves it out where they are. */
function ignoreMergedRows(
  flags: readonly boolean[],
  line: number,
  cells: readonly (readonly TabularInputCell[])[],
): readonly boolean[] {
  // Otherwise a line that merged cells cross in every row would count as whole, and be drawn
  // though no cell asks for it.
  if (!flags.some(Boolean)) return flags;
  const isCrossed = (row: readonly TabularInputCell[]) => {
    const [left, right] = [row[line - 1], row[line]];
    return Boolean(right?.hidden && left && (left.hidden || left.colSpan > 1));
  };
  const isWhole = flags.every((isDrawn, row) => isDrawn || isCrossed(cells[row] ?? []));
  return isWhole ? flags.map(() => true) : flags;
}

/** Every cell gets the width that it has on the page, and with it room for paragraphs. */
function assignColumnWidths(
  structure: TabularLatexStructure,
  shares: readonly number[],
): TabularLatexStructure {
  const toParagraph = (cIndex: number, colSpan = 1) => {
    const share = shares.slice(cIndex, cIndex + colSpan).reduce((sum, width) => sum + width, 0);
    // A column's padding is part of its share, so it is taken off once, for a merged cell too:
    // shares 0.25 and 0.25 under `colSpan` 2 give 0.5000 of the line less one pair of
    // `\tabcolsep`.
    const width = `\\dimexpr ${share.toFixed(4)}\\linewidth-2\\tabcolsep\\relax`;
    return { type: "paragraph" as const, width, cIndex };
  };
  // Covered cells keep their entries in the row, so `column` is the true column and finds the
  // right share.
  const widen = (cell: CellEntry, column: number): CellEntry => {
    switch (cell.type) {
      case "normal":
        return { ...cell, data: toModel(cell.data) };
      case "multirow":
        return { ...cell, data: toModel(cell.data), isAsWide: true };
      case "multicolumn":
      case "multicolumnrow": {
        const align = toParagraph(column, cell.colSpan);
        const columnsOptions = { ...cell.columnsOptions, align };
        if (cell.type === "multicolumn") {
          return { ...cell, columnsOptions, data: cell.data && toModel(cell.data) };
        }
        const inner = { ...cell.cell, data: toModel(cell.cell.data), isAsWide: true };
        return { ...cell, columnsOptions, cell: inner };
      }
      default:
        return cell;
    }
  };
  return {
    ...structure,
    columnsOptions: structure.columnsOptions.map((option) =>
      option.type === "align" ? toParagraph(option.cIndex) : option,
    ),
    rows: structure.rows.map((row) => ({ ...row, cells: row.cells.map(widen) })),
  };
}

/**
 * Drops `makecell`: a paragraph column breaks lines by itself.
 */
const toModel = ({ model }: CellData): CellData => ({ type: "model", model });
