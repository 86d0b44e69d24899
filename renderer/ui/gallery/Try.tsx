/*
 * Holds a sample's value and hands it to a render function with a setter, and defines the title
 * and content that each section exports.
 */
import { Component, type ReactNode } from "react";

interface TryProps<T> {
  initial: T;
  children: (value: T, change: (value: T) => void) => ReactNode;
}

/** Keeps a control's value, as its owner does. */
export class Try<T> extends Component<TryProps<T>, { value: T }> {
  /**
   * `initial` is read once, at construction; a later change of that prop has no effect until a
   * remount.
   */
  override state = { value: this.props.initial };
  private change = (value: T) => this.setState({ value });

  override render() {
    return this.props.children(this.state.value, this.change);
  }
}

export interface GallerySection {
  title: string;
  content: ReactNode;
}
