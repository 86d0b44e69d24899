/*
 * Draws a list of symbols of which one row is selected, and reports the chosen symbol through
 * onItemCommit. Keys bubble up to the outer element, also from a filter field drawn inside it; the
 * parent's onKeyDown is asked first, then the list's own keys. Keys and pointer moves both change
 * selectedIndex, and after each update the list scrolls to that row. Enter and a mouse press meet
 * in commit. Another data array from the parent puts the selection back on the first row.
 */
import { Component, createRef, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";
import { List, type ListImperativeAPI } from "react-window";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { mobileTabletScale } from "../ui/dom/mobileTabletScale.ts";
import { scrollContainment } from "../ui/dom/scrollContainment.ts";
import "./elements.ts";
import { SymbolDescriptionLine } from "./SymbolDescriptionLine.tsx";
import { SymbolListItem, type SymbolRowProps } from "./SymbolListItem.tsx";
import { findNextTab, SymbolTabStrip } from "./SymbolTabStrip.tsx";
import "./symbolList.css";
import type { TabItem } from "./types.ts";

export interface SymbolListProps {
  /**
   * Compared by identity: an equal but newly built array resets the selection, so parents should
   * pass the same array until the symbols really change.
   */
  readonly data: readonly SymbolInfo[];
  readonly baseMathModeFontFamily: string;
  /** With Shift held, symbols come with their hidden elements. */
  readonly onItemCommit: (info: SymbolInfo, isExpanded: boolean) => void;
  /** Asked first; true keeps the key from the list. `isChosen` once the user went to another row. */
  readonly onKeyDown?: ((event: KeyboardEvent, isChosen: boolean) => boolean) | undefined;
  readonly tabItems?: readonly TabItem[] | undefined;
  readonly tabSelectedKey?: string | undefined;
  /**
   * The tabs are drawn only if both this and tabItems are given.
   */
  readonly onTabSelect?: ((key: string) => void) | undefined;
  /** What it draws keeps the focus; with these attributes it tells which row is selected. */
  readonly renderFilter?: ((attributes: SelectedRowAttributes) => ReactNode) | undefined;
  /**
   * Drawn inside the element that listens for keys, below the list and its description.
   */
  readonly renderExtra?: (() => ReactNode) | undefined;
  readonly itemsHeight?: number | undefined;
  /** What to do when nothing is found. */
  readonly emptyHint?: string | undefined;
  /** For a list without a search field, so that the keys work at once. */
  readonly mainContainerFocus?: boolean | undefined;
}

export interface SelectedRowAttributes {
  readonly "aria-controls": string;
  /**
   * Undefined when no row is selected because the list is empty.
   */
  readonly "aria-activedescendant": string | undefined;
}

interface SymbolListState {
  /**
   * The array that selectedIndex belongs to, kept so that a new one from the props can be noticed.
   */
  readonly data: readonly SymbolInfo[];
  readonly selectedIndex: number;
  /**
   * True while Shift is held down; it affects how the rows are drawn. What a commit does depends
   * on the Shift state of its own event.
   */
  readonly isExpanded: boolean;
}

const rowsHeight = 209;
const rowHeight = 25;
/**
 * Only full rows count: 209 / 25 is 8.36, so a page is 8 rows.
 */
const rowsOnPage = Math.floor(rowsHeight / rowHeight);
const steps: Readonly<Record<string, number>> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -rowsOnPage,
  PageDown: rowsOnPage,
};

/**
 * Shared by all lists of the module, so two lists that are open together get different ids.
 */
let lastId = 0;

/** Symbols to choose from with the keyboard or the mouse. Only the rows in view exist. */
export class SymbolList extends Component<SymbolListProps, SymbolListState> {
  override state: SymbolListState = {
    data: this.props.data,
    selectedIndex: 0,
    isExpanded: false,
  };
  private readonly id = `symbol-list-${++lastId}`;
  private readonly root = createRef<HTMLDivElement>();
  private readonly list = createRef<ListImperativeAPI>();
  /**
   * Remembered so that unmounting unregisters the same element that was registered, without
   * relying on the ref at that time.
   */
  private rowsElement: HTMLElement | null = null;
  /** A list that opens or scrolls under a resting pointer sends moves too: only one to another
   * place is the user's. */
  private pointer: { readonly x: number; readonly y: number } | undefined;

  /**
   * Runs before each draw, so no draw combines new data with an old index that may lie past its
   * end. isExpanded isn't touched, as Shift may still be held.
   */
  static getDerivedStateFromProps({ data }: SymbolListProps, state: SymbolListState) {
    return data === state.data ? null : { data, selectedIndex: 0 };
  }

  override componentDidMount(): void {
    // The outer element has tabIndex -1, which lets code focus it though Tab doesn't reach it.
    if (this.props.mainContainerFocus) this.root.current?.focus({ preventScroll: true });
    this.rowsElement = this.list.current?.element ?? null;
    if (this.rowsElement) scrollContainment.registerEventToFixScroll(this.rowsElement);
  }

  /**
   * A change of isExpanded alone doesn't scroll. An empty list is left out because its
   * selectedIndex is still 0 and there is no row 0 to scroll to.
   */
  override componentDidUpdate(_previous: SymbolListProps, previous: SymbolListState): void {
    const { data, selectedIndex } = this.state;
    const isSame = data === previous.data && selectedIndex === previous.selectedIndex;
    if (!isSame && data.length > 0) this.list.current?.scrollToRow({ index: selectedIndex });
  }

  override componentWillUnmount(): void {
    if (this.rowsElement) scrollContainment.unregisterEventToFixScroll(this.rowsElement);
  }

  // Keys

  private handleKeyDown = (event: KeyboardEvent): void => {
    // While an input method is composing, Enter and the arrows belong to it and mustn't choose a
    // symbol.
    if (event.nativeEvent.isComposing) return;
    // The `||` keeps the order: handleKey runs only if the parent didn't take the key. Keys that
    // neither takes, such as letters, go on with their default and so reach the filter field.
    if (this.props.onKeyDown?.(event, this.state.selectedIndex > 0) || this.handleKey(event)) {
      event.preventDefault();
      event.stopPropagation();
    }
  };

  /**
   * True means that the key is used up, even if it had no effect: Enter in an empty list commits
   * nothing and still goes no further.
   */
  private handleKey({ key, shiftKey }: KeyboardEvent): boolean {
    const step = steps[key];
    if (step !== undefined) this.move(step);
    else if (key === "Shift") this.setState({ isExpanded: true });
    else if (key === "Enter") this.commit(this.state.selectedIndex, shiftKey);
    else if (key === "Tab") this.showNextTab(shiftKey ? -1 : 1);
    else return false;
    return true;
  }

  /**
   * Collapses the rows again on release. Every keyup stops here, whichever key it was.
   */
  private handleKeyUp = (event: KeyboardEvent): void => {
    if (event.key === "Shift") this.setState({ isExpanded: false });
    event.stopPropagation();
  };

  /**
   * Stays within the rows without wrapping. With 20 rows, PageDown from 15 gives 23 and is cut to
   * 19. With no rows the upper bound is -1, and the outer max brings it back to 0. The updater
   * form lets several steps add up before a redraw.
   */
  private move(step: number): void {
    this.setState(({ data, selectedIndex }) => ({
      selectedIndex: Math.max(0, Math.min(selectedIndex + step, data.length - 1)),
    }));
  }

  /**
   * Only asks the parent for the other tab; the parent has to pass the new tabSelectedKey and
   * data.
   */
  private showNextTab(step: 1 | -1): void {
    const { tabItems = [], tabSelectedKey, onTabSelect } = this.props;
    const next = findNextTab(tabItems, tabSelectedKey, step);
    if (next) onTabSelect?.(next.key);
  }

  // Pointer

  private handleHover = (index: number, { clientX: x, clientY: y }: MouseEvent): void => {
    const previous = this.pointer;
    // Stored for ignored events as well, since each event is compared with the one just before it.
    // The first event has nothing to compare with and never selects.
    this.pointer = { x, y };
    const isMoved = previous && (previous.x !== x || previous.y !== y);
    if (isMoved && index !== this.state.selectedIndex) this.setState({ selectedIndex: index });
  };

  /** The pressed row is the chosen one, whatever the keys have selected. */
  private handlePress = (index: number, event: MouseEvent): void => {
    // Only the main button chooses.
    if (event.button !== 0) return;
    event.preventDefault();
    this.commit(index, event.shiftKey);
  };

  /**
   * An index without a symbol, as in an empty list, is ignored.
   */
  private commit(index: number, isExpanded: boolean): void {
    const info = this.state.data[index];
    if (info) this.props.onItemCommit(info, isExpanded);
  }

  // Drawing

  override render(): ReactNode {
    const { baseMathModeFontFamily, emptyHint, onTabSelect, renderExtra, renderFilter } =
      this.props;
    // The height is a wish: the style below takes off --list-shortage but keeps at least 50px.
    // With 209 and a shortage of 180px, 29px would remain, so 50px is used.
    const { itemsHeight = rowsHeight, tabItems, tabSelectedKey } = this.props;
    const { data, isExpanded, selectedIndex } = this.state;
    // Undefined for an empty list, which also drops the description line and
    // aria-activedescendant. Otherwise that attribute is the list's id plus the index, as in
    // symbol-list-1-0, and has to match the id of the row.
    const selected = data[selectedIndex];
    const fontFamily = mathFontTables.mathFontFamilyFromKey("raw", baseMathModeFontFamily);
    return (
      <div
        ref={this.root}
        className="symbol-list"
        tabIndex={-1}
        onKeyDown={this.handleKeyDown}
        onKeyUp={this.handleKeyUp}
      >
        <ac-main>
          <div className="auto-complete-content">
            {renderFilter?.({
              "aria-controls": this.id,
              "aria-activedescendant": selected && `${this.id}-${selectedIndex}`,
            })}
            <List<SymbolRowProps>
              listRef={this.list}
              id={this.id}
              className="math-symbol-container"
              role="listbox"
              aria-label="Symbols"
              style={
                {
                  height: `max(50px, ${itemsHeight}px - var(--list-shortage, 0px))`,
                  "--symbol-font": fontFamily,
                } as React.CSSProperties
              }
              defaultHeight={itemsHeight}
              rowComponent={SymbolListItem}
              rowCount={data.length}
              rowHeight={getRowHeight}
              rowProps={{
                listId: this.id,
                data,
                selectedIndex,
                isExpanded,
                baseMathModeFontFamily,
                onHover: this.handleHover,
                onPress: this.handlePress,
              }}
            />
            {data.length === 0 && (
              <div className="symbol-list-empty" role="status">
                Nothing found
                {emptyHint && <p>{emptyHint}</p>}
              </div>
            )}
          </div>
          {tabItems && onTabSelect && (
            <SymbolTabStrip items={tabItems} selectedKey={tabSelectedKey} onSelect={onTabSelect} />
          )}
        </ac-main>
        {selected && !appEnvironment.isMobileOrTablet() && (
          <SymbolDescriptionLine item={selected} />
        )}
        {renderExtra?.()}
      </div>
    );
  }
}

/**
 * Symbols may bring a height of their own; the others get 25. Both are scaled, so at a scale of 2
 * a plain row takes 50. The scale is read on each call.
 */
const getRowHeight = (index: number, { data }: SymbolRowProps): number =>
  (data[index]?.height ?? rowHeight) * mobileTabletScale.autocompleteItemsScale();
