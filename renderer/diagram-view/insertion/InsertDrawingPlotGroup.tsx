/*
 * Shows a button that opens a palette of diagram kinds and reports the chosen one through
 * onItemSelect. The open state drives everything: after an update that leaves the palette open,
 * listeners for outside presses and keys are set up, and they are taken down before the next
 * update is handled or when the component unmounts. Choosing a kind closes the palette and puts
 * that kind's icon on the button.
 */
import { Component, createRef, type FocusEvent, type ReactNode } from "react";
import { walkPalette } from "../../ui/controls/optionKeys.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { type KeyInfo, keydownStack } from "../../ui/dom/keydownStack.ts";
import { onPressOutside } from "../../ui/dom/onPressOutside.ts";
import { getPlotKinds, PlotKindIcon } from "./plotKinds.tsx";
import type { DrawingKind } from "./types.ts";
import "./plotInsertion.css";

interface InsertDrawingPlotGroupProps {
  readonly disabled: boolean;
  readonly onItemSelect: (kind: DrawingKind) => void;
}

/** As in the palette: what is drawn by hand or computed first, then the charts. */
const rows: readonly (readonly DrawingKind[])[] = [
  ["drawing", "function", "3d-func", "xymatrix"],
  ["scatter", "line", "area", "contour", "heatmap"],
  ["pie", "bar", "surface", "scatter3d", "mesh3d"],
];

/** The item of the bar that inserts a diagram: an empty one, or one with a plot. */
export class InsertDrawingPlotGroup extends Component<
  InsertDrawingPlotGroupProps,
  { readonly isOpen: boolean; readonly lastKind: DrawingKind }
> {
  override state = { isOpen: false, lastKind: "drawing" as DrawingKind };
  private readonly root = createRef<HTMLDivElement>();
  /**
   * Does nothing until the palette has opened, so it can be called without asking whether there
   * are listeners.
   */
  private stopListening = () => {};

  override componentDidUpdate(): void {
    // Runs after every update, also one that only brings new props. Removing the old listeners
    // first keeps them from piling up while the palette stays open.
    this.stopListening();
    if (!this.state.isOpen) return;
    const stopPresses = onPressOutside(this.root.current, this.close);
    keydownStack.stack(this.closeOnKey);
    this.stopListening = () => {
      stopPresses();
      keydownStack.remove(this.closeOnKey);
    };
  }

  override componentWillUnmount(): void {
    this.stopListening();
  }

  private readonly close = (): void => this.setState({ isOpen: false });

  /** After a press the focus is still in the text, which gets every key but Escape. */
  private readonly closeOnKey = (info: KeyInfo): void => {
    // Escape closes the palette and is kept from other handlers. Another key closes it only when
    // the focus is outside, as when the user types on in the text; inside, the arrow keys can
    // still walk the palette.
    const isEscape = info.event.key === "Escape";
    info.stopOther = isEscape;
    if (isEscape || !this.root.current?.contains(document.activeElement)) this.close();
  };

  private readonly closeWhenLeft = ({ relatedTarget }: FocusEvent): void => {
    // Blur events bubble in React, so this also runs when the focus moves from one item to the
    // next, which must not close the palette. If nothing takes the focus, relatedTarget is null
    // and it closes.
    if (!this.root.current?.contains(relatedTarget)) this.close();
  };

  override render(): ReactNode {
    const { disabled } = this.props;
    // A disabled item shows no palette, whatever the state says.
    const isOpen = this.state.isOpen && !disabled;
    return (
      <div ref={this.root} className="insert-drawing-plot" onBlur={this.closeWhenLeft}>
        <button
          type="button"
          className={classNames("items-bar-item", disabled && "disabled", isOpen && "selected")}
          title="Insert Diagram"
          aria-label="Insert Diagram"
          aria-disabled={disabled}
          aria-expanded={isOpen}
          {...pressOrKey(disabled, () => this.setState({ isOpen: !isOpen }))}
        >
          {disabled ? shapesIcon : renderIcon(this.state.lastKind)}
        </button>
        {isOpen && this.renderPalette()}
      </div>
    );
  }

  private renderPalette(): ReactNode {
    // Doubles as the list of what is on offer: a kind in the rows without a label here gets no
    // button. The drawing area is put in by hand, as it is no plot.
    const labels = new Map<DrawingKind, string>([
      ["drawing", "Drawing Area"],
      ...getPlotKinds().map(({ kind, label }) => [kind, label] as const),
    ]);
    // The menu is a single Tab stop. The drawing button has tabIndex 0, and the others have -1, so
    // they take the focus from a press or a script but not from Tab.
    return (
      <div
        className="insert-drawing-plot-palette"
        role="menu"
        aria-label="Insert Diagram"
        onKeyDown={walkPalette}
      >
        {rows.map((row) => (
          <div key={row[0]}>
            {row
              .filter((kind) => labels.has(kind))
              .map((kind) => (
                <button
                  key={kind}
                  type="button"
                  role="menuitem"
                  tabIndex={kind === "drawing" ? 0 : -1}
                  {...pressOrKey(false, () => {
                    this.setState({ isOpen: false, lastKind: kind });
                    this.props.onItemSelect(kind);
                  })}
                >
                  {renderIcon(kind)}
                  {labels.get(kind)}
                </button>
              ))}
          </div>
        ))}
      </div>
    );
  }
}

/**
 * Like the icon below, defined after the class that uses it, which works because render runs once
 * the module has loaded.
 */
const renderIcon = (kind: DrawingKind) =>
  kind === "drawing" ? shapesIcon : <PlotKindIcon kind={kind} />;

const shapesIcon = (
  <svg viewBox="0 0 20 20" width="18" height="18" fill="none" stroke="currentColor" aria-hidden>
    <path d="M2.5 10.5h7v7h-7zM10 2.5l4 6H6z" strokeLinejoin="round" />
    <circle cx="14" cy="13.5" r="3.5" />
  </svg>
);
