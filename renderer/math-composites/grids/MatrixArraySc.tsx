/*
 * Defines the array symbol: its view, its icon and its conversion from and to LaTeX and MathML.
 * Cells are converted by the same helpers as for a plain matrix, while the column preamble, with
 * alignments and vertical rules, goes through arrayColumns in each direction. Horizontal rules
 * come from the rows instead, and are numbered by row boundary as the view expects.
 */
import type { CompositeBlock } from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import type {
  ConvertOptions,
  LatexRow,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { arrayColumns } from "./arrayColumns.ts";
import type { GridBlock } from "./gridBlocks.ts";
import { MatrixArray } from "./MatrixArray.tsx";
import { MatrixSc } from "./MatrixSc.tsx";
import {
  matrixEnvironmentToLatex,
  matrixFromLatexRows,
  matrixToMathmlTable,
  perColumn,
} from "./matrixConversions.ts";
import { GridIcon } from "./matrixIcons.tsx";

/** Columns with an alignment each, and rules between rows and columns. */
export class MatrixArraySc extends MatrixSc {
  override getLatexName(): string {
    return "\\array";
  }

  override getViewComponent() {
    return MatrixArray;
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      renderSymbol: () => <GridIcon columns={3} />,
    });
  }

  /** The preamble says how many columns there are, whatever the rows hold. */
  override toModel(command: string, rows?: readonly LatexRow[] | null, preamble = ""): GridBlock {
    // Without rows there is nothing to read, so the base makes a new grid and the preamble is not
    // looked at.
    if (!rows) return super.toModel(command);
    const { aligns, column, vLines } = arrayColumns.fromLatex(preamble);
    const grid = matrixFromLatexRows(this.getLatexName(), rows);
    // A line before row r becomes rule r and a line after it rule r + 1. With two rows, a line
    // above the first and one below the second give [0, 2].
    const hLines = rows.flatMap(({ firstHLine, lastHLine }, row) => [
      ...(firstHLine ? [row] : []),
      ...(lastHLine ? [row + 1] : []),
    ]);
    // Fits the cells to the column count of the preamble, while the row count stays as read. A
    // preamble that yields no columns still leaves one.
    const sized = tableOps.adjustModelByRowCollumn(grid, grid.row, Math.max(1, column));
    return { ...sized, aligns, vLines, hLines } as GridBlock;
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const grid = block as GridBlock;
    return matrixEnvironmentToLatex({
      ...this.getWriting(grid, options, converter),
      matrixName: "array",
      arrayOption: arrayColumns.toLatex(grid),
      hLines: grid.hLines,
    });
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const grid = block as GridBlock;
    // Columns without an alignment are written as centered, the same default the settings panel
    // shows.
    const columnalign = perColumn(grid.column, (index) => grid.aligns?.[index] ?? "center");
    const table = { ...matrixToMathmlTable(grid, generator), columnalign };
    return arrayColumns.withMathmlRules(table, grid);
  }
}
