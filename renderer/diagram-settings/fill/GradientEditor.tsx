/*
 * Edits a gradient: presets first, then its shape and its colour stops once a gradient exists. It
 * holds no copy of the gradient. Each control builds a new object from the `gradient` prop and
 * sends it to `onChange`, with a mode that tells a running change from a finished one where the
 * control supplies it. Only the active stop and whether a stop is being dragged are local state.
 */
import { type ReactNode, useState } from "react";
import type { ChangeMode, FillGradient } from "../../diagram/types.ts";
import { DraggedColor } from "../../fields/DraggedColor.tsx";
import type { Point } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { FillPresets } from "./FillPresets.tsx";
import { FillSample } from "./FillSample.tsx";
import { GradientStops } from "./GradientStops.tsx";
import { gradientPresets } from "./gradientPresets.ts";

interface GradientEditorProps {
  /** Nothing until one is chosen. */
  readonly gradient: FillGradient | undefined;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onChange: (gradient: FillGradient, mode?: ChangeMode) => void;
}

const types = [
  { key: "linear", element: "Linear", label: "Linear" },
  { key: "radial", element: "Radial", label: "Radial" },
] as const;

/** Colours that blend into each other, along a line or from a centre. */
export function GradientEditor(props: GradientEditorProps): ReactNode {
  const { gradient, onChange } = props;
  // Colours change with the preset, not the direction that the user has given them.
  const choose = (preset: FillGradient) =>
    onChange(gradient ? { ...preset, rotation: gradient.rotation } : preset);
  return (
    <div className="gradient-editor">
      <FillPresets presets={gradientPresets} shown={gradient} onChoose={choose} />
      {gradient && (
        <>
          <GradientShape gradient={gradient} onChange={onChange} />
          <GradientColors {...props} gradient={gradient} />
        </>
      )}
    </div>
  );
}

/**
 * Narrows `gradient` to one that exists, so the parts below need no check of their own.
 */
interface GradientPartProps extends GradientEditorProps {
  readonly gradient: FillGradient;
}

function GradientShape({
  gradient,
  onChange,
}: Pick<GradientPartProps, "gradient" | "onChange">): ReactNode {
  // Defaults for the fields only. A missing value is not written into the gradient until its field
  // is edited.
  const { center = { x: 50, y: 50 }, focal = { x: 0, y: 0 }, rotation = 0, scale = 1 } = gradient;
  const type = gradient.type ?? "linear";
  const setType = (key: "linear" | "radial") => {
    // A linear gradient is stored without a `type`, which is why it is removed here and read back
    // as "linear" above. The remaining values stay, so a focal point survives a switch to linear
    // and back.
    const { type: _previous, ...rest } = gradient;
    onChange(key === "linear" ? rest : { ...rest, type: key });
  };
  // Spreads the change over the whole gradient, so the stops and the other shape values are kept.
  // The scale field works in percent: a stored 1.5 shows as 150, and entering 200 stores 2.
  const set = (change: Partial<FillGradient>, mode: ChangeMode) =>
    onChange({ ...gradient, ...change }, mode);
  return (
    <div className="gradient-shape">
      <ToggleButtonGroup
        variant="segmented"
        ariaLabel="Gradient type"
        preventDefault
        items={types}
        selectedKeys={[type]}
        onSelect={({ key }) => setType(key)}
      />
      {type === "linear" && (
        <Field
          label="Rotate:"
          title="Rotation in degree"
          unit="deg"
          max={359}
          value={rotation}
          onChange={(value, mode) => set({ rotation: value }, mode)}
        />
      )}
      <Field
        label="Scale:"
        title="Scale"
        unit="%"
        min={100}
        max={300}
        step={2}
        value={Math.round(100 * scale)}
        onChange={(value, mode) => set({ scale: value / 100 }, mode)}
      />
      <PointFields
        label="Center"
        min={-25}
        max={125}
        point={center}
        onChange={(value, mode) => set({ center: value }, mode)}
      />
      {type === "radial" && (
        <PointFields
          label="Focal"
          min={-45}
          max={45}
          point={focal}
          onChange={(value, mode) => set({ focal: value }, mode)}
        />
      )}
    </div>
  );
}

interface FieldProps {
  readonly label?: string;
  readonly title: string;
  readonly unit: string;
  readonly min?: number;
  readonly max: number;
  readonly step?: number;
  readonly value: number;
  readonly onChange: (value: number, mode: ChangeMode) => void;
}

/**
 * Turns the two slider events into change modes. Steps on the way carry `changing: true`, and the
 * final value carries `isTyping`. An undefined final value is not reported, so the last number
 * stands.
 */
const Field = ({ label, min = 0, onChange, ...rest }: FieldProps): ReactNode => (
  <NumericSlider
    {...rest}
    icon={label}
    min={min}
    style={{ width: 32 }}
    onValueChanging={(value) => onChange(value, { changing: true })}
    onValueChanged={(value, isTyping) => value !== undefined && onChange(value, { isTyping })}
  />
);

/**
 * The range is the same for both axes and is spread into each field.
 */
interface PointFieldsProps {
  readonly label: "Center" | "Focal";
  readonly min: number;
  readonly max: number;
  readonly point: Point;
  readonly onChange: (point: Point, mode: ChangeMode) => void;
}

/**
 * Two fields for one point, with the label shown only before x. A change replaces the whole point
 * and copies the other axis: from x 50, y 50, setting x to 60 reports both 60 and 50. A default
 * point is thus stored complete at its first edit.
 */
const PointFields = ({ label, onChange, point, ...range }: PointFieldsProps): ReactNode => (
  <div className="gradient-point">
    {(["x", "y"] as const).map((axis) => (
      <Field
        key={axis}
        {...range}
        label={axis === "x" ? `${label}:` : undefined}
        title={`${label} ${axis}`}
        unit="%"
        value={point[axis]}
        onChange={(value, mode) => onChange({ ...point, [axis]: value }, mode)}
      />
    ))}
  </div>
);

/**
 * Joins the gradient strip, the bar of stops and the colour select of the active stop. The strip
 * is drawn from `stops` alone, so the rotation and scale chosen above do not affect it, and it is
 * as wide as the bar below.
 */
function GradientColors({ gradient, onChange, requestPickerSettings }: GradientPartProps) {
  const { stops } = gradient;
  // May point past the last stop for a while; `activeIndex` below is the one to use. With 3
  // remembered and two stops left, it becomes 1.
  const [index, setActiveIndex] = useState(0);
  const [isDragging, setDragging] = useState(false);
  // Another gradient may have fewer.
  const activeIndex = Math.min(index, stops.length - 1);
  const active = stops[activeIndex];
  const setStops = (changed: FillGradient["stops"], mode?: ChangeMode) =>
    onChange({ ...gradient, stops: changed }, mode);
  // Copies the list and replaces one stop by its index. Stops are not sorted by position, so a
  // stop keeps its index even when it is dragged past another.
  const changeStop = (at: number, change: Partial<(typeof stops)[number]>, mode: ChangeMode) =>
    setStops(
      stops.map((stop, other) => (other === at ? { ...stop, ...change } : stop)),
      mode,
    );
  // Without stops `activeIndex` is -1 and nothing is active. The return has to stay below the
  // hooks, which React needs in the same order at each render.
  if (!active) return null;
  return (
    <div>
      <FillSample fill={{ stops }} width={280} height={25} />
      <GradientStops
        stops={stops}
        activeIndex={activeIndex}
        onActivate={setActiveIndex}
        onAdd={(pos) => {
          // The new stop goes to the end of the list, so its index is the present length: with
          // three stops, 3. It starts in the colour of the stop that was active until now.
          setActiveIndex(stops.length);
          setStops([...stops, { pos, color: active.color }]);
        }}
        onMove={(at, pos, changing) => changeStop(at, { pos }, { changing })}
        // Two colours are the fewest that blend; the one on its way out comes back.
        onRemove={(at) => setStops(stops.length > 2 ? stops.toSpliced(at, 1) : stops)}
        onDragging={setDragging}
      />
      <div className="gradient-color">
        {isDragging ? (
          <span>Drag down to remove</span>
        ) : (
          <div style={{ marginLeft: Math.max(0, Math.min(251, 280 * active.pos - 14)) }}>
            <DraggedColor
              onChange={(color, mode) =>
                changeStop(activeIndex, { color: colorUtils.getHtmlColor(color) }, mode)
              }
            >
              {(report) => (
                <ColorSelect
                  title="Color of the stop"
                  disableNoColor
                  value={active.color}
                  requestPickerSettings={requestPickerSettings}
                  onItemSelect={report}
                />
              )}
            </DraggedColor>
          </div>
        )}
      </div>
    </div>
  );
}
