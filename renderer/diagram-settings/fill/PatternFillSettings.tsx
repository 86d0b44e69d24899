/*
 * Shows the pattern presets and, once a pattern is chosen, the controls for its size, radius, line
 * thickness and colour. Nothing is stored here: each control copies the pattern it was given,
 * replaces one entry and passes the whole to onChange. Size, radius and colour also pass a mode
 * that says how the change came about, while presets and thickness pass none.
 */
import type { ReactNode } from "react";
import type { ChangeMode, FillPattern } from "../../diagram/types.ts";
import { DraggedColor } from "../../fields/DraggedColor.tsx";
import type { colorUtils } from "../../model/styles/colorUtils.ts";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { StrokeThicknessPicker } from "../../ui/pickers/StrokeThicknessPicker.tsx";
import { FillPresets } from "./FillPresets.tsx";

interface PatternFillSettingsProps {
  /** Nothing until one is chosen. */
  readonly pattern: FillPattern | undefined;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onChange: (pattern: FillPattern, mode?: ChangeMode) => void;
}

/**
 * The shared starting values of the presets. Only dots get a radius: for other names the spread
 * gets false, which adds no entry, so their radius field stays away.
 */
const kinds: readonly FillPattern[] = [
  "VerticalLinesPattern",
  "HorizontalLinesPattern",
  "GridPattern",
  "NorthEastLinesPattern",
  "NorthWestLinesPattern",
  "CrossHatchPattern",
  "BrickPattern",
  "DotsPattern",
].map((name) => ({
  name,
  size: 8,
  thickness: 1,
  color: "rgba(0, 0, 0, 1)",
  ...(name === "DotsPattern" && { radius: 1 }),
}));

/** Lines, bricks or dots in one colour. */
export function PatternFillSettings(props: PatternFillSettingsProps): ReactNode {
  const { onChange, pattern, requestPickerSettings } = props;
  // Builds the slider for either numeric entry. The title is also the visible text in front of the
  // field, with a colon added.
  const numberField = (key: "size" | "radius", title: string, value: number) => {
    // The computed key widens the type of the copy, hence the cast. Drags arrive with changing
    // set; finished values tell whether they were typed, and an undefined one is dropped before it
    // gets here.
    const set = (next: number, mode: ChangeMode) =>
      onChange({ ...pattern, [key]: next } as FillPattern, mode);
    return (
      <NumericSlider
        title={title}
        icon={`${title}:`}
        unit="px"
        min={1}
        max={100}
        step={1}
        velocity={0.1}
        style={{ width: 32 }}
        value={value}
        onValueChanging={(next) => set(next, { changing: true })}
        onValueChanged={(next, isTyping) => next !== undefined && set(next, { isTyping })}
      />
    );
  };
  return (
    <div className="pattern-settings">
      <FillPresets presets={kinds} shown={pattern} onChoose={(kind) => onChange(kind)} />
      {pattern && (
        <div>
          {numberField("size", "Size", pattern.size ?? 8)}
          {pattern.radius ? numberField("radius", "Radius", pattern.radius) : null}
          <StrokeThicknessPicker
            value={pattern.thickness}
            onItemSelect={(thickness) => onChange({ ...pattern, thickness })}
          />
          <DraggedColor
            onChange={(color, mode) => onChange({ ...pattern, color: toCssText(color) }, mode)}
          >
            {(report) => (
              <ColorSelect
                title="Color of the pattern"
                disableNoColor
                value={pattern.color}
                requestPickerSettings={requestPickerSettings}
                onItemSelect={report}
              />
            )}
          </DraggedColor>
        </div>
      )}
    </div>
  );
}

/** A pattern keeps its colour as a text. */
function toCssText(color: Parameters<typeof colorUtils.colorToArr>[0]): string {
  if (typeof color === "string") return color;
  // Alpha falls back to 1 only when it is left out, so a given 0 stays transparent: [255, 0, 0]
  // becomes "rgba(255,0,0,1)".
  const [red, green, blue, alpha = 1] = color;
  return `rgba(${[red, green, blue, alpha].join(",")})`;
}
