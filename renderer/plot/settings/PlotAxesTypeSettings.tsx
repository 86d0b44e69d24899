/*
 * Lets the user choose the axis style, the arrangement, the arrows and the scale of both axes.
 * Each control shows the value read from axes and reports a complete new record through
 * onAxesChange, with the other settings carried over. Nothing is stored here.
 */
import { memo, type ReactNode } from "react";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { ToggleButtonGroup, type ToggleItem } from "../../ui/controls/ToggleButtonGroup.tsx";
import { getAxesSetting, getAxisSetting } from "../buildPlotInfo.ts";
import type { PlotAxes, PlotAxesSettingValues } from "../types.ts";
import { writeAxisSetting } from "./writeAxisSetting.ts";

interface PlotAxesTypeSettingsProps {
  readonly axes: PlotAxes | undefined;
  /**
   * Memo compares axes only, so a new callback alone causes no redraw. The caller must pass one
   * that stays valid across renders.
   */
  readonly onAxesChange: (axes: PlotAxes) => void;
}

/**
 * Ties the keys of the buttons to the values the setting allows, so a misspelt key fails to
 * compile.
 */
type Choices<Key extends keyof PlotAxesSettingValues> = readonly ToggleItem<
  PlotAxesSettingValues[Key]
>[];

const axisTypes: Choices<"axisType"> = [
  { key: "school", element: "School" },
  { key: "scientific", element: "Scientific" },
  { key: "scientific-clean", element: "Scientific Clean" },
];
const arrangements: Choices<"axisArrangement"> = [
  { key: "axis-plot-label", element: "Label Top" },
  { key: "axis-label-plot", element: "Plot Top" },
  { key: "plot-axis-label", element: "Axis Top" },
];
const arrowModes: Choices<"arrowMode"> = [
  { key: "positive", element: "Positive Only" },
  { key: "both", element: "Both Ends" },
  { key: "none", element: "None" },
];

/** The page for what both axes have in common. */
export const PlotAxesTypeSettings = memo(
  function PlotAxesTypeSettings({ axes, onAxesChange }: PlotAxesTypeSettingsProps): ReactNode {
    // Arrangement and arrows can be changed for the school style only. For the others they are
    // disabled but keep their stored values, which are back in use when the user returns to
    // school.
    const isSchool = getAxesSetting(axes, "axisType") === "school";
    // Key links the setting to its items, so the choices for arrows can't be paired with the axis
    // type. Only the chosen setting is overwritten.
    const renderChoice = <Key extends keyof PlotAxesSettingValues>(
      label: string,
      key: Key,
      items: Choices<Key>,
      disabled = false,
    ) => (
      <div className="plot-setting-group">
        <span>{label}</span>
        <ToggleButtonGroup
          items={items}
          selectedKeys={[getAxesSetting(axes, key)]}
          disabled={disabled}
          ariaLabel={label}
          variant="segmented"
          onSelect={(item) =>
            onAxesChange({ ...axes, settings: { ...axes?.settings, [key]: item.key } })
          }
        />
      </div>
    );
    // The two sliders are independent: changing x leaves the scale of y as it is. If the slider
    // reports no value, the scale becomes 1.
    const renderScale = (key: "xAxis" | "yAxis", icon: string) => (
      <NumericSlider
        title="Scale"
        icon={icon}
        unit="px"
        value={getAxisSetting(axes?.[key], "scale")}
        min={0.1}
        max={500}
        step={0.1}
        decimals={1}
        style={{ width: 50 }}
        onValueChanged={(scale = 1) =>
          onAxesChange({ ...axes, [key]: writeAxisSetting(axes?.[key], "scale", scale) })
        }
      />
    );
    return (
      <div className="plot-settings-page">
        {renderChoice("Axes Type:", "axisType", axisTypes)}
        {renderChoice("Arrangement:", "axisArrangement", arrangements, !isSchool)}
        {renderChoice("Arrows:", "arrowMode", arrowModes, !isSchool)}
        <div className="plot-setting-group">
          <span>Scale:</span>
          <div className="plot-item-controls">
            {renderScale("xAxis", "x")}
            {renderScale("yAxis", "y")}
          </div>
        </div>
      </div>
    );
  },
  (previous, next) => previous.axes === next.axes,
);
