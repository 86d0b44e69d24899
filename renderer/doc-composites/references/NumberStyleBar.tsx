/*
 * Wraps the general style bar with the controls for font name, size and background hidden and the
 * clear button shown.
 */
import type { ComponentProps, ReactNode } from "react";
import { BlockStyleSettingsBar } from "../../fields/BlockStyleSettingsBar.tsx";

type NumberStyleBarProps = Pick<
  ComponentProps<typeof BlockStyleSettingsBar>,
  "blockStyle" | "onBlockStyleChange" | "clearButtonText" | "onClear" | "requestPickerSettings"
>;

/** The style of numbers that stand in the text's own font and size. */
export function NumberStyleBar(props: NumberStyleBarProps): ReactNode {
  // The fixed props follow the spread, so a caller can't override them. The size ratio is always
  // 1.
  return (
    <span>
      <BlockStyleSettingsBar
        {...props}
        isFontNameHidden
        isFontSizeHidden
        isFontBgColorHidden
        showClearButton
        fontBaseSize={17}
        requestFontSizeRatio={() => 1}
      />
    </span>
  );
}
