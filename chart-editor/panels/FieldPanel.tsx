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

/**
 * A control for each attribute of a table. An attribute without a value has no effect on the chart as it
 * is now, such as the line width of a trace that shows points.
 */
export function FieldPanel({ full, groups, onChange, record }: FieldPanelProps): ReactNode {
  const getDefault = ({ path }: Field): unknown => attributes.get(full, path);
  const getOwn = ({ path }: Field): unknown => attributes.get(record, path);
  return groups.map(({ fields, title }) => {
    const shown = fields.filter((field) => (getOwn(field) ?? getDefault(field)) !== undefined);
    if (shown.length === 0) return null;
    return (
      <fieldset key={title} className="field-group">
        <legend>{title}</legend>
        {shown.map((field) => (
          <Fragment key={field.path}>
            <span className="field-label">{field.label}</span>
            <FieldControl
              field={field}
              value={getOwn(field)}
              defaultValue={getDefault(field)}
              onChange={(value) => onChange(field.path, value)}
            />
          </Fragment>
        ))}
      </fieldset>
    );
  });
}
