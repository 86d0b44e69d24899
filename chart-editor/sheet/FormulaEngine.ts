import loadEngine, { Model } from "@ironcalc/wasm";
import { spreadsheetColumns } from "../../renderer/plot/charts/spreadsheetColumns.ts";
import type { CellValue } from "../../renderer/plot/charts/types.ts";
import type { CellPosition, CellRange, Cells } from "./cells.ts";

export type SheetPart = "rows" | "columns";

// The engine counts rows and columns from 1, and has only one sheet here.
const sheet = 0;
const numberType = 1;
const errorType = 16;

let loading: Promise<unknown> | undefined;

/** Once: a second start would take the sheets of the first one away. */
export function loadFormulas(): Promise<unknown> {
  loading ??= loadEngine();
  return loading;
}

/**
 * Computes the formulas of a spreadsheet, and rewrites them where cells move. The texts stay the
 * grid's: the engine would turn what it takes for a date or an amount into its own form of it.
 */
export class FormulaEngine {
  private readonly model = new Model("chart", "en", "UTC", "en");
  private known: Cells = [];

  static async create(): Promise<FormulaEngine> {
    await loadFormulas();
    return new FormulaEngine();
  }

  /** Only what differs from the last texts is computed anew. */
  update(cells: Cells): void {
    if (cells === this.known) return;
    const width = Math.max(cells[0]?.length ?? 0, this.known[0]?.length ?? 0);
    this.change(() => {
      for (let row = 0; row < Math.max(cells.length, this.known.length); row++) {
        if (cells[row] === this.known[row]) continue;
        for (let column = 0; column < width; column++) {
          const text = cells[row]?.[column] ?? "";
          if (text !== (this.known[row]?.[column] ?? "")) {
            this.model.setUserInput(sheet, row + 1, column + 1, text.trim());
          }
        }
      }
    });
    this.known = cells;
  }

  /** What the grid shows for a formula. */
  getShownValue = ({ column, row }: CellPosition): string =>
    this.model.getFormattedCellValue(sheet, row + 1, column + 1);

  /** A formula that can't be computed has none. */
  getValue(position: CellPosition): CellValue {
    const type = this.model.getCellType(sheet, position.row + 1, position.column + 1);
    if (type === errorType) return undefined;
    const shown = this.getShownValue(position);
    const number = Number(shown);
    return type === numberType && !Number.isNaN(number) ? number : shown;
  }

  // Formulas follow the cells that they name

  insert(part: SheetPart, index: number, count: number): Cells {
    const { known, model } = this;
    if (part === "rows") model.insertRows(sheet, index + 1, count);
    else model.insertColumns(sheet, index + 1, count);
    const empty = Array<string>(count).fill("");
    return this.readFormulas(
      part === "rows"
        ? known.toSpliced(index, 0, ...empty.map(() => (known[0] ?? []).map(() => "")))
        : known.map((row) => row.toSpliced(index, 0, ...empty)),
    );
  }

  remove(part: SheetPart, index: number, count: number): Cells {
    const { known, model } = this;
    if (part === "rows") model.deleteRows(sheet, index + 1, count);
    else model.deleteColumns(sheet, index + 1, count);
    return this.readFormulas(
      part === "rows"
        ? known.toSpliced(index, count)
        : known.map((row) => row.toSpliced(index, count)),
    );
  }

  private readFormulas(cells: Cells): Cells {
    const read = (position: CellPosition) => this.readText(position);
    this.known = cells.map((row, rowIndex) =>
      row.some(spreadsheetColumns.isFormula)
        ? row.map((text, column) =>
            spreadsheetColumns.isFormula(text) ? read({ row: rowIndex, column }) : text,
          )
        : row,
    );
    return this.known;
  }

  private readText = ({ column, row }: CellPosition): string =>
    this.model.getCellContent(sheet, row + 1, column + 1);

  // Copies of formulas name the cells beside their new place

  copy(range: CellRange): unknown {
    this.select(range);
    return this.model.copyToClipboard();
  }

  /** Only the texts of formulas are of interest. */
  paste(copied: unknown, cells: Cells, target: CellPosition): Cells {
    const { data, range } = copied as ReturnType<Model["copyToClipboard"]>;
    this.update(cells);
    this.select({ top: target.row, bottom: target.row, left: target.column, right: target.column });
    this.change(() => this.model.pasteFromClipboard(sheet, range, data, false));
    return this.readFormulas(cells);
  }

  /** Continues a range downwards or to the right, series of numbers too. */
  extend(range: CellRange, part: SheetPart, last: number): Cells {
    const area = {
      sheet,
      row: range.top + 1,
      column: range.left + 1,
      width: range.right - range.left + 1,
      height: range.bottom - range.top + 1,
    };
    this.change(() => {
      if (part === "rows") this.model.autoFillRows(area, last + 1);
      else this.model.autoFillColumns(area, last + 1);
    });
    const isNew = ({ column, row }: CellPosition) =>
      part === "rows"
        ? row > range.bottom && row <= last && column >= range.left && column <= range.right
        : column > range.right && column <= last && row >= range.top && row <= range.bottom;
    this.known = this.known.map((texts, row) =>
      texts.map((text, column) => (isNew({ row, column }) ? this.readText({ row, column }) : text)),
    );
    return this.known;
  }

  private select({ bottom, left, right, top }: CellRange): void {
    this.model.setSelectedCell(top + 1, left + 1);
    this.model.setSelectedRange(top + 1, left + 1, bottom + 1, right + 1);
  }

  /** Computes once for many changes. */
  private change(run: () => void): void {
    this.model.pauseEvaluation();
    try {
      run();
    } finally {
      this.model.resumeEvaluation();
      this.model.evaluate();
    }
  }
}
