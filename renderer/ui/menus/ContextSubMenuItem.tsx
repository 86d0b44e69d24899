/*
 * Shows an entry of a context menu and, while it is hovered or opened by key, a second menu next
 * to it. A single flag in the state decides whether that menu is drawn, and its position is worked
 * out from the entry's place in the window during the same render. Choices by click or key end in
 * the same callback. Keys the entry handles are stopped there, and the others travel on to the
 * surrounding menu.
 */
import { Component, type CSSProperties, type KeyboardEvent, type ReactNode } from "react";
import { classNames } from "../dom/classNames.ts";
import "./contextMenu.css";
import { domQuery } from "../dom/domQuery.ts";
import "../dom/elements.ts";
import { getElementRect } from "../dom/elementGeometry.ts";
import { popupPlacement } from "../dom/popupPlacement.ts";
import { Icon } from "../icons/icons.tsx";

export interface SubMenuEntry<Value = string> {
  /** An entry without one is a separator. */
  readonly value?: Value;
  readonly display?: ReactNode;
  readonly icon?: ReactNode;
  readonly disabled?: boolean;
  /** Draws the entry in place of its icon and label. */
  readonly renderItem?: (value: Value | undefined) => ReactNode;
}

interface ContextSubMenuItemProps<Value> {
  icon?: ReactNode;
  text: ReactNode;
  items: readonly SubMenuEntry<Value>[];
  onItemSelect: (value: Value) => void;
  /** In pixels, or a text such as "auto". */
  containerWidth?: number | string;
}

const entryHeight = 29;
const separatorHeight = 10;
const estimatedWidth = 190;

/** An entry of a context menu that shows a menu of its own beside it while the pointer is there. */
export class ContextSubMenuItem<Value = string> extends Component<
  ContextSubMenuItemProps<Value>,
  { showSub: boolean }
> {
  override state = { showSub: false };
  private rootElement: HTMLElement | null = null;

  handleItemSelect = (value: Value) => this.props.onItemSelect(value);

  getSubMenuStyle(): CSSProperties {
    const toTheRight: CSSProperties = { left: "100%", marginLeft: -2 };
    if (!this.rootElement) return { ...toTheRight, top: 0 };
    const rect = getElementRect(this.rootElement);
    // The height is estimated, since the menu is not in the page yet when its position is needed.
    // The sum starts at 30 for the space around the entries. An entry counts as a separator when
    // its value is falsy, so 0 or false would count as one too.
    const height = this.props.items.reduce(
      (sum, { value }) => sum + (value ? entryHeight : separatorHeight),
      30,
    );
    const windowHeight = domQuery.contentSize(window, "height") ?? 0;
    // Moves the menu up just far enough to fit. In a window 800 high, an entry at 700 with five
    // choices needs 5 × 29 + 30 = 175, so top is 800 - 700 - 175 = -75. With more room the result
    // stays at -5.
    const top = Math.min(windowHeight - rect.top - height, -5);
    const rightEdge = popupPlacement.findRightEdge(this.rootElement);
    // Opens to the left when the estimated width does not fit on the right: with the edge at 1000,
    // an entry ending at 820 flips because 820 is above 810.
    return rect.right > rightEdge - estimatedWidth
      ? { right: "100%", marginRight: -2, top }
      : { ...toTheRight, top };
  }

  private open() {
    // Focus waits for the callback of setState, because the entries exist only after the menu has
    // been drawn.
    this.setState({ showSub: true }, () => this.queryEntries()[0]?.focus());
  }

  private queryEntries = () =>
    domQuery.queryAll(this.rootElement, "context-menu-container :is([tabindex], button)");

  private handleKey = (event: KeyboardEvent) => {
    const entries = this.queryEntries();
    const index = entries.indexOf(document.activeElement as HTMLElement);
    // False while the focus is on the entry itself, where keys open the menu; true once it is on
    // one of the choices.
    const isInside = index >= 0;
    switch (event.key) {
      case "Enter":
      case " ":
        // The focused choice has its own key handler, which has already run by the time the event
        // bubbles up to here.
        if (isInside) return;
        this.open();
        break;
      case "ArrowRight":
        if (isInside) entries[(index + 1) % entries.length]?.focus();
        else this.open();
        break;
      case "ArrowLeft":
      case "Escape":
        if (!isInside) return;
        // The focus leaves the menu before it is removed; otherwise it would be lost together with
        // the focused choice.
        this.rootElement?.focus();
        this.setState({ showSub: false });
        break;
      case "ArrowDown":
      case "ArrowUp":
        if (!isInside) return;
        // Wraps at both ends: from the first choice ArrowUp gives -1, which at() reads as the
        // last, and from the last ArrowDown gives 0.
        entries.at((index + (event.key === "ArrowDown" ? 1 : -1)) % entries.length)?.focus();
        break;
      default:
        return;
    }
    event.preventDefault();
    event.stopPropagation();
  };

  override render() {
    const { icon, text, containerWidth } = this.props;
    const { showSub } = this.state;
    return (
      <ct-item
        ref={(element: HTMLElement | null) => {
          this.rootElement = element;
        }}
        role="menuitem"
        aria-haspopup="menu"
        aria-expanded={showSub ? "true" : "false"}
        tabIndex={-1}
        onMouseEnter={() => this.setState({ showSub: true })}
        onMouseLeave={() => this.setState({ showSub: false })}
        onKeyDown={this.handleKey}
      >
        <ct-icon>{icon}</ct-icon>
        <ct-name>{text}</ct-name>
        <ct-more>
          <Icon name="caret-right" />
        </ct-more>
        {showSub && <div className="ct-pointer-bridge" />}
        {showSub && (
          <context-menu-container
            role="menu"
            style={{ ...this.getSubMenuStyle(), width: containerWidth }}
          >
            {this.props.items.map((item, index) => this.renderEntry(item, index))}
          </context-menu-container>
        )}
      </ct-item>
    );
  }

  private renderEntry(item: SubMenuEntry<Value>, index: number) {
    const { value, display, icon, disabled, renderItem } = item;
    const key = value ? String(value) : `separator-${index}`;
    if (renderItem) return <div key={key}>{renderItem(value)}</div>;
    if (!value) return <ct-separator key={key} role="separator" />;
    // A disabled choice can still take the focus, but has no action for a click or a key to run.
    const choose = disabled ? undefined : () => this.handleItemSelect(value);
    return (
      <ct-item
        key={key}
        role="menuitem"
        aria-disabled={disabled ? "true" : undefined}
        tabIndex={-1}
        className={classNames("ct-sub-item", disabled && "disabled")}
        onClick={choose}
        onKeyDown={(event) => {
          if (event.key === "Enter" || event.key === " ") choose?.();
        }}
      >
        <ct-icon>{icon}</ct-icon>
        <ct-name>{display} </ct-name>
      </ct-item>
    );
  }
}
