/*
 * Registers the table symbol and its designer twin, which share creation and export and differ in
 * command and view. Export runs in steps: the block becomes a tabular input, that becomes a LaTeX
 * structure, and the structure is written as text. A caption then decides whether the result is
 * wrapped.
 */
import { writeFloat } from "../../conversion/writing/latexFloats.ts";
import { tabularLatexStructure } from "../../conversion/writing/tabularLatexStructure.ts";
import { tabularLatexWriter } from "../../conversion/writing/tabularLatexWriter.ts";
import { matrixFromLatexRows } from "../../math-composites/grids/matrixConversions.ts";
import type { TabularBlock } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexRow, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import { tableIcon } from "../tables/TableSc.tsx";
import { LatexTable } from "./LatexTable.tsx";
import { LatexTableDesigned } from "./LatexTableDesigned.tsx";
import { createLatexTable, type LatexTableBlock } from "./latexTableBlock.ts";
import { latexTableTabularInput } from "./latexTableTabularInput.ts";

/** A table of text with the rules of a LaTeX `tabular`. */
export class LatexTableSc extends CustomSymbolComponent {
  readonly isHeavy = true;
  getViewComponent = (): typeof LatexTable => LatexTable;
  getLatexName = (): string => "\\latex-table";
  getSymbolInfo(): SymbolInfo {
    return {
      type: "composite",
      names: ["\\latex-table"],
      height: 30,
      insertInTextModeOnly: true,
      renderSymbol: () => tableIcon,
    };
  }

  /**
   * A new table has 3 rows and 3 columns.
   */
  override getModel = (): LatexTableBlock => createLatexTable(3, 3);

  toModel = (_command: string, rows: readonly LatexRow[]): TabularBlock =>
    matrixFromLatexRows("\\latex-table", rows);

  toLatex(table: LatexTableBlock, options: ConvertOptions, converter: LatexWriter): string {
    const input = latexTableTabularInput.toInputTabular(table);
    const structure = tabularLatexStructure.toLatexStructure(input);
    // These settings hold for the cells only; the caption is written with the caller's own
    // options.
    const inner = {
      ...options,
      inMathExpression: false,
      inTable: true,
      newLineUsingBackSlash: true,
    };
    const body = tabularLatexWriter.toLatex(structure, converter, inner);
    // Without a caption the tabular stands alone, with no float around it.
    if (!table.elements.caption) return body;
    if (options.textType === "latex-latex") {
      return writeFloat("table", table, body, options, converter);
    }
    // Other text types get the caption as a line of text below the table.
    return `${body}\n${converter.toLatexFromEditor(table.elements.caption, options)}\n`;
  }
}

/** The copy of a table that the border designer works on. */
export class LatexTableDesignedSc extends LatexTableSc {
  /**
   * The base class sets its own arrow field first and this one replaces it, so the designer's view
   * wins.
   */
  override getViewComponent = () => LatexTableDesigned;
  /**
   * The super call works because the base declares getSymbolInfo as a method; as an arrow field it
   * wouldn't be on the prototype. The spread must come first, or the base's name would overwrite
   * this one.
   */
  override getSymbolInfo = (): SymbolInfo => ({
    ...super.getSymbolInfo(),
    names: ["\\latex-table-designed"],
    isHidden: true,
  });
}
