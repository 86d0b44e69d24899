/*
 * Lets the user choose how a 3D plot is coloured, either by a named scale or by one colour. The
 * component keeps no state: the kind of `colorScale` decides what is shown, and each choice goes
 * out through `onColorScaleChange`, so the parent has to pass the new value back in.
 */
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import "./plot3dSettings.css";
import { colorScaleNames, colorScaleSwatches } from "./colorScaleSwatches.ts";
import type { Plot3dColorScale, Plot3dScaleName } from "./types.ts";

interface ColorScalePickerProps {
  readonly colorScale: Plot3dColorScale;
  readonly requestPickerSettings?: (() => ColorPickerSettings) | undefined;
  readonly onColorScaleChange: (colorScale: Plot3dColorScale) => void;
}

/**
 * Stands among the scale names as a key of the same list, so it must differ from each of them. It
 * never leaves the component: choosing it reports a colour record that begins with [0, 240, 0],
 * whatever single colour was set earlier.
 */
const singleColor = "single-color";
const items = [
  { key: singleColor, value: "Single Color" },
  ...colorScaleNames.map((name) => ({ key: name, value: name })),
];

/** A named scale, or one colour for all values. */
export function ColorScalePicker(props: ColorScalePickerProps) {
  const { colorScale, onColorScaleChange, requestPickerSettings } = props;
  // A string is the name of a scale; otherwise the value is a record whose `value` holds the
  // colour.
  const isNamed = typeof colorScale === "string";
  return (
    <span className="color-scale-picker">
      <SelectBox
        ariaLabel="Color Scale"
        width={100}
        expansionWidth={150}
        itemsStyle={{ maxHeight: 200, overflowY: "auto" }}
        data={items}
        value={isNamed ? colorScale : singleColor}
        onRenderItem={({ key, value }) => (
          <span className="color-scale-item">
            {value}
            {key !== singleColor && <ColorScaleSwatch scale={key as Plot3dScaleName} />}
          </span>
        )}
        onChange={(key) =>
          onColorScaleChange(
            key === singleColor ? { type: "color", value: [0, 240, 0] } : (key as Plot3dScaleName),
          )
        }
      />
      {isNamed ? (
        <ColorScaleSwatch scale={colorScale} />
      ) : (
        <ColorSelect
          disableNoColor
          value={colorScale.value}
          requestPickerSettings={requestPickerSettings}
          onItemSelect={(value) => value && onColorScaleChange({ type: "color", value })}
        />
      )}
    </span>
  );
}

/**
 * Both uses above pass a scale name, since a single colour is shown by `ColorSelect` instead.
 */
const ColorScaleSwatch = ({ scale }: { readonly scale: Plot3dColorScale }) => (
  <i
    className="color-scale-swatch"
    style={{ backgroundImage: colorScaleSwatches.toBackgroundImageGradient(scale) }}
  />
);
