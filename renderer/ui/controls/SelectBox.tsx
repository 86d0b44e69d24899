/*
 * Shows the current item in a box and opens a list of the others by mouse or keyboard, with a
 * search if asked. Opening only sets state; once that is rendered, `componentDidUpdate` starts
 * listening for presses outside, scrolling and Escape, and measures the list so that the next
 * render can place it. Keys arrive at the outer element and are handed to the list, which moves
 * the highlight and calls `choose`. That checks the item, closes and reports the key. The value is
 * not kept here: until the owner passes it back, the box shows the old one.
 */
import {
  Component,
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { classNames } from "../dom/classNames.ts";
import { CursorEventInfoBuilder } from "../dom/cursorEventInfo.ts";
import { getElementClientSize, getElementRect } from "../dom/elementGeometry.ts";
import { type KeyInfo, keydownStack } from "../dom/keydownStack.ts";
import { onPressOutside } from "../dom/onPressOutside.ts";
import { onScrollAround } from "../dom/onScrollAround.ts";
import { pointerEvents } from "../dom/pointerEvents.ts";
import { popupPlacement, type Size } from "../dom/popupPlacement.ts";
import { showOnTop } from "../dom/showOnTop.ts";
import { Icon } from "../icons/icons.tsx";
import "./SelectBox.css";
import { typingPlace } from "../dialogs/typingPlace.ts";
import { type SelectBoxItem, SelectBoxList, textOf } from "./SelectBoxList.tsx";
import { type SelectBoxKey, selectBoxKeys } from "./selectBoxKeys.ts";

export type { SelectBoxItem } from "./SelectBoxList.tsx";

export interface SelectBoxProps<Key extends SelectBoxKey> {
  data?: readonly SelectBoxItem<Key>[];
  /** The current item's key; the first item's without it. */
  value?: Key;
  onChange?: (key: Key) => void;
  width?: number;
  /**
   * The width of the list; that of the box without it.
   */
  expansionWidth?: number;
  /**
   * Spread after `width` on the outer element, so a width in here wins there, but the list doesn't
   * follow it.
   */
  style?: CSSProperties;
  selectBoxStyle?: CSSProperties;
  inputStyle?: CSSProperties;
  itemsStyle?: CSSProperties;
  className?: string;
  variant?: "compact";
  searchable?: boolean;
  searchPlaceholder?: string;
  disabled?: boolean;
  title?: string;
  ariaLabel?: string;
  /** Of a label beside it, where it has no name of its own. */
  "aria-labelledby"?: string;
  id?: string;
  onRenderItem?: (item: SelectBoxItem<Key>) => ReactNode;
  onRenderValue?: (item: SelectBoxItem<Key>) => ReactNode;
  /** Shows no value. */
  showEmpty?: boolean;
  hideCaret?: boolean;
  standoutOnHover?: boolean;
  expandDirection?: "up";
  focusOnMount?: boolean;
  /**
   * Holds back the press on the box as well as the mouse event that chooses an item.
   */
  stopPropagationOnSelect?: boolean;
}

interface SelectBoxState {
  isExpanded: boolean;
  searchText: string;
  /** The whole list is shown until the user types. */
  searchChanged: boolean;
  arrowClassName: "" | "selected";
  expandContainerSize?: Size;
}

/**
 * Each closing sets all three at once. The measured size is not among them; `open` clears it.
 */
const closed = { isExpanded: false, searchText: "", searchChanged: false };
const defaultWidth = 200;

/**
 * The drop-down list of the whole page. It reports the chosen key; its owner passes it back as the
 * new value.
 */
export class SelectBox<Key extends SelectBoxKey = SelectBoxKey> extends Component<
  SelectBoxProps<Key>,
  SelectBoxState
> {
  private static nextId = 0;
  /** Two pages side by side in one test can't both have the focus. */
  static __testDisableCollapsedOnBlur = false;

  override state: SelectBoxState = { ...closed, arrowClassName: "" };
  /**
   * Numbered for each box, so that `aria-controls` leads to its own list when a page has several.
   */
  private readonly listId = `ui-select-${++SelectBox.nextId}`;
  private activeId: string | undefined;
  /**
   * True from a loss of focus until the focus returns or the delayed check in `handleBlur` has
   * closed the list.
   */
  private isBlurring = false;
  /**
   * Scheduled callbacks may run after the box is gone and ask this first.
   */
  private mounted = false;
  private container: HTMLElement | null = null;
  private inputContainer: HTMLElement | null = null;
  private expandContainer: HTMLElement | null = null;
  private items: SelectBoxList<Key> | null = null;
  private searchInput: HTMLInputElement | null = null;
  /**
   * Set while the list is open. It clears itself when called, so that closing and then unmounting
   * stops things only once.
   */
  private stopListening: (() => void) | undefined;

  override componentDidMount() {
    this.mounted = true;
    if (!this.props.focusOnMount) return;
    scheduler.next(() => {
      if (this.mounted && !this.props.disabled) this.focusBox();
    }, 50);
  }

  override componentDidUpdate(previous: SelectBoxProps<Key>, previousState: SelectBoxState) {
    const { disabled, searchable } = this.props;
    const { isExpanded } = this.state;
    // The state is closed too, not just the drawing, or the list would reappear once the box is
    // enabled again. The listeners are stopped in the update that follows.
    if (isExpanded && ((disabled && !previous.disabled) || (!searchable && previous.searchable))) {
      this.setState(closed);
      return;
    }
    if (isExpanded !== previousState.isExpanded) {
      this.stopListening?.();
      if (isExpanded) this.handleOpened();
    }
    this.measureList();
  }

  override componentWillUnmount() {
    this.mounted = false;
    this.stopListening?.();
  }

  /**
   * Runs after the render that opened the list, when the refs of the list and of the search input
   * are set.
   */
  private handleOpened() {
    const stopOutside = onPressOutside(this.container, () => this.setState(closed));
    // The place is no state but is worked out in `getListStyle`, so drawing again is enough to
    // move the list along.
    const stopFollowing = onScrollAround(
      () => this.expandContainer,
      () => this.forceUpdate(),
    );
    keydownStack.stack(this.closeOnEscape);
    this.stopListening = () => {
      stopOutside();
      stopFollowing();
      keydownStack.remove(this.closeOnEscape);
      this.stopListening = undefined;
    };
    // Present only in a searchable box. With its text selected, the first key replaces the current
    // item's name.
    this.searchInput?.focus({ preventScroll: true });
    this.searchInput?.select();
  }

  /**
   * Called after each update, and sets state itself: without the comparison with the known size it
   * would go on forever. The list is therefore drawn once without a size, then placed with it.
   */
  private measureList() {
    if (!this.state.isExpanded || !this.expandContainer) return;
    const size = getElementClientSize(this.expandContainer);
    const known = this.state.expandContainerSize;
    if (known?.width === size.width && known.height === size.height) return;
    this.setState({ expandContainerSize: size });
  }

  private getCurrentItem(): SelectBoxItem<Key> | undefined {
    const { data = [], value } = this.props;
    // Null counts as no value. A value that no item has gives undefined, and the box stays blank.
    if (value === undefined || value === null) return data[0];
    return data.find((item) => selectBoxKeys.keysEqual(item.key, value));
  }

  private getShownItems(): readonly SelectBoxItem<Key>[] {
    const { data = [], searchable } = this.props;
    const { searchText, searchChanged } = this.state;
    // A search text that was deleted again shows the whole list too. Otherwise headings are
    // filtered by their text like other items.
    if (!searchable || !searchChanged || !searchText) return data;
    const wanted = searchText.toLowerCase();
    return data.filter((item) => textOf(item).toLowerCase().includes(wanted));
  }

  /**
   * The old size is dropped, since the data may have changed since the list was last open.
   */
  private open() {
    const current = this.getCurrentItem();
    this.setState({
      isExpanded: true,
      searchText: this.props.searchable && current ? textOf(current) : "",
      searchChanged: false,
      expandContainerSize: undefined,
    });
  }

  private focusBox() {
    this.container?.focus({ preventScroll: true });
  }

  private choose = (item: SelectBoxItem<Key>, event?: MouseEvent) => {
    const { data = [], disabled, searchable, stopPropagationOnSelect, onChange } = this.props;
    if (stopPropagationOnSelect) event?.stopPropagation();
    // The item must still be in the current data and selectable there; looking only at the one
    // handed in would let an outdated item through.
    const isKnown = data.some(
      ({ key, ...rest }) =>
        selectBoxKeys.isSelectable(rest) && selectBoxKeys.keysEqual(key, item.key),
    );
    if (disabled || !isKnown || !selectBoxKeys.isSelectable(item)) return;
    // Before closing, because the search input that has the focus disappears with the list.
    if (searchable) this.focusBox();
    this.setState(closed);
    // An object that is no complex key closes the list but is not reported.
    const isForeignRecord =
      typeof item.key === "object" && !selectBoxKeys.isSelectBoxComplexKey(item.key);
    if (!isForeignRecord) onChange?.(item.key);
  };

  // Before everything that was open when the list opened, such as a dialog around it.
  private closeOnEscape = (info: KeyInfo) => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.focusBox();
    typingPlace.leave(this.container);
    this.setState(closed);
  };

  private handleKey = (event: KeyboardEvent) => {
    const target = event.target as HTMLElement;
    // Keys also bubble up from controls drawn inside the box or its items, and those keep them.
    const isOtherControl = target !== this.searchInput && target.matches(innerControls);
    // Escape on a closed box is for the dialog around it.
    if (this.props.disabled || isOtherControl || event.key === "Escape") return;
    // Stopped before it is known whether the key does anything here, so letters of a search don't
    // reach React handlers around the box either.
    event.stopPropagation();
    const action = this.state.isExpanded ? this.findOpenAction(event.key) : this.findOpening(event);
    if (!action) {
      if (this.state.isExpanded && !this.props.searchable) this.items?.goToLetter(event);
      return;
    }
    // Only for keys that act here; a letter in the search or Tab must keep its default action.
    event.preventDefault();
    action();
  };

  /**
   * Either arrow just opens the list; the highlight moves from the next key on.
   */
  private findOpening({ key }: KeyboardEvent) {
    return ["Enter", " ", "ArrowDown", "ArrowUp"].includes(key) ? () => this.open() : undefined;
  }

  /**
   * In a search a space is text and chooses nothing. Home and End move the highlight even there,
   * not the text cursor.
   */
  private findOpenAction(key: string): (() => void) | undefined {
    switch (key) {
      case " ":
        return this.props.searchable ? undefined : this.items?.selectItem;
      case "Enter":
        return this.items?.selectItem;
      case "ArrowDown":
        return this.items?.goDown;
      case "ArrowUp":
        return this.items?.goUp;
      case "Home":
        return this.items?.goFirst;
      case "End":
        return this.items?.goLast;
      default:
        return undefined;
    }
  }

  private handlePress = (event: MouseEvent) => {
    if (this.props.disabled || event.button !== 0) return;
    // Keeps the browser from moving the focus by itself; it is set below or, for a search, in
    // `handleOpened`.
    event.preventDefault();
    if (this.props.stopPropagationOnSelect) event.stopPropagation();
    if (this.state.isExpanded) {
      typingPlace.leave(this.container);
      this.setState(closed);
      return;
    }
    pointerEvents.setCustomInfo(
      event,
      CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event))
        .withFocusAcquired()
        .build(),
    );
    this.open();
    // By then the list may be closed again. A searchable box is left out, as this would take the
    // focus from its input.
    scheduler.next(() => {
      if (this.mounted && this.state.isExpanded && !this.props.searchable) this.focusBox();
    });
  };

  /**
   * Without the stop, `handlePress` of the box around it would close the list. The default action
   * would put the cursor at the mouse and undo the selection.
   */
  private handleSearchPress = (event: MouseEvent<HTMLInputElement>) => {
    event.stopPropagation();
    event.preventDefault();
    event.currentTarget.focus();
    event.currentTarget.select();
  };

  private handleFocus = () => {
    this.isBlurring = false;
  };

  /**
   * React lets blur bubble, so this also runs when the focus only moves between the box and its
   * search input. Where it went is known a moment later, hence the delayed check; `handleFocus`
   * calls it off.
   */
  private handleBlur = (_event: FocusEvent) => {
    this.isBlurring = true;
    scheduler.next(() => {
      const isInside = this.container?.contains(document.activeElement);
      if (!this.mounted || !this.isBlurring || isInside) return;
      this.isBlurring = false;
      if (this.state.isExpanded && !SelectBox.__testDisableCollapsedOnBlur) this.setState(closed);
    });
  };

  /**
   * Writes the attribute straight to the element, without a render for each move of the highlight.
   * The id is kept as well, because the next render sets the attribute from it.
   */
  private handleActiveChange = (id: string | undefined) => {
    this.activeId = id;
    const combobox = this.searchInput ?? this.container;
    if (id) combobox?.setAttribute("aria-activedescendant", id);
    else combobox?.removeAttribute("aria-activedescendant");
  };

  private getListStyle(): CSSProperties {
    const { width = defaultWidth, expansionWidth = width, expandDirection } = this.props;
    if (!this.inputContainer) return { width: expansionWidth };
    // Upwards, the box's height is taken off the suggested top and the list is shifted by its own
    // height, so no measured size is needed. With a box 30 high and a suggested top of 330, a list
    // of 120 reaches from 180 to 300, where the box begins.
    const isUp = expandDirection === "up";
    const { left, top } = popupPlacement.suggestExpandPositionLeftTop(
      this.inputContainer,
      isUp ? undefined : this.state.expandContainerSize,
    );
    return {
      position: "fixed",
      width: expansionWidth,
      left,
      top: isUp ? top - getElementRect(this.inputContainer).height : top,
      transform: isUp ? "translateY(-100%)" : undefined,
    };
  }

  override render() {
    const { props } = this;
    const { disabled = false, title, searchable, hideCaret } = props;
    // A box that becomes disabled loses its list in this very render, before `componentDidUpdate`
    // resets the state.
    const isExpanded = this.state.isExpanded && !disabled;
    // During a search the input takes over the id and the combobox role. The outer element keeps a
    // `tabIndex` of -1, so that `focusBox` still works.
    const isSearching = isExpanded && searchable;
    return (
      <div
        ref={(element) => {
          this.container = element;
        }}
        className={classNames(
          "select-box-container",
          searchable && "searchable",
          props.variant,
          disabled && "disabled",
          appEnvironment.isMobileOrTablet() && "mobile-tablet",
          props.className,
        )}
        style={{ width: props.width ?? defaultWidth, ...props.style }}
        title={title}
        {...(isSearching ? { tabIndex: -1 } : this.getComboboxProps(isExpanded))}
        onKeyDown={this.handleKey}
        onFocus={this.handleFocus}
        onBlur={this.handleBlur}
      >
        <div
          ref={(element) => {
            this.inputContainer = element;
          }}
          data-for="select-box"
          className={classNames(
            "input-container",
            props.standoutOnHover && "standout-on-hover",
            isExpanded && "expanded",
          )}
          style={props.selectBoxStyle}
          onMouseDown={this.handlePress}
          onMouseEnter={() => this.setState({ arrowClassName: "selected" })}
          onMouseLeave={() => this.setState({ arrowClassName: "" })}
        >
          {isSearching ? this.renderSearchInput() : this.renderValue()}
          {!hideCaret && (
            <Icon
              name="caret-down"
              size={14}
              className={classNames("arrow-down-icon", this.state.arrowClassName)}
            />
          )}
        </div>
        {isExpanded && (
          <div
            ref={(element) => {
              // As a new function at each render, this ref runs again after each one, with null
              // first; `showOnTop` gets null as well as an element it has had before.
              this.expandContainer = element;
              showOnTop(element);
            }}
            className="show items"
            style={this.getListStyle()}
          >
            <SelectBoxList
              ref={(list) => {
                this.items = list;
              }}
              id={this.listId}
              items={this.getShownItems()}
              current={this.getCurrentItem()}
              style={props.itemsStyle}
              onRenderItem={props.onRenderItem}
              onChoose={this.choose}
              onActiveChange={this.handleActiveChange}
            />
          </div>
        )}
      </div>
    );
  }

  /**
   * The box's own name comes first, `ariaLabel` before `title`; the label's id counts only when
   * neither gives one.
   */
  private getName() {
    const { ariaLabel, title, "aria-labelledby": labelId } = this.props;
    const name = ariaLabel ?? title;
    return labelId && !name
      ? { "aria-labelledby": labelId }
      : { "aria-label": name ?? "Select an option" };
  }

  private getComboboxProps(isExpanded: boolean) {
    const { id, disabled } = this.props;
    return {
      id,
      role: "combobox",
      tabIndex: disabled ? -1 : 0,
      ...this.getName(),
      "aria-disabled": disabled || undefined,
      "aria-expanded": isExpanded,
      "aria-haspopup": "listbox" as const,
      "aria-controls": isExpanded ? this.listId : undefined,
      "aria-activedescendant": isExpanded ? this.activeId : undefined,
    };
  }

  /**
   * Drawn in place of the value. Its text comes from the state, so a render that leaves out
   * `searchText` would freeze it.
   */
  private renderSearchInput() {
    const { id, searchPlaceholder = "Search", inputStyle } = this.props;
    const current = this.getCurrentItem();
    return (
      <input
        ref={(element) => {
          this.searchInput = element;
        }}
        id={id}
        type="text"
        role="combobox"
        autoComplete="off"
        {...this.getName()}
        aria-expanded="true"
        aria-controls={this.listId}
        aria-autocomplete="list"
        aria-activedescendant={this.activeId}
        className="select-box-direct-search-input"
        style={inputStyle}
        value={this.state.searchText}
        placeholder={(current && textOf(current)) || searchPlaceholder}
        onChange={(event) => this.setState({ searchText: event.target.value, searchChanged: true })}
        onFocus={(event) => event.target.select()}
        onMouseDown={this.handleSearchPress}
      />
    );
  }

  private renderValue() {
    return (
      <div className="select-box-value" style={this.props.inputStyle}>
        {this.findValue() ?? "\u00a0"}
      </div>
    );
  }

  /** Nothing leaves a blank, so that the box keeps its height. */
  private findValue(): ReactNode {
    const { showEmpty, onRenderValue, onRenderItem } = this.props;
    const current = this.getCurrentItem();
    if (!current || showEmpty) return undefined;
    const isComplex = selectBoxKeys.isSelectBoxComplexKey(current.key);
    // An item without a text leaves a blank, unless its key is complex: `onRenderItem` may draw
    // that one.
    if (!current.value && !isComplex) return undefined;
    if (onRenderValue) return onRenderValue(current);
    // Items with plain keys show their bare value in the box, even where the list draws them with
    // `onRenderItem`.
    return isComplex && onRenderItem ? onRenderItem(current) : current.value;
  }
}

const innerControls = "input, textarea, select, button";

// Puts the class, and with it the static blur switch, within reach of test code that imports no
// modules.
if (appEnvironment.isCollaboratingTesting()) Object.assign(globalThis, { SelectBox });
