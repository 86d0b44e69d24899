/*
 * Provides the controls that the settings bar shows for particular types of shape: sliders for
 * numbers and buttons for actions. A slider panel reads a parameter from the shape's data, shows
 * it in the units of the field and reports it back in stored units. Buttons report either one
 * changed setting or a function that turns a shape into its replacement. Nothing is changed here
 * directly; every change goes out through the callbacks in the panel's props.
 */
import type { ComponentType, ReactNode } from "react";
import type { ShapeSettingsProps } from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { ShapeRect } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { NumericSlider } from "../ui/controls/NumericSlider.tsx";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { sharedIcons } from "../ui/icons/sharedIcons.tsx";
import "./shapePanels.css";

type Panel = ComponentType<ShapeSettingsProps>;

/** The controls of one type in the settings bar, closed by a separator. */
export const PanelRow = ({ children }: { readonly children: ReactNode }): ReactNode => (
  <div className="shape-settings">
    {children}
    {sharedIcons.separator()}
  </div>
);

/**
 * `title` is the tooltip and also the accessible name, so a button whose content is only a picture
 * can still be found by name.
 */
interface PanelButtonProps {
  readonly title: string;
  readonly selected?: boolean | undefined;
  readonly disabled?: boolean | undefined;
  readonly children: ReactNode;
  onPress(): void;
}

/** Leaves the focus, and with it the selection, in the diagram. */
export const PanelButton = ({
  children,
  disabled,
  onPress,
  selected,
  title,
}: PanelButtonProps): ReactNode => (
  <Button
    variant="toolbar"
    compact
    title={title}
    aria-label={title}
    aria-pressed={selected}
    disabled={disabled}
    {...pressOrKey(disabled, onPress)}
  >
    {children}
  </Button>
);

// Numbers

export interface ParameterSlider {
  /**
   * The key in the shape's data; it is also the React key of the field, so it must be unique
   * within a panel.
   */
  readonly parameter: string;
  readonly title: string;
  readonly icon: string;
  /** The value of a shape that stores none. */
  readonly standard: number;
  /**
   * Both limits are in the units of the field, after scaling, and not in those of the stored
   * value.
   */
  readonly min: number;
  readonly max: number;
  readonly unit?: string;
  /** What the field shows for a stored 1. */
  readonly scale?: number;
  readonly disabled?: boolean;
}

/** Shows a parameter of the shape's data; it changes while the field is dragged. */
export function ParameterField({
  panel,
  slider,
}: {
  readonly panel: ShapeSettingsProps;
  readonly slider: ParameterSlider;
}): ReactNode {
  // Without a scale the stored number is shown as it is.
  const { disabled, icon, max, min, parameter, scale = 1, standard, title, unit } = slider;
  const { entity, onEntityPropertyChanged, onEntityPropertyChanging } = panel;
  // Missing and null values both fall back to the standard, whereas a stored 0 is kept.
  const stored = (entity.data as unknown as Record<string, number | null | undefined>)[parameter];
  // The small addition before rounding down makes up for floating point: 0.29 * 100 is
  // 28.999999999999996 and would show as 28 instead of 29. Both callbacks divide by the scale
  // again. A final value of undefined reports nothing, so the shape keeps what it has.
  return (
    <NumericSlider
      title={title}
      icon={<PanelIcon d={icon} />}
      unit={unit}
      min={min}
      max={max}
      step={1}
      disabled={disabled}
      style={{ width: 32 }}
      value={Math.floor((stored ?? standard) * scale + 1e-6)}
      onValueChanging={(value) =>
        onEntityPropertyChanging(entity, "data", parameter, value / scale)
      }
      onValueChanged={(value, typed) =>
        value !== undefined &&
        onEntityPropertyChanged(entity, "data", parameter, value / scale, typed)
      }
    />
  );
}

/**
 * Returns a component, so it has to be called outside of rendering. A panel made anew in each
 * rendering would be another type to React, which would then discard the field, even in the middle
 * of a drag.
 */
const sliderPanel =
  (...sliders: readonly ParameterSlider[]): Panel =>
  (props) => (
    <PanelRow>
      {sliders.map((slider) => (
        <ParameterField key={slider.parameter} panel={props} slider={slider} />
      ))}
    </PanelRow>
  );

const hexagon = "M16 8 L12.5 14 H5.5 L2 8 L5.5 2 H12.5 Z";
const star = "M9 1.5 L11 6 L16 6.5 L12.2 9.8 L13.4 14.5 L9 12 L4.6 14.5 L5.8 9.8 L2 6.5 L7 6 Z";
/**
 * Serves both angle sliders and the picture in `ArcSettings`, which lays the two green centre
 * lines over its open side.
 */
const arc = "M13 3 A6.5 6.5 0 1 0 13 13";
const chevrons = "M3 3 L7 7 L3 11 M10 3 L14 7 L10 11 M7 14 H14";
const dart = "M3 2 L15 8 L3 14 L8 8 Z";
const curve = "M2 13 C6 -6 12 22 16 3";
const wave = "M1 8 C3 1 5 1 7 8 S11 15 13 8 S16 3 17 3";
const spiral = "M9 8 C9 6 12 6 12 9 C12 12 6 12 6 8 C6 3 15 3 15 9";
const columns = "M2 2 H16 V14 H2 Z M6.7 2 V14 M11.3 2 V14";
const rows = "M2 2 H16 V14 H2 Z M2 6 H16 M2 10 H16";

/**
 * The standard is only displayed and isn't written to the shape. It has to agree with what the
 * shape is drawn with when it stores nothing, or the field shows a wrong number.
 */
export const SidesSettings = sliderPanel({
  parameter: "sides",
  title: "Sides",
  icon: hexagon,
  standard: 6,
  min: 3,
  max: 50,
});
export const SpikesSettings = sliderPanel({
  parameter: "spikes",
  title: "Spikes",
  icon: star,
  standard: 5,
  min: 3,
  max: 50,
});
/**
 * A stored 1.5 is shown as 100 %. The standard of 1 gives 66.67 and shows as 66; entering 30
 * stores 0.45.
 */
export const ExtremaSettings = sliderPanel({
  parameter: "curveDegree",
  title: "extrema",
  icon: curve,
  standard: 1,
  min: 0,
  max: 100,
  unit: "%",
  scale: 100 / 1.5,
});
export const WaveSettings = sliderPanel({
  parameter: "periods",
  title: "Waves",
  icon: wave,
  standard: 2,
  min: 1,
  max: 50,
});
export const TurnsSettings = sliderPanel({
  parameter: "turns",
  title: "Turns",
  icon: spiral,
  standard: 3,
  min: 1,
  max: 20,
});
export const GridSettings = sliderPanel(
  { parameter: "columns", title: "Columns", icon: columns, standard: 4, min: 1, max: 100 },
  { parameter: "rows", title: "Rows", icon: rows, standard: 4, min: 1, max: 100 },
);
export const HeadDistanceSettings = sliderPanel({
  parameter: "distance",
  title: "Distance",
  icon: chevrons,
  standard: 4,
  min: 0,
  max: 100,
  unit: "px",
});
/**
 * Despite its name the parameter is stored as a fraction: the standard 0.5 shows as 50 %, and 25
 * in the field stores 0.25.
 */
export const NotchSettings = sliderPanel({
  parameter: "percentage",
  title: "Notch",
  icon: dart,
  standard: 0.5,
  min: 0,
  max: 100,
  unit: "%",
  scale: 100,
});

/** The two directions between which an ellipse is cut. */
export const angleRangeSettings = (start: number, end: number): Panel => {
  // 360° would be the same direction as 0°, so the range ends at 359. The two fields differ only
  // in their parameter, title and standard.
  const angle = { min: 0, max: 359, unit: "°", icon: arc };
  return sliderPanel(
    { ...angle, parameter: "angle1", title: "Start angle", standard: start },
    { ...angle, parameter: "angle2", title: "End angle", standard: end },
  );
};

// Actions

/** A circle becomes an arc or a pie in the same place. */
export const CircleSettings: Panel = ({ onNewTypeEntityChanged }) => {
  // Passes a function, so that each selected shape is converted from its own data and gets an id
  // of its own. Data and style are carried over, but settings are not.
  const convert = (type: string) =>
    onNewTypeEntityChanged(({ data, style = {} }) => ({
      id: idGenerator.nextDiagramCompositeShapeId(),
      type,
      data,
      style,
    }));
  return (
    <PanelRow>
      <PanelButton title="To Arc" onPress={() => convert("doc-arc")}>
        To Arc
      </PanelButton>
      <PanelButton title="To Pie" onPress={() => convert("doc-pie")}>
        To Pie
      </PanelButton>
    </PanelRow>
  );
};

/** Each shape changes by itself: they may stand in different ways. */
const turnPanel =
  (title: string, turn: (data: ShapeRect & { readonly right?: boolean }) => ShapeRect): Panel =>
  ({ onNewTypeEntityChanged }) => (
    <PanelRow>
      <PanelButton
        title={title}
        onPress={() => onNewTypeEntityChanged((shape) => ({ ...shape, data: turn(shape.data) }))}
      >
        {title}
      </PanelButton>
    </PanelRow>
  );

/**
 * The sum wraps round at 360, so a rotation of 300 becomes 30.
 */
export const QuarterTurnSettings = turnPanel("Rotate 90", (data) => ({
  ...data,
  rotation: geometry.addRotation360(data.rotation, 90),
}));
/**
 * A shape that doesn't store `right` counts as not flipped, so the first press stores true and the
 * next one false.
 */
export const FlipSettings = turnPanel("Flip", (data) => ({ ...data, right: !data.right }));

/**
 * Switches a single setting. Unlike the turning buttons it reports a finished value, taken from
 * the shape that the panel shows, and not a function for each shape.
 */
export const ArcSettings: Panel = ({ entity, onEntityPropertyChanged }) => {
  // Without settings the lines count as off, so the first press reports true.
  const isOn = Boolean(entity.settings?.centerConnectLine);
  return (
    <PanelRow>
      <PanelButton
        title="Center lines"
        selected={isOn}
        onPress={() => onEntityPropertyChanged(entity, "settings", "centerConnectLine", !isOn)}
      >
        <svg
          width={18}
          height={16}
          viewBox="0 0 18 16"
          fill="none"
          stroke="currentColor"
          aria-hidden="true"
        >
          <path d={arc} />
          <path d="M13 3 L9 8 L13 13" stroke="green" />
        </svg>
      </PanelButton>
    </PanelRow>
  );
};
