/*
 * Draws the colour picker's trigger as a small filled circle or rectangle, while the popup and the
 * reporting of choices are inherited.
 */
import type { CSSProperties } from "react";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { ColorPicker, type ColorPickerProps } from "./ColorPicker.tsx";

interface ColorSelectProps extends ColorPickerProps {
  shape?: "rect" | "circle";
  itemStyle?: CSSProperties;
}

/** A swatch of the chosen colour. */
export class ColorSelect extends ColorPicker<ColorSelectProps> {
  override title = "Color Select";

  override renderComponent() {
    const { shape, itemStyle, showEmpty, value } = this.props;
    // `showEmpty` wins over any value. Without it, a null or undefined value is drawn white.
    const swatch = {
      fill: showEmpty ? "none" : colorUtils.getHtmlColor(value ?? "#FFF"),
      stroke: "var(--ui-border-strong)",
    };
    // `itemStyle` is spread last, so it can replace the width of 29.
    return (
      <item className="setting" style={{ width: 29, ...itemStyle }}>
        <svg width="29" height="24" viewBox="0 2 29 24" aria-hidden="true">
          {shape === "circle" ? (
            <circle cx="14.5" cy="14" r="7" {...swatch} />
          ) : (
            <rect x="2.5" y="5.5" width="24" height="17" rx="2" {...swatch} />
          )}
        </svg>
      </item>
    );
  }
}
