/*
 * Declares the contract of a control with a trigger and a popup. Subclasses must draw the two;
 * opening, closing, choosing and registering the popup's element do nothing until a subclass
 * overrides them.
 */
import { Component, type CSSProperties, type ReactNode, type SyntheticEvent } from "react";

export interface ExpandableProps<Value = unknown> {
  onItemSelect?: (value: Value) => void;
  preventCloseOnSelect?: boolean;
  useFixedPosition?: boolean;
  style?: CSSProperties;
  noZIndex?: boolean;
  title?: string;
}

export interface ExpandableState {
  expand?: boolean;
}

/** The base of every control that opens a popup below its trigger. */
export abstract class ExpandableComponent<
  Props extends ExpandableProps = ExpandableProps,
  State extends ExpandableState = ExpandableState,
> extends Component<Props, State> {
  closedOnEscape = false;

  abstract renderComponent(): ReactNode;
  abstract renderExpandComponent(): ReactNode;

  openExpand(_byPointer: boolean) {}
  closeExpand() {}
  onItemSelect(_value: unknown, _event?: SyntheticEvent) {}
  /**
   * An instance field, so it can be handed over as a ref without binding.
   */
  registerExpandContainer = (_element: HTMLElement | null) => {};
}
