import type { ChangeEvent, CSSProperties, ReactNode } from "react";
import "./RadioButton.css";

interface RadioButtonProps {
  name: string;
  value: string | number;
  checked: boolean;
  disabled?: boolean;
  label?: ReactNode;
  style?: CSSProperties;
  onSelect?: (event: ChangeEvent<HTMLInputElement>) => void;
}

export function RadioButton({ label, style, onSelect, ...input }: RadioButtonProps) {
  return (
    <label className="ui-radio" style={style}>
      <input type="radio" {...input} onChange={(event) => onSelect?.(event)} />
      {label}
    </label>
  );
}
