/*
 * A narrow select box for the units of length; it passes the chosen unit to its owner and converts
 * no numbers itself. An undefined unit is shown as "px".
 */
import type { LengthUnit } from "../../model/records/types.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";

interface LengthUnitSelectProps {
  readonly unit: LengthUnit | undefined;
  readonly onUnitChange: (unit: LengthUnit) => void;
  readonly ariaLabel: string;
  readonly disabled?: boolean;
}

/**
 * The names serve as key and as label, in the order of the menu.
 */
const units = (["px", "inch", "mm", "cm"] as const).map((unit) => ({ key: unit, value: unit }));

export function LengthUnitSelect(props: LengthUnitSelectProps) {
  return (
    <SelectBox
      variant="compact"
      width={62}
      ariaLabel={props.ariaLabel}
      disabled={props.disabled}
      data={units}
      value={props.unit ?? "px"}
      onChange={props.onUnitChange}
    />
  );
}
