import { Component, type ReactNode } from "react";
import type { ChangeMode } from "../diagram/types.ts";
import type { ColorValue } from "../model/records/types.ts";

interface DraggedColorProps {
  /** The letter that opens the picker while Alt is held. */
  readonly hotkey?: string;
  onChange(color: ColorValue, mode: ChangeMode): void;
  /** Draws the picker, which reports every colour that the pointer comes over. */
  children(report: (color: ColorValue | null, keepFocus?: boolean) => void): ReactNode;
}

/** The diagram follows a colour that is dragged; where the pointer lets go is the one step to undo. */
export class DraggedColor extends Component<DraggedColorProps> {
  private isPressed = false;
  private dragged: ColorValue | undefined;

  override componentWillUnmount() {
    this.stopListening();
  }

  private readonly press = () => {
    this.isPressed = true;
    window.addEventListener("pointerup", this.release, true);
    window.addEventListener("pointercancel", this.release, true);
  };

  private readonly release = () => {
    this.stopListening();
    this.isPressed = false;
    const { dragged } = this;
    this.dragged = undefined;
    if (dragged !== undefined) this.props.onChange(dragged, { keepFocus: true });
  };

  private stopListening() {
    window.removeEventListener("pointerup", this.release, true);
    window.removeEventListener("pointercancel", this.release, true);
  }

  private readonly report = (color: ColorValue | null, keepFocus?: boolean) => {
    const value = color ?? "none";
    // "No Color" doesn't ask for the focus and is final at once.
    if (this.isPressed && keepFocus) {
      this.dragged = value;
      this.props.onChange(value, { changing: true });
    } else this.props.onChange(value, { keepFocus });
  };

  override render() {
    return (
      <div data-hotkey={this.props.hotkey} onPointerDownCapture={this.press}>
        {this.props.children(this.report)}
      </div>
    );
  }
}
