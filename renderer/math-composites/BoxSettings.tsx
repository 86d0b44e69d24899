/*
 * Shows the style of a box in a panel and reports each choice as a complete new style. The panel
 * holds no state of its own: values come in through the props, and a change goes out through
 * onSettingsChange. Defaults fill the controls where nothing is set, but they aren't written into
 * the style until the user picks a value.
 */
import type { ReactElement } from "react";
import { SettingsPanel } from "../editor-view/SettingsPanel.tsx";
import type { DocZoomContainer, FixedContextHandler } from "../editor-view/types.ts";
import type { ColorValue } from "../model/records/types.ts";
import { NumericSlider } from "../ui/controls/NumericSlider.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../ui/pickers/ColorSelect.tsx";
import { StrokeThicknessPicker } from "../ui/pickers/StrokeThicknessPicker.tsx";
import "./elements.ts";

/** What the user has set; everything else is drawn as usual. */
export interface BoxStyle {
  /**
   * A missing field means that the user chose nothing. Undefined is allowed as a value too, so
   * that a merge can take a choice back, as the line color does.
   */
  readonly lineType?: "solid" | "dotted" | "dashed" | undefined;
  readonly lineColor?: ColorValue | undefined;
  /** In pixels, like the corner's radius. */
  readonly thickness?: number | undefined;
  readonly corner?: number | undefined;
  /** In em. */
  readonly padding?: number | undefined;
  readonly bgColor?: ColorValue | undefined;
}

interface BoxSettingsProps {
  readonly settings: BoxStyle;
  /**
   * The defaults are only for display, so the caller has to apply the same ones when it draws the
   * box.
   */
  readonly defaultBorderColor: string;
  readonly defaultPadding: number;
  readonly dzContainer: DocZoomContainer;
  readonly fixedContextHandler: FixedContextHandler;
  /** With the focus acquired, the user goes on in the panel. */
  readonly onSettingsChange: (settings: BoxStyle, focusAcquired: boolean) => void;
}

const lineTypes = [
  { key: "solid", value: "Solid" },
  { key: "dotted", value: "Dotted" },
  { key: "dashed", value: "Dashed" },
] as const;

/**
 * Padding runs from 0 to 50em in steps of 0.1, the corner from 0 to 10000px in whole pixels.
 */
export function BoxSettings(props: BoxSettingsProps): ReactElement {
  const { defaultBorderColor, defaultPadding, dzContainer, settings } = props;
  // Merges a partial change over the current style: `{ corner: 3 }` on `{ padding: 1 }` reports
  // both. The numeric fields pass true for the focus, since the user is still typing in the panel;
  // the selects for line type and thickness leave it false.
  const change = (changed: BoxStyle, focusAcquired = false) =>
    props.onSettingsChange({ ...settings, ...changed }, focusAcquired);
  const { requestColorPickerSettings } = props.fixedContextHandler.getMtFuncs();
  return (
    <SettingsPanel zoom={dzContainer} className="box-settings">
      <div>
        <span>Line: </span>
        <SelectBox
          data={lineTypes}
          value={settings.lineType ?? "solid"}
          width={80}
          ariaLabel="Line type"
          onChange={(lineType) => change({ lineType })}
        />
        <ColorSelect
          title="Line color"
          value={settings.lineColor ?? defaultBorderColor}
          requestPickerSettings={requestColorPickerSettings}
          onItemSelect={(color, keepsFocus) =>
            change({ lineColor: color ?? undefined }, keepsFocus)
          }
        />
        <StrokeThicknessPicker
          value={settings.thickness}
          onItemSelect={(thickness) => change({ thickness })}
        />
        <span>Background: </span>
        <ColorSelect
          title="Background"
          value={settings.bgColor ?? "#FFF"}
          requestPickerSettings={requestColorPickerSettings}
          onItemSelect={(color, keepsFocus) => {
            // A merge could only set the background to undefined, so the key is taken out first.
            // Null, an empty color and "none" all count as no background: `{ bgColor: "red",
            // corner: 2 }` becomes `{ corner: 2 }`. The control then shows white, though none is
            // stored.
            const { bgColor: _bgColor, ...others } = settings;
            const isNone = !color || color === "none";
            props.onSettingsChange(
              isNone ? others : { ...others, bgColor: color },
              Boolean(keepsFocus),
            );
          }}
        />
      </div>
      <div>
        <span>Padding: </span>
        <NumericSlider
          title="Padding"
          unit="em"
          value={settings.padding ?? defaultPadding}
          min={0}
          max={50}
          step={0.1}
          decimals={2}
          style={{ width: 34 }}
          disableSlider
          onValueChanged={(padding) => change({ padding }, true)}
        />
        <span>Corner: </span>
        <NumericSlider
          title="Corner"
          unit="px"
          value={settings.corner ?? 0}
          min={0}
          max={10000}
          step={1}
          decimals={0}
          style={{ width: 34 }}
          disableSlider
          onValueChanged={(corner) => change({ corner }, true)}
        />
      </div>
    </SettingsPanel>
  );
}
