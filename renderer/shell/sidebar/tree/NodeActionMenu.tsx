import { Component, createRef, type FocusEvent, type SyntheticEvent } from "react";
import { createPortal } from "react-dom";
import { appEnvironment } from "../../../model/environment/appEnvironment.ts";
import { scheduler } from "../../../model/environment/scheduler.ts";
import { focusHistory } from "../../../ui/dialogs/focusHistory.ts";
import { getElementRect } from "../../../ui/dom/elementGeometry.ts";
import { type KeyInfo, keydownStack } from "../../../ui/dom/keydownStack.ts";
import { SidebarIcon } from "../../../ui/icons/sidebarIcons.tsx";
import { MenuList } from "../../../ui/menus/MenuList.tsx";
import type { ActionItem, TreeCommand } from "./sidebarActionItems.tsx";
import "./NodeActionMenu.css";

interface NodeActionMenuProps {
  actionItems: readonly ActionItem[];
  disabledItems: ReadonlySet<TreeCommand>;
  /** Shows every entry, and none can be chosen. */
  disabled?: boolean;
  onSelect: (command: TreeCommand) => void;
}

interface NodeActionMenuState {
  /** Where the open menu stands in the window. */
  place?: { readonly left: number; readonly top: number };
}

const itemHeight = 28;
let lastId = 0;

/** The menu of a row: the mark at its right end opens it, and so does its owner. */
export class NodeActionMenu extends Component<NodeActionMenuProps, NodeActionMenuState> {
  override state: NodeActionMenuState = {};
  private readonly menuId = `tree-menu-${++lastId}`;
  private readonly mark = createRef<HTMLButtonElement>();
  private menu: HTMLElement | null = null;

  override componentDidUpdate(_props: NodeActionMenuProps, previous: NodeActionMenuState) {
    if (!previous.place === !this.state.place) return;
    if (this.state.place) keydownStack.stack(this.closeOnKey);
    else keydownStack.remove(this.closeOnKey);
  }

  override componentWillUnmount() {
    keydownStack.remove(this.closeOnKey);
  }

  readonly trigger = () => {
    if (!this.mark.current) return;
    this.setState({ place: findPlace(this.mark.current, this.props.actionItems.length) });
  };

  private readonly close = () => {
    if (!this.state.place) return;
    // Back to the tree, or to the text that was written in.
    if (this.menu?.contains(document.activeElement)) {
      focusHistory.findBefore(this.menu)?.focus({ preventScroll: true });
    }
    this.setState({ place: undefined });
  };

  private readonly closeOnKey = (info: KeyInfo) => {
    if (info.event.key !== "Escape" && info.event.key !== "Tab") return;
    info.stopOther = true;
    this.close();
  };

  private readonly handleBlur = (event: FocusEvent) => {
    if (event.currentTarget.contains(event.relatedTarget)) return;
    // A press on an entry moves the focus before it chooses.
    scheduler.waitABit(() => {
      if (!this.menu?.contains(document.activeElement)) this.close();
    });
  };

  private readonly handleSelect = (command: unknown) => {
    this.close();
    this.props.onSelect(command as TreeCommand);
  };

  override render() {
    const { place } = this.state;
    return (
      // What happens in the menu is none of the row's business, though React tells it.
      <span className="node-action-menu" {...keptFromRow}>
        <button
          ref={this.mark}
          type="button"
          title="More"
          aria-label="More"
          aria-haspopup="menu"
          aria-expanded={Boolean(place)}
          tabIndex={-1}
          // Taking the focus would close the menu before the click, which then opened it again. It
          // would also keep the focus afterwards, and with it Escape.
          onMouseDown={(event) => event.preventDefault()}
          onClick={place ? this.close : this.trigger}
        >
          <SidebarIcon name="more" />
        </button>
        {/* Rows are moved by transforms, which would catch a fixed position. */}
        {place && createPortal(this.renderMenu(place), document.body)}
      </span>
    );
  }

  private renderMenu(place: { readonly left: number; readonly top: number }) {
    const { actionItems, disabled, disabledItems } = this.props;
    return (
      <div
        ref={(element) => {
          this.menu = element;
        }}
        className="node-action-list"
        style={place}
        onBlur={this.handleBlur}
      >
        <MenuList
          id={this.menuId}
          focusOnMount
          items={actionItems.map(({ name, text, icon }) => ({
            value: name,
            display: text,
            icon: <span className="node-action-icon">{icon}</span>,
            isSeperator: !name,
            disabled: disabled || (name && disabledItems.has(name)),
          }))}
          onSelect={this.handleSelect}
        />
      </div>
    );
  }
}

const stop = (event: SyntheticEvent) => event.stopPropagation();
const keptFromRow = {
  onClick: stop,
  onDoubleClick: stop,
  onMouseDown: stop,
  onKeyDown: stop,
  onContextMenu: (event: SyntheticEvent) => {
    event.preventDefault();
    event.stopPropagation();
  },
};

/** Below the mark and to its left; where the window ends, upwards and beside it. */
function findPlace(mark: Element, itemCount: number): { left: number; top: number } {
  const { right, bottom } = getElementRect(mark);
  const height = itemHeight * itemCount;
  const isBelow = bottom + height <= window.innerHeight;
  const shift = 20 + (appEnvironment.isMobileOrTablet() ? 220 : 120);
  return isBelow
    ? { left: Math.max(0, right - shift), top: bottom }
    : { left: right, top: Math.max(0, window.innerHeight - height) };
}
