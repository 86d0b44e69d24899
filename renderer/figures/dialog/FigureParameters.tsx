/*
 * Lists controls for those parameters of a template that apply to the current values: a select
 * where there are choices, otherwise a number field with a slider. The slider reports a number and
 * the field the raw text, which is checked here for the error shown below. Values and typed text
 * both belong to the parent.
 */
import { type ReactNode, useId } from "react";
import { matchesShowWhen } from "../../diagram-shapes/matchesShowWhen.ts";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import type { DrawingTemplate, TemplateParameter } from "../types.ts";
import { getParameterError } from "./figureDialogData.ts";

interface FigureParametersProps {
  readonly template: DrawingTemplate;
  readonly values: { readonly [key: string]: number };
  /** What was typed into the number fields, also when it is no value. */
  readonly typed: { readonly [key: string]: string };
  readonly onChange: (key: string, value: number) => void;
  readonly onType: (key: string, text: string) => void;
}

/** The numbers and choices of a figure, under the captions that the template gives. */
export function FigureParameters(props: FigureParametersProps): ReactNode {
  const { template, values } = props;
  // This is worked out at every render, so one changed choice can bring or remove other rows.
  const shown = template.parameters.filter((parameter) => matchesShowWhen(parameter, values));
  // A heading appears where the group differs from that of the shown parameter before. Groups a,
  // a, b, a get headings at the first, third and fourth row, so parameters of one group should
  // stand together.
  return shown.map((parameter, index) => {
    const { choices, group, key, label } = parameter;
    return (
      <div key={key} className="scientific-figure-parameter">
        {group && group !== shown[index - 1]?.group && <h4>{group}</h4>}
        {choices ? (
          <div className="scientific-figure-choice-control">
            <span aria-hidden="true">{label}</span>
            <SelectBox
              ariaLabel={label}
              style={{ width: "100%" }}
              itemsStyle={{ maxHeight: 320 }}
              data={choices.map((choice) => ({ key: choice.value, value: choice.label }))}
              value={values[key]}
              onChange={(value) => props.onChange(key, value)}
            />
          </div>
        ) : (
          <NumberParameter {...props} parameter={parameter} />
        )}
      </div>
    );
  });
}

function NumberParameter({
  onChange,
  onType,
  parameter,
  typed,
  values,
}: FigureParametersProps & { readonly parameter: TemplateParameter }): ReactNode {
  const { key, label, max, min } = parameter;
  const id = useId();
  // Typed text goes before the value, so an unfinished entry such as "1." isn't replaced while
  // somebody types. An empty text counts as typed and is checked too.
  const text = typed[key];
  const error = text === undefined ? undefined : getParameterError(parameter, text);
  return (
    <>
      <div className="scientific-figure-control">
        <label htmlFor={id}>{label}</label>
        <TextInput
          id={id}
          inputMode="decimal"
          autoComplete="off"
          aria-invalid={error ? true : undefined}
          aria-describedby={error && `${id}-error`}
          value={text ?? String(values[key])}
          onChange={(event) => onType(key, event.target.value)}
        />
      </div>
      <input
        type="range"
        aria-label={label}
        min={min}
        max={max}
        step={getSliderStep(parameter)}
        value={values[key]}
        onChange={(event) => onChange(key, event.target.valueAsNumber)}
      />
      {error && (
        <div id={`${id}-error`} role="alert" className="ui-field-error">
          {error}
        </div>
      )}
    </>
  );
}

/** At least a hundred steps, each a round number. */
function getSliderStep({ max, min, step }: TemplateParameter): number {
  // The template's own step wins; 0 counts as none.
  if (step) return step;
  const finest = (max - min) / 100;
  // The power of ten at or below a hundredth of the range. From 0 to 30 that hundredth is 0.3 and
  // the unit 0.1.
  const unit = 10 ** Math.floor(Math.log10(finest));
  // Takes the largest of 5, 2 and 1 units that isn't above the hundredth: for 0.3 that is 0.2,
  // which makes 150 steps. A range of zero gives a unit of 0, and the step becomes 1.
  return unit * ([5, 2].find((times) => unit * times <= finest) ?? 1) || 1;
}
