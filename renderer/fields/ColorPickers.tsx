/*
 * Gives the shared ColorPicker two faces for its button: a ring for strokes and a filled box for
 * fills. Both draw the current value from the props as a small SVG and use the same red line to
 * show that there is no colour.
 */
import type { ReactNode } from "react";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { ColorPicker } from "../ui/pickers/ColorPicker.tsx";

const struckThrough = <path d="M5 19L21 5" stroke="var(--ui-danger)" strokeWidth="1.5" />;

/** A ring in the colour. */
export class StrokeColorPicker extends ColorPicker {
  override title = "Stroke Color";

  override renderComponent(): ReactNode {
    const { value } = this.props;
    // The three rings share this shape and differ only in stroke: 5 wide under 3.5 leaves a border
    // of 0.75 on either side. A missing value is drawn as black here, and only "none" is struck
    // through.
    const edge = { x: 5, y: 5, width: 16, height: 14, rx: 2, fill: "none" };
    return (
      <item className="setting" style={{ width: 26 }}>
        <svg width="26" height="24" aria-hidden="true">
          {/* Its edge keeps a colour like the surface's visible. */}
          <rect {...edge} stroke="var(--ui-border-strong)" strokeWidth="5" />
          <rect {...edge} stroke="var(--ui-surface)" strokeWidth="3.5" />
          {value === "none" ? (
            struckThrough
          ) : (
            <rect {...edge} stroke={colorUtils.getHtmlColor(value ?? "#000")} strokeWidth="3.5" />
          )}
        </svg>
      </item>
    );
  }
}

export class FillColorPicker extends ColorPicker {
  override title = "Fill Color";

  override renderComponent(): ReactNode {
    const { showEmpty, value } = this.props;
    // Unlike for the stroke, a missing value counts as no colour. With showEmpty the box stays
    // blank, without the red line.
    const isEmpty = showEmpty || !value || value === "none";
    return (
      <item className="setting" style={{ width: 26 }}>
        <svg width="26" height="24" aria-hidden="true">
          <rect
            x="4.5"
            y="4.5"
            width="17"
            height="15"
            rx="2"
            fill={isEmpty ? "none" : colorUtils.getHtmlColor(value)}
            stroke="var(--ui-border-strong)"
          />
          {isEmpty && !showEmpty && struckThrough}
        </svg>
      </item>
    );
  }
}
