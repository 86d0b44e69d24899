import type { Cells } from "./cells.ts";

export interface Sheet {
  readonly cells: Cells;
  /** Of the columns, in pixels. */
  readonly widths: readonly number[];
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
