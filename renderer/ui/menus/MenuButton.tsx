/*
 * Joins a trigger button with a list of entries that opens from it. The base class keeps the open
 * state and reports choices; this class decides how the list was opened, draws either a plain
 * trigger or a split button, and hands the entries to the list. Whether the first entry takes the
 * focus is noted in a field before opening, and read when the list is drawn.
 */
import type { CSSProperties, KeyboardEvent, ReactNode } from "react";
import type { ButtonProps } from "../controls/Button.tsx";
import { classNames } from "../dom/classNames.ts";
import { domQuery } from "../dom/domQuery.ts";
import "../dom/elements.ts";
import { ExpandableComponent, type ExpandableProps } from "../controls/ExpandableComponent.tsx";
import "./MenuButton.css";
import { type MenuItem, MenuList } from "./MenuList.tsx";
import { MenuTrigger, SplitMenuButton } from "./MenuTrigger.tsx";

interface MenuButtonProps<Value> extends ExpandableProps<Value> {
  items?: readonly MenuItem<Value>[];
  label?: ReactNode;
  icon?: ReactNode;
  disabled?: boolean;
  ariaLabel?: string;
  variant?: ButtonProps["variant"];
  /** False hides the arrow. */
  caret?: boolean;
  className?: string;
  containerStyle?: CSSProperties;
  /** The button has an action of its own, and a small one beside it opens the list. */
  buttonWithMoreOptionsStyle?: boolean;
  buttonWithMoreOptionsStyleClass?: string;
  buttonWithMoreOptionsTitle?: string;
  onMainButtonClick?: () => void;
}

let nextId = 0;

export class MenuButton<Value = unknown> extends ExpandableComponent<MenuButtonProps<Value>> {
  override closedOnEscape = true;
  /**
   * The trigger and the list both receive this id, so the button can point to the menu it
   * controls. The counter keeps ids apart when several buttons share a page.
   */
  private readonly menuId = `ui-menu-${++nextId}`;
  /** The list was opened by a key, so its first entry takes the focus. */
  private keyboardOpen = false;

  override getComponentClassName(): string {
    const isOpen = this.state.expand;
    return classNames("button-action", this.props.className, isOpen && "selected") ?? "";
  }

  // The trigger is the tab stop.
  override getTabIndex(): number {
    return -1;
  }

  override shouldComponentUpdate(): boolean {
    // Entries may carry a function for their disabled state, whose answer can change while the
    // props stay the same, so no update is skipped.
    return true;
  }

  toggle = () => {
    // Has to be reset before opening; a value left from an earlier opening by key would send the
    // focus into the list after a press.
    this.keyboardOpen = false;
    if (this.state.expand) this.closeExpand();
    else this.openExpand(true);
  };

  openKeyboard = () => {
    this.keyboardOpen = true;
    if (!this.state.expand) this.openExpand(false);
    else if (this.component) {
      // The list reads its focus flag only when it mounts, so one that is already open needs the
      // focus set directly. The prefix also matches the role of checkbox entries.
      domQuery.queryFirst(this.component, "[role^='menuitem']:enabled")?.focus();
    }
  };

  // Opened by a press, the root has the focus, and the arrow keys lead from it into the list.
  override onKeyDown = (event: KeyboardEvent) => {
    // Only keys pressed on the root itself count. Those bubbling up from the trigger or an entry
    // are left to their own handlers.
    if (event.target !== this.component || !/^Arrow(Up|Down)$/.test(event.key)) return;
    event.preventDefault();
    event.stopPropagation();
    this.openKeyboard();
  };

  override renderComponent(): ReactNode {
    const { props } = this;
    const { items = [], disabled, buttonWithMoreOptionsStyleClass: actionClassName } = props;
    const shared = {
      expanded: Boolean(this.state.expand),
      disabled,
      menuId: this.menuId,
      title: props.title,
      ariaLabel: props.ariaLabel,
      onToggle: this.toggle,
      onOpenKeyboard: this.openKeyboard,
      children: (
        <>
          {props.icon}
          {props.label}
        </>
      ),
    };
    if (!props.buttonWithMoreOptionsStyle) {
      return <MenuTrigger {...shared} variant={props.variant ?? "toolbar"} caret={props.caret} />;
    }
    // Compares whole class names: "wide btn-normal" gives the normal look, "btn-normal-wide" does
    // not. An explicit variant wins over both.
    const isNormal = actionClassName?.split(" ").includes("btn-normal");
    return (
      <SplitMenuButton
        {...shared}
        variant={props.variant ?? (isNormal ? "normal" : "primary")}
        actionClassName={actionClassName}
        actionTitle={props.buttonWithMoreOptionsTitle}
        hasMenu={items.length > 0}
        onAction={() => props.onMainButtonClick?.()}
      />
    );
  }

  override renderExpandComponent(): ReactNode {
    const { items = [], containerStyle } = this.props;
    // The caller's style is spread last, so it overrides the computed placement.
    return (
      <label-item-container
        ref={this.registerExpandContainer}
        style={{ ...this.getSuggestExpandStyle(), ...containerStyle }}
      >
        <MenuList
          id={this.menuId}
          items={items as readonly MenuItem[]}
          focusOnMount={this.keyboardOpen}
          onSelect={(value) => this.onItemSelect(value)}
        />
      </label-item-container>
    );
  }
}
