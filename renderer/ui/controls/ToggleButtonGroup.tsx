/*
 * Renders a row of buttons that takes up one stop of the Tab key and reports presses to its owner,
 * who decides through selectedKeys which buttons are on. Arrow keys move the focus by way of a map
 * from keys to button elements, and the focus event then stores the new stop in the state. The
 * mouse selects on the press and the keyboard through the click event, and both pass the same
 * check that the item is enabled.
 */
import {
  Component,
  type CSSProperties,
  isValidElement,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from "react";
import { classNames } from "../dom/classNames.ts";
import "../dom/elements.ts";
import "./ToggleButtonGroup.css";

type Key = string | number;

export interface ToggleItem<K extends Key = Key> {
  readonly key: K;
  readonly element: ReactNode;
  /** The accessible name, where the element has no text. */
  readonly label?: string;
  readonly style?: CSSProperties;
  readonly selectedStyle?: CSSProperties;
}

interface ToggleButtonGroupProps<K extends Key> {
  items: readonly ToggleItem<K>[];
  selectedKeys?: readonly K[];
  disabledKeys?: readonly K[];
  hiddenKeys?: readonly K[];
  disabled?: boolean;
  onSelect?: (item: ToggleItem<K>) => void;
  variant?: "segmented";
  ariaLabel?: string;
  style?: CSSProperties;
  /** What happens to a mouse press besides selecting. */
  preventDefault?: boolean;
  stopPropagation?: boolean;
}

interface ToggleButtonGroupState<K extends Key> {
  /** The item that last took the focus: the group's one stop of the Tab key. */
  focusKey?: K;
}

/** Buttons side by side, of which some are on. Arrow keys move among them, Tab passes the group. */
export class ToggleButtonGroup<K extends Key = Key> extends Component<
  ToggleButtonGroupProps<K>,
  ToggleButtonGroupState<K>
> {
  override state: ToggleButtonGroupState<K> = {};
  /**
   * Filled and emptied by the button refs, so it holds the mounted buttons.
   */
  private readonly buttons = new Map<K, HTMLButtonElement>();

  override componentDidUpdate(previous: ToggleButtonGroupProps<K>) {
    const { focusKey } = this.state;
    // Also ends the extra update that clearing the key below sets off.
    if (focusKey === undefined) return;
    const isFocusInside = [...this.buttons.values()].includes(
      document.activeElement as HTMLButtonElement,
    );
    // Compared by content, since an owner may pass a new array with the same keys on each render.
    const selectionChanged = !sameKeys(previous.selectedKeys, this.props.selectedKeys);
    const isReachable = this.enabledItems().some((item) => item.key === focusKey);
    // Forgets a stop that was disabled or hidden. It also does so when the selection changes while
    // the focus is elsewhere: if a was focused last and c is then selected from outside, Tab
    // enters at c. With the focus inside, the stop stays on the focused button.
    if (!isReachable || (selectionChanged && !isFocusInside)) {
      this.setState({ focusKey: undefined });
    }
  }

  private shownItems() {
    return this.props.items.filter((item) => !this.props.hiddenKeys?.includes(item.key));
  }

  private enabledItems() {
    const { disabled, disabledKeys } = this.props;
    // With the whole group disabled the empty list leaves no tab stop, no selectable item and no
    // target for the arrow keys.
    return disabled ? [] : this.shownItems().filter((item) => !disabledKeys?.includes(item.key));
  }

  /**
   * The last focused button comes first, then the first selected one in item order, then the first
   * enabled one.
   */
  private findTabStop() {
    const enabled = this.enabledItems();
    return (
      enabled.find((item) => item.key === this.state.focusKey) ??
      enabled.find((item) => this.props.selectedKeys?.includes(item.key)) ??
      enabled[0]
    );
  }

  private select(item: ToggleItem<K>) {
    if (this.enabledItems().includes(item)) this.props.onSelect?.(item);
  }

  /**
   * The click event that follows a mouse press has a detail above 0 and is ignored there, so one
   * press selects once.
   */
  private handlePress(event: MouseEvent, item: ToggleItem<K>) {
    if (event.button !== 0) return;
    if (this.props.preventDefault) event.preventDefault();
    if (this.props.stopPropagation) event.stopPropagation();
    this.select(item);
  }

  private handleKey(event: KeyboardEvent, item: ToggleItem<K>) {
    const enabled = this.enabledItems();
    const target = neighbour(enabled, enabled.indexOf(item), event.key);
    // Other keys pass through untouched, so Enter and space still make the browser click the
    // button.
    if (!target) return;
    event.preventDefault();
    event.stopPropagation();
    // Moving the focus runs the button's onFocus, which makes it the new tab stop.
    this.buttons.get(target.key)?.focus();
  }

  override render() {
    const { selectedKeys, disabled, variant, ariaLabel, style } = this.props;
    const enabled = this.enabledItems();
    const tabStop = this.findTabStop();
    return (
      <select-buttons
        role="group"
        aria-label={ariaLabel}
        aria-disabled={disabled ? "true" : undefined}
        className={classNames(
          "setting-group-options ui-toggle-group",
          variant === "segmented" && "ui-toggle-group-segmented",
        )}
        style={style}
      >
        {this.shownItems().map((item) => {
          const isSelected = selectedKeys?.includes(item.key) ?? false;
          const isDisabled = !enabled.includes(item);
          return (
            <button
              key={item.key}
              type="button"
              ref={(button) => {
                if (button) this.buttons.set(item.key, button);
                // React runs this when the button goes away, and also before it calls the new ref
                // function of the next render, which sets the entry again.
                return () => void this.buttons.delete(item.key);
              }}
              disabled={isDisabled}
              aria-pressed={isSelected}
              title={item.label}
              aria-label={item.label ?? nameOf(item)}
              tabIndex={item === tabStop ? 0 : -1}
              className={classNames(
                "ui-toggle-item",
                isSelected && "selected",
                isDisabled && "disabled",
              )}
              style={(isSelected && item.selectedStyle) || item.style}
              onFocus={() => this.setState({ focusKey: item.key })}
              onMouseDown={(event) => this.handlePress(event, item)}
              // A click without a pointer comes from the keyboard.
              onClick={(event) => event.detail === 0 && this.select(item)}
              onKeyDown={(event) => this.handleKey(event, item)}
            >
              {item.element}
            </button>
          );
        })}
      </select-buttons>
    );
  }
}

/**
 * Wraps at both ends. With three items, right from index 2 gives 3 % 3 = 0, and left from index 0
 * gives at(-1), the last one. An empty list yields undefined for each key.
 */
function neighbour<T>(items: T[], index: number, key: string): T | undefined {
  switch (key) {
    case "ArrowRight":
    case "ArrowDown":
      return items[(index + 1) % items.length];
    case "ArrowLeft":
    case "ArrowUp":
      return items.at(index - 1);
    case "Home":
      return items[0];
    case "End":
      return items.at(-1);
    default:
      return undefined;
  }
}

/**
 * Order counts: the same keys in another order are a change. A missing list equals an empty one.
 */
function sameKeys(a: readonly Key[] = [], b: readonly Key[] = []): boolean {
  return a.length === b.length && a.every((key, index) => key === b[index]);
}

/** Text names its button by itself. */
function nameOf({ element, key }: ToggleItem): string | undefined {
  if (typeof element === "string") return undefined;
  // An element lends its title. Without one, and for a plain number too, the key serves as the
  // name.
  const title = isValidElement<{ title?: string }>(element) ? element.props.title : undefined;
  return title ?? String(key);
}
