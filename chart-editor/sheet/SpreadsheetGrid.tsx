import {
  type ClipboardEvent,
  Component,
  createRef,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
} from "react";
import { scheduler } from "../../renderer/model/scheduler.ts";
import { spreadsheetColumns } from "../../renderer/plot/charts/spreadsheetColumns.ts";
import type { SpreadsheetSource } from "../../renderer/plot/charts/types.ts";
import { classNames } from "../../renderer/ui/classNames.ts";
import { type CellPosition, type CellRange, type Cells, cells } from "./cells.ts";
import { clipboardTable } from "./clipboardTable.ts";
import { FormulaEngine, type SheetPart } from "./FormulaEngine.ts";
import { type Sheet, SheetHistory } from "./SheetHistory.ts";
import { SheetMenu, type SheetMenuPlace } from "./SheetMenu.tsx";
import { rowHeight, SheetRow } from "./SheetRow.tsx";
import { sheetMoves } from "./sheetMoves.ts";
import "./spreadsheet.css";

interface SpreadsheetGridProps {
  /** A little after the last of a burst of changes. */
  readonly onDataChange: (source: SpreadsheetSource, grid: SpreadsheetGrid) => void;
}

interface SpreadsheetGridState extends Sheet {
  readonly revision: number;
  /** The selection reaches from the anchor to the cell that has the keys. */
  readonly anchor: CellPosition;
  readonly active: CellPosition;
  /** The text of the active cell while it is edited. */
  readonly edited?: string | undefined;
  readonly menu?: SheetMenuPlace | undefined;
  readonly firstRow: number;
  /** How far a drag of the selection's corner has come. */
  readonly fillTo?: CellPosition | undefined;
}

const nameWidth = 40;
const newWidth = 70;
const leastWidth = 24;
const origin: CellPosition = { row: 0, column: 0 };

/** The spreadsheet of a chart's data. */
export class SpreadsheetGrid extends Component<SpreadsheetGridProps, SpreadsheetGridState> {
  override state: SpreadsheetGridState = {
    cells: cells.fill([]),
    widths: [],
    revision: 0,
    anchor: origin,
    active: origin,
    firstRow: 0,
  };
  private readonly root = createRef<HTMLDivElement>();
  private readonly body = createRef<HTMLDivElement>();
  private readonly input = createRef<HTMLInputElement>();
  private readonly notice = scheduler.createLaterRunObject("latest", "a-little-while");
  private engine: FormulaEngine | undefined;
  private history = new SheetHistory();
  /** What was copied here last. Formulas can be pasted with it as long as the clipboard has its text. */
  private copied:
    | { readonly text: string; readonly block: Cells; readonly data: unknown }
    | undefined;
  /** Whether the arrow keys move in the text instead of leaving the cell. */
  private staysInCell = false;

  override componentWillUnmount(): void {
    this.notice.cancel();
  }

  // For the owner

  async setData({ columns, data }: SpreadsheetSource): Promise<void> {
    this.engine ??= await FormulaEngine.load();
    this.history = new SheetHistory();
    const filled = cells.fill(data);
    const widths = (filled[0] ?? []).map((_, index) => Number(columns[index]?.width) || newWidth);
    this.engine.update(filled);
    await new Promise<void>((resolve) =>
      this.setState(
        ({ revision }) => ({
          cells: filled,
          widths,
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
    const { active, edited, cells: sheet, widths } = this.state;
    const current = edited === undefined ? sheet : cells.write(sheet, active, [[edited]]);
    this.engine?.update(current);
    const { nOfCol, nOfRow } = cells.findExistinDataSize(current);
    return {
      data: current.slice(0, nOfRow).map((row) => row.slice(0, nOfCol)),
      columns: widths.slice(0, nOfCol).map((width) => ({ width })),
    };
  }

  getProcessedValue = (position: CellPosition) => this.engine?.getValue(position);

  // Changes

  private change(next: Partial<Sheet>, selection?: Partial<SpreadsheetGridState>): void {
    this.history.add(this.state);
    this.show(next, selection);
  }

  private show(next: Partial<Sheet>, selection?: Partial<SpreadsheetGridState>): void {
    if (next.cells) this.engine?.update(next.cells);
    this.setState(
      ({ revision }) => ({ ...next, ...selection, revision: revision + 1 }) as SpreadsheetGridState,
    );
    this.notice.later(() => this.props.onDataChange(this.getData(), this));
  }

  /** The new columns of a pasted table are as wide as any. */
  private widthsFor(sheet: Cells): readonly number[] {
    return (sheet[0] ?? []).map((_, index) => this.state.widths[index] ?? newWidth);
  }

  private write(position: CellPosition, block: Cells, selection?: Partial<SpreadsheetGridState>) {
    const next = cells.write(this.state.cells, position, block);
    if (next === this.state.cells) this.setState(selection as SpreadsheetGridState);
    else this.change({ cells: next, widths: this.widthsFor(next) }, selection);
  }

  private getSelection = (): CellRange => cells.rangeOf(this.state.anchor, this.state.active);

  private clear(): void {
    this.change({ cells: cells.clear(this.state.cells, this.getSelection()) });
  }

  private step(direction: "undo" | "redo"): void {
    const { cells: sheet, widths } = this.state;
    const next = this.history[direction]({ cells: sheet, widths });
    if (!next) return;
    const limit = (position: CellPosition) => sheetMoves.limit(next.cells, position);
    const { active, anchor } = this.state;
    const selection = { active: limit(active), anchor: limit(anchor), edited: undefined };
    this.show({ cells: next.cells, widths: next.widths }, selection);
  }

  private readonly changeParts = (part: SheetPart, action: "before" | "after" | "remove") => {
    const { engine } = this;
    this.setState({ menu: undefined });
    this.input.current?.focus();
    if (!engine) return;
    const { bottom, left, right, top } = this.getSelection();
    const [first, last] = part === "rows" ? [top, bottom] : [left, right];
    const count = last - first + 1;
    const before: Sheet = this.state;
    const at = action === "after" ? last + 1 : first;
    const changed =
      action === "remove" ? engine.remove(part, at, count) : engine.insert(part, at, count);
    const widths = [...before.widths];
    if (part === "columns" && action === "remove") widths.splice(at, count);
    else if (part === "columns") widths.splice(at, 0, ...Array<number>(count).fill(newWidth));
    const next = cells.fill(changed);
    const full = (next[0] ?? []).map((_, index) => widths[index] ?? newWidth);
    this.history.add({ cells: before.cells, widths: before.widths });
    this.show({ cells: next, widths: full });
  };

  private fill(target: CellPosition): void {
    const range = this.getSelection();
    const [down, right] = [target.row - range.bottom, target.column - range.right];
    if (!this.engine || (down <= 0 && right <= 0)) return;
    const part = down >= right ? "rows" : "columns";
    const last = part === "rows" ? target.row : target.column;
    const before: Sheet = this.state;
    const filled = this.engine.extend(range, part, last);
    const end =
      part === "rows" ? { row: last, column: range.right } : { row: range.bottom, column: last };
    this.history.add({ cells: before.cells, widths: before.widths });
    this.show({ cells: filled }, { anchor: { row: range.top, column: range.left }, active: end });
  }

  // Selecting and editing

  private select(active: CellPosition, extend = false): void {
    this.setState(({ anchor }) => ({ active, anchor: extend ? anchor : active }));
    this.scrollTo(active);
  }

  private scrollTo({ column, row }: CellPosition): void {
    const root = this.root.current;
    if (!root) return;
    const left = this.leftOf(column);
    const right = left + (this.state.widths[column] ?? newWidth);
    const [top, bottom] = [row * rowHeight, (row + 1) * rowHeight];
    const [width, height] = [root.clientWidth - nameWidth, root.clientHeight - rowHeight];
    if (top < root.scrollTop) root.scrollTop = top;
    else if (bottom > root.scrollTop + height) root.scrollTop = bottom - height;
    if (left < root.scrollLeft) root.scrollLeft = left;
    else if (right > root.scrollLeft + width) root.scrollLeft = right - width;
  }

  /** From the first column's edge. */
  private leftOf = (column: number): number =>
    this.state.widths.slice(0, column).reduce((sum, width) => sum + width, 0);

  private startEditing(edited: string, staysInCell: boolean): void {
    this.staysInCell = staysInCell;
    this.setState(({ active }) => ({ edited, anchor: active }));
  }

  private commit(then?: CellPosition): void {
    const { active, edited } = this.state;
    const target = then ?? active;
    if (edited === undefined) this.select(target);
    else {
      this.write(active, [[edited]], { edited: undefined, active: target, anchor: target });
      this.scrollTo(target);
    }
  }

  private readonly handleKey = (event: KeyboardEvent): void => {
    if (event.nativeEvent.isComposing) return;
    const isHandled = this.runKey(event);
    if (isHandled) event.preventDefault();
  };

  private runKey(event: KeyboardEvent): boolean {
    const { key, shiftKey } = event;
    const { active, cells: sheet, edited } = this.state;
    const isCommand = event.ctrlKey || event.metaKey;
    const isEditing = edited !== undefined;
    const move = (direction: string) => sheetMoves.move(sheet, active, direction);
    if (key === "Enter") this.commit(move(shiftKey ? "ArrowUp" : "ArrowDown"));
    else if (key === "Tab") this.commit(move(shiftKey ? "ArrowLeft" : "ArrowRight"));
    else if (key === "Escape" && isEditing) this.setState({ edited: undefined });
    else if (isEditing) {
      if (this.staysInCell || !key.startsWith("Arrow")) return false;
      this.commit(move(key));
    } else if (sheetMoves.isMove(key)) {
      this.select(sheetMoves.move(sheet, active, key, isCommand), shiftKey);
    } else if (key === "F2") this.startEditing(sheet[active.row]?.[active.column] ?? "", true);
    else if (key === "Delete" || key === "Backspace") this.clear();
    else return isCommand && this.runCommand(key.toLowerCase(), shiftKey);
    return true;
  }

  private runCommand(key: string, shiftKey: boolean): boolean {
    const { cells: sheet } = this.state;
    if (key === "z") this.step(shiftKey ? "redo" : "undo");
    else if (key === "y") this.step("redo");
    else if (key === "a") {
      const { nOfCol, nOfRow } = cells.findExistinDataSize(sheet);
      const active = sheetMoves.limit(sheet, { row: nOfRow - 1, column: nOfCol - 1 });
      this.setState({ anchor: origin, active });
    } else return false;
    return true;
  }

  // The clipboard

  private readonly copy = (event: ClipboardEvent): void => {
    if (this.state.edited !== undefined) return;
    event.preventDefault();
    const range = this.getSelection();
    const block = cells.read(this.state.cells, range);
    const shown = block.map((row, rowIndex) =>
      row.map((text, columnIndex) =>
        spreadsheetColumns.isFormula(text)
          ? this.getShownValue({ row: range.top + rowIndex, column: range.left + columnIndex })
          : text,
      ),
    );
    const text = clipboardTable.write(shown);
    event.clipboardData.setData("text/plain", text);
    this.copied = { text, block, data: this.engine?.copy(range) };
  };

  private readonly cut = (event: ClipboardEvent): void => {
    if (this.state.edited !== undefined) return;
    this.copy(event);
    this.clear();
  };

  private readonly paste = (event: ClipboardEvent): void => {
    if (this.state.edited !== undefined) return;
    event.preventDefault();
    const text = event.clipboardData.getData("text/plain");
    if (!text) return;
    const { left: column, top: row } = this.getSelection();
    const own = this.copied?.text === text.replaceAll("\r\n", "\n") ? this.copied : undefined;
    const block = own?.block ?? clipboardTable.read(text);
    const written = cells.write(this.state.cells, { row, column }, block);
    const hasFormulas = own?.block.some((texts) => texts.some(spreadsheetColumns.isFormula));
    const next =
      own && hasFormulas && this.engine
        ? this.engine.paste(own.data, written, { row, column })
        : written;
    const active = { row: row + block.length - 1, column: column + (block[0]?.length ?? 1) - 1 };
    this.change({ cells: next, widths: this.widthsFor(next) }, { anchor: { row, column }, active });
  };

  // The pointer

  private cellAt(event: PointerEvent | MouseEvent): CellPosition {
    const { left = 0, top = 0 } = this.body.current?.getBoundingClientRect() ?? {};
    const x = event.clientX - left - nameWidth;
    const { cells: sheet, widths } = this.state;
    let right = 0;
    const column = widths.findIndex((width) => {
      right += width;
      return x < right;
    });
    return sheetMoves.limit(sheet, {
      row: Math.floor((event.clientY - top) / rowHeight),
      column: column < 0 ? widths.length : column,
    });
  }

  /** While a formula waits for an operand, a press on a cell names that cell. */
  private nameInFormula(position: CellPosition): boolean {
    const { active, edited } = this.state;
    const isSame = position.row === active.row && position.column === active.column;
    if (!edited || isSame || !/^\s*=(.*[-+*/^(,:;<>=&])?\s*$/.test(edited)) return false;
    this.setState({
      edited: edited + spreadsheetColumns.getCellName(position.row, position.column),
    });
    return true;
  }

  private readonly pressBody = (event: PointerEvent): void => {
    if (event.target === this.input.current && this.state.edited !== undefined) return;
    const position = this.cellAt(event);
    event.preventDefault();
    if (this.nameInFormula(position)) return;
    this.input.current?.focus();
    if (event.button !== 0) {
      const { bottom, left, right, top } = this.getSelection();
      const { column, row } = position;
      const isInside = row >= top && row <= bottom && column >= left && column <= right;
      if (!isInside) this.commit(position);
      return;
    }
    const handle = (event.target as HTMLElement).dataset;
    if (handle.fill) {
      this.drag(
        event,
        (to) => this.setState({ fillTo: to }),
        () => {
          const { fillTo } = this.state;
          this.setState({ fillTo: undefined });
          if (fillTo) this.fill(fillTo);
        },
      );
      return;
    }
    this.commit();
    if (handle.row) {
      const row = Number(handle.row);
      this.setState({ anchor: { row, column: 0 }, active: { row, column: this.lastColumn() } });
    } else this.select(position, event.shiftKey);
    this.drag(event, (to) =>
      this.select(handle.row ? { row: to.row, column: this.lastColumn() } : to, true),
    );
  };

  private lastColumn = (): number => this.state.widths.length - 1;

  private drag(
    { pointerId }: PointerEvent,
    onMove: (to: CellPosition) => void,
    onEnd?: () => void,
  ): void {
    const body = this.body.current;
    if (!body) return;
    body.setPointerCapture(pointerId);
    const move = (event: globalThis.PointerEvent) =>
      onMove(this.cellAt(event as unknown as PointerEvent));
    const end = () => {
      body.removeEventListener("pointermove", move);
      body.removeEventListener("lostpointercapture", end);
      onEnd?.();
    };
    body.addEventListener("pointermove", move);
    body.addEventListener("lostpointercapture", end);
  }

  private readonly pressHead = (event: PointerEvent<HTMLElement>): void => {
    const { column, resize } = (event.target as HTMLElement).dataset;
    if (column === undefined) return;
    event.preventDefault();
    const index = Number(column);
    if (resize) {
      this.resizeColumn(event, index);
      return;
    }
    this.commit();
    this.input.current?.focus();
    const { left, right } = this.getSelection();
    if (event.button !== 0 && index >= left && index <= right) return;
    const last = { row: this.state.cells.length - 1, column: index };
    this.setState(({ anchor }) => ({
      active: last,
      anchor: { row: 0, column: event.shiftKey ? anchor.column : index },
    }));
  };

  private resizeColumn(event: PointerEvent<HTMLElement>, index: number): void {
    const head = event.currentTarget;
    const before: Sheet = this.state;
    const start = event.clientX - (before.widths[index] ?? newWidth);
    head.setPointerCapture(event.pointerId);
    const move = ({ clientX }: globalThis.PointerEvent) =>
      this.setState({ widths: before.widths.with(index, Math.max(leastWidth, clientX - start)) });
    const end = () => {
      head.removeEventListener("pointermove", move);
      head.removeEventListener("lostpointercapture", end);
      this.history.add({ cells: before.cells, widths: before.widths });
    };
    head.addEventListener("pointermove", move);
    head.addEventListener("lostpointercapture", end);
  }

  private readonly openMenu = (event: MouseEvent): void => {
    event.preventDefault();
    const { column, row } = (event.target as HTMLElement).dataset;
    const parts: readonly SheetPart[] =
      column !== undefined ? ["columns"] : row !== undefined ? ["rows"] : ["rows", "columns"];
    this.setState({ menu: { x: event.clientX, y: event.clientY, parts } });
  };

  private readonly handleScroll = (): void => {
    const { firstRow } = this.state;
    const first = Math.floor((this.root.current?.scrollTop ?? 0) / rowHeight);
    if (Math.abs(first - firstRow) >= spareRows / 2) this.setState({ firstRow: first });
  };

  // Drawing

  private readonly getShownValue = (position: CellPosition): string =>
    this.engine?.getShownValue(position) ?? "";

  override render(): ReactNode {
    const { active, cells: sheet, menu, widths } = this.state;
    const width = nameWidth + this.leftOf(widths.length);
    return (
      <div className="spreadsheet">
        <div className="sheet-formula">
          <b>{spreadsheetColumns.getCellName(active.row, active.column)}</b>
          <span>{this.state.edited ?? sheet[active.row]?.[active.column]}</span>
        </div>
        <div
          ref={this.root}
          className="sheet-scroll"
          role="grid"
          aria-label="Data"
          onScroll={this.handleScroll}
          onContextMenu={this.openMenu}
        >
          {this.renderHead(width)}
          <div
            ref={this.body}
            className="sheet-body"
            style={{ width, height: sheet.length * rowHeight }}
            onPointerDown={this.pressBody}
            onDoubleClick={() => this.startEditing(sheet[active.row]?.[active.column] ?? "", true)}
          >
            {this.renderRows()}
            {this.renderSelection()}
          </div>
        </div>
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

  private renderHead(width: number): ReactNode {
    const { left, right } = this.getSelection();
    return (
      <div
        className="sheet-head"
        role="row"
        tabIndex={-1}
        style={{ width }}
        onPointerDown={this.pressHead}
      >
        <div className="sheet-corner" />
        {this.state.widths.map((columnWidth, index) => (
          <div
            key={spreadsheetColumns.getColumnName(index)}
            role="columnheader"
            tabIndex={-1}
            className={classNames(
              "sheet-column-name",
              index >= left && index <= right && "selected",
            )}
            style={{ width: columnWidth }}
            data-column={index}
          >
            {spreadsheetColumns.getColumnName(index)}
            <i data-column={index} data-resize />
          </div>
        ))}
      </div>
    );
  }

  private renderRows(): ReactNode {
    const { cells: sheet, firstRow, revision, widths } = this.state;
    const { bottom, top } = this.getSelection();
    const start = Math.max(0, firstRow - spareRows);
    return sheet.slice(start, firstRow + shownRows + spareRows).map((texts, offset) => (
      <SheetRow
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place
        key={start + offset}
        index={start + offset}
        texts={texts}
        widths={widths}
        isSelected={start + offset >= top && start + offset <= bottom}
        revision={revision}
        getShownValue={this.getShownValue}
      />
    ));
  }

  private renderSelection(): ReactNode {
    const { active, edited, fillTo } = this.state;
    const range = this.getSelection();
    const isEditing = edited !== undefined;
    const activeBox = this.boxOf(cells.rangeOf(active, active));
    return (
      <>
        <div className="sheet-selection" style={this.boxOf(range)}>
          {!isEditing && <i data-fill title="Drag to continue the cells" />}
        </div>
        {fillTo && (
          <div
            className="sheet-filling"
            style={this.boxOf({
              ...range,
              bottom: Math.max(range.bottom, fillTo.row),
              right: Math.max(range.right, fillTo.column),
            })}
          />
        )}
        <input
          ref={this.input}
          className={classNames("sheet-input", isEditing && "editing")}
          aria-label="Cell"
          style={{
            ...activeBox,
            width: isEditing ? Math.max(activeBox.width, 16 + 7 * edited.length) : activeBox.width,
          }}
          value={edited ?? ""}
          spellCheck={false}
          autoComplete="off"
          onChange={({ target }) =>
            isEditing
              ? this.setState({ edited: target.value })
              : this.startEditing(target.value, false)
          }
          onKeyDown={this.handleKey}
          onCopy={this.copy}
          onCut={this.cut}
          onPaste={this.paste}
          onBlur={() => edited !== undefined && this.commit()}
        />
      </>
    );
  }

  private boxOf({ bottom, left, right, top }: CellRange) {
    const x = this.leftOf(left);
    return {
      left: nameWidth + x,
      top: top * rowHeight,
      width: this.leftOf(right + 1) - x,
      height: (bottom - top + 1) * rowHeight,
    };
  }
}

/** No window shows more; the spare ones are there before the next scroll event. */
const shownRows = 40;
const spareRows = 20;
