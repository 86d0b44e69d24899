import type { ReactElement } from "react";
import { reverseZoomStyles } from "../editor-view/reverseZoomStyles.ts";
import type { DocZoomContainer } from "../editor-view/types.ts";
import { actAsButton } from "../ui/controls/pressOrKey.ts";
import { Icon } from "../ui/icons/icons.tsx";
import "./elements.ts";
import "./controls.css";

interface ControlProps {
  readonly title: string;
  readonly zoom: DocZoomContainer;
  readonly onPress: () => void;
}

/** Shows the hidden elements of the selected composite. */
export function AddButton(props: ControlProps): ReactElement {
  return (
    <add {...getControlProps(props)}>
      <Icon name="add" size="100%" />
    </add>
  );
}

/** Switches between the two ways in which the selected composite can be set. */
export function SettingButton(props: ControlProps): ReactElement {
  return (
    <setting {...getControlProps(props)}>
      <svg viewBox="0 0 16 16" fill="none" stroke="currentColor" aria-hidden="true">
        <path d="M3 3h3v3H3zM10 10h3v3h-3zM6 6l4 4" />
      </svg>
    </setting>
  );
}

/** A press doesn't move the caret or take the focus. */
function getControlProps({ onPress, title, zoom }: ControlProps) {
  return {
    ...actAsButton(onPress),
    className: "no-print",
    "aria-label": title,
    title,
    style: reverseZoomStyles.applyReverseZoomStyleConsiderMobileScale(zoom, "center", {
      zoomIgnoreRange: [1, 1.25],
      zoomInDelta: -0.25,
    }),
  };
}
