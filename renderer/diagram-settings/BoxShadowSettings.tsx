/*
 * Edits the shadow of a shape from a popup with three number fields and a colour. It holds no
 * state of its own: the shown values come from the given shadow, and an edit hands the parent a
 * complete new shadow together with a mode that tells a passing change from a finished one. The
 * parent has to feed that shadow back as the next value, because the following edit is built on
 * top of it.
 */
import type { ReactNode } from "react";
import type { BoxShadow, ChangeMode } from "../diagram/types.ts";
import { DraggedColor } from "../fields/DraggedColor.tsx";
import { PanelPopup } from "../fields/PanelPopup.tsx";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { ColorSelect } from "../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../ui/pickers/PresetColorPicker.tsx";

/**
 * The value is undefined while the entity has no shadow. The popup then still works and creates
 * one with the first edit.
 */
interface BoxShadowSettingsProps {
  readonly value: BoxShadow | undefined;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onChange: (shadow: BoxShadow, mode: ChangeMode) => void;
}

/**
 * Offsets may be negative to move the shadow left or up, while a blur starts at 0. The const
 * assertion keeps the keys as literals, so they can index the shadow.
 */
const numbers = [
  { key: "xOffset", label: "X offset", min: -1000 },
  { key: "yOffset", label: "Y offset", min: -1000 },
  { key: "blur", label: "Blur", min: 0 },
] as const;

export function BoxShadowSettings(props: BoxShadowSettingsProps): ReactNode {
  const { onChange, requestPickerSettings, value = {} } = props;
  // These defaults serve the display and the note below and are not written back. With no shadow
  // yet, setting the X offset to 5 reports { xOffset: 5 } without a fill.
  const { blur = 0, fill = "#000" } = value;
  return (
    <PanelPopup
      title="Box Shadow"
      trigger={<PanelIcon d="M2.5 2.5H12.5V10.5H2.5ZM5 12.5H14.5V5M5 14.5H16.5V5" />}
    >
      <div className="shadow-fields">
        {numbers.map(({ key, label, min }) => (
          <div key={key}>
            <span>{label}</span>
            <NumericInput
              ariaLabel={label}
              min={min}
              max={1000}
              decimals={2}
              style={{ width: 40 }}
              value={value[key] ?? 0}
              onValueChanging={(next) => onChange({ ...value, [key]: next }, { changing: true })}
              onValueChanged={(next, isTyping) =>
                next !== undefined &&
                onChange({ ...value, [key]: next }, { keepFocus: true, isTyping })
              }
            />
          </div>
        ))}
        <div>
          <span>Fill</span>
          <DraggedColor onChange={(color, mode) => onChange({ ...value, fill: color }, mode)}>
            {(report) => (
              <ColorSelect
                title="Shadow Color"
                disableNoColor
                value={fill}
                requestPickerSettings={requestPickerSettings}
                onItemSelect={report}
              />
            )}
          </DraggedColor>
        </div>
        {blur !== 0 && !colorUtils.isBlackColor(fill) && (
          <small>NOTE: Tikz only supports blur with black color</small>
        )}
      </div>
    </PanelPopup>
  );
}
