import { type FormEvent, useLayoutEffect, useRef } from "react";
import { Button } from "../ui/controls/Button.tsx";
import "../ui/controls/formParts.css";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";

interface Field {
  readonly label: string;
  readonly value: number;
  readonly unit?: string;
}

interface CustomValueFormProps {
  readonly fields: readonly Field[];
  /** Gets the text of each field. */
  readonly onApply: (texts: readonly string[]) => void;
}

/** The last row of a list of values: fields for another one. */
export function CustomValueForm({ fields, onApply }: CustomValueFormProps) {
  const apply = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const data = new FormData(event.currentTarget);
    onApply(fields.map(({ label }) => String(data.get(label))));
  };
  return (
    <form
      className="custom-value-form"
      onSubmit={apply}
      // The list around the form would keep the focus from its fields.
      onMouseDown={pointerEvents.onMouseDownStopPropagation}
    >
      {fields.map((field) => (
        <ValueField key={field.label} {...field} />
      ))}
      <Button type="submit" variant="primary" compact>
        Apply
      </Button>
    </form>
  );
}

function ValueField({ label, unit, value }: Field) {
  const input = useRef<HTMLInputElement>(null);
  // A new value takes the place of the one shown, but not of what somebody types just now.
  useLayoutEffect(() => {
    const { current } = input;
    if (current && current !== document.activeElement) current.value = String(value);
  }, [value]);
  return (
    <label>
      {label}
      <input ref={input} name={label} className="ui-input" defaultValue={value} />
      {unit}
    </label>
  );
}
