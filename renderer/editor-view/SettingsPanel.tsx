import type { CSSProperties, ReactElement, ReactNode } from "react";
import { classNames } from "../ui/dom/classNames.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { reverseZoomStyles } from "./reverseZoomStyles.ts";
import type { DocZoomContainer } from "./types.ts";
import "./elements.ts";
import "./SettingsPanel.css";

interface SettingsPanelProps {
  /** The panel keeps its size on the screen, scaled about the origin. */
  readonly zoom: DocZoomContainer;
  readonly origin?: "left top" | "left bottom" | undefined;
  readonly className?: string | undefined;
  readonly style?: CSSProperties | undefined;
  readonly children: ReactNode;
}

/** What a bulb opens: a panel inside the document whose presses are none of the caret's. */
export function SettingsPanel(props: SettingsPanelProps): ReactElement {
  const { children, className, origin = "left bottom", style, zoom } = props;
  return (
    <setting
      className={classNames("mt-common-dialog no-print", className)}
      style={reverseZoomStyles.applyReverseZoomStyle(style, zoom, origin)}
      onMouseDown={pointerEvents.focusAndCursorSelectAcquired}
      onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
    >
      {children}
    </setting>
  );
}
