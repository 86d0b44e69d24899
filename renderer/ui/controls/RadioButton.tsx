/*
 * Draws a controlled radio button inside its label, so that a click on the label chooses it too;
 * the owner has to update `checked` itself.
 */
import type { ChangeEvent, ReactNode } from "react";
import "./RadioButton.css";

interface RadioButtonProps {
  name: string;
  value: string | number;
  checked: boolean;
  disabled?: boolean;
  label?: ReactNode;
  onSelect?: (event: ChangeEvent<HTMLInputElement>) => void;
}

export function RadioButton({ label, onSelect, ...input }: RadioButtonProps) {
  return (
    <label className="ui-radio">
      <input type="radio" {...input} onChange={(event) => onSelect?.(event)} />
      {label}
    </label>
  );
}
