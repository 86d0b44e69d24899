/*
 * Lays out the controls for font, size, style and colour of a text as one bar. It holds no state:
 * the props say what is shown, each control calls its own callback, and the bar changes once the
 * caller passes new props. On the way in, missing values are replaced by something to show, and on
 * the way out the default font and the normal size are turned back into undefined. The caller
 * therefore never has to store a key that only means "nothing special".
 */
import type { CSSProperties } from "react";
import type { ColorValue, FontSizeValue, TextFontKey } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import type { ColorPickerSettings } from "../ui/pickers/PresetColorPicker.tsx";
import "./elements.ts";
import { FontNameSelect } from "./FontNameSelect.tsx";
import { FontSizeSelect } from "./FontSizeSelect.tsx";
import { TextBackgroundColorPicker, TextColorPicker } from "./TextColorPickers.tsx";
import { ToolbarButton } from "./ToolbarButton.tsx";

export interface TextStyleSettingsBarProps {
  /**
   * When missing, the select shows its "default" row. That key is for display only and is reported
   * as undefined.
   */
  readonly fontName?: TextFontKey | undefined;
  /**
   * Passed on untouched, so that a missing value and "" keep the different meanings they have in
   * FontSizeSelect.
   */
  readonly fontSize?: FontSizeValue | undefined;
  /**
   * For this and the next three flags a missing value counts as off, because the buttons receive
   * Boolean(value).
   */
  readonly isBold?: boolean | undefined;
  readonly isItalic?: boolean | undefined;
  readonly isUnderline?: boolean | undefined;
  readonly isLineThrough?: boolean | undefined;
  /**
   * A missing colour is shown as "#000", and a missing background as "#FFF". Both are only shown
   * and are not reported until the user picks something.
   */
  readonly fontColor?: ColorValue | undefined;
  readonly fontBgColor?: ColorValue | undefined;

  /**
   * These flags remove a control from the bar together with its hotkey, and leaving one out keeps
   * the control. The clear button works the other way round and appears only when asked for.
   */
  readonly isFontNameHidden?: boolean | undefined;
  readonly isFontSizeHidden?: boolean | undefined;
  readonly isUnderlineHidden?: boolean | undefined;
  readonly isFontBgColorHidden?: boolean | undefined;
  readonly showClearButton?: boolean | undefined;
  readonly clearButtonText?: string | undefined;
  readonly showChangingPresetColorBtn?: boolean | undefined;
  readonly containerStyle?: CSSProperties | undefined;

  /** Pixels. */
  readonly fontBaseSize: number;
  /**
   * Called during each render of the size select, so it should be quick and free of side effects.
   * It is not called while the size is hidden.
   */
  readonly requestFontSizeRatio: () => number;

  /** Nothing is the document's font. */
  readonly onFontNameChange?: (key: string | undefined) => void;
  /** Nothing is the normal size. */
  readonly onFontSizeChange?: (value: FontSizeValue | undefined) => void;
  /**
   * The style callbacks get no new value. The caller has to work out from its own state whether
   * the press turns the style on or off.
   */
  readonly onFontBoldSelected: () => void;
  readonly onFontItalicSelected: () => void;
  /**
   * Optional, since the button can be hidden. If the button is shown without this callback, a
   * press does nothing.
   */
  readonly onFontUnderlineSelectd?: () => void;
  readonly onFontLineThroughSelectd: () => void;
  /**
   * Called only with an actual colour: an empty choice from the picker is dropped before it gets
   * here, and the same holds for the background.
   */
  readonly onFontColorChange: (color: ColorValue) => void;
  readonly onFontBgColorChange?: (color: ColorValue) => void;
  readonly onRequestLocalFont?: (() => void) | undefined;
  readonly onClear?: (() => void) | undefined;
  readonly requestPickerSettings?: (() => ColorPickerSettings) | undefined;
}

/** Everything that a text can look like. It shows what it is given and reports what is chosen. */
export function TextStyleSettingsBar(props: TextStyleSettingsBarProps) {
  // Shared by both colour pickers so that they behave alike. The settings are passed on as a
  // function, so this bar never calls it itself.
  const pickerProps = {
    requestPickerSettings: props.requestPickerSettings,
    showChangingPresetColorBtn: props.showChangingPresetColorBtn,
    preventCloseOnSelect: true,
  };
  // Two choices are translated on their way out: "default" and "\\normalsize" both arrive at the
  // caller as undefined, while any other key or size passes unchanged.
  return (
    <span className="text-style-settings-container" style={props.containerStyle}>
      {!props.isFontNameHidden && (
        <styled-select className="font-select" data-hotkey="F">
          <FontNameSelect
            fontName={props.fontName ?? "default"}
            showDefault
            onFontNameChange={(key) =>
              props.onFontNameChange?.(key === "default" ? undefined : key)
            }
            onRequestLocalFont={props.onRequestLocalFont}
          />
        </styled-select>
      )}
      {!props.isFontSizeHidden && (
        <styled-select className="font-size-select" data-hotkey="S">
          <FontSizeSelect
            value={props.fontSize}
            width={98}
            fontBaseSize={props.fontBaseSize}
            requestFontSizeRatio={props.requestFontSizeRatio}
            onChange={(value) =>
              props.onFontSizeChange?.(value === "\\normalsize" ? undefined : value)
            }
          />
        </styled-select>
      )}
      <list-items-options className="setting-group-options">
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey("bold")}
          selected={Boolean(props.isBold)}
          hotkey="B"
          onPress={props.onFontBoldSelected}
        >
          <Icon name="bold" />
        </ToolbarButton>
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey("italic")}
          selected={Boolean(props.isItalic)}
          hotkey="I"
          onPress={props.onFontItalicSelected}
        >
          <Icon name="italic" />
        </ToolbarButton>
        {!props.isUnderlineHidden && (
          <ToolbarButton
            title={toolbarTooltips.getToolTipByKey("underline")}
            selected={Boolean(props.isUnderline)}
            hotkey="U"
            onPress={() => props.onFontUnderlineSelectd?.()}
          >
            <Icon name="underline" />
          </ToolbarButton>
        )}
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey("strike-through")}
          selected={Boolean(props.isLineThrough)}
          hotkey="T"
          onPress={props.onFontLineThroughSelectd}
        >
          <Icon name="strike-through" />
        </ToolbarButton>
      </list-items-options>
      <separate-hbar />
      <TextColorPicker
        {...pickerProps}
        value={props.fontColor ?? "#000"}
        onItemSelect={(color) => color && props.onFontColorChange(color)}
      />
      {!props.isFontBgColorHidden && (
        <TextBackgroundColorPicker
          {...pickerProps}
          value={props.fontBgColor ?? "#FFF"}
          onItemSelect={(color) => color && props.onFontBgColorChange?.(color)}
        />
      )}
      {props.showClearButton && (
        <>
          <separate-hbar />
          <Button compact onClick={props.onClear}>
            {props.clearButtonText ?? "Clear Style"}
          </Button>
        </>
      )}
    </span>
  );
}
