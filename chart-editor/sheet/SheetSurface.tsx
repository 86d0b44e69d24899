/*
 * Draws the part of the sheet near the scroll position and turns presses, drags and scrolling into
 * calls to its owner. Sheet, selection and edited text come in as props; the state holds only the
 * scroll position and drags that aren't finished. A press is translated to a cell, the owner
 * answers whether a drag may select, and the follow function then reports pointer moves until the
 * capture ends. One input lies over the active cell and takes the focus after presses, so that
 * keys and clipboard events reach the owner through it.
 */
import {
  Component,
  createRef,
  type InputHTMLAttributes,
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
} from "react";
import { spreadsheetColumns } from "../../renderer/plot/charts/spreadsheetColumns.ts";
import { classNames } from "../../renderer/ui/dom/classNames.ts";
import { type CellPosition, type CellRange, cells } from "./cells.ts";
import type { SheetPart } from "./FormulaEngine.ts";
import type { Sheet, SheetColumn } from "./SheetHistory.ts";
import type { SheetMenuPlace } from "./SheetMenu.tsx";
import { rowHeight, SheetRow } from "./SheetRow.tsx";
import { sheetMoves } from "./sheetMoves.ts";

interface SheetSurfaceProps {
  readonly sheet: Sheet;
  /** Changes whenever formulas were computed. */
  readonly revision: number;
  readonly selection: CellRange;
  /** The cell that has the keys. */
  readonly active: CellPosition;
  /** Its text while it is edited. */
  readonly edited: string | undefined;
  readonly getShownValue: (position: CellPosition) => string;
  /** The field over the active cell, for the keys and the clipboard. */
  readonly input: InputHTMLAttributes<HTMLInputElement>;
  /** False when a drag from there selects nothing. */
  readonly onPress: (active: CellPosition, anchor?: CellPosition) => boolean;
  readonly onExtend: (active: CellPosition) => void;
  readonly onEdit: () => void;
  /** The selection's corner was dragged there. */
  readonly onFill: (target: CellPosition) => void;
  readonly onResize: (column: number, width: number) => void;
  readonly onMenu: (place: SheetMenuPlace) => void;
}

interface SheetSurfaceState {
  readonly firstRow: number;
  /**
   * Set only while the corner is dragged.
   */
  readonly fillTo?: CellPosition | undefined;
  /**
   * The width during a drag; the sheet itself gets it at the end.
   */
  readonly resized?: { readonly column: number; readonly width: number } | undefined;
}

/**
 * In pixels, the column of row numbers. It stays in sight, so scrollTo subtracts it from the
 * visible width.
 */
const nameWidth = 40;
const leastWidth = 24;
/** No window shows more; the spare ones are there before the next scroll event. */
const shownRows = 40;
/**
 * Rows drawn above and below. A redraw comes after half of them are scrolled, so some are left on
 * either side in the meantime.
 */
const spareRows = 20;

/** Draws the cells in sight and says what the pointer does with them. */
export class SheetSurface extends Component<SheetSurfaceProps, SheetSurfaceState> {
  override state: SheetSurfaceState = { firstRow: 0 };
  private readonly root = createRef<HTMLDivElement>();
  private readonly body = createRef<HTMLDivElement>();
  private readonly field = createRef<HTMLInputElement>();

  override componentDidUpdate(previous: SheetSurfaceProps): void {
    // Compared as objects: typing keeps the same active position and doesn't scroll, while a newly
    // committed one does.
    if (previous.active !== this.props.active) this.scrollTo(this.props.active);
  }

  focus(): void {
    // The browser would scroll to the field by its own rules; scrollTo does that here.
    this.field.current?.focus({ preventScroll: true });
  }

  /**
   * Gives the sheet's own array unless a column is being resized. SheetRow compares this array by
   * identity, so a fresh copy on each call would redraw all drawn rows.
   */
  private getColumns(): readonly SheetColumn[] {
    const { columns } = this.props.sheet;
    const { resized } = this.state;
    const column = resized && columns[resized.column];
    return column ? columns.with(resized.column, { ...column, width: resized.width }) : columns;
  }

  /** From the first column's edge. */
  private leftOf = (column: number): number =>
    this.getColumns()
      .slice(0, column)
      .reduce((sum, { width }) => sum + width, 0);

  /**
   * Pixels within the body, both ends of the range included. With columns 70 wide, column 1 in
   * rows 2 to 3 gives left 110, top 44, width 70 and height 44.
   */
  private boxOf({ bottom, left, right, top }: CellRange) {
    const x = this.leftOf(left);
    return {
      left: nameWidth + x,
      top: top * rowHeight,
      width: this.leftOf(right + 1) - x,
      height: (bottom - top + 1) * rowHeight,
    };
  }

  private scrollTo(position: CellPosition): void {
    const root = this.root.current;
    if (!root) return;
    const box = this.boxOf(cells.rangeOf(position, position));
    const left = box.left - nameWidth;
    // The head and the row names cover a part of the view, which is no room for cells.
    const [width, height] = [root.clientWidth - nameWidth, root.clientHeight - rowHeight];
    // Moves no further than needed. With 220 pixels of room and scrollTop 0, row 12 lies from 264
    // to 286, so scrollTop becomes 66 and the row ends at the lower edge. A row already in sight
    // changes nothing.
    root.scrollTop = Math.max(Math.min(root.scrollTop, box.top), box.top + box.height - height);
    root.scrollLeft = Math.max(Math.min(root.scrollLeft, left), left + box.width - width);
  }

  private readonly handleScroll = (): void => {
    const firstRow = Math.floor((this.root.current?.scrollTop ?? 0) / rowHeight);
    // Setting the state redraws, so small scrolls are left to the spare rows: with firstRow 0
    // nothing happens before row 10.
    if (Math.abs(firstRow - this.state.firstRow) >= spareRows / 2) this.setState({ firstRow });
  };

  // The pointer

  private cellAt(event: Pick<globalThis.MouseEvent, "clientX" | "clientY">): CellPosition {
    // The body moves with the scrolling, so its rectangle already contains the scroll offset.
    const { left = 0, top = 0 } = this.body.current?.getBoundingClientRect() ?? {};
    const x = event.clientX - left - nameWidth;
    const columns = this.getColumns();
    // The first column whose right edge is beyond x. With widths of 70, x = 100 is past 70 but
    // before 140 and gives column 1; over the row names x is negative and gives column 0.
    const column = columns.findIndex((_, index) => x < this.leftOf(index + 1));
    return sheetMoves.limit(this.props.sheet.cells, {
      row: Math.floor((event.clientY - top) / rowHeight),
      column: column < 0 ? columns.length : column,
    });
  }

  private readonly pressBody = (event: PointerEvent<HTMLElement>): void => {
    const target = event.target as HTMLElement;
    // In the text that is being edited the pointer sets the caret.
    if (target === this.field.current && this.props.edited !== undefined) return;
    event.preventDefault();
    const position = this.cellAt(event);
    // Only the row names carry data-row.
    const isRowName = target.dataset.row !== undefined;
    // Of a whole row its first cell has the keys, which stays in sight.
    const toActive = (to: CellPosition) => (isRowName ? { ...to, column: 0 } : to);
    if (event.button !== 0) {
      // Another button keeps a selection it was pressed in, so that the menu applies to all of it.
      if (!isInside(position, this.props.selection)) this.props.onPress(position);
    } else if (target.dataset.fill) {
      // The corner handle leaves the selection alone; only the end of the drag changes cells.
      follow(event, this.fillTo, this.endFilling);
    } else {
      // With the anchor in the last column and the active cell in the first, the whole row is
      // selected.
      const anchor = isRowName ? { ...position, column: this.getColumns().length - 1 } : undefined;
      // With Shift, onPress isn't called, since it would set a new anchor. Otherwise it returns
      // false when the press went into a formula, and then no drag follows.
      const isSelecting = event.shiftKey || this.props.onPress(toActive(position), anchor);
      if (event.shiftKey) this.props.onExtend(toActive(position));
      if (isSelecting) follow(event, (to) => this.props.onExtend(toActive(this.cellAt(to))));
    }
    this.focus();
  };

  private readonly fillTo = (event: globalThis.PointerEvent): void => {
    const texts = this.props.sheet.cells;
    const { column, row } = this.cellAt(event);
    // Long data end above the row that is left for typing.
    const isRoom = row === texts.length - 1 && texts[row - 1]?.some(Boolean);
    const fillTo = { column, row: isRoom ? row - 1 : row };
    this.setState({ fillTo });
    // Beside the sheet the pointer means cells that aren't in sight yet.
    this.scrollTo(fillTo);
  };

  private readonly endFilling = (): void => {
    const { fillTo } = this.state;
    this.setState({ fillTo: undefined });
    // Without a move there was no target, and a mere press on the corner fills nothing.
    if (fillTo) this.props.onFill(fillTo);
  };

  private readonly pressHead = (event: PointerEvent<HTMLElement>): void => {
    const { column: name, resize } = (event.target as HTMLElement).dataset;
    // The empty corner at the left has no column.
    if (name === undefined) return;
    event.preventDefault();
    const column = Number(name);
    const { selection, sheet } = this.props;
    if (resize) {
      this.resizeColumn(event, column);
      return;
    }
    const isSelected = column >= selection.left && column <= selection.right;
    if (event.button === 0 || !isSelected) {
      // The active cell is in row 0 and the anchor in the last row, so the whole column is
      // selected while its head stays near.
      const first = { row: 0, column };
      if (event.shiftKey) this.props.onExtend(first);
      else this.props.onPress(first, { row: sheet.cells.length - 1, column });
    }
    this.focus();
  };

  private resizeColumn(event: PointerEvent<HTMLElement>, column: number): void {
    // Where the column's left edge is on the screen. A column 70 wide pressed at 300 gives 230, so
    // moving to 330 makes it 100 wide, and moving to 240 would make 10, which is raised to 24.
    const start = event.clientX - (this.getColumns()[column]?.width ?? 0);
    follow(
      event,
      ({ clientX }) =>
        this.setState({ resized: { column, width: Math.max(leastWidth, clientX - start) } }),
      () => {
        const { resized } = this.state;
        // Told once at the end, so that a drag is a single change for the owner and not one for
        // each move.
        if (resized) this.props.onResize(column, resized.width);
        this.setState({ resized: undefined });
      },
    );
  }

  private readonly openMenu = (event: MouseEvent): void => {
    event.preventDefault();
    const { column, row } = (event.target as HTMLElement).dataset;
    // A row name offers rows, a column name offers columns, and a cell, having neither mark,
    // offers both.
    const parts: readonly SheetPart[] = [
      ...(column === undefined ? (["rows"] as const) : []),
      ...(row === undefined ? (["columns"] as const) : []),
    ];
    this.props.onMenu({ x: event.clientX, y: event.clientY, parts });
  };

  // Drawing

  override render(): ReactNode {
    const { onEdit, sheet } = this.props;
    // The body gets the size of the whole sheet though few rows are drawn, so the scroll bar fits
    // all of them.
    const width = nameWidth + this.leftOf(sheet.columns.length);
    return (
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
          style={{ width, height: sheet.cells.length * rowHeight }}
          onPointerDown={this.pressBody}
          onDoubleClick={onEdit}
        >
          {this.renderRows()}
          {this.renderSelection()}
          {this.renderField()}
        </div>
      </div>
    );
  }

  private renderHead(width: number): ReactNode {
    const { left, right } = this.props.selection;
    return (
      <div
        className="sheet-head"
        role="row"
        tabIndex={-1}
        style={{ width }}
        onPointerDown={this.pressHead}
      >
        <div className="sheet-corner" />
        {this.getColumns().map(({ width: columnWidth }, index) => {
          const name = spreadsheetColumns.getColumnName(index);
          const isSelected = index >= left && index <= right;
          return (
            <div
              key={name}
              role="columnheader"
              tabIndex={-1}
              className={classNames("sheet-column-name", isSelected && "selected")}
              style={{ width: columnWidth }}
              data-column={index}
            >
              {name}
              <i data-column={index} data-resize />
            </div>
          );
        })}
      </div>
    );
  }

  private renderRows(): ReactNode {
    const { getShownValue, revision, selection, sheet } = this.props;
    const { firstRow } = this.state;
    const columns = this.getColumns();
    // With firstRow 30 rows 10 to 89 are drawn.
    const start = Math.max(0, firstRow - spareRows);
    return sheet.cells.slice(start, firstRow + shownRows + spareRows).map((texts, offset) => {
      // The place in the whole sheet, also used as the key, so rows that stay drawn keep their
      // elements while scrolling.
      const index = start + offset;
      return (
        <SheetRow
          key={index}
          index={index}
          texts={texts}
          columns={columns}
          isSelected={index >= selection.top && index <= selection.bottom}
          revision={revision}
          getShownValue={getShownValue}
        />
      );
    });
  }

  private renderSelection(): ReactNode {
    const { edited, selection } = this.props;
    const { fillTo } = this.state;
    // The preview only grows down and to the right; a pointer above or left of the selection
    // leaves it as it is.
    const filled = fillTo && {
      ...selection,
      bottom: Math.max(selection.bottom, fillTo.row),
      right: Math.max(selection.right, fillTo.column),
    };
    return (
      <>
        <div className="sheet-selection" style={this.boxOf(selection)}>
          {edited === undefined && <i data-fill title="Drag to continue the cells" />}
        </div>
        {filled && <div className="sheet-filling" style={this.boxOf(filled)} />}
      </>
    );
  }

  /** It has the focus also while nothing is typed, so that input methods and the clipboard work. */
  private renderField(): ReactNode {
    // The owner's props are spread first, so the value and style set here win. The value is empty
    // until something is edited, which makes the first typed character replace the cell's text.
    const { active, edited, input } = this.props;
    const box = this.boxOf(cells.rangeOf(active, active));
    // A rough width of the text, so that it can reach over the next cells: 12 characters make 100
    // pixels, also in a column of 70.
    const width = edited === undefined ? box.width : Math.max(box.width, 16 + 7 * edited.length);
    return (
      <input
        {...input}
        ref={this.field}
        className={classNames("sheet-input", edited !== undefined && "editing")}
        aria-label="Cell"
        style={{ ...box, width }}
        value={edited ?? ""}
        spellCheck={false}
        autoComplete="off"
      />
    );
  }
}

const isInside = ({ column, row }: CellPosition, { bottom, left, right, top }: CellRange) =>
  row >= top && row <= bottom && column >= left && column <= right;

/** A drag that began on the element, also beside it. */
function follow(
  { currentTarget, pointerId }: PointerEvent<HTMLElement>,
  onMove: (event: globalThis.PointerEvent) => void,
  onEnd?: () => void,
): void {
  // With the capture, moves outside the element arrive here too. It is lost on release as well as
  // on a cancelled pointer, so one event ends both.
  currentTarget.setPointerCapture(pointerId);
  const end = () => {
    currentTarget.removeEventListener("pointermove", onMove);
    currentTarget.removeEventListener("lostpointercapture", end);
    onEnd?.();
  };
  currentTarget.addEventListener("pointermove", onMove);
  currentTarget.addEventListener("lostpointercapture", end);
}
