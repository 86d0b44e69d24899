import type { FormEvent } from "react";
import { Button } from "../ui/controls/Button.tsx";
import "../ui/controls/formParts.css";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";

interface CustomValueFormProps {
  readonly fields: readonly { readonly label: string; readonly value: number }[];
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
      {fields.map(({ label, value }) => (
        // With its value as key a field takes over a new one, and keeps what is typed otherwise.
        <label key={`${label} ${value}`}>
          {label}
          <input name={label} className="ui-input" defaultValue={value} />
        </label>
      ))}
      <Button type="submit" variant="primary" compact>
        Apply
      </Button>
    </form>
  );
}
