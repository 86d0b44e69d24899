/*
 * Keeps the texts, columns and selection of a chart's data sheet and carries out what keys,
 * pointer, menu and clipboard ask for. Edits go through change, which stores the old sheet for
 * undo, and then show, which updates the formula engine before the state so that drawing reads
 * fresh values. Typed text stays in the state as edited until commit writes it into its cell. The
 * owner fills the grid with setData, which also creates the engine, and is told of changes later
 * with the result of getData.
 */
import {
  type ClipboardEvent,
  Component,
  createRef,
  type KeyboardEvent,
  type ReactNode,
} from "react";
import { scheduler } from "../../renderer/model/environment/scheduler.ts";
import { findSample } from "../../renderer/plot/charts/sampleCharts.ts";
import { spreadsheetColumns } from "../../renderer/plot/charts/spreadsheetColumns.ts";
import type { SpreadsheetSource } from "../../renderer/plot/charts/types.ts";
import { type CellPosition, type CellRange, type Cells, cells } from "./cells.ts";
import { clipboardTable } from "./clipboardTable.ts";
import { decimalCommas } from "./decimalCommas.ts";
import { FormulaEngine, type SheetPart } from "./FormulaEngine.ts";
import { type Sheet, type SheetColumn, SheetHistory } from "./SheetHistory.ts";
import { type SheetAction, SheetMenu, type SheetMenuPlace } from "./SheetMenu.tsx";
import { SheetSurface } from "./SheetSurface.tsx";
import { sheetMoves } from "./sheetMoves.ts";
import "./spreadsheet.css";

interface SpreadsheetGridProps {
  /** A little after the last of a burst of changes. */
  readonly onDataChange: (source: SpreadsheetSource, grid: SpreadsheetGrid) => void;
  /** Data have come from elsewhere. */
  readonly onPaste?: (before: SpreadsheetSource["data"], after: Cells) => void;
  /** A number was written with one. */
  readonly onDecimalComma?: () => void;
}

interface SheetSelection {
  /** It reaches from the anchor to the cell that has the keys. */
  readonly anchor: CellPosition;
  readonly active: CellPosition;
  /** The text of the active cell while it is edited. */
  readonly edited?: string | undefined;
}

interface SpreadsheetGridState extends SheetSelection {
  readonly sheet: Sheet;
  /**
   * Raised with each new sheet, as rows with formulas can have new values while their texts are
   * the same.
   */
  readonly revision: number;
  readonly menu?: SheetMenuPlace | undefined;
}

let lastId = 0;
/**
 * The counter is shared by all grids, so an id is never used twice. An undefined width becomes 70.
 */
const createColumn = (width = 70): SheetColumn => ({ id: ++lastId, width });

/** Spreadsheets write a number that is a text so. */
const markName = (text: string): string =>
  text && spreadsheetColumns.isNumber(text) ? `'${text}` : text;

const origin: CellPosition = { row: 0, column: 0 };

/** The spreadsheet of a chart's data. */
export class SpreadsheetGrid extends Component<SpreadsheetGridProps, SpreadsheetGridState> {
  override state: SpreadsheetGridState = {
    sheet: { cells: cells.fill([]), columns: [] },
    revision: 0,
    anchor: origin,
    active: origin,
  };
  private readonly surface = createRef<SheetSurface>();
  private readonly notice = scheduler.createLaterRunObject("latest", "a-little-while");
  private engine: FormulaEngine | undefined;
  private history = new SheetHistory();
  /** What was copied here last. As long as the clipboard has its text, its formulas are pasted. */
  private copied:
    | { readonly text: string; readonly block: Cells; readonly data: unknown }
    | undefined;
  /** Whether the arrow keys move in the text instead of leaving the cell. */
  private staysInCell = false;
  /** Where a run of Tabs began. Enter goes back there, to the next row of a table. */
  private entryColumn: number | undefined;

  override componentWillUnmount(): void {
    // A notice still waiting would otherwise call the owner after the grid is gone.
    this.notice.cancel();
  }

  // For the owner

  async setData({ columns, data }: SpreadsheetSource): Promise<void> {
    // Created once and kept for later data. Until then formulas show as empty text, and filling or
    // changing whole rows and columns does nothing.
    this.engine ??= await FormulaEngine.create();
    // Undo must not lead back into the data of before.
    this.history = new SheetHistory();
    const filled = cells.leaveRoom(cells.fill(data));
    // Before the state is set, because rows ask the engine for values while they are drawn.
    this.engine.update(filled);
    // A missing width makes NaN, which, like 0, falls back to the standard width.
    const sheetColumns = (filled[0] ?? []).map((_, index) =>
      createColumn(Number(columns[index]?.width) || undefined),
    );
    // Resolves only when the new state is in place, so the caller can read it or set the focus.
    await new Promise<void>((resolve) =>
      this.setState(
        ({ revision }) => ({
          sheet: { cells: filled, columns: sheetColumns },
          revision: revision + 1,
          anchor: origin,
          active: origin,
          edited: undefined,
        }),
        resolve,
      ),
    );
  }

  /** The used part, also with what is being typed. */
  getData(): SpreadsheetSource {
    const { sheet } = this.state;
    // The state stays as it is, so asking for the data doesn't end the typing.
    const current = this.writeEdited();
    // The engine then agrees with the returned texts, and getProcessedValue also counts what is
    // being typed.
    this.engine?.update(current);
    const data = cells.cut(current);
    return {
      data,
      columns: sheet.columns.slice(0, data[0]?.length ?? 0).map(({ width }) => ({ width })),
    };
  }

  focus = (): void => this.surface.current?.focus();
  /**
   * A column keeps its id when it is resized or others are inserted before it, so the owner can
   * tell where it went.
   */
  getColumnIds = (): readonly number[] => this.state.sheet.columns.map(({ id }) => id);
  getProcessedValue = (position: CellPosition) => this.engine?.getValue(position);

  private readonly getShownValue = (position: CellPosition): string =>
    this.engine?.getShownValue(position) ?? "";

  // Changes

  private change(sheet: Partial<Sheet>, selection?: Partial<SheetSelection>): void {
    // The sheet that is being replaced. Undo and redo call show directly and so don't pass here.
    this.history.add(this.state.sheet);
    this.show({ ...this.state.sheet, ...sheet }, selection);
  }

  private show({ cells: written, columns }: Sheet, selection: Partial<SheetSelection> = {}): void {
    const texts = cells.leaveRoom(written);
    // Must come before setState, since drawing the rows reads from the engine.
    this.engine?.update(texts);
    // A pasted table may have brought new columns.
    const missing = (texts[0] ?? []).slice(columns.length).map(() => createColumn());
    const sheet = { cells: texts, columns: [...columns, ...missing] };
    // Fields not named in the selection keep their values, so a change without one leaves the
    // selection and any typed text alone.
    this.setState(({ revision }) => ({ ...selection, sheet, revision: revision + 1 }) as never);
    // The data are read when the notice runs, not now, so it carries the latest state.
    this.notice.later(() => this.props.onDataChange(this.getData(), this));
  }

  private getSelection = (): CellRange => cells.rangeOf(this.state.anchor, this.state.active);

  private clear(): void {
    this.change({ cells: cells.clear(this.state.sheet.cells, this.getSelection()) });
  }

  private step(direction: "undo" | "redo"): void {
    const sheet = this.history[direction](this.state.sheet);
    // There is nothing left to undo or redo.
    if (!sheet) return;
    // The other sheet may be smaller than this one, and the selection would lie outside it.
    const limit = (position: CellPosition) => sheetMoves.limit(sheet.cells, position);
    const { active, anchor } = this.state;
    this.show(sheet, { active: limit(active), anchor: limit(anchor), edited: undefined });
  }

  /** Whole rows or columns come or go. */
  private readonly changeParts = (part: SheetPart, action: SheetAction): void => {
    this.setState({ menu: undefined });
    // The menu took the focus when it appeared; the keys go back to the sheet.
    this.surface.current?.focus();
    if (!this.engine) return;
    const { bottom, left, right, top } = this.getSelection();
    const [first, last] = part === "rows" ? [top, bottom] : [left, right];
    const count = last - first + 1;
    // With rows 2 to 3 selected the count is 2. Inserting after begins at 4, while inserting
    // before and removing begin at 2.
    const at = action === "after" ? last + 1 : first;
    const isRemoval = action === "remove";
    // The engine does this and not a plain splice, because it keeps the formulas and returns the
    // new texts.
    const changed = isRemoval
      ? this.engine.remove(part, at, count)
      : this.engine.insert(part, at, count);
    const { columns } = this.state.sheet;
    // Inserted columns get ids and the standard width. They go in at the same index as the cells,
    // or widths would move to the wrong columns.
    const added = isRemoval ? [] : Array.from({ length: count }, () => createColumn());
    this.change({
      cells: cells.fill(changed),
      columns: part === "rows" ? columns : columns.toSpliced(at, isRemoval ? count : 0, ...added),
    });
  };

  private readonly fill = (target: CellPosition): void => {
    const { bottom, left, right, top } = this.getSelection();
    // Only one direction is filled, the one with the longer way. From a selection ending at row 3,
    // column 1 to a target at row 8, column 3 it is 5 down against 2 aside, so rows are filled and
    // column 1 stays the last. A tie goes down.
    const [down, aside] = [target.row - bottom, target.column - right];
    // Dragging up, left or back into the selection fills nothing.
    if (!this.engine || (down <= 0 && aside <= 0)) return;
    const isDown = down >= aside;
    const active = isDown
      ? { row: target.row, column: right }
      : { row: bottom, column: target.column };
    const filled = isDown
      ? this.engine.extend(this.getSelection(), "rows", target.row)
      : this.engine.extend(this.getSelection(), "columns", target.column);
    // The selection then covers the old cells and the filled ones.
    this.change({ cells: filled }, { anchor: { row: top, column: left }, active });
  };

  private readonly resize = (index: number, width: number): void => {
    const { columns } = this.state.sheet;
    const column = columns[index];
    // The rest of the column is copied, so its id stays.
    if (column) this.change({ columns: columns.with(index, { ...column, width }) });
  };

  // Selecting and editing

  private readonly extend = (active: CellPosition): void => this.commit(active, this.state.anchor);

  /** What is typed goes into its cell before another one is selected. */
  private commit(active: CellPosition, anchor = active): void {
    // Any commit ends a run of Tabs, so Tab sets this again afterwards.
    this.entryColumn = undefined;
    const selection = { active, anchor, edited: undefined };
    const texts = this.writeEdited();
    // The same array means nothing was written. Mere moves then add no step to undo and tell the
    // owner nothing.
    if (texts === this.state.sheet.cells) this.setState(selection);
    else this.change({ cells: texts }, selection);
  }

  /**
   * Returns the texts with the typed one in its cell and leaves the state alone, so getData and
   * move can use it while typing goes on.
   */
  private writeEdited(): Cells {
    const { active, edited, sheet } = this.state;
    // An empty text is different from undefined: it is written and empties the cell.
    if (edited === undefined) return sheet.cells;
    return cells.leaveRoom(cells.write(sheet.cells, active, this.readNumbers([[edited]])));
  }

  /**
   * For typed text and for tables from elsewhere. A block copied here skips it, so its texts come
   * back unchanged.
   */
  private readNumbers(written: Cells): Cells {
    const read = decimalCommas.toPoints(written);
    if (decimalCommas.areIn(written, read)) this.props.onDecimalComma?.();
    return read;
  }

  private readonly press = (active: CellPosition, anchor?: CellPosition): boolean => {
    // Tested first, since commit would end the formula. False tells the surface not to start a
    // drag.
    if (this.nameInFormula(active)) return false;
    this.commit(active, anchor);
    return true;
  };

  /** While a formula waits for an operand, a press on a cell names that cell. */
  private nameInFormula({ column, row }: CellPosition): boolean {
    const { edited } = this.state;
    // True for "=", "=A1+" or "=SUM(", where an operand can follow. For "=A1" it is false, and the
    // press commits the formula and selects the cell.
    if (!edited || !/^\s*=(.*[-+*/^(,:;<>=&])?\s*$/.test(edited)) return false;
    this.setState({ edited: edited + spreadsheetColumns.getCellName(row, column) });
    return true;
  }

  private startEditing(edited: string, staysInCell: boolean): void {
    this.staysInCell = staysInCell;
    // The anchor joins the active cell, so a larger selection shrinks to the one being edited.
    this.setState(({ active }) => ({ edited, anchor: active }));
  }

  private getActiveText(): string {
    const { active, sheet } = this.state;
    return sheet.cells[active.row]?.[active.column] ?? "";
  }

  /**
   * For F2 and a double click: the old text stays to be changed, and the arrow keys move the
   * caret.
   */
  private readonly editActive = (): void => this.startEditing(this.getActiveText(), true);

  private readonly type = (text: string): void => {
    // The field was empty before, so the text is just what was typed and replaces the cell's. The
    // arrow keys then commit and go to the next cell.
    if (this.state.edited === undefined) this.startEditing(text, false);
    else this.setState({ edited: text });
  };

  private readonly handleKey = (event: KeyboardEvent): void => {
    // While an input method composes, keys such as Enter belong to it. Keys that runKey doesn't
    // use stay with the browser, which puts characters into the field.
    if (!event.nativeEvent.isComposing && this.runKey(event)) event.preventDefault();
  };

  private runKey(event: KeyboardEvent): boolean {
    const { key, shiftKey } = event;
    const { active, edited } = this.state;
    const isCommand = event.ctrlKey || event.metaKey;
    // Moves through the sheet with the typed text already in it, as that can bring a new row to
    // move to.
    const move = (direction: string, isFar = false) =>
      sheetMoves.move(this.writeEdited(), active, direction, isFar);
    if (key === "Enter") {
      // After Tabs from column 1 to 3, Enter goes to column 1 of the next row.
      const { column, row } = move(shiftKey ? "ArrowUp" : "ArrowDown");
      this.commit({ row, column: this.entryColumn ?? column });
    } else if (key === "Tab") {
      // The first Tab takes the active column; later ones keep what is there.
      const { entryColumn = active.column } = this;
      this.commit(move(shiftKey ? "ArrowLeft" : "ArrowRight"));
      // Set after commit, which clears it.
      this.entryColumn = entryColumn;
    } else if (edited !== undefined) {
      // Dropping the text is enough, for the sheet hasn't been changed yet.
      if (key === "Escape") this.setState({ edited: undefined });
      else if (!this.staysInCell && key.startsWith("Arrow")) this.commit(move(key));
      else return false;
    } else if (sheetMoves.isMove(key)) {
      // Shift moves the active cell and keeps the anchor; otherwise both go to the new cell.
      if (shiftKey) this.extend(move(key, isCommand));
      else this.commit(move(key, isCommand));
    } else if (key === "F2") this.editActive();
    else if (key === "Delete" || key === "Backspace") this.clear();
    else return isCommand && this.runCommand(key.toLowerCase(), shiftKey);
    return true;
  }

  /**
   * The key comes in lower case, because with Shift the browser reports "Z". False leaves other
   * combinations, such as those for the clipboard, to the browser.
   */
  private runCommand(key: string, shiftKey: boolean): boolean {
    if (key === "z") this.step(shiftKey ? "redo" : "undo");
    else if (key === "y") this.step("redo");
    else if (key === "a") {
      const texts = this.state.sheet.cells;
      const { nOfCol, nOfRow } = cells.findExistinDataSize(texts);
      // A count of 0 gives -1, which is why the position goes through sheetMoves.limit.
      const last = { row: nOfRow - 1, column: nOfCol - 1 };
      this.commit(sheetMoves.limit(texts, last), origin);
    } else return false;
    return true;
  }

  // The clipboard

  /** Other programs get the values of formulas. */
  private readonly copy = (event: ClipboardEvent): void => {
    // In the text being edited the browser copies the marked characters itself.
    if (this.state.edited !== undefined) return;
    event.preventDefault();
    const range = this.getSelection();
    const block = cells.read(this.state.sheet.cells, range);
    const shown = block.map((texts, row) =>
      texts.map((text, column) =>
        spreadsheetColumns.isFormula(text)
          ? this.getShownValue({ row: range.top + row, column: range.left + column })
          : text,
      ),
    );
    const text = clipboardTable.write(shown);
    event.clipboardData.setData("text/plain", text);
    // The text is the mark by which paste knows this block; the block keeps the formulas whose
    // values went to the clipboard.
    this.copied = { text, block, data: this.engine?.copy(range) };
  };

  private readonly cut = (event: ClipboardEvent): void => {
    if (this.state.edited !== undefined) return;
    // Before clearing, because the cells are read from the sheet.
    this.copy(event);
    this.clear();
  };

  private readonly paste = (event: ClipboardEvent): void => {
    if (this.state.edited !== undefined) return;
    event.preventDefault();
    const text = event.clipboardData.getData("text/plain");
    if (!text) return;
    const { left: column, top: row } = this.getSelection();
    // The clipboard may return line ends as CR LF, so they are made equal before comparing.
    const own = this.copied?.text === text.replaceAll("\r\n", "\n") ? this.copied : undefined;
    const html = event.clipboardData.getData("text/html");
    // Tabs already separate the cells of the text. Without any, a table in the HTML is tried
    // first, then the plain text.
    const table = text.includes("\t") ? undefined : clipboardTable.readHtml(html);
    const read = own?.block ?? this.readNumbers(table ?? clipboardTable.read(text));
    // Only a block that starts in the first row can bring headings. A heading that counts as a
    // number, say 2020, is then written as '2020 and stays a text.
    const hasHeadings = !own && row === 0 && clipboardTable.hasHeadings(html);
    const block = read.map((texts, index) =>
      hasHeadings && index === 0 ? texts.map(markName) : texts,
    );
    // Data of one's own take the place of the whole sample, which may be longer.
    const isFirst = !own && row === 0 && column === 0 && block.flat().length > 1;
    // Read before the change, as onPaste compares the data of before with the new ones.
    const before = this.getData().data;
    const sample = isFirst ? findSample(before, block) : undefined;
    // For a sample the block goes into an empty sheet, so no sample rows are left below it.
    const sheet = sample ? cells.fill([]) : this.state.sheet.cells;
    const written = cells.write(sheet, { row, column }, block);
    // Only formulas need the engine, which gets the data of the copy and the new place; other
    // blocks are just written.
    const hasFormulas = own?.block.some((texts) => texts.some(spreadsheetColumns.isFormula));
    const texts =
      own && hasFormulas && this.engine
        ? this.engine.paste(own.data, written, { row, column })
        : written;
    // The block's last cell: 3 rows and 2 columns pasted at row 1, column 0 end at row 3, column
    // 1.
    const active = { row: row + block.length - 1, column: column + (block[0]?.length ?? 1) - 1 };
    this.change({ cells: texts }, { anchor: { row, column }, active });
    // A block copied in this grid isn't reported as data from elsewhere.
    if (!own) this.props.onPaste?.(sample ?? before, cells.cut(texts));
  };

  /**
   * Made once, so the field keeps the same handlers. Class fields are set in order, so this must
   * stay below the handlers it names.
   */
  private readonly input = {
    onChange: ({ target }: { readonly target: HTMLInputElement }) => this.type(target.value),
    onKeyDown: this.handleKey,
    onCopy: this.copy,
    onCut: this.cut,
    onPaste: this.paste,
    // Typed text is kept when the focus goes elsewhere, for example to the menu.
    onBlur: () => this.state.edited !== undefined && this.commit(this.state.active),
  };

  override render(): ReactNode {
    // The line above the sheet shows the formula itself, or the text as it is typed, while the
    // cell shows its value.
    const { active, edited, menu, revision, sheet } = this.state;
    return (
      <div className="spreadsheet">
        <div className="sheet-formula">
          <b>{spreadsheetColumns.getCellName(active.row, active.column)}</b>
          <span>{edited ?? this.getActiveText()}</span>
        </div>
        <SheetSurface
          ref={this.surface}
          sheet={sheet}
          revision={revision}
          selection={this.getSelection()}
          active={active}
          edited={edited}
          getShownValue={this.getShownValue}
          input={this.input}
          onPress={this.press}
          onExtend={this.extend}
          onEdit={this.editActive}
          onFill={this.fill}
          onResize={this.resize}
          onMenu={(place) => this.setState({ menu: place })}
        />
        {menu && (
          <SheetMenu
            place={menu}
            onChoose={this.changeParts}
            onClose={() => this.setState({ menu: undefined })}
          />
        )}
      </div>
    );
  }
}
