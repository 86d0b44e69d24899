/*
 * Extends the colour picker so that it also offers gradients and patterns. The choices of the base
 * class are kept and placed inside `FillChoices` as its plain colour tab. Colours therefore still
 * go through the base picker, while the other two kinds are reported through `onFillChange`.
 */
import type { ReactNode } from "react";
import type { ChangeMode, FillGradient, FillPattern, FillValue } from "../../diagram/types.ts";
import { ColorPicker, type ColorPickerProps } from "../../ui/pickers/ColorPicker.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { FillChoices } from "./FillChoices.tsx";
import { FillSample } from "./FillSample.tsx";

interface FillPickerProps extends ColorPickerProps {
  readonly fill: FillValue | undefined;
  requestPickerSettings: () => ColorPickerSettings;
  readonly onFillChange: (fill: FillGradient | FillPattern, mode?: ChangeMode) => void;
}

/** Plain colours, gradients and patterns. */
export class FillPicker extends ColorPicker<FillPickerProps> {
  override title = "Fill Color";

  override shouldComponentUpdate(
    ...next: Parameters<ColorPicker<FillPickerProps>["shouldComponentUpdate"]>
  ): boolean {
    // `fill` is unknown to the base class, so its change is checked here. The comparison is by
    // reference: a gradient must be replaced by a new object, not altered in place, to be seen.
    return super.shouldComponentUpdate(...next) || next[0].fill !== this.props.fill;
  }

  override renderChoices(): ReactNode {
    const { fill, onFillChange, requestPickerSettings } = this.props;
    return (
      <FillChoices
        fill={fill}
        requestPickerSettings={requestPickerSettings}
        onChange={onFillChange}
      >
        {super.renderChoices()}
      </FillChoices>
    );
  }

  override renderComponent(): ReactNode {
    const { fill } = this.props;
    // Both a missing fill and the word "none" show a diagonal stroke instead of a sample.
    const isEmpty = !fill || fill === "none";
    return (
      <item className="setting fill-trigger" style={{ width: 26 }}>
        {isEmpty ? (
          <svg width="18" height="16" aria-hidden="true">
            <path d="M1 15L17 1" stroke="var(--ui-danger)" strokeWidth="1.5" />
          </svg>
        ) : (
          <FillSample fill={fill} width={18} height={16} />
        )}
      </item>
    );
  }
}
