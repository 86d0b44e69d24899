import type { Cells } from "./cells.ts";

export interface Sheet {
  readonly cells: Cells;
  readonly columns: readonly SheetColumn[];
}

export interface SheetColumn {
  /** Stays with the column when others come or go before it. */
  readonly id: number;
  /** In pixels. */
  readonly width: number;
}

/** The spreadsheets before and after the one that is shown. */
export class SheetHistory {
  private past: Sheet[] = [];
  private future: Sheet[] = [];

  /** Before a change. */
  add(sheet: Sheet): void {
    this.past.push(sheet);
    this.future = [];
  }

  undo(current: Sheet): Sheet | undefined {
    const sheet = this.past.pop();
    if (sheet) this.future.push(current);
    return sheet;
  }

  redo(current: Sheet): Sheet | undefined {
    const sheet = this.future.pop();
    if (sheet) this.past.push(current);
    return sheet;
  }
}
