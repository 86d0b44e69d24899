/*
 * Lets the user pick the size of a table by pointer or arrow keys. Both write the same state, a
 * row and a column count, from which the marked cells and the extent of the grid are drawn. A
 * press or Enter hands the size to onSelect; Escape or the loss of focus calls onClose.
 */
import { Component, createRef, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";

export interface TableSize {
  readonly row: number;
  readonly column: number;
}

interface TableSizeChooserProps {
  readonly onSelect: (size: TableSize) => void;
  readonly onClose: () => void;
}

/** A cell with its distance to the next. */
const pitch = 15;
/** The frame around the cells. */
const inset = 7;
const fixedCells = 6;
const most = 12;
/**
 * Keeps a count between 1 and 12, for the size chosen as well as for the cells drawn.
 */
const clampSize = (count: number) => Math.max(1, Math.min(count, most));

/** A grid on which the size of a new table is shown. It grows with what is marked. */
export class TableSizeChooser extends Component<TableSizeChooserProps, TableSize> {
  override state: TableSize = { row: 3, column: 3 };
  private readonly element = createRef<HTMLDivElement>();

  override componentDidMount(): void {
    // Without the focus neither the keys nor the blur that closes the box would arrive.
    this.element.current?.focus({ preventScroll: true });
  }

  /**
   * A pointer 40 pixels from the left edge gives (40 - 7) / 15 = 2.2, so 3 columns. On the frame
   * the result may be 0 or less, which becomes 1.
   */
  private readSize({ clientX, clientY }: MouseEvent): TableSize {
    const { left = 0, top = 0 } = this.element.current?.getBoundingClientRect() ?? {};
    return {
      row: clampSize(Math.ceil((clientY - top - inset) / pitch)),
      column: clampSize(Math.ceil((clientX - left - inset) / pitch)),
    };
  }

  private handlePress = (event: MouseEvent): void => {
    event.preventDefault();
    event.stopPropagation();
    // Read from the press itself, so the size is right even if no mouse move came before.
    this.props.onSelect(this.readSize(event));
  };

  private handleKey = (event: KeyboardEvent): void => {
    const { row, column } = this.state;
    const steps: Readonly<Record<string, readonly [row: number, column: number]>> = {
      ArrowUp: [-1, 0],
      ArrowDown: [1, 0],
      ArrowLeft: [0, -1],
      ArrowRight: [0, 1],
    };
    const step = steps[event.key];
    // At a limit the size stays, but the key still counts as handled.
    if (step) this.setState({ row: clampSize(row + step[0]), column: clampSize(column + step[1]) });
    else if (event.key === "Enter") this.props.onSelect(this.state);
    else if (event.key === "Escape") this.props.onClose();
    else return;
    // Reached only by the keys handled above; others go on to the elements around.
    event.preventDefault();
    event.stopPropagation();
  };

  override render(): ReactNode {
    const { column, row } = this.state;
    // One more than is marked, so that the pointer can go on to it.
    const rows = clampSize(Math.max(row + 1, fixedCells));
    // With 3 marked there are 6 columns, with 6 there are 7, and with 12 it stays at 12.
    const columns = clampSize(Math.max(column + 1, fixedCells));
    return (
      <div
        ref={this.element}
        className="table-size-chooser"
        role="application"
        aria-label={`A table of ${row} rows and ${column} columns`}
        tabIndex={-1}
        style={{ gridTemplateColumns: `repeat(${columns}, ${pitch}px)` }}
        onMouseMove={(event) => this.setState(this.readSize(event))}
        onMouseDown={this.handlePress}
        onKeyDown={this.handleKey}
        onBlur={this.props.onClose}
      >
        {Array.from({ length: rows * columns }, (_, index) => {
          // Cells run row by row: of 6 columns, index 8 is in row 1, column 2, counted from 0, and
          // is marked from a size of 2 × 3 on.
          const isMarked = Math.floor(index / columns) < row && index % columns < column;
          // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
          return <i key={index} className={isMarked ? "marked" : undefined} />;
        })}
        <span>
          {row} × {column}
        </span>
      </div>
    );
  }
}
