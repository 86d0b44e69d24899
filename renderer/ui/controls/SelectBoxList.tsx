/*
 * Draws the rows of an open select box and keeps one of them highlighted. New items or a new
 * current item are turned into a highlight before rendering, and the pointer, the arrow methods
 * and letter typing then move it through one shared setter. After a draw the id of the highlighted
 * row goes to the owner, and the row is scrolled into view unless the pointer put the highlight
 * there. Choosing is handed to the owner, who passes the outcome back as the current item.
 */
import {
  Component,
  type CSSProperties,
  createRef,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from "react";
import { classNames } from "../dom/classNames.ts";
import { NameTyping } from "./NameTyping.ts";
import { type SelectBoxKey, selectBoxKeys } from "./selectBoxKeys.ts";

export interface SelectBoxItem<Key extends SelectBoxKey = SelectBoxKey> {
  readonly key: Key;
  readonly value?: ReactNode;
  readonly hidden?: boolean;
  /** Drawn as a heading or separator. */
  readonly noSelect?: boolean;
  readonly disabled?: boolean;
}

interface SelectBoxListProps<Key extends SelectBoxKey> {
  id: string;
  /** The items left by the search. */
  items: readonly SelectBoxItem<Key>[];
  current: SelectBoxItem<Key> | undefined;
  style?: CSSProperties;
  onRenderItem?: (item: SelectBoxItem<Key>) => ReactNode;
  /**
   * The event is absent when the choice comes through selectItem.
   */
  onChoose: (item: SelectBoxItem<Key>, event?: MouseEvent) => void;
  /** The element id of the highlighted row. */
  onActiveChange: (id: string | undefined) => void;
}

interface SelectBoxListState<Key extends SelectBoxKey> {
  /** The highlighted item. */
  selectedItem?: SelectBoxItem<Key>;
  /** Where the highlight began, and the props it was found for. */
  start?: SelectBoxItem<Key>;
  items?: readonly SelectBoxItem<Key>[];
  current?: SelectBoxItem<Key>;
}

const { isSelectable, keysEqual } = selectBoxKeys;

/** The open list of a select box, with a highlight that the pointer and the arrow keys move. */
export class SelectBoxList<Key extends SelectBoxKey> extends Component<
  SelectBoxListProps<Key>,
  SelectBoxListState<Key>
> {
  override state: SelectBoxListState<Key> = {};
  private readonly list = createRef<HTMLDivElement>();
  private readonly typing = new NameTyping();
  /**
   * Kept out of the state because a change of this flag alone needs no redraw.
   */
  private highlightedByPointer = false;

  // The highlight begins at the current item, or at the first row when the search hides that.
  static getDerivedStateFromProps<Key extends SelectBoxKey>(
    { items, current }: SelectBoxListProps<Key>,
    state: SelectBoxListState<Key>,
  ): SelectBoxListState<Key> | null {
    // This also runs after setState, where unchanged props must leave the highlight that was just
    // set alone.
    if (items === state.items && current === state.current) return null;
    const start = (current && findByKey(items, current.key)) ?? items[0];
    const hasMoved = !state.items || !keysEqual(start?.key, state.start?.key);
    // The highlight survives new items while the starting row keeps its key. With a, b, c, current
    // b and the highlight on c, a search that leaves b and c keeps c, but one that leaves a and c
    // moves the start from b to a, and the highlight follows to a.
    const wanted = hasMoved ? start : (state.selectedItem ?? start);
    const selectable = items.filter(isSelectable);
    // The item is looked up again by key because the rows and move compare by reference, and an
    // object from the previous items would match nothing. A heading or a vanished item gives way
    // to the first selectable row, and an empty list to no highlight.
    const selectedItem = (wanted && findByKey(selectable, wanted.key)) ?? selectable[0];
    return { items, current, start, selectedItem };
  }

  override componentDidMount() {
    this.handleDrawn();
  }

  override componentDidUpdate() {
    this.handleDrawn();
  }

  /**
   * The list has no key handler of its own, so its owner calls these methods.
   */
  goDown = () => this.move(1);
  goUp = () => this.move(-1);
  goFirst = () => this.highlight(this.props.items.find(isSelectable));
  goLast = () => this.highlight(this.props.items.findLast(isSelectable));

  /** To the next one that begins with what is typed. */
  goToLetter = (event: KeyboardEvent) => {
    const { items } = this.props;
    // Unselectable items get a name too, so that an index into the names is also an index into the
    // items.
    const names = items.map((item) => (isSelectable(item) ? textOf(item) : ""));
    const current = items.indexOf(this.state.selectedItem as SelectBoxItem<Key>);
    const found = items[this.typing.find(event, names, current) ?? -1];
    if (found) this.highlight(found);
  };

  selectItem = () => {
    if (this.state.selectedItem) this.props.onChoose(this.state.selectedItem);
  };

  /** Stops at the ends of the list. */
  move(step: number) {
    const selectable = this.props.items.filter(isSelectable);
    const index = selectable.indexOf(this.state.selectedItem as SelectBoxItem<Key>);
    // Without a highlight the index is -1: a step down then lands on 0, and a step up starts past
    // the end, so with three rows 3 - 1 gives the last one. If nothing is selectable the target is
    // 0, which reads undefined and clears the highlight.
    const from = index < 0 && step < 0 ? selectable.length : index;
    const target = Math.max(0, Math.min(selectable.length - 1, from + step));
    this.highlight(selectable[target]);
  }

  private highlight(selectedItem: SelectBoxItem<Key> | undefined, byPointer = false) {
    // Set before the state, since handleDrawn reads it once the new highlight is drawn.
    this.highlightedByPointer = byPointer;
    if (selectedItem !== this.state.selectedItem) this.setState({ selectedItem });
  }

  private handleDrawn() {
    const { selectedItem } = this.state;
    const id = selectedItem && this.rowId(selectedItem);
    // Reported after each draw, changed or not, so a receiver that redraws the list must settle
    // when it gets the same id again.
    this.props.onActiveChange(id);
    // Under the pointer a half visible row stays where it is.
    if (id && !this.highlightedByPointer) this.scrollTo(document.getElementById(id));
  }

  private scrollTo(row: HTMLElement | null) {
    const list = this.list.current;
    if (!list || !row) return;
    // Counted from the nearest positioned ancestor, so the comparison with scrollTop relies on
    // that being the list.
    const top = row.offsetTop;
    const isVisible =
      top >= list.scrollTop && top + row.offsetHeight <= list.scrollTop + list.clientHeight;
    // In a list 200 high and scrolled to 0, a row 30 high at 180 ends at 210 and is cut off;
    // scrollTop becomes 80, which puts the row's top at half the height.
    if (!isVisible) list.scrollTop = top - list.clientHeight / 2;
  }

  private rowId(item: SelectBoxItem<Key>) {
    // The index counts hidden items as well, exactly as render does, or the id would point to
    // another row.
    return `${this.props.id}-${this.props.items.indexOf(item)}`;
  }

  override render() {
    const { id, items, style } = this.props;
    return (
      <div ref={this.list} role="listbox" id={id} className="select-box-list" style={style}>
        {items.map((item, index) => !item.hidden && this.renderRow(item, `${id}-${index}`))}
      </div>
    );
  }

  private renderRow(item: SelectBoxItem<Key>, id: string) {
    const { current, onRenderItem, onChoose } = this.props;
    const isCurrent = !item.noSelect && current !== undefined && keysEqual(item.key, current.key);
    const canSelect = isSelectable(item);
    const semantics = item.noSelect
      ? { role: "presentation" }
      : { role: "option", "aria-selected": isCurrent, "aria-disabled": item.disabled };
    return (
      <div
        key={id}
        id={id}
        {...semantics}
        className={classNames(
          "item",
          isCurrent && "last-selected",
          item === this.state.selectedItem && "selected",
          item.noSelect && "no-select",
          item.disabled && "disabled",
        )}
        onMouseMove={canSelect ? () => this.highlight(item, true) : undefined}
        onMouseDown={(event) => {
          // The focus stays on the box.
          event.preventDefault();
          // Selects on the press, not on the release. Rows that can't be selected still keep the
          // focus from moving.
          if (canSelect && event.button === 0) onChoose(item, event);
        }}
      >
        <div data-key={typeof item.key === "object" ? JSON.stringify(item.key) : item.key}>
          {onRenderItem ? onRenderItem(item) : item.value}
        </div>
      </div>
    );
  }
}

export function textOf({ value }: Pick<SelectBoxItem, "value">): string {
  return typeof value === "string" || typeof value === "number" ? String(value) : "";
}

/**
 * Keys can be objects, hence keysEqual instead of an identity check. Among duplicates the first
 * wins.
 */
function findByKey<Key extends SelectBoxKey>(items: readonly SelectBoxItem<Key>[], key: Key) {
  return items.find((item) => keysEqual(item.key, key));
}
