/*
 * Shows a trigger button and, while it is hovered or focused, a popup with an explanation. Pointer
 * and focus events set two flags that together decide the visible state. The update after opening
 * attaches the listeners, measures the popup and stores its position, so opening takes a second
 * render. Whatever closes the popup does so through the state, and the following update removes
 * the listeners.
 */
import { Component, type CSSProperties, type MouseEvent, type ReactNode } from "react";
import { classNames } from "../dom/classNames.ts";
import { getElementClientSize } from "../dom/elementGeometry.ts";
import { type KeyInfo, keydownStack } from "../dom/keydownStack.ts";
import { onPressOutside } from "../dom/onPressOutside.ts";
import { onScrollAround } from "../dom/onScrollAround.ts";
import { popupPlacement } from "../dom/popupPlacement.ts";
import { showOnTop } from "../dom/showOnTop.ts";
import "./Tooltip.css";

export interface TooltipProps {
  /** Nothing opens while this is empty. */
  content: ReactNode;
  /** The trigger's accessible name. */
  label?: string;
  className?: string;
  popupStyle?: CSSProperties;
  /** What the trigger shows, as a rule an icon. */
  children?: ReactNode;
}

interface TooltipState {
  visible: boolean;
  position?: { left: number; top: number };
}

/** Explains a setting while the pointer or the focus is on its trigger. */
export class Tooltip extends Component<TooltipProps, TooltipState> {
  /**
   * Shared by the instances, so that each popup has its own id for aria-describedby.
   */
  private static nextId = 0;

  override state: TooltipState = { visible: false };
  private readonly id = `ui-tooltip-${++Tooltip.nextId}`;
  private root: HTMLElement | null = null;
  private popup: HTMLElement | null = null;
  /**
   * Two flags, because the popup must stay open when the pointer leaves while the focus remains,
   * and the other way round.
   */
  private hovered = false;
  private focused = false;
  /**
   * Set only while the listeners are attached. It clears itself when run, so later calls do
   * nothing.
   */
  private stopListening: (() => void) | undefined;

  override componentDidUpdate(previous: TooltipProps, previousState: TooltipState) {
    const { content, popupStyle } = this.props;
    const { visible } = this.state;
    // Content that becomes empty closes an open popup. The update that follows hiding does the
    // clean-up, hence the early return.
    if (visible && !content) {
      this.hide();
      return;
    }
    // The popup element exists only after the render that made it visible, so listening and
    // measuring wait until here and can't be done in show.
    const opened = visible && !previousState.visible;
    if (opened) this.listenWhileVisible();
    if (!visible) this.stopListening?.();
    // A change of position is left out on purpose, since place itself causes it.
    const changed = content !== previous.content || popupStyle !== previous.popupStyle;
    if (opened || (visible && changed)) this.place();
  }

  override componentWillUnmount() {
    // An open tooltip can be unmounted without hiding first, and its window listener and key
    // handler would otherwise stay behind.
    this.stopListening?.();
  }

  private show() {
    if (this.props.content) this.setState({ visible: true });
  }

  private hide = () => {
    // The position is dropped too, so that the next opening doesn't begin at the old place.
    if (this.state.visible) this.setState({ visible: false, position: undefined });
  };

  private listenWhileVisible() {
    const stopOutside = onPressOutside(this.root, this.hide);
    // The newest handler comes first: Escape closes the tooltip and nothing around it.
    keydownStack.stack(this.handleKey);
    const stopFollowing = onScrollAround(() => this.popup, this.place);
    // A resize closes the popup, whereas onScrollAround is given place, which measures again.
    window.addEventListener("resize", this.hide);
    this.stopListening = () => {
      stopOutside();
      keydownStack.remove(this.handleKey);
      stopFollowing();
      window.removeEventListener("resize", this.hide);
      this.stopListening = undefined;
    };
  }

  private handleKey = (info: KeyInfo) => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.hide();
  };

  private place = () => {
    if (!this.root || !this.popup) return;
    const { left, top } = popupPlacement.suggestExpandPositionLeftTop(
      this.root,
      getElementClientSize(this.popup),
    );
    const position = this.state.position;
    // Unchanged coordinates are not stored, which spares a render. The second test needs no
    // optional access: a left that equals the number means there is a position.
    if (position?.left !== left || position.top !== top) this.setState({ position: { left, top } });
  };

  private hover(hovered: boolean) {
    this.hovered = hovered;
    this.showOrHide();
  }

  private focus(focused: boolean) {
    this.focused = focused;
    this.showOrHide();
  }

  private showOrHide() {
    if (this.hovered || this.focused) this.show();
    else this.hide();
  }

  private handleClick = (event: MouseEvent) => {
    // Keeps the click from handlers around the trigger. Showing here also reopens a tooltip that
    // Escape closed while the pointer was still on it.
    event.stopPropagation();
    this.show();
  };

  override render() {
    const { content, label = "More information", className, popupStyle } = this.props;
    const { visible, position } = this.state;
    return (
      <span
        ref={(element) => {
          this.root = element;
        }}
        className={classNames("ui-tooltip-root", className)}
        onPointerEnter={() => this.hover(true)}
        onPointerLeave={() => this.hover(false)}
        onFocus={() => this.focus(true)}
        onBlur={() => this.focus(false)}
      >
        <button
          type="button"
          className="ui-tooltip-trigger"
          aria-label={label}
          aria-describedby={visible ? this.id : undefined}
          onClick={this.handleClick}
        >
          {this.props.children}
        </button>
        {visible && (
          <div
            ref={(element) => {
              // This function is new on each render, so React calls it with null and then with the
              // element again, and showOnTop receives both.
              this.popup = element;
              showOnTop(element);
            }}
            id={this.id}
            role="tooltip"
            className="ui-tooltip"
            style={{ ...popupStyle, ...position }}
          >
            {content}
          </div>
        )}
      </span>
    );
  }
}
