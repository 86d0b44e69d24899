/*
 * Gives the colour picker a trigger that shows the current colour as a bar under an icon. The
 * abstract class draws the trigger, and the two pickers set only their icon, title and options,
 * leaving the choosing to the base class.
 */
import type { ReactNode } from "react";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { ColorPicker, type ColorPickerProps } from "../ui/pickers/ColorPicker.tsx";
import "./TextColorPickers.css";

/** A colour of text: its icon stands over a bar of the colour. */
abstract class BarColorPicker extends ColorPicker<ColorPickerProps> {
  protected abstract readonly icon: "text-color" | "text-background";

  override renderComponent(): ReactNode {
    // Without a value the bar gets no background at all, rather than a default colour.
    const { value } = this.props;
    return (
      <item className="setting toolbar_svg-icon-wrapper text-color-trigger">
        <Icon name={this.icon} />
        <span
          className="text-color-bar"
          style={{ background: value ? colorUtils.getHtmlColor(value) : undefined }}
        />
      </item>
    );
  }
}

export class TextColorPicker extends BarColorPicker {
  protected override readonly icon = "text-color";
  override title = "Text Color";
  override disableNoColor = true;
}

export class TextBackgroundColorPicker extends BarColorPicker {
  protected override readonly icon = "text-background";
  override title = "Text Background Color";
}
