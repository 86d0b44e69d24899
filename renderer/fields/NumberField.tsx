/*
 * Fits the numeric slider to one number of the selection and merges its two events into one
 * onChange with a mode. Values on the way carry changing: true, while the final one carries
 * isTyping. A final value of undefined is dropped, so the caller receives numbers only.
 */
import type { ReactNode } from "react";
import type { ChangeMode } from "../diagram/types.ts";
import { NumericSlider } from "../ui/controls/NumericSlider.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";

interface NumberFieldProps {
  readonly title: string;
  /** A path of 18 × 16 pixels. */
  readonly icon: string;
  readonly value: number;
  readonly min: number;
  readonly max: number;
  readonly unit?: string;
  readonly decimals?: number;
  readonly disableSlider?: boolean;
  onChange(value: number, mode: ChangeMode): void;
}

/** A number of the selection, which the diagram follows while it is dragged. */
export const NumberField = ({ icon, onChange, ...rest }: NumberFieldProps): ReactNode => (
  <NumericSlider
    {...rest}
    icon={<PanelIcon d={icon} />}
    step={1}
    style={{ width: 36 }}
    onValueChanging={(value) => onChange(value, { changing: true })}
    onValueChanged={(value, typed) => value !== undefined && onChange(value, { isTyping: typed })}
  />
);
