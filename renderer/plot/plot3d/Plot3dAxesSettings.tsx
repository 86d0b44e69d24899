/*
 * Draws the settings of the three axes of a 3D plot and a switch that shows or hides them all.
 * Nothing is held here: an input builds a new axis record, the component around it puts that into
 * a new axes record, and the owner gets the result through `onAxesChange`. The fallbacks for
 * `visible`, `labels` and `nticks` match those in `buildSceneLayout`, so they have to change
 * together.
 */
import type { ReactNode } from "react";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { StyleLine } from "./StyleLine.tsx";
import type { Plot3dAxes, Plot3dAxis } from "./types.ts";

interface Plot3dAxesSettingsProps {
  readonly axes: Plot3dAxes;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onAxesChange: (axes: Plot3dAxes) => void;
}

export function Plot3dAxesSettings(props: Plot3dAxesSettingsProps): ReactNode {
  const { axes, onAxesChange, requestPickerSettings } = props;
  const { visible = true } = axes;
  return (
    <div className="plot3d-axes">
      <CheckBox
        name="Visible All"
        checked={visible}
        onValueChanged={(isVisible) => onAxesChange({ ...axes, visible: isVisible })}
      />
      {(["x", "y", "z"] as const).map((name) => (
        <AxisSettings
          key={name}
          name={name.toUpperCase()}
          axis={axes[name]}
          isVisible={visible}
          requestPickerSettings={requestPickerSettings}
          onAxisChange={(axis) => onAxesChange({ ...axes, [name]: axis })}
        />
      ))}
    </div>
  );
}

interface AxisSettingsProps {
  readonly name: string;
  readonly axis: Plot3dAxis;
  readonly isVisible: boolean;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onAxisChange: (axis: Plot3dAxis) => void;
}

function AxisSettings(props: AxisSettingsProps): ReactNode {
  const { axis, isVisible, name, onAxisChange, requestPickerSettings } = props;
  const { backgroundcolor, labels = true, nticks = 0, range } = axis;
  const change = (part: Partial<Plot3dAxis>) => onAxisChange({ ...axis, ...part });
  const isAutomatic = range === "auto";
  // A plain function rather than a component, since a component type made anew in each render
  // would be remounted and lose the focus. An automatic range has no ends to read, so the field
  // shows a disabled 0 and ignores changes. An undefined value counts as 0: with a range from -10
  // to 10, it turns To into 0.
  const renderEnd = (end: "from" | "to", label: string) => (
    <NumericInput
      ariaLabel={label}
      style={{ width: 60 }}
      disableSlider
      disabled={isAutomatic}
      min={Number.MIN_SAFE_INTEGER}
      max={Number.MAX_SAFE_INTEGER}
      decimals={12}
      value={isAutomatic ? 0 : range[end]}
      onValueChanged={(value = 0) => !isAutomatic && change({ range: { ...range, [end]: value } })}
    />
  );
  // The range can be edited while the axes are hidden, because `buildSceneAxis` applies it then
  // too. The picker shows white for an unset or null background, although none is drawn in that
  // case. Switching Auto off starts with -10 to 10, not with the ends that were set before.
  return (
    <section>
      <h3>{name} Axis</h3>
      {isVisible && (
        <>
          <StyleLine label="Background:">
            <ColorSelect
              title="Background"
              noColorValue={null}
              value={backgroundcolor ?? [255, 255, 255]}
              requestPickerSettings={requestPickerSettings}
              onItemSelect={(color) => change({ backgroundcolor: color })}
            />
          </StyleLine>
          <StyleLine label="Labels:">
            <CheckBox
              ariaLabel="Labels"
              checked={labels}
              onValueChanged={(isShown) => change({ labels: isShown })}
            />
          </StyleLine>
          <StyleLine label="Max Ticks:">
            <NumericInput
              ariaLabel="Max Ticks"
              style={{ width: 40 }}
              min={0}
              max={100}
              decimals={0}
              value={nticks}
              onValueChanged={(value) => change({ nticks: value })}
            />
          </StyleLine>
        </>
      )}
      <StyleLine label="Range From: ">
        {renderEnd("from", "Range From")}
        <span>To:</span>
        {renderEnd("to", "Range To")}
        <CheckBox
          name="Auto"
          checked={isAutomatic}
          onValueChanged={(next) => change({ range: next ? "auto" : { from: -10, to: 10 } })}
        />
      </StyleLine>
    </section>
  );
}
