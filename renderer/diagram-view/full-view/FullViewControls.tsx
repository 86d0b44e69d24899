/*
 * Shows the guides menu and, while a selection has a place, four number fields for its position
 * and size. A field edit does not change the diagram here: it builds a new place from the current
 * one with one value replaced, and hands both to onPlaceChange.
 */
import type { ReactNode } from "react";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { GuidesMenu, type GuidesMenuProps } from "../bars/GuidesMenu.tsx";
import type { SelectionPlace } from "./selectionPlace.ts";

interface FullViewControlsProps extends GuidesMenuProps {
  /**
   * Undefined hides the readout altogether; the guides menu stays.
   */
  readonly place: SelectionPlace | undefined;
  readonly onPlaceChange: (
    place: SelectionPlace,
    previous: SelectionPlace,
    isTyping: boolean | undefined,
  ) => void;
}

/** What the diagram in the full view has below it, beside the zoom. */
export const FullViewControls = ({
  onPlaceChange,
  place,
  ...guides
}: FullViewControlsProps): ReactNode => (
  <>
    <GuidesMenu {...guides} />
    {place && <PositionReadout place={place} onPlaceChange={onPlaceChange} />}
  </>
);

type Field = "x" | "y" | "w" | "h";

const names = { x: "Left", y: "Top", w: "Width", h: "Height" };

function PositionReadout({
  onPlaceChange,
  place,
}: {
  readonly place: SelectionPlace;
  readonly onPlaceChange: FullViewControlsProps["onPlaceChange"];
}): ReactNode {
  // Called as a plain function and not used as a component. A component type created here would be
  // a new one at each render, and React would remount the inputs and lose the focus.
  const renderField = (field: Field) => {
    // Rounding is for display only: 12.34 shows as 12.3, while an edit of another field passes on
    // the exact 12.34.
    const value = place[field];
    const isSize = field === "w" || field === "h";
    return (
      <NumericInput
        ariaLabel={names[field]}
        disableSlider
        ignorePropValueInFocusMode
        decimals={1}
        min={isSize ? 1 : -100000}
        max={100000}
        style={{ width: 44 }}
        disabled={isSize && !place.canResize}
        showEmpty={value === undefined}
        value={value === undefined ? undefined : Math.round(10 * value) / 10}
        onValueChanged={(next, isTyping) =>
          next !== undefined && onPlaceChange({ ...place, [field]: next }, place, isTyping)
        }
      />
    );
  };
  return (
    <div className="position-readout">
      x,y= {renderField("x")}, {renderField("y")} w,h= {renderField("w")}, {renderField("h")}
    </div>
  );
}
