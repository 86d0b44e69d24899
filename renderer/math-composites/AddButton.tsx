import type { MouseEvent, ReactElement } from "react";
import { reverseZoomStyles } from "../editor-view/reverseZoomStyles.ts";
import type { DocZoomContainer } from "../editor-view/types.ts";
import { Icon } from "../ui/icons.tsx";
import "./elements.ts";
import "./controls.css";

interface AddButtonProps {
  readonly title: string;
  readonly zoom: DocZoomContainer;
  readonly onPress: () => void;
}

/** Shows the hidden elements of the selected composite. It doesn't take the focus. */
export function AddButton({ onPress, title, zoom }: AddButtonProps): ReactElement {
  const press = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    onPress();
  };
  return (
    <add
      className="no-print"
      role="button"
      aria-label={title}
      title={title}
      style={reverseZoomStyles.applyReverseZoomStyleConsiderMobileScale(undefined, zoom, "center", {
        zoomIgnoreRange: [1, 1.25],
        zoomInDelta: -0.25,
      })}
      onMouseDown={press}
    >
      <Icon name="add" size="100%" />
    </add>
  );
}
