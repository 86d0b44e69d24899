/*
 * Picks the input that suits a field and translates between its values and those of the chart. The
 * chart's own value is shown if there is one and the engine's default otherwise, and a default is
 * not written back until the user changes something. Color scales need the most translation, which
 * readScale and writeScale do in opposite directions.
 */
import { useState } from "react";
import { colorUtils } from "../../renderer/model/styles/colorUtils.ts";
import { type ColorStops, getNamedColorScale } from "../../renderer/plot/charts/loadChartEngine.ts";
import { ColorScalePicker } from "../../renderer/plot/plot3d/ColorScalePicker.tsx";
import { colorScaleNames } from "../../renderer/plot/plot3d/colorScaleSwatches.ts";
import type { Plot3dColorScale } from "../../renderer/plot/plot3d/types.ts";
import { CheckBox } from "../../renderer/ui/controls/CheckBox.tsx";
import { TextInput } from "../../renderer/ui/controls/formParts.tsx";
import { NumericInput } from "../../renderer/ui/controls/NumericInput.tsx";
import { SelectBox } from "../../renderer/ui/controls/SelectBox.tsx";
import { ColorSelect } from "../../renderer/ui/pickers/ColorSelect.tsx";
import type { Field } from "./fields.ts";

interface FieldControlProps {
  readonly field: Field;
  /** The chart's own. */
  readonly value: unknown;
  /** What the engine takes without it. */
  readonly defaultValue: unknown;
  /**
   * Undefined means that the chart has no value of its own, and the default shows again.
   */
  readonly onChange: (value: unknown) => void;
}

const width = 150;

export function FieldControl(props: FieldControlProps) {
  const { defaultValue, field, onChange } = props;
  const { control, label } = field;
  const value = props.value ?? defaultValue;
  switch (control.type) {
    // Only the chart's own text stands in the box, with the default as its placeholder. Emptying
    // the box reports undefined instead of an empty text.
    case "text":
      return (
        <TextInput
          aria-label={label}
          style={{ width }}
          value={String(props.value ?? "")}
          placeholder={isPrompt(defaultValue) ? undefined : String(defaultValue ?? "")}
          onChange={({ target }) => onChange(target.value || undefined)}
        />
      );
    case "axis-end":
      return <AxisEndInput label={label} value={value} onChange={onChange} />;
    // Anything but a number is shown as 0. A step below one gives two decimals, and a larger or
    // missing step gives one.
    case "number":
      return (
        <NumericInput
          ariaLabel={label}
          style={{ width: 60 }}
          value={typeof value === "number" ? value : 0}
          min={control.min}
          max={control.max}
          step={control.step}
          decimals={control.step && control.step < 1 ? 2 : 1}
          ignorePropValueInFocusMode
          onValueChanged={onChange}
        />
      );
    case "check":
      return <CheckBox ariaLabel={label} checked={Boolean(value)} onValueChanged={onChange} />;
    case "color":
      return (
        <ColorSelect
          disableNoColor
          value={typeof value === "string" ? value : "#FFFFFF"}
          onItemSelect={(color) => color && onChange(colorUtils.getHtmlColor(color))}
        />
      );
    // The select box works with text keys, so the option is looked up again to report its value in
    // its own type, such as true instead of "true".
    case "choice":
      return (
        <SelectBox
          ariaLabel={label}
          width={width}
          data={control.options.map((option) => ({
            key: String(option.value),
            value: option.label,
          }))}
          value={String(value)}
          onChange={(key) =>
            onChange(control.options.find((option) => String(option.value) === key)?.value)
          }
        />
      );
    case "color-scale":
      return (
        <ColorScalePicker
          colorScale={readScale(value)}
          onColorScaleChange={(scale) => onChange(writeScale(scale))}
        />
      );
  }
}

interface AxisEndInputProps {
  readonly label: string;
  readonly value: unknown;
  readonly onChange: (text: string) => void;
}

/** A number or a date. What is being typed stays as it is until the field is left. */
function AxisEndInput({ label, onChange, value }: AxisEndInputProps) {
  // Undefined while nobody is typing, and then the value from the chart is shown.
  const [text, setText] = useState<string>();
  return (
    <TextInput
      aria-label={label}
      style={{ width }}
      value={text ?? String(value)}
      onFocus={({ target }) => target.select()}
      onBlur={() => setText(undefined)}
      onChange={({ target }) => {
        // Keeps the typed text on show even if the chart doesn't take it or writes it differently,
        // since each keystroke is reported.
        setText(target.value);
        onChange(target.value);
      }}
    />
  );
}

/** Where a text can be typed into the chart itself, the engine asks for it there. */
const isPrompt = (text: unknown): boolean => String(text).startsWith("Click to enter");

// The engine knows a scale by its name or by its stops, and a single colour as one from it to itself

function readScale(value: unknown): Plot3dColorScale {
  if (typeof value === "string") return value as Plot3dColorScale;
  const stops = (Array.isArray(value) ? value : []) as ColorStops;
  const [first, last] = [stops[0], stops.at(-1)];
  // Two stops of the same color, as writeScale makes them, are read back as that one color.
  if (first && stops.length === 2 && first[1] === last?.[1]) {
    return { type: "color", value: first[1] };
  }
  // Arrays are equal only to themselves, so the stops are compared as JSON text with those of each
  // named scale.
  const text = JSON.stringify(stops);
  const known = colorScaleNames.find((name) => JSON.stringify(getNamedColorScale(name)) === text);
  // Stops that match no named scale appear as "RdBu" in the picker, but the chart keeps its own
  // until another one is chosen.
  return known ?? "RdBu";
}

/**
 * A name is stored as it is, and a single color as a scale with that color at both ends, 0 and 1.
 */
function writeScale(scale: Plot3dColorScale): unknown {
  if (typeof scale === "string") return scale;
  const color = colorUtils.getHtmlColor(scale.value);
  return [
    [0, color],
    [1, color],
  ];
}
