/*
 * Connects the `\table` command with its view, its symbol entry, its empty model and its
 * conversion from and to LaTeX. Reading shares the row conversion of matrices, while writing adds
 * the column shares and whether the table lies within another one.
 */
import { tableLatexWriter } from "../../conversion/writing/tableLatexWriter.ts";
import { matrixFromLatexRows } from "../../math-composites/grids/matrixConversions.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexRow, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import { Table } from "./Table.tsx";
import { getColumnShares } from "./tableColumnShares.ts";

export const tableIcon = (
  <svg width="19" height="15" viewBox="0 0 19 15" fill="none" stroke="currentColor" aria-hidden>
    <path d="M3.5 1.5h12v12h-12zM3.5 5.5h12M3.5 9.5h12M7.5 1.5v12M11.5 1.5v12" />
  </svg>
);

/** A table of text. */
export class TableSc extends CustomSymbolComponent {
  readonly isHeavy = true;
  getViewComponent = () => Table;
  getLatexName = (): string => "\\table";

  getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: ["\\table"],
    searchText: "\\table",
    height: 30,
    insertInTextModeOnly: true,
    renderSymbol: () => tableIcon,
  });

  /**
   * A size that is missing or 0 becomes 3. Keys count from 0, hence the `- 1`: with 2 rows and no
   * column count, rows 0 to 1 and columns 0 to 2 give six cells, each with an empty editor of its
   * own.
   */
  override getModel(info?: SymbolInfo): TableBlock {
    const row = info?.row || 3;
    const column = info?.column || 3;
    const keys = tabularKeys.getKeysOfRange({
      minRow: 0,
      minCol: 0,
      maxRow: row - 1,
      maxCol: column - 1,
    });
    const elements = keys.map((key) => [key, modelFactory.createEmptyEditor()]);
    return {
      ...modelFactory.createComposite("\\table"),
      elements: Object.fromEntries(elements),
      row,
      column,
    };
  }

  /**
   * The cast is for the type checker alone; nothing is verified here.
   */
  toModel = (command: string, rows: readonly LatexRow[]): TableBlock =>
    matrixFromLatexRows(command, rows) as TableBlock;

  /**
   * `isNestedTable` looks at the incoming options, before `inTable` is set for the content. The
   * outermost table thus gets false, and one written with the options passed on gets true.
   */
  toLatex = (table: TableBlock, options: ConvertOptions, converter: LatexWriter): string =>
    tableLatexWriter.toLatex(
      table,
      { ...options, inMathExpression: false, inTable: true },
      converter,
      { columnShares: getColumnShares(table), isNestedTable: options.inTable === true },
    );
}
