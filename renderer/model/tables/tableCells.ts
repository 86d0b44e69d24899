import type { EditorModel, LineModel, Mutable, TabularBlock } from "../records/types.ts";
import type { CellIndex } from "./tabularKeys.ts";
import { tabularKeys } from "./tabularKeys.ts";

/** Rows and columns follow the same rules, so most table edits are written once for both. */
export type TableAxis = "row" | "column";

export const crossAxes = { row: "column", column: "row" } as const;
export const spanFields = { row: "rowSpan", column: "colSpan" } as const;

export interface TableCellInfo {
  readonly key: string;
  readonly rIndex: number;
  readonly cIndex: number;
  /** 1 for a plain cell, 0 where no cell stands. */
  readonly rowSpan: number;
  readonly colSpan: number;
  readonly editor: EditorModel | undefined;
  readonly hidden: boolean;
}

interface LoopControl<T> {
  break: boolean;
  result: T | null;
}

/** Reads and changes the cells of a table. */
export const tableCells = {
  /** Visits every grid position, row by row, until the visitor sets `break`. */
  cellLoop<T>(
    table: TabularBlock,
    visit: (info: TableCellInfo, control: LoopControl<T>) => void,
  ): T | null {
    const control: LoopControl<T> = { break: false, result: null };
    for (let row = 0; row < table.row; row += 1) {
      for (let column = 0; column < table.column; column += 1) {
        visit(getCellInfo(table, row, column), control);
        if (control.break) return control.result;
      }
    }
    return control.result;
  },

  isEmptyRow(table: TabularBlock, row: number): boolean {
    const cells = tabularKeys.getAllKeysFromRow(table, row).map((key) => table.elements[key]);
    return row < table.row && cells.every((cell) => cell?.lines.every(tableCells.isUnwritten));
  },

  /** Aligned equations come with their "=". */
  isUnwritten: ({ blocks }: Pick<LineModel, "blocks">): boolean =>
    blocks.every(({ text }) => text === "="),

  getCellInfo,
  getRowSpan,
  getColSpan,

  /** Replaces cells of the grid; the same table when every cell comes back as it was. */
  mapCells<T extends TabularBlock>(
    table: T,
    change: (cell: EditorModel, index: CellIndex, key: string) => EditorModel,
  ): T {
    const changed: Record<string, EditorModel> = {};
    for (const [key, cell] of Object.entries(table.elements)) {
      const index = tabularKeys.isKeyInRange(key, table.row, table.column);
      if (!cell || !index) continue;
      const next = change(cell, index, key);
      if (next !== cell) changed[key] = next;
    }
    return Object.keys(changed).length > 0
      ? { ...table, elements: { ...table.elements, ...changed } }
      : table;
  },

  /** A field without value is removed, and so is a span of one. */
  changeCell(cell: EditorModel, fields: Partial<EditorModel>): EditorModel {
    const next: Mutable<EditorModel> = { ...cell, ...fields };
    if (next.rowSpan === undefined || next.rowSpan <= 1) delete next.rowSpan;
    if (next.colSpan === undefined || next.colSpan <= 1) delete next.colSpan;
    if (!next.hidden) delete next.hidden;
    if (!next.style) delete next.style;
    return next;
  },

  /** Which merged cell covers a position: the key of each covered cell, then that of its anchor. */
  findCoveringAnchors(table: TabularBlock): ReadonlyMap<string, string> {
    const anchors = new Map<string, string>();
    tableCells.cellLoop(table, ({ key, rIndex, cIndex, rowSpan, colSpan }) => {
      // A merged cell that lies under another one covers nothing, or positions would be hidden
      // that no visible cell shows.
      if ((rowSpan <= 1 && colSpan <= 1) || anchors.has(key)) return;
      const covered = tabularKeys.getKeysOfRange({
        minRow: rIndex,
        minCol: cIndex,
        maxRow: Math.min(rIndex + rowSpan, table.row) - 1,
        maxCol: Math.min(cIndex + colSpan, table.column) - 1,
      });
      for (const position of covered) {
        if (position !== key && !anchors.has(position)) anchors.set(position, key);
      }
    });
    return anchors;
  },
};

function getCellInfo(table: TabularBlock, row: number, column: number): TableCellInfo {
  const key = tabularKeys.getKeyFromRowCol(row, column);
  const editor = table.elements[key];
  return {
    key,
    rIndex: row,
    cIndex: column,
    rowSpan: getRowSpan(editor),
    colSpan: getColSpan(editor),
    editor,
    hidden: editor?.hidden === true,
  };
}

function getRowSpan(cell: EditorModel | undefined): number {
  return cell ? cell.rowSpan || 1 : 0;
}

function getColSpan(cell: EditorModel | undefined): number {
  return cell ? cell.colSpan || 1 : 0;
}
