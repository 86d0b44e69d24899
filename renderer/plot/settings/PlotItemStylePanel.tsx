/*
 * Offers pickers for the stroke's thickness, colour and type, and for the fill where it is
 * enabled, with further inputs of the caller below them. The panel holds no state: a choice is
 * merged into the given styles and the full result goes to `onStylesChange`.
 */
import type { ReactNode } from "react";
import { entityStyles } from "../../diagram/entities/entityStyles.tsx";
import type { ShaftType } from "../../diagram/types.ts";
import { FillColorPicker, StrokeColorPicker } from "../../fields/ColorPickers.tsx";
import { SimpleShaftTypePicker } from "../../fields/ShaftTypePickers.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { StrokeThicknessPicker } from "../../ui/pickers/StrokeThicknessPicker.tsx";
import type { PlotExpressionStyle } from "../types.ts";

interface PlotItemStylePanelProps {
  /**
   * Undefined for an item that has no style yet; the first choice then creates an object with just
   * that one field.
   */
  readonly styles: PlotExpressionStyle | undefined;
  readonly expanded: boolean;
  readonly fillColorEnabled?: boolean | undefined;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly renderMoreStyleInput?: (() => ReactNode) | undefined;
  readonly onStylesChange: (styles: PlotExpressionStyle) => void;
}

/** How an item's line and area look. */
export function PlotItemStylePanel(props: PlotItemStylePanelProps) {
  const { styles, expanded, fillColorEnabled, requestPickerSettings, onStylesChange } = props;
  if (!expanded) return <div />;
  // Keeps the other fields: with `{ thickness: 2 }`, choosing the colour "#f00" gives both. A
  // cleared colour arrives as null and is passed as undefined, which still overwrites the old
  // value because the key is present in `part`.
  const change = (part: PlotExpressionStyle) => onStylesChange({ ...styles, ...part });
  return (
    <div className="plot-item-style">
      <div className="plot-item-controls">
        <StrokeThicknessPicker
          value={entityStyles.getStyle(styles, "thickness")}
          onItemSelect={(thickness) => change({ thickness })}
        />
        <StrokeColorPicker
          disableNoColor
          value={entityStyles.getStyle(styles, "strokeColor") as PlotExpressionStyle["strokeColor"]}
          requestPickerSettings={requestPickerSettings}
          onItemSelect={(strokeColor) => change({ strokeColor: strokeColor ?? undefined })}
        />
        <SimpleShaftTypePicker
          part={entityStyles.getStyle(styles, "strokeType")}
          onItemSelect={(strokeType) => change({ strokeType: strokeType as ShaftType })}
        />
        {fillColorEnabled && (
          <FillColorPicker
            value={styles?.fillColor}
            requestPickerSettings={requestPickerSettings}
            onItemSelect={(fillColor) => change({ fillColor: fillColor ?? undefined })}
          />
        )}
      </div>
      {props.renderMoreStyleInput?.()}
    </div>
  );
}
