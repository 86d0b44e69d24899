/*
 * Shows a menu that adds a vertical or horizontal guide or switches the guides' visibility. It
 * keeps no state: the owner passes the current situation in and gets the choice back through two
 * callbacks.
 */
import type { ReactNode } from "react";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import type { GuideAxis } from "../layers/GuidesLayer.tsx";

export interface GuidesMenuProps {
  /**
   * Without a guide the check box is disabled, as there is nothing to show or hide.
   */
  readonly hasAnyGuide: boolean;
  readonly showGuide: boolean;
  readonly onAddGuide: (axis: GuideAxis) => void;
  /**
   * Receives the wanted state, the opposite of showGuide at the last rendering, and not a mere
   * toggle signal.
   */
  readonly onGuideShow: (isShown: boolean) => void;
}

/** Adds guides, and hides or shows them. */
export const GuidesMenu = (props: GuidesMenuProps): ReactNode => {
  const { hasAnyGuide, onAddGuide, onGuideShow, showGuide } = props;
  return (
    <MenuButton<GuideAxis | "show-guides">
      label="Guides"
      items={[
        { value: "vertical", display: "Add Vertical Guide" },
        { value: "horizontal", display: "Add Horizontal Guide" },
        { isSeperator: true },
        {
          value: "show-guides",
          display: "Show Guides",
          isCheckBox: true,
          checked: showGuide,
          disabled: !hasAnyGuide,
        },
      ]}
      onItemSelect={(value) =>
        value === "show-guides" ? onGuideShow(!showGuide) : onAddGuide(value)
      }
    />
  );
};
