import type { ReactNode } from "react";
import "../dom/elements.ts";
import { mobileTabletScale } from "../dom/mobileTabletScale.ts";
import { NumericInput, type NumericInputProps } from "./NumericInput.tsx";

interface NumericSliderProps extends Omit<NumericInputProps, "ariaLabel"> {
  title?: string;
  icon?: ReactNode;
  unit?: ReactNode;
}

/** The numeric field of settings panels, with what it measures before and its unit behind it. */
export function NumericSlider({ title, icon, unit, ...input }: NumericSliderProps) {
  return (
    <numeric-slider title={title} className={mobileTabletScale.addMobileTabletClssIfRequired()}>
      {icon && <numeric-icon>{icon}</numeric-icon>}
      <NumericInput {...input} ariaLabel={title} />
      {unit && <numeric-unit>{unit}</numeric-unit>}
    </numeric-slider>
  );
}
