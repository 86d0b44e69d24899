// Grids in LaTeX and MathML. The tables of documents are read by the same rules.
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import type {
  ConvertOptions,
  LatexRow,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  MathmlTable,
} from "../../symbols/types.ts";

interface MatrixLatexParams {
  readonly block: TabularBlock;
  readonly options: ConvertOptions;
  readonly latexConverter: LatexWriter;
  /** Of the environment. */
  readonly matrixName: string;
  /** Stands right behind the name, such as "{l l}". */
  readonly arrayOption?: string;
  readonly columnJoinText: string;
  readonly inMathExpression: boolean;
  /** Rows with a rule above them; the number of rows stands for a rule below the last one. */
  readonly hLines?: readonly number[];
  /** The cells on the diagonal have lines above and to their right. */
  readonly hasLadder?: boolean;
  /** Writes what stands behind the last cell of a row. */
  readonly writeRowEnd?: (cells: readonly (EditorModel | undefined)[]) => string;
}

/** One complete environment with the cells of the grid. */
export function matrixEnvironmentToLatex(params: MatrixLatexParams): string {
  const { arrayOption = "", block, hLines = [], matrixName, writeRowEnd } = params;
  const rules = (row: number) => {
    if (hLines.includes(row)) return "\\hline\n";
    const isOnLadder = params.hasLadder && row < block.column;
    return isOnLadder ? `\\cline{${row + 1}-${row + 1}}\n` : "";
  };
  const rows = getRows(block).map(
    (cells, row) =>
      rules(row) +
      protectRow(writeCells(cells, row, params), row + 1 === block.row) +
      (writeRowEnd?.(cells) ?? ""),
  );
  const end = hLines.includes(block.row) ? " \\\\\n\\hline" : "";
  return `\\begin{${matrixName}}${arrayOption}\n${rows.join(" \\\\\n")}${end}\n\\end{${matrixName}}`;
}

function writeCells(
  cells: readonly (EditorModel | undefined)[],
  row: number,
  { columnJoinText, hasLadder, inMathExpression, latexConverter, options }: MatrixLatexParams,
): string {
  return cells
    .map((cell, column) => {
      const text = latexConverter.toLatexFromEditor(cell, { ...options, inMathExpression });
      return hasLadder && column === row ? `\\multicolumn{1}{c|}{${text}}` : text;
    })
    .join(columnJoinText);
}

/** LaTeX would read "[" and "*" at the start as an argument of the row before, and would drop a
 * last row without anything in it. */
function protectRow(text: string, isLast: boolean): string {
  return /^\s*[[*]/.test(text) || (isLast && text.trim() === "") ? `{}${text}` : text;
}

/** Short rows are filled up with empty cells. */
export function matrixFromLatexRows(command: string, rows: readonly LatexRow[]): TabularBlock {
  const row = Math.max(1, rows.length);
  const column = Math.max(1, ...rows.map(({ cells }) => cells.length));
  const range = { minRow: 0, minCol: 0, maxRow: row - 1, maxCol: column - 1 };
  const cells = tabularKeys.getKeysOfRange(range).map((key) => {
    const index = tabularKeys.getTabularCellIndexFromKey(key);
    return [key, modelFactory.createEditorWith(rows[index.row]?.cells[index.column])];
  });
  return {
    ...modelFactory.createComposite(command),
    elements: Object.fromEntries(cells),
    row,
    column,
  };
}

export function matrixToMathmlTable(
  block: TabularBlock,
  generator: MathmlGenerator,
  hasLadder = false,
): MathmlTable {
  const ladder = { borders: "border-top:1px solid;border-right:1px solid" };
  const rows = getRows(block).map((cells, row) => ({
    type: "mtr" as const,
    cells: cells.map((cell, column) => ({
      type: "mtd" as const,
      element: generator.generateEditor(cell),
      ...(hasLadder && row === column && ladder),
    })),
  }));
  return { type: "mtable", rows };
}

/** Pairs of a right-aligned and a left-aligned column that touch, with room between the pairs. */
export function relationColumns({ column }: TabularBlock) {
  return {
    columnalign: perColumn(column, (index) => (index % 2 === 0 ? "right" : "left")),
    columnspacing: perColumn(column, (index) => (index % 2 === 0 ? "0em" : "2em")),
  };
}

export function perColumn(column: number, textOf: (index: number) => string): string {
  return Array.from({ length: column }, (_, index) => textOf(index)).join(" ");
}

export function fence(value: string): MathmlNode {
  return value
    ? { type: "mo", value, fence: true }
    : { type: "mo", value, fence: true, stretchy: true, symmetric: true };
}

function getRows({ column, elements, row }: TabularBlock): (EditorModel | undefined)[][] {
  return Array.from({ length: row }, (_, rowIndex) =>
    Array.from(
      { length: column },
      (_, columnIndex) => elements[tabularKeys.getKeyFromRowCol(rowIndex, columnIndex)],
    ),
  );
}
