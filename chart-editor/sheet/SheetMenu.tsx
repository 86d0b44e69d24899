/*
 * Draws the menu that inserts or deletes rows and columns, at the point where it was asked for.
 * The place says which parts it is about, each part gives three items, and a chosen item goes to
 * onChoose as a part and an action. Escape or a press outside only calls onClose, since the owner
 * decides whether the menu is there.
 */
import { Component, createRef, type ReactNode } from "react";
import { onPressOutside } from "../../renderer/ui/dom/onPressOutside.ts";
import { type MenuItem, MenuList } from "../../renderer/ui/menus/MenuList.tsx";
import type { SheetPart } from "./FormulaEngine.ts";

export interface SheetMenuPlace {
  readonly x: number;
  readonly y: number;
  /** What the press was on. */
  readonly parts: readonly SheetPart[];
}

/**
 * Pixels taken as the menu's width, to keep its right edge in the window: in a window 1000 wide a
 * press at 900 puts the left edge at 820.
 */
const menuWidth = 180;

export type SheetAction = "before" | "after" | "remove";

interface SheetMenuProps {
  readonly place: SheetMenuPlace;
  readonly onChoose: (part: SheetPart, action: SheetAction) => void;
  readonly onClose: () => void;
}

const labels: { readonly [Part in SheetPart]: { readonly [Action in SheetAction]: string } } = {
  rows: { before: "Insert Rows Above", after: "Insert Rows Below", remove: "Delete Rows" },
  columns: {
    before: "Insert Columns Left",
    after: "Insert Columns Right",
    remove: "Delete Columns",
  },
};

/** For the selected rows or columns. */
export class SheetMenu extends Component<SheetMenuProps> {
  private readonly root = createRef<HTMLDivElement>();
  private stopListening = () => {};

  override componentDidMount(): void {
    // The root element exists only after mounting, so listening can't start earlier.
    this.stopListening = onPressOutside(this.root.current, this.props.onClose);
  }

  override componentWillUnmount(): void {
    this.stopListening();
  }

  override render(): ReactNode {
    const { onChoose, onClose, place } = this.props;
    // An item's value is its part and action with a space between, such as "rows after", and
    // onSelect splits it there. Neither word may contain a space itself.
    const items: readonly MenuItem[] = place.parts.flatMap((part, index) => [
      ...(index > 0 ? [{ isSeperator: true }] : []),
      ...Object.entries(labels[part]).map(([action, display]) => ({
        value: `${part} ${action}`,
        display,
      })),
    ]);
    return (
      <div
        ref={this.root}
        className="sheet-menu"
        style={{
          left: Math.min(place.x, window.innerWidth - menuWidth),
          ...(place.y > window.innerHeight / 2
            ? { bottom: window.innerHeight - place.y }
            : { top: place.y }),
        }}
        onKeyDown={(event) => {
          if (event.key !== "Escape") return;
          event.preventDefault();
          onClose();
        }}
      >
        <MenuList
          id="sheet-menu"
          items={items}
          focusOnMount
          onSelect={(value) => {
            const [part, action] = String(value).split(" ");
            onChoose(part as SheetPart, action as SheetAction);
          }}
        />
      </div>
    );
  }
}
