/*
 * Shows a menu that adds a vertical or horizontal guide or switches the guides on and off. The bar
 * is scaled against the document's zoom, and it stops its own focus, click and mouse down events
 * from reaching the handlers around it. Whether guides are shown is kept by the owner, which is
 * told through the two callbacks.
 */
import type { ReactNode } from "react";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import { MenuButton } from "../../ui/MenuButton.tsx";
import { pointerEvents } from "../../ui/pointerEvents.ts";
import type { ZoomInfo } from "../types.ts";
import "./elements.ts";
import type { GuideAxis } from "./GuidesLayer.tsx";

interface DiagramToolsBarProps {
  readonly dzContainer: ZoomInfo;
  readonly hasAnyGuide: boolean;
  readonly showGuide: boolean;
  readonly onAddGuide: (axis: GuideAxis) => void;
  readonly onGuideShow: (isShown: boolean) => void;
}

/** The small bar under a selected diagram. */
export function DiagramToolsBar(props: DiagramToolsBarProps): ReactNode {
  const { dzContainer, hasAnyGuide, onAddGuide, onGuideShow, showGuide } = props;
  // The values of the first two items are passed on as the axis without change, so they have to be
  // valid GuideAxis names. Without a guide there is nothing to show, and the check box is
  // disabled.
  const items = [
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
  ];
  return (
    <zoom-control
      className="no-print"
      style={reverseZoomStyles.applyReverseZoomStyle({}, dzContainer, "left top")}
      {...pointerEvents.getStopPropagationForFocusClickMouseDown()}
    >
      <MenuButton<string>
        label="Guides"
        items={items}
        onItemSelect={(value) =>
          value === "show-guides" ? onGuideShow(!showGuide) : onAddGuide(value as GuideAxis)
        }
      />
    </zoom-control>
  );
}
