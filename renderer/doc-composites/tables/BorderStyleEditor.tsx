/*
 * Three controls side by side set the line type, colour and thickness of a border. They show the
 * values in `borderStyle` and mark a mixed one as empty. A choice goes out through
 * `onBorderStyleChange` as an object with that one field, and the owner merges it into what it
 * holds; nothing is kept here.
 */
import type { ReactNode } from "react";
import type { BorderStyle } from "../../model/tables/tableBlock.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { StrokeThicknessPicker } from "../../ui/pickers/StrokeThicknessPicker.tsx";
import { type Mixable, mixedValues } from "./mixedValues.ts";

interface BorderStyleEditorProps {
  readonly label: string;
  readonly borderStyle: Exclude<Mixable<BorderStyle>, symbol>;
  /** With nothing but what the user has set. */
  readonly onBorderStyleChange: (change: BorderStyle) => void;
  readonly requestPickerSettings: () => ColorPickerSettings;
}

const lineTypes = [
  { key: "solid", value: "Solid" },
  { key: "dotted", value: "Dotted" },
  { key: "dashed", value: "Dashed" },
] as const;

const { isMixedValue, specificValue } = mixedValues;

export function BorderStyleEditor(props: BorderStyleEditorProps): ReactNode {
  const { label, onBorderStyleChange: change, requestPickerSettings } = props;
  // The fallbacks below ("solid", "#000" and 1) are for display and are not reported until the
  // user picks something. Setting a thickness of 2 sends `{ thickness: 2 }` alone, so sides that
  // differ in colour can keep their colours.
  const { borderColor, borderType, thickness } = props.borderStyle;
  return (
    <>
      <SelectBox
        data={lineTypes}
        value={specificValue(borderType, "solid")}
        showEmpty={isMixedValue(borderType)}
        width={78}
        ariaLabel={`Line type: ${label}`}
        onChange={(type) => change({ borderType: type })}
      />
      <ColorSelect
        title={`Line color: ${label}`}
        disableNoColor
        preventCloseOnSelect
        value={specificValue(borderColor, "#000")}
        showEmpty={isMixedValue(borderColor)}
        requestPickerSettings={requestPickerSettings}
        onItemSelect={(color) => change({ borderColor: color ?? undefined })}
      />
      <StrokeThicknessPicker
        value={specificValue(thickness, 1)}
        showEmpty={isMixedValue(thickness)}
        onItemSelect={(value) => change({ thickness: value })}
      />
    </>
  );
}
