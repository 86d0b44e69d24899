import {
  Component,
  type CSSProperties,
  type KeyboardEvent,
  type ReactNode,
  type SyntheticEvent,
} from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import { classNames } from "../dom/classNames.ts";
import { CursorEventInfoBuilder } from "../dom/cursorEventInfo.ts";
import { type KeyInfo, keydownStack } from "../dom/keydownStack.ts";
import "../dom/elements.ts";
import { getElementClientSize } from "../dom/elementGeometry.ts";
import "./ExpandableComponent.css";
import { typingPlace } from "../dialogs/typingPlace.ts";
import { mobileTabletScale } from "../dom/mobileTabletScale.ts";
import { onPressOutside } from "../dom/onPressOutside.ts";
import { onScrollAround } from "../dom/onScrollAround.ts";
import { pointerEvents } from "../dom/pointerEvents.ts";
import { popupPlacement, type Size, type WindowPosition } from "../dom/popupPlacement.ts";
import { showOnTop } from "../dom/showOnTop.ts";
import { focusOptionByKey } from "./optionKeys.ts";

export interface ExpandableProps<Value = unknown, Detail = SyntheticEvent | Event> {
  onItemSelect?: (value: Value, detail?: Detail) => void;
  preventCloseOnSelect?: boolean;
  style?: CSSProperties;
  title?: string;
}

export interface ExpandableState {
  expand?: boolean;
  /** The measured popup; nothing until it has been drawn once. */
  expandSize?: Size;
}

/**
 * The base of every control that opens a popup below its trigger. A subclass draws the two and
 * says what a choice means. One that overrides a lifecycle method calls the base's first.
 */
export abstract class ExpandableComponent<
  Props extends ExpandableProps<never, never> = ExpandableProps,
  State extends ExpandableState = ExpandableState,
> extends Component<Props, State> {
  override state = {} as State;
  /** Set by subclasses whose open popup closes on Escape. */
  closedOnEscape = false;
  title: string | undefined;
  component: HTMLElement | null = null;

  private expandContainer: HTMLElement | null = null;
  private stopListening: (() => void) | undefined;

  /** The trigger, always drawn. */
  abstract renderComponent(): ReactNode;
  /** The popup, drawn while open. */
  abstract renderExpandComponent(): ReactNode;

  getComponentClassName(): string {
    return "expandable";
  }

  getTabIndex(): number {
    return 0;
  }

  getStyle(): CSSProperties | undefined {
    return undefined;
  }

  /** The popup's own style, over the place that the base suggests. */
  getCssExpandStyle(): CSSProperties | undefined {
    return undefined;
  }

  renderExpandContainer(): ReactNode {
    return (
      <>
        {this.state.expand && this.renderExpandComponent()}
        {this.renderExpandContainerPlaceHolder()}
      </>
    );
  }

  renderExpandContainerPlaceHolder(): ReactNode {
    return null;
  }

  override shouldComponentUpdate(_props: Readonly<Props>, state: Readonly<State>): boolean {
    return state.expand !== this.state.expand || state.expandSize !== this.state.expandSize;
  }

  override componentDidMount() {
    if (this.state.expand) this.listenWhileOpen();
  }

  override componentDidUpdate(_props: Readonly<Props>, previous: Readonly<State>) {
    if (Boolean(this.state.expand) !== Boolean(previous.expand)) {
      this.stopListening?.();
      if (this.state.expand) this.listenWhileOpen();
    }
    this.measurePopup();
  }

  override componentWillUnmount() {
    this.stopListening?.();
  }

  /** By a pointer press the root takes the focus; by a key the focus stays where it is. */
  openExpand(byPointer?: boolean) {
    this.setState({ expand: true, expandSize: undefined });
    if (byPointer) this.component?.focus({ preventScroll: true, focusVisible: false });
  }

  closeExpand() {
    if (!this.state.expand) return;
    typingPlace.leave(this.component);
    this.setState({ expand: false, expandSize: undefined });
  }

  onItemSelect(value: unknown, event?: SyntheticEvent | Event) {
    const { onItemSelect, preventCloseOnSelect } = this.props as ExpandableProps;
    onItemSelect?.(value, event);
    if (preventCloseOnSelect) return;
    // The press would take the focus back from where the choice leaves it.
    event?.preventDefault();
    this.closeExpand();
  }

  /** The ref of the popup's outer element, which lies above everything and stays in the window. */
  registerExpandContainer = (element: HTMLElement | null) => {
    this.expandContainer = element;
    showOnTop(element);
  };

  suggestExpandPositionLeftTop(): WindowPosition {
    if (!this.component) return { left: 0, top: 0 };
    return popupPlacement.suggestExpandPositionLeftTop(this.component, this.state.expandSize);
  }

  getSuggestExpandStyle(): CSSProperties {
    return {
      position: "fixed",
      ...this.suggestExpandPositionLeftTop(),
      ...this.getCssExpandStyle(),
    };
  }

  onMouseDown = (event: SyntheticEvent | Event) => {
    // An editor around the control leaves its caret and the focus alone.
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    pointerEvents.setCustomInfo(
      event,
      info.withFocusAcquired().withHandledCursorSelected().build(),
    );
    if (!pointerEvents.isLeftButtonOrTouch(event)) return;
    if (this.expandContainer?.contains(event.target as Node)) return;
    if (!this.state.expand) this.openExpand(true);
    else {
      // The browser would give the focus to the control once more.
      event.preventDefault();
      this.closeExpand();
    }
  };

  onFocus = (_event: SyntheticEvent) => {};

  onLostFocus = (_event: SyntheticEvent) => {
    // The focus is nowhere until the change is over, also on its way into the popup.
    scheduler.next(() => {
      if (!this.component?.contains(document.activeElement)) this.closeExpand();
    });
  };

  /** Opens the popup, moves among its choices and takes one; a subclass may have keys of its own. */
  onKeyDown = (event: KeyboardEvent) => {
    const target = event.target as HTMLElement;
    const isOption = target.localName === "item-option";
    if (!isOption && target !== this.component) return;
    const isPress = event.key === "Enter" || event.key === " ";
    if (!isPress && !event.key.startsWith("Arrow")) return;

    if (!this.state.expand) {
      if (!isPress && event.key !== "ArrowDown") return;
      this.openExpand(false);
      scheduler.next(() => focusOptionByKey(this.expandContainer, event.key));
    } else if (isPress && isOption) pointerEvents.triggerMouseEvent(target, "mousedown");
    else if (isPress) this.closeExpand();
    else focusOptionByKey(this.expandContainer, event.key);
    event.preventDefault();
    event.stopPropagation();
  };

  private listenWhileOpen() {
    const stopOutside = onPressOutside(this.component, () => this.closeExpand());
    const stopFollowing = onScrollAround(
      () => this.expandContainer,
      () => this.forceUpdate(),
    );
    if (this.closedOnEscape) keydownStack.stack(this.handleKey);
    this.stopListening = () => {
      stopOutside();
      stopFollowing();
      keydownStack.remove(this.handleKey);
      this.stopListening = undefined;
    };
  }

  private handleKey = (info: KeyInfo) => {
    if (info.event.key !== "Escape") return;
    info.stopOther = true;
    this.closeExpand();
  };

  private measurePopup() {
    if (!this.state.expand || !this.expandContainer) return;
    const size = getElementClientSize(this.expandContainer);
    const known = this.state.expandSize;
    if (known?.width === size.width && known.height === size.height) return;
    this.setState({ expandSize: size });
  }

  private attach = (element: HTMLElement | null) => {
    this.component = element;
    // Other code finds the control from its element and opens or closes it.
    if (element) Object.assign(element, { componentInstance: this });
  };

  private getSemantics() {
    // A root that Tab passes has a trigger with a role of its own.
    if (this.getTabIndex() < 0) return undefined;
    const isOpen = this.state.expand ? "true" : "false";
    return { role: "combobox", "aria-haspopup": "dialog", "aria-expanded": isOpen } as const;
  }

  override render() {
    const { style, title = this.title } = this.props;
    return (
      <expandable-component
        ref={this.attach}
        className={
          mobileTabletScale.addMobileTabletClssIfRequired(
            classNames(this.getComponentClassName(), this.state.expand && "expanded"),
          ) ?? ""
        }
        {...this.getSemantics()}
        tabIndex={this.getTabIndex()}
        title={title ?? ""}
        style={{ ...this.getStyle(), ...style }}
        onMouseDown={this.onMouseDown}
        onKeyDown={this.onKeyDown}
        onFocus={this.onFocus}
        onBlur={this.onLostFocus}
      >
        {this.renderExpandContainer()}
        {this.renderComponent()}
      </expandable-component>
    );
  }
}
