/*
 * Draws the settings of one plot axis as four rows of controls and reports an edit as a whole new
 * axis. The controls read their values through `get` and store them through `write`, which builds
 * the changed axis and hands it to `onAxisChange`. The panel keeps no state of its own, so a new
 * value shows only once the parent passes the changed axis back. The memo compares `axis` alone: a
 * new `gridLines` or callback is taken up only together with a new axis, and an axis changed in
 * place would not be redrawn.
 */
import { memo, type ReactNode } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import { StrokeThicknessPicker } from "../../ui/pickers/StrokeThicknessPicker.tsx";
import { getAxisSetting } from "../buildPlotInfo.ts";
import type { PlotAxisSettings, PlotAxisSettingValues, PlotUnitType } from "../types.ts";
import { writeAxisSetting } from "./writeAxisSetting.ts";

interface PlotAxisSettingsPanelProps {
  readonly axis: PlotAxisSettings | undefined;
  /** The way in which the lines of the axis's grid run. */
  readonly gridLines: "horizontal" | "vertical";
  readonly fixedContextHandler: FixedContextHandler;
  readonly onAxisChange: (axis: PlotAxisSettings) => void;
}

/**
 * `as const` keeps the keys as literal types, so that they fit `PlotUnitType` instead of widening
 * to `string`.
 */
const units = [
  { key: "radix10", value: "1, 2, 3" },
  { key: "pi", value: "π, 2π" },
] as const;
/**
 * The keys stay numbers because the chosen key is written to `majorTextFontSize` as it is; only
 * the shown text is a string.
 */
const fontSizes = [8, 9, 10, 11, 12, 13, 14, 16, 18, 20, 24].map((key) => ({
  key,
  value: String(key),
}));

const gridPaths = {
  horizontal: "M2 4.5H18M2 8.5H18M2 12.5H18M2 16.5H18",
  vertical: "M4.5 2V18M8.5 2V18M12.5 2V18M16.5 2V18",
};
/**
 * Keyed by the direction of the grid lines, not of the axis, which stands across them:
 * `horizontal` holds an upright arrow and `vertical` a level one.
 */
const axisPaths = {
  horizontal: "M10 18V3M7.5 5.5L10 2.5L12.5 5.5M8 9H12M8 14H12",
  vertical: "M2 10H17M14.5 7.5L17.5 10L14.5 12.5M6 8V12M11 8V12",
};

/**
 * The settings that are plain booleans, the only ones a switch can negate. The mapped type turns
 * the other keys into `never`, which drops out of the union: `plotGridShow` stays, while
 * `majorSteps` goes because it may be "auto" or a number.
 */
type SwitchKey = {
  [Key in keyof PlotAxisSettingValues]: PlotAxisSettingValues[Key] extends boolean ? Key : never;
}[keyof PlotAxisSettingValues];

/** The page of one axis: its line, ticks and numbers. */
export const PlotAxisSettingsPanel = memo(
  function PlotAxisSettingsPanel(props: PlotAxisSettingsPanelProps): ReactNode {
    const { axis, fixedContextHandler, gridLines, onAxisChange } = props;
    const { requestColorPickerSettings } = fixedContextHandler.getMtFuncs();
    const get = <Key extends keyof PlotAxisSettingValues>(key: Key) => getAxisSetting(axis, key);
    // Ties the value's type to the key, so a number can't be written to a switch. The axis may
    // still be undefined here; `writeAxisSetting` takes that and gives back an axis to store.
    const write = <Key extends keyof PlotAxisSettingValues>(
      key: Key,
      value: PlotAxisSettingValues[Key],
    ) => onAxisChange(writeAxisSetting(axis, key, value));
    const thickness = get("axisThickness");

    // Toggles on the press of the main button, not on its release. The click that follows a press
    // has a `detail` of 1 or more and is passed over, as otherwise the switch would flip twice;
    // Enter or Space gives a click with `detail` 0 and toggles there.
    const renderSwitch = (key: SwitchKey, title: string, icon: ReactNode) => (
      <button
        type="button"
        className={classNames("plot-switch", get(key) && "selected")}
        title={title}
        aria-label={title}
        aria-pressed={get(key)}
        onMouseDown={(event) => event.button === 0 && write(key, !get(key))}
        // A click without a pointer comes from the keyboard.
        onClick={(event) => event.detail === 0 && write(key, !get(key))}
      >
        {icon}
      </button>
    );
    // A tick thickness that isn't set shows the axis's own: with an `axisThickness` of 2 and no
    // `majorTickThickness`, the picker shows 2. Nothing is stored until the user picks, so the
    // ticks' picker follows the axis until then.
    const renderThickness = (
      key: "axisThickness" | "majorTickThickness" | "minorTickThickness",
      title?: string,
    ) => (
      <StrokeThicknessPicker
        supportHalfPixel
        title={title}
        value={get(key) ?? thickness}
        onItemSelect={(value) => write(key, value)}
      />
    );
    // An empty choice is dropped rather than written, so the stored colour stays as it was.
    const renderColor = (key: "axisColor" | "majorTextColor", title: string) => (
      <ColorSelect
        disableNoColor
        title={title}
        value={get(key)}
        requestPickerSettings={requestColorPickerSettings}
        onItemSelect={(color) => color && write(key, color)}
      />
    );

    const majorSteps = get("majorSteps");
    // "auto" takes the place of the number in the same setting, so the earlier count is not kept:
    // clearing the check box writes 5. While it is on, the count field is disabled and shows 1
    // merely as a filler.
    const isAuto = majorSteps === "auto";
    // Steps serve both the ticks and the grid, so the count can be edited as soon as one of the
    // two is shown.
    const hasMajor = get("plotAxisShow") || get("plotGridShow");
    const hasMinor = get("minorTickShow") || get("minorGridShow");
    const axisIcon = <Picture d={axisPaths[gridLines]} />;
    const gridIcon = <Picture d={gridPaths[gridLines]} />;
    return (
      <div className="plot-settings-page">
        <Line label="Axis:">
          <SelectBox<PlotUnitType>
            data={units}
            value={get("unitType")}
            width={84}
            title="Unit"
            onChange={(unit) => write("unitType", unit)}
          />
          {renderColor("axisColor", "Axis Color")}
          {renderThickness("axisThickness")}
        </Line>
        <Line label="Major Ticks:">
          {renderSwitch("plotAxisShow", "Enable Axis", axisIcon)}
          {renderSwitch("plotGridShow", "Grid", gridIcon)}
          {renderThickness("majorTickThickness", "Major tick and grid thickness")}
          <span>Count:</span>
          <InfoIconTooltip msg="Number of Tick is just approximate" />
          <Count
            title="Number of steps"
            value={isAuto ? 1 : majorSteps}
            max={40}
            disabled={isAuto || !hasMajor}
            onChange={(value) => write("majorSteps", value)}
          />
          <CheckBox
            name="Auto"
            checked={isAuto}
            onValueChanged={(checked) => write("majorSteps", checked ? "auto" : 5)}
          />
        </Line>
        <Line label="Numering:">
          {renderSwitch("plotAxisNumering", "Show Number", <span>123</span>)}
          {renderColor("majorTextColor", "Text Color")}
          <SelectBox<number>
            data={fontSizes}
            value={get("majorTextFontSize")}
            width={50}
            title="Font Size"
            onChange={(size) => write("majorTextFontSize", size)}
          />
        </Line>
        <Line label="Minor Ticks:">
          {renderSwitch("minorTickShow", "Enable Axis", axisIcon)}
          {renderSwitch("minorGridShow", "Grid", gridIcon)}
          {renderThickness("minorTickThickness", "Minor tick and grid thickness")}
          <span>Count:</span>
          <Count
            title="Number of minor steps between steps"
            value={get("minorStep")}
            max={20}
            disabled={!hasMinor}
            onChange={(value) => write("minorStep", value)}
          />
        </Line>
      </div>
    );
  },
  (previous, next) => previous.axis === next.axis,
);

const Line = ({ children, label }: { readonly label: string; readonly children: ReactNode }) => (
  <div className="plot-axis-line">
    <span className="plot-axis-label">{label}</span>
    {children}
  </div>
);

const Picture = ({ d }: { readonly d: string }) => (
  <svg width="20" height="20" fill="none" stroke="currentColor" aria-hidden="true">
    <path d={d} />
  </svg>
);

interface CountProps {
  readonly title: string;
  readonly value: number;
  readonly max: number;
  readonly disabled: boolean;
  readonly onChange: (value: number) => void;
}

/**
 * A field for a whole number from 1 to `max`. A field left without a number reports undefined,
 * which becomes 1, the lower bound, so `onChange` gets a number in that case too.
 */
const Count = ({ disabled, max, onChange, title, value }: CountProps) => (
  <span title={title}>
    <NumericInput
      value={value}
      min={1}
      max={max}
      step={1}
      decimals={0}
      velocity={0.1}
      disabled={disabled}
      ariaLabel={title}
      style={{ width: 40 }}
      onValueChanged={(next = 1) => onChange(next)}
    />
  </span>
);
