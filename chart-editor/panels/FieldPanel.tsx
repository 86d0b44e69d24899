import { Fragment, type ReactNode } from "react";
import { attributes } from "./attributes.ts";
import { FieldControl } from "./FieldControl.tsx";
import type { Field, FieldGroup } from "./fields.ts";

interface FieldPanelProps {
  readonly groups: readonly FieldGroup[];
  /** What the chart says. */
  readonly record: object;
  /** The same with the engine's defaults. */
  readonly full: object | undefined;
  readonly onChange: (path: string, value: unknown) => void;
}

/** A control for each attribute of a table. What the engine doesn't know for this chart isn't shown. */
export function FieldPanel({ full, groups, onChange, record }: FieldPanelProps): ReactNode {
  const getValue = ({ path }: Field): unknown =>
    attributes.get(record, path) ?? attributes.get(full, path);
  return groups.map(({ fields, title }) => (
    <fieldset key={title} className="field-group">
      <legend>{title}</legend>
      {fields.map((field) => (
        <Fragment key={field.path}>
          <span className="field-label">{field.label}</span>
          <FieldControl
            field={field}
            value={getValue(field)}
            onChange={(value) => onChange(field.path, value)}
          />
        </Fragment>
      ))}
    </fieldset>
  ));
}
