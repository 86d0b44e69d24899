/*
 * Shows a bar button that opens its palette and takes on the icon of the last chosen shape.
 * Opening installs listeners for outside presses and Escape; closing or unmounting removes them. A
 * choice closes the palette first and is then passed on to the owner.
 */
import { Component, createRef, type FocusEvent, type ReactNode } from "react";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { type KeyInfo, keydownStack } from "../../ui/dom/keydownStack.ts";
import { onPressOutside } from "../../ui/dom/onPressOutside.ts";
import { getPaletteIcon, ShapePalette } from "./ShapePalette.tsx";
import type { Palette, PaletteEntry } from "./shapePalettes.ts";

interface ShapePaletteItemProps {
  readonly palette: Palette;
  readonly onChoose: (entry: PaletteEntry) => void;
}

interface ShapePaletteItemState {
  readonly isOpen: boolean;
  /** The button shows what was chosen last. */
  readonly chosen?: PaletteEntry;
}

/** An item of the bar that opens a palette beside it. The editor keeps the focus. */
export class ShapePaletteItem extends Component<ShapePaletteItemProps, ShapePaletteItemState> {
  override state: ShapePaletteItemState = { isOpen: false };
  /**
   * Encloses the button and the palette, so that presses and focus moves between the two count as
   * inside.
   */
  private readonly root = createRef<HTMLDivElement>();
  /**
   * Does nothing while closed, so it can be called without a check.
   */
  private stopListening = () => {};

  override componentDidUpdate(_props: ShapePaletteItemProps, previous: ShapePaletteItemState) {
    // Other updates, such as new props, must not install the listeners again. On a real change the
    // old ones go first.
    if (previous.isOpen === this.state.isOpen) return;
    this.stopListening();
    this.stopListening = this.state.isOpen ? this.listen() : () => {};
  }

  override componentWillUnmount(): void {
    this.stopListening();
  }

  private listen(): () => void {
    const stopOutside = onPressOutside(this.root.current, this.close);
    const closeOnEscape = (info: KeyInfo) => {
      if (info.event.key !== "Escape") return;
      info.stopOther = true;
      this.close();
    };
    // The same function object has to be given to remove later, hence the local constant.
    keydownStack.stack(closeOnEscape);
    return () => {
      stopOutside();
      keydownStack.remove(closeOnEscape);
    };
  }

  private readonly close = (): void => this.setState({ isOpen: false });
  private readonly closeWhenLeft = ({ relatedTarget }: FocusEvent): void => {
    // The target is null when focus goes to no element; contains then yields false and the palette
    // closes.
    if (!this.root.current?.contains(relatedTarget)) this.close();
  };
  private readonly toggle = (): void => this.setState(({ isOpen }) => ({ isOpen: !isOpen }));

  private readonly choose = (chosen: PaletteEntry): void => {
    // The choice stays in the state until unmounting, also when the palette is opened again and
    // left without choosing.
    this.setState({ isOpen: false, chosen });
    this.props.onChoose(chosen);
  };

  override render(): ReactNode {
    const { palette } = this.props;
    // Before any choice the palette's own icon is used, then its first shape: the electrical
    // palette shows the And Gate rather than the grid, the lines a plain line.
    const { chosen = palette.icon ?? palette.rows[0]?.[0], isOpen } = this.state;
    return (
      <div ref={this.root} className="shape-palette-item" onBlur={this.closeWhenLeft}>
        <button
          type="button"
          className={classNames("items-bar-item hotkey-numbering-item", isOpen && "selected")}
          data-hotkey={palette.hotkey}
          title={palette.title}
          aria-label={palette.title}
          aria-expanded={isOpen}
          {...pressOrKey(false, this.toggle)}
        >
          {chosen && getPaletteIcon(chosen)}
        </button>
        {isOpen && <ShapePalette palette={palette} onChoose={this.choose} />}
      </div>
    );
  }
}
