/*
 * Lets a user set a colour by area, by typed code or by preset, and brings all three to one method
 * that turns the input into a number array, keeps it in the state and reports it to the owner. The
 * `color` prop only seeds the state of a new instance, so a later change of that prop does not
 * alter a mounted picker. The text field shows what is being typed while there is such text, and
 * otherwise the code of the current colour.
 */
import { type ChangeEvent, Component } from "react";
import { RgbaColorPicker } from "react-colorful";
import type { ColorValue } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import "./PresetColorPicker.css";

export const defaultPresetColors: readonly string[] = [
  "#D0021B",
  "#F5A623",
  "#F8E71C",
  "#8B572A",
  "#7ED321",
  "#417505",
  "#BD10E0",
  "#9013FE",
  "#4A90E2",
  "#50E3C2",
  "#B8E986",
  "#000000",
  "#4A4A4A",
  "#9B9B9B",
  "#808080",
  "#FFFFFF",
];

/** What the editor around a colour picker knows about its preset colours. */
export interface ColorPickerSettings {
  /** The default ones when left out, none when empty. */
  readonly presetColors?: readonly string[] | undefined;
  allowChangePresetColor(): boolean;
  onChangePresetColor(): void;
}

type ColorArray = Exclude<ColorValue, string>;

interface PresetColorPickerProps {
  color?: ColorValue | undefined;
  onChange: (color: ColorArray) => void;
  requestPickerSettings?: (() => ColorPickerSettings) | undefined;
}

interface PresetColorPickerState {
  /** The owner's colour at first, then what was picked last. */
  curColor: ColorArray;
  /** The code being typed, until it is left. */
  typedCode: string | undefined;
}

/** A colour by area, hue and opacity, by its code, or one of the presets. */
export class PresetColorPicker extends Component<PresetColorPickerProps, PresetColorPickerState> {
  override state: PresetColorPickerState = {
    curColor: toPlainColor(this.props.color ?? "#000"),
    typedCode: undefined,
  };

  private pick(picked: ColorValue) {
    // Codes and presets arrive as strings, the area gives an array with an opacity; the owner gets
    // arrays only.
    const color = toPlainColor(picked);
    this.setState({ curColor: color });
    this.props.onChange(color);
  }

  private handleCode = (event: ChangeEvent<HTMLInputElement>) => {
    const typedCode = event.target.value;
    // The raw text is kept even when it is a valid code. Otherwise the field would replace a short
    // code with the computed one while the user is still typing.
    this.setState({ typedCode });
    // Adds a "#" unless there is one, so "ff0000" and "#ff0000" are the same. An emptied field
    // becomes "#", which fails the test below and picks nothing.
    const code = typedCode.trim().replace(/^#?/, "#");
    // Typing "ff0000" reports twice: "#ff0" after the third digit, then "#ff0000" after the sixth.
    // Four, five or seven digits leave the last colour in place.
    if (/^#([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.test(code)) {
      this.pick(code);
    }
  };

  override render() {
    const { requestPickerSettings } = this.props;
    const { curColor, typedCode } = this.state;
    // An opaque colour is stored without opacity, but the area needs a number for it.
    const [r, g, b, a = 1] = curColor;
    // Presets are compared with this code after the same conversion, so the case of their letters
    // does not decide which one is marked.
    const code = colorUtils.colorArrToHex(curColor);
    const presets = requestPickerSettings?.().presetColors ?? defaultPresetColors;
    return (
      <div className="preset-color-picker">
        <RgbaColorPicker
          color={{ r, g, b, a }}
          onChange={(color) => this.pick([color.r, color.g, color.b, color.a])}
        />
        <label className="color-code">
          <span style={{ background: colorUtils.getHtmlColor(curColor) }} />
          <input
            className="ui-input"
            aria-label="Color code"
            spellCheck={false}
            autoComplete="off"
            value={typedCode ?? code}
            onChange={this.handleCode}
            onBlur={() => this.setState({ typedCode: undefined })}
          />
        </label>
        {presets.length > 0 && (
          <div className="preset-colors">
            {presets.map((preset) => (
              <button
                key={preset}
                type="button"
                className="preset-color"
                title={preset}
                aria-pressed={colorUtils.colorArrToHex(toPlainColor(preset)) === code}
                style={{ background: preset }}
                onClick={() => this.pick(preset)}
              />
            ))}
          </div>
        )}
      </div>
    );
  }
}

/** An opaque colour has no fourth number. */
function toPlainColor(color: ColorValue): ColorArray {
  // Opacity of 1 is dropped, so [1, 2, 3, 1] and [1, 2, 3] both end as [1, 2, 3], while [1, 2, 3,
  // 0.5] keeps its fourth number.
  const [red, green, blue, alpha = 1] = colorUtils.colorToArr(color, colorUtils.blackArr);
  return alpha < 1 ? [red, green, blue, alpha] : [red, green, blue];
}
