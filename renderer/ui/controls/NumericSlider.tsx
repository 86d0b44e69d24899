import type { CSSProperties, KeyboardEvent, ReactNode, SyntheticEvent } from "react";
import "../dom/elements.ts";
import { mobileTabletScale } from "../dom/mobileTabletScale.ts";
import { NumericInput, type NumericInputProps } from "./NumericInput.tsx";

interface NumericSliderProps extends Omit<NumericInputProps, "ariaLabel"> {
  title?: string;
  icon?: ReactNode;
  unit?: ReactNode;
  unitStyle?: CSSProperties;
  containerStyle?: CSSProperties;
  /** The icon was pressed. */
  onSelectedChanged?: (event: SyntheticEvent) => void;
}

/** The numeric field of settings panels, with what it measures before and its unit behind it. */
export function NumericSlider({
  title,
  icon,
  unit,
  unitStyle,
  containerStyle,
  onSelectedChanged,
  ...input
}: NumericSliderProps) {
  const handleKey = (event: KeyboardEvent) => {
    if (event.key === "Enter" || event.key === " ") onSelectedChanged?.(event);
  };
  const press = onSelectedChanged && {
    role: "button",
    "aria-label": title,
    tabIndex: 0,
    onMouseDown: onSelectedChanged,
    onKeyDown: handleKey,
  };
  return (
    <numeric-slider
      title={title}
      className={mobileTabletScale.addMobileTabletClssIfRequired()}
      style={containerStyle}
    >
      {icon && <numeric-icon {...press}>{icon}</numeric-icon>}
      <NumericInput {...input} ariaLabel={title} />
      {unit && <numeric-unit style={unitStyle}>{unit}</numeric-unit>}
    </numeric-slider>
  );
}
