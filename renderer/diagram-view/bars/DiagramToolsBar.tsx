import type { ReactNode } from "react";
import type { ZoomInfo } from "../../diagram/types.ts";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import "../elements.ts";
import { GuidesMenu, type GuidesMenuProps } from "./GuidesMenu.tsx";

interface DiagramToolsBarProps extends GuidesMenuProps {
  readonly dzContainer: ZoomInfo;
  readonly isInline: boolean;
  readonly onFullViewRequest: () => void;
}

/**
 * The small bar in the lower corner of a selected diagram, where it hides no words of the next line.
 * An inline one has no room for it. On the desktop the full view has the guides.
 */
export function DiagramToolsBar(props: DiagramToolsBarProps): ReactNode {
  const { dzContainer, isInline, onFullViewRequest, ...guides } = props;
  return (
    <zoom-control
      className="no-print"
      style={reverseZoomStyles.applyReverseZoomStyle(
        isInline ? { top: "100%" } : { bottom: 0 },
        dzContainer,
        isInline ? "left top" : "left bottom",
      )}
      {...pointerEvents.getStopPropagationForFocusClickMouseDown()}
      onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
    >
      {appEnvironment.isMobileOrTablet() ? (
        <GuidesMenu {...guides} />
      ) : (
        <Button
          variant="toolbar"
          compact
          title="Full View"
          aria-label="Full View"
          {...pressOrKey(false, onFullViewRequest)}
        >
          <Icon name="full-view" />
        </Button>
      )}
    </zoom-control>
  );
}
