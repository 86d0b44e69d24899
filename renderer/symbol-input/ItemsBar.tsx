/*
 * Draws the insert palette and lets a block put its own bar in the palette's place. Requests come
 * in through setItemsEnable and requestRender, which check them against the current state plus the
 * changes still waiting in `next`, and then hand them to refresh. The refresher later moves
 * everything that waits into the state in one go. From that state, render picks either the block's
 * element or the palette's own buttons, whose presses leave through onRequestItem. The table
 * button is the exception: it first opens a size chooser inside the bar.
 */
import { Component, type ReactElement, type ReactNode } from "react";
import { InsertDrawingPlotGroup } from "../diagram-view/insertion/InsertDrawingPlotGroup.tsx";
import type { DrawingKind } from "../diagram-view/insertion/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import "./elements.ts";
import "./itemsBar.css";
import { type TableSize, TableSizeChooser } from "./TableSizeChooser.tsx";

/**
 * What onRequestItem can be asked for. DrawingKind belongs to it because the drawing group gets
 * onRequestItem directly as its select handler.
 */
export type ItemKey = "autocomplete" | "annotation" | "table" | "image" | "checkbox" | DrawingKind;

export interface ItemsBarProps {
  readonly notesEnabled: boolean;
  readonly itemsBarEnabled?: boolean | "component-specific" | undefined;
  readonly hide: boolean;
  /**
   * Without it the bar has no close button.
   */
  readonly onHide?: (() => void) | undefined;
  /**
   * `size` comes only with "table", once the user has picked one.
   */
  readonly onRequestItem: (key: ItemKey, size?: TableSize) => void;
  // Set by hosts that show the bar inside other frames
  readonly hiddenOnDefaultItemsBar?: boolean | undefined;
  /**
   * While set, setItemsEnable does nothing and requestRender takes only elements marked as
   * "diagram".
   */
  readonly diagramOnlyMode?: boolean | undefined;
}

/** How a block shows a bar of its own. */
export interface BlockBarOptions {
  /**
   * Looked at only in diagramOnlyMode, where anything but "diagram" is refused.
   */
  readonly requestType?: "diagram" | "nothing";
  /** Without the bar's frame. */
  readonly noWrap?: boolean;
}

interface ItemsBarState {
  readonly autoCompleteEnabled: boolean;
  /**
   * Covers drawings, table, image and checkbox. The note button doesn't depend on it.
   */
  readonly enableTheRest: boolean;
  readonly component?: ReactElement | undefined;
  /**
   * Set together with `component` and read only while there is one, so leftovers from an earlier
   * block do no harm.
   */
  readonly lastOptions?: BlockBarOptions | undefined;
  readonly showTableCreator: boolean;
}

/** The small palette beside the page. A selected block may show a bar of its own in its place. */
export class ItemsBar extends Component<ItemsBarProps, ItemsBarState> {
  override state: ItemsBarState = {
    autoCompleteEnabled: true,
    enableTheRest: true,
    showTableCreator: false,
  };
  /**
   * Changes that wait for the refresher. A key that is present with the value undefined counts as
   * a change: that is how a block's bar is taken away.
   */
  private next: Partial<ItemsBarState> = {};
  private readonly refresher = scheduler.createLaterRunObject("first-request", 50);

  /**
   * React makes a new state object for each setState, so every state change redraws, even one with
   * equal values. Props count only if they are listed in redrawProps.
   */
  override shouldComponentUpdate(next: ItemsBarProps, nextState: ItemsBarState): boolean {
    return nextState !== this.state || redrawProps.some((name) => next[name] !== this.props[name]);
  }

  /**
   * Without this a waiting refresh could still call setState on a bar that is gone.
   */
  override componentWillUnmount(): void {
    this.refresher.cancel();
  }

  /**
   * Also brings the palette's own buttons back, because it drops the block's element. The order of
   * calls matters: requestRender(bar) followed by setItemsEnable(true, true) ends with the
   * buttons, the reverse order with the bar.
   */
  setItemsEnable(autoCompleteEnabled: boolean, enableTheRest: boolean): void {
    if (this.props.diagramOnlyMode) return;
    // Waiting changes lie on top of the state. Comparing with the state alone would skip a request
    // that has to undo a change not drawn yet.
    const shown = { ...this.state, ...this.next };
    const isSame =
      shown.autoCompleteEnabled === autoCompleteEnabled && shown.enableTheRest === enableTheRest;
    // Equal flags are no reason to stop while a block's bar is shown, since that bar still has to
    // go.
    if (isSame && !shown.component) return;
    this.refresh({ autoCompleteEnabled, enableTheRest, component: undefined });
  }

  /**
   * Null takes the block's bar away, except in diagramOnlyMode, where null is refused too and the
   * last diagram bar stays until another replaces it. Elements are compared by identity: the same
   * element with other options changes nothing, and a newly created one counts as a change.
   */
  requestRender(element: ReactElement | null, options: BlockBarOptions = {}): void {
    const component = element ?? undefined;
    const isRefused =
      this.props.diagramOnlyMode && !(component && options.requestType === "diagram");
    if (isRefused || component === { ...this.state, ...this.next }.component) return;
    this.refresh({ component, lastOptions: options });
  }

  /** Draws once for the many requests of one change. */
  private refresh(change: Partial<ItemsBarState>): void {
    // Later values win key by key, so flags and a component from separate calls can travel
    // together.
    this.next = { ...this.next, ...change };
    this.refresher.later(() => {
      this.setState(this.next as ItemsBarState);
      // Emptied once handed over; otherwise old values would keep covering newer state in the
      // comparisons above.
      this.next = {};
    });
  }

  private createTable = (size: TableSize): void => {
    this.closeTableCreator();
    this.props.onRequestItem("table", size);
  };
  private closeTableCreator = () => this.setState({ showTableCreator: false });

  // Drawing

  override render(): ReactNode {
    const { hide, hiddenOnDefaultItemsBar, itemsBarEnabled } = this.props;
    const { component, lastOptions } = this.state;
    // A block's bar comes before the checks for `hide` and for mobile devices, which concern only
    // the palette's own buttons.
    if (component && lastOptions?.noWrap) return component;
    if (component) {
      // An element with the key "nothing" stays mounted in a frame that isn't displayed, and it
      // keeps the own buttons away as well.
      const isHidden = component.key === "nothing";
      return (
        <items-bar
          data-key-station="3"
          className={classNames(
            "diagram",
            appEnvironment.isMobileOrTablet() && "mobile-tablet",
            appEnvironment.isAndroid() && "is-android",
          )}
          style={isHidden ? { display: "none" } : { padding: 3 }}
        >
          {component}
        </items-bar>
      );
    }
    // "component-specific" leaves the place empty until a block brings a bar.
    const isAbsent = hide || hiddenOnDefaultItemsBar || itemsBarEnabled === "component-specific";
    return appEnvironment.isMobileOrTablet() || isAbsent ? null : this.renderItems();
  }

  private renderItems(): ReactNode {
    const { notesEnabled, onHide, onRequestItem } = this.props;
    const { autoCompleteEnabled, enableTheRest, showTableCreator } = this.state;
    // Gives a falsy value, which React draws as nothing, when the registry doesn't know the
    // command.
    const insert = (title: string, icon: ReactNode, command: string, onPress: () => void) =>
      // An item comes with the symbol that it inserts.
      symbolRegistry.getByName(command) && (
        <BarItem title={title} icon={icon} isEnabled={enableTheRest} onPress={onPress} />
      );
    return (
      <items-bar role="toolbar" aria-label="Insert" data-key-station="3">
        <BarItem
          title="Show Suggestion Box"
          icon={<Icon name="suggestion-box" />}
          isEnabled={autoCompleteEnabled}
          // The editor knows best where the box has a place.
          isPressable
          onPress={() => onRequestItem("autocomplete")}
        />
        {symbolRegistry.getByName("\\diagram") && (
          <InsertDrawingPlotGroup disabled={!enableTheRest} onItemSelect={onRequestItem} />
        )}
        {insert("Insert Table", tableIcon, "\\table", () =>
          this.setState({ showTableCreator: !showTableCreator }),
        )}
        {insert("Insert Image", imageIcon, "\\image-container", () => onRequestItem("image"))}
        {insert("Insert Checkbox", checkboxIcon, "\\checkbox", () => onRequestItem("checkbox"))}
        {notesEnabled && (
          <BarItem
            title="Add note"
            icon={noteIcon}
            isEnabled
            onPress={() => onRequestItem("annotation")}
          />
        )}
        {showTableCreator && (
          <TableSizeChooser onSelect={this.createTable} onClose={this.closeTableCreator} />
        )}
        {onHide && (
          <button
            type="button"
            className="items-bar-close"
            title="Hide this bar; the menu shows it again"
            {...pressOrKey(false, onHide)}
          >
            <Icon name="close" />
          </button>
        )}
      </items-bar>
    );
  }
}

/**
 * Callbacks aren't listed: a new onRequestItem or onHide alone causes no redraw, and the buttons
 * take it over with the next one.
 */
const redrawProps = ["hide", "diagramOnlyMode", "notesEnabled", "hiddenOnDefaultItemsBar"] as const;

interface BarItemProps {
  readonly title: string;
  readonly icon: ReactNode;
  readonly isEnabled: boolean;
  /**
   * Separates the look from the effect. With isEnabled false and isPressable true the button looks
   * disabled but still calls onPress, as the suggestion box needs.
   */
  readonly isPressable?: boolean;
  readonly onPress: () => void;
}

/**
 * The default for isPressable reads isEnabled, which therefore has to stand before it in the
 * pattern.
 */
function BarItem({ title, icon, isEnabled, isPressable = isEnabled, onPress }: BarItemProps) {
  return (
    <button
      type="button"
      className={classNames("items-bar-item", !isEnabled && "disabled")}
      title={title}
      aria-label={title}
      aria-disabled={!isPressable}
      {...pressOrKey(!isPressable, onPress)}
    >
      {icon}
    </button>
  );
}

/**
 * Icons are built once when the module loads and are shared by all bars. They take the colour of
 * the text around them and are hidden from screen readers, as the button carries the label.
 */
const draw = (path: string): ReactNode => (
  <svg viewBox="0 0 16 16" width="16" height="16" fill="none" stroke="currentColor" aria-hidden>
    <path d={path} strokeLinejoin="round" strokeLinecap="round" />
  </svg>
);
const tableIcon = draw("M2.5 3h11v10h-11zM2.5 6.5h11M2.5 9.8h11M6.2 3v10M9.8 3v10");
/**
 * The final `v.01` is a stroke of almost no length; its round caps make it a dot.
 */
const imageIcon = draw("M2.5 3h11v10h-11zM3 11.5l3-3.5 2.5 2.5 2-2 2.5 3M10.5 5.8v.01");
const checkboxIcon = draw("M3 3h10v10H3zM5.5 8l2 2 3.5-4");
const noteIcon = draw("M3 3h10v7l-3 3H3zM13 10h-3v3M5.5 6h5M5.5 8.5h3");
