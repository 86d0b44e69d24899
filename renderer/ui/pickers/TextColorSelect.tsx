/*
 * Adapts the general colour picker to text by replacing the picture on its button and two of its
 * settings; choosing a colour is left to the base class.
 */
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { ColorPicker } from "./ColorPicker.tsx";

/** A letter over a line in the chosen colour. */
export class TextColorSelect extends ColorPicker {
  override title = "Text Color";
  /**
   * Keeps the "No Color" choice out of the popup.
   */
  override disableNoColor = true;

  override renderComponent() {
    const { value, showEmpty } = this.props;
    // As a stroke, "none" paints nothing, so a mixed selection shows just the bordered strip,
    // whatever the value. A missing value is drawn as black.
    const color = showEmpty ? "none" : colorUtils.getHtmlColor(value ?? "#000");
    return (
      <item className="setting" style={{ width: 26 }}>
        <svg width="26" height="24" viewBox="0 0 26 24" aria-hidden="true">
          <text
            x="13"
            y="15"
            textAnchor="middle"
            fontSize="15"
            fontFamily="Asana-Math, Asana"
            fill="currentColor"
          >
            A
          </text>
          {/* Its edge keeps a colour like the surface's visible. */}
          <rect x="2" y="18" width="22" height="4" rx="1" fill="var(--ui-border-strong)" />
          <path d="M2 20h22" stroke={color} strokeWidth="3" />
        </svg>
      </item>
    );
  }
}
