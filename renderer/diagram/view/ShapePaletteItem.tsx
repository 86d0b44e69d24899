/*
 * Shows a bar button that toggles a palette of shape entries and reports the chosen entry through
 * onInsertShape. Whether the palette is open is the component's only state. Each update renews the
 * listener that closes the palette on a press outside, and both the button and the entries go
 * through press, which acts on mouse down.
 */
import { Component, createRef, type MouseEvent, type ReactNode } from "react";
import { classNames } from "../../ui/classNames.ts";
import { onPressOutside } from "../../ui/onPressOutside.ts";
import { compositeShapeRegistry } from "../compositeShapeRegistry.ts";
import type { Palette, PaletteEntry } from "./shapePalettes.ts";

interface ShapePaletteItemProps {
  readonly palette: Palette;
  readonly onInsertShape: (entry: PaletteEntry) => void;
}

/** An item of the bar that opens a palette beside it. */
export class ShapePaletteItem extends Component<
  ShapePaletteItemProps,
  { readonly isOpen: boolean }
> {
  override state = { isOpen: false };
  private readonly root = createRef<HTMLDivElement>();
  /**
   * Starts as a function that does nothing, so it can be called before any listener exists.
   */
  private stopListening = () => {};

  /**
   * Runs after every update, also when only the props changed. The old listener is dropped before
   * a new one is added, so there is never more than one. Mounting needs no such step because the
   * palette starts closed.
   */
  override componentDidUpdate(): void {
    this.stopListening();
    this.stopListening = this.state.isOpen
      ? onPressOutside(this.root.current, this.close)
      : () => {};
  }

  override componentWillUnmount(): void {
    this.stopListening();
  }

  /**
   * An arrow function, so that it keeps its this when handed to onPressOutside.
   */
  private readonly close = (): void => this.setState({ isOpen: false });

  /**
   * Must be called from mouse down, not click, because the focus moves on mouse down and can only
   * be held back there. Buttons other than the main one are swallowed without running the action.
   */
  private press(event: MouseEvent, action: () => void): void {
    // The editor keeps the focus.
    event.preventDefault();
    event.stopPropagation();
    if (event.button === 0) action();
  }

  override render(): ReactNode {
    const { onInsertShape, palette } = this.props;
    const { isOpen } = this.state;
    // Entries of unregistered types go first, then the rows this has emptied, so any row that
    // remains has an entry. With rows [a, b] and [c], where a and b are unregistered, only [c] is
    // left and c becomes first.
    const rows = palette.rows
      .map((row) => row.filter(({ type }) => compositeShapeRegistry.hasType(type)))
      .filter((row) => row.length > 0);
    const first = rows[0]?.[0];
    if (!first) return null;
    return (
      <div ref={this.root} className="shape-palette-item">
        <button
          type="button"
          className={classNames("items-bar-item hotkey-numbering-item", isOpen && "selected")}
          title={palette.title}
          aria-label={palette.title}
          aria-expanded={isOpen}
          tabIndex={-1}
          onMouseDown={(event) => this.press(event, () => this.setState({ isOpen: !isOpen }))}
        >
          {getIcon(palette.icon ?? first)}
        </button>
        {isOpen && (
          <div className="shape-palette" role="menu">
            {rows.map((row) => (
              <div key={row[0]?.label}>
                {row.map((entry) => (
                  <button
                    key={entry.type + (entry.variant ?? entry.sides ?? "")}
                    type="button"
                    role="menuitem"
                    title={entry.label}
                    aria-label={entry.label}
                    tabIndex={-1}
                    onMouseDown={(event) =>
                      this.press(event, () => {
                        this.close();
                        onInsertShape(entry);
                      })
                    }
                  >
                    {getIcon(entry)}
                  </button>
                ))}
              </div>
            ))}
          </div>
        )}
      </div>
    );
  }
}

/**
 * The variant selects the icon within a type. The number of sides is printed with it, so entries
 * that differ only in that number can be told apart.
 */
const getIcon = ({ sides, type, variant }: PaletteEntry): ReactNode => (
  <>
    {compositeShapeRegistry.getCompositeShapeManagementFromType(type).getIcon(variant).component}
    {sides && <small>{sides}</small>}
  </>
);
