/*
 * Shows a long list of characters as a grid of which only the rows near the scroll position are in
 * the DOM. Measuring the box gives the columns and the rows in view, scrolling gives the first
 * row, and render cuts the matching piece out of the characters. After each update another frame
 * is requested until enough rows are drawn. Pointer and keys both end in the onHover and onSelect
 * of the caller.
 */
import { Component, createRef, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";
import { classNames } from "../../ui/dom/classNames.ts";
import type { SpecialCharInfo } from "./unicodeCharacterNames.ts";

interface SpecialCharListProps {
  readonly label: string;
  readonly className: string;
  readonly chars: readonly SpecialCharInfo[];
  readonly onSelect: (info: SpecialCharInfo) => void;
  readonly onHover: (info: SpecialCharInfo) => void;
}

interface SpecialCharListState {
  /**
   * The array that the rest of the state belongs to, kept to notice when the props bring another.
   */
  readonly chars: readonly SpecialCharInfo[];
  readonly columns: number;
  /** Rows of cells. */
  readonly firstRow: number;
  /**
   * How many rows fit the box, with one to spare; 0 until it has been measured.
   */
  readonly shownRows: number;
  /** Of the rows in view, those that exist already. */
  readonly drawnRows: number;
  /** Where the keys are. */
  readonly current: number;
}

/**
 * In pixels. Measuring, scrolling and the height of the inner box all count in it, so cells must
 * really be drawn at this size.
 */
const cellSize = 24;
/** The browser looks for a font for each new character, about half a millisecond long. The rows come
 * over a few frames, so that the next letter of a search needn't wait for them. */
const rowsPerFrame = 2;
/**
 * Gives each list its own prefix for the ids of its cells.
 */
let lastId = 0;

/**
 * Characters side by side in a box that scrolls. Only the rows in view exist, since a search may
 * find tens of thousands. A press chooses and leaves the focus where it is; with the focus, keys
 * move and choose.
 */
export class SpecialCharList extends Component<SpecialCharListProps, SpecialCharListState> {
  /**
   * The empty array is never the one in the props, so the first render already starts with the
   * real characters.
   */
  override state: SpecialCharListState = { columns: 1, shownRows: 0, ...startWith([]) };
  private readonly id = `character-list-${++lastId}`;
  private readonly box = createRef<HTMLDivElement>();
  private nextFrame = 0;
  private isScrolled = false;
  private readonly sizeObserver = new ResizeObserver(() => this.measure());

  static getDerivedStateFromProps({ chars }: SpecialCharListProps, state: SpecialCharListState) {
    // Compared by identity: a caller that builds a new array for each render would send the list
    // back to its start each time.
    return chars === state.chars ? null : startWith(chars);
  }

  override componentDidMount(): void {
    this.measure();
    this.sizeObserver.observe(this.box.current as HTMLElement);
  }

  override shouldComponentUpdate(next: SpecialCharListProps, state: SpecialCharListState): boolean {
    // A new label or class name alone draws nothing. New handlers still work, since they are read
    // from the props when an event comes.
    return next.chars !== this.props.chars || state !== this.state;
  }

  override componentDidUpdate(previous: SpecialCharListProps): void {
    // The state is back at row 0 already, and the box has to follow. An unscrolled box is left
    // alone.
    if (previous.chars !== this.props.chars && this.isScrolled) this.box.current?.scrollTo(0, 0);
    // For 11 rows in view, drawnRows goes 2, 4, 6 and so on to 12, and then the frames stop.
    if (this.state.drawnRows >= this.state.shownRows) return;
    // Other updates may come before the frame does; this keeps a single one pending.
    cancelAnimationFrame(this.nextFrame);
    this.nextFrame = requestAnimationFrame(() =>
      this.setState(({ drawnRows }) => ({ drawnRows: drawnRows + rowsPerFrame })),
    );
  }

  override componentWillUnmount(): void {
    cancelAnimationFrame(this.nextFrame);
    this.sizeObserver.disconnect();
  }

  focus = (): void => this.box.current?.focus();

  private measure(): void {
    const { clientWidth = 0, clientHeight = 0 } = this.box.current ?? {};
    // At least one, even for a box without width, because rows are found by dividing by it.
    const columns = Math.max(1, Math.floor(clientWidth / cellSize));
    // A box of 240 pixels holds 10 rows, but shows parts of 11 when scrolled by half a cell.
    const shownRows = Math.ceil(clientHeight / cellSize) + 1;
    if (columns !== this.state.columns || shownRows !== this.state.shownRows) {
      this.setState({ columns, shownRows });
    }
  }

  private readonly handleScroll = (): void => {
    const { scrollTop = 0 } = this.box.current ?? {};
    this.isScrolled = scrollTop > 0;
    const firstRow = Math.floor(scrollTop / cellSize);
    // Scrolling within a row needs no new cells, so it causes no render.
    if (firstRow !== this.state.firstRow) this.setState({ firstRow });
  };

  private findInfo({ target }: MouseEvent): SpecialCharInfo | undefined {
    // The handlers sit on the box, not on each cell. The index counts from the start of all
    // characters, and beside the cells there is none.
    const cell = (target as Element).closest<HTMLElement>("[data-index]");
    return cell ? this.props.chars[Number(cell.dataset.index)] : undefined;
  }

  private readonly handleHover = (event: MouseEvent): void => {
    const info = this.findInfo(event);
    if (info) this.props.onHover(info);
  };

  private readonly handlePress = (event: MouseEvent): void => {
    const info = event.button === 0 ? this.findInfo(event) : undefined;
    if (!info) return;
    event.preventDefault();
    this.props.onSelect(info);
  };

  private readonly handleKey = (event: KeyboardEvent): void => {
    const { chars, onHover, onSelect } = this.props;
    const { columns, current, shownRows } = this.state;
    const info = chars[current];
    // Combinations are left to others. Past this line the list isn't empty and current is a valid
    // index.
    if (event.ctrlKey || event.altKey || event.metaKey || !info) return;
    if (event.key === "Enter" || event.key === " ") {
      event.preventDefault();
      onSelect(info);
      return;
    }
    // With 11 rows shown and 10 columns this is 90 characters, 9 rows, so one row of the old view
    // stays visible.
    const page = columns * Math.max(1, shownRows - 2);
    const steps: Readonly<Record<string, number>> = {
      ...{ ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns },
      ...{ PageUp: -page, PageDown: page, Home: -chars.length, End: chars.length },
    };
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    // Home and End step by the whole length and rely on this limit. So does the arrow down: from
    // 18 of 25 characters in 10 columns it goes to 24, not 28.
    const next = Math.min(Math.max(current + step, 0), chars.length - 1);
    // The scroll event that follows sets firstRow, which brings the cells of the new place.
    this.scrollTo(Math.floor(next / columns));
    this.setState({ current: next });
    onHover(chars[next] as SpecialCharInfo);
  };

  /**
   * Moves no further than needed to show the whole row. In a box of 240 pixels at the top, row 12
   * ends at 312, so it scrolls to 72; a row in full view changes nothing.
   */
  private scrollTo(row: number): void {
    const box = this.box.current;
    if (!box) return;
    const top = row * cellSize;
    if (top < box.scrollTop) box.scrollTop = top;
    else box.scrollTop = Math.max(box.scrollTop, top + cellSize - box.clientHeight);
  }

  /**
   * On getting the focus, the list reports the character that Enter would choose.
   */
  private readonly showCurrent = (): void => {
    const info = this.props.chars[this.state.current];
    if (info) this.props.onHover(info);
  };

  override render(): ReactNode {
    const { chars, className, label } = this.props;
    const { columns, current, drawnRows, firstRow, shownRows } = this.state;
    const first = firstRow * columns;
    const shown = chars.slice(first, first + Math.min(drawnRows, shownRows) * columns);
    // The current cell may be scrolled away or not drawn yet, and then there is no element whose
    // id could be named.
    const isCurrentShown = current >= first && current < first + shown.length;
    return (
      <div
        ref={this.box}
        role="listbox"
        tabIndex={0}
        aria-label={label}
        aria-activedescendant={isCurrentShown ? `${this.id}-${current}` : undefined}
        className={classNames("special-char-list", className)}
        onScroll={this.handleScroll}
        // A resting pointer enters the cells that a search puts below it, and means none of them.
        onMouseMove={this.handleHover}
        onMouseDown={this.handlePress}
        onKeyDown={this.handleKey}
        onFocus={this.showCurrent}
      >
        <div
          role="presentation"
          className="special-char-rows"
          style={{
            width: columns * cellSize,
            height: Math.ceil(chars.length / columns) * cellSize,
            paddingTop: firstRow * cellSize,
          }}
        >
          {shown.map((info, index) => (
            <span
              key={info.value}
              id={`${this.id}-${first + index}`}
              role="option"
              tabIndex={-1}
              aria-selected={first + index === current}
              aria-label={info.description}
              data-index={first + index}
              className="special-symbol-dialog__special-char"
            >
              {toVisible(info)}
            </span>
          ))}
        </div>
      </div>
    );
  }
}

/**
 * What starts afresh with other characters. Columns and shownRows depend on the box and are kept.
 */
const startWith = (chars: readonly SpecialCharInfo[]) => ({
  chars,
  firstRow: 0,
  current: 0,
  drawnRows: rowsPerFrame,
});

/** A combining mark needs something to stand on. */
export const toVisible = ({ char, description }: SpecialCharInfo): string =>
  description.startsWith("COMBINING ") ? `\u25cc${char}` : char;
