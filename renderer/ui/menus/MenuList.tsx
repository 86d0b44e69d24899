/*
 * Draws the entries of a menu and moves the focus among those that can be chosen. The value of the
 * focused entry is remembered, and arrow keys, Home and End work out the next one from it. Button
 * elements are kept in a map by value, so a value found in the entries leads straight to the
 * element to focus. Pointer and key choices pass through the same check before they are reported.
 */
import { Component, createRef, type KeyboardEvent, type ReactNode } from "react";
import { CheckMark } from "../controls/CheckBox.tsx";
import "./MenuButton.css";

export interface MenuItem<Value = unknown> {
  /** What a choice reports; tells the entries apart. */
  readonly value?: Value;
  readonly display?: ReactNode | ((item: MenuItem<Value>) => ReactNode);
  readonly icon?: ReactNode;
  readonly disabled?: boolean | (() => boolean);
  /** A heading or a note. */
  readonly noSelect?: boolean;
  readonly isSeperator?: boolean;
  readonly isCheckBox?: boolean;
  readonly checked?: boolean;
}

interface MenuListProps {
  id: string;
  items: readonly MenuItem[];
  /** Opened by the keyboard: the first entry takes the focus. */
  focusOnMount?: boolean;
  onSelect: (value: unknown) => void;
}

/** The entries of a menu button; the arrow keys move the focus among those that can be chosen. */
export class MenuList extends Component<MenuListProps> {
  private readonly root = createRef<HTMLDivElement>();
  /**
   * Entries that can be chosen need distinct values: two with the same one would share a slot, and
   * the focus could reach only one of them.
   */
  private readonly buttons = new Map<unknown, HTMLButtonElement>();
  /** The value of the entry that has, or had last, the focus. */
  private active: unknown;

  override componentDidMount() {
    if (this.props.focusOnMount) this.focusEdge();
  }

  override componentDidUpdate() {
    // No entry has had the focus, as after opening by pointer, so a redraw must not pull it into
    // the list.
    if (this.active === undefined) return;
    // The focused entry was removed or switched off; the focus goes to the first one left.
    if (!this.getEligible().some(({ value }) => value === this.active)) this.focusEdge();
  }

  private getEligible(): readonly MenuItem[] {
    return this.props.items.filter(isEligible);
  }

  private focusEdge() {
    this.focus(this.getEligible()[0]);
  }

  private focus(item: MenuItem | undefined) {
    this.active = item?.value;
    // A menu without entries may hold fields of its own.
    const target = item
      ? this.buttons.get(item.value)
      : this.root.current?.querySelector<HTMLElement>(
          ":is(input, textarea, select):enabled, [tabindex='0']",
        );
    target?.focus();
  }

  private select(value: unknown) {
    const item = this.props.items.find((other) => other.value === value);
    // Asked again at the moment of choice, because a disabled function may answer differently than
    // when the entry was drawn.
    if (item && isEligible(item)) this.props.onSelect(value);
  }

  private handleKey = (event: KeyboardEvent) => {
    const move = moves[event.key];
    // An entry's place may be taken by a field, where arrows, Home and End must keep their meaning
    // for the text.
    const isOnEntry = (event.target as Element).matches("[role^='menuitem']");
    if (!move || !isOnEntry || event.defaultPrevented) return;
    event.preventDefault();
    event.stopPropagation();
    const eligible = this.getEligible();
    const index = eligible.findIndex(({ value }) => value === this.active);
    // The guard keeps the remainder from dividing by zero. The index is -1 when the remembered
    // entry can no longer be chosen, and the moves allow for that.
    if (eligible.length > 0) this.focus(eligible[move(index, eligible.length)]);
  };

  override render() {
    const { id, items } = this.props;
    return (
      <div
        id={id}
        ref={this.root}
        role="menu"
        className="ui-menu-list"
        tabIndex={-1}
        onKeyDown={this.handleKey}
      >
        {items.map((item, index) => this.renderItem(item, index))}
      </div>
    );
  }

  private renderItem(item: MenuItem, index: number): ReactNode {
    const { value, display, icon, isCheckBox, checked } = item;
    const label = typeof display === "function" ? display(item) : display;
    if (item.isSeperator) return <div key={index} role="separator" className="ui-menu-separator" />;
    if (item.noSelect) {
      return (
        <div key={index} role="presentation" className="ui-menu-note">
          {label}
        </div>
      );
    }
    const isDisabled = !isEligible(item);
    const semantics = isCheckBox
      ? { role: "menuitemcheckbox", "aria-checked": Boolean(checked) }
      : { role: "menuitem" };
    return (
      <button
        key={index}
        ref={(button) => {
          if (button) this.buttons.set(value, button);
          // React runs this cleanup before it attaches the function of the next draw, so the map
          // drops an old value even when the entry at this position has changed.
          return () => {
            this.buttons.delete(value);
          };
        }}
        type="button"
        {...semantics}
        disabled={isDisabled}
        tabIndex={-1}
        className="ui-menu-item"
        onFocus={() => {
          this.active = value;
        }}
        onMouseDown={(event) => {
          // Keeps the browser from moving the focus on a press; only the primary button goes on to
          // choose.
          event.preventDefault();
          event.stopPropagation();
          if (event.button === 0) this.select(value);
        }}
        onClick={(event) => {
          event.stopPropagation();
          // By Enter or Space; a pointer has chosen on its press.
          if (event.detail === 0) this.select(value);
        }}
      >
        {isCheckBox && <CheckMark checked={checked} disabled={isDisabled} />}
        {icon}
        {isCheckBox ? <span>{label}</span> : label}
      </button>
    );
  }
}

const moves: Readonly<Record<string, (index: number, count: number) => number>> = {
  Home: () => 0,
  End: (_index, count) => count - 1,
  // With three entries, index 2 goes on to 0, and -1 also leads to 0, the first.
  ArrowDown: (index, count) => (index + 1) % count,
  // Treats -1 like 0, so with three entries both give (0 + 3 - 1) % 3 = 2, the last.
  ArrowUp: (index, count) => (Math.max(index, 0) + count - 1) % count,
};

function isEligible({ noSelect, isSeperator, disabled }: MenuItem): boolean {
  // A function is called on each check, so it should be quick and free of side effects.
  const isDisabled = typeof disabled === "function" ? disabled() : disabled;
  return !noSelect && !isSeperator && !isDisabled;
}
